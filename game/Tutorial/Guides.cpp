/*
 * Picks at most one guide per run and holds conditions and step sequences of the guides it picks
 * from. Run() asks them in a fixed order, and the chosen one's Steps() then runs under
 * Guide::Begin(), from one tagged element to the next. Where the element is one card among many,
 * only its list has a tag: the guide finds the card through the list and calls Guide::ClickOn()
 * itself. What a guide learns before it begins, such as the hero's id, is kept for its condition
 * or steps.
 */
#include "game/Tutorial/Guides.h"

#include "engine/widgets/Interface.h"
#include "game/Kit/Heroes/HeroGrid.h"
#include "game/Kit/Items/ItemSelectionController.h"
#include "game/UI/Armory/ArmoryArmyController.h"
#include "game/UI/Greetings/Unclaimed.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/Goals.h"

namespace tindlewick::tutorial {

COMPONENT(StartTutorialGuide, Guide)
COMPONENT(ClaimGoldGuide, Guide)
COMPONENT(EquipWeaponGuide, Guide)
COMPONENT(LevelUpHeroGuide, Guide)
COMPONENT(MainMenuGuides, mainmenu::HubGuides)

using ui::MainMenuFunction;

Task<> MainMenuGuides::Run() {
    Guide* wanted = nullptr;
    // The order is the priority. All four are asked, as ShouldRun() stands before !wanted, but the
    // first yes is kept: if a weapon and a hero are both ready, the weapon's guide runs and the
    // hero's has to wait for another run.
    for (Guide* guide : std::initializer_list<Guide*>{_startTutorialGuide.get(), _equipWeaponGuide.get(),
                                                      _claimGoldGuide.get(), _levelUpHeroGuide.get()})
        if (guide->ShouldRun() && !wanted) wanted = guide;
    if (wanted) co_await wanted->Begin();
}

// ---- to the lessons
Task<> StartTutorialGuide::Start() {
    // Read once, at the start: a refusal that is stored later in the same visit doesn't make this
    // guide wanted yet.
    _hasDeclined = _profileSubsystem->prefs().GetBool(profile::TUTORIAL_DECLINED_PREFS_KEY);
    co_return;
}
bool StartTutorialGuide::IsWanted() {
    return _hasDeclined && !mainmenu::KnowsHowToPlay(_profileSubsystem->profile())
           && !_profileSubsystem->prefs().GetBool(profile::TUTORIAL_FINISHED_PREF_KEY);
}
Task<> StartTutorialGuide::Steps() {
    co_await _lesson.join();
    // No wait for a screen stands between the two clicks, because the second ClickOn() itself
    // looks for its button for up to 15 seconds.
    co_await ClickOn(Target::MainMenuPlayButton, "PlayClicked", {.mode = ClickThrough::First});
    co_await ClickOn(Target::TutorialPlayButton, "TutorialPlayClicked");
}

// ---- to his coins
bool ClaimGoldGuide::IsWanted() {
    // Zero is turned away first, so that a least amount of zero can't start the guide with nothing
    // to claim.
    const auto won = _profileSubsystem->profile().claimableTokens;
    return won > BigInteger() && won >= greetings::LeastClaimableTokens(_configSubsystem->server(), *_vipSubsystem);
}

// ---- to a better army
Task<> EquipWeaponGuide::Start() {
    auto& found = _matchSubsystem->lastLootDrops();
    _hasChestLootdrop = found && !found->pendingChests.empty();
    co_return;
}

Task<> EquipWeaponGuide::Steps() {
    co_await _lesson.join();
    co_await ClickOn(Target::MainMenuChestButton, "ChestClicked");
    co_await WaitForMainMenuFunctionSpawn(MainMenuFunction::ClaimChests);
    co_await OpenChests();
    Tell("ClaimChest");
    // This step is optional. Were it asked for without the test, a missing button would keep
    // Find() waiting for 15 seconds and then end the whole guide.
    if (auto* putOn = rectOf(Target::ClaimChest); putOn && putOn->object().isActive())
        co_await ClickOn(Target::ClaimChest, "ChestWorn");
    if (rectOf(Target::ClaimChestBackButton)) co_await LetLeave(Target::ClaimChestBackButton, "ClaimChestBackClicked");
    co_await TakeGift();
    // Chosen only now, so that what the chests and the gift brought can be taken into account.
    const auto weapon = BestWeapon();
    if (IsWorn(weapon)) co_return co_await ClickOn(Target::MainMenuRankedPlayButton, "Completed");
    co_await ClickOn(Target::MainMenuPlayButton, "PlayClicked");
    co_await ClickOn(Target::RankedModeButton, "TutorialRankedModeClicked");
    co_await ArmKnight(weapon);
    co_await ClickOn(Target::RankedPlayButton, "Completed");
}

// It lies where the chest lay. What it brings is looked at in peace.
Task<> EquipWeaponGuide::TakeGift() {
    constexpr double seen = 0.7;    // seconds
    co_await _lesson.join();
    const Ref<Rect> place = rectOf(Target::MainMenuChestButton);
    auto* next = place ? place->find<mainmenu::NextStarController>() : nullptr;
    if (!_rewardsSubsystem->IsUnclaimed() || !next || next->Step() != mainmenu::NextStep::Gifts) co_return;
    // The gift shares the chest button's slot, so its text replaces that of the first step. This
    // has to come after the chest was clicked and before ClickOn() copies the slot.
    _steps.slot(Target::MainMenuChestButton).text = _gift;
    co_await ClickOn(Target::MainMenuChestButton, "GiftClicked");
    double since = Application::current().time();
    // The time must pass without a break: while anything but the click blocker lies on top of the
    // place, since is set to now. If the gift's page closes at 12.0 seconds, this ends at about
    // 12.7. The lambda is mutable because it keeps its own since from one call to the next.
    co_await Until([place, since]() mutable {
        const double now = Application::current().time();
        auto* top = place ? Interface::current().hit(place->onScreen().middle()) : nullptr;
        if (top && !top->find<TutorialClickBlocker>()) since = now;    // it lies above the lessons
        return now - since >= seen;
    });
}

items::Item EquipWeaponGuide::BestWeapon() const {
    items::Filter knightly(false);
    knightly.UpdateCategories(items::Category::Weapon, true).UpdateTypes(wire::PawnType::Knight, true);
    const auto weapons = _itemSubsystem->GetItemsByFilter(knightly);
    // max_element gives the end of an empty list, which must not be dereferenced. The exception
    // ends the guide through Begin().
    if (weapons.empty()) throw std::runtime_error("there is no weapon for a knight");
    // Compared in this order: rarity 3 at level 1 beats rarity 2 at level 9, and quality only
    // decides between equals in both.
    return *std::ranges::max_element(weapons, {}, [](const items::Item& it) {
        return std::tuple(it.itemType.rarity, it.itemType.identifier.level, it.nftItem.quality);
    });
}

// The page of what was found may have offered it to one of them.
bool EquipWeaponGuide::IsWorn(const items::Item& item) const {
    // The id of the single piece is compared, so another weapon of the same type doesn't count,
    // nor does one on a pawn outside the core.
    return std::ranges::any_of(_armorySubsystem->GetPawns(wire::ArmoryType::Ranked), [&](auto& pawn) {
        auto* worn = pawn.equipment.find(items::Category::Weapon);
        return pawn.isCore && worn && *worn == item.nftItem.id;
    });
}

Task<> EquipWeaponGuide::ArmKnight(items::Item weapon) {
    co_await _lesson.join();
    co_await ClickOn(Target::RankedEditArmory, "EditArmoryClicked");
    co_await WaitForMainMenuFunctionSpawn(MainMenuFunction::Armory);
    Tell("EditArmoryOpened");
    co_await ClickOnHero(weapon.itemType.pawnType);
    Tell("PawnSelected");
    auto isChoosing = [this] {
        auto* selection = Find(Target::RankedArmoryItemSelection);
        return selection && selection->Target()->find<items::ItemSelectionController>()->IsOpen();
    };
    // The click counts only once the selection is open; until then the step listens again. The
    // hand stays visible, so that it can move on to the card in ClickOnItem().
    co_await ClickOn(Target::RankedArmoryWeaponItem, "SlotSelected",
                     {.isDone = isChoosing, .moveDuration = 0.25f, .hideGuideAfter = false});
    co_await ClickOnItem(weapon);
    Tell("ItemSelected");
    co_await ClickOn(Target::RankedArmoryEquipItem, "ItemEquipped", {.moveDuration = 0.25f});
    co_await Show(Target::RankedArmoryStats, "StatsShown");
    co_await LetLeave(Target::RankedArmoryExit, "ArmoryExited");
}

// The chest knows how it is opened, and says so. Nobody is led away from others that wait, nor from what they held:
// that is offered a moment after it was seen.
Task<> EquipWeaponGuide::OpenChests() {
    constexpr double offered = 0.7;    // seconds
    co_await _lesson.join();
    layer()->ClickBlocker().SetActive(false);
    double since = Application::current().time();
    // Ends at once if the back button is gone, as the player has then left by himself. Otherwise
    // the button must stay usable with no further chest for 0.7 seconds on end; a chest that turns
    // up after 0.5 starts the count again.
    co_await Until([this, since]() mutable {
        const double now = Application::current().time();
        auto* back = rectOf(Target::ClaimChestBackButton);
        if (!back) return true;
        if (!back->find<Selectable>()->isInteractable() || _itemSubsystem->GetNextChest()) since = now;
        return now - since >= offered;
    });
    layer()->ClickBlocker().SetActive(true);
}

Task<> EquipWeaponGuide::ClickOnHero(wire::PawnType type) {
    co_await _lesson.join();
    auto card = [this, type] {
        auto* army = Find(Target::RankedArmory);
        return army ? army->Target()->findBelow<armory::ArmoryArmyController>()->First([&](auto& card) {
            auto& pawn = card.heroDisplay().armoryPawn;
            return pawn && pawn->isCore && pawn->type == type && !wire::IsEmptyArmoryPawn(*pawn);
        })
                    : nullptr;
    };
    const Ref<Rect> place = co_await Guide::Find([card]() -> Rect* {
        auto* found = card();
        return found ? found->template find<Rect>() : nullptr;
    });
    // He is on show already, so there is nothing to click and the next step can follow.
    if (card()->isSelected()) co_return;
    co_await Guide::ClickOn(
        place, place, _steps.slot(Target::RankedArmory),
        {.hideGuideAfter = false,
         .substitutions = {{.key = "{pawnType}", .localized = _pawnConfig->GetAppearance(type)->name}}});
}

Task<> EquipWeaponGuide::ClickOnItem(items::Item item) {
    co_await _lesson.join();
    // Taken without a wait, because ArmKnight() gets here only after isChoosing() has found the
    // selection open.
    auto* grid = Find(Target::RankedArmoryItemSelection)->Target()->findBelow<items::ItemGridController>();
    // Scrolling has to come first: Find() takes a card outside the visible part of its list for
    // out of sight and would give up in the end.
    co_await grid->ScrollToItemByNftId(item.nftItem.id, 0.35f, Ease::Linear);
    const Ref<Rect> card = co_await Guide::Find([this, id = item.nftItem.id]() -> Rect* {
        auto* selection = Find(Target::RankedArmoryItemSelection);
        auto view = selection
                        ? selection->Target()->findBelow<items::ItemGridController>()->GetItemViewControllerByNFTId(id)
                        : std::nullopt;
        return view && view->itemController ? view->itemController->find<Rect>() : nullptr;
    });
    co_await Guide::ClickOn(card, card, _steps.slot(Target::RankedArmoryItemSelection), {.moveDuration = 0.25f});
}

// ---- to a better hero
bool LevelUpHeroGuide::IsWanted() {
    for (auto& hero : _heroesSubsystem->GetHeroes()) {
        if (!armory::CanLevelUp(*hero)) continue;
        // Only the id of the first one is kept. Steps() fetches the hero again by it, as he may
        // have changed or gone by then.
        _heroId = hero->id;
        return true;
    }
    return false;
}

Task<> LevelUpHeroGuide::Steps() {
    co_await _lesson.join();
    co_await ClickOn(Target::MainMenuHeroesFunction, "HeroFunctionClicked");
    co_await WaitForMainMenuFunctionSpawn(MainMenuFunction::Heroes);
    Tell("HeroFunctionOpened");
    const auto hero = _heroesSubsystem->GetHeroById(_heroId);
    if (!hero) throw std::runtime_error("the hero who was ready has gone");
    std::vector<Substitution> levels;
    // The keys count from 1 in the order of the skills: levels 5 and 10 fill {1} with 5 and {2}
    // with 10.
    for (auto& [level, skill] : hero->definition->skills())
        levels.push_back({fmt::format("{{{}}}", levels.size() + 1), culture().format(level, "N0")});
    co_await ClickOnHero(*hero);
    Tell("HeroClicked");
    co_await ClickOn(Target::HeroDetailLevelUpButton, "LevelUpClicked");
    co_await ClickOn(Target::HeroDetailSkillTab, "SkillsTabClicked");
    co_await Show(Target::HeroDetailSkills, "SkillsShown", {.substitutions = levels});
    co_await ClickOn(Target::HeroDetailExit, "ExitDetails", {.hideGuideAfter = false});
    // Asked after the level was gained, so the same hero counts too if he is ready once more.
    const bool isAnyoneLeft =
        std::ranges::any_of(_heroesSubsystem->GetHeroes(), [](auto& hero) { return armory::CanLevelUp(*hero); });
    // LetLeave() takes a copy of the slot, so the text has to be replaced before the call.
    if (!isAnyoneLeft) _steps.slot(Target::HeroesExit).text = _nobodyElse;
    co_await LetLeave(Target::HeroesExit, "Completed");    // the others may rise first
}

Task<> LevelUpHeroGuide::ClickOnHero(heroes::Hero hero) {
    co_await _lesson.join();
    auto grid = [this] {
        auto* heroes = Find(Target::HeroesHeroSelection);
        return heroes ? heroes->Target()->findBelow<cards::HeroDisplayGridController>() : nullptr;
    };
    // The order matters: the list must stand still before it is scrolled, and the card must be
    // scrolled into view before Find() can accept it.
    co_await Guide::Find([grid] { return grid() ? grid()->template find<Rect>() : nullptr; });
    co_await grid()->ScrollTo(hero, 0.35f, Ease::Linear);
    const Ref<Rect> card = co_await Guide::Find([grid, hero]() -> Rect* {
        auto* shown = grid() ? grid()->GetDisplay(hero) : nullptr;
        return shown ? shown->template find<Rect>() : nullptr;
    });
    co_await Guide::ClickOn(
        card, card, _steps.slot(Target::HeroesHeroSelection),
        {.substitutions = {{.key = "{pawnType}", .localized = _pawnConfig->GetAppearance(hero.type)->name}}});
}

}
