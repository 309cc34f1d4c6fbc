/*
 * Declares the components through which a player picks a fight in the tower: a list of opponents
 * with one card for each, a question before the attack, and a popup that sells one more attempt.
 * The list has references to its cards and a vector of leaderboard entries, while card and
 * question take an entry through Init and have room for one by value, so neither depends on that
 * vector staying as it is. What a button starts is a Task, guarded by a Busy member.
 */
#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/UI/BattleTower/Ranks.h"

namespace tindlewick::battletower {

/// How hard somebody is to beat, up to that share of the player's own power.
struct Odds {
    // An upper limit without a lower one: a level begins where the one before it ends, so the
    // order of the list decides. With limits of 0.8 and 1.1, an opponent of 900 against an own
    // power of 1000 has a share of 0.9 and belongs to the second.
    float upTo = 0;
    LocalizedString name;
    Color color;
    FIELDS(upTo, name, color)
};

/// Somebody who can be challenged.
class BattleTowerChallengeController : public Component {
public:
    /// isSecond: another one is led by the same commander.
    void Init(const BattleTowerLeaderboardEntry& challenge, bool isSecond, int ownPower);
    void Show();
    void Hide();
    Task<> StartChallenge();
    // Sets both sides on each call, so a card that showed the next floor turns back into an
    // ordinary one when it gets somebody else. The marks and _challenge are never switched on
    // together.
    void ShowWayUp(bool isNext) {
        for (auto& mark : _wayUp) SetActiveSafe(mark, isNext);
        SetActiveSafe(_challenge, !isNext);
    }

private:
    void ShowOdds(int ownPower);
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<BattleTowerPlayer> _player;
    Ref<Text> _oddsText;
    std::vector<Odds> _odds;    // the easiest first
    Ref<SceneObject> _challenge;
    std::vector<Ref<SceneObject>> _wayUp;    // of whoever holds the next floor: light, and another button
    Ref<OpacityGroup> _canvasGroup;
    float _animationOffset = 40, _showDuration = 0.3f;
    FIELDS(_armorySubsystem, _matchSubsystem, _player, _oddsText, _odds, _challenge, _wayUp, _canvasGroup,
           _animationOffset, _showDuration)
    OPERATIONS(StartChallenge)
    BattleTowerLeaderboardEntry _challengeEntry;
    // Kept beside the entry because the entry alone can't tell it: it depends on who else is on
    // offer.
    bool _isSecond = false;
    // take() hands out a token, or nothing while an earlier one is held, so a second press can be
    // turned away.
    Busy _starting;
};

/// Whom the player can attack, how often, and how to find others.
class BattleTowerChallengesController : public Component {
public:
    void Init();
    Task<> BuildChallenges(bool init);
    Task<> RerollChallenges();
    Task<> StartAddChallengeTickets();
    void HandleAttempts();
    void HandleRerolls();

private:
    // A pointer, so that the answer can be nobody, as for a player at the very top. It owns
    // nothing: don't keep it across a wait during which the entries may be replaced.
    const BattleTowerLeaderboardEntry* NextFloor() const;    // the lowest of those above the player
    Task<int> OwnPower();
    Task<> Start() override;
    void HandlePositionUpdate(const wire::BattleTowerPositionUpdateNotification& update);
    // Gives the task the plain form of a handler without arguments or result. forget() lets it run
    // on with nobody awaiting it.
    void BuildChallengesWrapper() { BuildChallenges(false).forget(); }

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    std::vector<Ref<BattleTowerChallengeController>> _challengeControllers;
    Ref<Text> _ticketsText, _ticketTimer, _rerollsText;
    Ref<SceneObject> _ticketTimerContainer;
    Ref<loading::Loadable> _rerollButton;
    float _cardDelay = 0.3f;
    LocalizedString _newChallengesLabel, _noRerollsLeftLabel;
    FIELDS(_communicationSubsystem, _battleTowerSubsystem, _armorySubsystem, _challengeControllers, _ticketsText,
           _ticketTimer, _rerollsText, _ticketTimerContainer, _rerollButton, _cardDelay, _newChallengesLabel,
           _noRerollsLeftLabel)
    OPERATIONS(RerollChallenges, StartAddChallengeTickets)
    std::vector<BattleTowerLeaderboardEntry> _challenges;
    Latest _building;
    Busy _rerolling, _adding;
};

/// Asks before an attack, and waits for its match.
class BattleTowerConfirmChallengeController : public Component {
public:
    void Init(const BattleTowerLeaderboardEntry& entry, bool isSecond = false);
    Task<> StartChallenge();
    Task<> CancelSearch();

private:
    void Created() override;
    void ShowFailure(std::exception_ptr failure) const;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<BattleTowerSubsystem> _battleSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<loading::Loadable> _confirmLoadable;
    Ref<SceneObject> _cancelButton;
    Ref<BattleTowerPlayer> _player;
    LocalizedString _generalSearchMatchError, _unableToCancelSearchErrorMessage;
    int _cancelDelay = 5000;    // milliseconds: until then the match should have been found
    FIELDS(_matchSubsystem, _battleSubsystem, _communicationSubsystem, _confirmLoadable, _cancelButton, _player,
           _generalSearchMatchError, _unableToCancelSearchErrorMessage, _cancelDelay)
    OPERATIONS(StartChallenge, CancelSearch)
    BattleTowerLeaderboardEntry _entry;
    std::string _matchTicket;
    // Two guards, since a search has to be cancelled while its start is still waiting; a single
    // one would refuse the cancel.
    Busy _starting, _cancelling;
};

/// Sells one more attempt. Yes: it was bought.
class AddChallengeTicketPopupController : public Component {
public:
    Task<> PurchaseAttempt();
    Task<> OpenShop();

private:
    Task<> Start() override;
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Text> _ticketText, _priceText;
    Ref<loading::Loadable> _purchaseLoadable;
    Ref<SceneObject> _confirmButton, _getMoreButton;
    LocalizedString _productName;
    FIELDS(_battleTowerSubsystem, _profileSubsystem, _ticketText, _priceText, _purchaseLoadable, _confirmButton,
           _getMoreButton, _productName)
    OPERATIONS(PurchaseAttempt, OpenShop)
    Busy _buying;
};

}
