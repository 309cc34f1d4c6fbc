/*
 * Holds the market's open offers in _offers and answers questions about them. LoadOffers fills the
 * list from one large read, while HandleOfferUpdated applies single changes and also notes them
 * for a load in progress, which replays them on the fresh list. Both ways use Apply, so an offer
 * that is no longer open disappears. The getters combine _offers with what is pending, and
 * CreateOffer marks the offered thing as pending once the server has answered.
 */
#include "game/Core/Items/ItemSubsystem.h"

#include "engine/base/PerfTimer.h"

namespace tindlewick::items {

namespace {

constexpr int offersPerPage = 500;

// The result follows the order of the gems, not of the sockets.
std::vector<NFTItem> gemsIn(const std::vector<std::string>& sockets, const std::vector<wire::NakamaItem>& gems) {
    std::vector<NFTItem> found;
    for (auto& gem : gems)
        if (std::ranges::find(sockets, gem.nft) != sockets.end()) found.push_back(NFTItem::From(gem));
    return found;
}

}

// The whole market is read once, until it comes, and then follows what the server tells.
Task<> ItemSubsystem::LoadOffers() {
    co_await _signedIn.join();
    co_await _loadingOffers.newest();
    // Listening begins before the first read, so that updates arriving while it is awaited are not
    // lost.
    auto heard = listen();
    communication::RPC::AllOffers market;
    std::size_t updates;
    // A failed read is logged and tried again after a pause, with no limit on the attempts.
    for (communication::GrowingPause pause;; co_await pause.next()) try {
            auto timer = PerfTimer::WithLog("ReadAllOffer");
            // Counted anew for each attempt, because the answer is taken to contain what was heard
            // before it was asked for. With 3 updates noted at the start of the read and 5 at its
            // end, the last 2 are replayed.
            updates = heard->offers.size();
            market = co_await rpc().ReadAllOffer(offersPerPage);
            break;
        } catch (const std::exception&) { logFailure(std::current_exception()); }

    // The pointers lead into market.socketedGems, so market must stay unchanged while this map is
    // in use.
    std::unordered_map<std::string, const wire::NakamaItem*> gems;
    for (auto& gem : market.socketedGems) gems.emplace(gem.nft, &gem);
    // Cleared after the last co_await, so the old offers stay readable during the read and the
    // rebuilding is not suspended halfway.
    _offers.clear();
    for (auto& offer : market.offers) {
        if (offer.status != wire::OfferStatus::Open) continue;
        auto* sockets = market.sockets.find(offer.nftId());
        std::vector<NFTItem> socketed;
        // An id without a known gem is skipped here but stays in the list of sockets given to the
        // offer.
        if (sockets)
            for (auto& id : *sockets)
                if (auto gem = gems.find(id); gem != gems.end()) socketed.push_back(NFTItem::From(*gem->second));
        auto made = Offer::From(offer, sockets ? *sockets : std::vector<std::string>{}, std::move(socketed));
        _offers.put(made.id, made.nftItem.identifier, made);
    }
    // Replayed in the order heard, so the last update of an offer wins over both the read and
    // earlier updates.
    for (auto& update : heard->offers | std::views::drop(updates)) Apply(update);
    _offersLoaded = true;
    OnOffersLoaded();
}

void ItemSubsystem::HandleOfferUpdated(const wire::ReadOfferResponse& response) {
    // Applying at once keeps the present list current; the note is for the list that will replace
    // it.
    if (auto loading = _heard.lock()) loading->offers.push_back(response);
    Apply(response);
    _pendingOffers.remove(response.offer.id);
    OnOffersUpdated();
}

void ItemSubsystem::Apply(const wire::ReadOfferResponse& response) {
    auto& [offer, sockets, gems] = response;
    // Erasing first makes this a replacement, and makes applying the same update twice harmless,
    // as happens during a load.
    _offers.erase(offer.id);
    if (offer.status != wire::OfferStatus::Open) return;
    auto made = Offer::From(offer, sockets, gemsIn(sockets, gems));
    _offers.put(made.id, made.nftItem.identifier, made);
}

// ---- reading -----------------------------------------------------------------------------------------------------

std::vector<Offer> ItemSubsystem::GetOffersByIdentifier(ItemTypeIdentifier identifier, bool includePending) const {
    std::vector<Offer> found;
    for (auto& offer : _offers.of(identifier))
        if (includePending || !OfferIsPending(offer.id)) found.push_back(offer);
    return found;
}

std::vector<Offer> ItemSubsystem::GetOwnOffers() const {
    std::vector<Offer> found;
    _offers.each([&](const Offer& offer) {
        if (OfferIsOwnOffer(offer) && !OfferIsPending(offer.id)) found.push_back(offer);
    });
    return found;
}

std::vector<Offer> ItemSubsystem::GetOwnOffersByFilter(const Filter& filter) const {
    auto offers = GetOwnOffers();
    std::erase_if(offers, [&](auto& offer) {
        auto type = GetItemTypeByIdentifier(offer.nftItem.identifier);
        // Offers of a kind missing from the catalogue are dropped, since the filter needs the
        // type.
        return !type || !filter.matches(*type);
    });
    return offers;
}

// Own offers count too. Prices of 50, 40 and a pending 30 give 40; with nothing left the result is
// a default BigInteger.
BigInteger ItemSubsystem::GetMinimumOfferPriceByIdentifier(ItemTypeIdentifier identifier) const {
    std::optional<BigInteger> lowest;
    for (auto& offer : _offers.of(identifier))
        if (!OfferIsPending(offer.id) && (!lowest || offer.price < *lowest)) lowest = offer.price;
    return lowest.value_or(BigInteger());
}

bool ItemSubsystem::OfferIsOwnOffer(const Offer& offer) const {
    // Without the first test an offer lacking a seller would count as own while the wallet is
    // empty.
    return !offer.seller.empty() && offer.seller == _profileSubsystem->profile().wallet;
}

Task<ItemSubsystem::TransactionId> ItemSubsystem::CreateOffer(NFTItem thing, BigInteger price) {
    auto transaction = co_await Ask(rpc().CreateOffer(thing.collection, thing.nonce, price.text()));
    // Reached after the answer has come; if the request throws, nothing is marked as pending.
    AddPendingItems({thing.id}, transaction, true);
    co_return transaction;
}

}
