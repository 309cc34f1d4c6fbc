// Heroes and pawns as cards, in all their states.
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "game/Kit/Heroes/PawnCard.h"
#include "game/Kit/Heroes/SkillCards.h"

namespace tindlewick::pictures {
namespace {

// The random id keeps two pawns of the same type apart. All five slots get an entry, and only Head
// differs.
wire::ArmoryPawn pawn(wire::PawnType type, bool isCore) {
    using enum items::Category;
    wire::ArmoryPawn pawn{.id = Guid::random(Application::current().random()), .type = type, .isCore = isCore};
    for (auto slot : {Weapon, Head, Chest, Legs, Feet}) pawn.equipment.set(slot, slot == Head ? "+" : "");
    return pawn;
}

// Experience lies 0, 60 or 120 below 200 times the level, so that the bars differ: level 18 has
// 3600, level 17 has 3400 - 120 = 3280, level 22 has 4400 - 60 = 4340.
heroes::Hero hero(wire::PawnType type, int level, std::string name) {
    // Built at the first call and then shared by all heroes, which is why it is const. Its own
    // heroType is therefore the same for everybody; the one that differs is set on the hero below.
    static const auto kind = [] {
        heroes::HeroDefinition kind{.heroType = heroes::HeroType::MercenaryKnight};
        // The index is the level, from 0 to 30, so a hero above level 30 would have no step here.
        for (int i = 0; i <= 30; ++i) kind.levelExperienceSteps.push_back(i * 200);
        for (auto [level, power] : {std::pair(1, 40), std::pair(30, 620)})
            kind.mileStones.set(level,
                                fromJson<items::HeroAttributes>(fmt::format(R"({{"ancientPower": {}}})", power)));
        return std::make_shared<const heroes::HeroDefinition>(kind);
    }();
    // The id must be copied before the name is moved from: fields are initialised in the order
    // written, and the other way round the id would be taken from an emptied string.
    return {.id = name,
            .level = level,
            .exp = float(level) * 200 - float(level % 3) * 60,
            .type = type,
            .name = std::move(name),
            .heroType = heroes::HeroType(int(type) + 1),
            .definition = kind};
}

}

// The subsystems are set up before the first card is made, as cards are filled from them.
PICTURE(cards) {
    library().single<communication::CommunicationSubsystem>().Setup();
    library().single<config::ConfigSubsystem>().Setup();
    library().single<items::ItemSubsystem>().Setup();
    Instantiate(library().get("Kit/Backdrop"));
    auto& content = *Instantiate(library().get("Kit/Screen"))->at("SafeArea/Content");
    auto& rows = *Instantiate(library().get("Kit/Showcase/Cards"), &content);
    using wire::PawnType;

    // Returns the card, so that a state such as selected or overpowered can be put on it after
    // Init.
    auto heroCard = [&](cards::HeroDisplay display) {
        auto* card = Instantiate<cards::HeroDisplayController>(library().get("Heroes/Card"), rows.at("Heroes"));
        card->Init(std::move(display));
        return card;
    };
    const cards::HeroDisplaySettings open{.readOnly = false};
    heroCard({.hero = hero(PawnType::Knight, 18, "Halo"), .settings = open});
    heroCard({.hero = hero(PawnType::Archer, 17, "Shimmer"), .settings = open})->Select(false);
    heroCard({.hero = hero(PawnType::Cleric, 30, "Wynn"), .settings = open})->ActivateNotification();
    heroCard({.hero = hero(PawnType::Mage, 22, "Aldous"), .settings = open})->SetOverpowered(true, true);
    // Has settings of its own instead of the shared ones: an opponent's hero, with readOnly left
    // at its default.
    heroCard(
        {.hero = hero(PawnType::Mage, 21, "Osric"), .settings = cards::HeroDisplaySettings{.heroIsFriendly = false}});
    heroCard({.armoryPawn = pawn(PawnType::Knight, true), .settings = open});
    heroCard({.armoryPawn = wire::EmptyArmoryPawn(), .settings = open});

    // The same for the second row: Init first, then the state on the card returned.
    auto pawnCard = [&](wire::ArmoryPawn shown) {
        auto* card = Instantiate<pawns::PawnCard>(library().get("Heroes/PawnCard"), rows.at("Pawns"));
        card->Init(shown);
        return card;
    };
    pawnCard(pawn(PawnType::Knight, true));
    pawnCard(pawn(PawnType::Archer, true))->Select();
    pawnCard(pawn(PawnType::Mage, false));
    pawnCard(pawn(PawnType::Cleric, false))->ActivateNotification();
    pawnCard(pawn(PawnType::Cleric, true))->SetUnderpowered(true, true);
    pawnCard(wire::EmptyArmoryPawn());
}

PICTURE(explained) {
    library().single<config::ConfigSubsystem>().Setup();
    library().single<input::InputSubsystem>().Setup();
    Instantiate(library().get("Kit/Backdrop"));
    auto& content = *Instantiate(library().get("Kit/Screen"))->at("SafeArea/Content");
    using enum heroes::SkillState;
    int number = 0;
    for (auto type : ToList<wire::SkillType>()) {
        // Skipped before the number goes up, so None leaves no gap in the grid.
        if (type == wire::SkillType::None) continue;
        // Three columns, 780 apart, in rows 250 apart. Number 4 is in column 1 of row 1: x = 780 -
        // 690 = 90, y = 370 - 250 = 120. Its tile goes to x = -290 and its text to x = 110.
        const vec2 place{float(number % 3) * 780 - 690, 370 - float(number / 3) * 250};
        auto* tile = Instantiate<cards::HeroSkillDisplay>(library().get("Kit/HeroSkill"), &content);
        tile->Init(type);
        // The state follows the column, so each full row shows all three; the second argument is
        // 0, 8 or 16.
        tile->SetState(number % 3 == 0 ? Unlocked : number % 3 == 1 ? Unlockable : Locked, 8 * (number % 3));
        tile->find<Rect>()->setAt(place - vec2(380, 0));
        auto* text = Instantiate<cards::PawnSkillDescription>(library().get("Kit/SkillDescription"), &content);
        text->Init(type);
        text->find<Rect>()->setAt(place + vec2(20, 0));
        ++number;
    }
}

}
