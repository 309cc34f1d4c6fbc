/*
 * Puts a provider's price, fee and discount on its button, and keeps what its page asks of the
 * player. A form's Send goes to ProviderInformationProcessor, which writes its fields as JSON
 * under a key made from the provider's name; its Init reads that key back into the fields. The
 * country is held twice: the combo box shows the name, a hidden input holds the code, and the
 * selection handler carries the choice from one to the other.
 */
#include "game/UI/Shop/PaymentProvider.h"

#include "engine/base/Json.h"

namespace tindlewick::shop {

COMPONENT(PaymentProvider, Component)
COMPONENT(PaymentProviderForm, forms::Form)
COMPONENT(ProviderInformationProcessor, Component)
COMPONENT(ProviderInformationCountryProcessor, Component)

// ---- one way
void PaymentProvider::Init(ProviderType type, const ProductVariant& productVariant) {
    _providerType = type;
    auto* prices = productVariant.priceData.find(type);
    // Without a price this throws before the fees or a widget are touched; the type is set by
    // then.
    if (!prices)
        throw std::out_of_range(fmt::format("'{}' has no price for {}", productVariant.identifier, nameOf(type)));
    _priceData = *prices;
    _fees = _purchaseSubsystem->GetPurchaseProviderByProviderType(type).fees;
    if (auto* appearance = _appearances.find(type)) {
        _icon->setSprite(appearance->icon);
        _nameText->SetRef(appearance->name);
    }
    // The fee comes as text, and NumberOf throws if it is no number. "0.35" shows as "+$0.35",
    // while "0" hides the line.
    const bool hasFee = NumberOf(_fees.fixed) > Decimal(0);
    SetActiveSafe(&_feeText->object(), hasFee);
    if (hasFee) _feeText->SetSubstitution("[FEE]", "+" + MoneyText(NumberOf(_fees.fixed)));
    _discount->Init(&_priceData);
    // Comes last, as it reads _priceData and _fees.
    InitWithStockAmount(1);
}

void PaymentProvider::InitWithStockAmount(float value) {
    // The cast cuts toward zero, so 2.9 counts as 2. Both calls need the same count, or the two
    // prices wouldn't belong together.
    PurchaseButton().Appearance().Init(_priceData.discountedPrice, _priceData.priceType, int(value), false);
    PurchaseButton().ApplyDiscount(_priceData, &_fees, int(value));
}

// ---- details
std::string ProviderInformationProcessor::KeyOf(ProviderType type) {
    return fmt::format("providerMeta_{}", nameOf(type));
}

void ProviderInformationProcessor::Init(ProviderType type) {
    _providerType = type;
    Map<std::string, std::string> known{{"email", _profileSubsystem->profile().email}, {"country", culture().region()}};
    // Stored details replace the defaults as a whole. The assignment comes after parsing, so text
    // that fails to parse leaves email and region in place.
    if (auto stored = _profileSubsystem->prefs().GetString(KeyOf(type)); !stored.empty())
        guarded([&] { known = fromJson<Map<std::string, std::string>>(stored); });
    for (auto& [key, field] : _metaDataControls)
        if (auto* text = known.find(key)) field->setText(*text);
}

Map<std::string, std::string> ProviderInformationProcessor::GetData() const {
    Map<std::string, std::string> data;
    for (auto& [key, field] : _metaDataControls) data.set(key, field->text());
    return data;
}

Task<> ProviderInformationProcessor::SavesPaymentProviderInformation() {
    co_await scope.join();
    // With the toggle off nothing is written, and what was stored earlier stays.
    if (_saveDataToggle->isOn()) co_await _profileSubsystem->prefs().SetString(KeyOf(_providerType), toJson(GetData()));
}

Task<> PaymentProviderForm::Send() { return find<ProviderInformationProcessor>()->SavesPaymentProviderInformation(); }

Task<> ProviderInformationCountryProcessor::Start() {
    co_await scope.join();
    _comboBox->onSelectionChanged.add(this, &ProviderInformationCountryProcessor::HandleSelectionChanged);
    std::vector<wire::Country> countries;
    try {
        countries = co_await _communicationSubsystem->nakama().rpc().GetCountries();
    } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
        co_return;
    }
    // Read before the box is reset and filled, since a selection change writes to the hidden
    // field.
    const auto wanted = _hiddenInputField->text();
    std::vector<std::string> options;
    std::string chosen;
    for (auto& country : countries) {
        options.push_back(country.name + " - " + country.code);
        if (country.code == wanted) chosen = options.back();
    }
    _comboBox->Reset();
    _comboBox->setOptions(std::move(options));
    if (!chosen.empty()) _comboBox->findBelow<InputField>()->setText(chosen);
    // A code that isn't in the list is cleared here, so it can't be sent unseen.
    _hiddenInputField->setText(chosen.empty() ? "" : wanted);
}

void ProviderInformationCountryProcessor::HandleSelectionChanged(const std::string& text, bool valid) {
    // Options end in their code: "Germany - DE" gives "DE". This needs codes of two letters; a
    // valid text shorter than that would make substr throw.
    _hiddenInputField->setText(valid ? text.substr(text.size() - 2) : "");
}

}
