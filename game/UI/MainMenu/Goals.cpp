/*
 * Works out what a player of the hub can do or look forward to next, and puts it into labels,
 * icons and marks. NextStarController carries the main hint: Step() picks one thing by a fixed
 * order, Init() shows it, and Go() asks Step() again and carries it out. The hints for the next
 * opening, skill and quest rerun their Init() on events of the subsystems and hide their object
 * when there is nothing to tell. HubMarks reads Leads(), which NextStarController::Init() has set,
 * and lets at most one mark speak up, none while the main hint leads somewhere.
 */
#include "game/UI/MainMenu/Goals.h"

#include "engine/base/Collections.h"
#include "engine/base/Enums.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Core/Quests/Nearest.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/Hub.h"
#include "game/UI/MainMenu/HubMenu.h"
#include "game/UI/MainMenu/SubMenu.h"

namespace tindlewick::mainmenu {

COMPONENT(NextStarController, Component)
COMPONENT(OpeningController, Component)
COMPONENT(NextSkillController, Component)
COMPONENT(NextRankController, Component)
COMPONENT(NearestController, Component)
COMPONENT(HubMark, Component)
COMPONENT(HubMarks, Component)
COMPONENT(HeroReadyBadge, Component)

using wire::Rank;

// Key of the player's preference that is set once runestones have been applied; from then on
// pupil() finds nobody and the hint for them stays away.
constexpr auto knowsRunestones = "RUNESTONES_USED";

// ---- the next star
void NextStarController::Created() {
    _plate = object().parent()->find<Image>();
    // Kept before the first Init(), which may put _litPlate in its place; read later, the calm
    // look could be lost.
    _calmPlate = _plate->sprite();
    _eventHub->OnProfileRefreshed.add(this, &NextStarController::Init);
    _armorySubsystem->OnValidate.add(this, &NextStarController::Init);
    _itemSubsystem->OnItemsUpdated.add(this, &NextStarController::Init);
    auto init = [this](const auto&) { Init(); };
    _heroesSubsystem->OnHeroLevelUp.add(this, init);
    // The preference is written before Init() runs, so that this very refresh no longer proposes
    // runestones. It is read first to spare a write on each later use.
    _heroesSubsystem->OnRunestonesApplied.add(this, [this](const auto&) {
        if (!_profileSubsystem->prefs().GetBool(knowsRunestones))
            _profileSubsystem->prefs().SetBool(knowsRunestones, true).forget();
        Init();
    });
    _seasonSubsystem->OnSeasonPassUpdated.add(this, &NextStarController::Init);
    Init();
}
// Those tiles know whether something waits, and judge after what they hear of.
Task<> NextStarController::Start() {
    auto* hub = findAbove<MainMenuController>();
    if (!hub) co_return;
    // Step() asks both tiles whether they are highlighted, so what they show anew has to be judged
    // anew here. Without a hub above there are no tiles to listen to.
    if (auto* chests = hub->findBelow<SubMenuChestsController>()) chests->OnShown.add(this, &NextStarController::Init);
    if (auto* journal = hub->findBelow<SubMenuJournal>()) journal->OnShown.add(this, &NextStarController::Init);
    co_return;
}

// Null when the server's table has no entry for the rank. Init() also asks for the rank after the
// current one, so callers have to check.
const wire::RankingInformation* NextStarController::informationOf(Rank rank) const {
    return _configSubsystem->server().rankInformation.find(rank);
}

// The order of the tests is the order of importance: the first that holds wins, and a star is
// named only when nothing else is left to do. Init() and Go() both call it, so a new step needs
// its place here, a text for Init() and, if a press should do something, a case in Go(). Without a
// hub the chest and the journal drop out, while the season pass still counts.
NextStep NextStarController::Step() const {
    auto& profile = _profileSubsystem->profile();
    if (!KnowsHowToPlay(profile)) return NextStep::Lessons;
    auto* hub = findAbove<MainMenuController>();
    auto* chests = hub ? hub->findBelow<SubMenuChestsController>() : nullptr;
    if (chests && chests->IsHighlighted()) return NextStep::Chest;
    auto* journal = hub ? hub->findBelow<SubMenuJournal>() : nullptr;
    if ((journal && journal->IsHighlighted()) || _seasonSubsystem->seasonPass().HasUnclaimedRewards())
        return NextStep::Gifts;
    // An empty list means that there is nothing to gain, so fittings() has to drop what brings
    // nothing, or this step would hide the ones after it.
    if (!fittings().empty()) return NextStep::Things;
    if (!_training->Learned().empty()) return NextStep::Heroes;
    if (pupil().first) return NextStep::Runestones;
    if (std::ranges::count(_armorySubsystem->GetMessages(wire::ArmoryType::Ranked),
                           wire::ArmoryErrorCodes::NotEnoughAncientPowerForStar, &wire::ArmoryMessage::code))
        return NextStep::Power;
    return profile.currentRank == Rank::Grandmaster ? NextStep::Summit : NextStep::Star;
}

void NextStarController::Init() {
    auto& profile = _profileSubsystem->profile();
    const auto step = Step();
    // Not checked against the top rank: whether there is a next one shows in the look-ups, which
    // is why above and the appearance are tested before use.
    const auto next = Rank(int(profile.currentRank) + 1);
    auto *own = informationOf(profile.currentRank), *above = informationOf(next);
    int amount = own ? own->minAncientPower : 0;
    // At least 1, so that the text never speaks of zero or fewer stars. With 12 needed and 10 held
    // it is 2; with 12 or 13 held it is 1, which also picks _lastStar below.
    if (step == NextStep::Star && above) amount = std::max(above->minStars - profile.rankingStars, 1);
    // The hub and its chest tile are there without a check, since Step() answers Chest only after
    // finding both.
    if (step == NextStep::Chest)
        amount = findAbove<MainMenuController>()->findBelow<SubMenuChestsController>()->Amount();
    const auto [pupil, stones] = this->pupil();
    if (step == NextStep::Runestones) amount = stones;
    // Asked only at this step. It can still be empty, when the journal is highlighted; then the
    // plain icon stays and the text comes from _texts.
    const auto gift = step == NextStep::Gifts ? Gift() : std::nullopt;
    SetActiveSafe(&_gift->object(), gift.has_value());
    SetActiveSafe(&_icon->object(), !gift);
    if (gift) {
        _gift->Init(*gift);
        _way->SetSubstitution("{gift}", _gift->GetName());
    }
    // Special texts go before the general one: a gift by where it comes from, the last missing
    // star, several chests. The result is used unchecked below, so _texts needs an entry for each
    // step that falls through to it.
    const auto* text = gift ? _rewardsSubsystem->IsUnclaimed() ? &_todaysGift : &_seasonsGift
                       : step == NextStep::Star && amount == 1 ? &_lastStar
                       : step == NextStep::Chest && amount > 1 ? &_manyChests
                                                               : _texts.find(step);
    // By what share the next rank brings more: a quarter more gives 0.25 and a {coins} of 25. It
    // stays 0 without either rank's entry or when the own percentage is 0, which also keeps the
    // division from a zero.
    const float more = own && above && own->tokenPercentage > 0 ? above->tokenPercentage / own->tokenPercentage - 1 : 0;
    // Goal and way get the same substitutions, as either text may name any of them.
    for (auto& [label, said] : {std::pair(_goal, &text->goal), std::pair(_way, &text->way)}) {
        label->SetSubstitution("{amount}", culture().format(amount, "N0"));
        label->SetSubstitution("{coins}", culture().format(std::round(more * 100), "0"));
        // Both dereferences rest on the step: Heroes means that Learned() isn't empty, Runestones
        // that pupil() found somebody. At another step they could fail.
        if (step == NextStep::Heroes || step == NextStep::Runestones)
            label->SetSubstitution("{hero}", _heroesSubsystem->GetHeroName(
                                                 step == NextStep::Heroes ? *_training->Learned().front() : *pupil));
        if (auto appearance = _ranksConfig->GetAppearance(next)) label->SetSubstitution("{rank}", appearance->name);
        label->SetRef(*said);
    }
    SetActiveSafe(&_way->object(), !text->way.IsEmpty());
    _icon->setSprite(text->icon);
    // Arrow, plate, button and _isLeading all follow the one flag of the text, so what looks
    // pressable is pressable, and HubMarks falls silent just then.
    SetActiveSafe(_arrow, text->leads);
    _plate->setSprite(text->leads ? _litPlate : _calmPlate);
    find<Selectable>()->setInteractable(text->leads);
    _isLeading = text->leads;
}

// First gathers which pawn types and slots have an empty place, then looks for unworn things of
// that kind, and lets the armory match them to the pawns. What is left would make someone
// stronger; Step() asks whether there is any, PutOn() uses the list itself.
std::vector<armory::Fitting> NextStarController::fittings() const {
    using enum items::Category;
    items::Filter wanted(false);
    bool isAnyFree = false;
    for (auto& pawn : _armorySubsystem->GetPawns(wire::ArmoryType::Ranked))
        for (auto slot : {Weapon, Head, Chest, Legs, Feet}) {
            auto* worn = pawn.equipment.find(slot);
            if (!pawn.isCore || (worn && !worn->empty())) continue;
            // Types and slots are noted separately, not as pairs; which thing goes to whom is
            // settled later by FittingsOf().
            wanted.UpdateTypes(pawn.type, true).UpdateCategories(slot, true);
            isAnyFree = true;
        }
    // With no free place the filter has been given neither type nor slot, so there is nothing to
    // search for.
    if (!isAnyFree) return {};
    auto things = _itemSubsystem->GetItemsByFilter(wanted);
    // Worn things go before the cut below, or they could use up the places of things that are
    // free.
    std::erase_if(things, [&](auto& thing) { return _itemSubsystem->ItemIsEquipped(thing.nftItem.id); });
    constexpr std::size_t most = 40;    // who has more of them doesn't need to be told
    // The minimum keeps resize from growing the list: 55 things become 40, 12 stay 12.
    things.resize(std::min(things.size(), most));
    auto fittings = _armorySubsystem->FittingsOf(std::move(things));
    std::erase_if(fittings, [](auto& fitting) { return fitting.Gains().empty(); });
    return fittings;
}

// Goes through the heroes in use and keeps the one who needs the fewest stones among those the
// balance can pay for. With nobody found the pointer is null and the count 0, so callers test
// first.
std::pair<std::shared_ptr<heroes::Hero>, int> NextStarController::pupil() const {
    const int each = _configSubsystem->server().runestoneXpAmount;
    std::pair<std::shared_ptr<heroes::Hero>, int> found;
    // An amount below 1 is turned away here because it divides further down.
    if (each < 1 || _profileSubsystem->prefs().GetBool(knowsRunestones)) return found;
    for (auto& hero : _heroesSubsystem->GetHeroes()) {
        if (!hero->definition || hero->isMaxLevel() || hero->CurrentLevelFull()
            || !_heroesSubsystem->HeroIsUsed(hero->id))
            continue;
        const auto breakthrough = hero->GetNextBreakthrough();
        // A hero whose very next level is a breakthrough is passed over: at level 9 with one due
        // at 10 he is no candidate, with one due at 20 he is.
        if (breakthrough && breakthrough->first == hero->level + 1) continue;
        // Rounded up, since a part of a stone can't be spent: 500 needed, 120 held and 100 a stone
        // make 3.8, so 4. The casts keep the division from cutting the fraction off before that.
        const int stones = int(std::ceil((float(hero->GetLevelExperienceRequirement()) - hero->exp) / float(each)));
        // The strict comparison keeps the first of several heroes who need equally few.
        if (stones <= _profileSubsystem->profile().runestoneBalance && (!found.first || stones < found.second))
            found = {hero, stones};
    }
    return found;
}

// ---- and there
Task<> NextStarController::Go() {
    co_await scope.join();
    // Held until the whole step is done, so a second press during a claim or a training ends at
    // once instead of starting it twice.
    auto going = _going.take();
    if (!going) co_return;
    auto* hub = findAbove<MainMenuController>();
    // Judged anew rather than taken from what Init() showed, so the press acts on the present
    // state. Star and Summit have no case and do nothing.
    switch (Step()) {
    case NextStep::Lessons: co_return co_await hub->OpenTutorial();
    case NextStep::Chest: co_return co_await hub->findBelow<SubMenuChestsController>()->StartOpenChest();
    case NextStep::Things: co_return co_await PutOn();
    case NextStep::Heroes: co_return co_await _training->TrainAll();
    case NextStep::Gifts: co_return co_await TakeGifts();
    case NextStep::Power: co_return hub->OpenAmory();
    case NextStep::Runestones:
        co_return co_await ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Heroes,
                                                                              {{"hero", pupil().first->id}});
    default: co_return;
    }
}

