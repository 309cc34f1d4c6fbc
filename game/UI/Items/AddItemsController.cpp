/*
 * Turns a received reward into tiles within a panel that grows in when it is created. InitRewards
 * walks through the parts of the reward: chests and items become item cards through AddItem, while
 * dust, boosters, currencies and energies become icon tiles through AddReward. The icons and names
 * of the latter come from maps set up on the component.
 */
#include "game/UI/Items/AddItemsController.h"

#include "engine/base/Culture.h"
#include "engine/motion/TransformTweens.h"

namespace tindlewick::items {

COMPONENT(RewardController, Component)
COMPONENT(AddItemsController, Component)

void RewardController::Init(Sprite background, Sprite icon, std::optional<Color> color, int amount,
                            const std::string& name) {
    // An empty background leaves the template's own sprite in place.
    if (background) _backgroundImage->setSprite(background);
    _icon->setSprite(icon);
    _icon->setColor(color);
    _amountText->setText("x" + culture().format(amount, "N0"));
    _rewardName->setText(name);
}

void AddItemsController::Created() {
    _panel->transform().setLocalScale(vec3(0));
    tweenLocalScale(_panel->transform(), vec3(1), _animationDuration).ease(Ease::OutCubic);
}

void AddItemsController::Close() {
    // Listeners are told first, while the object still exists.
    OnClose();
    Destroy(&object());
}

void AddItemsController::AddItem(Item item, int amount) {
    auto* tile = Instantiate(*_itemTemplate, _rewardsContainer.get());
    auto* card = tile->findBelow<ItemController>();
    auto view = Create<ItemView>();
    view->item = std::move(item);
    view->itemCount = amount;
    view->showItemCount = amount > 1;
    view->showItemDetails = false;
    // Must come before GetItemName, which reads the name from the view bound here.
    card->Init(view);
    tile->child("RewardName")->find<Text>()->setText(card->GetItemName());
}

void AddItemsController::AddReward(const Appearance& appearance, int amount,
                                   const appearances::RarityAppearance* rarity) {
    // InitRewards passes amounts on unchecked, so what was not received is dropped here.
    if (amount <= 0) return;
    auto name = appearance.name.IsEmpty() ? "" : appearance.name.GetValue();
    // The name "Dust" with the rarity "Rare" reads "Dust (Rare)".
    if (rarity) name = fmt::format("{} ({})", name, rarity->singularName.GetValue());
    Instantiate<RewardController>(*_rewardTemplate, _rewardsContainer.get())
        ->Init(rarity ? rarity->backgroundImage : Sprite{}, appearance.icon,
               rarity ? std::optional(rarity->fontColor) : appearance.color, amount, name);
}

void AddItemsController::InitRewards(const wire::ReceivedReward& rewards) {
    // A key without an entry gives an empty appearance: its tile still shows the amount, but has
    // no icon or name.
    const auto entry = [](auto& map, auto key) {
        auto* found = map.find(key);
        return found ? *found : Appearance{};
    };
    int chests = 0;
    for (auto& chest : rewards.pendingChests) chests += chest.GetChests(true);
    // Entries of 2 and 3 chests make one tile with a count of 5, typed after the first entry. A
    // sum above zero also proves that there is a first entry.
    if (chests > 0) AddItem({ItemType::From(rewards.pendingChests[0].nftType, Level::One)}, chests);
    // These bring just type, level and quality; the minted ones below bring their NFT data along.
    for (auto& item : rewards.items) AddItem({ItemType::From(item.nftType, item.level), {.quality = item.quality}});
    for (auto& item : rewards.mintedVirtualItems) AddItem({ItemType::From(item.type, item.level), NFTItem::From(item)});

    using enum wire::RewardType;
    for (auto& [rarity, amount] : rewards.dust)
        AddReward(entry(_rewards, Dust), amount, &_itemsConfig->GetRarityAppearance(rarity));
    for (auto& booster : rewards.boosters) AddReward(entry(_boosters, booster.boosterType), 1);
    AddReward(entry(_rewards, SeasonPassXp), rewards.seasonPassXP);
    AddReward(entry(_rewards, PremiumCurrency), rewards.premiumCurrency);
    AddReward(entry(_rewards, Runestones), rewards.runestones);
    for (auto& energy : rewards.energies) AddReward(entry(_energies, energy.type), energy.amount);
}

}
