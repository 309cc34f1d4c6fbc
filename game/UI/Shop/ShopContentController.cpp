/*
 * Fills the pages and tiles of the shop from the purchase subsystem. The base Init loads the
 * products of a type, and Show in ShopOfferController puts one variant into the widgets and
 * returns its product data, or nothing if it isn't sold. Pages with several variants listen to a
 * row of buttons and call Show again for each choice. Chest, season and pet pages also start a
 * preview in the menu scene, which their Dispose has to stop. Bundle tiles don't load a list: they
 * show one fixed product and redo it when purchases, profile or season change.
 */
#include "game/UI/Shop/ShopContentController.h"

#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::shop {

COMPONENT(ShopInformationController, Component)
COMPONENT(ShopContentController, Component)
COMPONENT(ShopOfferController, ShopContentController)
COMPONENT(ShopCardsController, ShopContentController)
COMPONENT(ShopCardController, ShopOfferController)
COMPONENT(ShopContentGoldController, ShopContentController)
COMPONENT(ShopContentChestController, ShopOfferController)
COMPONENT(SeasonPassRewardCategory, Component)
COMPONENT(ShopContentSeasonPassController, ShopOfferController)
COMPONENT(ShopContentPetController, ShopOfferController)
COMPONENT(kit::TabController<FeatureTab>, Component)
COMPONENT(ShopFeaturedTabController, kit::TabController<FeatureTab>)
COMPONENT(ShopContentFeaturedController, ShopContentController)
COMPONENT(ShopContentBundleController, ShopOfferController)

static ui::UIInstancer& instancer() { return *ui::UIInstancer::Instance(); }

// ---- what is known of a thing
void ShopInformationController::Init(const ShopVariant& shopVariant) {
    ShowPicture(*_itemIcon, shopVariant);
    _itemName->setText(TitleOf(shopVariant));
    _description->SetRef(shopVariant.appearance.shopDescriptionText);
    auto* chest = _chances->Show(shopVariant);
    // Contents are told for chests alone; for other things the pointer is null and the line is
    // hidden.
    SetActiveSafe(&_contents->object(), chest);
    if (chest) _contents->SetSubstitution("[AMOUNT]", std::to_string(chest->itemAmount));
}

// ---- what sells
void ShopContentController::Init(ProductType type) {
    _products = _purchaseSubsystem->GetProductsByType(type);
    // Products without variants are dropped here, as the pages take the first variant of a product
    // after checking just that the product list isn't empty.
    std::erase_if(_products, [](auto& product) { return product.variants.empty(); });
}

// Empty means the identifier is unknown and no widget was touched; _currentVariant then still
// names the one shown before. Callers have to check the result before they go on.
std::optional<ProductVariant> ShopOfferController::Show(const ShopVariant& shopVariant) {
    auto variant = _purchaseSubsystem->GetProductVariantByIdentifier(shopVariant.productIdentifier);
    if (!variant) return {};
    _currentVariant = shopVariant;
    auto& appearance = shopVariant.appearance;
    _nameText->setText(TitleOf(shopVariant));
    // Subtitle, description, picture, reward box and payment options may each be missing from a
    // layout, so each is checked before use.
    if (_subTitle) {
        SetActiveSafe(&_subTitle->object(), !appearance.shopSubTitle.IsEmpty());
        if (!appearance.shopSubTitle.IsEmpty()) _subTitle->SetRef(appearance.shopSubTitle);
    }
    if (_description) {
        SetActiveSafe(&_description->object(), !appearance.shopDescriptionText.IsEmpty());
        if (!appearance.shopDescriptionText.IsEmpty()) _description->SetRef(appearance.shopDescriptionText);
    }
    if (_picture) ShowPicture(*_picture, shopVariant);
    if (_rewardBox) ShowRewards(*variant);
    if (_paymentOptionsController) _paymentOptionsController->Init(shopVariant, *variant);

    // The cheapest way gives the price, since that is what one can have it for.
    const ProviderPriceData* best = nullptr;
    // Compares just the providers that ask for the variant's own money. With discounts of 0.05 and
    // 0.10 the second wins; of equal ones the first met stays.
    for (auto& [_, prices] : variant->priceData)
        if (prices.priceType == variant->price.type && (!best || prices.discountAmount() > best->discountAmount()))
            best = &prices;
    _discountPlate->Init(best);
    // Without such a provider the variant's own price is shown, and the null passed above hides
    // the plate.
    _shopButton->Appearance().Init(best ? best->discountedPrice : variant->price.amount, variant->price.type, 1, false);
    if (best) _shopButton->ApplyDiscount(*best, nullptr, 1);
    // With several kinds of money the options controller has a button for each, so this one gives
    // way.
    SetActiveSafe(&_shopButton->object(), !HasSeveralPrices(*variant));
    return variant;
}

