/*
 * Films a copy of the chosen pawn's model and one of the pawn aimed at, with a camera for each.
 * Start makes both cameras, switched off, and ties them to the match events; StartRender sets up
 * model, camera and picture, and StopRender ends that again. A pawn without a Portrait, or without
 * a template for its kind, is passed over.
 */
#include "game/Board/Entities/Portraits.h"

#include "game/Board/Entities/Commander.h"

namespace tindlewick::entities {

COMPONENT(Portrait, Component)
COMPONENT(PortraitSpawner, Component)

void Portrait::Render(Camera& camera) const { camera.setTarget(_texture.get()); }

Task<> PortraitSpawner::Start() {
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    auto& events = match->events().Pawns;
    auto begin = [this](Film& film, const char* name, float side, auto& started, auto& ended) {
        film.camera = Instantiate<Camera>(*_cameraTemplate, &object());
        film.camera->object().setName(name);
        film.camera->setEnabled(false);
        film.side = side;
        // The film is captured by reference, so it has to be a field, as _selection and _target
        // are: the events come after this function has ended.
        started.add(this, [this, &film](const Ref<Pawn>& pawn) { StartRender(film, pawn); });
        ended.add(this, [this, &film](const Ref<Pawn>& pawn) { StopRender(film, pawn); });
    };
    begin(_selection, "Selection Camera", 1, events.OnSelected, events.OnDeselected);
    begin(_target, "Target Camera", -1, events.OnTargeted, events.OnUntargeted);
}

const SceneObject* PortraitSpawner::modelOf(const Pawn& pawn) const {
    auto* found = pawn.commander() ? _portraitCommanderTemplates.find(pawn.commander()->type())
                                   : _portraitPawnTemplates.find(pawn.type());
    return found ? found->get() : nullptr;
}

void PortraitSpawner::StartRender(Film& film, const Ref<Pawn>& pawn) {
    auto* portrait = pawn ? pawn->find<Portrait>() : nullptr;
    auto* source = portrait ? modelOf(*pawn) : nullptr;
    if (!source) return;
    if (film.model) Destroy(film.model.get());
    auto* model = Instantiate(*source, &object());
    model->transform().setLocalPosition({film.side * _pawnInstantiateOffset, 0, 0});
    film.model = model, film.pawn = pawn;

    // The camera's place is authored for a pawn in the middle of the world; commanders are taller.
    auto& camera = *film.camera;
    auto& authored = _cameraTemplate->transform();
    // A model 1.5 high gives 1 and keeps the authored place; one of 2.1 gives 1.4 and moves the
    // camera that much farther out.
    const float height = model->findBelow<SkinnedRenderer>()->localBounds().high().y / 1.5f;
    camera.transform().setLocalPosition(model->transform().localPosition() + authored.localPosition() * height);
    camera.blended = camera.mood ? camera.mood->values : MoodValues();
    // Set after the mood's values, which would otherwise overwrite it.
    camera.blended->middle = camera.blended->shadowMiddle = model->transform().position();
    portrait->Render(camera);
    camera.setEnabled(true);
}

void PortraitSpawner::StopRender(Film& film, const Ref<Pawn>& pawn) {
    // The next pawn may be filmed before the end of the last one is told; that late call must not
    // stop the new film.
    if (film.pawn != pawn) return;
    film.camera->setEnabled(false);
    if (film.model) Destroy(film.model.get());
    film.model = nullptr, film.pawn = nullptr;
}

}
