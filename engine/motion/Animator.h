#pragma once

#include "engine/motion/AnimationGraph.h"
#include "engine/motion/Model.h"
#include "engine/scene/SceneObject.h"

namespace tindlewick {

/// Which operations a clip's moment calls on the components beside the animator, and with what: those of all lines that
/// fit. A moment without any calls the operation of its own name with nothing.
class CueSheet : public DataAsset {
public:
    struct Cue {
        std::string clip, moment;    ///< how their names begin
        std::string call;            ///< "": the moment's own name
        Asset<DataAsset> with;
        FIELDS(clip, moment, call, with)
    };
    Asset<CueSheet> base;    ///< its lines count too
    std::vector<Cue> cues;
    FIELDS(base, cues)
};

class Sway;

/// Moves the figure of its object: an animation graph decides how it stands, clip moments call the components beside
/// it. With a state machine of its own it needs nobody else; a pawn's controller gives it a graph instead.
class Animator : public Component {
public:
    const Skeleton& skeleton() const { return *_skeleton; }
    const Model& model() const { return *_model; }
    void setModel(Asset<Model> model);
    void setCues(Asset<CueSheet> cues) { _cues = cues; }

    AnimationGraph& createGraph(std::string name);                 ///< in place of the one before
    void setSource(Playable& node) { _source = &node; }            ///< what the figure shows
    MachinePlayable* machine() const { return _machine.get(); }    ///< of its own state machine
    void dropStateMachine();

    const Pose& pose();
    /// From each joint into the world, and from a place of the model.
    const std::vector<glm::mat4>& joints();
    glm::mat4 place(const Spot& spot);
    /// Turns all that is seen of the figure about its foot, in the world, and makes it shorter below its head; its
    /// object stays as it is. Its head is as large as told, whatever the body, and `nod` turns it about the neck by so
    /// much more.
    void setStance(quat tilt, float body = 1, float head = 1, quat nod = {1, 0, 0, 0});
    void setSway(const Sway& sway);    ///< how it gives way to pushes

    /// The way that the clips make. Whoever listens moves the object; without a listener it moves by itself.
    bool applyRootMotion = false;
    Event<> OnRootMotion;
    vec3 rootPosition() const { return _rootPosition; }
    quat rootRotation() const { return object().transform().rotation(); }
    bool walks() const;    ///< some clip of the model goes somewhere

protected:
    void Created() override;
    void Enabled() override;
    void Destroyed() override;

private:
    friend class Animators;
    void step(float seconds);
    glm::mat4 stand() const;
    void tell(const AnimationStep::Moment& moment);
    void call(std::string_view operation, Asset<DataAsset> with);

    Asset<Model> _model;
    Asset<StateMachine> _stateMachine;
    Asset<CueSheet> _cues;
    Map<std::string, float> _sizes;    // of joints, beside what the clips make of them
    FIELDS(_model, _stateMachine, _cues, _sizes, applyRootMotion)

    Pin<const Skeleton> _skeleton;
    Pin<AnimationGraph> _graph;
    Ref<Playable> _source;
    Ref<MachinePlayable> _machine;
    AnimationStep _step;
    Pose _pose;
    std::vector<glm::mat4> _joints;
    vec3 _rootPosition{0};
    quat _tilt{1, 0, 0, 0};
    float _body = 1;
    int _head = -1;             // its joint …
    glm::mat3 _headShape{1};    // … which sits lower, and is as large as ever
    Ref<const Sway> _sway;
    bool _posed = false;
    std::uint32_t _placedAt = 0;
    bool _placed = false;
};

/// Keeps its object at a place of the model above it, as "tool.R".
class Socket : public Component {
public:
    void follow();

protected:
    void Created() override;
    void Enabled() override;

private:
    std::string _spot;    // "": the object's own name
    FIELDS(_spot)
    Ref<Animator> _animator;
    const Model* _model = nullptr;    // where the spot was found
    const Spot* _found = nullptr;
};

}
