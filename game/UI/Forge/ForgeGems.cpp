/*
 * Lets the player choose a gem by rarity and attribute, lists its levels with what they cost, and
 * has them made. Both choices end in ShowType, which finds the type for each level and fills the
 * rows; updates of the items lead there as well. A press on a row runs
 * HandleForgeGemsButtonClicked, which asks for the amount in a popup and passes it to Make.
 * Meanwhile _isMaking keeps the rows locked, and the transactions that come back are noted as
 * pending.
 */
#include "game/UI/Forge/ForgeGems.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Core/Player/AnalyticsNames.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Forge/CreateGems.h"

namespace tindlewick::forge {

COMPONENT(ForgeGemLevel, Component)
COMPONENT(ForgeGemsController, inventory::TabContent)

using items::ItemType, items::ItemView;
using Self = ForgeGemsController;

// Both the amount a row shows and the way Make divides its inputs rest on this, so they agree.
static constexpr int gemsForOne = 3;

void ForgeGemLevel::Init(const ItemType& type, int owned, const std::string& boost, int dust, int gemsBelow) {
    _level = type.identifier.level;
    auto view = Create<ItemView>(items::Item{type, {}});
    view->isGroup = view->forceNftFrame = true;
    view->isMissing = !owned;
    view->OnItemClicked.add(
        this, [this](Ref<ItemView> view) { inventory::Explain(_item->find<Rect>(), view->item).forget(); });
    _item->Init(view);
    _sign->setText(_itemsConfig->GetLevelAppearance(_level).sign);
    _owned->setText("x" + culture().format(owned, "N0"));
    _boost->setText(boost);
    _cost->Init(type.rarity, dust);
    // The first level is made of dust alone, so its row hides the gems and needs nothing further.
    const bool isMerged = _level > Level::One;
    SetActiveSafe(_gems, isMerged);
    if (!isMerged) return;
    _gemIcon->setSprite(_itemsConfig->GetAppearance(type).image);
    _gemAmount->setText(std::to_string(gemsForOne));
    // With 2 of the level below the amount gets the missing colour, from 3 on it gets none.
    _gemAmount->setColor(gemsBelow < gemsForOne ? std::optional(_missingColor) : std::nullopt);
}

// ---- which gem ---------------------------------------------------------------------------------------------------
void Self::Created() {
    for (auto& [rarity, toggle] : _rarityToggles)
        toggle->onValueChanged.add(this, [this, rarity = rarity](bool isOn) {
            // A toggle that goes off is ignored, as the one that goes on does the selecting.
            if (isOn) SelectRarity(rarity);
        });
    for (auto& [attribute, toggle] : _gemToggles)
        toggle->onValueChanged.add(this, [this, attribute = attribute](bool isOn) {
            if (isOn) SelectBoostAttribute(attribute);
        });
    for (auto& [level, row] : _levelItems) row->OnForge.add(this, &Self::HandleForgeGemsButtonClicked);
}

void Self::Activate() {
    TabContent::Activate();
    _listening.on(_itemSubsystem->OnItemsUpdated, this, &Self::ShowType);
    // Each activation starts from the same choice. This first call still draws with the attribute
    // from before, which the next one puts right.
    SelectRarity(Rarity::Uncommon);
    SelectBoostAttribute(GemAttribute::Quality);
}

void Self::SelectRarity(Rarity rarity) {
    _selectedRarity = rarity;
    // Set without notice, or the toggles would call back into this method.
    for (auto& [key, toggle] : _rarityToggles) toggle->SetIsOnWithoutNotify(key == rarity);
    ShowType();
}

void Self::SelectBoostAttribute(GemAttribute attribute) {
    _selectedAttribute = attribute;
    for (auto& [key, toggle] : _gemToggles) toggle->SetIsOnWithoutNotify(key == attribute);
    ShowType();
}

void Self::step(int by) {
    auto kinds = ToList<GemAttribute>();
    std::erase(kinds, GemAttribute::None);
    const int count = int(kinds.size()), at = int(std::ranges::find(kinds, _selectedAttribute) - kinds.begin());
    // The count is added so that a step back doesn't turn negative: with 5 kinds, from 0 by -1, it
    // is (0 - 1 + 5) % 5 = 4, the last. This holds for steps down to minus the count.
    SelectBoostAttribute(kinds[std::size_t((at + by + count) % count)]);
}

std::optional<ItemType> Self::typeAt(Level level) const {
    for (auto& type : _itemSubsystem->GetItemTypesByNFTTypes(items::ItemSubsystem::GemTypes())) {
        // A type tells its rarity and level itself. The attribute is in the gem data, which is
        // looked up only for types that pass here.
        if (type.rarity != _selectedRarity || type.identifier.level != level) continue;
        auto gem = _itemSubsystem->GetGemData(type.identifier);
        if (gem && gem->attribute == _selectedAttribute) return type;
    }
    return {};
}

void Self::ShowType() {
    const auto first = typeAt(Level::One);
    if (!first) return;    // the one that is shown stays
    // The first level stands for the whole choice on the anvil and in the header, whichever levels
    // are owned.
    _anvil->Lay(items::Item{*first, {}});
    _header->Init(*first);
    _selectedTypeDesc->setText(_attributesConfig->BuildGemAttributeText(_selectedAttribute));
    auto& costs = _configSubsystem->server().dustSettings;
    // Carries the owned amount on to the next row: with 5 of level one and 2 of level two, the row
    // of level two gets 5 and that of level three 2. So the levels have to come in rising order. A
    // level without a type leaves it as it was.
    int below = 0;
    for (auto& [level, row] : _levelItems) {
        const auto type = typeAt(level);
        SetActiveSafe(&row->object(), type.has_value());
        if (!type) continue;
        const int owned = int(_itemSubsystem->GetNFTItemsByIdentifier(type->identifier, true, false).size());
        // There is gem data here, since typeAt returns no type without it. A boost of 0.123456
        // becomes 12.3456 and, rounded to two places below, +12.35%.
        const auto boost = _itemSubsystem->GetGemData(type->identifier)->boost * 100;
        row->Init(*type, owned, fmt::format("+{}%", culture().format(std::round(boost * 100) / 100, "0.##")),
                  level == Level::One ? costs.costPerGemMint : costs.costPerGemMerge, std::exchange(below, owned));
        // An update of the items can come while gems are being made, and must not unlock the rows
        // then.
        if (!_isMaking) row->setInteractable(true);
    }
}

// ---- making them -------------------------------------------------------------------------------------------------
Task<> Self::HandleForgeGemsButtonClicked(Level level) {
    co_await scope.join();
    // A copy taken before the popup opens, so what is made is what was asked about, even if the
    // choice changes meanwhile.
    const auto type = typeAt(level);
    if (!type || _isMaking) co_return;
    auto& popup = ui::UIInstancer::Instance()->SpawnPopup(*_createGemsPopup);
    Ref<ForgeCreateGemsPopupController> question = popup.find<ForgeCreateGemsPopupController>();
    auto answer = question->Open(*type);
    if (co_await answer != PopupResult::Yes) co_return;
    // The popup may be gone once its answer is here; the amount then counts as 0 and nothing is
    // made.
    const int amount = question ? question->Amount() : 0;
    if (amount < 1) co_return;

    _isMaking = true;
    for (auto& [key, row] : _levelItems) row->setInteractable(false);
    {
        // Lives to the end of this block, so the row is held for as long as the requests run and
        // let go before the rows are drawn anew.
        auto waiting = (*_levelItems.find(level))->Hold();
        auto transactions = co_await Make(*type, amount);
        // An empty list means that a request failed or none brought an id, and then nothing is
        // noted as pending.
        if (!transactions.empty()) _itemSubsystem->AddPendingGemMint(std::move(transactions), *type, amount);
    }
    // Cleared before ShowType, which would otherwise leave the rows locked.
    _isMaking = false;
    ShowType();
}

/// In as many requests as the server wants. After the first that fails no other is sent.
Task<std::vector<std::string>> Self::Make(ItemType type, int amount) {
    co_await scope.join();
    auto& costs = _configSubsystem->server().dustSettings;
    const auto level = type.identifier.level;
    const bool isNew = level == Level::One;
    const int most = isNew ? costs.maxAmountOfGemsMint : costs.maxAmountOfGemsMerge;
    std::vector<std::string> inputs, transactions;
    // The ids are gathered once, before the first request, so that the stretches taken below don't
    // overlap.
    if (!isNew)
        for (auto& gem :
             _itemSubsystem->GetNFTItemsByIdentifier({type.identifier.type, Level(int(level) - 1)}, false, false))
            inputs.push_back(gem.id);
    try {
        // With 25 wanted and at most 10 to a request, this sends 10, 10 and 5. A limit of 0 sends
        // nothing; without that check made would never grow and the loop never end.
        for (int made = 0; made < amount && most > 0;) {
            const int next = std::min(amount - made, most);
            items::ItemSubsystem::TransactionId transaction;
            if (isNew) transaction = co_await _itemSubsystem->CreateGem(type, next);
            else {
                // With 4 made and 2 to come, this takes the ids from 12 up to but not including
                // 18. Both ends are cut at the number of ids, so a list that is too short gives a
                // shorter or empty stretch.
                const auto from = inputs.begin() + std::min(std::ptrdiff_t(gemsForOne) * made, std::ssize(inputs));
                const auto to =
                    inputs.begin() + std::min(std::ptrdiff_t(gemsForOne) * (made + next), std::ssize(inputs));
                transaction = co_await _itemSubsystem->MergeGems({from, to});
            }
            // A request that brings no id adds nothing here, yet counts as made, so the loop moves
            // on.
            if (transaction && !transaction->empty()) transactions.push_back(*transaction);
            made += next;
        }
    } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
        co_return {};
    }
    // Only reached when no request threw. Merging logs both sides, so 4 gems made count as 12 put
    // in.
    const auto name = nameOf(type.identifier.type);
    if (isNew) analytics::LogEvent(analytics::EventCreateGems, {{"gem_type", name}, {"amount", amount}});
    else
        analytics::LogEvent(analytics::EventForgeGems, {{"gem_type", name},
                                                        {"input_level", nameOf(Level(int(level) - 1))},
                                                        {"output_level", nameOf(level)},
                                                        {"input_amount", gemsForOne * amount},
                                                        {"output_amount", amount}});
    co_return transactions;
}

}
