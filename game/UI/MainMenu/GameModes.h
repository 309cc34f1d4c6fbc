#pragma once

#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/FadeTransition.h"
#include "game/Kit/GrayScaleApplier.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Place.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/UI/BattleTower/Ranks.h"

// All the ways to play, a card for each. The hub opens them beside its Play button.
namespace tindlewick::mainmenu {

/// Whoever has played a match has seen what the tutorial teaches; and without a tutorial nobody needs it.
bool KnowsHowToPlay(const profile::Profile& profile);
void StartTutorialMatch(match::MatchSubsystem& matches);

/// The search for a match without stakes that a button begins. Whoever turns to something else takes it back, or the
/// match would begin all the same.
class PracticeSearch : public Object {
public:
    Task<> Begin();      ///< until a match should have been found; an earlier search is taken back first
    Task<bool> End();    ///< false when a match begins: who is already paired is told so

private:
    static match::MatchSubsystem& matches() { return library().single<match::MatchSubsystem>(); }
    std::string _ticket;
    int _searches = 0;
    Scope _waiting;
};

/// Shows what it stands on only to who has taken the lessons, or only to who hasn't.
class LessonsTaken : public Component {
    void Created() override { object().setActive(_profileSubsystem->profile().claimedTutorialCompletion == _areTaken); }
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    bool _areTaken = false;
    FIELDS(_profileSubsystem, _areTaken)
};

/// A mode of its own has a screen that tells when it goes.
class ModeScreen : public Component {
public:
    Event<> OnFadeOut, OnFadedOut;    ///< when it begins to close, and when it is gone

protected:
    FIELDS(OnFadeOut, OnFadedOut)
};

/// The cards themselves.
class GameModeSelectionController : public Component {
public:
    void OpenRanked();
    void OpenNoblesRoad();    ///< the battle tower
    void Close();
    Event<> OnClosed;          ///< when it begins to close
    Event<bool> OnChoosing;    ///< the cards have come, or given way to one of the modes

private:
    void Created() override;
    void Destroyed() override;
    Task<> Start() override;
    Task<> Leave();
    Task<> ShowRanked();
    void HandleRankedModeFadedOut();
    void ShowPlaceOf(wire::GameMode mode);
    void ShowDefaultPlace();

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<kit::FadeTransition> _fadeOutTransition, _fadeInTransition;
    Ref<SceneObject> _tutorialCard;
    AssetReference<ModeScreen> _rankedModePrefab;
    Ref<kit::PlaceView> _place;    // behind the cards, and behind each mode its own
    Ref<OpacityGroup> _background;
    Map<wire::GameMode, kit::PlaceName> _gameModeBackgrounds;
    kit::PlaceName _defaultBackground{};
    FIELDS(OnClosed, _profileSubsystem, _fadeOutTransition, _fadeInTransition, _tutorialCard, _rankedModePrefab, _place,
           _background, _gameModeBackgrounds, _defaultBackground)
    OPERATIONS(OpenRanked, OpenNoblesRoad, Close)
    Busy _leaving;
};

/// A card shows one of two things: the way in, or why it is still closed.
class ModeOverview : public Component {
public:
    virtual bool IsEnabled() const { return true; }

protected:
    void Created() override;

private:
    Maybe<SceneObject> _container, _disabledContainer;
    Maybe<kit::GrayScaleApplier> _picture;
    FIELDS(_container, _disabledContainer, _picture)
};

class RankedOverviewController : public ModeOverview {
public:
    bool IsEnabled() const override { return KnowsHowToPlay(_profileSubsystem->profile()); }

private:
    Task<> Start() override;
    void HandleProfileRefreshed();
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<standing::RankIcon> _rankIcon;
    Ref<standing::RankStarController> _rankStarController;
    Ref<Text> _cashGameBalance, _energyBalance, _rankName;
    FIELDS(_ranksConfig, _assetsSubsystem, _profileSubsystem, _eventHub, _rankIcon, _rankStarController,
           _cashGameBalance, _energyBalance, _rankName)
};

class BattleTowerOverviewController : public ModeOverview {
public:
    bool IsEnabled() const override { return _profileSubsystem->profile().maxRank > wire::Rank::SquireII; }

private:
    Task<> Start() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<battletower::BattleTowerSubsystem> _battleTowerSubsystem;
    Ref<battletower::BattleTowerRankController> _rankController;
    Ref<Text> _ticketBalance;
    FIELDS(_profileSubsystem, _assetsSubsystem, _battleTowerSubsystem, _rankController, _ticketBalance)
};

class PracticeMatchOverviewController : public ModeOverview {
public:
    bool IsEnabled() const override { return KnowsHowToPlay(_profileSubsystem->profile()); }
    Task<> StartPracticeMatch();

private:
    void Destroyed() override { _search->End().forget(); }

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<loading::Loadable> _buttonLoadable;
    FIELDS(_armorySubsystem, _matchSubsystem, _profileSubsystem, _buttonLoadable)
    OPERATIONS(StartPracticeMatch)
    Pin<PracticeSearch> _search = Create<PracticeSearch>();
};

class TutorialOverviewController : public ModeOverview {
public:
    Task<> StartTutorial();

private:
    Task<> Start() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<kit::GrayScaleApplier> _rewardGrayScaleApplier;    // what the lessons bring, once
    Ref<SceneObject> _checkImage;
    Ref<loading::Loadable> _buttonLoadable;
    FIELDS(_profileSubsystem, _matchSubsystem, _rewardGrayScaleApplier, _checkImage, _buttonLoadable)
    OPERATIONS(StartTutorial)
};

}