bool ShopOfferController::HasSeveralPrices(const ProductVariant& variant) const {
    // A layout without the controller keeps its single button, however many ways there are to pay.
    return _paymentOptionsController && iap::ToList(variant.paymentOptions).size() > 1;
}

// Of a bundle, all that is in it; one thing alone is in the picture already. Weapons are described by their text.
void ShopOfferController::ShowRewards(const ProductVariant& variant) {
    const bool isShown = variant.rewards.size() > 1 && variant.identifier != "starterpack-nonnft";
    // The box gets an empty list instead of being skipped, since it may still hold the rewards of
    // the variant before.
    _rewardBox->Init(isShown ? variant.rewards : std::vector<wire::RewardDefinition>{});
}

void ShopOfferController::ShowInfo() {
    auto& panel = instancer().SpawnSlider(*_information);
    // Filled before it is shown. _currentVariant is the last one that Show accepted.
    panel.find<ShopInformationController>()->Init(_currentVariant);
    panel.Show();
}

// ---- crystals, runestones
void ShopCardsController::Init(ProductType type) {
    ShopContentController::Init(type);
    // The old cards go before the check for products, so an empty type leaves none behind.
    for (auto* card : _productContainer->findAllBelow<ShopCardController>(false)) Destroy(&card->object());
    if (_products.empty()) return;
    // Just the first product makes cards, one for each variant; place counts from 0 and sets their
    // size.
    for (int place = 0; auto& variant : _purchaseSubsystem->GetShopVariantsFromProduct(_products.front()))
        Instantiate<ShopCardController>(*_productCard, _productContainer.get())->Init(variant, place++);
}

// A card says how much it is; what is paid with money brings VIP experience as well.
void ShopCardController::ShowRewards(const ProductVariant& variant) {
    _rewardBox->Init(variant.rewards);
    const int vipXp = VipXpOf(variant.price.usdAmount, variant);
    // Hidden at 0, when there is no experience to gain.
    SetActiveSafe(&_vipXpText->object(), vipXp > 0);
    _vipXpText->SetSubstitution("[AMOUNT]", culture().format(vipXp, "N0"));
}

void ShopCardController::Init(const ShopVariant& variant, int place) {
    const auto product = Show(variant);
    // A card whose product isn't known is switched off and keeps its old content.
    ToggleEnable(product.has_value());
    if (!product) return;
    // More of the same looks like more, and is a little larger as well.
    constexpr float least = 0.8f, growth = 0.07f;
    // The places 0, 1 and 2 give 0.8, 0.87 and 0.94; from place 3 on the limit of 1 holds.
    _picture->transform().setLocalScale(vec3(std::min(least + growth * float(place), 1.f)));
}

// ---- ZELT
Task<> ShopContentGoldController::Start() {
    SetActiveSafe(_marketButton, ui::UIInstancer::HasMainMenuFunction(ui::MainMenuFunction::Marketplace));
    return {};
}
void ShopContentGoldController::Play() { findAbove<mainmenu::MainMenuFunctionController>()->Close(); }
void ShopContentGoldController::OpenMarket() {
    instancer().SpawnMainMenuFunction(ui::MainMenuFunction::Marketplace).forget();
}

