// Does a tap mean what is seen? Pawns stand at random all over the board; each in turn is painted black, so that the
// pixels which change are his.
#include "tools/pictures/MatchScene.h"
#include "tools/pictures/Picture.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/TileLook.h"
#include "game/Flow/TurnStates.h"

namespace tindlewick::pictures {
namespace {

graphics::Pixels look() {
    auto& application = Application::current();
    auto& device = application.get<graphics::Device>();
    const bool wasWatched = std::exchange(device.isWatched, true);
    device.startFrame();
    application.step(0);
    device.show();
    device.isWatched = wasWatched;
    return device.read();
}

std::vector<bool> changed(const graphics::Pixels& one, const graphics::Pixels& other) {
    std::vector<bool> pixels(one.rgba.size() / 4);
    for (std::size_t i = 0; i < pixels.size(); ++i)
        for (std::size_t c = 0; c < 3; ++c)
            if (std::abs(int(one.rgba[4 * i + c]) - other.rgba[4 * i + c]) > 6) pixels[i] = true;
    return pixels;
}

std::vector<bool> seenOf(const entities::Pawn& pawn, const graphics::Pixels& usual) {
    std::vector<std::pair<Renderer*, Color>> painted;
    for (auto* renderer : pawn.object().findAllBelow<Renderer>(false)) {
        if (renderer->localBounds().extents.y < 0.02f || !renderer->material().has("_Tint")) continue;
        painted.push_back({renderer, renderer->material().getColor("_Tint")});
        renderer->material().setColor("_Tint", {0, 0, 0, 1});
    }
    auto seen = changed(usual, look());
    for (auto& [renderer, color] : painted) renderer->material().setColor("_Tint", color);
    return seen;
}

struct Share {
    int met = 0, all = 0;
    void add(bool isMet) { met += isMet, ++all; }
    double percent() const { return 100. * met / std::max(1, all); }
};

graphics::Pixels map;

void measure() {
    auto& match = sampleMatch();
    auto& board = sampleBoard();
    auto& chance = Application::current().random();
    library().single<input::InputSubsystem>().Setup();
    library().single<flow::PlanningState>().Enter(nullptr);
    const glm::ivec2 size = Application::current().get<Screen>().size;
    Share figures, squares;
    double least = 100;
    Map<std::string, int> instead;
    for (int position = 0; position < 8; ++position) {
        if (board.selectedPawn) board.selectedPawn->Deselect();
        for (auto* pawn : board.views().Pawns.All()) {
            if (pawn->commander()) continue;
            board::BoardCoordinates to;
            do to = {chance.range(3, 11), chance.range(1, 12)};
            while (!board.GetTile(to) || board.GetTile(to)->pawn() || board.GetTile(to)->obstacle());
            match.state().Reposition(pawn->id(), to, 4);
            pawn->Reposition(board.GetTile(to));
        }
        auto own = board.views().Pawns.For(wire::Player::A);
        std::erase_if(own, [](auto* pawn) { return pawn->commander(); });
        auto* chosen = position % 4 ? own[std::size_t(chance.range(0, int(own.size())))] : nullptr;
        if (chosen) chosen->Select();
        pass(1);

        const auto usual = look();
        map = usual;
        std::vector<bool> taken(usual.rgba.size() / 4);
        auto mark = [&](std::size_t pixel, bool isMet) {
            for (std::size_t c = 0; c < 3; ++c)
                map.rgba[4 * pixel + c] =
                    std::uint8_t((map.rgba[4 * pixel + c] + (c == (isMet ? 1 : 0) ? 255 : 0)) / 2);
        };
        for (auto* pawn : board.views().Pawns.All()) {
            const auto seen = seenOf(*pawn, usual);
            Share own;
            for (int y = 0; y < size.y; ++y)
                for (int x = 0; x < size.x; ++x) {
                    const auto pixel = std::size_t(y * size.x + x);
                    if (!seen[pixel]) continue;
                    for (int i = -2; i <= 2; ++i)
                        if (x + i >= 0 && x + i < size.x) taken[pixel + std::size_t(i + 2) - 2] = true;
                    if (x % 4 || y % 4 || pawn == chosen) continue;
                    auto* meant = board.meantAt(vec2(x, y) + 0.5f);
                    own.add(meant == pawn->tile());
                    mark(pixel, meant == pawn->tile());
                    if (meant != pawn->tile())
                        ++instead.slot(!meant ? "nothing" : meant->pawn() ? "another" : "ground");
                }
            figures.met += own.met, figures.all += own.all;
            if (own.all > 20) least = std::min(least, own.percent());
        }
        if (!chosen) continue;
        const auto& camera = *Camera::main();
        for (auto& way : chosen->navigator().movablePaths()) {
            auto* tile = way.destination() ? board.GetTile(*way.destination()) : nullptr;
            if (!tile || tile->pawn()) continue;
            for (float x = -0.45f; x < 0.5f; x += 0.1f)
                for (float z = -0.45f; z < 0.5f; z += 0.1f) {
                    const vec2 place(camera.worldToScreen(tile->transform().position() + vec3(x, 0, z)));
                    const auto pixel = std::size_t(int(place.y) * size.x + int(place.x));
                    if (pixel >= taken.size() || taken[pixel]) continue;
                    const bool isMet = board.meantAt(place) == tile;
                    squares.add(isMet);
                    mark(pixel, isMet);
                }
        }
    }
    fmt::print("figures {:.1f} % of {} points, the worst one {:.0f} %; squares {:.1f} % of {}\n", figures.percent(),
               figures.all, least, squares.percent(), squares.all);
    for (auto& [what, count] : instead) fmt::print("  instead {} {}\n", what, count);
}

}

/// Green where a tap means what is seen there, red where not.
static const Picture taps("taps", measure, [](const graphics::Pixels&) { return map; });

}
