/*
 * Lets the player type a price for one item, compares it with the offers of others, and creates
 * the offer. Prices are whole numbers in the token's smallest unit, while the field shows fewer
 * decimal places; price() converts from one to the other. Each edit goes through OnPriceChanged,
 * which rewrites the text, sets the sell button and calls ShowOffers. That also runs when offers
 * arrive, so it must cope with a missing item or price.
 */
#include "game/UI/Inventory/SellItem.h"

#include "engine/base/Numbers.h"
#include "engine/base/Percent.h"

namespace tindlewick::inventory {

COMPONENT(InventorySellItemController, Component)

using items::ItemView;

// Unlike std::isdigit this ignores the locale and is defined for negative char values.
static bool isDigit(char c) { return c >= '0' && c <= '9'; }
// Separators vanish too: "1,234.50" becomes "123450", counted in units of the last place shown.
static std::string digitsOf(std::string text) {
    std::erase_if(text, [](char c) { return !isDigit(c); });
    return text;
}

void InventorySellItemController::Created() {
    _priceText->onValueChanged.add(this, &InventorySellItemController::OnPriceChanged);
    _itemSubsystem->OnOffersLoaded.add(this, &InventorySellItemController::ShowOffers);
    _itemSubsystem->OnOffersUpdated.add(this, &InventorySellItemController::ShowOffers);
}

Promise<player::PopupResult> InventorySellItemController::Open(const ItemView& itemToSell) {
    _itemView = Create<ItemView>(itemToSell.item);
    _item->Init(_itemView);
    // Nobody waits for the offers here; OnOffersLoaded calls ShowOffers once more when they are
    // there.
    if (!_itemSubsystem->OffersLoaded()) _itemSubsystem->LoadOffers().forget();
    _sellButton->setInteractable(false);
    auto& server = _configSubsystem->server();
    _leastPrice->SetText(server.minOfferPrice);
    _priceText->setText(ToFixed(itemToSell.price, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay));
    ShowOffers();
    return find<popups::Popup>()->Show();
}

// ---- the price ---------------------------------------------------------------------------------------------------
std::optional<BigInteger> InventorySellItemController::price() const {
    BigInteger typed;
    const auto digits = digitsOf(_priceText->text());
    if (digits.empty() || !BigInteger::parse(digits, typed)) return {};
    auto& server = _configSubsystem->server();
    // With 2 places shown out of 6, "1.50" is read as 150 and multiplied by ten four times, which
    // gives 1500000.
    for (int places = server.tokenDecimalPlacesDisplay; places < server.tokenDecimalPlaces; ++places)
        typed = typed * BigInteger(10);
    return typed;
}

// Digits fill the number from the right, as on a till: 5 is 0.05. The caret keeps as many of them behind it.
void InventorySellItemController::OnPriceChanged(std::string value) {
    BigInteger typed;
    const auto digits = digitsOf(value);
    if (digits.empty() || !BigInteger::parse(digits, typed)) return _sellButton->setInteractable(false);
    auto behind = std::ranges::count_if(std::string_view(value).substr(_priceText->caret()), isDigit);
    const int places = _configSubsystem->server().tokenDecimalPlacesDisplay;
    // Silently, or the rewritten text would call this method again.
    _priceText->setTextSilently(ToFixed(typed, places, places));
    auto& text = _priceText->text();
    auto caret = text.size();
    // Typing 5 into "1.23" behind the point gives "1.523" with two digits behind the caret. The
    // text becomes "15.23", and the caret walks back over 3 and 2 to stand behind the point again.
    for (; caret > 0 && behind > 0; --caret) behind -= isDigit(text[caret - 1]);
    _priceText->Select(caret, caret);
    // Reads the text just rewritten. An empty price compares as less than any number, so it keeps
    // the button off.
    _sellButton->setInteractable(price() >= _configSubsystem->server().minOfferPrice);
    ShowOffers();
}

// ---- what others ask ---------------------------------------------------------------------------------------------
void InventorySellItemController::ShowOffers() {
    // Created listens already, so offers can arrive before Open has set the view.
    if (!_itemView) return;
    const auto identifier = _itemView->item.itemType.identifier;
    const auto cheapest = _itemSubsystem->GetMinimumOfferPriceByIdentifier(identifier);
    if (cheapest > BigInteger(0)) _cheapestPrice->SetText(cheapest);
    else _cheapestPrice->TextComponent().setText("-");

    const auto own = price();
    if (!own) return;
    const auto offers = _itemSubsystem->GetOffersByIdentifier(identifier, false);
    if (offers.empty() || *own < _configSubsystem->server().minOfferPrice) return _cheaperThan->setText("-");
    // Equal prices don't count: an own price of 10 against 8, 10, 12 and 15 has two above it, 200
    // / 4 = 50 per cent.
    const auto higher = std::ranges::count_if(offers, [&](auto& offer) { return offer.price > *own; });
    const auto share = (Decimal(higher * 100) / Decimal(std::int64_t(offers.size()))).rounded(2);
    _cheaperThan->setText(percent(culture().format(share, "0.##")));
}

// ---- selling -----------------------------------------------------------------------------------------------------
Task<> InventorySellItemController::SellItem() {
    co_await scope.join();
    const auto asked = price();
    if (!asked) co_return;
    // Copied before the wait, so that the offer and the log entry speak of the same item.
    const auto item = _itemView->item;
    {
        auto waiting = _sellButtonLoadable->Hold();
        _priceText->setInteractable(false);
        try {
            co_await _itemSubsystem->CreateOffer(item.nftItem, *asked);
            // Reached only if CreateOffer did not throw.
            _analyticsSubsystem->LogOfferCreatedEvent(
                *asked, {item.itemType.identifier.type, _itemsConfig->GetAppearance(item).name});
        } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
        _priceText->setInteractable(true);
    }
    find<popups::Popup>()->Yes();
}

}
