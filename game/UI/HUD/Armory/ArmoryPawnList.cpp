/*
 * Makes one card for each pawn of the list and keeps its state in line with the match. rebuild()
 * fills _pawns and _cards; after that, events from the filter and the match change selection,
 * visibility and enabled state on those same cards. flag() runs at the end of a rebuild and again
 * after the ghosts change, to mark who is placed and who can't join because the squad is full, too
 * strong or too weak. It reads IsEnabled() on each card, so the enabled state has to be set before
 * it runs.
 */
#include "game/UI/HUD/Armory/ArmoryPawnList.h"

#include "engine/widgets/Layout.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Kit/Sides/Sides.h"
#include "game/Kit/Sides/SortedArmory.h"

namespace tindlewick::hud {

COMPONENT(ArmoryPawnList, MatchWidget)

using cards::HeroDisplayController;

void ArmoryPawnList::Follow(match::EventBus& events) {
    _filter->OnChanged.add(this, &ArmoryPawnList::ApplyFilter);
    events.Pawns.OnSelected.add(this, [this](auto&) { HandlePawnSelected(); });
    events.Actions.OnPlanned.add(this, &ArmoryPawnList::HandleActionPlanned);
    events.Actions.OnCanceled.add(this, &ArmoryPawnList::HandleActionCanceled);
    followGhosts(events, this, [this] { HandleGhostsChanged().forget(); });
}

Task<> ArmoryPawnList::rebuild(std::vector<wire::GameplayPawn> pawns) {
    co_await scope.join();
    _filter->Reset();
    // The exchange empties _cards first, so whatever looks at the list while the old cards are
    // destroyed finds none of them.
    for (auto& card : std::exchange(_cards, {})) Destroy(&card->object());
    // Copied before the sorting below: _pawns keeps the order it was given in, and only the cards
    // follow the sorted one.
    _pawns = pawns;
    // Outside online matches SortLikeArmory isn't even called. There, or when it returns false,
    // the strongest come first and equals keep their order: 300, 500, 300 becomes 500, 300, 300
    // with the earlier 300 still ahead.
    if (match().type() != match::MatchType::Online || !SortLikeArmory(pawns, match()))
        std::ranges::stable_sort(pawns, std::greater{}, &wire::GameplayPawn::ancientPower);

    for (auto& pawn : pawns) {
        auto* card = Instantiate<HeroDisplayController>(*_pawnCardPrefab, &_scrollView->content().object());
        card->Init(pawn, true, {.readOnly = false, .showLevelUp = false});
        card->AddTo(*_toggleGroup);
        card->SetEnabled(!match().state().GetGhost(pawn.id));
        card->OnSelected.add(this, [this](auto& display) { OnPawnSelected(*display.gameplayPawn); });
        card->OnDeselected.add(this, [this](auto& display) { OnPawnDeselected(*display.gameplayPawn); });
        _cards.push_back(card);
    }
    bool hasSupport = std::ranges::any_of(_pawns, [](auto& pawn) { return !pawn.isCore; });
    if (auto* toggle = _filter->GetToggle(cards::Filter::Support)) toggle->object().setActive(hasSupport);
    _filter->ToggleSupport(true);
    // With four rows, 8 pawns hide the filter and 9 show it.
    _filter->object().setActive(int(_pawns.size()) > 2 * _rowsAtOnce);
    co_await flag();
}

// Whoever has to choose sees all of them, on a low screen too.
void ArmoryPawnList::LateUpdate() {
    // Divides the visible height among the rows. At a spacing of 10 and four rows, a view 750 high
    // gives (750 - 30) / 4 = 180 for each card; one 500 high gives 117, which is raised to the
    // least height of 150, and the rest has to be scrolled to.
    auto& grid = *_scrollView->content().find<Grid>();
    const float gaps = grid.spacing() * float(_rowsAtOnce - 1);
    const float height = std::floor((_scrollView->rect().height() - gaps) / float(_rowsAtOnce));
    const vec2 card(_mostCard.x, std::clamp(height, _leastCard.y, _mostCard.y));
    // The exchange stores the new size and yields the old one, so the grid is touched only when
    // the size has changed.
    if (std::exchange(_card, card) != card) grid.setCell(card);
}

// ---- which ones can join ------------------------------------------------------------------------------------------
Task<> ArmoryPawnList::flag() {
    co_await _flagging.newest();
    co_await WaitFor::Frames(1);
    int placed = int(ghostsOf(match(), match().player()).size());
    for (auto& card : _cards)
        if (auto* sign = card->object().child("Placed"))
            sign->setActive(bool(match().state().GetGhost(card->gameplayPawn()->id)));
    // Cards that already carry the mark are visited too, or it could never be taken off again once
    // a ghost is gone. The same holds for the two loops further down.
    for (auto& card : _cards)
        if ((card->IsEnabled() || card->hasSquadSizeReached()) && !card->isOverpowered())
            card->SetSquadSizeReached(placed >= match().placements(), false);
    co_await WaitFor::Frames(1);

    // The squad is made of the player's ghosts and of his other pawns in the match, without the
    // commander. Pawns of this list that aren't among them go in through AddRest, compared by id
    // so that none is counted twice.
    match::SquadPower squad(match(), match().player());
    auto joined = ghostsOf(match(), match().player());
    for (auto& pawn : pawnsOf(match(), match().player()))
        if (pawn->type != wire::PawnType::Commander) joined.push_back(pawn);
    for (auto& pawn : joined) squad.Add(pawn->attributes.numbers().ancientPower);
    for (auto& pawn : _pawns)
        if (std::ranges::none_of(joined, [&](auto& other) { return other->id == pawn.id; })) squad.AddRest(pawn);

    for (auto& card : _cards)
        if (card->IsEnabled() || card->isOverpowered())
            card->SetOverpowered(squad.IsOverpowered(*card->gameplayPawn()), false);
    co_await WaitFor::Frames(1);
    for (auto& card : _cards)
        if (card->IsEnabled() || card->isUnderpowered())
            card->SetUnderpowered(squad.IsUnderpowered(*card->gameplayPawn()), false);
}

HeroDisplayController* ArmoryPawnList::GetCard(const Guid& id) const {
    auto found = std::ranges::find_if(_cards, [&](auto& card) { return card->gameplayPawn()->id == id; });
    return found == _cards.end() ? nullptr : found->get();
}

// A card that the filter has hidden doesn't count, even if it is enabled. The result keeps the
// order of the cards.
std::vector<HeroDisplayController*> ArmoryPawnList::GetPlacables() const {
    std::vector<HeroDisplayController*> placeable;
    for (auto& card : _cards)
        if (card->object().isActiveSelf() && card->IsEnabled()) placeable.push_back(card.get());
    return placeable;
}

HeroDisplayController* ArmoryPawnList::GetFirstPlaceable(wire::PawnType type, bool isCore,
                                                         const std::vector<Guid>& ignore) const {
    for (auto* card : GetPlacables()) {
        auto& pawn = *card->gameplayPawn();
        // None as type accepts any type, but isCore has to match in either case. As cards are
        // sorted, the first match is also the foremost one in the list.
        bool isAsked = pawn.isCore == isCore && (type == wire::PawnType::None || pawn.type == type);
        if (isAsked && std::ranges::find(ignore, pawn.id) == ignore.end()) return card;
    }
    return nullptr;
}

// ---- what happens around it ---------------------------------------------------------------------------------------
void ArmoryPawnList::ApplyFilter() {
    // Deselecting can call out to listeners, so the loop runs over a copy that stays valid if one
    // of them changes _cards.
    for (auto& card : std::vector(_cards)) {
        bool isIncluded = _filter->Include(*card->gameplayPawn());
        if (!isIncluded) card->Deselect();
        card->object().setActive(isIncluded);
    }
}

void ArmoryPawnList::HandlePawnSelected() {
    for (auto& card : std::vector(_cards)) card->Deselect();
}

void ArmoryPawnList::HandleActionPlanned(actions::ActionPtr action) {
    // A pawn about to be removed gets its card selected, if it has one here; other actions leave
    // the cards alone.
    if (action->type != actions::ActionType::Remove) return;
    if (auto* card = GetCard(static_cast<actions::RemoveAction&>(*action).pawn.id)) card->Select(true);
}

Task<> ArmoryPawnList::HandleActionCanceled(actions::ActionPtr action) {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    using actions::ActionType;
    // Only these two kinds of action are read for a pawn; others give null and change nothing. The
    // pointer leads into the action, which this coroutine holds by its own parameter.
    auto* pawn = action->type == ActionType::Place    ? &static_cast<actions::PlaceAction&>(*action).pawn
                 : action->type == ActionType::Remove ? &static_cast<actions::RemoveAction&>(*action).pawn
                                                      : nullptr;
    if (auto* card = pawn ? GetCard(pawn->id) : nullptr) card->Deselect();
}

Task<> ArmoryPawnList::HandleGhostsChanged() {
    co_await scope.join();
    // In the opponent's turn the cards stay as they are.
    if (match().isOpponentTurn()) co_return;
    co_await WaitFor::Frames(1);
    for (auto& card : std::vector(_cards)) {
        bool isPlaced = bool(match().state().GetGhost(card->gameplayPawn()->id));
        // Has to come before SetEnabled, since it asks for the state the card had until now: one
        // that has just been placed gives up its selection.
        if (isPlaced && card->IsEnabled()) card->Deselect();
        card->SetEnabled(!isPlaced);
    }
    co_await flag();
}

}
