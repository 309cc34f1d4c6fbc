#pragma once

#include "game/Gameplay/Playback/Ability.h"
#include "game/Gameplay/Tools/Weapon.h"

namespace tindlewick::abilities {

/// Where a cue of a skill appears: on the one who uses it, on its square, or on those whom it means: around their feet
/// or where a blow meets them.
ENUM(SkillPlace, std::int32_t, Feet = 0, Chest, RightHand, LeftHand, Weapon, Square, Everyone, Struck)

/// How a skill takes its pawn elsewhere.
ENUM(SkillMotion, std::int32_t, None = 0, Run, Blink)

/// What is seen and heard at one moment of its clips, as "SkillShoot".
struct SkillCue {
    std::string moment;
    SkillPlace at{};
    Asset<SceneObject> effect;
    float scale = 1;
    bool lasts = false;    ///< grows there until the skill strikes
    Asset<audio::SoundEffect> sound;
    FIELDS(moment, at, effect, scale, lasts, sound)
};

/// One class skill as data: its clips one after the other, what is seen at their moments, and the moment at which it
/// strikes. What it does to the board is the match's answer, whatever its clips tell or don't.
class SkillAbility : public DataAsset {
public:
    Task<> Exec(wire::ExecSkillResponse answer, Ref<board::Board> board);

private:
    struct Run;
    using Running = std::shared_ptr<Run>;

    Task<> PlayClips(Running run);
    void HandleMoment(const Running& run, std::string_view moment);
    void Show(const Running& run, const SkillCue& cue);
    Task<> Strike(Running run);
    void Land(const Running& run, const tools::Blow& blow);
    Task<> Move(Running run);

    Asset<match::MatchSubsystem> _matchSubsystem;
    std::vector<std::string> _clips;
    float _hold = 0.25f;    // seconds that a clip which would go on for ever is held
    float _blend = 0.15f;
    bool _aims = true;    // turns to its target, ready for action, and back again
    std::vector<SkillCue> _cues;
    std::string _strikes;    // the moment at which it does, or at which its missile leaves
    bool _usesWeapon = false;
    float _heightModifier = -1;    // how high the weapon's missile rises; below 0: as it needs
    Asset<SceneObject> _missile;
    SkillPlace _missileFrom{};
    std::string _leaves;    // the moment at which it goes
    SkillMotion _motion{};
    float _moveDurationPerTile = 0.15f;
    FIELDS(_matchSubsystem, _clips, _hold, _blend, _aims, _cues, _strikes, _usesWeapon, _heightModifier, _missile,
           _missileFrom, _leaves, _motion, _moveDurationPerTile)
};

}
