/*
 * Fills a row of places with the offers that gain most, one for each pawn type, and moves the list
 * below down to make room. Show chooses and fills, MakeRoom sets the margin, and LateUpdate hides
 * the places that the width can't hold. All three rely on _amount, the number of places filled;
 * those beyond it keep old content and stay hidden.
 */
#include "game/UI/Marketplace/Upgrade.h"

namespace tindlewick::marketplace {

COMPONENT(UpgradeController, Component)
COMPONENT(UpgradesController, Component)

void UpgradeController::Init(const Upgrade& upgrade) {
    _type = upgrade.type;
    auto view = Create<items::ItemView>(items::Item{upgrade.type, {}});
    view->forceNftFrame = view->isGroup = true;
    view->showItemDetails = false;
    _item->Init(view);
    if (auto hero = _heroesSubsystem->GetHeroById(upgrade.comparison.pawn.heroId))
        _hero->SetSubstitution("{hero}", _heroesSubsystem->GetHeroName(*hero));
    _name->SetRef(_itemsConfig->GetAppearance(upgrade.type).name);
    _level->setText(_itemsConfig->GetLevelAppearance(upgrade.type.identifier.level).sign);
    _price->SetText(upgrade.offer.price);
}

void UpgradesController::Created() {
    for (auto& place : _places) place->OnOpen.add(this, [this](const items::ItemType& type) { OnOpen(type); });
}

void UpgradesController::Show(std::vector<Upgrade> upgrades) {
    std::ranges::stable_sort(upgrades, std::greater(), [](const Upgrade& it) { return it.comparison.gain; });
    _amount = 0;
    std::vector<items::PawnType> helped;
    for (auto& upgrade : upgrades) {
        if (_amount == _places.size()) break;
        // The list is sorted by gain, so the first offer met for a pawn type is its best. Gains of
        // 9 and 7 for one type and 5 for another fill two places, with 9 and 5.
        if (std::ranges::count(helped, upgrade.type.pawnType)) continue;
        helped.push_back(upgrade.type.pawnType);
        _places[_amount++]->Init(upgrade);
    }
    MakeRoom(object().isActive());
}

void UpgradesController::MakeRoom(bool isShown) {
    auto margin = _list->margin();
    constexpr float toolbar = 120, gap = 24;
    margin.top = toolbar + (isShown && _amount ? find<Rect>()->height() + gap : 0);
    _list->setMargin(margin);
}

void UpgradesController::LateUpdate() {
    // A width of 1500 with 700 for each gives 2.14, cut to 2. A narrower row than 700 still shows
    // one.
    const auto room = std::size_t(std::max(1.f, find<Rect>()->width() / _least));
    for (std::size_t i = 0; i < _places.size(); ++i) SetActiveSafe(&_places[i]->object(), i < std::min(room, _amount));
}

}
