/*
 * Shows the items a new player gets for matches played, one slot at a time. Start picks a slot and
 * passes it to HandleKeyChange, which fills the special items and the mission list. The list turns
 * the subsystem's rewards into missions, sends all of them to the tab buttons through
 * OnMissionUpdate, and makes rows for its own slot only. A claim, like a fresh load of the
 * subsystem, ends in the list being built anew, so rows are short-lived and must not be held on
 * to.
 */
#include "game/UI/BeginnersTrial/BeginnersTrialController.h"

#include "engine/base/Collections.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "protocol/RewardData.h"

namespace tindlewick::trial {

COMPONENT(kit::TabController<Category>, Component)
COMPONENT(BeginnersTrialTabController, kit::TabController<Category>)
COMPONENT(MissionController, Component)
COMPONENT(ClaimableMissionController, MissionController)
COMPONENT(OpenMissionController, MissionController)
COMPONENT(BeginnersTrialMissionController, Component)
COMPONENT(BeginnersTrialMissionTabButton, Component)
COMPONENT(BeginnersTrialTopLevelMissionController, Component)
COMPONENT(BeginnersTrialMiniController, Component)
COMPONENT(BeginnersTrialController, Component)

using wire::RewardClaimState;

// ---- the rows ----------------------------------------------------------------------------------------------------
void MissionController::Init(const BeginnersTrialMission& mission) {
    // Kept as a copy, since the list the mission comes from is a local of BuildMissions, while
    // Claim() needs the index later.
    Mission = mission;
    auto view = Create<items::ItemView>(mission.Item);
    view->showEquipmentDetails = true;
    _rewardItemController->Init(view);
    if (auto* type = TypeTranslations.find(mission.Item.itemType.pawnType))
        MissionNameTextEvent->SetSubstitution("{TYPE}", *type);
    MissionDescriptionText->SetRef(_itemsConfig->GetAppearance(mission.Item).name);
}

// Refused or lost: the store has told why or reads anew, and the row can be pressed again as long as it stands.
Task<> ClaimableMissionController::Claim() {
    // A second press while a claim is under way gets nothing here and leaves at once.
    auto claiming = _claiming.take();
    if (!claiming) co_return;
    auto busy = _claimLoadable->Hold();
    // From here to the join only locals are used after a wait: the list may be rebuilt meanwhile,
    // which destroys this row.
    auto trial = _beginnersTrialSubsystem;
    auto profile = ProfileSubsystem;
    std::exception_ptr failure;
    try {
        co_await trial->Claim(Mission.Index);
        co_await trial->Refresh();    // else the list would offer it again
        co_await profile->RefreshProfile();
    } catch (const std::exception&) { failure = std::current_exception(); }
    // Shown before the join, so that the message does not depend on the row still being there.
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    co_await scope.join();
    // Makes the list rebuild itself and destroy this row, so it has to stay the last step. After a
    // failure the row is left standing for another try.
    if (!failure) OnClaimed();
}

void OpenMissionController::Init(const BeginnersTrialMission& mission) {
    MissionController::Init(mission);
    // Held between 0 and the requirement, so that 12 matches of 10 would read "10 / 10". The
    // requirement must not be negative, as std::clamp needs its bounds in order.
    const int played = std::clamp(ProfileSubsystem->profile().matchesPlayed, 0, mission.RequiredMatchesPlayed);
    _missionProgress->SetMaxValue(float(mission.RequiredMatchesPlayed));
    _missionProgress->SetOnlyValue(float(played));
    _progressText->setText(fmt::format("{} / {}", played, mission.RequiredMatchesPlayed));
}

// ---- the list ----------------------------------------------------------------------------------------------------
void BeginnersTrialMissionController::Init(Category slot) {
    // Remembered for Refresh(), which builds the same slot again.
    _currentItemSlot = slot;
    BuildMissions(slot, _beginnersTrialSubsystem->Rewards());
}

void BeginnersTrialMissionController::BuildMissions(Category slot,
                                                    const std::vector<wire::BeginnersTrialReward>& rewards) {
    Missions missions;
    for (auto& reward : rewards) {
        // Each reward adds exactly one mission, so the size so far is the reward's place in the
        // track: the third gets 2. Claims are matched by this number, so leaving out a reward in
        // this loop would shift all that follow.
        const int index = int(missions.size());
        const auto data = rewards::RewardsSubsystem::GetVirtualItemRewardData(reward.reward.rewardData);
        items::Item item;
        // A preview from the reward data. What that leaves open falls back to a default, such as
        // Uncommon for the rarity.
        item.itemType = {{data.type.value_or(items::NftType{}), items::Level::One},
                         data.rarity.value_or(items::Rarity::Uncommon),
                         data.slot.value_or(Category{}),
                         data.pawnType.value_or(items::PawnType{})};
        // Once the reward is claimed, the first item that was minted for it takes the preview's
        // place. If none was minted or it can't be converted, the preview stays.
        for (auto& claimed : _beginnersTrialSubsystem->Claimed()) {
            auto& minted = claimed.claimedRewardData.mintedVirtualItems;
            if (claimed.index != index || minted.empty()) continue;
            if (auto won = _itemSubsystem->NFTToItem(items::NFTItem::From(minted.front()))) item = *won;
        }
        missions.push_back({reward.requiredMatchesPlayed, index, reward.state, item});
    }
    // Sent before the slot filter below, because a tab button counts the missions of its own slot
    // and of the one before it.
    OnMissionUpdate(missions);

    for (auto& row : _rows)
        if (row) Destroy(row);
    _rows.clear();
    for (auto& mission : missions) {
        // For a claimed mission this is the category of the minted item, as that has replaced the
        // preview.
        if (mission.Item.itemType.category != slot) continue;
        auto& row = *Instantiate<MissionController>(GetMissionPrefab(mission), _missionListContainer.get());
        _rows.push_back(&row.object());
        // Rows without a claim give null here. One claim rebuilds the whole list, since the
        // mission then needs another prefab and the tabs need new counts.
        if (auto* claimable = row.find<ClaimableMissionController>())
            claimable->OnClaimed.add(this, &BeginnersTrialMissionController::Refresh);
        row.Init(mission);
    }
}

// A claim outweighs the match count. With 10 matches required, 9 played give the running row, 10
// the claimable one, and an index among the claims gives the completed one however many were
// played.
const SceneObject& BeginnersTrialMissionController::GetMissionPrefab(const BeginnersTrialMission& mission) const {
    if (Contains(_beginnersTrialSubsystem->Claimed(), mission.Index, &wire::ClaimedBeginnersTrialRewards::index))
        return *_completedMissionPrefab;
    return _profileSubsystem->profile().matchesPlayed >= mission.RequiredMatchesPlayed ? *_claimableMissionPrefab
                                                                                       : *_isRunningMissionPrefab;
}

// ---- around it ---------------------------------------------------------------------------------------------------
void BeginnersTrialMissionTabButton::Created() {
    if (_missionListController)
        _missionListController->OnMissionUpdate.add(this, &BeginnersTrialMissionTabButton::Init);
}

void BeginnersTrialMissionTabButton::Init(const Missions& missions) {
    auto count = [&](Category slot, bool onlyClaimed) {
        return std::ranges::count_if(missions, [&](auto& one) {
            return one.Item.itemType.category == slot && (!onlyClaimed || one.State == RewardClaimState::Claimed);
        });
    };
    const auto claimed = count(_itemSlot, true), all = count(_itemSlot, false);
    // Locked while anything in the slot before is unclaimed: 2 of 3 gives 2 < 3. A slot without
    // missions gives 0 < 0, which is how a tab whose previous slot is Miscellaneous stays open.
    const bool isLocked = count(_previousItemSlot, true) < count(_previousItemSlot, false);
    _text->SetSubstitution("{progress}", fmt::format("{} / {}", claimed, all));
    SetActiveSafe(_checkImage, claimed == all);
    SetActiveSafe(_lockedContainer, isLocked);
    SetActiveSafe(_notificationBadge, claimed < all && !isLocked && _beginnersTrialSubsystem->HasClaimableRewards());
    _toggle->setInteractable(!isLocked);
}

void BeginnersTrialTopLevelMissionController::Init(Category itemSlot) {
    const auto types = _itemSubsystem->GetBrokenItemsBySlot(itemSlot);
    for (auto& [pawnType, card] : _rewardItemController) {
        auto special = std::ranges::find_if(types, [&, pawnType = pawnType](auto& type) {
            return type.pawnType == pawnType && items::ItemSubsystem::TypeIsBrokenItemPlus(type.identifier.type);
        });
        // A class with no special item in this slot gets an empty item type, so its card doesn't
        // go on showing the item of the slot before.
        card->Init(Create<items::ItemView>(items::Item{special == types.end() ? items::ItemType{} : *special, {}}));
    }
    if (auto* name = _itemSlotTranslations.find(itemSlot)) _itemSlotLocalization->SetSubstitution("{SLOTNAME}", *name);
}

// ---- in the hub --------------------------------------------------------------------------------------------------
Task<> BeginnersTrialMiniController::Start() {
    // Listening alone would miss a load that was over before Start, so Init is also run once
    // directly.
    _beginnersTrialSubsystem->OnLoaded.add(this, &BeginnersTrialMiniController::Init);
    Init();
    return {};
}

void BeginnersTrialMiniController::Init() {
    const auto claimed = _beginnersTrialSubsystem->Claimed().size(), all = _beginnersTrialSubsystem->Rewards().size();
    // With nothing loaded both sizes are 0 and the tile stays hidden, just as it does when all is
    // claimed.
    SetActiveSafe(&object(), claimed < all);
    SetActiveSafe(_notificationBadge, _beginnersTrialSubsystem->HasClaimableRewards());
    _progressText->setText(fmt::format("{}/{}", claimed, all));
}

void BeginnersTrialMiniController::Open() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::BeginnersTrial).forget();
}

// ---- the screen --------------------------------------------------------------------------------------------------
Task<> BeginnersTrialController::Start() {
    _tabController->OnKeyChange.add(this, &BeginnersTrialController::HandleKeyChange);
    _beginnersTrialSubsystem->OnLoaded.add(_missionListController.get(), &BeginnersTrialMissionController::Refresh);
    using enum Category;
    auto slot = Weapon;
    // The last match wins, so the slots run from least to most preferred: with Feet and Chest
    // claimable it is Chest. Weapon is also the choice when nothing can be claimed.
    for (auto one : {Feet, Head, Legs, Chest, Weapon})
        if (_beginnersTrialSubsystem->HasClaimableRewardsFor(one)) slot = one;
    // Called directly, because ChangeTo does nothing when the tabs already stand on this key, and
    // then no key change would fill the screen. If they stand elsewhere, ChangeTo leads here a
    // second time with the same slot.
    HandleKeyChange(slot);
    co_await WaitFor::Frames(1);    // the tabs have started
    co_await scope.join();
    _tabController->ChangeTo(slot);
}

void BeginnersTrialController::HandleKeyChange(Category key) {
    _topLevelController->Init(key);
    _missionListController->Init(key);
}

}