Task<> NextStarController::PutOn() {
    // Taken once, before anything is put on: afterwards the places are filled and fittings() would
    // no longer name them, yet the training has to show them. It does so only if putting on
    // succeeded.
    const auto better = fittings();
    if (co_await _armorySubsystem->PutOn(better)) co_await _training->Show(better);
}

// Looks at the login rewards first and at the season pass after them. A highlighted journal
// suppresses the season's gift, but not today's.
std::optional<wire::RewardDefinition> NextStarController::Gift() const {
    for (auto& day : _rewardsSubsystem->GetDailyLoginRewards())
        if (day.state == wire::RewardClaimState::Claimable) return day;
    auto* journal = findAbove<MainMenuController>()->findBelow<SubMenuJournal>();
    const auto level = _seasonSubsystem->seasonPass().GetClaimableLevel();
    if (!level || (journal && journal->IsHighlighted())) return {};
    // The free slot of a level goes first, in the same order in which TakeSeasonRewards() claims
    // them.
    return level->freeSlot.state == seasons::SlotState::Claimable ? level->freeSlot : level->premiumSlot;
}

// Some follow from others: whoever has done all quests of a day gets one thing more, and points for the season; and
// taking them is a deed that has its prize, too.
Task<> NextStarController::TakeGifts() {
    co_await scope.join();
    if (_rewardsSubsystem->IsUnclaimed()) co_await _rewardsSubsystem->ClaimReward(false);
    co_await TakeTrialRewards();
    constexpr int mostRounds = 5;
    // Each round takes quests, achievements and season rewards, since one can make another
    // claimable. It ends early when a round takes nothing; the limit keeps it from going on
    // forever should there be something new each time.
    for (int round = 0; round < mostRounds; ++round) {
        bool isAnyTaken = false;
        try {
            isAnyTaken = co_await TakeQuests();
        } catch (const Cancelled&) { throw; } catch (const std::exception&) {
            co_return;    // it has said why
        }
        try {
            for (auto category : _achievementsSubsystem->GetClaimableCategories())
                for (auto& reached : _achievementsSubsystem->GetAchievementsByCategory(category))
                    if (reached.isClaimable())
                        isAnyTaken = true, co_await _achievementsSubsystem->ClaimAchievement(reached);
        } catch (const Cancelled&) { throw; } catch (const std::exception&) {
            player::playerMessages().ShowErrorMessage(std::current_exception());
            co_return;
        }
        // Noted before the claiming, which may leave no claimable level behind to tell that there
        // was one.
        if (_seasonSubsystem->seasonPass().GetClaimableLevel()) isAnyTaken = true;
        co_await TakeSeasonRewards();
        // A level still claimable at this point means that a claim was refused, and another round
        // would only run into the same refusal.
        if (!isAnyTaken || _seasonSubsystem->seasonPass().GetClaimableLevel()) co_return;
        try {
            // Loaded anew so that the next round sees what this one has made claimable.
            co_await _questSubsystem->LoadData(true);
            co_await _achievementsSubsystem->LoadData(true);
        } catch (const Cancelled&) { throw; } catch (const std::exception&) {
            co_return;    // what is left waits for the next press
        }
    }
}

