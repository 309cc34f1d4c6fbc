/*
 * Declares the component behind the referral popup: the operations it offers, the private tasks
 * beside them, and the references and settings they work with. Methods that may have to wait
 * return a Task, the others void. Sharing goes straight to the profile subsystem and touches no
 * state here. What stands below OPERATIONS is the popup's own running state, which begins afresh
 * with each instance.
 */
#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/InputField.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Services/AdsSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Overlays/Implode.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::greetings {

/// Invites friends by a link, tells who invited the player, and hands out the chests that the invited ones earn.
class ReferralsPopupController : public Component {
public:
    Task<> ClaimRewards();
    void CopyReflink();
    Task<> SetReferrer();
    // Returns void, unlike SetReferrer, so a caller has nothing to await.
    void HandleReferrerChanged();    ///< while he types
    void OpenFriends();
    void ShareRefOnTelegram() { _profileSubsystem->ShareRefOnTelegram(); }
    void ShareRefOnTwitter() { _profileSubsystem->ShareRefOnTwitter(); }

private:
    Task<> Start() override;
    Task<> HandleProfileRefreshed();
    // Takes the exact count as a BigInteger, while FillTo and ShowPoints take a float share: the
    // two kinds of number must not be mixed up.
    Task<> SetProgress(BigInteger points);
    Task<> FillTo(float share);
    void ShowPoints(float share);
    Task<> SetUnclaimedRewards(int amount);
    Task<> Claim();
    // This and amount() are const and return by value, so a result kept across a co_await doesn't
    // follow later changes.
    BigInteger points() const;
    int amount() const;

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<standing::RankIcon> _rankIcon;
    Ref<Text> _usernameText, _refLink, _referrerText, _referralsAmount;
    Ref<InputField> _referrerInput;
    Ref<SceneObject> _referrerInputActions;
    Ref<Bar> _progress;
    Ref<Text> _progressText;
    // A vector, so the texts may be several or none, and code that writes them has to loop.
    std::vector<Ref<Text>> _unclaimedRewardsTexts;
    Ref<Selectable> _claimRewardsButton;
    Ref<loading::Loadable> _claimRewardsButtonLoadable, _referrerLoadable;
    Ref<Text> _localizedDescText, _localizedRefRewardText;
    Ref<SceneObject> _watchAdContainer;
    float _progressFillDuration = 0.25f, _unclaimedRewardsFillDuration = 0.25f;
    Asset<SceneObject> _implodePrefab, _friendsTemplate;
    Ref<SceneObject> _friendsButton;
    LocalizedString _referrerSetToastMessage, _maximumReachedText, _copyReflinkAddressToastText;
    // Names each member declared above it; the running state below OPERATIONS is left out.
    FIELDS(_configSubsystem, _profileSubsystem, _communicationSubsystem, _itemSubsystem, _adsSubsystem, _eventHub,
           _rankIcon, _usernameText, _refLink, _referrerText, _referralsAmount, _referrerInput, _referrerInputActions,
           _progress, _progressText, _unclaimedRewardsTexts, _claimRewardsButton, _claimRewardsButtonLoadable,
           _referrerLoadable, _localizedDescText, _localizedRefRewardText, _watchAdContainer, _progressFillDuration,
           _unclaimedRewardsFillDuration, _implodePrefab, _friendsTemplate, _friendsButton, _referrerSetToastMessage,
           _maximumReachedText, _copyReflinkAddressToastText)
    OPERATIONS(ClaimRewards, CopyReflink, SetReferrer, HandleReferrerChanged, OpenFriends, ShareRefOnTelegram,
               ShareRefOnTwitter)

    Busy _claiming, _setting;
    Latest _filling;
    float _shown = 0;
    int _shownAmount = 0;
};

}
