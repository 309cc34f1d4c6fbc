// What matches leave behind.
#include "tools/bench/Bench.h"

#include "engine/base/Screen.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "tools/simulation/Asking.h"

namespace tindlewick::bench {
namespace {

using scenes::Level, scenes::LevelController;

/// Two players at one device, one match after the other: from the loading of the arena to the result.
class Evening {
public:
    Evening() {
        openAssets();
        _application.log().setSink([](const LogLine&) {});
        _application.get<Screen>().size = {640, 360};
        _application.get<Scenes>().create("Start");
        for (auto* service : {"Start/Levels", "Start/Project"})
            _application.get<Scenes>().keep(*Instantiate(library().get(service)));
    }

    void play() {
        rules::Rules rules{library().single<config::ConfigSubsystem>().gameplay(), _chance};
        Ref match = _matches.NewMatch(library().asset<match::LocalMatchSettings>("Match/Local"));
        LevelController::Instance()->Load(Level::Vedurev, true);
        until([&] { return match->started(); });
        for (int i = 0; i < 60 || !match->isInPlayingPhase(); ++i) {
            auto legal = rules::legalActions(rules, match::ruledStateOf(*match));
            simulation::ask(*match, legal[std::size_t(_chance.range(0, int(legal.size())))]).forget();
            for (int frame = 0; frame < 5; ++frame) step();
        }
        match->Surrender().forget();
        until([&] { return _application.get<Scenes>().active().find<results::MatchSummaryController>(); });
        LevelController::Instance()->Load(Level::Empty, true);
        until([&] { return LevelController::Instance()->LoadedLevel() == Level::Empty; });
        for (int i = 0; i < 100; ++i) step();
    }

    /// Objects, textures among them; flows; and loaded assets.
    std::vector<double> left() {
        const auto paths = library().paths();
        return {double(Object::count()), double(_application.waitingFlows().size()),
                double(std::ranges::count_if(paths, [](auto& path) { return library().has(path); }))};
    }

private:
    template <class F> void until(F isDone) {
        for (int i = 0; !isDone(); ++i) {
            if (i > 5000) throw std::runtime_error("a match got stuck");
            step();
        }
    }
    void step() { _application.step(0.05); }

    Application _application;
    Entered _here{&_application};
    Random _chance{5};
    match::MatchSubsystem& _matches = library().single<match::MatchSubsystem>();
};

}

// Some objects are made at their first use, in whichever match that is, and a few come and go with the way a match
// ended: the most of the first ten is held against the least of the others.
BENCH("objects, textures, flows and assets that twenty matches heap up", 0) {
    Evening evening;
    evening.play();
    std::vector<double> most(3, 0), least(3, 1e9);
    for (int i = 2; i <= 20; ++i) {
        evening.play();
        const auto left = evening.left();
        for (std::size_t kind = 0; kind < left.size(); ++kind) {
            if (i <= 10) most[kind] = std::max(most[kind], left[kind]);
            if (i > 10) least[kind] = std::min(least[kind], left[kind]);
        }
    }
    double more = 0;
    for (std::size_t kind = 0; kind < most.size(); ++kind) more += std::max(0., least[kind] - most[kind]);
    return more;
}

}
