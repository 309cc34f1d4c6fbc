#include "game/UI/Inventory/KindHeader.h"

#include "engine/localization/LocalizationSettings.h"
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(KindHeader, Component)
COMPONENT(FewRows, Component)

void KindHeader::Created() {
    if (!_scene) return;
    _backdrop->object().setParent(&_scene->object());
    _backdrop->object().setSiblingIndex(0);    // its frame lies above
    SetActiveSafe(&_backdrop->object(), true);
}

void KindHeader::Init(const items::ItemType& type) {
    auto view = Create<items::ItemView>(items::Item{type, {}});
    view->forceNftFrame = view->isGroup = true;
    view->showItemDetails = false;
    if (_item) _item->Init(view);
    auto& appearance = _itemsConfig->GetAppearance(type);
    _name->SetRef(appearance.name);
    if (_picture) {
        const bool isLong =
            _blade && type.category == items::Category::Weapon && !std::ranges::count(_books, type.identifier.type);
        auto& shown = isLong ? *_blade : *_picture;
        shown.setSprite(_itemsConfig->grandImage(type));
        SetActiveSafe(&_picture->object(), !isLong);
        if (_blade) SetActiveSafe(&_blade->object(), isLong);
        SetActiveSafe(_figure, type.category == items::Category::Chest);
        auto& place = _picture->rect();
        if (!_ground) _ground = place.at().y;
        auto* lowered = _lowered.find(type.category);
        place.setAtY(*_ground - (lowered ? *lowered : 0));
    }
    if (_light) _light->setColor(_itemsConfig->GetRarityAppearance(type.rarity).color.withAlpha(0.8f));
    if (!_kind) return;
    if (auto* sentence = _kinds.find(type.category)) _kind->SetRef(*sentence);
    auto& rarity = _itemsConfig->GetRarityAppearance(type.rarity);
    _kind->SetSubstitution("{color}", appearances::markOf(rarity.fontColor));
    _kind->SetSubstitution("{level}", std::to_string(int(type.identifier.level)));
    if (!rarity.singularName.IsEmpty()) _kind->SetSubstitution("{rarity}", rarity.singularName);
    if (auto* wearer = _classes.find(type.pawnType)) _kind->SetSubstitution("{class}", *wearer);
    if (auto* slot = _slots.find(type.category)) _kind->SetSubstitution("{slot}", *slot);
}

void KindHeader::ShowAlone(bool isAlone) { SetActiveSafe(&_pieces->object(), !isAlone); }

void KindHeader::LateUpdate() {
    if (!_backdrop || !_pieces) return;
    if (_scene) {
        const vec2 share = _scene->size() * 0.94f / _backdrop->size();
        return _backdrop->transform().setLocalScale(vec3(std::min(share.x, share.y)));
    }
    auto free = _pieces->find<Rect>()->onScreen();
    const float end = free.y + free.height;
    const auto cards = _pieces->ActiveElements();
    for (auto* card : cards) {
        const auto place = card->rect().onScreen();
        free.y = std::max(free.y, place.y + place.height);
    }
    auto& panel = *_backdrop->above();
    const auto seen = panel.onScreen();
    const float unit = panel.width() / std::max(seen.width, 1.f), least = 220;
    free.height = end - free.y;
    const vec2 room = vec2(free.width, free.height) * unit;
    const bool hasRoom = !cards.empty() && room.y > least;
    SetActiveSafe(&_backdrop->object(), hasRoom);
    if (!hasRoom) return;
    _backdrop->setAt(panel.fromScreen(free.middle()) - panel.fromScreen(seen.middle()));
    const vec2 share = room / vec2(_backdrop->width(), _backdrop->height());
    _backdrop->transform().setLocalScale(vec3(std::min(share.x, share.y)));
}

void FewRows::LateUpdate() {
    const float height = _row * std::clamp(float(find<items::ItemGridController>()->Rows()), 1.f, _most);
    auto& rect = *find<Rect>();
    if (rect.height() != height) rect.setHeight(height);
}

// ---- explanations ------------------------------------------------------------------------------------------------
static Task<Ref<popovers::AttributePopover>> popoverFor(Ref<items::AttributeController> row) {
    auto popover = co_await ui::UIInstancer::Instance()->SpawnAttributePopover();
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
    if (unlocked == &pressed) {
        unlocked = {};
        return true;
    }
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
