/*
 * Shows a hero's strength and carries out the steps that raise it. Init of the details controller
 * stores the hero and redraws all parts; each action then sends a request to the heroes subsystem.
 * Runestones are handled from the answer to that request, while level-ups and breakthroughs come
 * back as events that redraw the panel with the gain since the level shown before.
 * NextLevelController and HeroBreakthroughController both price a breakthrough through ShowCosts,
 * which fills one widget for each kind of payment and tells whether the player can afford them.
 */
#include "game/UI/Roster/HeroStats.h"

#include "engine/base/Culture.h"
#include "engine/base/Numbers.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Theme.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Heroes/Growth.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popovers/ItemPopovers.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Tutorial/Tutorial.h"

namespace tindlewick::roster {

COMPONENT(BreakthroughCosts, Component)
COMPONENT(HeroNumber, Component)
COMPONENT(NextLevelController, Component)
COMPONENT(HeroBreakthroughController, Component)
COMPONENT(HeroStatsDetailController, Component)

static std::string number(int value) { return culture().format(value, "N0"); }

// ---- what a breakthrough costs ------------------------------------------------------------------------------------
bool BreakthroughCosts::show(std::string has, std::string costs, bool isEnough) {
    // Turns the widget on again after ShowCosts has hidden it, and returns isEnough so that the
    // callers can pass it straight on.
    object().setActive(true);
    _amountText->setText(std::move(has));
    _amountText->setColor(isEnough ? std::nullopt : std::optional(Theme::current().color("bad")));
    _costText->setText("/" + costs);
    return isEnough;
}
bool BreakthroughCosts::show(int has, int costs) { return show(number(has), number(costs), has >= costs); }

bool BreakthroughCosts::InitZELT(const LevelUpCost& cost) {
    auto& server = _configSubsystem->server();
    auto text = [&](const BigInteger& tokens) {
        return ToFixed(tokens, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay);
    };
    const auto& balance = _profileSubsystem->profile().tokenBalance;
    // Compares the full integers, not the shortened texts, so two amounts that read alike may
    // still differ. A balance equal to the cost is enough.
    return show(text(balance), text(cost.zelt), !(balance < cost.zelt));
}
bool BreakthroughCosts::InitPremiumCurrency(const LevelUpCost& cost) {
    return show(_profileSubsystem->profile().premiumBalance, cost.premiumCurrency);
}
bool BreakthroughCosts::InitRuneStones(const LevelUpCost& cost) {
    return show(_profileSubsystem->profile().runestoneBalance, cost.runestones);
}
bool BreakthroughCosts::InitDust(const LevelUpCost& cost) {
    // Needs at least one entry above 0, since the result is dereferenced unchecked; ShowCosts
    // calls this only after testing for one.
    auto taken = std::ranges::find_if(cost.dust, [](auto& dust) { return dust.second > 0; });
    const auto [rarity, amount] = *taken;
    _icon->setSprite(_itemsConfig->GetRarityAppearance(rarity).rewardImage);
    return show(_itemSubsystem->GetAvailableDust(rarity), amount);
}

bool ShowCosts(const CostWidgets& widgets, const LevelUpCost& cost) {
    bool isPayable = true;
    auto ask = [&](CostType type, bool isAsked, bool (BreakthroughCosts::*init)(const LevelUpCost&)) {
        auto* widget = widgets.find(type);
        if (!widget) return;
        (*widget)->object().setActive(false);
        // &= does not short-circuit, so each asked widget is filled even after an earlier one fell
        // short: ZELT lacking and dust sufficient still shows both and gives false.
        if (isAsked) isPayable &= (**widget.*init)(cost);
    };
    ask(CostType::ZELT, cost.zelt != BigInteger(), &BreakthroughCosts::InitZELT);
    ask(CostType::PremiumCurrency, cost.premiumCurrency > 0, &BreakthroughCosts::InitPremiumCurrency);
    ask(CostType::Runestones, cost.runestones > 0, &BreakthroughCosts::InitRuneStones);
    ask(CostType::Dust, std::ranges::any_of(cost.dust, [](auto& dust) { return dust.second > 0; }),
        &BreakthroughCosts::InitDust);
    return isPayable;
}

// ---- what comes next ----------------------------------------------------------------------------------------------
void HeroNumber::Show(const Values& values) {
    // The attribute comes from the AttributeController found from this component, so one class
    // serves each row.
    const auto attribute = find<items::AttributeController>()->attribute();
    const auto value = values.inMatch.GetAttributeValue(attribute);
    if (_inMatch) _inMatch->setText(items::Format(attribute, value));
    const auto added = items::Format(attribute, values.next.GetAttributeValue(attribute));
    // Format's "-" is taken as nothing added, and no plus sign is put before it.
    const bool isGain = values.hasNextLevel && added != "-";
    if (_gain) {
        _gain->setText(isGain ? "+" + added : "");
        // With a next level that adds nothing here, the label stays active but empty; it is
        // switched off only when there is no next level.
        SetActiveSafe(&_gain->object(), values.hasNextLevel);
    }
    if (_isReward) object().setActive(isGain);
}

void NextLevelController::Init(const Hero& hero) {
    // A hero without a definition counts as having no next level, which also keeps the calls below
    // from asking him for attributes or a breakthrough.
    const bool hasNextLevel = hero.definition && !hero.isMaxLevel();
    const auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero.id);
    const auto worn = pawn ? items::GetItems(*pawn, *_itemSubsystem) : std::vector<items::Item>();
    HeroNumber::Values values{.hasNextLevel = hasNextLevel};
    // With no pawn the list of worn items is empty, and the values are worked out from the hero
    // without equipment.
    values.inMatch.values = _armorySubsystem->attributesOf(worn, &hero).values;
    const auto limit = _armorySubsystem->limitOf(worn);
    _meaning->SetRef(limit ? _limited : _complete);
    _meaning->SetSubstitution("{level}", std::to_string(int(limit.value_or(items::Level::None))));
    if (hasNextLevel) {
        const auto now = hero.GetAttributes();
        // Holds the difference between the two levels, not the totals of the next, because
        // HeroNumber writes it behind a plus sign.
        values.next.values = items::CompareAttributes(now, hero.GetAttributes(hero.level + 1)).values;
    }
    find<items::ItemAttributesController>()->Keep(values.inMatch);
    // The search starts at the parent, so it also reaches numbers that lie beside this component
    // and not below it.
    for (auto* number : object().parent()->findAllBelow<HeroNumber>()) number->Show(values);
    for (auto& level : {_level, _rewardLevel, _costLevel})
        level->SetSubstitution("{level}", std::to_string(hero.level + 1));
    SetActiveSafe(&_level->object(), hasNextLevel);
    _rewards->setActive(hasNextLevel);
    const auto breakthrough = hasNextLevel ? hero.GetNextBreakthrough() : std::nullopt;
    // The pair's first is the level that the breakthrough leads to: with 10 there, a hero of level
    // 9 sees the price and one of level 8 does not. Whether his level is full plays no part here,
    // unlike in HandleState.
    const bool isNext = breakthrough && breakthrough->first == hero.level + 1;
    _costs->setActive(isNext);
    if (isNext) ShowCosts(_breakthroughCosts, breakthrough->second);
}

