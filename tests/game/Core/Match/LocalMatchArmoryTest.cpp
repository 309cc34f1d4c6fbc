/*
 * Writes small armies as YAML, reads them as assets and turns them into the pawns a match starts
 * with. read() only loads the text, which is where faults in it are reported; army() goes on to
 * set up the subsystems and converts the result for player B at a given rank. Both replace the
 * library's source, so the text comes first and the subsystems are set up after it.
 */
#include "game/Core/Match/LocalMatchArmory.h"

#include <gmock/gmock.h>

namespace tindlewick::match {
namespace {

using items::Category, items::Level;

struct LocalMatchArmoryTest : testing::Test {
    Application application;
    Entered here{&application};

    const LocalMatchArmory& read(const std::string& pawn) {
        // Static, so the count runs on across tests and no two texts share an asset name.
        static int number = 0;
        auto name = fmt::format("Army{}", ++number);
        auto text = "!LocalMatchArmory\npawns:\n  - " + pawn + "\n";
        std::vector<std::pair<std::string, std::string>> files{{name + ".yaml", text}};
        // The assets folder goes along behind the text, because config and items still need their
        // own files from it.
        library().setSource(std::make_shared<TextSource>(files, std::make_shared<FolderSource>(ASSETS_FOLDER)));
        return library().asset<LocalMatchArmory>(name);
    }
    std::vector<wire::GameplayPawn> army(const std::string& pawn, wire::Rank rank) {
        // Reading must come before the setups below, since it installs the source they load from.
        auto& armory = read(pawn);
        auto& config = library().single<config::ConfigSubsystem>();
        auto& items = library().single<items::ItemSubsystem>();
        library().single<communication::CommunicationSubsystem>().Setup();
        config.Setup();
        items.Setup();
        return armory.ToGameplayPawnsFor(wire::Player::B, rank, config, items);
    }
};

TEST_F(LocalMatchArmoryTest, ANewPawnWearsWhatEverybodyStartsWith) {
    auto pawn = army("{name: Wick, type: Knight, skills: [Charge]}", wire::Rank::PeasantI).at(0);
    EXPECT_EQ(pawn.player, wire::Player::B);
    EXPECT_EQ(pawn.range, 4);
    EXPECT_EQ(pawn.heroType, heroes::HeroType::MercenaryKnight);
    // No equipment is written in the text, so all five items are defaults, beginning with a broken
    // weapon. Without a gem among them there are no socket entries either.
    ASSERT_EQ(pawn.items.size(), 5u);
    EXPECT_EQ(pawn.items[0].type, items::NftType::KnightWeaponBroken1);
    EXPECT_TRUE(pawn.sockets.empty());
    int hitpoints = 0;
    for (auto& item : pawn.items) hitpoints += item.hitpoints;
    EXPECT_GT(hitpoints, 0);
    // A pawn has no hitpoints beyond those of its items, and it starts with all of them.
    EXPECT_EQ(pawn.hitpoints, hitpoints);
    EXPECT_EQ(pawn.maxHitpoints, hitpoints);
}

TEST_F(LocalMatchArmoryTest, NothingCountsAboveTheRanksLevel) {
    auto weapon = "{type: KnightWeaponEpic1, level: Five, firstGemType: GemAttackEpic, firstGemLevel: Four}";
    // Doubled braces come out of fmt as single ones; the lone pair takes the weapon.
    auto text = fmt::format("{{name: Wick, type: Knight, equipment: {{Weapon: {}}}}}", weapon);
    auto squire = army(text, wire::Rank::SquireII).at(0), grandmaster = army(text, wire::Rank::Grandmaster).at(0);
    // The item keeps its own level Five beside the effective Two. A gem has one level field, so
    // there the Four itself is lowered to Two.
    EXPECT_EQ(squire.items[0].effectiveLevel, Level::Two);
    EXPECT_EQ(squire.items[0].level, Level::Five);
    EXPECT_EQ(squire.gems.at(0).level, Level::Two);
    EXPECT_EQ(squire.sockets.size(), 5u) << "one entry for every item, once there is a gem";
    EXPECT_LT(squire.attack, grandmaster.attack);
}

TEST_F(LocalMatchArmoryTest, AFaultIsToldWhenTheFileIsRead) {
    // The rows go through the checks one by one: type missing, not equipment, level on a broken
    // item, no level on a whole one, wrong hero, wrong slot. The last row has two bad gems, and
    // both complaints must arrive in one message, parted by a line break.
    for (auto [item, message] :
         {std::pair("Weapon: {}", "A valid item type must be selected."),
          {"Weapon: {type: GemAttackRare, level: One}", "Select type 'GemAttackRare' is not a valid equipment item."},
          {"Weapon: {type: KnightWeaponBroken1, level: One}",
           "Select type 'KnightWeaponBroken1' is broken, but level is selected. Broken items have no level."},
          {"Weapon: {type: KnightWeaponRare2}", "Select type 'KnightWeaponRare2' is not broken, but level is not "
                                                "selected. Non-broken items must have a level."},
          {"Weapon: {type: MageWeaponRare1, level: One}",
           "Selected type 'MageWeaponRare1' is not a valid item for the type 'Knight'."},
          {"Weapon: {type: KnightHeadRare1, level: One}",
           "Selected type 'KnightHeadRare1' is not a valid item for the category 'Weapon'."},
          {"Weapon: {type: KnightWeaponRare1, level: One, firstGemType: GemAttackEpic, secondGemType: PetDoz}",
           "Select gem type 'GemAttackEpic' does not adhere to the rarity restrictions.\n"
           "Select gem type 'PetDoz' is not a valid gem."}})
        try {
            // No subsystem is set up here, so the checks have to manage with the text alone.
            // Reaching the line after this call means that a fault went unnoticed.
            read(fmt::format("{{name: Wick, type: Knight, equipment: {{{}}}}}", item));
            ADD_FAILURE() << item;
        } catch (const AuthoringError& error) { EXPECT_THAT(error.what(), testing::HasSubstr(message)); }
    EXPECT_THROW(read("{name: Wick, type: Commander}"), AuthoringError);
}

}
}
