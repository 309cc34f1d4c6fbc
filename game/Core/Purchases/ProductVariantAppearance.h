#pragma once

#include "game/Core/Appearances/ItemsConfig.h"
#include "protocol/Products.h"

namespace tindlewick::iap {

ENUM(ProductVariantKind, std::int32_t, Misc = 0, Chest, Pet, SeasonPass)

/// How the shop shows one variant of a product.
struct ProductVariantAppearance {
    ProductVariantKind kind{};
    LocalizedString name, shopTitle, shopSubTitle, shopDescriptionText;
    Color variantButtonColor;
    items::NftType nftType{};     ///< the item that it brings; none for what is no item
    Sprite nonNftProductImage;    ///< stands for what is no item
    Sprite background;            ///< behind a pet
    FIELDS(kind, name, shopTitle, shopSubTitle, shopDescriptionText, variantButtonColor, nftType, nonNftProductImage,
           background)

    const appearances::ItemAppearance& itemAppearance() const;
};

/// By which every widget and dialog of the shop means one variant.
struct ShopVariant {
    ProductIdentifier productIdentifier;
    ProductVariantAppearance appearance;
};

struct ProductCategory {
    bool enabled = true;    ///< its tab of the shop
    LocalizedString buttonText;
    FIELDS(enabled, buttonText)
};

/// A way to pay that is offered, and whether it is cheaper now.
struct PaymentProviderState {
    ProviderType provider{};
    bool discounted = false;
    friend bool operator==(const PaymentProviderState&, const PaymentProviderState&) = default;
};

}