// ---- the step itself ----------------------------------------------------------------------------------------------
void HeroBreakthroughController::Init(const Hero& hero, const LevelUpCost& breakthroughCost) {
    const auto now = hero.GetAttributes(), then = hero.GetAttributes(hero.level + 1);
    _currentLevelText->SetSubstitution("{level}", std::to_string(hero.level));
    _breakthroughLevelText->SetSubstitution("{level}", std::to_string(hero.level + 1));
    _oldAPText->setText(number(now.numbers().ancientPower));
    _newAPText->setText(number(then.numbers().ancientPower));
    _oldAttributes->InitControls(now);
    _attributeController->InitControls(now);
    _attributeController->InitPreview(now, then);

    auto skill = hero.GetNextSkill();
    // The skill tiles appear only if this very step teaches it: going from 9 to 10 shows a skill
    // learnt at 10, but not one learnt at 12.
    const bool isLearnt = skill && skill->first == hero.level + 1;
    _skills->setActive(isLearnt);
    if (isLearnt)
        for (auto& [tile, state] : {std::pair(_lockedSkill, heroes::SkillState::Locked),
                                    std::pair(_unlockedSkill, heroes::SkillState::Unlocked)}) {
            // Both tiles carry the same skill, once locked and once unlocked, to set before and
            // after side by side.
            tile->Init(skill->second);
            tile->SetState(state, skill->first);
        }

    const bool isPayable = ShowCosts(_breakthroughCosts, breakthroughCost);
    Show();
    _breakthroughButton->find<Button>()->setInteractable(isPayable);
}