// A failure is shown and ends here, so TakeGifts() still goes on to the quests; only a
// cancellation passes through. A failed claim also skips the refresh.
Task<> NextStarController::TakeTrialRewards() {
    auto trial = _beginnersTrialSubsystem;
    bool isAnyTaken = false;
    try {
        // The list is asked for again at each step, as it may have changed while a claim was
        // awaited.
        for (int index = 0; index < int(trial->Rewards().size()); ++index)
            if (trial->Rewards()[std::size_t(index)].state == wire::RewardClaimState::Claimable)
                isAnyTaken = true, co_await trial->Claim(index);
        if (isAnyTaken) co_await trial->Refresh();
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
    }
}

// Repeats each interval until a pass finds nothing new, because completing quests can make a
// further one claimable: a first pass takes two, a second the one that follows from them, a third
// finds none and ends it. Errors are left to TakeGifts().
Task<bool> NextStarController::TakeQuests() {
    std::set<std::string> taken;
    for (auto interval : {quests::QuestInterval::Daily, quests::QuestInterval::Weekly})
        for (bool isNew = true; isNew;) {
            isNew = false;
            for (auto& quest : _questSubsystem->GetQuests(interval))
                if (quest.IsClaimable() && taken.insert(quest.id).second)
                    isNew = true, co_await _questSubsystem->CompleteQuest(quest);
        }
    co_return !taken.empty();
}

