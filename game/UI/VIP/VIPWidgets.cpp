/*
 * Shows VIP progress in three places: a label with the current level, gates on features that a
 * level unlocks, and a toast that plays newly won experience. Label and gates fill themselves in
 * Start and run the same Init again on store events, the gates on profile refreshes too, so Init
 * must bear repetition. The toast plays once: Init reads the store and sets the bar's range, Show
 * counts the gain up, LevelUp swaps the containers if the next level is reached, and Hide destroys
 * the object.
 */
#include "game/UI/VIP/VIPWidgets.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Button.h"
#include "game/Kit/Heroes/SkillCards.h"

namespace tindlewick::vip {

COMPONENT(VIPMiniController, Component)
COMPONENT(VIPLevelRequirement, Component)
COMPONENT(VIPAddXPController, mainmenu::VIPAddXP)

std::string VipText(int level) { return fmt::format("VIP {}", level); }

// ---- the level ---------------------------------------------------------------------------------------------------
Task<> VIPMiniController::Start() {
    _vipSubsystem->OnVipLevelUp.add(this, &VIPMiniController::Init);
    _vipSubsystem->OnVipSystemUpdate.add(this, &VIPMiniController::Init);
    Init();
    return {};
}
void VIPMiniController::Init() {
    // Without a current level the label reads "VIP 0".
    auto level = _vipSubsystem->CurrentLevel();
    _levelText->setText(VipText(level ? level->level : 0));
}

// ---- what a level unlocks ----------------------------------------------------------------------------------------
void VIPLevelRequirement::Created() {
    _eventHub->OnProfileRefreshed.add(this, &VIPLevelRequirement::Init);
    _vipSubsystem->OnVipSystemUpdate.add(this, &VIPLevelRequirement::Init);    // it names the level
}
Task<> VIPLevelRequirement::Start() {
    Init();
    return {};
}

void VIPLevelRequirement::Init() {
    const bool isMet = _profileSubsystem->CheckFeatureUnlocked(_vipFeatureType);
    // Sets the state both ways: a later Init that finds the feature locked again turns the gate
    // back on.
    SetActiveSafe(&object(), !isMet || !_disabledWhenUnlocked);
    if (auto* button = object().parent()->find<Button>()) button->setInteractable(isMet);
    if (isMet) OnRequirementMet();
    else OnRequirementBelow();
    // The label is optional. Visibility, button and events are done by now, so a gate without one
    // still works.
    if (!_requiredLevelText) return;
    SetActiveSafe(_requirementContainer, !isMet);
    auto& levels = _vipSubsystem->Config().levels;
    // Takes the first match in the order of the config, which is the lowest level only if the
    // levels are listed upwards. If none has the feature, the label keeps its text.
    auto first = std::ranges::find_if(levels, [&](auto& level) {
        return std::ranges::find(level.features, _vipFeatureType, &wire::VipLevelFeature::type) != level.features.end();
    });
    if (first != levels.end()) _requiredLevelText->setText(VipText(first->level));
}

void VIPLevelRequirement::Explain() {
    const auto area = find<Rect>()->onScreen();
    cards::Explain(_requiredLevelText ? _requiredLevelText->text() : "", localization::translated("Vip/HowTo"),
                   {area.middle().x, area.y + area.height});
}

// ---- the toast ---------------------------------------------------------------------------------------------------
void VIPAddXPController::Created() {
    // At scale 0 nothing is seen until Show grows the toast, so Init may decide not to show it at
    // all.
    transform().setLocalScale(vec3(0));
    _addedXp->setAlpha(0);
    _levelUpImage->setAlpha(0);
    SetActiveSafe(_levelUpContainer, false);
}

void VIPAddXPController::ShowXP(float xp) {
    // The bar counts from the current level's threshold, the text from zero. With levels at 100
    // and 250, an XP of 180 puts the bar at 80 of 150 and reads "180 / 250".
    _progressSlider->SetOnlyValue(xp - float(_from), true);
    _progressText->setText(fmt::format("{} / {}", culture().format(int(xp), "N0"), culture().format(_to, "N0")));
}

Task<> VIPAddXPController::Init(int addedXP) {
    co_await scope.join();
    auto current = _vipSubsystem->CurrentLevel(), next = _vipSubsystem->NextLevel();
    const bool isHeardOf = _profileSubsystem->profile().matchesPlayed >= _heardOfFrom
                           || (next && _vipSubsystem->CurrentXP() + addedXP >= next->xp);
    if (current && next && isHeardOf) {
        _from = current->xp;
        _to = next->xp;
        _nextLevelText->setText(VipText(next->level));
        _addedXpText->setText("+" + culture().format(addedXP, "N0"));
        // At least 1, so that two levels with the same threshold don't leave the bar an empty
        // range.
        _progressSlider->SetMaxValue(float(std::max(_to - _from, 1)));
        ShowXP(float(_vipSubsystem->CurrentXP()));
        co_await Show(addedXP);
        co_await _vipSubsystem->LoadData();
    }
    // Stands outside the condition, so the object is destroyed even when there was nothing to
    // show.
    co_await Hide();
}

// What there was is read before the first wait: the store loads meanwhile, and would count the gain twice.
Task<> VIPAddXPController::Show(int addedXP) {
    co_await scope.join();
    // Both lambdas of the bar's tween hold this counter, so it lives as long as either of them.
    auto xp = std::make_shared<float>(float(_vipSubsystem->CurrentXP()));
    const float to = *xp + float(addedXP);
    co_await tweenLocalScale(transform(), vec3(_showAnimationSettings.targetValue), _showAnimationSettings.duration)
        .ease(_showAnimationSettings.easing);
    co_await Delay(_secondsBeforeClose / 3);

    auto rising = _addedXp->find<Rect>();
    tweenTo([rising] { return rising->at().y; }, [rising](float y) { rising->setAtY(y); },
            rising->at().y + _addedTextYAnimationOffset, 0.3f)
        .target(rising);
    // Nothing waits for this sequence: its 0.3 + 0.5 + 0.3 run beside the bar, which takes 1.
    Sequence seen;
    seen.Append(_addedXp->tweenAlpha(1, 0.3f)).AppendInterval(0.5f).Append(_addedXp->tweenAlpha(0, 0.3f));
    co_await tweenTo([xp] { return *xp; }, [this, xp](float now) { ShowXP(*xp = now); }, to, 1).target(this);
    if (to >= float(_to)) LevelUp();
    co_await Delay(_secondsBeforeClose);
}

void VIPAddXPController::LevelUp() {
    // Full at once, then faded to 0 below: that is the flash. Neither the fade nor FireLevelUp is
    // waited for.
    _levelUpImage->setAlpha(1);
    SetActiveSafe(_defaultContainer, false);
    SetActiveSafe(_levelUpContainer, true);
    _levelUpImage->tweenAlpha(0, 0.4f);
    _vipSubsystem->FireLevelUp().forget();
}

Task<> VIPAddXPController::Hide() {
    co_await scope.join();
    co_await tweenLocalScale(transform(), vec3(0), _hideAnimationSettings.duration).ease(_hideAnimationSettings.easing);
    Destroy(&object());
}

}
