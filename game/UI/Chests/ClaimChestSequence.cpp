/*
 * Plays the opening of a chest, from its fall to the last turned card, and moves the camera that
 * watches it. Animate is the main line: it clears the stage, drops the chest, waits for a tap,
 * bursts it, flies the cards in and waits until all are turned, with the phase telling others what
 * a tap means meanwhile. The chest's own events start the camera moves and the shaking alongside.
 * Activate has to come before playing, as it opens the stage and puts a chest there.
 */
#include "game/UI/Chests/ClaimChestSequence.h"

#include "engine/motion/TransformTweens.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::chests {

COMPONENT(CameraRig, Component)
COMPONENT(ClaimChestSequenceController, mainmenu::ClaimChestSequence)

// ---- the camera ---------------------------------------------------------------------------------------------------
void CameraRig::LateUpdate() {
    // A stretch of track needs two points.
    if (_track.size() < 2) return;
    const float way = std::clamp(position, 0.f, 1.f) * float(_track.size() - 1);
    // With three points, position 0.75 gives way 1.5, halfway between the second and the third. At
    // position 1 way is 2, and the limit keeps from at 1, so that from + 1 is still the last
    // point.
    const auto from = std::min(std::size_t(way), _track.size() - 2);
    const auto time = float(Application::current().time()) * frequency;
    // Each axis adds two sines of different speed, which looks less regular than one. The sum
    // stays within 2 either way, and the half applied below brings it to the amplitude.
    const vec3 trembling(std::sin(time * 61 + 1) + std::sin(time * 97), std::sin(time * 71) + std::sin(time * 113 + 2),
                         0);
    auto& eye = _camera->transform();
    const auto at = glm::mix(_track[from], _track[from + 1], way - float(from));
    eye.setPosition(transform().toWorld(at));
    eye.setRotation(lookRotation(transform().toWorld(target) - eye.position()));
    // Added after the rotation is set, so the picture shifts sideways and up and down without the
    // view turning.
    eye.setPosition(eye.position() + eye.rotation() * trembling * amplitude * 0.5f);
}

// ---- the stage ----------------------------------------------------------------------------------------------------
void ClaimChestSequenceController::Created() {
    // Angle and target are kept as the scene has them, because Preview changes both and FillScreen
    // puts them back.
    _angle = turntable().camera().angle();
    _target = _rig->target;
    if (auto* instancer = ui::UIInstancer::Instance()) instancer->RegisterClaimChest(this);
}

Task<> ClaimChestSequenceController::Start() {
    _inputSubsystem->UI().OnClickOrTap.add(this, &ClaimChestSequenceController::HandleClickOrTap);
    _inputSubsystem->UI().OnEscape.add(this, &ClaimChestSequenceController::HandleClickOrTap);
    co_return;
}

void ClaimChestSequenceController::Activate() {
    _playing.end();
    destroyItems();
    turntable().Open();
    find<StageLight>()->Reset();
    showChest(_chestType);
    _rig->position = 0;
    setPhase(Phase::Watching);
}

void ClaimChestSequenceController::Deactivate() {
    _playing.end();
    destroyItems();
    turntable().camera().setEnabled(false);
    turntable().Clear();
    _chest = {};    // it may be asked for again before it is gone
    setPhase(Phase::Watching);
}

void ClaimChestSequenceController::FillScreen() {
    auto& camera = turntable().camera();
    turntable().ShowSurroundings(true);
    camera.setTarget(nullptr);
    camera.setAngle(_angle);
    _rig->target = _target;
    camera.setEnabled(true);
}

