/*
 * Plays with the armory screen through taps and drags and checks that screen, store and server
 * agree on the army. Input goes through point(), which queues an event and lets the game run, so
 * tap(), carry() and the player's deeds built on them meet whatever covers a widget. open() comes
 * before whatever uses grid() or display(). After a deed the tests settle(), then compare shown()
 * with expected() and served() with the store. The seed from the test parameter drives the server,
 * the seat and the dice, and the diary tells what was done when an expectation fails.
 */
#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/InputField.h"
#include "game/Board/Weapons/Weapon.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Heroes/AddHeroesPanel.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/Armory/ArmoryArmyController.h"
#include "game/UI/Armory/ArmoryPawnDisplay.h"
#include "game/UI/Armory/DragElement.h"
#include "game/UI/Armory/FixedPawns.h"
#include "tests/online/Table.h"

namespace tindlewick::online {
namespace {

using armory::ArmoryArmyController, wire::ArmoryPawn;

/// A player who changes the army by what can be seen and touched.
struct Army : Table, testing::WithParamInterface<int> {
    // The order of these members matters: game refers into ann, and store is fetched from game, so
    // neither can come earlier.
    Seat ann{server, "device-of-ann", std::uint64_t(GetParam())};
    Game& game = ann.game;
    Random chance{std::uint64_t(GetParam())};
    armory::ArmorySubsystem& store = game.single<armory::ArmorySubsystem>();
    std::vector<std::string> diary;
    Guid leaving;    // who was dismissed, unless it was refused
    // Set by recruit() when "Add" could be tapped. It is the leave for one newcomer in that round,
    // not a proof that somebody came.
    bool isJoining = false;

    // An odd parameter gives the user the outfit "rich", an even one "week". The outfit is asked
    // for before the game is entered, and the tests start in the hub.
    Army() : Table(std::uint64_t(GetParam())) {
        const auto user = game.single<profile::ProfileSubsystem>().profile().userId;
        game.control("outfit", fmt::format(R"({{"user":"{}","kind":"{}"}})", user, GetParam() % 2 ? "rich" : "week"));
        game.run([] { return login::EnterGame(); });
        game.stepUntil([&] { return ann.isInHub(); }, 0.02);
    }
    // Searches the scenes loaded at the moment of the call. Screens come and go while the game
    // steps, so callers ask again instead of keeping the pointers.
    template <class T> std::vector<T*> all() {
        std::vector<T*> found;
        for (auto& scene : game.application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                for (auto* one : root->findAllBelow<T>(false)) found.push_back(one);
        return found;
    }
    // at(0) throws when no armory is on the screen, so a test that forgets open() stops here
    // instead of following a bad pointer.
    ArmoryArmyController& grid() { return *all<ArmoryArmyController>().at(0); }
    armory::ArmoryPawnDisplay& display() { return *all<armory::ArmoryPawnDisplay>().at(0); }
    void open() {
        Entered here(&game.application);
        ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Armory).forget();
        // The check for emptiness comes first because grid() would throw while the screen is still
        // loading. A selected pawn shows that the grid has been filled.
        game.stepUntil([&] { return !all<ArmoryArmyController>().empty() && grid().selected().armoryPawn; }, 0.05);
        game.step(2);
        tap("Arrange");    // unfolds what sorts and narrows
        game.step(0.1);
    }

