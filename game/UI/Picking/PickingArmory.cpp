/*
 * Keeps a list of cards for the pawns a player may pick, and slides it away when there is nothing
 * to choose. rebuild makes the cards, while Refresh compares them with the picking slots and sets
 * what is shown, selected, greyed or marked as too strong or too weak. open decides whether the
 * list is there and moves _share between 0 and 1, from which width tells the neighbours how much
 * room is taken. fit chooses columns and card height from the counts that Refresh leaves in
 * _wanted. Events for turn, picks and filter lead back into open and Refresh.
 */
#include "game/UI/Picking/PickingArmory.h"

#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/Layout.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Kit/GrayScaleApplier.h"
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/Sides/SortedArmory.h"

namespace tindlewick::picking {

COMPONENT(PickingArmory, hud::MatchWidget)

using cards::HeroDisplayController;

void PickingArmory::Follow(match::EventBus& events) {
    _filter->OnChanged.add(this, &PickingArmory::HandleFilterChanged);
    events.Gameplay.OnTurnChanged.add(this, &PickingArmory::HandleTurnChanged);
    events.Picking.OnUpdate.add(this, &PickingArmory::HandlePickingUpdate);
}

static void explainPower(const HeroDisplayController& hero) {
    const auto area = hero.find<Rect>()->onScreen();
    const bool isTooStrong = hero.isOverpowered();
    cards::Explain(localization::translated(isTooStrong ? "Heroes/TooStrong" : "Heroes/TooWeak"),
                   localization::translated(isTooStrong ? "Picking/TooStrong" : "Picking/TooWeak"),
                   {area.middle().x, area.y});
}

// What can't be used isn't there: the field gets its room.
void PickingArmory::open(bool instant) {
    const bool isOwn = match().isInPickingPhase() && match().isPlayerTurn();
    const auto slots = match().state().GetPickingSlots(match().player());
    // One slot that is neither locked nor filled is enough to keep the list open; in the
    // opponent's turn it closes regardless.
    const bool isOpen = isOwn && std::ranges::any_of(slots, [](auto& slot) { return !slot.locked && !slot.id; });
    // The new state is stored in any case, but a tween starts only on a change; instant applies
    // the state even without one.
    if (std::exchange(_isOpen, isOpen) == isOpen && !instant) return;
    killTweens(this);
    _list->setTakesPointer(isOpen);
    _choosing->setTakesPointer(isOpen);
    if (instant) return show(isOpen);
    // isMoving holds until then, so a tap on a sliding card picks nobody.
    _stillAt = Application::current().time() + double(_moving);
    // The tween starts from the present _share, so a list turned back halfway doesn't jump.
    tweenTo([this] { return _share; }, [this](float share) { show(share); }, isOpen, _moving)
        .target(this)
        .ease(Ease::InOutCubic);
}

// It is seen where the field has left.
void PickingArmory::show(float share) {
    _share = share;
    // The first half of the way only makes room: at a share of 0.5 the list is still invisible, at
    // 0.75 it is half visible.
    const float alpha = std::max(0.f, share * 2 - 1);
    _list->setAlpha(alpha);
    _choosing->setAlpha(alpha);
}

float PickingArmory::width() const { return _share * (_list->find<Rect>()->width() + _besideSquad); }

Task<> PickingArmory::rebuild(std::vector<wire::GameplayPawn> armory) {
    co_await scope.join();
    open(true);
    // The member is emptied before the old cards are destroyed, so it holds no card that is on its
    // way out.
    for (auto& hero : std::exchange(_heroes, {})) Destroy(&hero->object());
    hud::SortLikeArmory(armory, match());
    for (auto& pawn : armory) {
        auto& container = pawn.isCore ? _coreContainer : _supportContainer;
        auto* hero = Instantiate<HeroDisplayController>(*_heroPrefab, container.get());
        hero->Init(pawn, false, {.showLevelUp = false});
        hero->OnHeroClicked.add(this, [this](const Ref<HeroDisplayController>& clicked) {
            // A pawn that doesn't fit explains itself instead of being picked, even while the list
            // moves.
            if (clicked->isOverpowered() || clicked->isUnderpowered()) return explainPower(*clicked);
            if (!clicked->isSelected() && clicked->IsEnabled() && !isMoving()) OnHeroClick(*clicked->gameplayPawn());
        });
        _heroes.push_back(hero);
    }
    _filter->ToggleSupport(true);
    co_await Refresh();
}

HeroDisplayController* PickingArmory::GetHero(const Guid& pawnId) const {
    auto found = std::ranges::find_if(_heroes, [&](auto& hero) { return hero->gameplayPawn()->id == pawnId; });
    return found == _heroes.end() ? nullptr : found->get();
}

// The eye goes to those who are still free.
void PickingArmory::showPicked(HeroDisplayController& hero, bool isPicked) const {
    auto* sign = hero.object().child("Settled");
    // The sign itself remembers the last state. Without this return each refresh would start the
    // fade again.
    if (sign->isActiveSelf() == isPicked) return;
    sign->setActive(isPicked);
    if (isPicked) hero.find<kit::GrayScaleApplier>()->Activate();
    else hero.SetEnabled(true);
    hero.find<OpacityGroup>()->tweenAlpha(isPicked ? _pickedAlpha : 1, 0.15f);
}

// As few beside each other as leave all of them a face: the rest of the width belongs to the field.
void PickingArmory::fit() {
    constexpr float heading = 40, betweenParts = 12, between = 10, whole = 220;    // a card with all of a hat
    constexpr std::size_t most = 4;
    auto& list = *_list->find<Rect>();
    _wanted.room = _scrollRect->find<Rect>()->height();
    // This runs in each LateUpdate, so it ends early unless the counts or the height have changed.
    // With no cards there would be no rows to divide by.
    if (_wanted == _fitted || _wanted.core + _wanted.support == 0) return;
    _fitted = _wanted;
    // Cards are about to change places, so picks are blocked for a moment here too.
    _stillAt = Application::current().time() + double(_moving);
    const float around = list.width() - _scrollRect->find<Rect>()->width();
    auto widthOf = [&](std::size_t columns) { return float(columns) * (_least.x + between) - between + around; };
    // The width that remains beside a square field as high as the list; further columns may use it
    // but not exceed it.
    const float besideField = find<Rect>()->width() - 2 * list.at().x - list.height() - _besideSquad;
    std::size_t columns = 1;
    float height = 0;
    // Columns are added while cards would be lower than the least height, and beyond that while
    // they are below 220 and the field loses nothing. The height starts at 0, so there are at
    // least two columns.
    while (columns < most && (height < _least.y || (height < whole && widthOf(columns + 1) <= besideField))) {
        ++columns;
        float room = _fitted.room + betweenParts;
        std::size_t rows = 0;
        // Five core and three support cards in a room of 1000 leave 1012 - 2 * 42 = 928. Two
        // columns need 3 + 2 = 5 rows of 175.6, just below 176; three need 2 + 1 = 3 rows of about
        // 299, which the clamp below lowers to 262.
        for (auto cards : {_fitted.core, _fitted.support})
            if (cards) rows += (cards + columns - 1) / columns, room -= heading + betweenParts - between;
        height = room / float(rows) - between;
    }
    const vec2 cell(_least.x, std::clamp(height, _least.y, _highest));
    for (auto& container : {_coreContainer, _supportContainer}) {
        container->find<Grid>()->setColumns(int(columns));
        container->find<Grid>()->setCell({cell.x, cell.y});
    }
    list.setWidth(widthOf(columns));
    _scrollRect->setVerticalPosition(1);
}

Task<> PickingArmory::Refresh() {
    co_await _refreshing.newest();
    auto slots = match().state().GetPickingSlots(match().player());
    std::size_t core = 0, support = 0;
    _wanted = {};
    for (auto& hero : _heroes) {
        auto& pawn = *hero->gameplayPawn();
        const auto slot = std::ranges::find(slots, pawn.id, &wire::PickingSlot::id);
        const bool isPicked = slot != slots.end(), isSettled = isPicked && slot->locked;    // in an earlier turn
        // Whoever stands in the squad for good is seen there. Those of this turn keep their places: the next tap is on
        // its way already.
        const bool isShown = _filter->Include(pawn) && !isSettled;
        hero->object().setActive(isShown);
        if (isShown) ++(pawn.isCore ? core : support);
        if (!isSettled) ++(pawn.isCore ? _wanted.core : _wanted.support);    // a filter moves no other card
        if (isPicked && !isSettled) hero->Select(true);
        else hero->Deselect();
        if (isSettled) hero->SetEnabled(false);
        else showPicked(*hero, isPicked);
    }
    // A part without visible cards loses its heading as well.
    _core->setActive(core);
    _support->setActive(support);
    fit();
    if (!_isOpen) co_return;

    // Cards that already carry the flag are visited even when disabled, so that a flag which no
    // longer holds can be taken back.
    auto mark = [this](auto isFlagged, auto flag) {
        for (auto& hero : _heroes)
            if (!hero->isSelected() && (hero->IsEnabled() || isFlagged(*hero))) flag(*hero);
    };
    // The two checks are spread over two frames, and the squad is read after the first wait.
    co_await WaitFor::Frames(1);
    auto squad = match::PickedSquad(match(), match().player());
    mark([](auto& hero) { return hero.isOverpowered(); },
         [&](auto& hero) { hero.SetOverpowered(squad.IsOverpowered(*hero.gameplayPawn()), false); });
    co_await WaitFor::Frames(1);
    mark([](auto& hero) { return hero.isUnderpowered(); },
         [&](auto& hero) { hero.SetUnderpowered(squad.IsUnderpowered(*hero.gameplayPawn()), false); });
}

Task<> PickingArmory::HandleTurnChanged() {
    open(false);
    _filter->Reset();    // whoever looked for one class has found it
    _filter->ToggleSupport(true);
    return Refresh();
}

Task<> PickingArmory::HandlePickingUpdate() {
    co_await scope.join();
    open(false);
    // open comes before this check, because the list must also close when the turn or the phase is
    // over.
    if (match().isOpponentTurn() || !match().isInPickingPhase()) co_return;
    co_await WaitFor::Frames(1);
    co_await Refresh();
}

Task<> PickingArmory::HandleFilterChanged() {
    co_await scope.join();
    co_await Refresh();
    co_await WaitFor::Frames(1);
    // The refresh may change how long the content is, so the list goes to its top a frame later.
    _scrollRect->setVerticalPosition(1);
}

}