void ClaimChestSequenceController::showChest(items::NftType type) {
    // The same chest is used again, with the listeners it already has. Adding them a second time
    // would run each handler twice.
    if (_chest && _chestType == type) return _chest->Deactivate();
    auto* source = _chests.find(type);
    // A type without a chest of its own gets the first in the map, which therefore can't be empty.
    // What is remembered is the type shown, not the one asked for.
    _chestType = source ? type : _chests.begin()->first;
    auto& made = turntable().Put(source ? **source : *_chests.begin()->second);
    _chest = made.find<BasicClaimableChest>();
    _chest->OnOpenStart.add(this, &ClaimChestSequenceController::HandleChestOpenStart);
    _chest->OnOpenImpact.add(this, &ClaimChestSequenceController::HandleChestOpenImpact);
    _chest->find<ClaimableChestAnimationEvents>()->OnImpact.add(
        this, [this] { Shake(_camShakeStrength * _landingShare).forget(); });
}

void ClaimChestSequenceController::setPhase(Phase phase) {
    // Set before OnProgress, since listeners such as the hint read the phase back.
    _phase = phase;
    if (phase != Phase::Watching) find<Pace>()->Rest();
    OnProgress();
}

// A tap while something moves means: I have seen it, go on.
void ClaimChestSequenceController::HandleClickOrTap() {
    if (_phase == Phase::Opening) _tapped.Resolve();
    else if (_phase == Phase::Watching) find<Pace>()->Hurry();
}

// What is golden is worth more than any rarity.
static int worthOf(const items::Item& item) {
    // Gold comes first as long as the rarity values lie less than 10 apart: golden with rarity 1
    // makes 11, plain with rarity 4 makes 4.
    return int(GetRarity(item.itemType.identifier.type)) + (item.nftItem.isGold() ? 10 : 0);
}
Color ClaimChestSequenceController::lightOf(const items::Item& item) const {
    auto* light = _rarityLights.find(GetRarity(item.itemType.identifier.type));
    // A rarity with no light in the map gets the golden one too.
    return item.nftItem.isGold() || !light ? _goldLight : *light;
}

// ---- what is played -----------------------------------------------------------------------------------------------
void ClaimChestSequenceController::Preview(items::NftType type) {
    turntable().camera().setAngle(_previewAngle);
    _rig->target = _previewTarget;
    fallSilently(type).forget();
}

Task<> ClaimChestSequenceController::fallSilently(items::NftType type) {
    co_await scope.join();
    co_await _playing.newest();
    co_await WaitFor::Frames(1);
    _chest->soundEnabled = false;
    co_await ResetAnimation();
    showChest(type);
    co_await _chest->Fall();
}

Task<std::vector<items::Item>> ClaimChestSequenceController::Animate(wire::PendingChest chest) {
    co_await scope.join();
    if (!isActive()) co_return {};
    co_await _playing.newest();
    std::vector<items::NFTItem> received;
    // Takes the next package: with 12 items, 5 read and packages of 5 it is the sixth to the
    // tenth, and the run after that gets the last two. A negative itemsRead counts as 0, because
    // drop must not be given less.
    for (auto& item :
         chest.items | std::views::drop(std::max(chest.itemsRead, 0)) | std::views::take(chest.packageSize))
        received.push_back(items::NFTItem::From(item));
    auto package = _itemSubsystem->GetItemsByNFTItems(received);
    std::ranges::stable_sort(package, {}, worthOf);    // the best comes last

    setPhase(Phase::Watching);
    // setPhase leaves the pace alone when Watching, so the start of a chest needs its own call.
    find<Pace>()->Rest();
    co_await ResetAnimation();
    showChest(chest.nftType);
    _chest->soundEnabled = true;
    co_await _chest->Fall();
    // Has to be renewed before the phase changes, as a tap resolves it as soon as the phase is
    // Opening.
    _tapped = Promise<>(scope);
    setPhase(Phase::Opening);
    co_await _tapped;
    setPhase(Phase::Watching);
    std::vector<Color> lights;
    for (auto& item : package) lights.push_back(lightOf(item));
    // The package is sorted by worth, so the last light belongs to the best item. An empty package
    // falls back to gold.
    const auto best = lights.empty() ? _goldLight : lights.back();
    co_await _chest->OpenWith(std::move(lights), best);
    co_await InstantiateItems(package);
    setPhase(Phase::Turning);
    // All cards have landed by now, so the size is final. With no cards, 0 of 0 are turned and it
    // goes straight on.
    co_await Until([this] { return turned() == int(_items.size()); });
    setPhase(Phase::Watching);
    co_return package;
}