// ---- chests
void ShopContentChestController::Created() {
    // Listens once here, not in Init, which can run again and would add a second listener.
    _variantButtonContainer->OnActiveVariantChanged.add(this, &ShopContentChestController::InitVariant);
}
void ShopContentChestController::Init(ProductType type) {
    ShopContentController::Init(type);
    if (_products.empty()) return;
    auto variants = _purchaseSubsystem->GetShopVariantsFromProduct(_products.front());
    // A copy, not a reference, because the next line moves the list away.
    const auto first = variants.front();
    _variantButtonContainer->Init(std::move(variants));
    InitVariant(first);
}
void ShopContentChestController::InitVariant(const ShopVariant& shopVariant) {
    // For an unknown variant neither the chances nor the preview change.
    if (!Show(shopVariant)) return;
    _chances->Show(shopVariant);
    instancer().StartPreviewChest(shopVariant.appearance.nftType);
}
void ShopContentChestController::Dispose() { instancer().StopPreviewChest(); }

// ---- the season
SeasonPassRewardCategory::Key SeasonPassRewardCategory::KeyOf(const seasons::SeasonPassLevelSlot& slot) {
    using rewards::RewardsSubsystem;
    // Type, rarity, item type and booster type together make a category. Amounts aren't part of
    // it, so slots that differ in amount alone are counted as one.
    return {slot.type, RewardsSubsystem::GetRarity(slot.type, slot.rewardData),
            RewardsSubsystem::GetNFTRewardType(slot.type, slot.rewardData),
            RewardsSubsystem::GetBoosterType(slot.type, slot.rewardData)};
}
void SeasonPassRewardCategory::Init(const seasons::SeasonPassLevelSlot& slot, int amount) {
    find<items::RewardController>()->Init(slot.type, slot.rewardData, amount);
}

Task<> ShopContentSeasonPassController::Start() {
    _seasonSubsystem->OnSeasonPassUpdated.add(this, &ShopContentSeasonPassController::HandleSeasonPassUpdate);
    return {};
}

void ShopContentSeasonPassController::Init(ProductType type) {
    ShopContentController::Init(type);
    // Starts even when there is nothing to sell, and Dispose stops it in either case.
    instancer().StartPreviewSeasonPass();
    if (_products.empty()) return;
    const auto variant = Show(_purchaseSubsystem->GetShopVariantsFromProduct(_products.front()).front());
    if (!variant) return;
    _vipXpText->SetSubstitution("[AMOUNT]", std::to_string(VipXpOf(variant->price.usdAmount, *variant)));
    // Measured against the server's time, so a wrong clock on the device doesn't change what is
    // left.
    const auto left = _profileSubsystem->profile().seasonReset - _communicationSubsystem->GetServerTimeCached();
    _subTitle->SetSubstitution("[TIME]",
                               standing::DurationText(std::chrono::duration_cast<std::chrono::milliseconds>(left)));
    // Has to follow Show, which switches the buy button by price alone; this call hides it again
    // for those who own the pass.
    HandleSeasonPassUpdate();
}

void ShopContentSeasonPassController::HandleSeasonPassUpdate() {
    const bool isOwned = _seasonSubsystem->seasonPass().premium;
    SetActiveSafe(_alreadyPurchasedButton, isOwned);
    SetActiveSafe(&_shopButton->object(), !isOwned);
    // The configured start counts in seconds, unlike the milliseconds of discounts and gifts.
    const UtcTime start{std::chrono::seconds(_configSubsystem->server().seasonPassStartTime)};
    // The countdown is for those who don't own the pass, and just until the season begins.
    SetActiveSafe(_availability, !isOwned && start > _communicationSubsystem->GetServerTimeCached());
    _availabilityCountdown->Init(start);
    ShowCategories();
}

// All that stands in the season. What everybody gets is counted apart, since it isn't what one pays for.
void ShopContentSeasonPassController::ShowCategories() {
    // The member pointer chooses the row of slots, so both containers share one way of counting.
    ShowCategories(*_rewardCategories, &seasons::SeasonPassLevel::premiumSlot);
    ShowCategories(*_freeRewardCategories, &seasons::SeasonPassLevel::freeSlot);
}
void ShopContentSeasonPassController::ShowCategories(SceneObject& container,
                                                     seasons::SeasonPassLevelSlot seasons::SeasonPassLevel::* row) {
    std::vector<seasons::SeasonPassLevelSlot> categories;
    for (auto& level : _seasonSubsystem->seasonPass().levels) {
        auto& slot = level.*row;
        if (slot.type == wire::RewardType::None) continue;
        // Finds the category by comparing keys. Slots of 100 and 50 with the same key become one
        // entry of 150. The list holds copies, so adding up doesn't change the season pass itself.
        auto known =
            std::ranges::find(categories, SeasonPassRewardCategory::KeyOf(slot), SeasonPassRewardCategory::KeyOf);
        if (known == categories.end()) categories.push_back(slot);
        else known->amount += slot.amount;
    }
    // Cleared before the new ones are made, or the search would find those as well.
    for (auto* shown : container.findAllBelow<SeasonPassRewardCategory>()) Destroy(&shown->object());
    for (auto& slot : categories)
        Instantiate<SeasonPassRewardCategory>(*_rewardCategory, &container)->Init(slot, slot.amount);
}

