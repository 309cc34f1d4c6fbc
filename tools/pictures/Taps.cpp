// Does a tap mean what is seen? Pawns stand at random, every other time crowded around the flames; each in turn is
// painted black, so that the pixels which change are his. Whoever wants somebody taps his hat, his face or the middle
// of what is seen of him: those count apart, whatever sign lies there.
#include "tools/pictures/MatchScene.h"
#include "tools/pictures/Picture.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/widgets/Canvas.h"
#include "game/Board/Entities/CapturePoint.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/TileLook.h"
#include "game/Flow/TurnStates.h"

namespace tindlewick::pictures {
namespace {

// Steps by 0 seconds, so that no time passes between pictures that are compared later. isWatched
// gets back its former value once the frame is shown.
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

// Marks a pixel if red, green or blue differs by more than 6: 100 against 106 counts as the same,
// against 107 it does not. Alpha is left out. Both pictures must have the same size.
std::vector<bool> changed(const graphics::Pixels& one, const graphics::Pixels& other) {
    std::vector<bool> pixels(one.rgba.size() / 4);
    for (std::size_t i = 0; i < pixels.size(); ++i)
        for (std::size_t c = 0; c < 3; ++c)
            if (std::abs(int(one.rgba[4 * i + c]) - other.rgba[4 * i + c]) > 6) pixels[i] = true;
    return pixels;
}

// usual has to show the same scene with the same signs, otherwise their difference would pass for
// a part of the pawn. What is hidden behind something does not change and so is not counted.
std::vector<bool> seenOf(const entities::Pawn& pawn, const graphics::Pixels& usual) {
    std::vector<std::pair<Renderer*, Color>> painted;
    for (auto* renderer : pawn.object().findAllBelow<Renderer>(false)) {
        // Flat parts and those without a tint keep their colour, and so do not belong to the
        // figure.
        if (renderer->localBounds().extents.y < 0.02f || !renderer->material().has("_Tint")) continue;
        painted.push_back({renderer, renderer->material().getColor("_Tint")});
        renderer->material().setColor("_Tint", {0, 0, 0, 1});
    }
    auto seen = changed(usual, look());
    // The colours go back before the next pawn is compared with the same usual picture.
    for (auto& [renderer, color] : painted) renderer->material().setColor("_Tint", color);
    return seen;
}

struct Share {
    int met = 0, all = 0;
    void add(bool isMet) { met += isMet, ++all; }
    double percent() const { return 100. * met / std::max(1, all); }
};

/// Where a player would tap to mean him, as far as that can be seen.
std::vector<std::pair<std::string, vec2>> aimsAt(const entities::Pawn& pawn, const std::vector<bool>& seen,
                                                 glm::ivec2 size) {
    std::vector<vec2> places;
    vec2 middle{0};
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            if (seen[std::size_t(y * size.x + x)]) places.push_back(vec2(x, y) + 0.5f), middle += places.back();
    // Fewer than 30 pixels are too little to aim at. This also keeps the search for the nearest
    // from running on an empty list.
    if (places.size() < 30) return {};
    // The mean of what is seen may lie beside it, for instance between two halves with something
    // in front, so an aim moves to the nearest seen pixel.
    auto nearest = [&](vec2 to) {
        return *std::ranges::min_element(places, {}, [&](auto& place) { return glm::distance(place, to); });
    };
    auto at = [&](float height) {
        return vec2(Camera::main()->worldToScreen(pawn.transform().position() + vec3(0, height, 0)));
    };
    // This is 0.15 of height at his feet, measured in pixels, so the limit goes along with the
    // camera. Hat and face become aims if something of him is seen that close to them.
    const float reach = glm::distance(at(0), at(0.15f));
    std::vector<std::pair<std::string, vec2>> aims{{"middle", nearest(middle / float(places.size()))}};
    for (auto [name, height] : {std::pair("hat", 1.6f), std::pair("face", 1.05f)})
        if (const auto found = nearest(at(height)); glm::distance(found, at(height)) < reach)
            aims.emplace_back(name, found);
    return aims;
}

void showSigns(board::Board& board, bool shown) {
    for (auto* canvas : board.object().findAllBelow<Canvas>(false)) canvas->setEnabled(shown);
}

// Starts anew with each position, so the picture at the end is that of the last one.
graphics::Pixels map;

// Mixes half and half: a grey of 100 becomes 50, 177, 50 where the tap was met, and 177, 50, 50
// where it was not.
void mark(std::size_t pixel, bool isMet) {
    for (std::size_t c = 0; c < 3; ++c)
        map.rgba[4 * pixel + c] = std::uint8_t((map.rgba[4 * pixel + c] + (c == (isMet ? 1 : 0) ? 255 : 0)) / 2);
}

void scatterPawns(match::Match& match, board::Board& board, bool isCrowded) {
    auto& chance = Application::current().random();
    auto& flames = board.capturePoints();
    for (auto* pawn : board.views().Pawns.All()) {
        if (pawn->commander()) continue;
        board::BoardCoordinates to;
        do {
            to = {chance.range(3, 11), chance.range(1, 12)};
            // In a do loop, continue goes on to the condition, so a place out in the open is
            // tested like one at the flames.
            if (!isCrowded) continue;
            const auto flame = flames[std::size_t(chance.range(0, int(flames.size())))]->coordinates();
            to = {flame.row + chance.range(-1, 2), flame.column + chance.range(-2, 3)};
        } while (!board.GetTile(to) || board.GetTile(to)->pawn() || board.GetTile(to)->obstacle());
        // Match and view are both moved before the next pawn looks for a free square.
        match.state().Reposition(pawn->id(), to, 4);
        pawn->Reposition(board.GetTile(to));
    }
}

struct Count {
    board::Board& board = sampleBoard();
    glm::ivec2 size = Application::current().get<Screen>().size;
    Share figures, squares;
    double least = 100;                    ///< per cent, of all figures
    Map<std::string, int> instead;         ///< what taps on figures meant
    Map<std::string, Share> aimed[2]{};    ///< with nobody chosen, and with one of his own
    Map<std::string, Share> behind;        ///< the middles of squares to which the chosen one can go, hidden or not