Task<> NextStarController::TakeSeasonRewards() {
    co_await scope.join();
    // A reference, so that the questions after each claim see the pass as it then is.
    auto& pass = _seasonSubsystem->seasonPass();
    for (auto level = pass.GetClaimableLevel(); level;) {
        const bool isFree = level->freeSlot.state == seasons::SlotState::Claimable;
        co_await _seasonSubsystem->ClaimSlotReward(isFree ? level->freeSlot : level->premiumSlot);
        const auto next = pass.GetClaimableLevel();
        // The same level with the same slot still open means that the claim changed nothing. After
        // the free slot of level 4, its premium slot is progress and the loop goes on; the free
        // slot of level 4 once more is a refusal, and without this test it would be claimed
        // endlessly.
        const bool wasRefused =
            next && next->level == level->level && isFree == (next->freeSlot.state == seasons::SlotState::Claimable);
        if (wasRefused) co_return;    // it has said why
        level = next;
    }
}

// ---- what opens next
void OpeningController::Created() { _eventHub->OnProfileRefreshed.add(this, &OpeningController::Init); }
Task<> OpeningController::Start() {
    Init();
    co_return;
}

// Picks one of the listed ways: the first that has just opened, else the one still away that opens
// soonest. Before the lessons, or when none is left, the object is hidden.
void OpeningController::Init() {
    auto* hub = findAbove<MainMenuController>();
    const int fought = _profileSubsystem->profile().matchesPlayed;
    const QuietStart* next = nullptr;
    auto isLater = [](const QuietStart& one, const QuietStart& other) {
        auto isGated = [](auto& it) { return it.template find<RankGate>() != nullptr; };    // ranks take longer
        // Pairs compare their first part first, so any way with a rank gate counts as later than
        // one without: 12 matches go before a gate with 3. Among equals the way found first stays.
        return std::pair(isGated(one), one.matches()) > std::pair(isGated(other), other.matches());
    };
    if (hub && KnowsHowToPlay(_profileSubsystem->profile()))
        for (auto* way : hub->object().findAllBelow<QuietStart>()) {
            if (!Contains(_entries, way->object().name())) continue;
            if (way->HasJustOpened()) {
                next = way;
                break;
            }
            if (way->IsAway() && (!next || isLater(*next, *way))) next = way;
        }
    SetActiveSafe(&object(), next);
    if (!next) return;
    // Picture and name are borrowed from the way itself, so each one listed in _entries needs a
    // Face with an Icon and a Label under it.
    auto& face = *next->object().child("Face");
    _icon->setSprite(face.at("Icon")->find<Image>()->sprite());
    auto* gate = next->find<RankGate>();
    // With 8 matches needed and 5 fought it says 3; at least 1 where the count is already reached.
    const int left = std::max(next->matches() - fought, 1);
    _when->SetSubstitution("{what}", face.at("Label")->find<Text>()->string());
    _when->SetSubstitution("{amount}", std::to_string(left));
    if (gate) _when->SetSubstitution("{rank}", gate->Reason());
    // Having just opened goes before the gate, and the gate before the number of matches.
    _when->SetRef(next->HasJustOpened() ? _isOpen : gate ? _fromRank : left > 1 ? _afterMatches : _afterNext);
}

