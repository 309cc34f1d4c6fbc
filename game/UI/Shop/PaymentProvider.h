#pragma once

#include "engine/widgets/Dropdown.h"
#include "game/Kit/Forms/Form.h"
#include "game/UI/Shop/Prices.h"

// Ways to pay with money, and what their pages have to know of the player.
namespace tindlewick::shop {

/// The button of one of them in a dialog.
class PaymentProvider : public Component {
public:
    void Init(ProviderType type, const ProductVariant& productVariant);
    void InitWithStockAmount(float value);    ///< prices of so many
    void StartPayment() { OnStartPayment(_providerType); }
    ProviderType Type() const { return _providerType; }
    ShopButtonPurchase& PurchaseButton() const { return *find<ShopButtonPurchase>(); }
    Event<ProviderType> OnStartPayment;

private:
    struct Appearance {
        LocalizedString name;
        Sprite icon;
        FIELDS(name, icon)
    };
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    Map<ProviderType, Appearance> _appearances;
    Ref<Image> _icon;
    Ref<Text> _nameText, _feeText;
    Ref<DiscountPlate> _discount;
    FIELDS(_purchaseSubsystem, _appearances, _icon, _nameText, _feeText, _discount)
    OPERATIONS(StartPayment)

    ProviderType _providerType{};
    ProviderPriceData _priceData;
    wire::ProviderFee _fees;
};

/// What a provider asks for before its page opens.
class PaymentProviderForm : public forms::Form {
    Task<> Send() override;
};

/// Remembers those details with the account, if the player wants it.
class ProviderInformationProcessor : public Component {
public:
    static std::string KeyOf(ProviderType type);
    void Init(ProviderType type);
    Map<std::string, std::string> GetData() const;
    Task<> SavesPaymentProviderInformation();

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Toggle> _saveDataToggle;
    Map<std::string, Ref<InputField>> _metaDataControls;
    FIELDS(_profileSubsystem, _saveDataToggle, _metaDataControls)
    ProviderType _providerType{};
};

/// The player's country: chosen by its name, sent as its code.
class ProviderInformationCountryProcessor : public Component {
    Task<> Start() override;
    void HandleSelectionChanged(const std::string& text, bool valid);
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<ComboBox> _comboBox;
    Ref<InputField> _hiddenInputField;
    FIELDS(_communicationSubsystem, _comboBox, _hiddenInputField)
};

}
