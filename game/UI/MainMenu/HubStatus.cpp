/*
 * Fills the hub's small status widgets: running boosters, matches left with more experience,
 * chests and the badges of rewards to collect. The controllers subscribe to events when they are
 * created or started and redraw from the current profile or chest lists, so a redraw needs nothing
 * from the one before. BoosterController drives its displays, resetting each before it is filled
 * or greyed. A badge asks the UnclaimedReward beside it whether to open, and leaves the action to
 * it as well.
 */
#include "game/UI/MainMenu/HubStatus.h"

#include "engine/base/Percent.h"
#include "engine/motion/TransformTweens.h"
#include "game/Kit/Overlays/Messages.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/MainMenu/SubMenu.h"

namespace tindlewick::mainmenu {

COMPONENT(BoosterDisplay, Component)
COMPONENT(BoosterController, Component)
COMPONENT(ExperienceBoostGamesController, Component)
COMPONENT(ChestOpeningController, Component)
COMPONENT(UnclaimedReward, Component)
COMPONENT(UnclaimedLinkAccount, UnclaimedReward)
COMPONENT(UnclaimedRewardsController, Component)

// ---- boosters
const appearances::RewardAppearance* BoosterDisplay::appearance() const {
    return _rewardsConfig->GetAppearance(wire::RewardType::Booster, _boosterType, {});
}

// The countdown is hidden before the appearance is looked up, so it goes away even for a kind that
// has none; the old icon stays in that case.
void BoosterDisplay::ResetDisplay() {
    SetActiveSafe(&_countdown->object(), false);
    auto* appearance = this->appearance();
    if (!appearance) return;
    _icon->setSprite(appearance->icon);
    if (_valueText) SetActiveSafe(&_valueText->object(), false);
}

void BoosterDisplay::Init(const wire::Booster& booster) {
    if (!appearance()) return;
    _countdown->Init(UtcTime(std::chrono::milliseconds(booster.end)));
    if (_valueText) {
        // The bonus is held as a fraction: 0.25 becomes 25 after rounding, and "+25" is handed to
        // percent.
        _valueText->setText(percent(fmt::format("+{}", std::lround(booster.value * 100))));
        SetActiveSafe(&_valueText->object(), true);
    }
    SetEnable();
}

void BoosterDisplay::SetEnable() {
    _grayScaleApplier->Deactivate();
    SetActiveSafe(&_countdown->object(), true);
}
void BoosterDisplay::SetDisable() {
    _grayScaleApplier->Activate();
    SetActiveSafe(&_countdown->object(), false);
}

void BoosterController::Created() { _eventHub->OnProfileRefreshed.add(this, &BoosterController::Init); }
Task<> BoosterController::Start() {
    Init();
    co_return;
}
void BoosterController::Init() {
    auto& boosters = _profileSubsystem->profile().boosters;
    bool isAnyActive = false;
    for (auto& display : _boosterDisplays) {
        display->ResetDisplay();
        // The comma puts both steps into one branch: a display that gets a booster also keeps the
        // whole panel visible.
        if (auto* booster = boosters.find(display->type())) display->Init(*booster), isAnyActive = true;
        else display->SetDisable();
    }
    SetActiveSafe(&object(), isAnyActive);
}

// ---- matches with more experience
void ExperienceBoostGamesController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &ExperienceBoostGamesController::Init);
    _communicationSubsystem->nakama().notifications().OnDayChange.add(this, &ExperienceBoostGamesController::Init);
    Init();
}

void ExperienceBoostGamesController::Init() {
    // With five toggles and three matches left, used is 2, so toggles 0 and 1 are on. If more
    // matches are left than there are toggles, used is negative and all stay off.
    const int left = _profileSubsystem->profile().availableXPMatches, used = int(_gameToggles.size()) - left;
    for (int i = 0; i < int(_gameToggles.size()); ++i) _gameToggles[std::size_t(i)]->setIsOn(i < used);
    // From _plenty upwards the whole widget is hidden. Below that, the toggles and the bonus show
    // while at least one match is left; at 0 the countdown's parent takes their place.
    SetActiveSafe(&object(), left < _plenty);
    SetActiveSafe(&_gameToggleContainer->object(), left > 0);
    SetActiveSafe(&_boostValueContainer->object(), left > 0);
    SetActiveSafe(_countdown->object().parent(), left < 1);
    _leftText->SetSubstitution("{amount}", culture().format(left, "N0"));
    // Flooring to the day and adding one gives the next midnight: 17:30 leads to 00:00 of the
    // following day, and midnight itself to the one after. It starts from server time, not from
    // the device's clock.
    auto tomorrow =
        std::chrono::floor<std::chrono::days>(_communicationSubsystem->GetServerTimeCached()) + std::chrono::days(1);
    if (left < 1) _countdown->Init(tomorrow);
}

