// The item store of a player who has collected for years.
#include "tools/bench/Bench.h"

#include "engine/base/Json.h"
#include "game/Core/Items/ItemSubsystem.h"

#include <unordered_set>

namespace tindlewick::bench {
namespace {

using items::Filter, items::ItemSubsystem, items::NftType;

constexpr int pageSize = 800, wornItems = 80;

/// A server with nothing but things.
struct Things : wire::IBackend {
    // Each entry is the JSON of an RpcResponse whose data is again JSON text, so a reader has to
    // parse twice. The last entry holds an empty object, for offsets beyond the last item.
    std::vector<std::string> pages;    // as they travel

    Task<> SendMatchState(std::string, wire::RequestCode, wire::MatchRequest) override { co_return; }
    Task<wire::RpcResponse> SendRequest(wire::RpcCode code, std::string data) override {
        if (code != wire::RpcCode::ReadAllItem) co_return wire::RpcResponse{.data = "{}"};
        // Rounds the offset up to a whole page and stops at the last entry. With 5000 items the
        // pages have the indices 0 to 6: offset 4800 gives 5599 / 800 = 6, and offset 5000 gives
        // 5799 / 800 = 7, the empty one. Rounding down would send the last 200 items again.
        auto page = std::size_t(fromJson<wire::ReadAllItemRequest>(data).offset + pageSize - 1) / pageSize;
        co_return fromJson<wire::RpcResponse>(pages[std::min(page, pages.size() - 1)]);
    }
};
// The using declaration lets offer be named from outside. A pointer taken through it is still one
// to a member of Communicator, so it can be called on an object that isn't an Open.
struct Open : communication::Communicator {
    using Communicator::offer;
};

wire::NakamaItem thing(const items::ItemType& type, int number) {
    return {.nft = fmt::format("gear-of-the-isles-{}", number),
            .collection = "gear-of-the-isles",
            .nonce = number,
            .owner = "d0a4ec5e-7a0b-4f0e-9f5e-0a4ec5e7a0b4",
            .type = type.identifier.type,
            .level = type.identifier.level,
            .quality = number % 256};
}

/// A player with so many things of all kinds.
struct Collector {
    explicit Collector(int amount) {
        Entered here(&application);
        openAssets();
        library().single<config::ConfigSubsystem>().Setup();
        auto& communication = library().single<communication::CommunicationSubsystem>();
        communication.Setup();
        store = &library().single<ItemSubsystem>();
        store->Setup();
        auto& types = store->GetItemTypes();
        std::vector<wire::NakamaItem> things;
        for (int i = 0; i < amount; ++i) things.push_back(thing(types[std::size_t(i) * 7 % types.size()], i));
        // For 5000 items the pages start at 0, 800 and so on up to 4800; for 50 there is just one.
        // An amount that is a multiple of 800 gets one more page without items.
        for (std::size_t at = 0; at <= things.size(); at += pageSize) {
            wire::ReadAllItemResponse page;
            for (auto i = at; i < std::min(at + pageSize, things.size()); ++i) page.items.push_back(things[i]);
            answers->pages.push_back(
                toJson(wire::RpcResponse{.data = toJson(page), .dataType = wire::RpcResponseCode::ReadAllItem}));
        }
        answers->pages.push_back(
            toJson(wire::RpcResponse{.data = "{}", .dataType = wire::RpcResponseCode::ReadAllItem}));
        auto offer = &Open::offer;
        (communication.nakama().*offer)(answers);
        // The next line dereferences what it finds without stepping the application first, so
        // loading has to be done when this call returns. Things helps by answering without waiting
        // for anything.
        load();
        for (auto& one : things) all.push_back(*store->GetItemByNFTId(one.nft));
        // Spreads the worn ids evenly: of 5000 things it takes the indices 0, 62, 125 and so on up
        // to 4937. Of 50 things some are taken twice, as 0 * 50 / 80 and 1 * 50 / 80 are both 0.
        for (int i = 0; i < wornItems; ++i) worn.push_back(things[std::size_t(i * amount / wornItems)].nft);
        store->setEquippedItems([this] { return worn; });
    }
    void load() const {
        Entered here(&application);
        store->LoadData().forget();
    }
    void change() {
        Entered here(&application);
        // 31 has no common divisor with 5000 or 50, so each item has its turn before one comes
        // again: with 50 items the indices begin with 31, 12, 43. The copies in this list stay as
        // they were loaded.
        auto& one = all[std::size_t(++_changes * 31) % all.size()];
        auto now = one.nftItem.ToNakamaItem();
        now.quality = _changes % 256;
        library().single<communication::CommunicationSubsystem>().nakama().notifications().OnItemsUpdated(
            {{{wire::UpdateType::Lost, now}, {wire::UpdateType::Received, now}}});
    }

    // Mutable because load is const and still has to enter it. As the first member it is destroyed
    // last, after the others that were set up within it.
    mutable Application application;
    Pin<Things> answers = Create<Things>();
    ItemSubsystem* store = nullptr;
    std::vector<items::Item> all;
    std::vector<std::string> worn;

private:
    int _changes = 0;
};

}

BENCH("5,000 items loaded and found by id and kind, by reading their records", 1.3) {
    Collector player(5000);
    return ratio([&] { player.load(); },
                 [&] {
                     for (auto& page : player.answers->pages)
                         fromJson<wire::ReadAllItemResponse>(fromJson<wire::RpcResponse>(page).data);
                 });
}

BENCH("one item changes among 5,000, by one among 50", 2) {
    Collector rich(5000), poor(50);
    auto change = [](Collector& player) {
        for (int i = 0; i < 1000; ++i) player.change();
    };
    return ratio([&] { change(rich); }, [&] { change(poor); });
}

BENCH("items by class and slot, rarity and level, and what is worn, by a plain loop", 2) {
    Collector player(5000);
    Entered here(&player.application);
    // Weighs one filter against a loop with the same condition. The lists live outside both
    // lambdas, so that what the last runs found can be compared afterwards.
    auto against = [&](const Filter& filter, auto matches) {
        std::vector<items::Item> found, plain;
        auto weight = ratio([&] { found = player.store->GetItemsByFilter(filter); },
                            [&] {
                                // The loop runs many times into the same list; without this the
                                // matches would pile up and the counts below would differ.
                                plain.clear();
                                for (auto& item : player.all)
                                    if (matches(item)) plain.push_back(item);
                            });
        // A filter that finds nothing is an error too, since its time would say nothing about
        // finding.
        if (found.size() != plain.size() || found.empty()) throw std::logic_error("not the same items");
        return weight;
    };
    Filter slot(true), rare(true), worn(true);
    slot.UpdateTypes(items::PawnType::Mage, true).UpdateCategories(items::Category::Head, true);
    rare.UpdateRarities(items::Rarity::Rare, true).UpdateLevels(items::Level::Two, true);
    worn.setIsEquipped(true);
    const std::unordered_set<std::string> wornIds(player.worn.begin(), player.worn.end());
    // The slowest of the three filters counts, so a quick one can't hide a slow one.
    return std::max({against(slot,
                             [](auto& item) {
                                 return item.itemType.pawnType == items::PawnType::Mage
                                        && item.itemType.category == items::Category::Head;
                             }),
                     against(rare,
                             [](auto& item) {
                                 return item.itemType.rarity == items::Rarity::Rare
                                        && item.itemType.identifier.level == items::Level::Two;
                             }),
                     against(worn, [&](auto& item) { return wornIds.contains(item.nftItem.id); })});
}

}
