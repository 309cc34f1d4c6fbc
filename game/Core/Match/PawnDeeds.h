#pragma once

#include "game/Core/Match/Match.h"

namespace tindlewick::match {

/// What each pawn has done in the running match, as far as this client has seen it: whoever comes back to one knows
/// less.
class PawnDeeds {
public:
    struct Deed {
        int damage = 0, healed = 0, felled = 0;
        /// Whoever fells most is the best, unless somebody healed a lot.
        int fought() const { return damage + 1000 * felled; }
        int helped() const { return 3 * healed; }
        int worth() const { return fought() + helped(); }
    };
    explicit PawnDeeds(Application&) {}
    void Count(Match& match, const wire::Attack& attack);    ///< before the mirror knows of it: who falls, leaves it
    /// Of that side's own pawns in its armory; none when nobody has done anything.
    std::optional<std::pair<wire::GameplayPawn, Deed>> Best(Match& match, Player side) const;

private:
    std::string _match;
    Map<Guid, Deed> _deeds;
};

}
