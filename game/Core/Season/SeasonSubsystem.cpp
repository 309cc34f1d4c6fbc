/*
 * Holds the season pass and keeps it in step with the server. Quests, finished purchases, and
 * changes of day or season lead to a new read, which replaces the whole pass; UnlockLevel and
 * AddXP change the local copy in the meantime. Each change is followed by events for the
 * listeners.
 */
#include "game/Core/Season/SeasonSubsystem.h"

namespace tindlewick::seasons {

DATA_ASSET(SeasonSubsystem, communication::PlayerStore)

void SeasonSubsystem::Setup() {
    PlayerStore::Setup();
    _listening.on(_questSubsystem->OnQuestsLoaded, this, &SeasonSubsystem::HandleQuestUpdate);
    _listening.on(_questSubsystem->OnQuestCompleted, this, &SeasonSubsystem::HandleQuestCompleted);
    _listening.on(_purchaseSubsystem->OnPurchaseUpdated, this, &SeasonSubsystem::HandlePurchaseCompleted);
    _listening.on(server().OnDayChange, this, &SeasonSubsystem::KeepUp);
    _listening.on(server().OnSeasonChange, this, &SeasonSubsystem::KeepUp);
    Follow(wire::RewardSourceType::Seasonpass);
}

Task<> SeasonSubsystem::Read() {
    const int asked = _answers.ask();
    auto answer = co_await rpc().GetSeasonPass();
    // An answer that a newer one has overtaken must not replace the pass.
    if (!_answers.isNews(asked)) co_return;
    _seasonPass = SeasonPass::From(std::move(answer));
    _seasonPass.UpdateLevels();
}

Task<> SeasonSubsystem::ClaimSlotReward(SeasonPassLevelSlot slot) {
    co_await _signedIn.join();
    auto working = _working.take();
    OnSeasonPassSlotClaimStarted();
    try {
        co_await rpc().ClaimSeasonPassRewards(slot.level, slot.premium);
        co_await LoadData();
        // Comes after the load, which replaces the pass: marking the slot earlier would be lost. A
        // level that is missing from the new pass throws, and this is shown like a failed claim.
        OnSeasonPassSlotClaimed(_seasonPass.ClaimSlotReward(slot));
        OnSeasonPassUpdated();
    } catch (const std::exception&) { ShowFailure(std::current_exception()); }
    OnSeasonPassSlotClaimCompleted();
}

void SeasonSubsystem::UnlockLevel(const SeasonPassLevel& level) {
    // Exactly the threshold is enough, because a level counts as reached when its xp is not above
    // the current one.
    _seasonPass.currentXP = level.xp;
    _seasonPass.UpdateLevels();
    OnSeasonPassLevelUnlocked(level);
    OnSeasonPassUpdated();
}

void SeasonSubsystem::AddXP(int xp) {
    _seasonPass.AddXP(xp);
    OnSeasonPassXpUpdated();
    OnSeasonPassUpdated();
}

Task<> SeasonSubsystem::HandleQuestUpdate() {
    // Waits first, so that listeners are told after the reload and not before it.
    co_await KeepUp();
    OnSeasonPassXpUpdated();
}

void SeasonSubsystem::HandlePurchaseCompleted(const wire::PendingPurchase& purchase, wire::PurchaseStatus status) {
    if (status == wire::PurchaseStatus::Finished && purchase.productIdentifier.type == iap::ProductType::BattlePass)
        KeepUp().forget();
}

}
