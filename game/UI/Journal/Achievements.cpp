/*
 * Draws achievements in three places: as rows of a page, in a popup that leafs through the steps
 * of a kind, and in toasts about progress. All three hand an Achievement to AchievementController,
 * which fills in words, reward and bar. Claims go to the subsystem, and the page redraws when that
 * reports achievements as loaded. Toasts take another way: a progress report enters a queue in
 * AchievementDisplay, waits there until the player is free, and then runs through
 * AchievementNotification. Busy tokens keep a second claim from starting while one is under way.
 */
#include "game/UI/Journal/Achievements.h"

#include "engine/base/Enums.h"
#include "engine/base/Replace.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Layout.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Standing/RanksConfig.h"
#include "game/Kit/Tutorial/Tutorial.h"

namespace tindlewick::journal {

COMPONENT(AchievementController, Component)
COMPONENT(AchievementCategoryController, Component)
COMPONENT(kit::TabController<AchievementCategory>, Component)
COMPONENT(AchievementTabsController, kit::TabController<AchievementCategory>)
COMPONENT(AchievementsController, Component)
COMPONENT(AchievementPopupController, Component)
COMPONENT(AchievementNotification, Component)
COMPONENT(AchievementDisplay, Component)

using achievements::AchievementGroup;

// The decimal sign follows the culture, and at most two decimals are kept: with a point, 1234
// becomes 1.23K and 2500000 becomes 2.5M. Below 1000 the number stays whole.
std::string FormatProgress(int progress) {
    if (progress > 999'999) return culture().format(progress / 1'000'000.f, "0.##") + "M";
    return progress < 1000 ? std::to_string(progress) : culture().format(progress / 1000.f, "0.##") + "K";
}

// A better rank in the tower is a smaller number: one has it or not.
static bool isAllOrNothing(const Achievement& it) { return it.type == AchievementGroup::ReachBattleTowerRank; }

// ---- one of them -------------------------------------------------------------------------------------------------
static std::string find(const std::string& key) {
    return localization::LocalizationSettings::Instance().Translate<std::string>("Achievements", key);
}
// A missing key is logged, and the empty string still goes back to the caller, so the label is
// blank. Use find where a key may rightly be absent.
static std::string text(const std::string& key, std::string_view what) {
    auto found = find(key);
    if (found.empty()) logError("Localization {} not found: {}", what, key);
    return found;
}

// With a notification the card starts in the past: the stored progress is the new score, but the
// bar shows the old one, and a claimable state is held back. AddProgress later runs the bar up and
// reveals the rest. Without one, the achievement is shown as it stands.
void AchievementController::Init(const Achievement& achievement, const AchievementProgressNotification* notification) {
    _achievement = achievement;
    if (notification) _achievement.progress = notification->score;
    if (_completedToggleBackground) _completedToggleBackground->setAlpha(0);
    _picture->setSprite(_questConfig->GetAppearance(_achievement.type));
    // The reward is hidden when there is none, and front() is reached only for a list that isn't
    // empty. Of several rewards the first is shown.
    SetActiveSafe(&_rewardController->object(), !_achievement.rewards.empty());
    if (!_achievement.rewards.empty()) _rewardController->Init(_achievement.rewards.front());

    ShowTexts(!_achievement.isClaimable() && !_achievement.isClaimed());
    ShowState(!notification && _achievement.isClaimable(), _achievement.isCompleted());
    ShowProgress(float(notification ? notification->oldScore : _achievement.progress));
    _stepsText->setText(fmt::format("{}/{}", _achievement.step, _achievement.maxInGroup));
    // completionDate is read below, so an achievement that isn't completed must leave here.
    if (!_achievement.isCompleted() || !_achievedText) return;
    auto& clock = Application::current().clock();
    const UtcTime reached{std::chrono::milliseconds(*_achievement.completionDate)};
    // Moves the UTC moment to local time by its distance from now. If it is 12:00 UTC and 14:00
    // local, something reached at 11:00 UTC lies one hour back and becomes 13:00.
    _achievedText->SetSubstitution("{date}", culture().shortDate(clock.localNow() + (reached - clock.utcNow())));
    // The stored share is a fraction: 0.125 is shown as 12.5.
    _achievedPercentageText->SetSubstitution("{percent}",
                                             culture().format(_achievement.completionPercentage * 100, "0.#"));
}

// Title and description each fall back to the name of the kind when the achievement brings no id
// of its own. Placeholders are replaced last, after the final wording is chosen.
void AchievementController::ShowTexts(bool isHidden) {
    auto& it = _achievement;
    const std::string kind(nameOf(it.type));
    _title->setText(text(it.titleId.empty() ? kind : it.titleId, "Title"));
    auto description = isHidden && !it.hiddenDescriptionId.empty() ? it.hiddenDescriptionId : it.descriptionId;
    if (description.empty()) description = kind;
    // A goal of 1 may have its own singular wording under the key with "One" added. It is looked
    // up with find, so that its absence isn't logged and the usual description is used instead.
    auto one = it.maxRequired == 1 ? journal::find(description + "One") : "";
    description = one.empty() ? text(description, "Description") : one;
    // The goal is read as a rank for every kind, so there may be no appearance for it; then [RANK]
    // becomes empty.
    auto rank = library().single<standing::RanksConfig>().GetAppearance(wire::Rank(it.maxRequired));
    replaceAll(description, "[COMP]", culture().format(it.maxRequired, "N0"));
    replaceAll(description, "[RANK]", rank ? rank->name.GetValue() : "");
    _description->setText(description);
}

// The claimable and completed containers are switched independently and may both be on; the open
// one needs both to be false. The reward has a single state, in which claimable wins over
// completed.
void AchievementController::ShowState(bool isClaimable, bool isCompleted) {
    SetActiveSafe(_backgroundToggle, isClaimable);
    SetActiveSafe(_claimableContainer, isClaimable);
    SetActiveSafe(_completedContainer, isCompleted);
    SetActiveSafe(_openContainer, !isClaimable && !isCompleted);
    using enum wire::RewardClaimState;
    _rewardController->SetClaimState(isClaimable ? Claimable : isCompleted ? Claimed : Unclaimed);
}

void AchievementController::ShowProgress(float progress) {
    // The bar takes the fraction while a tween runs, and the text takes the whole number below it.
    int shown = int(progress), most = _achievement.maxRequired;
    // The order counts: shown is compared with the real goal before that is replaced by 1.
    if (isAllOrNothing(_achievement)) shown = shown >= most, most = 1, progress = float(shown);
    _progressSlider->SetMaxValue(float(most));
    _progressSlider->SetOnlyValue(progress, true);
    _progressText->setText(fmt::format("<b>{}</b> / {}", FormatProgress(shown), FormatProgress(most)));
}

Task<> AchievementController::AddProgress(int oldScore, int newScore) {
    co_await scope.join();
    const float most = float(_achievement.maxRequired);
    // Both lambdas share this value, the getter reading what the setter last wrote. They hold it
    // by shared pointer, so it lives as long as the tween keeps them.
    auto progress = std::make_shared<float>(float(oldScore));
    // The run stops at the goal: from 8 to 12 of 10, the bar ends at 10.
    co_await tweenTo([progress] { return *progress; }, [this, progress](float now) { ShowProgress(*progress = now); },
                     std::min(float(newScore), most), 0.3f)
        .target(this);
    // Short of the goal, wording and state stay as Init left them. Otherwise the hidden
    // description gives way to the real one and the card turns claimable.
    if (float(newScore) < most) co_return;
    ShowTexts(false);
    ShowState(true, false);
    if (!_completedToggleBackground) co_return;
    _completedToggleBackground->setAlpha(1);
    // Not awaited, so the caller goes on while the flash still fades.
    _completedToggleBackground->tweenAlpha(0, 2);
}

Task<> AchievementController::OpenPopup() {
    // The token is held until this coroutine ends. A press that comes in between gets none and
    // does nothing.
    auto working = _working.take();
    if (!working) co_return;
    if (_achievement.isClaimable()) {
        if (_button) _button->StartLoad(false);
        try {
            co_await _achievementsSubsystem->ClaimAchievement(_achievement);
        } catch (const std::exception&) {
            player::playerMessages().ShowErrorMessage(std::current_exception());
            // C++ allows no co_await inside a catch handler, so this is started and left to run by
            // itself.
            _achievementsSubsystem->KeepUp().forget();
        }
        co_await scope.join();
        // Reached after success and after a caught failure alike, so the button doesn't stay in
        // its loading state.
        if (_button) _button->EndLoad(false, true);
        co_return;
    }
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::AchievementPopup);
    if (!popup) co_return;
    popup->find<AchievementPopupController>()->Init(
        _achievement, _achievementsSubsystem->GetAchievements(_achievement.category, _achievement.type));
    popup->Show();
}

// ---- the steps of its kind ---------------------------------------------------------------------------------------
void AchievementPopupController::Init(const Achievement& achievement, std::vector<Achievement> groupAchievements) {
    // The steps are owned as a copy here, so leafing through them doesn't ask the subsystem again.
    _achievements = std::move(groupAchievements);
    auto found = std::ranges::find(_achievements, achievement.id, &Achievement::id);
    // An achievement missing from its group is added at the end. insert returns its place, so the
    // index below is valid and the list is never empty.
    if (found == _achievements.end()) found = _achievements.insert(found, achievement);
    Show(int(found - _achievements.begin()));
}

void AchievementPopupController::Show(int index) {
    // An index past either end is ignored, so Next on the last step changes nothing.
    if (index < 0 || index >= int(_achievements.size())) return;
    _currentIndex = index;
    _achievementController->Init(_achievements[std::size_t(index)]);
    _leftButton->setInteractable(index > 0);
    _rightButton->setInteractable(index < int(_achievements.size()) - 1);
}

// ---- the page ----------------------------------------------------------------------------------------------------
void AchievementCategoryController::Init(AchievementCategory category) {
    auto all = _achievementsSubsystem->GetAchievementsByCategory(category);
    const auto claimed = std::ranges::count_if(all, &Achievement::isClaimed);
    // Multiplied before dividing and rounded down: 2 of 3 gives 66, and 100 appears only when all
    // are claimed. An empty category gives 0 instead of a division by zero.
    const int percentage = all.empty() ? 0 : int(claimed * 100 / std::ssize(all));
    _categoryNameText->setText(_achievementsSubsystem->GetCategoryName(category));
    _completionPercentageText->setText(fmt::format("{}%", percentage));
    _progressionSlider->SetMaxValue(100);
    _progressionSlider->SetOnlyValue(float(percentage));
}

Task<> AchievementsController::Start() {
    _achievementsSubsystem->OnAchievementsLoaded.add(this, &AchievementsController::Init);
    _tabsController->OnKeyChange.add(this, [this](auto) { Init(); });
    Init();
    return {};
}
void AchievementsController::Enabled() {
    // Forgetting the shown category makes the next Init treat the page as new: the kinds are
    // ordered afresh and the list goes back to its top. Before Start has run, Start itself makes
    // that call.
    _shown.reset();
    if (isStarted()) Init();
}

// The nearest ones first. They keep their places while the player looks: his next tap is on its way already.
std::vector<Achievement> AchievementsController::NextSteps() {
    std::vector<Achievement> steps;
    const auto category = _tabsController->GetCurrentKey();
    // Kinds not seen yet are added at the end, and known ones keep their place until Init clears
    // the list.
    for (auto& it : _achievementsSubsystem->GetAchievementsByCategory(category))
        if (std::ranges::find(_kinds, it.type) == _kinds.end()) _kinds.push_back(it.type);
    for (auto kind : _kinds) {
        auto group = _achievementsSubsystem->GetAchievements(category, kind);
        if (group.empty()) continue;
        // The first unclaimed step stands for its kind. With steps 1 and 2 claimed, step 3 is
        // shown; with all claimed, the last one.
        auto next = std::ranges::find_if_not(group, &Achievement::isClaimed);
        steps.push_back(next == group.end() ? group.back() : *next);
    }
    return steps;
}

// Of all categories. A claimed step may show that the next one is reached, too.
Task<> AchievementsController::ClaimAll() {
    co_await scope.join();
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    try {
        // Asked anew after each claim, so steps that became claimable meanwhile are taken too. The
        // first failure ends the whole run with one message.
        while (auto next = _achievementsSubsystem->FirstClaimable())
            co_await _achievementsSubsystem->ClaimAchievement(*next);
    } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
        _achievementsSubsystem->KeepUp().forget();
    }
}

