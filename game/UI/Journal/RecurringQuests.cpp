/*
 * Lists the quests of the chosen interval on cards and counts them towards a top-level quest.
 * RecurringQuestsController gathers them with Listed when quests load or complete, the tab changes
 * or the page is enabled, fills the cards and hands the list to RecurringQuestsProgressController.
 * That one keeps the list, compares the next one with what its markers show to decide which of
 * them animate, and claims the top-level quest from it.
 */
#include "game/UI/Journal/RecurringQuests.h"

#include "engine/base/Collections.h"

namespace tindlewick::journal {

COMPONENT(RecurringQuestsProgressController, Component)
COMPONENT(RecurringQuestsController, Component)

// ---- all of them together ----------------------------------------------------------------------------------------
void RecurringQuestsProgressController::Init(ListedQuests listed, QuestInterval interval) {
    // Evaluated before _listed is replaced: an interval other than the last one, or an empty list
    // until now, sets the markers at once instead of animating them.
    const bool isAnother = std::exchange(_interval, interval) != interval || _listed.quests.empty();
    _listed = std::move(listed);
    SetActiveSafe(&object(), _listed.topLevelQuest.has_value());
    if (!_listed.topLevelQuest) return;
    Show();
    ShowMarkers(isAnother);
}

void RecurringQuestsProgressController::Show() {
    auto& all = *_listed.topLevelQuest;
    _title->setText(_questLocalizationConfig->GetTitle(all.group));
    _description->setText(_questLocalizationConfig->GetDescription(all.group, all.maxCompletion));
    _progressText->setText(fmt::format("{}<color=muted>/{}</color>", _listed.completed(), _listed.quests.size()));

    SetActiveSafe(_notificationBadge, all.IsClaimable());
    SetActiveSafe(_claimableToggle, all.IsClaimable());
    SetActiveSafe(_checkIcon, all.completed);
    // The button takes the place of what has to be done for it.
    const bool isReady = all.IsClaimable() || _claimButton->isLoading();
    SetActiveSafe(&_claimButton->object(), isReady);
    SetActiveSafe(&_description->object(), !isReady);
    SetActiveSafe(&_progressText->object(), !isReady && !all.completed);
    // While a claim is loading the button stays visible but locked; EndLoad in Claim unlocks it,
    // and the Show after it decides again.
    if (!_claimButton->isLoading()) _claimButton->find<Button>()->setInteractable(all.IsClaimable());

    auto& vip = _vipSubsystem->Config();
    const int vipXp = _interval == QuestInterval::Daily ? vip.dailyQuestCompleteXp : vip.weeklyQuestCompleteXp;
    _rewardBox->Init({{.type = wire::RewardType::SeasonPassXp, .amount = all.points},
                      {.type = wire::RewardType::VipXp, .amount = vipXp}});
}

// What was completed lights the next candle; one that goes out belonged to yesterday.
void RecurringQuestsProgressController::ShowMarkers(bool isAnother) {
    const int completed = _listed.completed(), amount = int(_listed.quests.size());
    // Markers stand for the count, not for single quests. If completed goes from 1 to 3, markers 1
    // and 2 animate; if it falls to 0, the lit ones are reset at once.
    for (int i = 0; i < int(_progressElements.size()); ++i) {
        auto& marker = *_progressElements[std::size_t(i)];
        SetActiveSafe(&marker.object(), i < amount);
        if (isAnother || (marker.isCompleted() && i >= completed)) marker.Init(i < completed, i + 1);
        else if (i < completed && !marker.isCompleted()) marker.Complete().forget();
    }
}

// A press counts also when the screen is left right after it.
Task<> RecurringQuestsProgressController::Claim() {
    auto claiming = _claiming.take();
    if (!claiming || !_listed.topLevelQuest || !_listed.topLevelQuest->IsClaimable()) co_return;
    // A copy, because Init may replace _listed while the claim is awaited.
    const auto quest = *_listed.topLevelQuest;
    _claimButton->StartLoad(false);
    // A failure of either step leads to KeepUp, and the button is freed all the same.
    try {
        co_await find<quests::QuestPointController>()->Claim(quest);
        co_await _questSubsystem->CompleteQuest(quest);
    } catch (const std::exception&) { _questSubsystem->KeepUp().forget(); }
    co_await scope.join();
    _claimButton->EndLoad(false, true);
    if (_listed.topLevelQuest) Show();
}

// ---- the page ----------------------------------------------------------------------------------------------------
Task<> RecurringQuestsController::Start() {
    _questSubsystem->OnQuestsLoaded.add(this, &RecurringQuestsController::HandleQuestLoaded);
    _questSubsystem->OnQuestCompleted.add(this, &RecurringQuestsController::HandleQuestLoaded);
    _tabController->OnKeyChange.add(this, [this](QuestInterval) { HandleQuestLoaded(); });
    HandleQuestLoaded();
    return {};
}

void RecurringQuestsController::Enabled() {
    if (isStarted()) HandleQuestLoaded();
}

ListedQuests RecurringQuestsController::Listed() const {
    const auto interval = _tabController->GetCurrentKey();
    ListedQuests listed;
    for (auto& quest : _questSubsystem->GetQuests(interval)) {
        // Only the first top-level quest is kept and others are dropped; the rest are cut to the
        // number of cards, so completed counts listed quests only.
        if (_questSubsystem->QuestIsTopLevel(interval, quest)) {
            if (!listed.topLevelQuest) listed.topLevelQuest = quest;
        } else if (listed.quests.size() < _questControllers.size()) listed.quests.push_back(quest);
    }
    return listed;
}

void RecurringQuestsController::HandleQuestLoaded() {
    if (!object().isActive()) return;
    // The badges of the other intervals are refreshed too, not just that of the open tab.
    for (auto& [interval, badge] : _notificationBadges)
        SetActiveSafe(badge, _questSubsystem->HasClaimableQuests(interval));
    auto listed = Listed();
    for (std::size_t i = 0; i < _questControllers.size(); ++i) {
        const bool isListed = i < listed.quests.size();
        // Cards without a quest get nullopt. With the default delay the third card gets 0.06
        // seconds.
        _questControllers[i]->Init(isListed ? std::optional(listed.quests[i]) : std::nullopt, float(i) * _cardDelay);
    }
    SetActiveSafe(_noQuests, listed.quests.empty());
    SetActiveSafe(_refresh, !listed.quests.empty());
    if (!listed.quests.empty()) _refreshCountdown->Init(listed.quests.front().TimeLimit());
    // Last, because the list is moved away here.
    _progressController->Init(std::move(listed), _tabController->GetCurrentKey());
}

}