// ---- the next skill
void NextSkillController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &NextSkillController::Init);
    _armorySubsystem->OnValidate.add(this, &NextSkillController::Init);
    auto init = [this](const auto&) { Init(); };
    _heroesSubsystem->OnHeroLevelUp.add(this, init);
    _heroesSubsystem->OnRunestonesApplied.add(this, init);
    // Hero and skill are filled in as finished strings, so another language needs them fetched
    // again.
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this, init);
    Init();
}

void NextSkillController::Init() {
    const float shown = Application::current().get<armory::LastTeaching>().experience;
    std::optional<armory::NextLesson> soonest;
    for (auto& pawn : _armorySubsystem->GetPawns(wire::ArmoryType::Ranked))
        if (pawn.isCore)
            armory::NextLesson::Choose(soonest, armory::NextLesson::Of(_heroesSubsystem->GetHeroById(pawn.heroId),
                                                                       shown > 0 ? shown : _experience));
    // The limit itself still counts: with 6, a skill six matches away is shown and one seven away
    // is not.
    const bool isNear = soonest && soonest->matches <= _nearMatches;
    SetActiveSafe(&object(), isNear);
    if (!isNear) return;
    _when->SetSubstitution("{amount}", std::to_string(soonest->matches));
    _when->SetSubstitution("{hero}", _heroesSubsystem->GetHeroName(*soonest->hero));
    if (auto* look = _skillsConfig->GetAppearance(soonest->skill)) {
        _icon->setSprite(look->icon);
        _when->SetSubstitution("{skill}", look->name.GetValue());
    }
    _when->SetRef(soonest->matches > 1 ? _after : _next);
}

