/*
 * Builds the quests of the chosen tab as rows and lets the player claim them one at a time. The
 * list makes its rows anew when the tab changes or the quests are loaded again. A row announces
 * the start and the end of its claim, and the list answers by locking and unlocking the claim
 * buttons of its rows; meanwhile it passes over quests that are loaded. The claim itself first
 * lets the points fly, then shrinks the row and completes the quest.
 */
#include "game/UI/Quests/QuestList.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::quests {

COMPONENT(QuestRowController, Component)
COMPONENT(QuestListController, Component)

// ---- a row -------------------------------------------------------------------------------------------------------
void QuestRowController::Init(const Quest& quest) {
    // Kept as a copy, since Update and Claim go by it long after this call.
    _quest = quest;
    _questNameText->setText(_questLocalization->GetTitle(quest.group));
    _questDescriptionText->setText(_questLocalization->GetDescription(quest.group, quest.maxCompletion));
    _rewardsText->setText(culture().format(quest.points, "N0"));
    _questIcon->setSprite(_questConfig->GetAppearance(quest.group));
    _progressText->setText(
        fmt::format("{} / {}", culture().format(quest.completion, "N0"), culture().format(quest.maxCompletion, "N0")));
    _questProgress->SetMaxValue(float(quest.maxCompletion));
    _questProgress->SetOnlyValue(float(quest.completion));
    SetActiveSafe(_isRunningControls, quest.IsRunning());
    SetActiveSafe(_isClaimableControls, quest.IsClaimable());
    SetActiveSafe(_isCompletedControls, quest.completed);
    _canvasGroup->setAlpha(quest.completed ? _closedOpacity : 1);
}

// The time is compared in whole minutes, so the text isn't written on each frame. _left begins at
// -1 and the clamped time is never below 0, so the first frame writes it in any case. Once the
// limit has passed it stays at 0.
void QuestRowController::Update() {
    if (!_resetText) return;
    const auto left = _quest.TimeLimit() - _communicationSubsystem->GetServerTimeCached();
    const auto minutes = std::chrono::floor<std::chrono::minutes>(std::max(left, {}));
    if (std::exchange(_left, minutes) != minutes) _resetText->setText(GetTimeLimitText());
}

// 1145 minutes of a daily quest are 19 hours and 5 minutes, "19h 5m"; 3064 minutes of a weekly one
// are 51 hours and 4 minutes, "2d 3h 4m".
std::string QuestRowController::GetTimeLimitText() const {
    const auto minutes = _left.count(), hours = minutes / 60;
    switch (_quest.interval) {
    case QuestInterval::Daily: return fmt::format("{}h {}m", hours, minutes % 60);
    case QuestInterval::Weekly: return fmt::format("{}d {}h {}m", hours / 24, hours % 24, minutes % 60);
    default: return "";
    }
}

// A tween still running is killed first, which resolves its promise as well: whoever waits for the
// row goes on even if the old tween never reaches its end.
Promise<> QuestRowController::scaleTo(float scale, float seconds) {
    killTweens(&object());
    Promise<> there;
    tweenLocalScale(transform(), vec3(scale), seconds)
        .ease(_animationEase)
        .onComplete([there] { there.Resolve(); })
        .onKill([there] { there.Resolve(); });
    return there;
}
// Created sets the scale to 0, so a row can't be seen until this is called, also when nothing is
// animated.
Promise<> QuestRowController::Show(bool isAnimated) { return scaleTo(1, isAnimated ? _animationDurationGrow : 0); }
Promise<> QuestRowController::Hide() { return scaleTo(0, _animationDurationShrink); }
void QuestRowController::ToggleEnable(bool value) { _claimButton->find<Button>()->setInteractable(value); }

// A press counts also when the screen is left right after it.
Task<> QuestRowController::Claim() {
    auto claiming = _claiming.take();
    if (!claiming || !_quest.IsClaimable()) co_return;
    OnQuestClaim();
    _claimButton->StartLoad(false);
    co_await find<QuestPointController>()->Claim(_quest);
    // The shrinking starts here but isn't awaited; CompleteQuest is given its promise. An inactive
    // row isn't shrunk and hands over a promise that is already resolved.
    auto hidden = isActive() ? Hide() : Promise<>::Resolved();
    co_await _questSubsystem->CompleteQuest(_quest, hidden);
    _questSubsystem->KeepUp().forget();    // also after a refusal the list is as the server has it
    OnQuestClaimed();
}

// ---- the list ----------------------------------------------------------------------------------------------------
Task<> QuestListController::Start() {
    // Building anew would destroy the row whose claim is still running, so quests loaded meanwhile
    // are passed over.
    _questSubsystem->OnQuestsLoaded.add(this, [this] {
        if (!_isClaiming) Init(false).forget();
    });
    _tabController->OnKeyChange.add(this, [this](QuestInterval) { Init(true).forget(); });
    return Init(true);
}

QuestRowController& QuestListController::Add(const Quest& quest, const SceneObject& source, SceneObject& container) {
    auto& row = *Instantiate<QuestRowController>(source, &container);
    row.Init(quest);
    row.OnQuestClaim.add(this, [this] { ToggleAllClaimableQuests(false); });
    row.OnQuestClaimed.add(this, [this] { ToggleAllClaimableQuests(true); });
    _rows.push_back(&row);
    return row;
}

Task<> QuestListController::Init(bool animateListItems) {
    co_await scope.join();
    co_await _building.newest();
    // _rows is emptied before the old rows go, so Add starts from nothing. A row may already have
    // gone with its scene, hence the check.
    for (auto& row : std::exchange(_rows, {}))
        if (row) Destroy(&row->object());
    const auto interval = _tabController->GetCurrentKey();
    for (auto& [each, badge] : _notificationBadges) SetActiveSafe(badge, _questSubsystem->HasClaimableQuests(each));
    SetActiveSafe(_lastingTab, !_questSubsystem->GetQuests(QuestInterval::Achievement).empty());
    auto quests = _questSubsystem->GetQuests(interval);
    SetActiveSafe(_noQuests, quests.empty());
    // Top-level quests come first and the others keep their order: with T on top, A, T, B become
    // T, A, B.
    std::ranges::stable_partition(quests,
                                  [&](auto& quest) { return _questSubsystem->QuestIsTopLevel(interval, quest); });
    for (auto& quest : quests) {
        const bool isTop = _questSubsystem->QuestIsTopLevel(interval, quest);
        Add(quest, isTop ? *_topLevelPrefab : *_questPrefab, isTop ? *_topLevelContainer : *_questListContainer)
            .Show(animateListItems);
        // The rows appear one after another: at 35 ms the fifth starts 140 ms after the first.
        // Without animation there is no wait between them.
        if (animateListItems) co_await Delay(_itemSpawnDelay);
    }
}

// False means that a claim has begun, true that it is over; _isClaiming is therefore the opposite.
void QuestListController::ToggleAllClaimableQuests(bool active) {
    _isClaiming = !active;
    for (auto& row : _rows)
        if (row) row->ToggleEnable(active);
}

}
