/*
 * Shows what a trade may yield as a list of cards with their chances. The overview switches
 * between an empty, a loading and a result container, one at a time. A new result first clears the
 * old cards, then evens out the chances, sorts them, creates a card for each and lets EndLoad pick
 * the container.
 */
#include "game/UI/Forge/TradeOutcome.h"

#include "engine/base/Collections.h"
#include "engine/base/Culture.h"
#include "engine/base/Percent.h"

namespace tindlewick::forge {

COMPONENT(TradeUpResultController, Component)
COMPONENT(TradeResultOverviewController, Component)

using items::QualityStatics;

void TradeUpResultController::Init(const items::ItemType& type, float chance) {
    auto view = Create<items::ItemView>(items::Item{type, {}});
    view->forceNftFrame = true;
    _itemController->Init(view);
    // A chance of 0.125 becomes 12.50, written in the manner of the current culture.
    _percentageText->setText(percent(culture().format(chance * 100, "N2")));
}

void TradeResultOverviewController::show(const SceneObject* container) {
    for (auto& each : {_resultContainer, _emptyContainer, _loadingContainer})
        SetActiveSafe(each, each.get() == container);
}

void TradeResultOverviewController::Init() { show(_emptyContainer.get()); }
void TradeResultOverviewController::Load() { show(_loadingContainer.get()); }
void TradeResultOverviewController::EndLoad() {
    show(_outcomeItems.empty() ? _emptyContainer.get() : _resultContainer.get());
}

void TradeResultOverviewController::Init(const ForgeSubsystem::Outcome& result) {
    for (auto& card : _itemsContainer->children()) Destroy(card.get());
    _outcomeItems.clear();
    // The old cards and their list are gone by now, so a later EndLoad comes to the empty
    // container as well.
    if (!result) return Init();
    _outcomeItemsAmount->SetSubstitution("[AMOUNT]", std::to_string(result->items.size()));
    auto quality = [](int points) {
        return QualityStatics::FormatWholePercentage(QualityStatics::PointsToWholePercentage(points));
    };
    _percentageText->setText(quality(result->minQuality) + " - " + quality(result->maxQuality));

    constexpr float whole = 10000;    // hundredths of a per cent: what is shown adds up to 100 %
    // A chance of 0.25 goes in as 2500 of 10000 units and comes back as 0.25.
    _outcomeItems = DistributeValues(
        result->items, [](auto& item) { return item.chance * whole; },
        [this](auto& item, float units) {
            auto type = _itemSubsystem->GetItemTypeByIdentifier({item.nftType, item.level});
            // An unknown type still gets its card, as None, so its share isn't lost from the sum.
            return Outcome{type.value_or(items::ItemType::None()), units / whole};
        },
        whole);
    // Descending: the rarest first, and the likelier first within a rarity. The cards below are
    // created in this order.
    std::ranges::stable_sort(_outcomeItems, std::greater(),
                             [](auto& outcome) { return std::pair(outcome.type.rarity, outcome.chance); });
    for (auto& [type, chance] : _outcomeItems)
        Instantiate(*_outcomeItemTemplate, _itemsContainer.get())->find<TradeUpResultController>()->Init(type, chance);
    EndLoad();
}

}