void AchievementsController::Init() {
    // An inactive page skips the work; Enabled catches up when it is shown again.
    if (!object().isActive()) return;
    for (auto& [category, header] : _categories) header->Init(category);
    const auto claimable = _achievementsSubsystem->GetClaimableCategories();
    for (auto& [category, badge] : _achievementNotifs)
        SetActiveSafe(badge, std::ranges::find(claimable, category) != claimable.end());
    _claimAll->setActive(_achievementsSubsystem->CountClaimable() > 1);

    // exchange stores the current key and returns the one before it. After a reset that is empty,
    // which differs from any key and so counts as new.
    const bool isNew = std::exchange(_shown, _tabsController->GetCurrentKey()) != _tabsController->GetCurrentKey();
    if (isNew) _kinds.clear();
    auto steps = NextSteps();
    while (_rows.size() < steps.size())
        _rows.push_back(Instantiate<AchievementController>(*_achievementPrefab, _achievementsContainer.get()));
    // Rows are reused and never removed. With 7 rows and 4 steps, the last three are hidden.
    for (std::size_t i = 0; i < _rows.size(); ++i) {
        SetActiveSafe(&_rows[i]->object(), i < steps.size());
        if (i < steps.size()) _rows[i]->Init(steps[i]);
    }
    // A redraw of the same category, as after a claim, keeps the scroll position.
    if (isNew) _list->setOffset({0, 0});
}