Task<> ClaimChestSequenceController::ResetAnimation() {
    co_await scope.join();
    if (!isActive()) co_return;
    if (!_items.empty() && _destroyItemsSoundEffect) _destroyItemsSoundEffect->Play();
    // The chest and the cards leave at the same time, and the cards are destroyed only when all of
    // that has ended.
    std::vector<IPromise> leaving{_chest->CloseAndDisappear()};
    for (auto& item : _items) leaving.push_back(item->Disappear());
    co_await All(leaving);
    destroyItems();
    // A camera move still running would overwrite the position set next.
    killTweens(_rig.get());
    _rig->position = 0;
}

void ClaimChestSequenceController::HandleChestOpenStart() {
    killTweens(_rig.get());
    tweenTo([this] { return _rig->position; }, [this](float now) { _rig->position = now; }, _cameraMoveInTarget,
            _cameraMoveInDuration)
        .ease(_cameraMoveInEasing)
        .target(_rig.get());
}

Task<> ClaimChestSequenceController::HandleChestOpenImpact() {
    co_await scope.join();
    // The move in may not be over yet, and both moves write the same position.
    killTweens(_rig.get());
    tweenTo([this] { return _rig->position; }, [this](float now) { _rig->position = now; }, _cameraMoveOutTarget,
            _cameraMoveOutDuration)
        .ease(_cameraMoveOutEasing)
        .target(_rig.get());
    find<StageLight>()->Flare();
    co_await Shake(_camShakeStrength);
}

Task<> ClaimChestSequenceController::Shake(float strength) {
    co_await scope.join();
    _rig->frequency = _camShakeIntensity;
    _rig->amplitude = strength;
    // Bound to this and not to the rig, so that stopping a camera move doesn't stop the shaking
    // and leave its amplitude standing.
    co_await tweenTo([this] { return _rig->amplitude; }, [this](float now) { _rig->amplitude = now; }, 0,
                     _camShakeDuration)
        .target(this);
}

// ---- the cards ----------------------------------------------------------------------------------------------------
int ClaimChestSequenceController::turned() const {
    return int(std::ranges::count_if(_items, [](auto& item) { return item && item->IsFaceUp(); }));
}

void ClaimChestSequenceController::destroyItems() {
    // The list is emptied first, so whatever looks at it during the destruction finds no card that
    // is on its way out.
    for (auto& item : std::exchange(_items, {}))
        if (item) Destroy(&item->object());
}

vec3 ClaimChestSequenceController::ComputeItemPosition(int index, int amount) const {
    auto& camera = turntable().camera();
    // Spreads the places evenly: of 5, each is 72 degrees on. With a start angle of 0, radius 0.75
    // and shape 1, index 1 lies about 0.23 to the right and 0.71 up from the middle. A start angle
    // of 90 puts index 0 at the bottom.
    const float angle = glm::radians(360.f / float(amount) * float(index) - _itemCircleStartAngleDegrees);
    auto& eye = camera.transform();
    return ViewportToWorld(camera, vec2(0.5f), _itemCirclePlaneOffset)
           + (_itemCircleRadius * _itemCircleShape.x * std::cos(angle) + _itemCircleMiddle.x) * eye.right()
           + (_itemCircleRadius * _itemCircleShape.y * std::sin(angle) + _itemCircleMiddle.y) * eye.up();
}

