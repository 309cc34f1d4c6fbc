/*
 * Draws the head of a panel about a kind of item, and lets attributes, gems and cards explain
 * themselves in bubbles. Init passes the type to the scene, whose Show picks the images and takes
 * the ground height that its LateUpdate needs to scale the stand. FewRows fits a list to its rows,
 * and IsUnlocked keeps the two-press rule for worn pieces with a Ref that the caller owns.
 */
#include "game/UI/Inventory/KindHeader.h"

#include "engine/localization/LocalizationSettings.h"
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(KindScene, Component)
COMPONENT(KindHeader, Component)
COMPONENT(FewRows, Component)

void KindScene::Show(const items::ItemType& type) {
    const bool isLong = _itemsConfig->isLong(type);
    (isLong ? _blade : _picture)->setSprite(_itemsConfig->grandImage(type));
    SetActiveSafe(&_blade->object(), isLong);
    SetActiveSafe(&_picture->object(), !isLong);
    SetActiveSafe(_figure, type.category == items::Category::Chest);
    SetActiveSafe(_shadow, !isLong);
    SetActiveSafe(_softShadow, isLong);
    SetActiveSafe(_firelight, _itemsConfig->burns(type));
    auto& place = _picture->rect();
    // Taken once, before Show first moves the picture; otherwise each call would lower it further.
    // With a ground of 100 and 20 for the category it goes to 80, and a category without an entry
    // returns it to 100.
    if (!_ground) _ground = place.at().y;
    auto* lowered = _lowered.find(type.category);
    place.setAtY(*_ground - (lowered ? *lowered : 0));
    _light->setColor(_itemsConfig->GetRarityAppearance(type.rarity).color.withAlpha(0.8f));
}

void KindScene::LateUpdate() {
    if (!_ground) return;
    const vec2 room = find<Rect>()->size(), full = _stand->size();
    const float ground = _counter * room.x;
    // The tighter of width and height above the ground wins, less a margin. A room of 1000 by 800
    // with _counter 0.2 has its ground at 200; a stand of 500 by 900 with _ground 100 gives min(2,
    // 600 / 800) * 0.94 = 0.705.
    const float share = std::min(room.x / full.x, (room.y - ground) / (full.y - *_ground)) * 0.94f;
    _stand->transform().setLocalScale(vec3(share));
    // Scaling brings the ground inside the stand to 70.5 in that example, so the stand goes to
    // 129.5 and the two meet at 200.
    _stand->setAtY(ground - *_ground * share);
}

void KindHeader::Init(const items::ItemType& type) {
    auto view = Create<items::ItemView>(items::Item{type, {}});
    view->forceNftFrame = view->isGroup = true;
    view->showItemDetails = false;
    if (_item) _item->Init(view);
    if (_scene) _scene->Show(type);
    auto& appearance = _itemsConfig->GetAppearance(type);
    _name->SetRef(appearance.name);
    if (!_kind) return;
    if (auto* sentence = _kinds.find(type.category)) _kind->SetRef(*sentence);
    auto& rarity = _itemsConfig->GetRarityAppearance(type.rarity);
    _kind->SetSubstitution("{color}", appearances::markOf(rarity.fontColor));
    _kind->SetSubstitution("{level}", std::to_string(int(type.identifier.level)));
    if (!rarity.singularName.IsEmpty()) _kind->SetSubstitution("{rarity}", rarity.singularName);
    if (auto* wearer = _classes.find(type.pawnType)) _kind->SetSubstitution("{class}", *wearer);
    if (auto* slot = _slots.find(type.category)) _kind->SetSubstitution("{slot}", *slot);
}

void FewRows::LateUpdate() {
    // With _row 200 and _most 1.5, an empty list or one row is 200 high, and two rows or more are
    // 300.
    const float height = _row * std::clamp(float(find<items::ItemGridController>()->Rows()), 1.f, _most);
    auto& rect = *find<Rect>();
    if (rect.height() != height) rect.setHeight(height);
}

// ---- explanations ------------------------------------------------------------------------------------------------
static Task<Ref<popovers::AttributePopover>> popoverFor(Ref<items::AttributeController> row) {
    auto popover = co_await ui::UIInstancer::Instance()->SpawnAttributePopover();
    // The row may have gone while the popover was being made; callers take the empty result as
    // nothing to show.
    if (!popover || !row) co_return {};
    popover->OverridePopover(row->popoverOffsetXOverride(), row->popoverOffsetYOverride());
    co_return popover;
}

Task<> Explain(Ref<items::AttributeController> row) {
    if (auto popover = co_await popoverFor(row)) popover->Init(row->attribute(), row->rect().onScreen().middle());
}
Task<> Explain(Ref<items::AttributeController> row, items::ItemTypeIdentifier identifier, items::AttributeStack stack) {
    if (auto popover = co_await popoverFor(row))
        popover->Init(row->attribute(), row->rect().onScreen().middle(), identifier, stack);
}
void Explain(const items::QualityAttributeController& quality) {
    cards::Explain(localization::translated("Attributes/Quality"),
                   localization::translated("Attributes/QualityDescription"), quality.rect().onScreen().middle());
}
Task<> Explain(Ref<Rect> place, items::Item gem) {
    auto popover = co_await ui::UIInstancer::Instance()->SpawnGemPopover();
    if (popover && place) popover->Init(gem, place->onScreen().middle());
}

void Explain(const items::ItemGridController& list, const items::Item& item, std::string_view text) {
    auto shown = list.GetItemViewControllerByNFTId(item.nftItem.id);
    if (!shown || !shown->itemController) return;
    auto& card = *shown->itemController;
    const auto area = card.find<Rect>()->onScreen();    // above it: what is to be pressed next stays free
    cards::Explain(card.GetItemName(), localization::translated(text), {area.middle().x, area.y});
}

bool IsUnlocked(Ref<items::ItemView>& unlocked, items::ItemView& pressed, const items::ItemGridController& list,
                std::string_view text) {
    using enum items::EquipState;
    // Second press: the lock is forgotten, and the taking off is left to the caller.
    if (unlocked == &pressed) {
        unlocked = {};
        return true;
    }
    // Pressing A, then B, locks A again and opens B, so one piece at most is ready; only B pressed
    // once more gives true.
    if (auto before = std::exchange(unlocked, &pressed)) {
        before->equipState = Equipped;
        before->FireItemUpdated();
    }
    pressed.equipState = ReadyToUnlock;
    Explain(list, pressed.item, text);
    pressed.FireItemUpdated();
    return false;
}

}
