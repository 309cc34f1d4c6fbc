#include "server/OlderWorlds.h"

#include "engine/base/Files.h"
#include "protocol/Faces.h"
#include "server/Items.h"
#include "server/NewPlayers.h"
#include "server/Rewards.h"

#include <charconv>
#include <cstring>

namespace tindlewick::server {
namespace {

std::uint64_t hashOf(std::string_view text) {
    std::uint64_t hash = 0xCBF29CE484222325 ^ text.size();
    for (; text.size() >= 8; text.remove_prefix(8)) {
        std::uint64_t word;
        std::memcpy(&word, text.data(), 8);
        hash = (hash ^ word) * 0x9E3779B97F4A7C15;
        hash ^= hash >> 32;
    }
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001B3;
    return hash;
}
std::uint64_t firstHashOf(std::string_view text) {
    std::uint64_t hash = 0xCBF29CE484222325;
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001B3;
    return hash;
}

/// "HASH SIZE\n", then SIZE bytes: a line for each document that changed together, its key and its JSON.
struct Block {
    std::string_view body;
    bool isSound = false, isWhole = false;

    explicit Block(std::string_view text) : body(text.substr(std::min(text.find('\n'), text.size() - 1) + 1)) {
        std::uint64_t hash = 0;
        std::size_t size = 0;
        const auto* end = text.data() + text.size();
        const auto read = std::from_chars(text.data(), end, hash, 16);
        if (read.ptr != end) std::from_chars(read.ptr + 1, end, size);
        isWhole = size <= body.size();
        isSound = size == body.size() && (hashOf(body) == hash || firstHashOf(body) == hash);
    }
};

bool isJson(std::string_view text) {
    try {
        return !fromJson<Map<std::string, RawJson>>(std::string(text)).empty();
    } catch (const JsonError&) { return false; }
}

constexpr auto all = [](auto&, auto&) { return true; };

// Chests stood among the locked tokens, nobody had a wallet, no currency was booked, and nothing could be traded.
void toOne(World& world) {
    for (auto& id : world.accounts.ids(all)) {
        auto& account = world.accounts.change(id);
        if (account.profile.wallet.empty()) account.profile.wallet = newWallet(world);
        for (auto& chest : std::exchange(account.profile.lockedBalance, {}))
            addChests(world, id, chest.collection, chest.nonce, chest.balance);
        openBooks(account);
    }
    for (auto& id : world.belongings.ids(all))
        for (auto& item : world.belongings.change(id).items)
            item.nonNft = std::uint32_t(item.type) >> 28 == 0;    // broken: what everybody starts with
}

// Rivals hadn't achieved anything, so that every player seemed to be among the first.
void toTwo(World& world) {
    for (auto& id : world.accounts.ids([](auto&, auto& account) { return account.isRival; })) makeHistory(world, id);
}

// There were no lessons. Whoever has played a match needs none.
void toThree(World& world) {
    for (auto& id : world.accounts.ids([](auto&, auto& account) { return account.profile.matchesPlayed > 0; }))
        world.accounts.change(id).profile.claimedTutorialCompletion = true;
}

// Heroes had no names but those that their players gave them.
void toFour(World& world) {
    for (auto& id : world.belongings.ids(all)) {
        auto& has = world.belongings.change(id);
        for (auto& hero : has.heroes)
            if (hero.name.empty()) hero.name = nameForHero(world, has, hero.type);
    }
}

// There were three faces of each class. Who looks like an elder of his army gets a new id, and with it another face.
void toFive(World& world) {
    for (auto& id : world.belongings.ids(all)) {
        auto& has = world.belongings.change(id);
        Belongings elders;
        Map<wire::PawnType, heroes::Likenesses> likenesses;
        for (auto& hero : has.heroes) {
            auto& others = likenesses.slot(hero.type);
            if (!others.isRarest(hero.id)) {
                const auto before = std::exchange(hero.id, idForHero(world, elders, hero.type));
                for (auto& [type, army] : has.armories)
                    for (auto& pawn : army)
                        if (pawn.heroId == before) pawn.heroId = hero.id;
            }
            others.add(hero.id);
            elders.heroes.push_back(hero);
        }
    }
}

// Companions came at a level that they don't have, and nobody saw them.
void toSix(World& world) {
    for (auto& id : world.belongings.ids(all))
        for (auto& item : world.belongings.change(id).items)
            if (world.catalogue().find(item.type, items::Level::None)) item.level = items::Level::None;
}

}

Documents readOlderFile(const std::filesystem::path& dataFile) {
    constexpr std::string_view mark = "\nblock ";
    const auto file = std::filesystem::path(dataFile).replace_extension(".data");
    if (file == dataFile || !std::filesystem::is_regular_file(file)) return {};
    const auto content = readFile(file);
    Map<std::string, std::string> found;
    std::string_view rest = content;
    bool isDamaged = !rest.starts_with(mark);
    while (!rest.empty()) {
        if (rest.starts_with(mark)) rest.remove_prefix(mark.size());
        const auto end = std::min(rest.find(mark), rest.size());
        const Block block(rest.substr(0, end));
        rest.remove_prefix(end);
        if (rest.empty() && !block.isWhole) break;    // the last write didn't end: nobody had an answer to it
        isDamaged |= !block.isSound;
        for (auto body = block.body; !body.empty();) {
            const auto line = body.substr(0, body.find('\n'));
            body.remove_prefix(std::min(line.size() + 1, body.size()));
            const auto space = std::min(line.find(' '), line.size());
            const auto json = line.substr(std::min(space + 1, line.size()));
            if (block.isSound || isJson(json)) found.set(std::string(line.substr(0, space)), std::string(json));
        }
    }
    if (isDamaged) logError("{} was damaged; what could be read of it goes on", file.string());
    Documents documents;
    for (auto& [key, json] : found)
        if (!json.empty()) documents.emplace_back(key, std::move(json));
    return documents;
}

void carryOver(World& world, std::int32_t version) {
    if (version < 1) toOne(world);
    if (version < 2) toTwo(world);
    if (version < 3) toThree(world);
    if (version < 4) toFour(world);
    if (version < 5) toFive(world);
    if (version < 6) toSix(world);
}

}