std::vector<std::pair<vec3, vec3>> ClaimChestSequenceController::ComputePaths() const {
    auto& camera = turntable().camera();
    std::vector<std::pair<vec3, vec3>> paths;
    auto isThere = [this](int index) { return index >= 0 && index < _itemAmount; };
    for (auto& [origin, slot] : _paths) {
        // Pairs that point outside the circle's places are left out, so there can be fewer paths
        // than entries.
        if (!isThere(origin) || !isThere(slot)) continue;
        const float t = std::clamp(ComputeOscillatingT(origin, _itemAmount), 0.f, 1.f);
        // The picture runs from 0 to 1, so an offset of 0.1 starts the orbs between 0.4 and 0.6
        // across and at 1.1, just over the upper edge.
        const vec2 above(0.5f + _itemOrbOffscreenOffset.x * (2 * t - 1), 1 + _itemOrbOffscreenOffset.y);
        paths.emplace_back(ViewportToWorld(camera, above, _itemCirclePlaneOffset),
                           ComputeItemPosition(slot, _itemAmount));
    }
    return paths;
}

// The last item takes the first path, which leads to the middle, and comes last.
Task<> ClaimChestSequenceController::InstantiateItems(std::vector<items::Item> items) {
    co_await scope.join();
    const auto paths = ComputePaths();
    std::vector<IPromise> flights;
    // Counts down while the items go up: with 5 of each, path 4 gets items[0] and path 0 gets
    // items[4], the best.
    for (auto left = std::min(paths.size(), items.size()); left-- > 0;) {
        flights.push_back(FlyIn(paths[left].first, paths[left].second, items[items.size() - 1 - left]));
        // After path 1 only path 0 is left, so the longer gap falls right before the best item.
        co_await find<Pace>()->Wait(left == 1 ? _bestGap : _itemOrbGap);
    }
    co_await All(flights);
    if (_instantiateItemSoundEffect) _instantiateItemSoundEffect->Play();
}

Task<> ClaimChestSequenceController::FlyIn(vec3 from, vec3 to, items::Item item) {
    co_await scope.join();
    if (_orbSoundEffect) _orbSoundEffect->Play();
    Ref<SceneObject> orb = Instantiate(*_itemOrbTemplate, from, quat(1, 0, 0, 0), &object());
    // The middle point is pushed on by 0.6 of the way in depth. From z 0 to z 2 it lies at 2.2
    // instead of 1, which has the orb at 1.6 halfway through.
    const auto high = glm::mix(from, to, 0.5f) + (to - from) * glm::vec3(0, 0, 0.6f);    // it swings outwards first
    co_await find<Pace>()->Move(orb, _itemOrbMoveDuration, _itemOrbMoveEasing, [=](float share) {
        // Mixing the two mixes gives a quadratic Bézier curve, which starts at from, ends at to
        // and is only drawn towards high.
        const auto there = glm::mix(glm::mix(from, high, share), glm::mix(high, to, share), share);
        orb->transform().setPosition(there);
    });
    co_await InstantiateItem(to, std::move(item));
    // The orb stays until its card has appeared, and may have been destroyed in the meantime.
    if (orb) Destroy(orb, _itemOrbDestroyDelay);
}

Task<> ClaimChestSequenceController::InstantiateItem(vec3 position, items::Item item) {
    co_await scope.join();
    const auto facing = lookRotation(turntable().camera().transform().forward());
    auto* card = Instantiate(*_claimableItemTemplate, position, facing, &object())->find<ClaimableItem>();
    // Listed before it appears, so destroyItems finds it even if the rest is broken off.
    _items.push_back(card);
    card->transform().setLocalScale(vec3(0.001f));
    card->Setup(std::move(item));
    // The phase stays the same here, but listeners get to count the turned cards again.
    card->OnRevealed.add(this, [this] { OnProgress(); });
    effects::VisualEffectDefinition(_itemSpawnEffect)
        .SetParent(&object())
        .SetPosition(position)
        .SetRotation(facing)
        .Instantiate(effects::VisualEffectDefinition::Space::World);
    co_await card->Appear();
}

}
