#include "game/UI/HUD/Pawns/PawnSkills.h"

#include "game/Core/Match/Match.h"
#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::hud {

COMPONENT(PawnSkill, Component)
COMPONENT(PawnSkills, MatchWidget)

void PawnSkill::Init(wire::SkillType skill) {
    _skill = skill;
    if (auto* appearance = _skillsConfig->GetAppearance(skill)) _icon->setSprite(appearance->icon);
}

void PawnSkill::Refresh(const entities::Pawn& pawn, bool isUsable) {
    auto& states = pawn.skills().states();
    auto state = std::ranges::find(states, _skill, &wire::SkillState::type);
    const bool cools = state != states.end() && state->cooldown > 0;
    _cooldown->object().setActive(cools);
    _iconFill->object().setActive(cools);
    if (cools) {
        _cooldown->setText(std::to_string(state->cooldown));
        _iconFill->setFillAmount(float(state->cooldown) / float(std::max(1, state->maxCooldown)));
    }
    _icon->setAlpha(isUsable ? 1 : _restingAlpha);
    toggle().setIsDisabled(!isUsable);
    toggle().SetIsOnWithoutNotify(pawn.selectedSkill() == _skill);
}

void PawnSkills::Follow(match::EventBus& events) {
    auto refresh = [this](auto&...) {    // after the pawn itself has heard of it
        [](Ref<PawnSkills> skills) -> Task<> {
            co_await WaitFor::Frames(2);
            if (skills) skills->Refresh();
        }(this)
                                          .forget();
    };
    events.Pawns.OnSkillSelected.add(this, refresh);
    events.Pawns.OnSkillDeselected.add(this, refresh);
    events.Gameplay.OnStaminaUpdated.add(this, refresh);
    events.Gameplay.OnTurnChanged.add(this, refresh);
}

void PawnSkills::Init(Ref<entities::Pawn> pawn) {
    _pawn = pawn;
    for (auto& skill : std::exchange(_skills, {}))
        if (skill) skill->object().setActive(false), Destroy(&skill->object());
    const bool hasSkills = pawn && !pawn->skills().skillSet().empty();
    object().setActive(hasSkills);
    if (!hasSkills) return;
    for (auto type : pawn->skills().skillSet()) {
        auto* skill = Instantiate(*_template, &object())->find<PawnSkill>();
        skill->Init(type);
        skill->toggle().onValueChanged.add(this, [this, type](bool on) { HandleToggled(type, on); });
        _skills.emplace_back(skill);
    }
    Refresh();
}

void PawnSkills::Refresh() {
    if (!_pawn) return;
    const bool commands = _pawn->isPlayerOwned() && match().isPlayerTurn() && match().isInPlayingPhase();
    for (auto& skill : _skills)
        if (skill) skill->Refresh(*_pawn, commands ? _pawn->CanExecSKill(skill->skill()) : false);
}

void PawnSkills::HandleToggled(wire::SkillType skill, bool on) {
    if (!_pawn) return;
    auto& events = match().events().Pawns;
    if (on) events.OnSkillSelected(_pawn, skill);
    else events.OnSkillDeselected(_pawn, skill);
}

}