void HeroBreakthroughController::Show() {
    // Hide resets opacity and scale to 0, so opening again halfway through starts from the
    // beginning. It also deactivates the object, so activation has to follow it.
    Hide();
    object().setActive(true);
    const auto& [seconds, easing, _] = _animationSettings;
    _backgroundCanvas->tweenAlpha(1, seconds).ease(easing);
    tweenLocalScale(_contentContainer->transform(), vec3(1), seconds).ease(easing);
}

void HeroBreakthroughController::Hide() {
    // The opening tweens are stopped before the values are reset, or they would go on raising
    // them.
    killTweens(_backgroundCanvas.get());
    killTweens(&_contentContainer->object());
    _backgroundCanvas->setAlpha(0);
    _contentContainer->transform().setLocalScale(vec3(0));
    object().setActive(false);
}

// ---- how strong a hero is -----------------------------------------------------------------------------------------
void HeroStatsDetailController::Created() {
    using Self = HeroStatsDetailController;
    _heroesSubsystem->OnHeroLevelUp.add(this, &Self::HandleHeroLevelUp);
    _heroesSubsystem->OnHeroBreakthrough.add(this, &Self::HandleBreakthrough);
    _attributeController->OnAttributeClicked.add(
        this, [](const Ref<items::AttributeController>& row) { Explain(row).forget(); });
    // These rows get their own subscription to the same explanation that the attribute list gives.
    for (auto* strength : _strengths->findAllBelow<items::AttributeController>())
        strength->onClick.add(this, [strength](items::Attribute) { Explain(strength).forget(); });
    // Index 0 belongs to Skill1, as SkillTab keeps 0 for None.
    for (std::size_t i = 0; i < _skills.size(); ++i)
        _skills[i]->findAbove<Button>()->onClick.add(this, [this, tab = SkillTab(i + 1)] { OnSkillClicked(tab); });
    _eventHub->OnProfileRefreshed.add(this, [this] {
        // While runestones are being applied the refresh is passed over; ApplyRunestone redraws
        // the price itself once the level display has caught up.
        if (_hero && !_applyRunestoneLoadable->isLoading()) showRunestones();
    });
    _heroBreakthroughController->Hide();
    auto show = [this](bool all) {
        for (auto& part : _shortly) part->setActive(!all);
        for (auto& part : _fully) part->setActive(all);
    };
    _showAll->onValueChanged.add(this, show);
    // The listener hears only later changes, so the toggle's present state is applied once by
    // hand.
    show(_showAll->isOn());
}

Task<> HeroStatsDetailController::Explain(Ref<items::AttributeController> row) {
    // Attribute and place are read before the wait, so the popover opens where the row stood when
    // it was pressed.
    const auto attribute = row->attribute();
    const auto place = row->rect().onScreen().middle();
    if (auto popover = co_await ui::UIInstancer::Instance()->SpawnAttributePopover()) popover->Init(attribute, place);
}

