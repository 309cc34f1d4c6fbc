#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/UI/Config/Appearances.h"
#include "game/UI/Match/MatchWidget.h"

namespace tindlewick::entities {
class Pawn;
}

namespace tindlewick::hud {

/// One skill on a pawn's panel: ready, chosen, or how many turns it still needs.
class PawnSkill : public Component {
public:
    void Init(wire::SkillType skill);
    void Refresh(const entities::Pawn& pawn, bool isUsable);
    wire::SkillType skill() const { return _skill; }
    Toggle& toggle() const { return *find<Toggle>(); }

private:
    Asset<appearances::SkillsConfig> _skillsConfig;
    Ref<Image> _icon, _iconFill;
    Ref<Text> _cooldown;
    float _restingAlpha = 0.35f;
    FIELDS(_skillsConfig, _icon, _iconFill, _cooldown, _restingAlpha)

    wire::SkillType _skill = wire::SkillType::None;
};

/// The skills of the pawn that its panel shows. Pressing one chooses it, pressing it again puts it away.
class PawnSkills : public MatchWidget {
public:
    void Init(Ref<entities::Pawn> pawn);    ///< none, or one without skills: nothing is shown

private:
    void Follow(match::EventBus& events) override;
    void Refresh();
    void HandleToggled(wire::SkillType skill, bool on);

    Asset<SceneObject> _template;
    FIELDS(_template)

    Ref<entities::Pawn> _pawn;
    std::vector<Ref<PawnSkill>> _skills;
};

}
