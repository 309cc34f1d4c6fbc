/*
 * Serves the calls about heroes: listing, recruiting, renaming, dismissing, raising and resetting
 * them. Changes are made directly in the player's data, mostly through changeHero, which hands out
 * the stored hero itself, and the answer carries a copy. ApplyRunestones fills the experience up
 * to the current level's mark, LevelUpHero then pays for the next level, and ResetHero goes back
 * to level one and returns part of what was spent.
 */
#include "protocol/HeroCalls.h"
#include "server/Functions.h"
#include "server/NewPlayers.h"

namespace tindlewick::server {
namespace {

using achievements::AchievementGroup, wire::ErrorCode;

wire::ReadAllHeroDefinitionsResponse ReadHeroDefinitions(Call& call, const Nothing&) {
    return {call.catalogue().heroes};
}
// The whole list goes out at once, whatever page was asked for.
wire::ReadAllHeroResponse ReadMercenarys(Call& call, const wire::ReadAllRequest&) { return {call.mine().heroes, {}}; }
wire::ReadAllHeroResponse ReadNftHeroes(Call&, const wire::ReadAllItemRequest&) { return {}; }    // none exist here

wire::ReadHeroResponse RecruitMercenary(Call& call, const wire::RecruitMercenaryRequest& request) {
    constexpr std::size_t most = 100;
    // Rests on the order of the enum: whatever lies after None and up to MercenaryCleric can be
    // recruited.
    if (request.heroType <= heroes::HeroType::None || request.heroType > heroes::HeroType::MercenaryCleric)
        throw Refusal(ErrorCode::Generic, "There is no such mercenary");
    if (call.mine().heroes.size() >= most) throw Refusal(ErrorCode::Generic, "You lead as many heroes as one can");
    auto hero = newHero(call.world, call.mine(), call.catalogue().hero(request.heroType).class_, 1);
    call.changeMine().heroes.push_back(hero);
    return {hero};
}

// The reference points into the player's list and holds until heroes are added or removed.
heroes::Hero& changeHero(Call& call, const std::string& id) {
    auto& heroes = call.changeMine().heroes;
    auto hero = std::ranges::find(heroes, id, &heroes::Hero::id);
    if (hero == heroes.end()) throw Refusal(ErrorCode::Generic, "You have no such hero");
    return *hero;
}

wire::ReadHeroResponse RenameHero(Call& call, const wire::RenameHeroRequest& request) {
    // size counts bytes, not letters: in UTF-8, 40 bytes hold just 20 letters of two bytes.
    if (request.newName.size() > 40) throw Refusal(ErrorCode::Generic, "This name is too long");
    auto& hero = changeHero(call, request.heroId);
    hero.name = request.newName;
    count(call.world, call.userId, AchievementGroup::RenameHero);
    return {hero};
}

// The game takes its pawns out of the two armies that it knows; here they leave all.
void DismissMercenary(Call& call, const wire::HeroRequest& request) {
    // Called for its refusal alone; the reference isn't kept, as the erase below would make it
    // invalid.
    changeHero(call, request.heroId);
    auto& has = call.changeMine();
    // The pawns leave the armies along with the hero; otherwise they would go on naming one that
    // is gone.
    for (auto& [type, army] : has.armories)
        std::erase_if(army, [&](auto& pawn) { return pawn.heroId == request.heroId; });
    std::erase_if(has.heroes, [&](auto& hero) { return hero.id == request.heroId; });
}

// ---- levels --------------------------------------------------------------------------------------------------------
float fullLevel(Call& call, const heroes::Hero& hero) {
    // The experience at which the current level is full. Callers ask isMaxLevel first, since the
    // last level has no further step to reach.
    return float(call.catalogue().hero(hero.heroType).levelExperienceSteps.at(std::size_t(hero.level)));
}

wire::ReadHeroResponse ApplyRunestones(Call& call, const wire::ApplyRunestonesRequest& request) {
    auto& hero = changeHero(call, request.heroId);
    auto each = float(call.catalogue().server.runestoneXpAmount);
    auto missing = hero.isMaxLevel() ? 0 : fullLevel(call, hero) - hero.exp;
    // Rounded up, so that the last stone may be used in part: with 70 missing and 25 a stone, 2.8
    // becomes 3. No more are taken than are needed, even if the request offers more.
    auto used = std::min(request.runestones, std::int32_t(std::ceil(missing / each)));
    // Catches a hero at the highest level or with a full one, and also a request for zero or fewer
    // stones.
    if (used < 1) throw Refusal(ErrorCode::Generic, "This hero needs no runestones now");
    addRunestones(call.world, call.userId, -used);
    count(call.world, call.userId, AchievementGroup::SpendRunestones, used);
    // What the last stone gives beyond the full level is lost: 3 stones of 25 add 70 here, not 75.
    hero.exp += std::min(float(used) * each, missing);
    return {hero};
}

// Takes each part of the cost that isn't zero. ZELT, runestones and dust are added as negative
// amounts, while payPremium gets a positive one. The dust is turned negative in a copy, as the
// cost belongs to the catalogue.
void payFor(Call& call, const heroes::LevelUpCost& cost) {
    if (cost.zelt != BigInteger()) addZelt(call.world, call.userId, BigInteger() - cost.zelt);
    if (cost.premiumCurrency) payPremium(call.world, call.userId, cost.premiumCurrency);
    if (cost.runestones) addRunestones(call.world, call.userId, -cost.runestones);
    auto dust = cost.dust;
    for (auto& [rarity, amount] : dust) amount = -amount;
    if (!dust.empty()) addDust(call.world, call.userId, dust);
}

// The cost stands at the level to be reached; where there is none, a full level is enough.
wire::LevelUpHeroResponse LevelUpHero(Call& call, const wire::HeroRequest& request) {
    auto& hero = changeHero(call, request.heroId);
    if (hero.isMaxLevel() || hero.exp < fullLevel(call, hero))
        throw Refusal(ErrorCode::Generic, "This hero needs more experience");
    // Paid before the level rises, because the key is the current level + 1.
    if (auto* cost = call.catalogue().hero(hero.heroType).levelUpCost.find(hero.level + 1)) payFor(call, *cost);
    // The experience isn't set back, so it is one running sum from level 1 on, from which
    // ResetHero works out its refund.
    ++hero.level;

    count(call.world, call.userId, AchievementGroup::LevelUpHero);
    constexpr std::pair<wire::PawnType, AchievementGroup> levels[] = {
        {wire::PawnType::Knight, AchievementGroup::ReachLevelKnight},
        {wire::PawnType::Archer, AchievementGroup::ReachLevelArcher},
        {wire::PawnType::Mage, AchievementGroup::ReachLevelMage},
        {wire::PawnType::Cleric, AchievementGroup::ReachLevelCleric}};
    // Reports the level itself rather than a step, and to the group of the hero's own class.
    for (auto& [type, group] : levels)
        if (type == hero.type) reach(call.world, call.userId, group, hero.level);
    return {hero, ""};
}

struct ResetRequest {    // the game leaves the second out when it means it
    std::string heroId, dryRun = "False";
    FIELDS(heroId, dryRun)
};

// What the breakthroughs took in dust and runestones comes back whole, experience for a quarter of its runestones.
std::vector<wire::RewardDefinition> rewardsOfReset(Call& call, const heroes::Hero& hero) {
    constexpr float kept = 0.25f;
    // With 1000 experience at 50 a stone, 20 stones went in and 5 come back; fractions are
    // dropped.
    auto runestones = std::int32_t(hero.exp / float(call.catalogue().server.runestoneXpAmount) * kept);
    Map<items::Rarity, std::int32_t> dust;
    for (auto& [level, cost] : call.catalogue().hero(hero.heroType).levelUpCost) {
        // Costs stand at the level they lead to, so a hero of level 3 gets back those of 2 and 3.
        // ZELT and premium currency aren't returned.
        if (level > hero.level) continue;
        runestones += cost.runestones;
        for (auto& [rarity, amount] : cost.dust) dust.slot(rarity) += amount;
    }
    std::vector<wire::RewardDefinition> rewards;
    if (runestones) rewards.push_back({wire::RewardType::Runestones, runestones, ""});
    // The rarity travels as a small JSON text, such as {"rarity":2}.
    for (auto& [rarity, amount] : dust)
        rewards.push_back({wire::RewardType::Dust, amount, fmt::format(R"({{"rarity":{}}})", int(rarity))});
    return rewards;
}
wire::ResetHeroResponse ResetHero(Call& call, const ResetRequest& request) {
    auto& owned = changeHero(call, request.heroId);
    auto rewards = rewardsOfReset(call, owned);
    // Worked out on a copy, so a dry run can show the hero as it would be while the stored one
    // stays unchanged.
    auto hero = owned;
    hero.level = 1;
    hero.exp = 0;
    if (request.dryRun == "True" || request.dryRun == "true") return {hero, rewards};
    if (owned.level == 1 && rewards.empty()) throw Refusal(ErrorCode::Generic, "This hero has learnt nothing yet");
    // Stored before the rewards are granted; from here on the copy is used.
    owned = hero;
    count(call.world, call.userId, AchievementGroup::RecycleHero);
    if (!rewards.empty()) grant(call.world, call.userId, rewards, wire::RewardSourceType::HeroReset, hero.id);
    return {hero, rewards};
}

}

// Ties the handlers above to their codes; ResetHero brings its own request type.
void Functions::addHeroes() {
    add(Code::ReadHeroDefinitions, ReadHeroDefinitions);
    add(Code::ReadMercenarys, ReadMercenarys);
    add(Code::ReadNftHeroes, ReadNftHeroes);
    add(Code::RecruitMercenary, RecruitMercenary);
    add(Code::RenameHero, RenameHero);
    add(Code::DismissMercenary, DismissMercenary);
    add(Code::ApplyRunestones, ApplyRunestones);
    add(Code::LevelUpHero, LevelUpHero);
    add(Code::ResetHero, ResetHero);
}

}
