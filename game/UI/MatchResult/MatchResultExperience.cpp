/*
 * Shows what the match taught the heroes and lets those who are ready rise. Init sorts the
 * armory's pawns into team and bench and builds their cards. Play fills the cards while the heroes
 * are read from the server, and only then decides whether to offer the level actions or to end by
 * itself. LevelUp trains them all; each trained hero returns through HandleTrained, which sets up
 * his card again and lets LevelGains count up below it. Cards are found by hero id in
 * _heroDisplayList, which has to match what the containers hold.
 */
#include "game/UI/MatchResult/MatchResultExperience.h"

#include "engine/base/Collections.h"
#include "engine/widgets/Interface.h"
#include "game/Kit/Items/Attributes.h"

namespace tindlewick::results {

COMPONENT(LevelGains, Component)
COMPONENT(MatchResultExperience, MatchResultContent)

using wire::GameplayPawn;

// ---- what a level brings ------------------------------------------------------------------------------------------
void LevelGains::Show(const armory::Fitting& grown) {
    auto gains = grown.Gains();
    // Cut before sorting: the order of Gains() decides which are told, the sort only how they are
    // arranged.
    gains.resize(std::min(gains.size(), std::size_t(_most)));
    std::ranges::sort(gains, {}, &armory::Fitting::Gain::attribute);    // the same order below all cards
    _instead->setActive(false);
    _text->object().setActive(true);
    // Off first, so that switching on is a change even if the burst was still active.
    _burst->setActive(false);
    _burst->setActive(true);
    Tell(gains, 0);
    // Shared, because both lambdas outlive this call and have to see the same number.
    auto share = std::make_shared<float>(0.f);
    tweenTo([share] { return *share; }, [this, share, gains](float now) { *share = now, Tell(gains, now); }, 1.f,
            _duration)
        .target(this)
        .ease(Ease::OutCubic);
}

void LevelGains::Tell(const std::vector<armory::Fitting::Gain>& gains, float share) {
    std::string text;
    for (auto& [attribute, before, after] : gains) {
        auto* look = _attributesConfig->GetAppearance(attribute);
        if (!look) continue;
        // Whole numbers are rounded at each step: a gain of 7 at share 0.5 is 3.5 and reads 4. The
        // fine part is only scaled. At share 1 both are the full gain.
        const items::AttributeValue gained{int(std::lround(float(after.whole - before.whole) * share)),
                                           (after.fine - before.fine) * share};
        std::string icon;
        look->image.print(icon);
        text += fmt::format("{}+{} <sprite={}>", text.empty() ? "" : "   ", items::Format(attribute, gained), icon);
    }
    _text->setText(text);
}

// ---- the page -----------------------------------------------------------------------------------------------------

void MatchResultExperience::Init(const wire::MatchResultResponse& response) {
    _response = response;
    auto* own = resultOf(match().player(), response);
    auto hasFought = [&](const GameplayPawn& pawn) {
        return own && std::ranges::any_of(own->heroXPChange, [&](auto& change) {
                   return change.used && change.heroId == pawn.heroId;
               });
    };
    constexpr std::size_t teamSize = 8;
    std::vector<GameplayPawn> team, bench;
    for (auto& pawn : match().GetPlayerInfo(match().player())->armory) (hasFought(pawn) ? team : bench).push_back(pawn);
    // Free places go to the first of the bench: with 5 who fought and 4 who didn't, 3 move up and
    // 1 stays. More than eight who fought all stay in the team.
    while (team.size() < teamSize && !bench.empty()) {
        team.push_back(bench.front());
        bench.erase(bench.begin());
    }
    InitHeroes(team, bench);
    ShowActions(false);
    MatchResultContent::Init(response);
}

bool MatchResultExperience::IsNecessary() const {
    auto* own = resultOf(match().player(), _response);
    return MatchResultContent::IsNecessary() && own
           && std::ranges::any_of(own->heroXPChange, [](auto& change) { return change.xp > 0; });
}

void MatchResultExperience::InitHeroes(const std::vector<GameplayPawn>& team, const std::vector<GameplayPawn>& bench) {
    // Cleared once here, because the three grids below all append to it.
    _heroDisplayList.clear();
    const auto screen = Interface::current().size();
    // 1024 by 768 counts as a tablet, as 768 is above 716.8; 1920 by 1080 doesn't, as 1080 is
    // below 1344. Seven heroes then stand as 4 and 3. Otherwise the second row gets an empty list,
    // which still removes its old cards.
    const bool isTablet = screen.y > 0.7f * screen.x;    // two rows of four
    const auto half = std::ptrdiff_t(isTablet ? (team.size() + 1) / 2 : team.size());
    InitializeGrid(*_teamContainer, *_heroDisplayPrefab, {team.begin(), team.begin() + half});
    InitializeGrid(*_secondTeamContainer, *_heroDisplayPrefab, {team.begin() + half, team.end()});
    _secondTeamContainer->setActive(isTablet);
    InitializeGrid(*_benchContainer, *_benchDisplayPrefab, bench);
    _benchContainer->setActive(!bench.empty());
    _noSupportLabel->object().setActive(bench.empty());
}

void MatchResultExperience::InitializeGrid(SceneObject& container, const SceneObject& card,
                                           const std::vector<GameplayPawn>& pawns) {
    for (auto* old : container.findAllBelow<cards::HeroDisplayController>()) Destroy(&old->object());
    for (auto& pawn : pawns) {
        Ref<cards::HeroDisplayController> display = Instantiate<cards::HeroDisplayController>(card, &container);
        display->Init(pawn, false, cards::HeroDisplaySettings{});
        _heroDisplayList.push_back(display);
    }
}

cards::HeroDisplayController* MatchResultExperience::cardOf(const std::string& heroId) const {
    auto card = std::ranges::find_if(_heroDisplayList, [&](auto& card) {
        auto& hero = card->heroDisplay().hero;
        return hero && hero->id == heroId;
    });
    return card != _heroDisplayList.end() ? card->get() : nullptr;
}

Task<> MatchResultExperience::Play() {
    // Started before the cards fill, so that the request uses the time the animation takes.
    auto reading = ToPromise(ReadHeroes());
    std::vector<IPromise> filling;
    auto* own = resultOf(match().player(), _response);
    for (auto& change : own ? own->heroXPChange : std::vector<wire::HeroXpChange>()) {
        co_await Pause(_heroDelay);
        if (auto* card = cardOf(change.heroId); card && change.xp > 0) filling.push_back(card->AddEXP(change.xp));
    }
    if (!filling.empty()) co_await All(std::move(filling));
    // The patience counts from when the cards are full. If the answer is late, nobody is offered a
    // level and the page waits for the player instead of ending by itself.
    co_await Race({reading, Delay(_patience)});
    ShowActions(reading.IsFinished() && !_training->Learned().empty());
    if (reading.IsFinished() && _training->Learned().empty()) TellNextLevel();
    TellNextSkill();
    _pulseAnimator->Animate();
    if (!reading.IsFinished() || !_training->Learned().empty()) co_return;
    co_await Pause(_stays);    // nobody has to tap away what asks for nothing
    EndContent();
}

// The store has them as they were before the match. Without the server nobody rises here.
Task<> MatchResultExperience::ReadHeroes() {
    co_await scope.join();
    if (match().type() != match::MatchType::Online) co_return;
    try {
        // A failed refresh still finishes the reading, and Play goes on with what the store has.
        // Only a cancellation is passed on.
        co_await _heroesSubsystem->Refresh();
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
    }
}

// As many matches like this one, for the next who rise.
void MatchResultExperience::TellNextLevel() {
    auto* own = resultOf(match().player(), _response);
    std::map<int, std::vector<std::string>> rising;
    for (auto& change : own ? own->heroXPChange : std::vector<wire::HeroXpChange>()) {
        const auto hero = _heroesSubsystem->GetHeroById(change.heroId);
        if (!hero || !hero->definition || hero->isMaxLevel() || change.xp <= 0 || !change.used) continue;
        const auto breakthrough = hero->GetNextBreakthrough();
        if (breakthrough && breakthrough->first == hero->level + 1) continue;    // that takes more than matches
        const float missing = float(hero->GetLevelExperienceRequirement()) - float(hero->exp);
        // Rounded up, as a started match counts whole: 250 missing at 100 a match makes 3. The map
        // is sorted by matches, so its first entry holds those who rise soonest.
        rising[int(std::ceil(missing / float(change.xp)))].push_back(_heroesSubsystem->GetHeroName(*hero));
    }
    if (rising.empty() || rising.begin()->first > _nearMatches) return;
    const auto [matches, heroes] = *rising.begin();
    _title->SetSubstitution("{amount}", std::to_string(matches));
    _title->SetSubstitution("{heroes}", std::to_string(heroes.size()));
    _title->SetSubstitution("{hero}", heroes.front());
    if (heroes.size() > 1) _title->SetRef(matches > 1 ? _afterMatches : _afterNext);
    else if (matches == 1) _title->SetRef(_oneAfterNext);
}

void MatchResultExperience::TellNextSkill() {
    auto* own = resultOf(match().player(), _response);
    std::optional<armory::NextLesson> soonest;
    for (auto& change : own ? own->heroXPChange : std::vector<wire::HeroXpChange>()) {
        const auto hero = _heroesSubsystem->GetHeroById(change.heroId);
        if (!hero || !change.used) continue;
        // At least 1, even for a hero who earned nothing. This state belongs to the application
        // and keeps the value of the last hero who fought.
        Application::current().get<armory::LastTeaching>().experience = std::max(float(change.xp), 1.f);
        armory::NextLesson::Choose(soonest, armory::NextLesson::Of(hero, float(change.xp)));
    }
    // With the default of 6, a skill six matches away is told and one seven away hides the line.
    const bool isNear = soonest && soonest->matches <= _nearLesson;
    SetActiveSafe(&_ahead->object(), isNear);
    if (!isNear) return;
    _ahead->SetSubstitution("{amount}", std::to_string(soonest->matches));
    _ahead->SetSubstitution("{hero}", _heroesSubsystem->GetHeroName(*soonest->hero));
    _ahead->SetSubstitution("{skill}", armory::SkillWithSign(soonest->skill));
    _ahead->SetRef(soonest->matches > 1 ? _skillAfter : _skillNext);
}

// ---- to the next level --------------------------------------------------------------------------------------------
void MatchResultExperience::ShowActions(bool canLevelUp) {
    // Compared before the switch, because only buttons that really change places need Settle;
    // otherwise they would vanish for a moment without reason.
    const bool isChanged = _levelActions->isActiveSelf() != canLevelUp;
    _levelActions->setActive(canLevelUp);
    _continue->setActive(!canLevelUp);
    if (isChanged) Settle().forget();
}

Task<> MatchResultExperience::LevelUp() {
    co_await scope.join();
    auto rising = _rising.take();
    if (!rising) co_return;
    _actionsCanvas->setInteractable(false);
    // Added before the training starts, so that each hero's card can change as his result comes
    // in.
    _training->OnTrained.add(this, [this](const armory::Fitting& grown, int) { HandleTrained(grown); });
    co_await _training->TrainAll();    // a refusal is shown
    _title->SetRef(_strongerText);
    TellNextSkill();
    _actionsCanvas->setInteractable(true);
    // With the level actions gone leavesByTap turns true: once Settle is over, a tap ends the
    // page.
    ShowActions(false);
    _pulseAnimator->Animate();
}

void MatchResultExperience::HandleTrained(const armory::Fitting& grown) {
    auto* card = cardOf(grown.pawn.heroId);
    // The card is set up from the armory's pawn; grown only supplies the id and the gains. If card
    // or pawn is missing, nothing is shown.
    auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(grown.pawn.heroId, wire::ArmoryType::Ranked);
    if (!card || !pawn) return;
    card->Init(*pawn, cards::HeroDisplaySettings{});
    if (auto* gains = card->find<LevelGains>()) gains->Show(grown);
}

}
