/*
 * Shows one quest as a card and lets the player claim it, exchange it or go where it is done. Init
 * compares the new quest with the one held: a different one goes through Turn, which shrinks the
 * card, refills it and lets it grow, while mere progress goes straight to Refresh. Claim and
 * RerollQuest share the _working guard, so one excludes the other. As Init can replace _quest
 * during a wait, Claim works on a copy and looks at _quest again afterwards.
 */
#include "game/UI/Quests/QuestController.h"

#include "engine/base/Enums.h"
#include "engine/motion/TransformTweens.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::quests {

COMPONENT(kit::TabController<QuestInterval>, Component)
COMPONENT(QuestsTabController, kit::TabController<QuestInterval>)
COMPONENT(RecurringQuestContainer, Component)
COMPONENT(QuestController, Component)

// ---- what is open ------------------------------------------------------------------------------------------------
void RecurringQuestContainer::Init(const Quest& quest) {
    const bool isClaimable = quest.IsClaimable();
    // A completed quest that can't be claimed shows neither the open nor the claimable part.
    SetActiveSafe(_openContainer, !quest.completed && !isClaimable);
    for (auto& part : {_claimableContainer, _claimablePlate}) SetActiveSafe(part, isClaimable);
    SetActiveSafe(_notificationBadge, isClaimable);
    _claimableButton->setInteractable(isClaimable);
    _progressText->setText(fmt::format("<b>{}</b>/{}", culture().format(quest.completion, "N0"),
                                       culture().format(quest.maxCompletion, "N0")));
    _progressSlider->SetMaxValue(float(quest.maxCompletion));
    _progressSlider->SetOnlyValue(float(quest.completion));
}

// ---- the card ----------------------------------------------------------------------------------------------------
void QuestController::Created() { transform().setLocalScale(vec3(0)); }

// Progress is left out on purpose: a completion going from 3 to 4 refreshes the numbers in place,
// while a change of completed turns the card.
static bool isSame(const Quest& one, const Quest& other) {
    return std::tie(one.id, one.group, one.timeLimit, one.completed)
           == std::tie(other.id, other.group, other.timeLimit, other.completed);
}

void QuestController::Init(std::optional<Quest> quest, float delay) {
    // A card with a quest of the same interval has something to shrink first. An empty card, or
    // one that changes its interval, just grows.
    const bool wasShown = _quest && quest && _quest->interval == quest->interval;
    const bool isKnown = wasShown && isSame(*_quest, *quest);
    _quest = std::move(quest);
    if (!isKnown) Turn(wasShown, delay).forget();
    else if (!_turning) Refresh();
}

Task<> QuestController::Turn(bool wasShown, float delay) {
    co_await scope.join();
    co_await _turn.newest();
    auto turning = _turning.take();
    // The growing at the end of Turn is not awaited, so one from an earlier turn may still be
    // running and would work against this one.
    killTweens(&object());
    SetActiveSafe(&object(), _quest.has_value());
    if (!_quest) co_return;
    // The widgets still show the old quest here, although _quest is already the new one; they are
    // refilled at scale zero.
    if (wasShown) co_await tweenLocalScale(transform(), vec3(0), _hideAnimation.duration).ease(_hideAnimation.easing);
    transform().setLocalScale(vec3(0));
    Refresh();
    tweenLocalScale(transform(), vec3(_showAnimation.targetValue), _showAnimation.duration)
        .ease(_showAnimation.easing)
        .delay(delay);
}

// Needs a quest to be set: it reads _quest unchecked, and its callers make sure of it.
void QuestController::Refresh() {
    auto& quest = *_quest;
    _title->setText(_questLocalizationConfig->GetTitle(quest.group));
    _description->setText(_questLocalizationConfig->GetDescription(quest.group, quest.maxCompletion));
    _points->setText(culture().format(quest.points, "N0"));
    _picture->setSprite(_questConfig->GetAppearance(quest.group));
    SetActiveSafe(_completedContainer, quest.completed);
    SetActiveSafe(&_recurringQuestContainer->object(), !quest.completed);
    _recurringQuestContainer->Init(quest);
    _opacityGroup->setAlpha(quest.completed ? _completedAlpha : 1);

    const bool isExchanged =
        quest.interval == QuestInterval::Daily ? _questSubsystem->DailyRerolled() : _questSubsystem->WeeklyRerolled();
    // One exchange counts for the whole interval, so after a daily one the button is gone from the
    // other daily quests too.
    SetActiveSafe(&_closeButtonContainer->object(), quest.IsRunning() && !isExchanged);
}

// A press counts also when the screen is left right after it.
Task<> QuestController::Claim() {
    auto working = _working.take();
    if (!working || !_quest || !_quest->IsClaimable()) co_return;
    // A copy, because Init may replace _quest while the calls below are waiting.
    const auto quest = *_quest;
    _claimLoadable->StartLoad(false);
    try {
        // The points come first, and if that throws, CompleteQuest is not reached.
        co_await find<QuestPointController>()->Claim(quest);
        co_await _questSubsystem->CompleteQuest(quest);
    } catch (const std::exception&) {
        _questSubsystem->KeepUp().forget();    // it has said why; what the server refuses may be old
    }
    co_await scope.join();
    _claimLoadable->EndLoad(false, true);
    // The quest may have been taken away or replaced during the wait, and a turn in progress
    // refreshes the card itself.
    if (_quest && !_turning) Refresh();
}

Task<> QuestController::RerollQuest() {
    co_await scope.join();
    auto working = _working.take();
    if (!working || !_quest || !_quest->IsRunning()) co_return;
    // Disabled until the answer is there; _working would drop further presses anyway, and Claim's
    // as well.
    _closeButtonContainer->setInteractable(false);
    auto other = co_await _questSubsystem->RerollQuest(_quest->interval, _quest->group);    // it tells of it itself
    if (!other) _questSubsystem->KeepUp().forget();
    _closeButtonContainer->setInteractable(true);
}

// Most are done in a match, and the way to one begins in the hub; which also tells when the market opens.
void QuestController::Go() {
    using enum ui::MainMenuFunction;
    if (!_quest) return;
    // The start of the group's name decides the way: one with "OpenChest" leads to the inventory's
    // chest tab. A "BuyItems" quest without a marketplace in the hub falls through to the last
    // case, which closes the screen around the card.
    const std::string_view name = nameOf(_quest->group);
    auto* hub = ui::UIInstancer::Instance();
    if (name.starts_with("OpenChest")) hub->SpawnMainMenuFunction(Inventory, {{"tab", "Chests"}}).forget();
    else if (name.starts_with("MergeItems") || name.starts_with("SellItems"))
        hub->SpawnMainMenuFunction(Inventory).forget();
    else if (name.starts_with("BuyItems") && hub->HasMainMenuFunction(Marketplace))
        hub->SpawnMainMenuFunction(Marketplace).forget();
    else if (auto* screen = findAbove<mainmenu::MainMenuFunctionController>()) screen->Close();
}

}