// ---- toasts ------------------------------------------------------------------------------------------------------
Task<> AchievementNotification::Run(Achievement achievement, AchievementProgressNotification notification) {
    co_await scope.join();
    _achievementController->Init(achievement, &notification);
    const float home = _rectTransform->at().x;
    _canvasGroup->setAlpha(0);
    // Starts one width to the right of its place and slides home. The slide isn't awaited, so it
    // runs together with the fade below.
    _rectTransform->setAtX(home + _rectTransform->width());
    tweenTo([rect = _rectTransform] { return rect->at().x; }, [rect = _rectTransform](float x) { rect->setAtX(x); },
            home, 0.3f)
        .ease(Ease::OutQuint)
        .target(_rectTransform.get());
    co_await _canvasGroup->tweenAlpha(1, 0.5f).ease(Ease::OutQuint);
    co_await Delay(500);
    co_await _achievementController->AddProgress(notification.oldScore, notification.score);
    co_await Delay(2000);
    // Awaited to the end, because the caller destroys the toast as soon as Run returns.
    co_await _canvasGroup->tweenAlpha(0, 1).ease(Ease::OutQuint);
}

void AchievementDisplay::Created() {
    _achievementsSubsystem->OnAchievementsProgressed.add(this, &AchievementDisplay::HandleAchievementProgress);
}