// ---- chests
void ChestOpeningController::Created() { find<Rect>()->setWidth(_reducedWidth); }
Task<> ChestOpeningController::Start() {
    find<SubMenuController>()->OnShown.add(this, &ChestOpeningController::Init);    // it counts closed ones, too
    Init();
    co_return;
}

static int unread(const std::vector<wire::PendingChest>& chests) {
    int sum = 0;
    for (auto& chest : chests) sum += chest.GetChests(true);
    return sum;
}

void ChestOpeningController::Init() {
    auto& [pending, finished] = _itemSubsystem->GetChestTransactions();
    _pendingText->setText(culture().format(unread(pending), "N0"));
    // The list decides here, not the number: an entry that adds 0 to the count still keeps the
    // text's parent visible.
    SetActiveSafe(_pendingText->object().parent(), !pending.empty());
    if (_finishedText) _finishedText->setText(culture().format(unread(finished), "N0"));
    // Finished chests play no part in this hint. It needs an empty pending list and a submenu that
    // isn't highlighted.
    SetActiveSafe(_none, !find<SubMenuController>()->IsHighlighted() && pending.empty());
    ToggleChestContainer();
}

// One entry in either list is enough for the full width.
void ChestOpeningController::ToggleChestContainer() {
    auto& [pending, finished] = _itemSubsystem->GetChestTransactions();
    const bool isWide = !pending.empty() || !finished.empty();
    auto& rect = *find<Rect>();
    // An earlier tween would go on writing the width against the new one. The new one reads the
    // current width through its getter, so a change halfway carries on from there.
    killTweens(&rect);
    tweenTo([&rect] { return rect.width(); }, [&rect](float width) { rect.setWidth(width); },
            isWide ? _fullWidth : _reducedWidth, _animationDuration)
        .target(&rect)
        .ease(_animationEase);
}

// ---- badges
Task<> UnclaimedLinkAccount::Start() {
    // Decided once at the start: the warning shows from 20 hours of membership on.
    SetActiveSafe(_warning, !_profileSubsystem->profile().IsMemberSinceLessThan(std::chrono::hours(20)));
    co_return;
}
Task<> UnclaimedLinkAccount::HandleAction() {
    // The taken value lives until the coroutine ends, so a second press while the popup is open
    // returns at the next line.
    auto linking = _linking.take();
    if (!linking) co_return;
    auto popup = co_await ui::UIInstancer::Instance()->SpawnPopup(player::PopupType::LinkAccountReward);
    popup->find<ui::LinkOffer>()->Require();
    co_await popup->Show();
    co_await _profileSubsystem->RefreshProfile();
}

void UnclaimedRewardsController::Created() {
    // Must be read before Pop first sets the scale to 0. Only x is kept and later used for all
    // axes, so the badge has to be scaled evenly.
    _originScale = transform().localScale().x;
    SetActiveSafe(&object(), false);
    _eventHub->OnProfileRefreshed.add(this, &UnclaimedRewardsController::HandleProfileRefreshed);
    _eventHub->OnClaimableItems.add(this, [this](const auto&) { HandleProfileRefreshed(); });
    HandleProfileRefreshed();
}

// What is wanted last counts, also while the badge still moves.
void UnclaimedRewardsController::Pop(bool open) {
    // _isOpen holds the state aimed for, not the one on screen. Refreshes that change nothing end
    // here and don't restart the animation.
    if (std::exchange(_isOpen, open) == open) return;
    killTweens(&object());
    // Only a hidden badge starts from 0; one that is still shrinking grows again from its present
    // size.
    if (open && !object().isActiveSelf()) {
        transform().setLocalScale(vec3(0));
        object().setActive(true);
    }
    auto& settings = open ? _showAnimationSettings : _hideAnimationSettings;
    // When closing, the object is switched off only after the tween, or the shrinking would never
    // be seen.
    tweenLocalScale(transform(), vec3(open ? _originScale : 0), settings.duration)
        .ease(settings.easing)
        .onComplete([this, open] { object().setActive(open); });
}

}
