/*
 * Answers small rule questions by arithmetic on the enum numbers, without any state. Ranks run in
 * threes from 0 with Grandmaster alone at 15, and skills in blocks of a hundred per pawn type, so
 * renumbering either breaks the results here.
 */
#include "protocol/Protocol.h"

namespace tindlewick::wire {
namespace {

constexpr int first = int(Rank::PeasantI), last = int(Rank::Grandmaster);

// Both ends are clamped, so Rank::None gives an empty Completed and a full Uncompleted.
std::vector<Rank> ranks(int from, int to) {
    std::vector<Rank> result;
    for (int rank = std::max(from, first); rank <= std::min(to, last); ++rank) result.push_back(Rank(rank));
    return result;
}

}

bool IsGameplayError(ErrorCode code) {
    // The codes are negative, which turns the bounds round: -9 down to -15 pass.
    return code == ErrorCode::Generic || (code <= ErrorCode::AlreadyMoved && code >= ErrorCode::NotEnoughRange);
}

bool NeedsActionAwait(MatchResultReason reason) {
    return reason == MatchResultReason::KingSlayed || reason == MatchResultReason::LastKnightKilled;
}

PawnType StrongAgainst(PawnType type) {
    switch (type) {
    case PawnType::Knight: return PawnType::Archer;
    case PawnType::Archer: return PawnType::Mage;
    case PawnType::Mage: return PawnType::Knight;
    default: return PawnType::None;
    }
}

PawnType WeakAgainst(PawnType type) {
    switch (type) {
    case PawnType::Knight: return PawnType::Mage;
    case PawnType::Archer: return PawnType::Knight;
    case PawnType::Mage: return PawnType::Archer;
    default: return PawnType::None;
    }
}

Player Opponent(Player player) {
    return player == Player::A ? Player::B : player == Player::B ? Player::A : Player::None;
}

MainRank GetMainRank(Rank rank) {
    int value = int(rank);
    return value < first || value > last ? MainRank::None : MainRank(value / 3 + 1);
}

SubRank GetSubRank(Rank rank) {
    int value = int(rank);
    if (value < first || value > last) return SubRank::None;
    // Grandmaster would come out as I, since 15 % 3 + 1 is 1.
    return rank == Rank::Grandmaster ? SubRank::III : SubRank(value % 3 + 1);
}

std::vector<Rank> Completed(Rank current) { return ranks(first, int(current)); }
std::vector<Rank> Uncompleted(Rank current) { return ranks(int(current) + 1, last); }

bool IsFor(SkillType skill, PawnType type) {
    int block = int(type) * 100;
    // For Mage, 2, the block is 200 to 202.
    return type >= PawnType::Knight && type <= PawnType::Cleric && int(skill) >= block && int(skill) <= block + 2;
}

}
