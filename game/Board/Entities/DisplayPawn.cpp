/*
 * Dresses a pawn that is shown outside a match: its look, weapon skins and armour. Equip changes
 * these silently, while PutOn does the same and adds a flash where something new is seen. Ghost
 * makes a copy that is set up as a display pawn too.
 */
#include "game/Board/Entities/DisplayPawn.h"

#include "engine/base/Enums.h"
#include "engine/physics/NavAgent.h"
#include "game/Board/Entities/Ghostable.h"
#include "game/Board/Weapons/Armor.h"
#include "game/Board/Weapons/Weapon.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::entities {

COMPONENT(DisplayPawn, Component)

std::string portraitOf(wire::PawnType type, int look, bool isOwn) {
    std::string figure(nameOf(type));
    // Passing a negative char to tolower is undefined, hence the unsigned one. Look 2 of the own
    // side gives a path that ends in "-blue-2".
    std::ranges::transform(figure, figure.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return fmt::format("Portraits/{}-{}-{}", figure, isOwn ? "blue" : "red", look);
}

void DisplayPawn::Setup(bool enableNavigation, bool isGhost) {
    _isGhost = isGhost;
    if (auto* agent = find<NavAgent>()) agent->setEnabled(enableNavigation);
}

void DisplayPawn::ShowLook(int look) {
    if (auto* body = find<SkinnedRenderer>()) body->setPart(fmt::format("look{}", look));
}

DisplayPawn& DisplayPawn::Ghost() {
    // Needs a Ghostable here and a DisplayPawn on the copy; neither is checked.
    auto& made = find<Ghostable>()->Create();
    made.FadeIn();
    auto& ghost = *made.find<DisplayPawn>();
    // The copy doesn't navigate, and knows itself as a ghost.
    ghost.Setup(false, true);
    return ghost;
}

void DisplayPawn::Equip(const items::Item& item) {
    if (item.itemType.category == items::Category::Weapon) Equip(item.itemType.identifier.type);
    else if (auto* armor = object().findBelow<tools::Armor>()) armor->Wear(item.itemType.identifier.type);
}
void DisplayPawn::Equip(items::NftType weapon) {
    // He may carry several weapons, and each is offered the skin.
    for (auto* carried : object().findAllBelow<tools::Weapon>()) carried->ApplySkin(weapon);
}

void DisplayPawn::PutOn(const items::Item& item) {
    auto flash = [this](SceneObject* at) {
        auto effect = _putOn;
        effect.SetParent(at).Instantiate(effects::VisualEffectDefinition::Space::Self, object().layer);
    };
    if (item.itemType.category != items::Category::Weapon) {
        Equip(item);
        if (!items::ItemSubsystem::TypeIsBrokenItem(item.itemType.identifier.type))    // or he takes something off
            flash(locations().Get(StaticLocation::Stomach));
        return;
    }
    for (auto* carried : object().findAllBelow<tools::Weapon>()) {
        // The skins before and after are compared, so a weapon that kept its skin or has none
        // doesn't flash. With a thrown one the flash is at the missile.
        auto* before = carried->skin();
        carried->ApplySkin(item.itemType.identifier.type);
        if (auto* skin = carried->skin(); skin && skin != before)
            flash(skin->thrown() ? carried->missile() : &carried->object());
    }
}

}
