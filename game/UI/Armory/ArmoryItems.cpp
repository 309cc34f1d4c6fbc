/*
 * Builds the list of items for one slot, shows one item at length and tells what blessed items add
 * to a pawn. The view builder asks the item subsystem by the screen's filter, adds starter items,
 * drops what is worn elsewhere, sorts and wraps each item in a view; a change of the filter makes
 * it rebuild. The details panel keeps the last displayed item, from which its attribute popover is
 * worked out later. The blessing panel likewise keeps the last shown count, which its popover
 * multiplies by the configured shares.
 */
#include "game/UI/Armory/ArmoryItems.h"

#include "engine/base/Enums.h"
#include "engine/base/Replace.h"
#include "engine/widgets/Theme.h"
#include "game/Core/Items/MatchItems.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popovers/ItemPopovers.h"

namespace tindlewick::armory {

COMPONENT(ArmoryItemDetailsController, items::ItemDetailsController)
COMPONENT(ArmoryBlessingBonusController, Component)

using namespace items;

// ---- what there is to choose from ---------------------------------------------------------------------------------
ArmoryViewBuilder::ArmoryViewBuilder(items::Filter& filter, Item preSelectedItem)
    : _filter(filter), _preSelectedItem(std::move(preSelectedItem)) {
    // The filter is both listened to and kept by reference, so it has to outlive this builder.
    filter.OnUpdate.add(this, &ArmoryViewBuilder::Rebuild);
}

ItemViews ArmoryViewBuilder::Build(const ItemSubsystem& itemSubsystem, bool initial) {
    auto found = itemSubsystem.GetItemsByFilter(_filter, false);
    // Starter items join only if the filter lets through both Level::None and Rarity::Common; a
    // filter for higher levels or rarities leaves them out.
    if (std::ranges::count(_filter.Levels(), Level::None) && std::ranges::count(_filter.Rarities(), Rarity::Common))
        for (auto type : _filter.PawnTypes())
            for (auto category : _filter.Categories()) {
                auto starters = itemSubsystem.GetBrokenItems(type, category, true);
                std::ranges::stable_sort(starters, std::greater(),
                                         [](auto& item) { return item.itemType.identifier.type; });
                std::ranges::move(starters, std::back_inserter(found));
            }
    // Worn items go, except the preselected one: it is worn in the very slot being filled and has
    // to stay in the list to be marked there.
    std::erase_if(found, [&](auto& item) {
        auto& id = item.nftItem.id;
        return itemSubsystem.ItemIsEquipped(id) && id != _preSelectedItem.nftItem.id;
    });
    // The negative signs put high values first, while the type, without one, goes upward. Rarity
    // outweighs level: rarity 3 at level 1 gives (-3, -1) and stands before rarity 2 at level 5
    // with (-2, -5). Full ties keep the order in which they were found.
    std::ranges::stable_sort(found, [](const Item& a, const Item& b) {
        auto rank = [](const Item& item) {
            return std::tuple(-int(item.itemType.rarity), -int(item.itemType.identifier.level), -item.nftItem.quality,
                              item.itemType.identifier.type);
        };
        return rank(a) < rank(b);
    });
    ItemViews views;
    for (auto& item : found) views.push_back(ToView(item, initial));
    return views;
}

Pin<ItemView> ArmoryViewBuilder::ToView(const Item& item, bool initial) const {
    auto view = Create<ItemView>(item);
    view->showEquipmentDetails = view->showSockets = true;
    view->showPawnType = false;
    // Marked in the initial build only; after that a rebuild doesn't set the mark back on the worn
    // item.
    view->selected = initial && item.nftItem.id == _preSelectedItem.nftItem.id;
    view->showOriginalQuality = !item.nftItem.nonNft;
    return view;
}

// ---- one of them --------------------------------------------------------------------------------------------------
void ArmoryItemDetailsController::Created() {
    _attributesController->OnAttributeClicked.add(this, &ArmoryItemDetailsController::HandleAttributeClicked);
    for (auto& socket : _socketControllers) socket->onClick.add(this, &ArmoryItemDetailsController::HandleSocketClick);
}

// Companions have no numbers, but something to be said about them.
void ArmoryItemDetailsController::Display(const Item& item) {
    // Kept for HandleAttributeClicked, which needs the item long after this call is over.
    _item = item;
    SetActiveSafe(&object(), true);
    // Name and description are looked up at Level::None whatever the item's own level, which has
    // its own text below.
    const auto& look = _itemsConfig->GetAppearance(item.itemType.identifier.type, Level::None);
    const bool isEquipment = ItemSubsystem::TypeIsEquipment(item.itemType.identifier.type);
    _itemName->SetRef(look.name);
    _description->SetRef(look.description);
    SetActiveSafe(&_description->object(), !isEquipment);
    SetActiveSafe(&_attributesController->object(), isEquipment);
    const bool isHelmet = item.itemType.category == items::Category::Head;
    SetActiveSafe(_underHat, isHelmet && !ItemSubsystem::TypeIsBrokenItem(item.itemType.identifier.type));
    const int level = int(item.itemType.identifier.level);
    SetActiveSafe(&_itemLevel->object(), level > 0);
    _itemLevel->SetSubstitution("{level}", std::to_string(level));

    auto view = Create<ItemView>(item);
    view->showItemDetails = false;
    view->showEquipmentDetails = true;
    _itemController->Init(view);
    auto gems = _itemSubsystem->GetSocketedGems(item);
    // Each socket is locked first, then those that the item has are opened. With four controls and
    // two entries, a gem and an empty one, the first shows its gem and can be clicked, the second
    // is open but empty and can't, and the last two stay locked.
    for (std::size_t i = 0; i < _socketControllers.size(); ++i) {
        auto& socket = *_socketControllers[i];
        SetActiveSafe(&socket.object(), isEquipment);
        socket.Lock(true);
        socket.find<Selectable>()->setInteractable(i < gems.size() && gems[i]);    // only a gem has something to tell
        if (i >= gems.size()) continue;
        socket.Unlock();
        gems[i] ? socket.SetGem(gems[i]) : socket.Clear();
    }
    // Without a stack the rows keep their former numbers; for anything but equipment they were
    // hidden above.
    if (auto stack = _itemSubsystem->GetAttributeStack(item)) _attributesController->InitControls(*stack);
}

Task<> ArmoryItemDetailsController::HandleAttributeClicked(Ref<AttributeController> row) {
    co_await scope.join();
    auto popover = co_await ui::UIInstancer::Instance()->SpawnAttributePopover();
    // The row is checked again because it may have gone while the popover was being made.
    if (!popover || !row) co_return;
    popover->OverridePopover(row->popoverOffsetXOverride(), row->popoverOffsetYOverride());
    // With an item at hand the popover also gets its identifier and stack; otherwise it explains
    // the attribute alone.
    auto stack = _item ? _itemSubsystem->GetAttributeStack(*_item) : std::nullopt;
    if (stack) popover->Init(row->attribute(), row->rect().toScreen(), _item->itemType.identifier, *stack);
    else popover->Init(row->attribute(), row->rect().toScreen());
}

Task<> ArmoryItemDetailsController::HandleSocketClick(Ref<ItemSocketController> socket) {
    co_await scope.join();
    if (!socket->gem()) co_return;
    auto popover = co_await ui::UIInstancer::Instance()->SpawnGemPopover();
    // The gem is asked for a second time, as Display may have cleared this socket during the wait.
    if (popover && socket && socket->gem()) popover->Init(*socket->gem(), socket->find<Rect>()->toScreen());
}

// ---- what blessed items bring -------------------------------------------------------------------------------------
// Halves go to the even neighbour.
static int percentOf(float share) { return int(std::nearbyint(share * 100)); }

void ArmoryBlessingBonusController::Show(int count) {
    _nftCount = count;
    SetActiveSafe(&object(), true);
    // A count without an image of its own leaves the former sprite.
    if (auto* image = _blessingImages.find(count)) _blessingImage->setSprite(*image);
    const float each = _configSubsystem->server().itemCalculationConstants.nftBonusAttributesAttack;
    // At zero the bonus of a single item is shown, to go with the _each text. With a share of
    // 0.05, three items give 15 and none gives 5.
    _effect->SetSubstitution("{bonus}", std::to_string(percentOf(each * float(std::max(1, count)))));
    _effect->SetRef(count ? _all : _each);
    _effect->setColor(Theme::current().color(count ? "good" : "muted"));
}

void ArmoryBlessingBonusController::Init(const IAttributeHolder& attributeHolder) {
    // Show has to come first, since it sets the _nftCount that the next line prints.
    Show(attributeHolder.numbers().nftCount);
    _countText->setText(fmt::format("{}/5", _nftCount));
}

void ArmoryBlessingBonusController::Preview(const IAttributeHolder& oldAttributes,
                                            const IAttributeHolder& newAttributes) {
    // From here _nftCount is the count of the previewed outfit, and a popover opened now reckons
    // with it until Init or another Preview sets it again.
    Show(newAttributes.numbers().nftCount);
    const int change = CompareAttributes(oldAttributes, newAttributes).values.nftCount;
    const auto color = change < 0   ? _attributesConfig->decreaseColor()
                       : change > 0 ? _attributesConfig->increaseColor()
                                    : _attributesConfig->defaultColor();
    _countText->setText(fmt::format("<color={}>{}/5</color>", appearances::markOf(color), _nftCount));
}

Task<> ArmoryBlessingBonusController::OpenBlessingPopover() {
    co_await scope.join();
    auto& constants = _configSubsystem->server().itemCalculationConstants;
    // The explanation names what one item adds, taken from the attack share; the lines appended
    // below are multiplied by the count.
    auto text = filled(_blessingExplanationText.GetValue(),
                       {{"{bonusValue}", std::to_string(percentOf(constants.nftBonusAttributesAttack))},
                        {"{attributeColor}", appearances::markOf(_attributesConfig->increaseColor())}});
    for (auto attribute : _affectedAttributes) text += "\n" + BuildGenericAttributesText(attribute);
    co_await ui::UIInstancer::Instance()->SpawnPopover(find<Rect>()->toScreen(), _popoverTitle.GetValue(),
                                                       std::move(text));
}

std::string ArmoryBlessingBonusController::BuildGenericAttributesText(Attribute attribute) const {
    auto& constants = _configSubsystem->server().itemCalculationConstants;
    // Attributes other than these three get a share of 0 and so read "+0".
    const float share = attribute == Attribute::Hitpoints ? constants.nftBonusAttributesHp
                        : attribute == Attribute::Defense ? constants.nftBonusAttributesDefense
                        : attribute == Attribute::Attack  ? constants.nftBonusAttributesAttack
                                                          : 0;
    const auto color = _nftCount < 1 ? _attributesConfig->defaultColor() : _attributesConfig->increaseColor();
    // Filled in two passes: BuildAttributeText puts in the names, this one the value and its
    // colour. A share of 0.05 and three items make "+15".
    return filled(BuildAttributeText(attribute),
                  {{"{boostValue}", fmt::format("+{}", percentOf(share * float(_nftCount)))},
                   {"{boostColor}", appearances::markOf(color)}});
}

std::string ArmoryBlessingBonusController::BuildAttributeText(Attribute attribute) const {
    auto* look = _attributesConfig->GetAppearance(attribute);
    // An attribute without an appearance gives an empty text, though the popover still gets its
    // line break.
    if (!look) return "";
    return filled(_popoverBodyText.GetValue(), {{"{attribute}", std::string(nameOf(attribute))},
                                                {"{attributeShort}", look->shortName.GetValue()},
                                                {"{attributeLong}", look->fullName.GetValue()}});
}

}
