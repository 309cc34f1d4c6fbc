#pragma once

#include "engine/graphics/Camera.h"
#include "game/Core/Match/MatchSubsystem.h"

// Moving pictures of who is chosen and who is aimed at. The head-up display shows painted ones: nobody is filmed until
// a widget that shows such a picture gives the pawn a Portrait.
namespace tindlewick::entities {

class Pawn;

/// The picture of one pawn, on its object. It keeps the last look when the camera has turned to somebody else.
class Portrait : public Component {
public:
    Texture& texture() const { return *_texture; }
    void Render(Camera& camera) const;

private:
    void Created() override { _texture = Create<Texture>(size); }
    static constexpr glm::ivec2 size{256, 256};
    Pin<Texture> _texture;
};

/// Films models of their kinds, far from the board: one camera follows the choice, the other the aim.
class PortraitSpawner : public Component {
private:
    struct Film {
        Ref<Camera> camera;
        Ref<SceneObject> model;    // that is filmed
        Ref<Pawn> pawn;
        float side = 1;    // of the spawner, so that neither sees the other's
    };
    Task<> Start() override;
    void StartRender(Film& film, const Ref<Pawn>& pawn);
    void StopRender(Film& film, const Ref<Pawn>& pawn);
    const SceneObject* modelOf(const Pawn& pawn) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Map<wire::PawnType, Asset<SceneObject>> _portraitPawnTemplates;
    Map<wire::CommanderType, Asset<SceneObject>> _portraitCommanderTemplates;
    Asset<SceneObject> _cameraTemplate;
    float _pawnInstantiateOffset = 2;
    FIELDS(_matchSubsystem, _portraitPawnTemplates, _portraitCommanderTemplates, _cameraTemplate,
           _pawnInstantiateOffset)

    Film _selection, _target;
};

}