// ---- the next rank
void NextRankController::Created() {
    // Worked out once, on creation, with no event to rerun it. The object goes when the next rank
    // lacks either its entry in the server's table or its appearance, as after the last one.
    auto& profile = _profileSubsystem->profile();
    const auto next = Rank(int(profile.currentRank) + 1);
    auto* stars = _configSubsystem->server().rankInformation.find(next);
    auto look = _ranksConfig->GetAppearance(next);
    SetActiveSafe(&object(), stars && look);
    if (!stars || !look) return;
    const int missing = std::max(stars->minStars - profile.rankingStars, 1);
    _icon->Init(next);
    _way->SetSubstitution("{amount}", std::to_string(missing));
    _way->SetSubstitution("{rank}", look->name);
    _way->SetRef(missing > 1 ? _starsLeft : _oneStarLeft);
}

// ---- what is nearly there
void NearestController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &NearestController::Init);
    _questSubsystem->OnQuestsLoaded.add(this, &NearestController::Init);
    _achievementsSubsystem->OnAchievementsLoaded.add(this, &NearestController::Init);
    _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(this, &NearestController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &NearestController::Init);
    // Title and numbers are set as finished text, formatted for the language of the moment, so a
    // new one has to redo them.
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this,
                                                                       [this](Ref<localization::Locale>) { Init(); });
    Init();
}

// Answers with the first thing found: a login reward, then a quest, daily before weekly, then an
// achievement. A quest has no reward of its own here and is shown as the season points it brings.
std::optional<wire::RewardDefinition> NearestController::Waiting() const {
    for (auto& day : _rewardsSubsystem->GetDailyLoginRewards())
        if (day.state == wire::RewardClaimState::Claimable) return day;
    for (auto interval : {quests::QuestInterval::Daily, quests::QuestInterval::Weekly})
        for (auto& quest : _questSubsystem->GetQuests(interval))
            if (quest.IsClaimable()) return wire::RewardDefinition{wire::RewardType::SeasonPassXp, quest.points, {}};
    if (auto reached = _achievementsSubsystem->FirstClaimable(); reached && !reached->rewards.empty())
        return reached->rewards.front();
    return {};
}

