/*
 * Moves figures in the animation pass: Animators steps the active animators and then lets the
 * sockets follow. A step advances the source playable, tells behaviours and components what
 * happened, and then applies the root motion. Poses are worked out on demand: pose() samples at
 * most once between steps, and joints() turns the result into matrices with the object's
 * transform, sway and stance. The flags _posed and _placed mark what is still good.
 */
#include "engine/motion/Animator.h"

#include "engine/motion/Sway.h"

namespace tindlewick {

DATA_ASSET(CueSheet, DataAsset)
COMPONENT(Animator, Component)
COMPONENT(Socket, Component)

/// All animators of an application, in the order in which they became active.
class Animators {
public:
    explicit Animators(Application& application) {
        // Sockets come second, so they are placed by this pass's pose and not by the last one's.
        application.addPass(Moment::Animation, [this, &application] {
            run(_animators, [&](Animator& animator) { animator.step(application.deltaTime()); });
            run(_sockets, [](Socket& socket) { socket.follow(); });
        });
    }
    void add(Animator& animator) { add(_animators, animator); }
    void add(Socket& socket) { add(_sockets, socket); }

private:
    template <class T> static void add(std::vector<Ref<T>>& list, T& one) {
        if (std::ranges::find(list, &one) == list.end()) list.push_back(&one);
    }
    template <class T, class F> static void run(std::vector<Ref<T>>& list, F call) {
        bool gone = false;
        // The size is read once, so what is added during the run waits for the next pass, and an
        // index stays good when the list grows. Entries are erased only after the loop, so none
        // shifts under it.
        for (std::size_t i = 0, size = list.size(); i < size; ++i)
            if (auto* one = list[i].get(); one && one->isActive()) guarded([&] { call(*one); });
            else gone = true;
        if (gone) std::erase_if(list, [](auto& one) { return !one || !one->isActive(); });
    }
    std::vector<Ref<Animator>> _animators;
    std::vector<Ref<Socket>> _sockets;
};

void Animator::Created() {
    if (!_model) return;
    // A model without a skeleton gets an empty one, so the lines below and the graph have one to
    // refer to.
    _skeleton =
        _model->skeleton ? Pin<const Skeleton>(_model->skeleton.get()) : Pin<const Skeleton>(Create<Skeleton>().get());
    _head = _skeleton->joint("head");
    if (_stateMachine) {
        auto& graph = createGraph(object().name());
        _machine = &graph.create<MachinePlayable>(_stateMachine);
        setSource(*_machine);
    }
}
void Animator::Enabled() { Application::current().get<Animators>().add(*this); }
void Animator::Destroyed() { _graph = nullptr; }

void Animator::setModel(Asset<Model> model) {
    _model = model;
    _graph = nullptr;
    _posed = _placed = false;
    // Builds the state machine anew for the new skeleton, with its parameters back at 0. A graph
    // made by a direct call of createGraph is dropped above and not rebuilt.
    Created();
}

AnimationGraph& Animator::createGraph(std::string name) {
    // Replaces the graph before it and needs the skeleton that Created sets. The new graph moves
    // nothing until one of its nodes is made the source.
    _graph = Create<AnimationGraph>(std::move(name), skeleton());
    return *_graph;
}

void Animator::dropStateMachine() {
    // Cleared too, or the next setModel would build the machine again.
    _stateMachine = nullptr;
    if (_machine) _machine->graph().destroy(*_machine);
}

bool Animator::walks() const {
    return std::ranges::any_of(skeleton().clips, [](auto& clip) { return clip->travel() != nullptr; });
}

void Animator::step(float seconds) {
    auto* source = _source.get();
    if (!source) return;
    auto way = source->advance(seconds, 1, _step);
    _posed = _placed = false;

    // What is told may change the graph, or end this figure.
    Pin<Animator> keep(this);
    // Taken out of the member, so that a step run from within a handler fills other lists than the
    // ones being looped over. They go back emptied, which keeps their memory for the next step.
    auto step = std::exchange(_step, {});
    for (auto& moment : step.moments) guarded([&] { tell(moment); });
    for (auto& [behaviour, state, entered] : step.changes)
        guarded([&] { entered ? behaviour->OnStateEnter(*this, *state) : behaviour->OnStateExit(*this, *state); });
    step.moments.clear(), step.changes.clear();
    _step = std::move(step);

    // Asked after the telling, as a handler may have switched the figure off.
    if (!applyRootMotion || !isActive()) return;
    _rootPosition = transform().position();
    if (way != vec3(0)) _rootPosition += transform().rotation() * (way * transform().scale());
    // A listener takes over the move: the object then stays where it is unless the listener sets
    // its position.
    if (OnRootMotion.size()) OnRootMotion();
    else if (way != vec3(0)) transform().setPosition(_rootPosition);
}

void Animator::tell(const AnimationStep::Moment& moment) {
    auto& name = moment.moment->receiver;
    bool told = false;
    // Each fitting cue is called, in the sheet and in its bases, so a sheet adds to its base and
    // does not replace it. Names fit by their beginnings: a cue for "Walk" also hears the clip
    // "WalkFast". The moment's own name is called only when no cue fits.
    for (auto sheet = _cues; sheet; sheet = sheet->base)
        for (auto& cue : sheet->cues)
            if (moment.clip->name.starts_with(cue.clip) && name.starts_with(cue.moment)) {
                call(cue.call.empty() ? name : cue.call, cue.with);
                told = true;
            }
    if (!told) call(name, nullptr);
}

void Animator::call(std::string_view name, Asset<DataAsset> with) {
    void* arguments[] = {&with, nullptr};
    // The size is read anew each turn, as an operation may change the list of components.
    for (std::size_t i = 0; i < object().components().size(); ++i) {
        auto component = object().components()[i];
        for (auto& operation : component->info().operations) {
            bool fits =
                operation.count == 0 || (operation.count == 1 && operation.parameters[0] == &typeOf<Asset<DataAsset>>);
            if (fits && operation.name == name) operation.call(*component, arguments);
        }
    }
}

const Pose& Animator::pose() {
    if (std::exchange(_posed, true)) return _pose;
    if (!_source || !_source->sample(_pose)) _pose.rest(skeleton());
    for (auto& [name, size] : _sizes)
        if (const int joint = skeleton().joint(name); joint >= 0) _pose.joints[std::size_t(joint)].size *= size;
    return _pose;
}

const std::vector<glm::mat4>& Animator::joints() {
    // Moving the object asks for new matrices only; the sampled pose is kept.
    if (!_placed || _placedAt != transform().version()) {
        pose().place(skeleton(), stand(), _joints, _body != 1 ? _head : -1, _headShape);
        _placed = true;
        _placedAt = transform().version();
    }
    return _joints;
}

glm::mat4 Animator::place(const Spot& spot) {
    if (spot.joint >= 0) return joints()[std::size_t(spot.joint)] * spot.place;
    auto place = transform().matrix() * spot.place;    // what lies there stays level
    // The position alone follows sway, tilt and stretch; the axes stay those of the plain
    // transform.
    place[3] = stand() * spot.place[3];
    return place;
}

void Animator::setStance(quat tilt, float body, float head, quat nod) {
    _tilt = tilt, _body = body;
    const auto turned = glm::mat3_cast(tilt);
    // Takes the body's stretch off the head again. stand() scales the height by body and then
    // tilts, so this turns the tilt back, scales by head / body and tilts once more: with body 0.8
    // and head 1 the factor is 1.25, and 0.8 * 1.25 is 1. body must not be 0.
    _headShape =
        glm::mat3_cast(nod) * turned * glm::mat3(head, 0, 0, 0, head / body, 0, 0, 0, head) * glm::transpose(turned);
    _placed = false;
}

void Animator::setSway(const Sway& sway) { _sway = &sway; }

glm::mat4 Animator::stand() const {
    auto* sway = _sway.get();
    const auto upright = sway ? sway->applied(transform().matrix()) : transform().matrix();
    if (_tilt == quat(1, 0, 0, 0) && _body == 1) return upright;
    // Stretches along the world's height first and tilts afterwards. The position is left out and
    // put back below, so the figure turns about its own origin.
    glm::mat4 tilted(glm::mat3_cast(_tilt) * glm::mat3(1, 0, 0, 0, _body, 0, 0, 0, 1) * glm::mat3(upright));
    tilted[3] = upright[3];
    return tilted;
}

// ---- sockets --------------------------------------------------------------------------------------------------------
void Socket::Created() { _animator = findAbove<Animator>(); }
void Socket::Enabled() { Application::current().get<Animators>().add(*this); }

void Socket::follow() {
    if (!_animator) return;
    // The spot is looked up once for each model. When the model lacks it, the socket stays where
    // it is until the model changes.
    if (auto* model = &_animator->model(); model != _model)
        _model = model, _found = model->spot(_spot.empty() ? object().name() : _spot);
    if (!_found) return;
    transform().setMatrix(_animator->place(*_found));
}

}
