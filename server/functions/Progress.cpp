/*
 * Shows and hands out the rewards for playing: boosters, quests, achievements, the season pass,
 * daily logins, the beginners' trial, VIP levels, advertisements and promo codes. The tables come
 * from the catalogue, the progress from the account. A reward is tied to a claim name such as
 * "trial-0": the reading calls test it with isClaimed, and the claiming calls write it with
 * claimOnce, so both sides must build the same text. A claim is recorded before grant gives
 * anything, which stops a repeat in time.
 */
#include "engine/base/Enums.h"
#include "protocol/Quests.h"
#include "protocol/RecurringRewards.h"
#include "protocol/RewardData.h"
#include "protocol/SeasonPass.h"
#include "protocol/Vip.h"
#include "server/Functions.h"
#include "server/Seasons.h"
#include "server/Vip.h"

namespace tindlewick::server {
namespace {

using wire::ErrorCode, wire::RewardClaimState, wire::RewardSourceType;

// In milliseconds, for the times sent to the client. world.day() counts whole days, so multiplying
// the two gives the moment a day begins.
constexpr std::int64_t day = 86'400'000;

// Carries what grant really gave over into the answer that several claiming calls share.
wire::ClaimRewardsResponse claimed(const wire::ReceivedReward& received) {
    return {.pendingChests = received.pendingChests,
            .nonNfts = received.mintedVirtualItems,
            .transactionIds = received.transactionIds,
            .dust = received.dust,
            .boosters = received.boosters,
            .seasonPassXP = received.seasonPassXP};
}
// The catalogue keeps rewards in their authored form, while grant and the answers need the wire
// form.
std::vector<wire::RewardDefinition> definitions(const std::vector<AuthoredReward>& authored) {
    std::vector<wire::RewardDefinition> all;
    for (auto& reward : authored) all.push_back(reward.definition());
    return all;
}

wire::GetBoostersResponse GetBoosters(Call& call, const Nothing&) {
    wire::GetBoostersResponse answer;
    auto now = call.world.milliseconds();
    // The start belongs to the booster's time and the end doesn't: one from 100 to 200 still
    // counts at 199, but not at 200.
    for (auto& booster : call.me().boosters)
        if (booster.start <= now && booster.end > now) answer.boosters.set(booster.type, booster);
    return answer;
}

// ---- quests and achievements -------------------------------------------------------------------------------------
std::string rerollName(Call& call, wire::QuestInterval interval) {
    // The name contains the period, so a new day or week allows another exchange without anything
    // being reset. Days 700 to 706 share "reroll-week-100", and day 707 begins week 101.
    return interval == wire::QuestInterval::Daily ? fmt::format("reroll-day-{}", call.world.day())
                                                  : fmt::format("reroll-week-{}", call.world.day() / 7);
}
wire::ReadAllQuestsResponse ReadAllQuests(Call& call, const Nothing&) {
    // Has to come before the answer is built, which reads the quests that this call brings up to
    // date.
    renewQuests(call.world, call.userId);
    return {call.me().quests, isClaimed(call.me(), rerollName(call, wire::QuestInterval::Daily)),
            isClaimed(call.me(), rerollName(call, wire::QuestInterval::Weekly))};
}
void CompleteQuest(Call& call, const wire::CompleteQuestRequest& request) {
    completeQuest(call.world, call.userId, request.id);
}
wire::RerollQuestResponse RerollQuest(Call& call, const wire::RerollQuestRequest& request) {
    // One exchange for each interval and period: daily and weekly quests have separate names.
    claimOnce(call.world, call.userId, rerollName(call, request.interval));
    auto& quests = call.changeMe().quests;
    // Completed quests and those of a top-level group can't be exchanged.
    auto quest = std::ranges::find_if(quests, [&](auto& quest) {
        return quest.group == request.group && quest.interval == request.interval && !quest.completed
               && !isTopLevel(quest.group);
    });
    std::vector<const AuthoredQuest*> others;
    // Candidates have the same interval and a group that the player doesn't hold yet. The quest to
    // be replaced is still in the list, so its own group can't be drawn again.
    for (auto& other : call.catalogue().rewards.quests)
        if (other.interval == request.interval && !isTopLevel(other.group)
            && std::ranges::find(quests, other.group, &wire::NakamaQuest::group) == quests.end())
            others.push_back(&other);
    // Both cases are refused before the draw below, which needs a quest to overwrite and at least
    // one candidate. The new quest takes over the timeLimit of the old one, so an exchange gains
    // no time.
    if (quest == quests.end() || others.empty()) throw Refusal(ErrorCode::Generic, "This quest can't be exchanged");
    *quest =
        newQuest(call.world, *others[std::size_t(call.world.random.range(0, int(others.size())))], quest->timeLimit);
    return {*quest};
}

wire::ReadAchievementsResponse ReadAchievements(Call& call, const wire::ReadAllRequest& request) {
    auto& all = call.catalogue().rewards.achievements;
    // A cursor that isn't a number becomes 0, and one past the end gives an empty page.
    std::size_t start =
        std::min<std::size_t>(std::strtoull(request.cursor.value_or("0").c_str(), nullptr, 10), all.size());
    // A page holds at most 100 here, not longestPage. Of 250 achievements, cursor 200 and amount
    // 100 show the last 50, and no cursor follows.
    auto end = std::min(all.size(), start + std::size_t(std::clamp(request.amount, 1, 100)));
    wire::ReadAchievementsResponse answer;
    for (auto i = start; i < end; ++i) {
        auto& authored = all[i];
        auto name = std::string(nameOf(authored.type));
        // Null where the player has never counted anything of this type, which is shown as
        // progress 0. Progress stops at the threshold: 12 out of 10 is sent as 10.
        auto* counted = call.me().counts.find(authored.type);
        // A secret achievement is sent with its real texts and the hidden ones; for the others the
        // hidden ids stay empty.
        const bool isSecret = authored.category == achievements::AchievementCategory::Secrets;
        achievements::Achievement one{.id = authored.id,
                                      .type = authored.type,
                                      .category = authored.category,
                                      .descriptionId = name + "Description",
                                      .hiddenDescriptionId = isSecret ? "HiddenDescription" : "",
                                      .titleId = name + "Title",
                                      .hiddenTitleId = isSecret ? "HiddenTitle" : "",
                                      .progress = std::min(counted ? *counted : 0, authored.threshold),
                                      .maxRequired = authored.threshold,
                                      .rewards = definitions(authored.rewards),
                                      .completionPercentage =
                                          shareWhoReached(call.world, authored.type, authored.threshold)};
        // The name must match the one ClaimAchievementReward writes. The stored value is the time
        // of the claim.
        if (auto* time = call.me().claimed.find("achievement-" + authored.id)) one.claimedDate = *time;
        if (auto* time = call.me().reached.find(authored.id)) one.completionDate = *time;
        else one.completionDate = one.claimedDate;    // reached before the server kept the time
        answer.achievements.push_back(std::move(one));
    }
    if (end < all.size()) answer.cursor = std::to_string(end);
    return answer;
}
void ClaimAchievementReward(Call& call, const wire::ClaimAchievementRequest& request) {
    for (auto& authored : call.catalogue().rewards.achievements) {
        if (authored.id != request.id) continue;
        auto* counted = call.me().counts.find(authored.type);
        // Leaves the loop, so an achievement below its threshold ends in the same refusal as an
        // unknown id.
        if (!counted || *counted < authored.threshold) break;
        claimOnce(call.world, call.userId, "achievement-" + authored.id);
        grant(call.world, call.userId, definitions(authored.rewards), RewardSourceType::Achievements, authored.id);
        return;
    }
    throw Refusal(ErrorCode::Generic, "This achievement isn't reached yet");
}

// ---- the season ----------------------------------------------------------------------------------------------------
seasons::BackendSeasonPass GetSeasonPass(Call& call, const Nothing&) {
    auto& me = call.me();
    seasons::BackendSeasonPass pass{.xp = me.seasonXp, .purchasedPremium = me.seasonPremium};
    // Levels have no number of their own: they count from 1 by their place in the table.
    // ClaimSeasonPassRewards goes back with level - 1, and the claim names contain the number, so
    // moving entries would shift earlier claims to other rewards.
    int level = 0;
    for (auto& authored : call.catalogue().rewards.season) {
        ++level;
        auto slot = [&](const AuthoredReward& reward, bool premium) {
            seasons::SeasonPassLevelSlot slot;
            // Fills the part inherited from RewardDefinition; the fields of the slot itself
            // follow.
            static_cast<wire::RewardDefinition&>(slot) = reward.definition();
            slot.level = level;
            slot.premium = premium;
            // A free slot needs only the XP, a premium one the bought pass too.
            bool isOpen = me.seasonXp >= authored.xp && (!premium || me.seasonPremium);
            // Claimed is tested first, since a claimed slot is as a rule still open and would
            // otherwise be offered again.
            slot.state = isClaimed(me, slotName(level, premium)) ? seasons::SlotState::Claimed
                         : isOpen                                ? seasons::SlotState::Claimable
                                                                 : seasons::SlotState::Default;
            return slot;
        };
        pass.levels.push_back({slot(authored.free, false), slot(authored.premium, true), level, authored.xp});
    }
    return pass;
}
wire::ClaimRewardsResponse ClaimSeasonPassRewards(Call& call, const wire::ClaimSeasonPassRewardsRequest& request) {
    auto& season = call.catalogue().rewards.season;
    // Must come before the table is read, as the level arrives from the client. With 50 levels, 1
    // to 50 pass.
    if (request.level < 1 || request.level > int(season.size())) throw Refusal(ErrorCode::Generic, "No such level");
    auto& level = season[std::size_t(request.level - 1)];
    if (call.me().seasonXp < level.xp || (request.premium && !call.me().seasonPremium))
        throw Refusal(ErrorCode::Generic, "This level isn't reached yet");
    // Free and premium have separate names, so both can be claimed on the same level.
    claimOnce(call.world, call.userId, slotName(request.level, request.premium));
    auto& reward = request.premium ? level.premium : level.free;
    return claimed(grant(call.world, call.userId, {reward.definition()}, RewardSourceType::Seasonpass));
}

// The chests travel in the answer alone: the game adds them from there.
wire::GetPendingChestsResponse ClaimSeasonRewards(Call& call, const Nothing&) {
    // Takes the waiting rewards and leaves an empty entry in one step, so a second call finds
    // nothing.
    auto waiting = std::exchange(call.changeMe().profile.unclaimedSeasonRewards, {});
    if (waiting.chests.empty() && !waiting.gems)
        throw Refusal(ErrorCode::Generic, "There is nothing to claim from the last season");
    wire::GetPendingChestsResponse answer;
    for (auto& chest : waiting.chests)
        answer.pendingChests.push_back(openChests(call.world, call.userId, chest.nftType, chest.amount));
    // The gems go through grant as one reward whose amount is their number. What grant returns
    // isn't part of the answer.
    if (waiting.gems)
        grant(call.world, call.userId, {{wire::RewardType::NFT, waiting.gems, R"({"rewardType":"Gem"})"}},
              RewardSourceType::Seasonpass);
    return answer;
}

// ---- what comes with the days and the matches
// A streak has as many days as there are rewards, whether one comes or not. A missed day costs premium currency. One
// that begins in the future, since the clock was set back, begins today.
std::int64_t streakStart(Call& call) {
    // With 7 rewards and a start on day 100, days 100 to 106 keep the streak and day 107 starts a
    // new one. A stored start of 110 on day 105 gives 105. Nothing is stored here: that happens
    // when a reward is claimed.
    auto start = call.me().loginStart, today = call.world.day();
    return start <= today && today < start + std::int64_t(call.catalogue().rewards.dailyLogin.size()) ? start : today;
}
// Uses the number of the calendar day, not the place in the streak, so a later streak doesn't run
// into the claims of an earlier one.
std::string loginName(std::int64_t day) { return fmt::format("login-{}", day); }

wire::GetDailyLoginRewardsResponse GetDailyLoginRewards(Call& call, const Nothing&) {
    auto& tables = call.catalogue().rewards;
    auto start = streakStart(call), today = call.world.day();
    // Days of the streak count from 1. With start 100 and today 102, currentDay is 3 and nextReset
    // is the beginning of day 103.
    wire::GetDailyLoginRewardsResponse answer{.isClaimable = !isClaimed(call.me(), loginName(today)),
                                              .nextReset = (today + 1) * day,
                                              .currentDay = std::int32_t(today - start + 1),
                                              .dailyLoginPremiumClaimCost = tables.dailyLoginPremiumCost};
    for (auto& authored : tables.dailyLogin) {
        // The number of rewards added so far serves as the index, so the first reward falls on the
        // start and the next on the day after.
        auto date = start + std::int64_t(answer.dailyLoginRewards.size());
        wire::DailyLoginReward reward;
        static_cast<wire::RewardDefinition&>(reward) = authored.definition();
        reward.day = std::int32_t(date - start + 1);
        // A missed day and one still to come are both Unclaimed; the client can tell them apart by
        // currentDay.
        reward.state = isClaimed(call.me(), loginName(date)) ? RewardClaimState::Claimed
                       : date == today                       ? RewardClaimState::Claimable
                                                             : RewardClaimState::Unclaimed;
        answer.dailyLoginRewards.push_back(std::move(reward));
    }
    return answer;
}
wire::ClaimRewardsResponse ClaimDailyLoginReward(Call& call, const wire::ClaimDailyLoginRewardRequest& request) {
    auto& tables = call.catalogue().rewards;
    auto start = streakStart(call), date = call.world.day();
    if (request.claimWithPremium) {
        // Paying fetches the earliest unclaimed day of the streak. With day 100 claimed, 101
        // missed and today 103, date becomes 101. If the search gets as far as today, nothing was
        // missed and the call is refused before payment.
        for (date = start; isClaimed(call.me(), loginName(date));) ++date;
        if (date >= call.world.day()) throw Refusal(ErrorCode::Generic, "No day was missed");
        payPremium(call.world, call.userId, tables.dailyLoginPremiumCost);
    }
    // Without premium, date is still today, so a second claim on the same day stops here.
    claimOnce(call.world, call.userId, loginName(date));
    // Keeps the start worked out above. If the old streak had ended, this is where the new one
    // begins.
    call.changeMe().loginStart = start;
    count(call.world, call.userId, achievements::AchievementGroup::ClaimLoginRewards);
    // Day 101 of a streak begun on day 100 takes entry 1. The index stays within a table that
    // isn't empty, because date is never after today and streakStart keeps today inside the
    // streak.
    auto& reward = tables.dailyLogin[std::size_t(date - start)];
    return claimed(grant(call.world, call.userId, {reward.definition()}, RewardSourceType::DailyLogin));
}

wire::GetBeginnersTrialRewardsResponse GetBeginnersTrialRewards(Call& call, const Nothing&) {
    wire::GetBeginnersTrialRewardsResponse answer;
    int index = 0;
    for (auto& step : call.catalogue().rewards.beginnersTrial) {
        // The index counts from 0, like rewardIndex in the claiming call, so both use the same
        // name.
        auto* time = call.me().claimed.find(fmt::format("trial-{}", index));
        bool isReached = call.me().profile.matchesPlayed >= step.requiredMatchesPlayed;
        answer.rewards.push_back({time        ? RewardClaimState::Claimed
                                  : isReached ? RewardClaimState::Claimable
                                              : RewardClaimState::Unclaimed,
                                  step.reward.definition(), step.requiredMatchesPlayed});
        // A claimed step appears twice in the answer: in rewards with its state, and here with its
        // date and the item it gave.
        if (time) {
            wire::ClaimedBeginnersTrialRewards taken;
            static_cast<wire::RewardDefinition&>(taken) = step.reward.definition();
            taken.claimDate = *time;
            taken.index = index;
            // If no item was kept for this step, the entry goes out without one.
            if (auto* item = call.me().trialItems.find(index)) taken.claimedRewardData.mintedVirtualItems = {*item};
            answer.claimed.push_back(std::move(taken));
        }
        ++index;
    }
    return answer;
}
/// Whoever has claimed all of a slot can wear the improved starters there.
void unlockStarters(Call& call, items::Category slot) {
    // One unclaimed step of this slot is enough to return early, so the starters open only with
    // the last of them. Steps for other slots don't matter.
    int index = 0;
    for (auto& step : call.catalogue().rewards.beginnersTrial) {
        // The slot is written in the JSON data of the reward, so each step has to be parsed to
        // learn it.
        auto data = fromJson<rewards::VirtualItemRewardData>(step.reward.definition().rewardData);
        if (data.slot == slot && !isClaimed(call.me(), fmt::format("trial-{}", index))) return;
        ++index;
    }
    // Goes through the declared names of the item types, so a new type ending in Broken2 is
    // included without a change here. The flag is the type's name followed by Claimed, the kind
    // that SetUserValues doesn't accept from the client.
    for (auto& type : enumeratorsOf<items::NftType>().declared)
        if (type.name.ends_with("Broken2")
            && items::ItemType::From(items::NftType(type.value), items::Level::None).category == slot)
            call.changeMe().profile.userValues.bools.set(fmt::format("{}Claimed", type.name), true);
}
wire::ClaimRewardsResponse ClaimBeginnersTrialReward(Call& call,
                                                     const wire::ClaimBeginnersTrialRewardRequest& request) {
    auto& trial = call.catalogue().rewards.beginnersTrial;
    // Checked before the index is used on the table; both a negative one and one equal to the size
    // are refused.
    if (request.rewardIndex < 0 || request.rewardIndex >= int(trial.size()))
        throw Refusal(ErrorCode::Generic, "No such reward");
    auto& step = trial[std::size_t(request.rewardIndex)];
    if (call.me().profile.matchesPlayed < step.requiredMatchesPlayed)
        throw Refusal(ErrorCode::Generic, "This reward isn't reached yet");
    claimOnce(call.world, call.userId, fmt::format("trial-{}", request.rewardIndex));
    auto received = grant(call.world, call.userId, {step.reward.definition()}, RewardSourceType::BeginnersTrial);
    // The trial goes on showing what was won, whatever becomes of it.
    auto& item = received.mintedVirtualItems.at(0);
    // Each step of the trial has to give a virtual item: at(0) above throws if there is none.
    // GetBeginnersTrialRewards reads this copy.
    call.changeMe().trialItems.set(request.rewardIndex, item);
    // Must follow claimOnce, as unlockStarters looks at the claims and this step may be the last
    // one missing.
    unlockStarters(call, items::ItemType::From(item.type, item.level).category);
    return claimed(received);
}

wire::GetVipSystemResponse GetVipSystem(Call& call, const Nothing&) {
    auto& me = call.me();
    auto& config = call.catalogue().rewards.vipConfig;
    wire::GetVipSystemResponse answer{.xp = me.vipXp, .vipLevel = vipLevel(call.world, me).level};
    answer.config.purchaseXpModifier = config.purchaseXpModifier;
    answer.config.dailyQuestCompleteXp = config.dailyQuestCompleteXp;
    answer.config.weeklyQuestCompleteXp = config.weeklyQuestCompleteXp;
    answer.config.vipXpPurchaseMultiple = config.vipXpPurchaseMultiple;
    answer.config.marketplaceXpModifier = config.marketplaceXpModifier;
    for (auto& level : call.catalogue().rewards.vip) {
        // The state depends on the XP alone, so several reached levels can be open at once and be
        // claimed in any order.
        bool isReached = me.vipXp >= level.xp;
        bool isTaken = isClaimed(me, fmt::format("vip-{}", level.level));
        // A reached level without rewards remains Unclaimed, in keeping with ClaimVipLevelRewards,
        // which passes over such levels.
        answer.config.levels.push_back({level.level, level.xp, definitions(level.rewards),
                                        isTaken                               ? RewardClaimState::Claimed
                                        : isReached && !level.rewards.empty() ? RewardClaimState::Claimable
                                                                              : RewardClaimState::Unclaimed,
                                        level.features});
    }
    return answer;
}
void ClaimVipLevelRewards(Call& call, const wire::ClaimVipLevelRewardsRequest& request) {
    for (auto& level : call.catalogue().rewards.vip) {
        // Unknown levels, those not reached and those without rewards all end in the refusal after
        // the loop.
        if (level.level != request.level || call.me().vipXp < level.xp || level.rewards.empty()) continue;
        claimOnce(call.world, call.userId, fmt::format("vip-{}", level.level));
        grant(call.world, call.userId, definitions(level.rewards), RewardSourceType::VipSystem);
        return;
    }
    throw Refusal(ErrorCode::Generic, "This level isn't reached yet");
}

// ---- advertisements ------------------------------------------------------------------------------------------------
std::string adName(Call& call, wire::AdClaimRewardType type) {
    // For type 2 on day 500 this gives "ad-2-500". With the day in the name, each kind can be
    // claimed once a day and opens again by itself.
    return fmt::format("ad-{}-{}", int(type), call.world.day());
}

wire::AdGetRewardsResponse AdGetRewards(Call& call, const Nothing&) {
    wire::AdGetRewardsResponse answer;
    // nextReset is the beginning of the next day, which is when the claim name changes.
    for (auto& ad : call.catalogue().rewards.ads)
        answer.adRewards.set(ad.type,
                             {.type = ad.type,
                              .timeFrame = wire::DateTimeUnit::Day,
                              .claimable = isClaimed(call.me(), adName(call, ad.type)) ? RewardClaimState::Claimed
                                                                                       : RewardClaimState::Claimable,
                              .time = call.world.milliseconds(),
                              .nextReset = (call.world.day() + 1) * day});
    return answer;
}
wire::ClaimRewardsResponse AdClaimReward(Call& call, const wire::AdClaimRewardRequest& request) {
    for (auto& ad : call.catalogue().rewards.ads)
        if (ad.type == request.identifier) {
            // Uses the type from the catalogue, so only advertisements listed there ever get a
            // claim name.
            claimOnce(call.world, call.userId, adName(call, ad.type));
            return claimed(grant(call.world, call.userId, {ad.reward.definition()}, RewardSourceType::WatchedAd));
        }
    throw Refusal(ErrorCode::Generic, "There is no such reward");
}

void EnterPromoCode(Call& call, const wire::CodeRequest& request) {
    // Each reason for a refusal has its own number, so the client can tell them apart.
    constexpr ErrorCode invalid{-23}, used{-24}, expired{-25}, exhausted{-26}, tooOld{-27};
    auto& codes = call.catalogue().rewards.codes;
    auto code = std::ranges::find(codes, request.code, &AuthoredCode::code);
    if (code == codes.end()) throw Refusal(invalid, "There is no such code");
    auto name = "code-" + code->code;
    // Asked here, ahead of claimOnce, so that a repeat gets the error meant for used codes. It
    // also comes before the other tests, so a used code that has expired is reported as used.
    if (isClaimed(call.me(), name)) throw Refusal(used, "You have used this code already");
    // An until of 0 means that the code doesn't expire. Otherwise it is a time in seconds, and the
    // code is refused from that very second on.
    if (code->until && code->until <= call.world.seconds()) throw Refusal(expired, "This code has expired");
    // No counter is kept: the uses are the accounts that hold this claim, counted at each attempt.
    // With maxUses 100, the code works while 99 have it and is refused at 100. A maxUses of 0 sets
    // no limit.
    int uses = 0;
    call.world.accounts.each([&](auto&, auto& account) { uses += isClaimed(account, name); });
    if (code->maxUses && uses >= code->maxUses) throw Refusal(exhausted, "This code was used too often");
    // The age is compared in seconds: a maxDaysOld of 7 allows 604,800 of them, with the last one
    // included. 0 lets players of any age through.
    if (code->maxDaysOld && call.world.seconds() - call.me().profile.created > code->maxDaysOld * 86400)
        throw Refusal(tooOld, "This code is for new players");
    // Recorded only after all the tests, so a refused attempt doesn't use up the code for this
    // player.
    claimOnce(call.world, call.userId, name);
    grant(call.world, call.userId, definitions(code->rewards), RewardSourceType::PromoCode, code->code);
}

}

void Functions::addProgress() {
    add(Code::GetBoosters, GetBoosters);
    add(Code::ReadAllQuests, ReadAllQuests);
    add(Code::CompleteQuest, CompleteQuest);
    add(Code::RerollQuest, RerollQuest);
    add(Code::ReadAchievements, ReadAchievements);
    add(Code::ClaimAchievementReward, ClaimAchievementReward);
    add(Code::GetSeasonPass, GetSeasonPass);
    add(Code::ClaimSeasonPassRewards, ClaimSeasonPassRewards);
    add(Code::ClaimSeasonRewards, ClaimSeasonRewards);
    add(Code::GetDailyLoginRewards, GetDailyLoginRewards);
    add(Code::ClaimDailyLoginReward, ClaimDailyLoginReward);
    add(Code::GetBeginnersTrialRewards, GetBeginnersTrialRewards);
    add(Code::ClaimBeginnersTrialReward, ClaimBeginnersTrialReward);
    add(Code::GetVipSystem, GetVipSystem);
    add(Code::ClaimVipLevelRewards, ClaimVipLevelRewards);
    add(Code::AdGetRewards, AdGetRewards);
    add(Code::AdClaimReward, AdClaimReward);
    add(Code::EnterPromoCode, EnterPromoCode);
    add(Code::SubmitCouponCode, EnterPromoCode);    // the same codes, asked for at another place
}

}
