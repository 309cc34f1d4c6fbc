/*
 * Turns a state into a small map, and the difference between two states into a line of text. Both
 * show a pawn by one letter, a capital for side B; tell finds the same pawn in both states by its
 * id.
 */
#include "tools/simulation/Telling.h"

#include "rules/LegalActions.h"

namespace tindlewick::simulation {
using board::BoardCoordinates;
using rules::MatchState, rules::PawnState;
using wire::Player;
using wire::RequestCode;

std::string draw(const MatchState& state) {
    auto size = state.layout->boardSize;
    // Two rows more than the board's size, so that squares in the two rows after its last can be
    // drawn too.
    std::vector<std::string> rows(std::size_t(size.row + 2), std::string(std::size_t(size.column), '.'));
    auto put = [&](board::BoardCoordinates c, char letter) {
        rows[std::size_t(c.row)][std::size_t(c.column)] = letter;
    };
    for (auto& point : state.capturePoints)
        if (auto c = rules::square(point)) put(*c, "*ab"[int(point.capturedBy)]);
    for (auto& obstacle : state.obstacles)
        put(obstacle.coordinates, obstacle.behaviours.explosive ? 'o' : obstacle.behaviours.destructible ? '+' : '#');
    // Later letters cover earlier ones: a pawn hides a ghost, and both hide an obstacle or a
    // capture point on their square.
    for (auto* pawns : {&state.ghosts, &state.pawns})
        for (auto& pawn : *pawns) {
            char letter = "kxmcq?"[int(pawn->type())];
            put(pawn->coordinates, pawn->player() == Player::B ? char(std::toupper(letter)) : letter);
        }
    std::string text;
    for (auto& row : rows) text += row + '\n';
    return text;
}

std::string tell(const MatchState& before, const MatchState& after, const Request& request) {
    auto name = [](const PawnState& pawn) {
        char letter = "kxmcq?"[int(pawn.type())];
        return fmt::format("{}{}", pawn.player() == Player::B ? char(std::toupper(letter)) : letter,
                           pawn.coordinates.ToString());
    };
    auto text =
        fmt::format("  {} ({} left):", enumeratorsOf<RequestCode>().name(int(request.code)), after.staminaPoints);
    // One change is told for a pawn, falling before moving before being hurt: who moved and lost
    // hitpoints too is told as moved.
    for (auto& pawn : before.pawns) {
        auto* then = after.pawn(pawn->id);
        if (!then) text += fmt::format(" {} falls", name(*pawn));
        else if (then->coordinates != pawn->coordinates)
            text += fmt::format(" {} to {}", name(*pawn), then->coordinates.ToString());
        else if (then->hitpoints != pawn->hitpoints)
            text += fmt::format(" {} {} -> {}", name(*pawn), pawn->hitpoints, then->hitpoints);
        // Who could act before and no longer can is taken for the one who did it.
        if (then && !canAct(*then) && canAct(*pawn)) text += fmt::format(" by {}", name(*pawn));
    }
    return text + '\n';
}

}
