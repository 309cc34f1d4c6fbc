#pragma once

#include "game/Kit/Items/RewardController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/Stages/Turntable.h"
#include "game/Kit/TabController.h"
#include "game/UI/Shop/ChestChances.h"
#include "game/UI/Shop/Paying.h"

// The pages of the shop, and what stands on them.
namespace tindlewick::shop {

/// What is known of a thing before one buys it; of a chest, what to expect of it.
class ShopInformationController : public Component {
public:
    void Init(const ShopVariant& shopVariant);

private:
    Ref<Image> _itemIcon;
    Ref<Text> _itemName, _description, _contents;
    Ref<ChestChances> _chances;
    FIELDS(_itemIcon, _itemName, _description, _contents, _chances)
};

/// A page of the shop.
class ShopContentController : public Component {
public:
    virtual void Init(ProductType type);
    virtual void Dispose() {}    ///< another page is shown
    void ToggleEnable(bool isEnabled) { SetActiveSafe(&object(), isEnabled); }

protected:
    Asset<iap::PurchaseSubsystem> _purchaseSubsystem;
    FIELDS(_purchaseSubsystem)
    std::vector<iap::Product> _products;
};

/// What sells one variant at a time: a page, or a tile on one. Labels that it lacks aren't filled.
class ShopOfferController : public ShopContentController {
public:
    Task<> OpenConfirm() { return shop::OpenConfirm(_currentVariant); }
    void ShowInfo();
    const ShopVariant& CurrentVariant() const { return _currentVariant; }

protected:
    /// Says all that is known of a variant. None, and nothing changes, when it isn't sold any more.
    std::optional<ProductVariant> Show(const ShopVariant& shopVariant);
    virtual void ShowRewards(const ProductVariant& variant);
    bool HasSeveralPrices(const ProductVariant& variant) const;    ///< each has a button of its own then

    Ref<Text> _nameText;
    Maybe<Text> _subTitle, _description;
    Maybe<Image> _picture;
    Maybe<items::RewardBox> _rewardBox;
    Maybe<ShopVariantPaymentOptionsController> _paymentOptionsController;
    Ref<DiscountPlate> _discountPlate;
    Ref<ShopButtonPurchase> _shopButton;
    Asset<SceneObject> _information;
    FIELDS(_nameText, _subTitle, _description, _picture, _rewardBox, _paymentOptionsController, _discountPlate,
           _shopButton, _information)
    OPERATIONS(OpenConfirm, ShowInfo)