void ShopContentSeasonPassController::Dispose() { instancer().StopPreviewSeasonPass(); }

// ---- companions
void ShopContentPetController::Created() {
    // A choice by the player goes through InitCurrentVariant and its fades, while a new page calls
    // InitVariant directly.
    _variantButtonContainer->OnActiveVariantChanged.add(this, &ShopContentPetController::InitCurrentVariant);
}

void ShopContentPetController::Init(ProductType type) {
    ShopContentController::Init(type);
    for (auto& button : {_buttonPrev, _buttonNext}) SetActiveSafe(button, _products.size() > 1);
    // The chosen product outlasts a new Init. The check keeps the index within a list that may
    // have become shorter or empty.
    if (_currentProduct < _products.size()) InitVariants(_currentProduct);
}
void ShopContentPetController::Dispose() {
    // Ended before the preview stops, since a change still under way would start the preview
    // again.
    _changing.end();
    instancer().StopPreviewPet();
}

void ShopContentPetController::InitVariants(std::size_t index) {
    auto variants = _purchaseSubsystem->GetShopVariantsFromProduct(_products[index]);
    const auto first = variants.front();
    _variantButtonContainer->Init(std::move(variants));
    InitVariant(first);
}

void ShopContentPetController::InitVariant(const ShopVariant& shopVariant) {
    if (!Show(shopVariant)) return;
    const auto pet = shopVariant.appearance.nftType;
    // Zuver has a stage of its own, and every other pet stands on the other one. The stage is set
    // before the pet is previewed.
    _stage->SetLevel(items::ToPet(pet) == items::Pet::Zuver ? scenes::Level::ZuverPreview
                                                            : scenes::Level::RovizPreview);
    instancer().StartPreviewPet(pet);
}

// The next choice may come while the last one still fades.
Task<> ShopContentPetController::InitCurrentVariant(ShopVariant shopVariant) {
    co_await scope.join();
    // Only the newest choice goes on from here, so quick presses don't fade against each other.
    co_await _changing.newest();
    co_await _variantBlend->FadeOut();
    // Exchanged while faded out, so the change itself isn't seen. The variant came by value and
    // outlives the waits.
    InitVariant(shopVariant);
    co_await Delay(_fadeInDelay);
    co_await _variantBlend->FadeIn();
}

Task<> ShopContentPetController::ChangeProduct(int step) {
    co_await scope.join();
    const auto count = _products.size();
    if (count < 2) co_return;
    co_await _changing.newest();
    // Adding count first lets a step back wrap round: from 0 of 3, a step of -1 gives 2. The step
    // may not go back by more than count. The index moves before the fade, so a further press
    // counts on from the new product.
    _currentProduct = (_currentProduct + count + std::size_t(step)) % count;
    co_await _variantBlend->FadeOut();
    InitVariants(_currentProduct);
    co_await _variantBlend->FadeIn();
}

// ---- what is recommended
void ShopContentFeaturedController::Created() {
    _tabController->OnKeyChange.add(this, &ShopContentFeaturedController::HandleTabChanged);
}
void ShopContentFeaturedController::Init(ProductType type) {
    ShopContentController::Init(type);
    _page->setVerticalPosition(1);
}
void ShopContentFeaturedController::LateUpdate() {
    constexpr float foot = 212;    // the next heading, and the names of what stands below it
    constexpr float gap = 24;      // where there is no room for them, the tiles end with the screen
    const float room = _page->rect().height();
    // With heights of 500 to 800, a page of 900 gives 688. At 600 only 388 would be left, so the
    // foot is given up and it becomes 576. At 1100 the upper limit of 800 holds.
    const float height = std::min(room - foot < _heights.x ? room - gap : room - foot, _heights.y);
    // Runs every frame, so the height is written just when it differs.
    if (height != _overview->height()) _overview->setHeight(height);
}
void ShopContentFeaturedController::HandleTabChanged(FeatureTab key) {
    // A tab without a group in the configuration leaves the page where it is.
    if (auto* group = _tabContentConfig.find(key)) _page->showInMiddle(*(*group)->find<Rect>());
}

