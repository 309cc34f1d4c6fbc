/*
 * Merges the worn pieces into a single mesh that shares the figure's skeleton. Wear keeps at most
 * one piece for each category in _worn and calls Dress when something changed; Dress then builds
 * the whole mesh anew. Created does the same for a copy that arrives with _worn already filled.
 */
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
        // A part whose name matches no joint is left out.
        const auto joint = std::ranges::find(joints, part.name, &Joint::name);
        if (joint == joints.end()) continue;
        for (int i = part.first; i < part.first + part.count; ++i) {
            auto corner = thing.vertices[thing.indices[std::size_t(i)]];
            // The joint's index travels in the fourth component of the normal, as a signed byte,
            // so it has to stay within 127.
            corner.normal[3] = std::int8_t(joint - joints.begin());
            on.indices.push_back(std::uint32_t(on.vertices.size()));
            on.vertices.push_back(corner);
        }
    }
}

// A copy, a ghost say, wears the same.
void Armor::Created() {
    if (!_worn.empty()) Dress();
}

void Armor::Wear(items::NftType type) {
    // Head pieces are never stored, so Wears stays false for them.
    if (Wears(type) || items::GetCategory(type) == items::Category::Head) return;
    const bool isPlain = items::ItemSubsystem::TypeIsBrokenItem(type);
    const auto before =
        std::erase_if(_worn, [&](auto other) { return items::GetCategory(other) == items::GetCategory(type); });
    if (!isPlain) _worn.push_back(type);
    // A broken item only clears its category; if nothing was worn there, the mesh stays as it is.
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
    const auto bounds = body->localBounds();
    all->low = bounds.low(), all->high = bounds.high();    // both dissolve alike
    // With no corners left the renderer gets no model at all, as after the last piece is taken
    // off.
    find<SkinnedRenderer>()->setModel(all->indices.empty() ? nullptr : all.get());
}

}