// Has two faces: something ready to be taken, with its reward, or else a running quest with its
// bar. What is ready is shown however few matches were fought; the threshold _matches holds back
// only the quest.
void NearestController::Init() {
    const auto waiting = Waiting();
    for (auto* one : {&_reward->object(), _ready.get()}) SetActiveSafe(one, waiting.has_value());
    for (auto& one : {_sign, _way}) SetActiveSafe(one, !waiting);
    if (waiting) {
        _reward->Init(*waiting);
        _name->setText(_reward->GetName());
        return SetActiveSafe(&object(), true);
    }
    std::vector<quests::Quest> open;
    for (auto interval : {quests::QuestInterval::Daily, quests::QuestInterval::Weekly})
        for (auto& quest : _questSubsystem->GetQuests(interval))
            if (!_questSubsystem->QuestIsTopLevel(interval, quest)) open.push_back(quest);
    std::erase_if(open, [](auto& quest) { return !quest.IsRunning(); });
    auto isOfChests = [](auto& quest) { return nameOf(quest.group).starts_with("OpenChest"); };
    // Chest quests give way only to others: beside any other quest they are dropped, but if there
    // are none but them they stay, so the hint doesn't go empty.
    if (!std::ranges::all_of(open, isOfChests)) std::erase_if(open, isOfChests);    // the hub leads to them anyway
    auto* nearest = quests::Nearest(open);
    const bool isShown = nearest && _profileSubsystem->profile().matchesPlayed >= _matches;
    SetActiveSafe(&object(), isShown);
    if (!isShown) return;
    _name->setText(_questLocalizationConfig->GetTitle(nearest->group));
    _progress->setText(fmt::format("{}/{}", culture().format(nearest->completion, "N0"),
                                   culture().format(nearest->maxCompletion, "N0")));
    _bar->setValue(quests::Share(*nearest));
}

// ---- marks
void HubMark::Created() {
    auto* marks = findAbove<HubMarks>();
    if (marks) marks->Add(*this);
    // Alone it is loud at once; under a HubMarks it begins quiet and waits for the next
    // LateUpdate() to choose.
    SpeakUp(!marks);
}
// Only notes the change, also when the mark is disabled. The choice falls in LateUpdate(), so
// several marks that change in one frame cost one pass.
void HubMark::Enabled() {
    if (auto* marks = findAbove<HubMarks>()) marks->Changed();
}
void HubMark::SpeakUp(bool isLoud) {
    SetActiveSafe(_loud, isLoud);
    SetActiveSafe(_quiet, !isLoud);
}

// Keeps the list ascending by worth, which LateUpdate() relies on to reach the most urgent mark
// first. Added to 10, 50 and 100, another 50 lands before the 100, behind its equal. Marks aren't
// taken out again, so a reference is tested before it is used.
void HubMarks::Add(HubMark& mark) {
    auto isWorthLess = [&](auto& other) { return other && other->worth() > mark.worth(); };
    _marks.insert(std::ranges::find_if(_marks, isWorthLess), &mark);
}
void HubMarks::LateUpdate() {
    const bool isLeading = _next && _next->Leads();
    // The exchange stands first so that it runs every frame and _wasLeading stays current, even
    // when the list is stale anyway.
    if (std::exchange(_wasLeading, isLeading) == isLeading && !_isStale) return;
    _isStale = false;
    auto* menu = find<HubMenu>();
    auto waits = [](auto& mark) { return mark && mark->object().isActive(); };
    auto isFolded = [menu](auto& mark) { return menu && menu->Holds(*mark); };
    if (menu)
        SetActiveSafe(&menu->mark(),
                      std::ranges::any_of(_marks, [&](auto& mark) { return waits(mark) && isFolded(mark); }));
    // Starts as taken while the main hint leads somewhere, which leaves every waiting mark quiet.
    bool isTaken = isLeading;
    for (auto& mark : _marks)
        if (waits(mark)) mark->SpeakUp(!isFolded(mark) && !std::exchange(isTaken, true));
}

// ---- heroes
Task<> HeroReadyBadge::Start() {
    // Takes any number of arguments, so one handler fits events that pass something and those that
    // pass nothing.
    auto init = [this](const auto&...) { Init(); };
    _heroesSubsystem->OnHeroLevelUp.add(this, init);
    _heroesSubsystem->OnRunestonesApplied.add(this, init);
    _eventHub->OnProfileRefreshed.add(this, init);
    Init();
    co_return;
}

void HeroReadyBadge::Init() {
    SetActiveSafe(_badge,
                  std::ranges::any_of(_heroesSubsystem->GetHeroes(), [](auto& it) { return armory::CanLevelUp(*it); }));
}

}
