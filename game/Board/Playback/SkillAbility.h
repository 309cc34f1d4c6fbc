#pragma once

#include "engine/motion/Sway.h"
#include "game/Board/Effects/Feedbacks.h"
#include "game/Board/Playback/Ability.h"
#include "game/Board/Weapons/Weapon.h"

namespace tindlewick::abilities {

/// Where a cue of a skill appears: on the one who uses it, on its square, or on those whom it means: around their feet
/// where a blow meets them, or all over them, wherever it throws them.
ENUM(SkillPlace, std::int32_t, Feet = 0, Chest, RightHand, LeftHand, RightFoot, LeftFoot, Weapon, Missile, Square,
     Everyone, Struck, Body)

/// Of those whom a skill means: the one on the square that it was aimed at, or those whom it reaches besides.
ENUM(SkillShare, std::int32_t, All = 0, Main, Others, Friends, Foes)

/// How a skill takes its pawn elsewhere.
ENUM(SkillMotion, std::int32_t, None = 0, Run, Blink)

/// What is seen, heard and felt at one moment. The clips tell most of them, as "SkillShoot". Before comes "Begin";
/// "Impact" comes for each whom the skill reaches, when it does, and "Over" once it has reached them all.
struct SkillCue {
    std::string moment;
    SkillPlace at{};
    SkillShare who{};
    Asset<SceneObject> effect;
    float scale = 1, height = 0;
    bool ahead = false;    ///< lies before its user as a blade's way does; else it looks up
    std::string until;     ///< grows there, and stays up to that moment
    Asset<audio::SoundEffect> sound;
    scenes::FeedbackPlayer tremor;
    FIELDS(moment, at, who, effect, scale, height, ahead, until, sound, tremor)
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
    void HandleMoment(const Running& run, std::string_view moment, SceneObject* reached = nullptr);
    void Show(const Running& run, const SkillCue& cue, SceneObject* reached);
    Task<> Strike(Running run);
    Task<> Throw(Running run);
    Task<> SendTrails(Running run);
    void Reach(const Running& run, SceneObject* target);
    void Land(const Running& run, const tools::Blow& blow);
    Task<> Move(Running run);

    Asset<match::MatchSubsystem> _matchSubsystem;
    std::vector<std::string> _clips;
    std::vector<float> _speeds;        // of each clip; 1 where none is given
    Map<std::string, float> _holds;    // seconds that the figure stands still at a moment
    float _hold = 0.25f;               // and that a clip which would go on for ever is played
    float _blend = 0.15f;
    bool _aims = true;    // turns to its target, ready for action, and back again
    std::vector<SkillCue> _cues;
    std::string _strikes;    // the moment at which it does, or at which its missile leaves
    bool _usesWeapon = false;
    float _heightModifier = -1;    // how high the weapon's missile rises; below 0: as it needs
    float _haste = 1;              // of the weapon's missile
    Asset<SceneObject> _missile;
    SkillPlace _missileFrom{};
    Asset<SceneObject> _trail;    // runs over the ground to everybody
    float _trailDuration = 0.14f;
    std::string _leaves;    // the moment at which it goes
    SkillMotion _motion{};
    float _moveDurationPerTile = 0.15f;
    Push _lunge{.way = 0.14f, .lean = 15, .hold = 0.5f};    // into the blow, with all his weight
    FIELDS(_matchSubsystem, _clips, _speeds, _holds, _hold, _blend, _aims, _cues, _strikes, _usesWeapon,
           _heightModifier, _haste, _missile, _missileFrom, _trail, _trailDuration, _leaves, _motion,
           _moveDurationPerTile, _lunge)
};

}
