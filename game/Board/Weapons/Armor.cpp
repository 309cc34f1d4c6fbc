#include "game/Board/Weapons/Armor.h"

#include "engine/base/Enums.h"
#include "engine/motion/Animator.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::tools {

COMPONENT(Armor, Component)

/// Adds what hangs on the joints of a figure; the parts are named like them.
static void hang(Model& on, const Model& thing) {
    auto& joints = on.skeleton->joints;
    for (auto& part : thing.parts) {
        const auto joint = std::ranges::find(joints, part.name, &Joint::name);
        if (joint == joints.end()) continue;
        for (int i = part.first; i < part.first + part.count; ++i) {
            auto corner = thing.vertices[thing.indices[std::size_t(i)]];
            corner.normal[3] = std::int8_t(joint - joints.begin());
            on.indices.push_back(std::uint32_t(on.vertices.size()));
            on.vertices.push_back(corner);
        }
    }
}

/// What is left of a figure when it takes its hat off: skin, beard and eyes below the brim. A closed helmet hides them
/// too, but not the flame on top.
static bool isSeenBelow(bool isClosed, const std::string& joint, const Vertex& a, vec3 middle) {
    constexpr float brim = 1.06f, crown = 1.2f, side = 0.235f, chin = 0.93f;
    enum Swatch : std::uint8_t { Skin = 3, LightSkin, Hair, Beard = 8, DarkBeard, Ink = 20 };
    constexpr std::string_view face[] = {"eyes", "mouth", "brow.L", "brow.R"};
    const bool isFace = std::ranges::count(face, joint);
    if (!isFace && joint != "head" && joint != "tail" && joint != "flame") return true;
    if (isClosed) return joint == "flame";
    if (isFace || joint != "head") return isFace;
    const auto swatch = a.tint[0];
    if (swatch == Skin || swatch == LightSkin) return middle.y < crown;
    const bool isHair = swatch == Hair || swatch == Beard || swatch == DarkBeard || swatch == Ink;
    return isHair && middle.y < brim && (middle.y < chin || glm::length(vec2(middle.x, middle.z)) < side);
}

static Pin<Model> withoutHat(const Model& whole, bool isClosed) {
    auto bare = Create<Model>();
    bare->skeleton = whole.skeleton, bare->vertices = whole.vertices, bare->spots = whole.spots;
    bare->palette = whole.palette, bare->isFigure = whole.isFigure;
    bare->low = whole.low, bare->high = whole.high;
    if (isClosed) bare->glows = whole.glows;
    for (auto& part : whole.parts) {
        const auto first = int(bare->indices.size());
        for (int i = part.first; i < part.first + part.count; i += 3) {
            const auto* corners = &whole.indices[std::size_t(i)];
            auto& a = whole.vertices[corners[0]];
            const auto middle =
                (a.position + whole.vertices[corners[1]].position + whole.vertices[corners[2]].position) / 3.f;
            if (isSeenBelow(isClosed, whole.skeleton->joints[std::size_t(a.normal[3])].name, a, middle))
                bare->indices.insert(bare->indices.end(), corners, corners + 3);
        }
        bare->parts.push_back({part.name, first, int(bare->indices.size()) - first, part.low, part.high});
    }
    bare->pack();
    return bare;
}

// A copy, a ghost say, wears the same.
void Armor::Created() {
    if (!_worn.empty()) Dress();
}

void Armor::Wear(items::NftType type) {
    if (Wears(type) || (!_showsHelmet && items::GetCategory(type) == items::Category::Head)) return;
    const bool isPlain = items::ItemSubsystem::TypeIsBrokenItem(type);
    const auto before =
        std::erase_if(_worn, [&](auto other) { return items::GetCategory(other) == items::GetCategory(type); });
    if (!isPlain) _worn.push_back(type);
    if (before || !isPlain) Dress();
}

void Armor::Dress() {
    auto* animator = findAbove<Animator>();
    auto* body = animator ? animator->find<SkinnedRenderer>() : nullptr;
    if (!body) return;
    auto all = Create<Model>();
    all->skeleton = animator->model().skeleton;
    for (auto type : _worn) hang(*all, library().asset<Model>(fmt::format("Models/Worn/{}", nameOf(type))));
    all->pack();
    if (_showsHelmet) {
        const auto helmet = std::ranges::find(_worn, items::Category::Head, items::GetCategory);
        const bool isBare = helmet != _worn.end();
        if (isBare != bool(_bare))
            _bare = isBare ? withoutHat(animator->model(), items::GetPawnType(*helmet) == wire::PawnType::Knight)
                           : Pin<Model>();
        body->setModel(_bare ? _bare.get() : &animator->model());
    }
    const auto bounds = body->localBounds();
    all->low = bounds.low(), all->high = bounds.high();    // both dissolve alike
    find<SkinnedRenderer>()->setModel(all->indices.empty() ? nullptr : all.get());
}

}