void HeroStatsDetailController::Enabled() {
    if (_hero) Init(_hero);
}

// The level controller must be set up first: showRunestones() asks it for the remaining
// experience, and HandleState() may mark it full. ShowSkills likewise comes before the loop that
// reads each tile's skill type. Showing attributes since the present level compares the hero with
// himself, so no gain appears.
void HeroStatsDetailController::Init(std::shared_ptr<Hero> hero) {
    _hero = std::move(hero);
    _heroLevelController->Init(*_hero, false);
    showRunestones();
    HandleState();
    showAttributes(_hero->level);
    ShowSkills(*_hero, _skills);
    for (auto& skill : _skills) skill->object().parent()->findBelow<cards::SkillText>()->Show(skill->skillType());
}

void HeroStatsDetailController::showRunestones() {
    _nextLevel->Init(*_hero);    // what it costs is told beside what there is
    const int needed = GetRuneStoneMaxAmount(), spent = GetRuneStoneSpendAmount();
    // Shows what one press would take, or the full need when the player has none: needing 12, a
    // balance of 5 shows 5 and a balance of 0 shows 12.
    _priceText->setText(number(spent ? spent : needed));
}

// What has grown since an earlier level is told beside it.
void HeroStatsDetailController::showAttributes(int sinceLevel) {
    // Remembered for the next level-up. The gain and the numbers are then cleared, so a hero
    // without a definition is left with "-" and not with another hero's figures.
    _shownLevel = _hero->level;
    SetActiveSafe(&_apGain->object(), false);
    _attributeController->InitControls();
    _apText->setText("-");
    if (!_hero->definition) return;
    // Both sets come from the same hero object, asked for two levels, so no earlier copy of him is
    // needed.
    const auto before = _hero->GetAttributes(sinceLevel), now = _hero->GetAttributes();
    _attributeController->InitControls(before, now);
    const int power = now.numbers().ancientPower, gain = power - before.numbers().ancientPower;
    _apText->setText(number(power));
    if (gain <= 0) return;
    _apGain->object().setActive(true);
    _apGain->setText("+" + number(gain));
    // From power 100 to 130 the label reads "+30" and the number counts up from 100 within 0.4
    // seconds.
    _apText->tweenNumber(power - gain, power, 0.4f, [](double value) { return number(int(value)); });
}

int HeroStatsDetailController::GetRuneStoneMaxAmount() const {
    const int each = _configSubsystem->server().runestoneXpAmount;
    // Rounded up, so the last stone may give more than is missing: 250 experience at 100 a stone
    // takes 3. An amount of 0 or less yields 0 and avoids the division.
    return each > 0 ? int(std::ceil(_heroLevelController->GetRemainingExperience() / float(each))) : 0;
}
int HeroStatsDetailController::GetRuneStoneSpendAmount() const {
    return std::min(_profileSubsystem->profile().runestoneBalance, GetRuneStoneMaxAmount());
}

// Exactly one of the level-up, consume, maximum and breakthrough containers is active afterwards.
// A full hero of level 9 gets the breakthrough if the next one leads to 10, and the plain level-up
// if it leads to 15. The leveling container is on in each case but the breakthrough.
void HeroStatsDetailController::HandleState() {
    const auto next = _hero->definition ? _hero->GetNextBreakthrough() : std::nullopt;
    const bool isMax = _hero->isMaxLevel(), isFull = !isMax && _hero->definition && _hero->CurrentLevelFull();
    const bool isBreakthroughDue = isFull && next && next->first == _hero->level + 1;
    _levelUpContainer->setActive(isFull && !isBreakthroughDue);
    _consumeContainer->setActive(!isMax && !isFull);
    _maxLevelContainer->setActive(isMax);
    _breakthroughContainer->setActive(isBreakthroughDue);
    _levelingContainer->setActive(!isBreakthroughDue);
    _breakthroughText->SetSubstitution("{level}", std::to_string(_hero->level + 1));
    if (isMax) _heroLevelController->SetFull();
}

