#include "game/Kit/Items/FoundArms.h"

#include "engine/base/Enums.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Library.h"

namespace tindlewick::items {

COMPONENT(FoundArms, CameraView)

bool FoundArms::Show(const ItemType& type, Color light) {
    Clear();
    if (type.category != Category::Weapon || type.identifier.type == NftType::None) return false;
    auto& stage = *Instantiate(*_stage);
    _shown = &stage;
    auto& place = *stage.at("Tilted/Turning/Place");
    const auto name = nameOf(type.identifier.type);
    auto& arms = *Instantiate(library().get(fmt::format("Tools/Arms/{}", name)), &place)->findBelow<MeshRenderer>();
    // Who throws his weapon holds something else in his hand.
    arms.setModel(&static_cast<Model&>(library().load(infoOf<Model>(), fmt::format("Models/Arms/{}", name))));
    // Swords and staffs are of different length, and none has its grip in the middle.
    const Bounds box = arms.localBounds();
    // What is long and thin lies across the picture, where there is room for more of it, and is cut thicker.
    const float across = std::max(box.size().x, box.size().z), longest = std::max(across, box.size().y);
    const bool isThin = across < _thin * box.size().y;
    const auto size = vec3((isThin ? _thinSize : 1) / longest) * (isThin ? vec3(_thicker, 1, _thicker) : vec3(1));
    place.transform().setLocalScale(size);
    place.transform().setLocalPosition(-box.center * size);
    if (isThin) stage.at("Tilted")->transform().setLocalRotation(fromEuler({_thinTilt, 0, 0}));
    stage.at("Light")->find<Lamp>()->color = light;
    auto& camera = *stage.findBelow<Camera>();
    auto values = camera.mood ? camera.mood->values : MoodValues();    // authored for the middle of the world
    values.middle += stage.transform().position();
    values.shadowMiddle += stage.transform().position();
    camera.blended = values;
    setCamera(&camera);
    _since = Application::current().time();
    _broadSide = box.size().x > box.size().z ? 90 : 0;
    return true;
}

void FoundArms::Clear() {
    setCamera(nullptr);
    if (_shown) Destroy(_shown.get());
    _shown = nullptr;
}

void FoundArms::Update() {
    if (!_shown) return;
    const float turns = float(Application::current().time() - _since) / _seconds;
    const float degrees = _broadSide + _degrees * std::sin((turns - 0.15f) * 6.2831853f);
    _shown->at("Tilted/Turning")->transform().setLocalRotation(glm::angleAxis(glm::radians(degrees), vec3(0, 1, 0)));
}

}
