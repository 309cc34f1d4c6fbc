#include "game/UI/MatchResult/MatchResultExperience.h"

#include "engine/widgets/Interface.h"

namespace tindlewick::results {

COMPONENT(MatchResultExperience, MatchResultContent)

using wire::GameplayPawn;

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
    while (team.size() < teamSize && !bench.empty()) {
        team.push_back(bench.front());
        bench.erase(bench.begin());
    }
    InitHeroes(team, bench);
    MatchResultContent::Init(response);
}

void MatchResultExperience::InitHeroes(const std::vector<GameplayPawn>& team, const std::vector<GameplayPawn>& bench) {
    _heroDisplayList.clear();
    const auto screen = Interface::current().size();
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

Task<> MatchResultExperience::Play() {
    std::vector<IPromise> filling;
    auto* own = resultOf(match().player(), _response);
    for (auto& change : own ? own->heroXPChange : std::vector<wire::HeroXpChange>()) {
        co_await Pause(_heroDelay);
        auto card = std::ranges::find_if(_heroDisplayList, [&](auto& card) {
            auto& hero = card->heroDisplay().hero;
            return hero && hero->id == change.heroId;
        });
        if (card != _heroDisplayList.end() && change.xp > 0) filling.push_back((*card)->AddEXP(change.xp));
    }
    if (!filling.empty()) co_await All(std::move(filling));
    _pulseAnimator->Animate();
}

}