    void addPosition(entities::Pawn* chosen);
    void addFigure(entities::Pawn& pawn, const std::vector<bool>& seen);
    void addSquares(const entities::Pawn& chosen, const std::vector<bool>& taken);
    void print() const;
};

// The signs are off while the figures are measured, for they would cover parts of them, and on
// again, with a moment to pass, before meantAt is asked. The figures are measured first and the
// taps judged afterwards.
void Count::addPosition(entities::Pawn* chosen) {
    map = look();
    showSigns(board, false);
    const auto usual = look();
    std::vector<std::pair<entities::Pawn*, std::vector<bool>>> figuresSeen;
    for (auto* pawn : board.views().Pawns.All()) figuresSeen.emplace_back(pawn, seenOf(*pawn, usual));
    showSigns(board, true);
    pass(0.1);

    std::vector<bool> taken(usual.rgba.size() / 4);    // with two pixels beside it
    for (auto& [pawn, seen] : figuresSeen) {
        // The test against the width keeps the margin from running over into the next row.
        for (std::size_t pixel = 0; pixel < seen.size(); ++pixel)
            for (int x = int(pixel) % size.x, i = -2; seen[pixel] && i <= 2; ++i)
                if (x + i >= 0 && x + i < size.x) taken[std::size_t(int(pixel) + i)] = true;
        // The chosen one hides squares, and so is in taken, but does not count as a target
        // himself.
        if (pawn == chosen) continue;
        for (auto& [name, place] : aimsAt(*pawn, seen, size))
            aimed[chosen != nullptr].slot(name).add(board.meantAt(place) == pawn->tile());
        addFigure(*pawn, seen);
    }
    if (chosen) addSquares(*chosen, taken);
}

void Count::addFigure(entities::Pawn& pawn, const std::vector<bool>& seen) {
    Share own;
    // Steps of four both ways test one pixel in 16.
    for (int y = 0; y < size.y; y += 4)
        for (int x = 0; x < size.x; x += 4) {
            const auto pixel = std::size_t(y * size.x + x);
            if (!seen[pixel]) continue;
            auto* meant = board.meantAt(vec2(x, y) + 0.5f);
            own.add(meant == pawn.tile());
            mark(pixel, meant == pawn.tile());
            if (meant != pawn.tile()) ++instead.slot(!meant ? "nothing" : meant->pawn() ? "another" : "ground");
        }
    figures.met += own.met, figures.all += own.all;
    // With 20 points or fewer a single miss weighs too much for a worst case; they still count in
    // figures.
    if (own.all > 20) least = std::min(least, own.percent());
}

void Count::addSquares(const entities::Pawn& chosen, const std::vector<bool>& taken) {
    for (auto& way : chosen.navigator().movablePaths()) {
        auto* tile = way.destination() ? board.GetTile(*way.destination()) : nullptr;
        if (!tile || tile->pawn()) continue;
        // A pawn on the square before this one may hide its middle. These five points count even
        // then, unlike the ones below.
        if (auto* before = board.GetBefore(*tile); before && before->pawn()) {
            auto* pawn = before->pawn();
            auto& share = behind.slot(pawn == &chosen ? "himself" : pawn->isPlayerOwned() ? "a friend" : "an enemy");
            for (vec3 aside : {vec3(0), vec3(0.15f, 0, 0), vec3(-0.15f, 0, 0), vec3(0, 0, 0.15f), vec3(0, 0, -0.15f)})
                share.add(board.meantAt(vec2(Camera::main()->worldToScreen(tile->transform().position() + aside)))
                          == tile);
        }
        // Ten steps each way, from -0.45 to 0.45, give up to 100 points of a square. Those on a
        // figure or beyond the end of the picture are left out.
        for (float x = -0.45f; x < 0.5f; x += 0.1f)
            for (float z = -0.45f; z < 0.5f; z += 0.1f) {
                const vec2 place(Camera::main()->worldToScreen(tile->transform().position() + vec3(x, 0, z)));
                const auto pixel = std::size_t(int(place.y) * size.x + int(place.x));
                if (pixel >= taken.size() || taken[pixel]) continue;
                const bool isMet = board.meantAt(place) == tile;
                squares.add(isMet);
                mark(pixel, isMet);
            }
    }
}

void Count::print() const {
    fmt::print("figures {:.1f} % of {} points, the worst one {:.0f} %; squares {:.1f} % of {}\n", figures.percent(),
               figures.all, least, squares.percent(), squares.all);
    for (int i = 0; i < 2; ++i)
        for (auto& [name, share] : aimed[i])
            fmt::print("  {:6} {:5.1f} % of {}, {}\n", name, share.percent(), share.all,
                       i ? "one chosen" : "none chosen");
    for (auto& [who, share] : behind)
        fmt::print("  middles of squares behind {} {:.1f} % of {}\n", who, share.percent(), share.all);
    for (auto& [what, count] : instead) fmt::print("  instead {} {}\n", what, count);
}

void measure() {
    auto& match = sampleMatch();
    auto& board = sampleBoard();
    library().single<input::InputSubsystem>().Setup();
    library().single<flow::PlanningState>().Enter(nullptr);
    Count count;
    // Odd positions are crowded, and 0, 4 and 8 have nobody chosen. Those three are even, so what
    // is printed as "none chosen" comes from pawns scattered over the board.
    for (int position = 0; position < 12; ++position) {
        if (board.selectedPawn) board.selectedPawn->Deselect();
        scatterPawns(match, board, position % 2);
        auto own = board.views().Pawns.For(wire::Player::A);
        std::erase_if(own, [](auto* pawn) { return pawn->commander(); });
        auto* chosen =
            position % 4 ? own[std::size_t(Application::current().random().range(0, int(own.size())))] : nullptr;
        if (chosen) chosen->Select();
        pass(1);
        count.addPosition(chosen);
    }
    count.print();
}

}

/// Green where a tap means what is seen there, red where not.
static const Picture taps("taps", measure, [](const graphics::Pixels&) { return map; });

}