    ShopVariant _currentVariant;
};

/// All variants of a kind beside each other: crystals, runestones.
class ShopCardsController : public ShopContentController {
public:
    void Init(ProductType type) override;

private:
    Ref<SceneObject> _productContainer;
    Asset<SceneObject> _productCard;
    FIELDS(_productContainer, _productCard)
};

/// One of them.
class ShopCardController : public ShopOfferController {
public:
    void Init(const ShopVariant& variant, int place);
    using ShopOfferController::Init;

private:
    void ShowRewards(const ProductVariant& variant) override;
    Ref<Text> _vipXpText;
    FIELDS(_vipXpText)
};

/// How one comes to ZELT: it isn't sold, players earn it and pay each other with it.
class ShopContentGoldController : public ShopContentController {
public:
    void Play();    ///< back to the hub, where matches begin
    void OpenMarket();

private:
    Task<> Start() override;
    Ref<SceneObject> _marketButton;
    FIELDS(_marketButton)
    OPERATIONS(Play, OpenMarket)
};

/// A chest to look at, of each kind that is sold.
class ShopContentChestController : public ShopOfferController {
public:
    void Init(ProductType type) override;
    void Dispose() override;

private:
    void Created() override;
    void InitVariant(const ShopVariant& shopVariant);
    Ref<ShopVariantButtonController> _variantButtonContainer;
    Ref<ChestChances> _chances;
    FIELDS(_variantButtonContainer, _chances)
};

/// How much of something stands in a row of the season.
class SeasonPassRewardCategory : public Component {
public:
    struct Key {
        wire::RewardType rewardType{};
        items::Rarity rarity{};
        wire::NFTRewardType nftRewardType{};
        wire::BoosterType boosterType{};
        FIELDS(rewardType, rarity, nftRewardType, boosterType)
        friend bool operator==(const Key&, const Key&) = default;
    };
    static Key KeyOf(const seasons::SeasonPassLevelSlot& slot);
    void Init(const seasons::SeasonPassLevelSlot& slot, int amount);
};

/// The season's book, and all that it brings.
class ShopContentSeasonPassController : public ShopOfferController {
public:
    void Init(ProductType type) override;
    void Dispose() override;
    void HandleSeasonPassUpdate();
    void DisableCountdown() { SetActiveSafe(_availability, false); }

private:
    Task<> Start() override;
    void ShowCategories();
    void ShowCategories(SceneObject& container, seasons::SeasonPassLevelSlot seasons::SeasonPassLevel::* row);
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<seasons::SeasonSubsystem> _seasonSubsystem;
    Ref<SceneObject> _rewardCategories, _freeRewardCategories;
    Asset<SceneObject> _rewardCategory;
    Ref<SceneObject> _alreadyPurchasedButton;
    Ref<Text> _vipXpText;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<SceneObject> _availability;
    Ref<standing::Countdown> _availabilityCountdown;
    FIELDS(_profileSubsystem, _communicationSubsystem, _seasonSubsystem, _rewardCategories, _freeRewardCategories,
           _rewardCategory, _alreadyPurchasedButton, _vipXpText, _configSubsystem, _availability,
           _availabilityCountdown)
    OPERATIONS(DisableCountdown)
};

/// Companions, one family after the other, each in its colours.
class ShopContentPetController : public ShopOfferController {
public:
    void Init(ProductType type) override;
    void Dispose() override;
    void NextProduct() { ChangeProduct(1).forget(); }
    void PreviousProduct() { ChangeProduct(-1).forget(); }

private:
    void Created() override;
    void InitVariants(std::size_t index);
    void InitVariant(const ShopVariant& shopVariant);
    Task<> InitCurrentVariant(ShopVariant shopVariant);
    Task<> ChangeProduct(int step);

    Ref<ContentBlend> _variantBlend;
    Ref<ShopVariantButtonController> _variantButtonContainer;
    Ref<SceneObject> _buttonPrev, _buttonNext;
    Ref<stages::StageView> _stage;
    int _fadeInDelay = 200;    // milliseconds
    FIELDS(_variantBlend, _variantButtonContainer, _buttonPrev, _buttonNext, _stage, _fadeInDelay)
    OPERATIONS(NextProduct, PreviousProduct)
    std::size_t _currentProduct = 0;
    Latest _changing;
};

ENUM(FeatureTab, std::int32_t, Overview = 0, Bundles, Booster, Offers)
class ShopFeaturedTabController : public kit::TabController<FeatureTab> {
public:
    void ChangeTo(FeatureTab key) override {
        MoveToKeyTransform(key);
        FireChangeKey(key);
    }
};

/// What the shop recommends: groups of tiles, one below the other.
class ShopContentFeaturedController : public ShopContentController {
public:
    void Init(ProductType type) override;
    void HandleTabChanged(FeatureTab key);

private:
    void Created() override;
    void LateUpdate() override;
    Ref<ShopFeaturedTabController> _tabController;
    Ref<ScrollView> _page;
    Ref<Rect> _overview;    // what one sees first, as high as the screen lets it be
    vec2 _heights{660, 940};
    Map<FeatureTab, Ref<SceneObject>> _tabContentConfig;
    FIELDS(_tabController, _page, _overview, _heights, _tabContentConfig)
};

/// A tile: one product, with what is left of it.
class ShopContentBundleController : public ShopOfferController {
public:
    void Init(ProductType type) override;

private:
    Task<> Start() override;
    void HandlePurchaseCompleted(const wire::PurchaseUpdateNotification& notification);
    void ShowSaving(const ProductVariant& variant);
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<ads::AdsSubsystem> _adsSubsystem;
    Asset<seasons::SeasonSubsystem> _seasonSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<SceneObject> _purchasedButton;
    Maybe<Text> _limitedText;
    Ref<SceneObject> _saving;
    Ref<Text> _savingText;    // names the [SHARE] that one saves
    ProductIdentifier _productIdentifier;
    FIELDS(_profileSubsystem, _adsSubsystem, _seasonSubsystem, _eventHub, _purchasedButton, _limitedText, _saving,
           _savingText, _productIdentifier)
};

}
