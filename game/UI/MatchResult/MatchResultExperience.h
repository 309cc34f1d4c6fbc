#pragma once

#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/UI/Armory/Training.h"
#include "game/UI/MatchResult/MatchResultContent.h"

namespace tindlewick::results {

/// Below a hero's card, what his new level has brought: the numbers count up.
class LevelGains : public Component {
public:
    void Show(const armory::Fitting& grown);

private:
    void Tell(const std::vector<armory::Fitting::Gain>& gains, float share);
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<Text> _text;
    Ref<SceneObject> _instead;    // of what stood there until then
    Ref<SceneObject> _burst;
    float _duration = 0.7f;
    int _most = 2;    // gains that are told
    FIELDS(_attributesConfig, _text, _instead, _burst, _duration, _most)
};

/// What the match taught the player's heroes: those who fought, and below them the reserve. Who has learnt enough can
/// rise to his next level at once, all of them by one press.
class MatchResultExperience : public MatchResultContent {
public:
    void Init(const wire::MatchResultResponse& response) override;
    void HandleMatchResultUpdated(const wire::MatchResultResponse& response) override { _response = response; }
    bool IsNecessary() const override;    ///< not where nobody has learnt anything
    Task<> LevelUp();

private:
    OpacityGroup* actions() const override { return _actionsCanvas.get(); }
    Task<> Play() override;
    Task<> ReadHeroes();
    bool leavesByTap() const override { return !_levelActions->isActiveSelf(); }
    void InitHeroes(const std::vector<wire::GameplayPawn>& team, const std::vector<wire::GameplayPawn>& bench);
    void InitializeGrid(SceneObject& container, const SceneObject& card, const std::vector<wire::GameplayPawn>& pawns);
    void HandleTrained(const armory::Fitting& grown);
    cards::HeroDisplayController* cardOf(const std::string& heroId) const;
    void ShowActions(bool canLevelUp);
    void TellNextLevel();
    void TellNextSkill();

    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Ref<SceneObject> _teamContainer, _secondTeamContainer, _benchContainer;
    Ref<Text> _title, _noSupportLabel;
    Asset<SceneObject> _heroDisplayPrefab, _benchDisplayPrefab;
    Ref<kit::PulseAnimator> _pulseAnimator;
    Ref<armory::HeroTraining> _training;
    Ref<SceneObject> _levelActions, _continue;
    Ref<OpacityGroup> _actionsCanvas;
    LocalizedString _strongerText;                // the title once they have risen
    LocalizedString _afterNext, _afterMatches;    // … and while {heroes} of them need only {amount} matches more
    LocalizedString _oneAfterNext;                // or one {hero}
    int _nearMatches = 3;                         // that are worth telling
    Ref<Text> _ahead;
    LocalizedString _skillNext, _skillAfter;    // the {skill} that {hero} learns after {amount} matches
    int _nearLesson = 6;                        // of them
    int _heroDelay = 300;                       // milliseconds between two
    int _patience = 3000;                       // for the server's word on what they have learnt
    int _stays = 2500;                          // where nobody can rise
    FIELDS(_heroesSubsystem, _armorySubsystem, _teamContainer, _secondTeamContainer, _benchContainer, _title,
           _noSupportLabel, _heroDisplayPrefab, _benchDisplayPrefab, _pulseAnimator, _training, _levelActions,
           _continue, _actionsCanvas, _strongerText, _afterNext, _afterMatches, _oneAfterNext, _nearMatches, _ahead,
           _skillNext, _skillAfter, _nearLesson, _heroDelay, _patience, _stays)
    OPERATIONS(LevelUp)
    std::vector<Ref<cards::HeroDisplayController>> _heroDisplayList;
    wire::MatchResultResponse _response;
    Busy _rising;
};

}
