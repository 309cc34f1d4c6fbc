/*
 * Builds the row of skill buttons on a pawn's panel and keeps it up to date. Init replaces the old
 * buttons by new ones and names them; later events and changes of the pawn's skills all lead to
 * the same delayed Refresh, which reads the pawn and tells each button whether it is usable. A
 * click doesn't restyle anything itself: it raises select and deselect events, and the look
 * follows through Refresh. For a pawn that isn't on the board _pawn is null, so Refresh stops
 * early and the buttons keep the look from their own Init.
 */
#include "game/UI/HUD/Pawns/PawnSkills.h"

#include "engine/base/Enums.h"
#include "engine/motion/TransformTweens.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Match/Match.h"

namespace tindlewick::hud {

COMPONENT(PawnSkill, Button)
COMPONENT(PawnSkills, MatchWidget)

using wire::SkillType;

// ---- one of them -------------------------------------------------------------------------------------------------
void PawnSkill::Init(SkillType skill, int lockedUntil) {
    _skill = skill, _lockedUntil = lockedUntil, _isChosen = false;
    // Called through this, because the local of the same name already hides the method in its own
    // initializer.
    const bool isLocked = this->isLocked();
    if (auto* appearance = _skillsConfig->GetAppearance(skill)) {
        _icon->setSprite(appearance->icon);
        _icon->setColor(appearance->color);
        // The glow takes the skill's colour but starts transparent; Refresh then fades nothing but
        // its alpha.
        _glow->setColor(appearance->color.withAlpha(0));
    }
    _lock->setActive(isLocked);
    _price->setActive(!isLocked);
    _price->findBelow<Text>()->setText(
        std::to_string(_configSubsystem->gameplay().skillConstants.GetSkillStaminaCost(skill)));
    _icon->setAlpha(isLocked ? _restingAlpha : 1);
    find<Image>()->setSprite(isLocked ? _inactivePlate : _plate);
    _cooldown->object().setActive(false);
    _iconFill->object().setActive(false);
}

std::string PawnSkill::name() const {
    auto* appearance = _skillsConfig->GetAppearance(_skill);
    return appearance ? appearance->name.GetValue() : "";
}

void PawnSkill::scaleTo(float scale) {
    killTweens(&object());
    tweenLocalScale(transform(), vec3(scale), _scaleDuration);
}

void PawnSkill::Refresh(const entities::Pawn& pawn, bool isUsable) {
    // A locked skill keeps the look that Init gave it, so neither cooldown nor choice shows on it.
    if (isLocked()) return;
    auto& states = pawn.skills().states();
    auto state = std::ranges::find(states, _skill, &wire::SkillState::type);
    // A skill that has no state in the pawn's list counts as rested.
    const int turns = state == states.end() ? 0 : state->cooldown;
    _cooldown->object().setActive(turns > 0);
    _iconFill->object().setActive(turns > 0);
    if (turns > 0) {
        _cooldown->setText(std::to_string(turns));
        // The share of the rest still to come: 2 turns left of 4 fill half. A maxCooldown of 0 is
        // divided as 1.
        _iconFill->setFillAmount(float(turns) / float(std::max(1, state->maxCooldown)));
        // Only a count that went down pops, as from 3 to 2; one that has just begun, from 0 to 3,
        // simply appears.
        if (_turns > turns) {
            _cooldown->transform().setLocalScale(vec3(1.3f));
            tweenLocalScale(_cooldown->transform(), vec3(1), _scaleDuration);
        }
    }
    _turns = turns;
    _isChosen = pawn.selectedSkill() == _skill;
    _icon->setAlpha(isUsable ? 1 : _restingAlpha);
    find<Image>()->setSprite(isUsable ? _plate : _inactivePlate);
    _glow->tweenAlpha(_isChosen ? _activeGlow : isUsable ? _defaultGlow : 0, _scaleDuration);
    scaleTo(_isChosen ? _activeScale : isUsable ? 1 : _inactiveScale);
}

// ---- all ---------------------------------------------------------------------------------------------------------
void PawnSkills::Follow(match::EventBus& events) {
    auto refresh = [this](auto&...) { Refresh().forget(); };
    events.Pawns.OnSkillSelected.add(this, refresh);
    events.Pawns.OnSkillDeselected.add(this, refresh);
    events.Gameplay.OnStaminaUpdated.add(this, refresh);
    events.Gameplay.OnTurnChanged.add(this, refresh);
    // Origin and target are both compared, since the pawn may stand on either when the move is
    // confirmed or finished. Any other action, or another pawn's move, sets the flag back to
    // false.
    auto remember = [this](const actions::ActionPtr& action) {
        _hasJustWalked = _pawn && action->type == actions::ActionType::Move
                         && (action->origin == _pawn->coordinates() || action->target == _pawn->coordinates());
    };
    events.Actions.OnConfirmed.add(this, remember);
    events.Actions.OnExecutionFinished.add(this, remember);
}

/// Those of its hero from the lowest level up, or those of its class.
static std::vector<std::pair<int, SkillType>> skillsOf(const wire::GameplayPawn& pawn,
                                                       const heroes::HeroesSubsystem& heroes) {
    // A hero's own skills take precedence; a hero without any falls through to those of the class.
    if (auto kind = heroes.GetHeroDefinitionByType(pawn.heroType); kind && !kind->skill.empty()) return kind->skills();
    std::vector<std::pair<int, SkillType>> skills;
    // The hundreds of a skill's number give its class: 203 / 100 is 2, so it goes to the pawn type
    // numbered 2. Each gets level 1.
    for (auto skill : ToList<SkillType>())
        if (skill != SkillType::None && int(skill) / 100 == int(pawn.type)) skills.emplace_back(1, skill);
    return skills;
}

void PawnSkills::fill(const wire::GameplayPawn& pawn) {
    // The list is emptied before the buttons go, so it holds none of the old ones while the new
    // ones are made.
    for (auto& skill : std::exchange(_skills, {}))
        if (skill) skill->object().setActive(false), Destroy(&skill->object());
    // A commander gets no buttons, and nameThem then switches off every label.
    if (pawn.type == wire::PawnType::Commander) return;
    for (auto& [level, type] : skillsOf(pawn, *_heroesSubsystem)) {
        auto* skill = Instantiate<PawnSkill>(*_template, &object());
        // 0 means learnt, so a skill the pawn lacks gets at least 1, even if its level is given as
        // 0; one from level 5 gets 5.
        skill->Init(type, std::ranges::count(pawn.skills, type) ? 0 : std::max(1, level));
        skill->onClick.add(this, [this, skill = Ref<PawnSkill>(skill)] { HandleClicked(skill); });
        _skills.emplace_back(skill);
    }
}

void PawnSkills::nameThem() {
    if (!_names) return;
    std::size_t number = 0;
    for (auto& label : _names->children()) {
        // Labels and skills are matched by order. With 5 labels and 3 skills the last two labels
        // are switched off.
        const bool isNamed = number < _skills.size();
        label->setActive(isNamed);
        if (!isNamed) continue;
        auto& skill = *_skills[number++];
        auto& text = *label->find<Text>();
        // A skill locked at level 1 still shows its name; the level is given from 2 on.
        if (skill.lockedUntil() > 1) {    // what comes next, and when
            text.SetSubstitution("{level}", std::to_string(skill.lockedUntil()));
            text.SetRef(_learntAt);
        } else text.setText(skill.name());
    }
}

void PawnSkills::Init(Ref<entities::Pawn> pawn) {
    if (!pawn || !pawn->ref()) return;
    // A new Init for the same pawn keeps the memory of its walk, which HandleClicked still needs.
    if (_pawn != pawn) _hasJustWalked = false;
    _pawn = pawn;
    fill(*pawn->ref());
    nameThem();
    // Ends the subscription to the pawn shown before, whose changes would otherwise go on
    // refreshing this row.
    _following.end();
    _following.on(pawn->skills().OnChanged, this, &PawnSkills::Refresh);
    Refresh().forget();
}

void PawnSkills::Init(const wire::GameplayPawn& pawn) {
    _following.end();
    _pawn = nullptr;
    fill(pawn);
    nameThem();
    // Refresh returns before it reaches the description when there is no pawn, so it has to be
    // hidden here.
    if (_description && _description->isVisible()) _description->Hide(true).forget();
}

PawnSkill* PawnSkills::GetSkill(SkillType type) const {
    auto found = std::ranges::find_if(_skills, [&](auto& skill) { return skill && skill->skill() == type; });
    return found == _skills.end() ? nullptr : found->get();
}

bool PawnSkills::canCommand() const {
    return _pawn && _pawn->isPlayerOwned() && match().isPlayerTurn() && match().isInPlayingPhase();
}

// The pawn itself hears of it first.
Task<> PawnSkills::Refresh() {
    co_await scope.join();
    co_await _refreshing.newest();
    co_await WaitFor::Frames(2);
    // Tested after the waits, because an Init during them may have taken the pawn away.
    if (!_pawn) co_return;
    // Of whom one can't command now, all that doesn't rest looks ready.
    for (auto& skill : _skills)
        if (skill) skill->Refresh(*_pawn, !canCommand() || _pawn->CanExecSKill(skill->skill()));
    if (!_description) co_return;
    const auto chosen = _pawn->selectedSkill();
    // What an opponent's pawn has chosen is not described.
    const bool isShown = chosen != SkillType::None && _pawn->isPlayerOwned();
    if (isShown) _description->find<cards::PawnSkillDescription>()->Init(chosen);
    // An open description only changes its content; it is shown or hidden just when that differs
    // from now.
    if (isShown != _description->isVisible())
        (isShown ? _description->Show(false) : _description->Hide(false)).forget();
}

void PawnSkills::HandleClicked(Ref<PawnSkill> skill) {
    const auto type = skill->skill();
    // canCommand has to come first: it also makes sure that _pawn isn't null for the tests behind
    // it.
    if (!canCommand() || skill->isLocked() || _pawn->targeted() || !_pawn->CanExecSKill(type)) {
        const auto area = skill->rect().onScreen();
        return cards::Explain(type, {area.middle().x, area.y});
    }
    auto& events = match().events().Pawns;
    // Read once before any event, since a handler may change the selection and the last test needs
    // the old value.
    const auto chosen = _pawn->selectedSkill();
    // It has stayed chosen on the way; whoever taps it then wants to use it.
    if (std::exchange(_hasJustWalked, false) && chosen == type) return events.OnSkillSelected(_pawn, type);
    // With A chosen, a tap on A only deselects it, while a tap on B deselects A and then selects
    // B. With nothing chosen, B is only selected.
    if (chosen != SkillType::None) events.OnSkillDeselected(_pawn, chosen);
    if (chosen != type) events.OnSkillSelected(_pawn, type);
}

}