// ---- one tile
Task<> ShopContentBundleController::Start() {
    _purchaseSubsystem->OnPurchaseUpdate.add(this, &ShopContentBundleController::HandlePurchaseCompleted);
    // Owning something can change through the profile or the season as well as by a purchase, so
    // each of them redoes the tile.
    _eventHub->OnProfileRefreshed.add(this, [this] { Init(ProductType::Bundle); });
    _seasonSubsystem->OnSeasonPassUpdated.add(this, [this] { Init(ProductType::Bundle); });
    Init(ProductType::Bundle);
    return {};
}

void ShopContentBundleController::HandlePurchaseCompleted(const wire::PurchaseUpdateNotification& notification) {
    // Any finished purchase counts, whatever was bought, since prices and limits are read anew.
    if (notification.status == wire::PurchaseStatus::Finished) Init(ProductType::Bundle);
}

// What is in a bundle costs more when it is bought one by one. Of some things nobody can say, since they aren't sold.
void ShopContentBundleController::ShowSaving(const ProductVariant& variant) {
    // A single thing without a dollar price is not compared at all and counts as 0.
    const int share = variant.rewards.size() > 1 || variant.price.usdAmount > Decimal(0)
                          ? SavedPercent(*_purchaseSubsystem, variant)
                          : 0;
    constexpr int worthTelling = 10;
    // 10 percent is told and 9 is not. A discount plate takes precedence, so Show has to have set
    // it before this runs.
    SetActiveSafe(_saving, share >= worthTelling && !_discountPlate->object().isActiveSelf());
    _savingText->SetSubstitution("[SHARE]", std::to_string(share));
    _savingText->Translate();
}

void ShopContentBundleController::Init(ProductType) {
    // The product comes from the tile's own identifier; the type passed in has no say.
    const auto variant =
        Show({_productIdentifier, _purchaseSubsystem->GetProductVariantAppearanceByIdentifier(_productIdentifier)});
    if (!variant) return ToggleEnable(false);

    ShowSaving(*variant);
    int remaining = variant->remaining;
    bool isOwned = false;
    if (variant->identifier == "remove-ads") {
        // Ownership is read from the unlocked feature, not from the count that remains. The tile
        // itself is enabled only while a shop advertisement can be earned.
        isOwned = _profileSubsystem->CheckFeatureUnlocked(wire::VipFeatureType::RemoveAds);
        ToggleEnable(_adsSubsystem->CanEarn(wire::AdLocation::ShopFree));
    }
    // Whoever has the premium pass already counts as owner of the deluxe one too.
    if (variant->identifier == "seasonpass-deluxe") isOwned = _seasonSubsystem->seasonPass().premium;
    // Makes the text below say that none are left for the owner.
    if (isOwned) remaining = 0;
    // A max of 0 means no limit, so a remaining count of 0 doesn't matter there. With a max of 3
    // and none remaining, it is sold out.
    const bool isSoldOut = isOwned || (variant->max > 0 && remaining < 1);
    SetActiveSafe(_purchasedButton, isSoldOut);
    // Set again after Show, which knows the price but not whether the thing is owned or sold out.
    SetActiveSafe(&_shopButton->object(), !isSoldOut && !HasSeveralPrices(*variant));
    // Show switches the options on for several kinds of money, so they have to be hidden after it.
    if (isSoldOut && _paymentOptionsController) SetActiveSafe(&_paymentOptionsController->object(), false);
    if (!_limitedText) return;
    // A limit of one isn't counted out in text; "1 of 1" would say nothing that the button
    // doesn't.
    SetActiveSafe(&_limitedText->object(), variant->max > 1);
    _limitedText->SetSubstitution("[LEFT]", std::to_string(std::max(remaining, 0)));
    _limitedText->SetSubstitution("[MAX]", std::to_string(variant->max));
}

}
