/*
 * Opens text popovers that tell what a stock, a number, a sign, an item or a reward is for. The
 * ways in differ in where they find the words and which place they point at, but all end in
 * open(), which makes the popover and fills it. Most let the bubble close itself at the next
 * click; SignButton keeps hold of its own to close it when the pointer leaves.
 */
#include "game/Kit/Popovers/RewardPopovers.h"

#include "game/Core/Appearances/RewardsConfig.h"
#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Platforms.h"

namespace tindlewick::popovers {

COMPONENT(StockExplainer, Component)
COMPONENT(AttributeExplainer, Component)
COMPONENT(SignButton, Button)

using assets::AssetType, assets::EnergyType, wire::BoosterType, wire::RewardType;
using items::Attribute, items::Rarity;

static Ref<Popover> open(const std::string& title, const std::string& text, vec2 position,
                         std::optional<float> distance = {}) {
    auto& canvas = Application::current().get<kit::TopLevel>().canvas;
    Ref<Popover> popover = Instantiate<Popover>(library().get("Popovers/Text"), canvas ? &canvas->object() : nullptr);
    // Set before Init, which starts the placing. An empty distance keeps the offset of the
    // template.
    popover->OverridePopover({}, distance);
    popover->Init(title, text, position);
    return popover;
}

static std::string textOf(AssetType type) {
    auto* look = library().single<appearances::AssetsConfig>().GetAppearance(type);
    return look ? look->description.GetValue() : "";
}
void StockExplainer::Created() {
    find<Button>()->onClick.add(this, [this] {
        const auto area = find<Rect>()->onScreen();
        auto* look = library().single<appearances::AssetsConfig>().GetAppearance(_stock);
        const vec2 below{area.middle().x, area.y + area.height};
        // A title of its own brings its own text along; the two are never mixed with those of the
        // stock. Without a title and without a known stock the press shows nothing.
        if (!_title.IsEmpty()) open(_title.GetValue(), _text.GetValue(), below);
        else if (look) open(look->title.GetValue(), textOf(_stock), below);
    });
}

void AttributeExplainer::Created() {
    find<Button>()->onClick.add(this, [this] {
        if (auto* look = library().single<appearances::AttributesConfig>().GetAppearance(_attribute))
            open(look->fullName.GetValue(), look->description.GetValue(), find<Rect>()->onScreen().middle());
    });
}

void SignButton::Update() {
    // Runs in each frame without a pointer, so the count starts from nought when one comes back.
    if (!isPressed() && !isHovered()) return Hide();
    const float before = std::exchange(_rested, _rested + Application::current().deltaTime());
    // Passes only in the frame in which the count crosses the limit, so one rest opens one bubble.
    // With a patience of 0.5 and frames of 0.2 that is the third: before is 0.4, now it is 0.6.
    if (before >= _patience || _rested < _patience) return;
    constexpr float beak = 26;
    // Measured from the middle of the sign, so half its height and the beak keep the bubble clear
    // of it: 66 for a sign 80 high.
    _shown = open(_title.GetValue(), _text.GetValue(), rect().onScreen().middle(), rect().height() / 2 + beak);
    _shown->find<OpacityGroup>()->setTakesPointer(false);    // or the pointer would no longer rest on the sign
    // True only for a press that was held until the words came. A mouse that merely hovered can
    // still click.
    _isRead = isPressed();
}
void SignButton::OnPointerDown(PointerEvent& event) {
    // Each press counts its patience anew; time spent hovering before it doesn't make it a
    // reading.
    Hide();
    _isRead = false;
    Button::OnPointerDown(event);
}
void SignButton::OnPointerClick(PointerEvent& event) {
    if (!_isRead) Button::OnPointerClick(event);
}
void SignButton::Disabled() {
    // The bubble hangs on the top canvas, not on this button, so it wouldn't vanish along with it.
    Hide();
    Button::Disabled();
}
void SignButton::Hide() {
    _rested = 0;
    // The reference is emptied before closing, so the calls from Update in later frames don't
    // close the same bubble again.
    if (auto shown = std::exchange(_shown, nullptr)) shown->Close().forget();
}

// Any rarity not named here falls to DustUncommon.
static AssetType dustOf(Rarity rarity) {
    return rarity == Rarity::Legendary ? AssetType::DustLegendary
           : rarity == Rarity::Epic    ? AssetType::DustEpic
           : rarity == Rarity::Rare    ? AssetType::DustRare
                                       : AssetType::DustUncommon;
}
static AssetType boosterOf(BoosterType type) {
    return type == BoosterType::ZELT ? AssetType::ZELTBooster : AssetType::XPBooster;
}
// The stock whose description explains this reward; None for kinds that have no match here.
static AssetType assetOf(const rewards::MiscReward& reward) {
    switch (reward.rewardType) {
    case RewardType::Runestones: return AssetType::Runestones;
    case RewardType::PremiumCurrency: return AssetType::PremiumCurrency;
    case RewardType::Booster: return boosterOf(reward.boosterType);
    case RewardType::Energy:
        switch (reward.energyType) {
        case EnergyType::Stamina: return AssetType::Stamina;
        case EnergyType::CashGames: return AssetType::Cashgames;
        case EnergyType::XpGames: return AssetType::XPGames;
        case EnergyType::BattleTowerAttempt: return AssetType::BattleTowerAttempts;
        case EnergyType::BattleTowerReroll: return AssetType::BattleTowerRerolls;
        default: return AssetType::None;
        }
    default: return AssetType::None;
    }
}

// Its numbers, each with its name; and what the share on its tile means.
static std::string textOf(const items::Item& item) {
    auto stack = library().single<items::ItemSubsystem>().GetAttributeStack(item);
    auto& looks = library().single<appearances::AttributesConfig>();
    std::string text;
    using enum Attribute;
    for (auto attribute : {AncientPower, Hitpoints, Attack, Defense, Critical, Lifesteal, Selfheal}) {
        auto* look = looks.GetAppearance(attribute);
        // Without a stack every value is zero and every line is skipped, which leaves the text
        // empty. Callers take that as nothing to explain.
        const auto value = stack ? stack->GetAttributeValue(attribute) : items::AttributeValue();
        if (!look || value == items::AttributeValue()) continue;
        text += fmt::format("{}{} {}", text.empty() ? "" : "\n", look->fullName.GetValue(),
                            items::Format(attribute, value));
    }
    // Text can only have come from a stack, so the stack is used here without another check.
    if (!text.empty())
        text += fmt::format("\n{} {}\n{}", localization::translated("Attributes/Quality"), stack->QualityFormatted(),
                            localization::translated("Attributes/QualityDescription"));
    return text;
}

void Explain(const items::Item& item, vec2 position) {
    const auto text = textOf(item);
    if (!text.empty())
        open(library().single<appearances::ItemsConfig>().GetAppearance(item).name.GetValue(), text, position);
}

void ExplainRewards(const items::RewardBox& box, const rewards::NotificationRewards& rewards) {
    // Texts and widgets are matched by index alone. With two chests and one item, the item's text
    // is at 2 and belongs to the third widget. An empty text is still pushed, or all that follow
    // would move to the wrong tile.
    std::vector<std::string> texts;    // in the order of the box
    for (std::size_t i = 0; i < rewards.chests.size(); ++i) texts.push_back(localization::translated("Chests/Kind"));
    for (auto& item : rewards.items) texts.push_back(textOf(item));
    for (auto& dust : rewards.dusts) texts.push_back(textOf(dustOf(dust.rarity)));
    for (auto& booster : rewards.boosters) texts.push_back(textOf(boosterOf(booster.boosterType)));
    for (auto& reward : rewards.miscRewards) texts.push_back(textOf(assetOf(reward)));
    auto& widgets = box.Rewards();
    // Stops at the shorter of the two, should the box hold more or fewer widgets than there are
    // rewards.
    for (std::size_t i = 0; i < std::min(texts.size(), widgets.size()); ++i)
        if (!texts[i].empty())
            widgets[i]->onClick.add(widgets[i].get(), [text = texts[i]](const Ref<items::RewardController>& reward) {
                // The tile is measured at the press, since it may have moved since the binding.
                // The text was copied into the handler, so `rewards` needn't live on.
                const auto area = reward->find<Rect>()->onScreen();
                open(reward->GetName(), text, {area.middle().x, area.y});
            });
}

}