    // ---- touching
    void point(vec2 place, InputEvent::Kind kind, double seconds = 0.05) {
        // The game runs after each event, so a press has been handled before the release that
        // follows it.
        game.application.get<InputEvents>().add({.kind = kind, .position = place});
        game.step(seconds);
    }
    static vec2 placeOf(const Component& widget) { return widget.find<Rect>()->onScreen().middle(); }
    // Asks what lies topmost at the middle of the widget. A hit on a part of the widget counts,
    // but a popup or neighbour that covers it makes the widget untouchable, as for a real finger.
    bool canTouch(const Component& widget) {
        auto* top = Interface::current().hit(placeOf(widget));
        return top && top->object().isBelow(widget.object());
    }
    bool tap(const Component& widget) {
        if (!canTouch(widget)) return false;
        // Read once, so that press and release fall on the same place even if the widget moves in
        // between.
        const auto place = placeOf(widget);
        for (auto kind : {InputEvent::Kind::PointerMove, InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
            point(place, kind);
        return true;
    }
    // Several widgets may bear the same name. Those that are disabled or covered are passed over,
    // and the first that takes the tap ends the search. False means that the player could not have
    // pressed it now, which callers use as an answer and not as an error.
    bool tap(std::string_view name) {
        for (auto* one : all<Selectable>())
            if (one->object().name() == name && one->isInteractable() && tap(*one)) return true;
        return false;
    }
    void carry(const Component& card, vec2 to) {
        point(placeOf(card), InputEvent::Kind::PointerMove);
        // The finger rests for 0.8 seconds in all before it moves, so that the press is taken as a
        // hold and not as a tap.
        point(placeOf(card), InputEvent::Kind::PointerDown, 0.4);
        game.step(0.4);
        // Read again after the hold, since the card may have moved by then. Four equal moves
        // follow: from x = 100 to x = 500 the pointer passes 200, 300 and 400 and arrives at 500
        // before it is released.
        const auto from = placeOf(card);
        for (int i = 1; i <= 4; ++i) point(from + (to - from) * float(i) / 4.f, InputEvent::Kind::PointerMove);
        point(to, InputEvent::Kind::PointerUp);
    }
    // Cards that hold a hero and can be reached now. Covered ones are left out here, while shown()
    // counts them.
    std::vector<ArmoryArmyController::Card*> cards() {
        return grid().All([this](auto& card) { return !card.heroDisplay().IsEmpty() && canTouch(card); });
    }
    // The upper end of range() is exclusive, so each index drawn is valid. An empty list throws in
    // at(), hence the checks for emptiness at several callers. The list is a copy, but the widget
    // referred to lives on in the scene.
    template <class T> T& any(std::vector<T*> list) { return *list.at(std::size_t(chance.range(0, int(list.size())))); }

    // ---- one thing that a player does
    void act() {
        // Draws 0 to 9. Carrying has three chances in ten, and the rest have one each. A carry
        // with fewer than two cards, or a choice with none, falls through to equip().
        const int dice = chance.range(0, 10);
        auto note = [&](std::string what) { diary.push_back(std::move(what)); };
        if (dice < 3 && cards().size() > 1) {
            // Both draws may give the same card, which is then dropped on its own place. That must
            // do no harm either.
            auto& card = any(cards());
            auto& other = any(cards());
            note(fmt::format("carry {} to {}", card.heroDisplay().armoryPawn->id.text(),
                             other.heroDisplay().armoryPawn->id.text()));
            carry(card, placeOf(other));
        } else if (dice == 3)
            note("filter"), tap(std::array{"Knights", "Archers", "Mages", "Clerics"}[chance.range(0, 4)]);
        else if (dice == 4) note("sort"), tap(chance.range(0, 2) ? "Level" : "AP");
        else if (dice == 5) note("move"), tap("ToReserve") || tap("ToMain");
        else if (dice == 6 && !cards().empty()) note("choose"), tap(any(cards()));
        else if (dice == 7) note("unequip"), tap(chance.range(0, 4) ? "Close" : "UnequipAll");
        else if (dice == 8) rename();
        else equip();
    }
    void dismiss() {
        // The first tap only raises the question, and the second one below confirms it.
        if (!grid().selected().armoryPawn || !tap("Resign")) return;
        game.step(0.8);
        // Noted before the confirmation, because afterwards somebody else is selected. It stays
        // set if the server refuses, so the test allows this pawn to be gone but doesn't demand
        // it.
        leaving = grid().selected().armoryPawn->id;
        diary.push_back("dismiss " + leaving.text());
        tap("Resign");
        game.step(0.6);
    }
    void recruit() {
        if (!tap("EmptyToggle")) return;
        game.step(1);
        auto panels = all<cards::AddHeroesPanel>();
        if (panels.empty()) return;
        std::vector<Toggle*> free;
        // Heroes whose toggle is missing or can't be touched are no candidates, so the list may
        // end up empty and nobody is added.
        for (auto* card : panels[0]->object().findAllBelow<cards::HeroDisplayController>(false))
            if (auto* toggle = card->findBelow<Toggle>(false); toggle && canTouch(*toggle)) free.push_back(toggle);
        diary.push_back("recruit");
        if (!free.empty() && tap(any(free))) isJoining = tap("Add");
        settle();
        // The panel is still open when nobody was added, and it would cover the grid for the deeds
        // that follow.
        if (!all<cards::AddHeroesPanel>().empty()) tap("Close");
        game.step(0.6);
    }
    void equip() {
        std::vector<items::ItemEquipmentController*> slots;
        for (auto* slot : display().object().findAllBelow<items::ItemEquipmentController>(false)) slots.push_back(slot);
        // A slot that is covered ends the attempt without an entry in the diary.
        if (!tap(any(slots))) return;
        game.step(0.6);
        for (auto* choice : all<items::ItemSelectionController>()) {
            std::vector<items::ItemController*> choices;
            for (auto* item :
                 choice->findBelow<items::ItemGridController>()->object().findAllBelow<items::ItemController>(false))
                if (canTouch(*item)) choices.push_back(item);
            if (choices.empty()) continue;
            tap(any(choices));
            diary.push_back("equip");
            tap("Select");
            game.step(0.6);
        }
    }
    void rename() {
        if (!tap("Rename")) return;
        game.step(0.6);
        auto fields = all<InputField>();
        if (fields.empty()) return;
        // Gives "Wick 0" to "Wick 99". The text is set directly instead of being typed, but saving
        // goes through the button.
        fields[0]->setText(fmt::format("Wick {}", chance.range(0, 100)));
        diary.push_back("rename to " + fields[0]->text());
        tap("Save");
        game.step(0.6);
    }

    // ---- what is there
    std::vector<ArmoryPawn> shown() {
        std::vector<ArmoryPawn> pawns;
        // Takes the cards in the grid's own order, covered ones included, so that a comparison
        // with expected() also checks the order.
        for (auto* card : grid().All([](auto& card) { return !card.heroDisplay().IsEmpty(); }))
            pawns.push_back(*card->heroDisplay().armoryPawn);
        return pawns;
    }
    /// As the store has it, but sorted and narrowed as the player wants it.
    std::vector<ArmoryPawn> expected() {
        auto pawns = store.pawns();
        auto& sort = *all<kit::SortButtonGroup>().at(0);
        // The sort runs over the whole army before the filter, and both settings are read from the
        // widgets, so this follows whatever the player has tapped.
        pawns = store.SortPawns(pawns, sort.sortKey(), sort.sortDirection());
        auto& filter = *all<cards::PawnFilter>().at(0);
        std::erase_if(pawns, [&](auto& pawn) { return !filter.Include(pawn); });
        // The main army stands before the reserve, and stable_partition keeps the sorted order
        // within both. Sorted as A (reserve), B (main), C (reserve), D (main), the result is B, D,
        // A, C.
        std::ranges::stable_partition(pawns, &ArmoryPawn::isCore);
        return pawns;
    }
    // Asks the server afresh instead of reading the store, so a change that never arrived there
    // shows up as a difference.
    std::vector<ArmoryPawn> served() {
        return game.run([&] { return game.communication->nakama().rpc().ReadAllArmoryPawns(wire::ArmoryType::Ranked); })
            .pawns;
    }
    static std::vector<Guid> idsOf(const std::vector<ArmoryPawn>& pawns) {
        std::vector<Guid> ids;
        for (auto& pawn : pawns) ids.push_back(pawn.id);
        // Sorted because set_difference needs ordered ranges. It also makes the comparison
        // independent of the order in which pawns are listed.
        std::ranges::sort(ids);
        return ids;
    }
    void settle() {
        // Two seconds in forty small steps, so that answers and animations that set off others get
        // their turns one after another.
        for (int i = 0; i < 40; ++i) game.step(0.05);
    }
};

// Each round does one thing, in about a quarter of the rounds with a server that fails, and then
// demands that everything agrees again. Nobody may vanish or appear except by dismissal or
// recruiting.
TEST_P(Army, IsTheSameOnTheScreenInTheStoreAndOnTheServerWhateverIsTouched) {
    open();
    Entered here(&game.application);
    game.isServerLate = true;    // some answers wait for it
    auto everybody = idsOf(served());
    ASSERT_GE(everybody.size(), 8u);
    int changes = 0;
    constexpr const char* kinds[] = {"fail", "delay", "drop-before", "drop-after", "cut"};
    // Ends after the first round with a failure, so the last lines of the diary lead straight to
    // it.
    for (int i = 0; i < (std::getenv("SEEDS") ? 200 : 60) && !HasFailure(); ++i) {
        const bool isRefused = chance.range(0, 4) == 0;
        if (isRefused) {
            diary.push_back(kinds[chance.range(0, int(std::size(kinds)))]);
            // The four calls that change the army all get the same fault, since the deed is drawn
            // only later.
            for (auto* function : {"SavePawn", "SavePawns", "RenameHero", "DeletePawn"})
                game.spoil(function, diary.back());
        }
        const auto before = toJson(store.pawns());
        // Cleared for each round, or a dismissal or recruiting of an earlier round would excuse a
        // loss or a newcomer in this one.
        leaving = {}, isJoining = false;
        const int dice = chance.range(0, 12);
        dice == 0 ? dismiss() : dice == 1 ? recruit() : act();
        settle();
        // The faults end only after the deed has met them. From here on store and server must find
        // together without further help from the player.
        game.control("mend");
        game.stepUntil([&] { return toJson(served()) == toJson(store.pawns()); }, 0.1);
        settle();
        changes += before != toJson(store.pawns());
        // Tells the last six entries, or fewer when the diary is still shorter: with four entries
        // it begins at the first.
        const auto story = fmt::format(
            "{}", fmt::join(diary.end() - std::min<std::ptrdiff_t>(std::ssize(diary), 6), diary.end(), "\n"));
        const auto now = idsOf(served());
        std::vector<Guid> gone, come;
        std::ranges::set_difference(everybody, now, std::back_inserter(gone));
        std::ranges::set_difference(now, everybody, std::back_inserter(come));
        // A refused dismissal leaves everybody in place and one that worked takes exactly that
        // pawn, so both outcomes are accepted.
        EXPECT_TRUE(gone.empty() || gone == std::vector{leaving}) << story;
        // The flag turns into the number 0 or 1: without a tap on "Add" no newcomer is allowed,
        // and with it at most one.
        EXPECT_LE(come.size(), std::size_t(isJoining)) << story;
        everybody = now;
        EXPECT_EQ(toJson(shown()), toJson(expected())) << story;
    }
    // Guards against a walk that touches nothing and passes for that reason.
    EXPECT_GE(changes, 10);
    if (std::getenv("DIARY")) fmt::print("{}\n", fmt::join(diary, "\n"));
}

TEST_P(Army, GoesIntoTheNextMatchAsItWasLeftWithItsWeaponsInHand) {
    open();
    Entered here(&game.application);
    for (int i = 0; i < 15; ++i) act(), settle();
    // Nobody begins a match with an army that isn't allowed.
    auto main = [&] { return std::ranges::count(store.pawns(), true, &ArmoryPawn::isCore); };
    // Loops over a copy, because Change alters the store's own list. main() counts anew for each
    // pawn, so filling up stops at eight.
    for (auto pawn : std::vector(store.pawns()))
        if (!pawn.isCore && main() < 8) {
            pawn.isCore = true;
            game.run([&] { return store.Change(pawn, true); });
        }
    ASSERT_FALSE(store.HasErrors(wire::ArmoryType::Ranked));
    // The walk before may have left a filter on. It is taken off so that the grid can activate
    // each pawn of the army in turn.
    all<cards::PawnFilter>().at(0)->Reset();
    grid().Refresh();
    Map<Guid, std::string> weapons;
    for (auto& pawn : store.pawns()) {
        grid().ActivateCard(pawn);
        // Gives the preview time to show the figure of the pawn just activated, or the weapon of
        // the one before might be noted.
        game.step(0.3);
        auto* figure = game.single<stages::MainMenuSubsystem>().PawnPreview()->shown();
        weapons.set(pawn.id, figure->object().findBelow<tools::Weapon>()->skin()->object().name());
    }
    const auto army = store.pawns();
    ui::UIInstancer::Instance()->LeaveFunction(&grid().findAbove<mainmenu::MainMenuFunctionController>()->object());
    begin({&ann});
    auto picked = game.match().GetPlayerInfo(game.match().player())->armory;
    ASSERT_EQ(picked.size(), army.size());
    for (auto& pawn : picked) {
        auto kept = std::ranges::find(army, pawn.id, &ArmoryPawn::id);
        ASSERT_NE(kept, army.end());
        EXPECT_EQ(pawn.isCore, kept->isCore);
        // The values that the store promises for the pawn as it was left must be those with which
        // it enters the match.
        const auto promised = store.attributesOf(*kept).values;
        EXPECT_EQ(std::tuple(pawn.ancientPower, pawn.maxHitpoints, pawn.attack, pawn.defense),
                  std::tuple(promised.ancientPower, promised.hitpoints, promised.attack, promised.defense))
            << kept->id.text();
    }
    play({&ann}, [&] { return game.match().isInPlayingPhase(); });
    int seen = 0;
    for (auto* pawn : game.board()->views().Pawns.All())
        if (pawn->isPlayerOwned() && weapons.find(pawn->id())) {
            EXPECT_EQ(pawn->object().findBelow<tools::Weapon>()->skin()->object().name(), *weapons.find(pawn->id()));
            ++seen;
        }
    // Without this the loop could find no known pawn on the board and pass without comparing a
    // weapon.
    EXPECT_GE(seen, 4);
}

TEST_P(Army, IsCompletedBeforeItPractises) {
    open();
    Entered here(&game.application);
    auto army = store.pawns();
    // Seven is one short of the eight that a full main army needs, so practice must lead back to
    // the armory instead of into a match.
    army.resize(7);
    game.run([&] { return store.SavePawns(army); });
    ASSERT_TRUE(tap("Back"));
    game.step(2);
    for (auto* button : {"MorePlaces", "Training", "Practice", "OpenArmory"}) {
        // The tap is the condition itself: it is tried after each step until the button can be
        // touched, and the success ends the waiting.
        game.stepUntil([&] { return tap(button); }, 0.05);
        game.step(1);
    }
    game.stepUntil([&] { return !all<ArmoryArmyController>().empty(); }, 0.05);
    game.step(1);
    EXPECT_TRUE(all<popups::Popup>().empty());
    EXPECT_FALSE(game.matches->isPlaying());
}

// Measures the power of the bare army first, so that "Best" has something to improve, and then
// expects that the button can't be tapped a second time.
TEST_P(Army, WearsTheBestOfAllAfterOnePress) {
    open();
    Entered here(&game.application);
    game.run([&] { return display().UnequipAll(); });
    settle();
    const int power = store.GetCurrentArmoryAp(false);
    ASSERT_TRUE(tap("Best"));
    game.stepUntil([&] { return !all<popups::Popup>().empty(); }, 0.05);    // it tells who has grown
    settle();
    EXPECT_GT(store.GetCurrentArmoryAp(false), power);
    EXPECT_EQ(toJson(served()), toJson(store.pawns()));
    ASSERT_TRUE(tap("Close"));
    settle();
    EXPECT_FALSE(tap("Best")) << "nothing is better than the best";
}

TEST_P(Army, StaysNarrowedAndSortedWhoeverIsChosen) {
    open();
    Entered here(&game.application);
    for (auto* name : {"Knights", "Mages", "AP"}) ASSERT_TRUE(tap(name)) << name;
    // Choosing a card is what might reset the filter or the order, so the checks come after it.
    ASSERT_TRUE(tap(*cards().at(1)));
    for (auto& pawn : shown()) EXPECT_TRUE(pawn.type == wire::PawnType::Knight || pawn.type == wire::PawnType::Mage);
    auto& filter = *all<cards::PawnFilter>().at(0);
    for (auto one : {cards::Filter::Knights, cards::Filter::Mages}) EXPECT_TRUE(filter.GetToggle(one)->isOn());
    EXPECT_EQ(toJson(shown()), toJson(expected()));
}

TEST_P(Army, SpeaksAnotherLanguageAtOnce) {
    open();
    Entered here(&game.application);
    auto& languages = localization::LocalizationSettings::Instance();
    auto expectTitle = [&](const std::string& title) {
        // Compares only the beginning, since what follows the dash may vary. No step lies between
        // the change of language and the check, so the texts must change at once.
        EXPECT_TRUE(std::ranges::any_of(all<Text>(), [&](auto* text) { return text->text().starts_with(title); }))
            << title;
    };
    expectTitle("Ranked army - ");
    languages.setSelectedLocale(*languages.findLocale("de"));
    expectTitle("Ranglisten-Armee - ");
    languages.setSelectedLocale(*languages.findLocale("en"));
}

TEST_P(Army, LetsSomebodyGoAndTakesSomebodyIn) {
    open();
    Entered here(&game.application);
    const auto before = store.pawns();
    // A copy, because the selection passes to somebody else once this pawn is gone.
    const auto gone = *grid().selected().armoryPawn;
    ASSERT_TRUE(tap("Resign"));
    game.step(1);
    EXPECT_EQ(store.pawns().size(), before.size()) << "it is asked first";
    ASSERT_TRUE(tap("Resign"));
    settle();
    EXPECT_EQ(store.pawns().size(), before.size() - 1);
    EXPECT_NE(grid().selected().armoryPawn->id, gone.id);

    ASSERT_TRUE(tap("EmptyToggle"));
    settle();
    auto heroes = all<cards::AddHeroesPanel>().at(0)->object().findAllBelow<cards::HeroDisplayController>(false);
    // Looks for the hero and not for the pawn: the dismissed hero must be free again and can join
    // under a new pawn.
    auto same = std::ranges::find(heroes, gone.heroId, [](auto* card) { return card->heroDisplay().hero->id; });
    ASSERT_NE(same, heroes.end()) << "who leads nobody can join";
    (*same)->Select(true);
    ASSERT_TRUE(tap("Add"));
    settle();
    EXPECT_EQ(toJson(served()), toJson(store.pawns()));
    EXPECT_EQ(toJson(shown()), toJson(expected()));
    EXPECT_EQ(store.pawns().size(), before.size());
    EXPECT_EQ(grid().selected().armoryPawn->heroId, gone.heroId);
}

/// No screen has them yet.
TEST_P(Army, FixedPlacesInviteOneAfterTheOther) {
    Entered here(&game.application);
    auto* row = Instantiate<armory::ArmoryFixedPawnsController>(
        library().get("Armory/FixedPawns"), &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
    auto places = row->object().findAllBelow<armory::ArmoryPawnCardSlotController>();
    std::vector<Guid> told;
    for (auto* place : places) {
        // An empty place is noted as an empty id and a card as the id of its pawn, so one list
        // keeps the order of both.
        place->OnEmptySelected.add(row, [&](auto&) { told.push_back({}); });
        place->OnCardSelected.add(row, [&](auto& pawn) { told.push_back(pawn.id); });
    }
    row->Init({});
    game.run([&] { return row->ActivateFirst(); });
    // Exactly one entry: with no pawns the first place invites, and it does so once.
    EXPECT_EQ(told, std::vector<Guid>(1));

    const std::vector<ArmoryPawn> two(store.pawns().begin(), store.pawns().begin() + 2);
    row->Init(two);
    game.step(0.1);
    // Two pawns fill places 0 and 1, so place 2 invites and place 3 stays hidden until it is its
    // turn.
    EXPECT_TRUE(places[2]->object().isActive() && places[2]->isEmpty());
    EXPECT_FALSE(places[3]->object().isActive()) << "one at a time";
    game.run([&] { return row->ActivateCard(two[1]); });
    EXPECT_EQ(row->GetSelectedSlot(), places[1]);
    EXPECT_EQ(told.back(), two[1].id);
    row->HandleEmptySelected(places[2]);
    EXPECT_FALSE(row->GetSelectedSlot());
}
INSTANTIATE_TEST_SUITE_P(Touched, Army, seeds(1, 2));

}
}
