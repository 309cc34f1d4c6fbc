/*
 * Lets players page through the market's offers, look at one, offer an item or a chest, and buy or
 * cancel. Offering, buying and cancelling don't touch the offers here: they describe the change in
 * a PendingEffect and return the transaction that startTransaction began. Reading, buying and
 * cancelling a single offer go through openOffer, which refuses those that are held.
 */
#include "server/Market.h"

#include "server/Functions.h"
#include "server/Items.h"
#include "server/Transactions.h"
#include "server/functions/Pages.h"

namespace tindlewick::server {
namespace {

using wire::ErrorCode, wire::NakamaTransactionType, wire::NotificationType;

// The cursor is the latest offer shown: others may come and go between two pages.
wire::ReadAllOfferResponse ReadAllOffer(Call& call, const wire::ReadAllRequest& request) {
    // A missing cursor, or one that isn't a number, becomes 0.
    std::int64_t after = std::strtoll(request.cursor.value_or("").c_str(), nullptr, 10);
    auto most = std::size_t(std::clamp(request.amount, 1, longestPage));
    wire::ReadAllOfferResponse answer;
    call.world.offers.each([&](auto&, auto& offer) {
        if (offer.offer.id <= after) return;
        // The cursor is set only when another offer turns up after a full page. With amount 2 and
        // offers 4, 7 and 9, the page holds 4 and 7 and the cursor is 7; without offer 9 there
        // would be none.
        if (answer.offers.size() == most) {
            answer.cursor = std::to_string(answer.offers.back().id);
            return;
        }
        answer.offers.push_back(offer.offer);
        if (!offer.goods.sockets.empty()) answer.sockets.set(offer.offer.nftId(), offer.goods.sockets.begin()->second);
        std::ranges::copy(offer.goods.gems, std::back_inserter(answer.socketedGems));
    });
    return answer;
}

// An offer with a non-empty heldBy counts as gone, just like one that doesn't exist. The reference
// leads into the world's own offers.
const MarketOffer& openOffer(Call& call, const std::string& id) {
    auto* offer = call.world.offers.find(id);
    if (!offer || !offer->heldBy.empty()) throw Refusal(ErrorCode::Generic, "This offer is gone");
    return *offer;
}
wire::ReadOfferResponse ReadOffer(Call& call, const wire::IdRequest& request) {
    return asTold(openOffer(call, request.id));
}

wire::PendingTransactionResponse CreateOfferUser(Call& call, const wire::CreateOfferUserRequest& request) {
    PendingEffect effect{.notification = NotificationType::CreateOffer};
    // The left side must run first: parse fills effect.price, which the comparison then reads.
    if (!BigInteger::parse(request.price, effect.price) || effect.price < call.catalogue().server.minOfferPrice)
        throw Refusal(ErrorCode::Generic, "The price is too low");
    if (!fitsAPurse(effect.price)) throw Refusal(ErrorCode::Generic, "Nobody has that much");
    for (auto& item : call.mine().items)
        if (item.collection == request.collection && std::to_string(item.nonce) == request.nonce) {
            if (item.nonNft) throw Refusal(ErrorCode::InvalidItem, "This item can't be sold");
            effect.taken.push_back(item.nft);
        }
    // Where none of the caller's items has this collection and nonce, the request is taken to mean
    // a chest, and one of that kind is paid in.
    if (effect.taken.empty()) effect.paid.chests = {{request.collection, request.nonce, "", 1}};
    return {startTransaction(call.world, call.userId, NakamaTransactionType::CreateOffer, std::move(effect))};
}

wire::PendingTransactionResponse UpdateOfferUser(Call& call, const wire::UpdateOfferUserRequest& request) {
    auto& offer = openOffer(call, request.id);
    bool isOwn = offer.sellerId == call.userId, isBuying = request.action == wire::UpdateOfferUserAction::Buy;
    // Buying needs another's offer and cancelling needs one's own. Both flags true means buying
    // from oneself, both false means cancelling for someone else. An action other than Buy is
    // treated as cancelling.
    if (isOwn == isBuying)
        throw Refusal(ErrorCode::Generic, isOwn ? "That is your own offer" : "That isn't your offer");
    PendingEffect effect{.notification = NotificationType::CancelOffer, .offer = offer.offer.id};
    if (isBuying) {
        // The buyer sends the price they were shown. It is compared as text, so it must be written
        // just as in the offer.
        if (request.price != offer.offer.price) throw Refusal(ErrorCode::Generic, "The price has changed");
        BigInteger::parse(offer.offer.price, effect.paid.zelt);
        effect.notification = NotificationType::BuyOffer;
    }
    return {startTransaction(call.world, call.userId,
                             isBuying ? NakamaTransactionType::BuyOffer : NakamaTransactionType::CancelOffer,
                             std::move(effect))};
}

}

void Functions::addMarket() {
    add(Code::ReadAllOffer, ReadAllOffer, wire::RpcResponseCode::ReadAllOffer);
    add(Code::ReadOffer, ReadOffer);
    add(Code::CreateOfferUser, CreateOfferUser);
    add(Code::UpdateOfferUser, UpdateOfferUser);
}

}