// What was reached goes first, and a later report of the same kind takes the place of one that still waits.
Task<> AchievementDisplay::HandleAchievementProgress(Achievement achievement,
                                                     AchievementProgressNotification notification) {
    // Every step of the kind has come further, but only the next one is news.
    for (auto& step : _achievementsSubsystem->GetAchievements(achievement.category, achievement.type))
        if (!notification.unlocked && step.maxRequired > notification.score
            && step.maxRequired < achievement.maxRequired)
            return {};
    // This drops waiting progress of the same kind even when the new report is an unlocking;
    // waiting unlocks stay.
    std::erase_if(_waiting,
                  [&](auto& it) { return it.notification.type == notification.type && !it.notification.unlocked; });
    // An unlocked report goes before the first one that isn't, behind earlier unlocks: A, b with a
    // new C becomes A, C, b. For other reports nothing matches, and they go to the end.
    auto place =
        std::ranges::find_if(_waiting, [&](auto& it) { return notification.unlocked && !it.notification.unlocked; });
    _waiting.insert(place, {std::move(achievement), notification});
    return ShowWaiting();
}

// The server tells what a match brought while its last blow is still to be seen. And no toast lies over what a guide
// points at, or runs off unread below what was received. They wait for the hub.
static bool isPlayerBusy() {
    auto* levels = scenes::LevelController::Instance();
    // Without a level controller or a loaded level this is empty and matches neither level.
    const auto level = levels ? levels->LoadedLevel() : std::nullopt;
    if (level == scenes::Level::Vedurev || level == scenes::Level::TrainingGrounds) return true;
    auto* instancer = ui::UIInstancer::Instance();
    if (instancer->Tutorial() && instancer->Tutorial()->object().isActive()) return true;
    if (instancer->GetCurrentMainMenuFunction() != ui::MainMenuFunction::None) return true;
    auto* canvas = instancer->TopLevelCanvas();
    return canvas
           && (canvas->object().findBelow<items::AddItemsController>(false)
               || canvas->object().findBelow<mainmenu::ClaimChestController>(false));
}

// Each accepted report starts its own loop, and up to _mostAtOnce of them show toasts side by
// side. A loop that finds no free place ends and leaves its report in the queue, where a running
// loop takes it after its present toast.
Task<> AchievementDisplay::ShowWaiting() {
    co_await scope.join();
    co_await WaitFor::Frames(1);    // the hub lets them out in the frame in which its guide begins
    auto* spawner = ui::UIInstancer::Instance();
    for (;;) {
        co_await Until([] { return !isPlayerBusy(); });
        // Checked after the wait, since other loops may have emptied the queue or filled the
        // places meanwhile. No await stands between here and the count below, so two loops can't
        // take the same entry.
        if (_waiting.empty() || _shown >= _mostAtOnce || !spawner->PermanentOverlay()) co_return;
        if (!_toasts) _toasts = &Instantiate<Column>(*_column, &spawner->PermanentOverlay()->object())->object();
        // A copy, because erase destroys the entry and the toast needs it long afterwards.
        auto next = _waiting.front();
        _waiting.erase(_waiting.begin());
        ++_shown;
        if (auto toast = co_await Instantiate(_achievementPrefab, _toasts)) {
            co_await toast->Run(next.achievement, next.notification);
            Destroy(&toast->object());
        }
        // Also reached when no toast could be made, so its place is given back.
        --_shown;
    }
}

}
