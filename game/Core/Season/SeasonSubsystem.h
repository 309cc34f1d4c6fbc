#pragma once

#include "game/Core/Purchases/PurchaseSubsystem.h"
#include "game/Core/Quests/QuestSubsystem.h"
#include "game/Core/Season/SeasonPass.h"

namespace tindlewick::seasons {

/// The player's season pass.
class SeasonSubsystem : public communication::PlayerStore {
public:
    Task<> LoadData() { return Refresh(); }
    const SeasonPass& seasonPass() const { return _seasonPass; }    ///< without levels until it is loaded

    Task<> ClaimSlotReward(SeasonPassLevelSlot slot);    ///< shows why it failed
    // What the server will tell with the next load, shown at once.
    void UnlockLevel(const SeasonPassLevel& level);
    void AddXP(int xp);

    Event<> OnSeasonPassUpdated;      ///< another pass, or something in it
    Event<> OnSeasonPassXpUpdated;    ///< the experience may have changed
    Event<SeasonPassLevel> OnSeasonPassLevelUnlocked;
    Event<SeasonPassLevelSlot> OnSeasonPassSlotClaimed;
    Event<> OnSeasonPassSlotClaimStarted, OnSeasonPassSlotClaimCompleted;    ///< around each claim, however it ends

    void Setup() override;

private:
    Task<> Read() override;
    void TellLoaded() override { OnSeasonPassUpdated(); }
    void CleanUp() override { _seasonPass = {}; }
    Task<> HandleQuestUpdate();
    void HandleQuestCompleted() { OnSeasonPassXpUpdated(); }
    void HandlePurchaseCompleted(const wire::PendingPurchase& purchase, wire::PurchaseStatus status);

    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Asset<quests::QuestSubsystem> _questSubsystem;
    FIELDS(_purchaseSubsystem, _questSubsystem)

    SeasonPass _seasonPass;
};

}