// ---- runestones ---------------------------------------------------------------------------------------------------
Task<> HeroStatsDetailController::ApplyRunestone() {
    co_await scope.join();
    // A second press while the first is still held does nothing.
    if (!_hero || _applyRunestoneLoadable->isLoading()) co_return;
    // Held until the coroutine ends, so the button stays busy through the request, the popup and
    // the level display.
    auto feeding = _applyRunestoneLoadable->Hold();
    if (_profileSubsystem->profile().runestoneBalance < 1) {
        co_await ui::UIInstancer::Instance()->ShowPopup(ui::PopupType::NotEnoughRunestones);    // leads to the shop
        co_return;
    }
    auto fed = co_await _heroesSubsystem->ApplyRunestones(_hero->id, GetRuneStoneSpendAmount());
    // The request may bring nothing, or the player may have turned to another hero meanwhile; then
    // this panel is left alone.
    if (!fed || !isShown(*fed)) co_return;
    _onFed();
    // Awaited before the price is redrawn, because that price is worked out from the experience
    // this controller still lacks.
    co_await _heroLevelController->HeroUpdate(*fed);
    showRunestones();
    HandleState();
}

// ---- levels -------------------------------------------------------------------------------------------------------
Task<> HeroStatsDetailController::LevelUpHero() {
    co_await scope.join();
    if (!_hero || _levelUpLoadable->isLoading()) co_return;
    auto rising = _levelUpLoadable->Hold();
    // The answer is not used here: the panel changes when OnHeroLevelUp reaches HandleHeroLevelUp.
    co_await _heroesSubsystem->LevelUpHero(_hero->id);
}

void HeroStatsDetailController::HandleHeroLevelUp(std::shared_ptr<Hero> hero) {
    if (!isShown(*hero)) return;
    // Saved before Init, which overwrites _shownLevel with the new level. The second
    // showAttributes call then has the old level to measure the gain from.
    const int before = _shownLevel;
    Init(std::move(hero));
    showAttributes(before);
    _onLevelUp();
    CelebrateSkill(*_hero);
}

void HeroStatsDetailController::OpenBreakthrough() {
    // No hero and no further breakthrough both end up as nullopt, and nothing opens.
    if (auto next = _hero ? _hero->GetNextBreakthrough() : std::nullopt)
        _heroBreakthroughController->Init(*_hero, next->second);
}

Task<> HeroStatsDetailController::BreakthroughHero() {
    co_await scope.join();
    // The loading state lives on the button inside the breakthrough window, so that one is checked
    // and held.
    auto& button = _heroBreakthroughController->breakthroughButton();
    if (!_hero || button.isLoading()) co_return;
    auto breaking = button.Hold();
    co_await _heroesSubsystem->BreakthroughHero(_hero->id);
}

// Closes the window, then takes the same path as a plain level-up, with gain, sound event and
// skill celebration.
void HeroStatsDetailController::HandleBreakthrough(std::shared_ptr<Hero> hero) {
    if (!isShown(*hero)) return;
    _heroBreakthroughController->Hide();
    HandleHeroLevelUp(hero);
}

void HeroStatsDetailController::CelebrateSkill(const Hero& hero) const {
    cards::LearntSkills::Lessons learnt;
    // Looks for skills learnt since the level just below the present one, as it follows a single
    // step up.
    cards::LearntSkills::Add(learnt, hero, hero.level - 1);
    // A guide leads to his skills itself, and lets nothing else be pressed.
    const Ref<tutorial::Tutorial> guide = ui::UIInstancer::Instance()->Tutorial();
    if (!guide || !guide->object().isActive()) cards::LearntSkills::Celebrate(learnt).forget();
}

}
