/*
 * Shows rewards of many kinds and lays them out in a row. RewardBox takes a reward from its spares
 * or makes one, and RewardController::Init reads the data for its type and ends in showItem or
 * showMisc, which both put it back on its card. For a notification, honourBest then moves the
 * worthiest one to the middle, Present enlarges it, and surround lays the others bare and places
 * them beside it. LayPlate relies on the offsets and widths which those steps leave in the reward.
 */
#include "game/Kit/Items/RewardController.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "engine/base/Json.h"
#include "engine/widgets/Layout.h"
#include "game/Kit/Standing/Countdown.h"

namespace tindlewick::items {

COMPONENT(MiscRewardController, Component)
COMPONENT(EquipmentFacts, Component)
COMPONENT(RewardController, Component)
COMPONENT(RewardButton, Button)
COMPONENT(RewardBox, Component)

using wire::NFTRewardType, wire::RewardType;

// ---- what is no item ---------------------------------------------------------------------------------------------
void MiscRewardController::show(Sprite icon, Rarity rarity) {
    auto& appearance = _itemsConfig->GetRarityAppearance(rarity);
    _backgroundImage->setSprite(appearance.backgroundImage);
    _borderImage->setColor(appearance.color);
    appearances::showOnCard(*_icon, icon);
    constexpr float usual = 196;    // for which pictures are measured
    // A card that has no width yet would shrink the picture to nothing. On one 98 wide the picture
    // gets half its size.
    if (const float width = find<Rect>()->width(); width > 0)
        _icon->rect().setSize(_icon->rect().size() * (width / usual));
}
// A reward without an appearance leaves the pictures as they were.
void MiscRewardController::Init(const MiscReward& reward) {
    if (auto* appearance = _rewardsConfig->GetAppearance(reward.rewardType, reward.boosterType, reward.energyType))
        show(appearance->icon, appearance->rarity);
}
void MiscRewardController::InitDust(Rarity rarity) {
    show(_itemsConfig->GetRarityAppearance(rarity).rewardImage, rarity);
}

// ---- what is known of an item ------------------------------------------------------------------------------------
void EquipmentFacts::Init(const ItemView& view) {
    const auto stack = stackOf(view, *_itemSubsystem);
    // The quality of the stack goes first; the item's own is used where there is no stack.
    _stars->Init(stack ? stack->QualityPercent() : view.item.nftItem.qualityPercent());
    _power->Init(view, Attribute::AncientPower);
    _item = view.item;
    // Fired last, so that listeners find the stars, the power and the item already set.
    onInit(view.item);
}

// ---- any reward --------------------------------------------------------------------------------------------------
void RewardController::Created() {
    if (auto* button = findBelow<Button>()) button->onClick.add(this, [this] { onClick(this); });
}

// With a card of 300 and no wider room the reward becomes 324 wide and its amount is scaled by 300
// / 196, about 1.53. The name gets size 32, since 300 / 10 is below the clamp, and the rarity 28.
void RewardController::setCardSize(float size, float room) {
    if (!_card) return;
    constexpr float usual = 196, margin = 24;
    _card->setSize(vec2(size));
    find<Rect>()->setWidth(std::max(room, size + margin));
    _amountText->transform().setLocalScale(vec3(size / usual));
    if (_rewardName) _rewardName->setFontSize(std::clamp(size / 10, 32.f, 44.f));
    if (_rarityName) _rarityName->setFontSize(std::clamp(size / 11, 28.f, 38.f));
}

static constexpr float usualSize = 1.52f, below = 0.962f;    // of a card: what is presented, and how low others stand

Color RewardController::light() const {
    return _isGolden ? Color{1, 0.87f, 0.5f, 1} : _itemsConfig->GetRarityAppearance(_rarity).color;
}
void RewardController::Shine(bool isOn, float size) {
    if (!_shine || !_card) return;
    // A presented picture takes its light along as it grows: a _size of 1.9 makes it 1.9 / 1.52 =
    // 1.25 times as large.
    _shine->rect().setSize(_card->size() * size * (_isPresented ? _size / usualSize : 1));
    _shine->setColor(light());
    SetActiveSafe(&_shine->object(), isOn);
}

// Rewards that are no items have no such line. showName hides it, so this has to come after the
// reward is filled.
void RewardController::TellRarity() {
    if (!_rarityName || !_item->object().isActiveSelf()) return;    // the page may still be hidden
    auto& appearance = _itemsConfig->GetRarityAppearance(_rarity);
    _rarityName->SetRef(appearance.singularName);
    _rarityName->setColor(appearance.fontColor);
    _rarityName->object().setActive(true);
}

// ---- without a card
static constexpr float rowGap = 24, plateEdge = 22;
// A card of 235 leaves the lines as they are; from 282 on the share stays at 1.2.
static float factsShare(float card) { return std::min(1.2f, card / 235); }    // their lines are made for a large one

// Takes back the offsets, the plate, the facts and the place of the light, so that a reused reward
// doesn't keep an earlier layout. A reward without _free has just its card and skips all of this.
void RewardController::layOnCard(bool isOnCard, bool isPresented) {
    if (!_free) return;
    _isPresented = isPresented;
    _aside = _room = _lower = 0;
    if (_plate) {
        _plate->object().parent()->setActive(false);
        _plate->object().parent()->setSiblingIndex(0);
    }
    SetActiveSafe(&_free->object(), !isOnCard);
    if (_shine) _shine->rect().setAt(vec2(0));
    // The card is made transparent and not inactive, because showFree, lightBrightest and Present
    // look at the active flag to tell an item from other rewards.
    for (auto* shown : {&_item->object(), &_miscRewardController->object()})
        if (auto* group = shown->find<OpacityGroup>()) group->setAlpha(isOnCard ? 1 : 0);
    if (_rewardName) _rewardName->setStyle(isPresented ? "Notice" : "Strong");
    if (_facts) SetActiveSafe(&_facts->object(), false);
    // rise and overhang read _isPresented and _size, so both have to be set before this line.
    if (auto* column = find<Column>()) column->setPadding({0, rise(), 0, overhang()});
}

void RewardController::showFree(float size) {
    auto* item = _item->object().isActiveSelf() ? itemController() : nullptr;
    // The free picture borrows sprite and colour from the card, so both kinds of card need a child
    // "Icon" with an Image.
    auto& icon = *(item ? item->object() : _miscRewardController->object()).at("Icon")->find<Image>();
    _free->setSprite(icon.sprite());
    _free->rect().setAt(vec2(0));
    _free->transform().setLocalScale(vec3(1));
    _free->setColor(icon.color());
    _free->rect().setSize(vec2(size));
}

void RewardController::LayBare() {
    if (!_free || !_card || !_rewardName) return;
    layOnCard(false);
    showFree(_card->height());
    _rewardName->setFontSize(std::clamp(_card->height() / 11, 28.f, 34.f));
    if (_plate) {
        _plate->setSprite(_plateBeside);
        _plate->object().parent()->setActive(true);
    }
    if (const std::string amount = _amountText->text(); !amount.empty() && _amountText->object().isActiveSelf()) {
        SetAmountText("");    // without a card's corner it would hang in the air
        // Built from _name and not from the label, so an amount that was added before can't be
        // added again.
        _rewardName->setText(_name + " " + amount);
    }
}

void RewardController::lightBrightest() {
    const float card = _card->height(), size = card * _size;
    auto* item = _item->object().isActiveSelf() ? itemController() : nullptr;
    const auto* type = item ? &item->itemView()->item.itemType : nullptr;
    const auto* head = type && _itemsConfig->isLong(*type) ? _heads.find(type->pawnType) : nullptr;
    constexpr float longer = 1.08f;    // what lies across leaves two corners free
    const float seen = head ? size * longer : size;
    // At the usual size of 1.52 the first two terms cancel out. With a card of 200 and a _size of
    // 2 they leave 100 - 52 = 48; a long item then loses a quarter of its extra length.
    const vec2 middle(0, (size - card) / 2 - overhang() - (seen - size) / 4);
    _brightest = head ? *head * seen : vec2(0);
    _free->rect().setSize(vec2(seen));
    // The picture moves sideways by as much as its brightest point is off the middle, and the
    // light moves up or down to that point, so the two meet.
    _free->rect().setAt(middle - vec2(_brightest.x, 0));    // it is in the middle
    if (_shine) _shine->rect().setAt(middle + vec2(0, _brightest.y));
}

void RewardController::Present(float presented) {
    if (!_free || !_card || !_rewardName) return;
    auto* item = _item->object().isActiveSelf() ? itemController() : nullptr;
    const bool isEquipment = item && item->itemView()->isEquipment();
    // Set before layOnCard, which needs it for the padding. Other rewards stop at 1.52 even where
    // more is asked for.
    _size = isEquipment ? presented : std::min(presented, usualSize);    // only that is a piece to be looked at
    layOnCard(false, true);
    const float size = _card->height();
    showFree(size * _size);
    lightBrightest();
    // After showFree, which would put the card's small picture back.
    if (isEquipment) _free->setSprite(_itemsConfig->grandImage(item->itemView()->item.itemType));
    const float letters = std::clamp(size / 5.6f, 36.f, 88.f);
    _rewardName->setFontSize(letters);
    const float line = _rewardName->rect().neededWidth(), room = std::max(size, find<Rect>()->width());
    // A name 1000 wide in a room of 800 gets 0.8 of its letters. Less than 0.7 is not given, so a
    // very long name can still be wider than the room.
    if (line > room) _rewardName->setFontSize(letters * std::max(0.7f, room / line));    // on one line
    // The second part is added to what the label says, so TellRarity has to write the plain rarity
    // anew before each Present.
    if (_rarityName) {
        _rarityName->setFontSize(std::clamp(size / 7.5f, 32.f, 60.f));
        if (isEquipment)
            _rarityName->setText(fmt::format(
                "{} – {}", _rarityName->text(),
                localization::translated("Heroes/" + std::string(nameOf(item->itemView()->item.itemType.pawnType)))));
    }
    // A mere kind has no quality of its own to tell of. The facts are made once and kept;
    // layOnCard hides them until they are needed again.
    if (isEquipment && item->itemView()->isOwned()) {
        if (!_facts) _facts = Instantiate<EquipmentFacts>(*_factsTemplate, &object());
        SetActiveSafe(&_facts->object(), true);
        _facts->Init(*item->itemView());
        for (auto& fact : _facts->object().children()) fact->transform().setLocalScale(vec3(factsShare(size)));
    }
    if (!_plate) return;
    _plate->setSprite(_plateBelow);
    _plate->object().parent()->setActive(true);
}

float RewardController::NameWidth() const { return _rewardName ? _rewardName->rect().neededWidth() : 0; }
// Tells something useful after Present, where lightBrightest sets the point, and needs _free.
vec2 RewardController::BrightestOnScreen() const { return _free->rect().toScreen(_brightest); }

void RewardController::LayPlate(float size) {
    if (!_plate) return;
    const float edge = _isPresented ? 26 : plateEdge;
    const float gap = find<Column>()->spacing();
    // Each caption below adds a gap, one more than there are between them. Two of 40 without
    // margins and a gap of 10 make -10 + 50 + 50 = 90.
    float width = find<Rect>()->width(), height = -gap;
    for (auto& text : captions()) {
        // The captions include the parent of the plate itself, which must not add to its own size.
        if (!text->object().isActiveSelf() || text == _plate->rect().above()) continue;
        const bool isFacts = _facts && text == _facts->find<Rect>();    // their lines are scaled
        // The needed sizes don't know of the scale that Present gave to the lines, so it is read
        // back from the first of them.
        const float share = isFacts ? text->inside().front()->transform().localScale().x : 1;
        height += text->neededHeight(width) * share + text->margin().top + text->margin().bottom + gap;
        constexpr float numbers = 330;    // of their row, which is wider
        if (isFacts) width = std::max(width, numbers * share + 2 * edge);
        if (isFacts && text->inside().size() < 2) continue;
        auto& widest = isFacts ? *text->inside().back() : *text;
        width = std::max(width, widest.neededWidth() * share + 2 * edge);
    }
    float top = rise() + _card->height() + gap - edge;
    if (!_isPresented) {    // its picture stands on it too, smaller than its card
        const float seen = size * _card->height(), above = below * _card->height() + _lower;
        height += seen + gap;
        // The smaller picture keeps its foot where the card's was. With a card of 200, a size of
        // 0.4 and no _lower, this is 192.4 + 200 - 80 - 22 = 290.4.
        top = above + _card->height() - seen - edge;
        // _room is the common width from StandBeside, which gives short names a plate as wide as
        // the longest.
        width = std::max(std::max(seen, NameWidth()) + 2 * edge, _room);
    }
    _plate->rect().setSize({width, height + 2 * edge});
    _plate->rect().setAt({_aside, -top});
}

float RewardController::overhang() const { return _isPresented ? _card->height() * (usualSize - 1) / 2 : 0; }
// How much higher a presented picture reaches than one of the usual size: 96 for a card of 200 at
// a _size of 2. Below 1.52 it is negative.
float RewardController::rise() const { return _isPresented ? _card->height() * (_size - usualSize) : 0; }

std::vector<Ref<Rect>> RewardController::captions() const {
    std::vector<Ref<Rect>> all;
    if (_plate && _plate->object().parent()->isActiveSelf()) all.push_back(_plate->rect().above());
    for (const Component* one :
         std::initializer_list<const Component*>{_rewardName.get(), _rarityName.get(), _facts.get()})
        if (one) all.push_back(one->find<Rect>());
    return all;
}

// Both showItem and showMisc end here, which is why a refilled reward is back on its card, without
// rarity, until someone lays it out again.
void RewardController::showName(std::string name) {
    layOnCard(true);
    if (_rarityName) _rarityName->object().setActive(false);
    _name = std::move(name);
    if (_rewardName) _rewardName->setText(_name);
}
void RewardController::SetAmountText(std::string text) {
    SetActiveSafe(&_amountText->object(), !text.empty());
    _amountText->setText(std::move(text));
}
// One or less shows no number at all, and a currency goes without the _times in front.
void RewardController::showAmount(int amount, bool isCurrency) {
    SetAmountText(amount > 1 ? (isCurrency ? "" : _times) + culture().format(amount, "N0") : "");
}

void RewardController::showItem(const Pin<ItemView>& view, RewardType type, int amount, std::string name) {
    _rewardType = type;
    _rarity = view->item.itemType.rarity;
    _isGolden = view->golden || view->item.nftItem.isGold();
    SetActiveSafe(&_miscRewardController->object(), false);
    SetActiveSafe(&_item->object(), true);
    _item->Init(view);
    showAmount(amount);
    // The controller is asked for the name after Init has given it the new view.
    showName(name.empty() ? _item->itemController()->GetItemName() : std::move(name));
}
void RewardController::showMisc(RewardType type, const LocalizedString* name) {
    _rewardType = type;
    _isGolden = false;
    _item->Clear();
    SetActiveSafe(&_item->object(), false);
    SetActiveSafe(&_miscRewardController->object(), true);
    showName(name && !name->IsEmpty() ? name->GetValue() : "");
}

void RewardController::InitEquipment(Pin<ItemView> itemView, int amount) {
    showItem(itemView, RewardType::NFT, amount, "");
}
void RewardController::InitChest(Pin<ItemView> chestView, int amount) {
    // Its code doesn't tell how rare it is, only the catalogue.
    auto& type = chestView->item.itemType;
    // The type is a reference into the view, so the catalogue's entry replaces it there, before
    // showItem reads the rarity. Without a match the view keeps its own.
    for (auto& known : _itemSubsystem->GetItemTypes())
        if (known.identifier.type == type.identifier.type && ItemSubsystem::TypeIsChest(known.identifier.type))
            type = known;
    showItem(chestView, RewardType::Chest, amount, "");
}
void RewardController::InitGem(Pin<ItemView> itemView, int amount) {
    auto* name = _rewardsConfig->GetName(NFTRewardType::Gem);
    showItem(itemView, RewardType::NFT, amount, name ? name->GetValue() : "");
    // After showItem, whose Init fills the card anew.
    _item->itemController()->SetImage(_itemsConfig->GetRarityAppearance(itemView->item.itemType.rarity).gemImage);
}
void RewardController::InitDust(Rarity rarity, int amount) {
    showMisc(RewardType::Dust, &_itemsConfig->GetRarityAppearance(rarity).dustName);
    _miscRewardController->InitDust(rarity);
    _rarity = rarity;
    showAmount(amount);
}
void RewardController::InitMisc(const MiscReward& reward, int amount) {
    // A reward that the config doesn't know gets an empty name and counts as common.
    auto* appearance = _rewardsConfig->GetAppearance(reward.rewardType, reward.boosterType, reward.energyType);
    showMisc(reward.rewardType, appearance ? &appearance->name : nullptr);
    _rarity = appearance ? appearance->rarity : Rarity::Common;
    _miscRewardController->Init(reward);
    showAmount(amount, _rewardsConfig->TypeIsCurrency(reward.rewardType));
    // Replaces what showAmount wrote, so here even a single point is shown, as "VIP +1".
    if (reward.rewardType == RewardType::VipXp) SetAmountText("VIP +" + culture().format(amount, "N0"));
}
void RewardController::InitBooster(const MiscReward& reward, std::chrono::milliseconds duration, int amount) {
    InitMisc(reward, amount);
    const auto hours = duration_cast<std::chrono::hours>(duration);    // how long it lasts, not when it ends
    // This takes the place of the amount from InitMisc. 90 minutes are no whole hours and go to
    // DurationText, 24 and 36 hours become "24h" and "36h", and 48 hours become "2d".
    SetAmountText(hours != duration                           ? standing::DurationText(duration)
                  : hours.count() % 24 || hours.count() == 24 ? fmt::format("{}h", hours.count())
                                                              : fmt::format("{}d", hours.count() / 24));
}

// ---- as it was promised ------------------------------------------------------------------------------------------
template <class T> static T read(const std::string& rewardData) {
    // Empty text is not valid JSON, so it stands for a reward with nothing but defaults.
    return rewardData.empty() ? T{} : fromJson<T>(rewardData);
}

// An item that isn't there yet. Where class, place and rarity are known, the first kind of that sort stands for it.
static Pin<ItemView> promised(const rewards::NFTRewardData& data, PawnType pawnType) {
    // A type that is named outright goes first; this guess is for data that has none.
    if (!data.nftType && data.class_ && data.category && data.rarity && *data.category <= Category::Feet)
        return Create<ItemView>(Item{GetItemType(*data.class_, *data.category, *data.rarity), {}});
    auto type = data.nftType.value_or(NftType::None);
    return Create<ItemView>(Item{{{type, Level::None},
                                  data.rarity.value_or(Rarity::Common),
                                  data.category.value_or(Category::Miscellaneous),
                                  pawnType},
                                 {}});
}

// Gives back the data of an NFT reward, and nothing for the other types. A type beyond Consumable
// throws, and malformed data may do so too.
std::optional<rewards::NFTRewardData> RewardController::Init(RewardType type, const std::string& rewardData,
                                                             int amount) {
    switch (type) {
    case RewardType::Virtual:
    case RewardType::NFT: {
        auto data = read<rewards::NFTRewardData>(rewardData);
        const bool isVirtual = type == RewardType::Virtual;
        auto view = promised(data, data.class_.value_or(isVirtual ? PawnType::Knight : PawnType::None));
        view->forceDefaultFrame = isVirtual;
        view->showNftSparkles = !isVirtual;
        view->forceNftFrame = !isVirtual || _hasPlainFrame;
        // Details need something to tell: both rarity and category for a virtual item, but either
        // a category or a class for a real one.
        view->showItemDetails = isVirtual ? data.rarity && data.category
                                          : data.category || data.class_.value_or(PawnType::None) != PawnType::None;
        view->golden = !isVirtual && data.minQuality == 255;
        if (!isVirtual && data.rewardType == NFTRewardType::Gem) InitGem(view, amount);
        else InitEquipment(view, amount);
        const auto sort = isVirtual ? NFTRewardType::Item : data.rewardType;
        auto* kind = _rewardsConfig->GetName(sort);
        if (sort == NFTRewardType::Item && data.rarity)
            if (auto* name = _anyItemNames.find(*data.rarity)) kind = name;
        // A known type keeps the name that its card gave it; the general one is for a promise that
        // leaves the type open.
        if (view->item.itemType.identifier.type == NftType::None && kind) showName(kind->GetValue());
        if (isVirtual) return {};
        return data;
    }
    case RewardType::Chest: {
        auto data = read<rewards::ChestRewardData>(rewardData);
        // Data without a type stands for the basic chest, at level one.
        auto view =
            Create<ItemView>(Item{ItemType::From(data.nftType.value_or(NftType::MiscChestSftBasic), Level::One), {}});
        view->forceNftFrame = !data.nonNft;
        view->showItemDetails = false;
        InitChest(view, amount);
        break;
    }
    // Dust has to name its rarity, as value() throws where there is none.
    case RewardType::Dust: InitDust(read<rewards::DustRewardData>(rewardData).rarity.value(), amount); break;
    case RewardType::Booster: {
        auto data = read<rewards::BoosterRewardData>(rewardData);
        InitBooster({.rewardType = type, .boosterType = data.boosterType}, std::chrono::milliseconds(data.duration),
                    amount);
        break;
    }
    case RewardType::Energy:
        InitMisc({.rewardType = type, .energyType = read<rewards::EnergyRewardData>(rewardData).type}, amount);
        break;
    default:
        // Plain types up to Consumable need no data of their own, just the amount.
        if (type > RewardType::Consumable)
            throw std::out_of_range(fmt::format("type: there is no reward {}", int(type)));
        InitMisc(type, amount);
    }
    return {};
}

// Any other state hides both marks and gives the picture its colours back.
void RewardController::SetClaimState(wire::RewardClaimState state) {
    SetActiveSafe(_claimable, state == wire::RewardClaimState::Claimable);
    SetActiveSafe(_claimed, state == wire::RewardClaimState::Claimed);
    if (_picture) _picture->setGrey(state == wire::RewardClaimState::Claimed);
}

// ---- many --------------------------------------------------------------------------------------------------------
void RewardBox::Clear() {
    // Rewards are hidden and kept for next, not destroyed, so references to them from an earlier
    // filling may later show something else.
    for (auto& reward : _rewardControllers) {
        SetActiveSafe(&reward->object(), false);
        _spare.push_back(reward);
    }
    _rewardControllers.clear();
}

RewardController& RewardBox::next() {
    if (_spare.empty()) _spare.push_back(Instantiate<RewardController>(*_template, _container.get()));
    auto reward = _spare.front();
    _spare.erase(_spare.begin());
    // A spare may date from before the last change of size, so it is set at each use.
    if (_cardSize > 0) reward->setCardSize(_cardSize, _room);
    SetActiveSafe(&reward->object(), true);
    _rewardControllers.push_back(reward);
    return *reward;
}

// Counts for rewards that are handed out from now on; those already shown keep their size. The 24
// has to match the margin in RewardController::setCardSize.
void RewardBox::setCardSize(float size, float room) {
    _cardSize = size, _room = room;
    if (auto* grid = _container->find<Grid>()) grid->setCell({std::max(room, size + 24), Size::automatic});
}

// Seven are four and three, not six and one.
void RewardBox::arrange() {
    auto* grid = _container->find<Grid>();
    // Both divisions round up: 13 rewards with six columns need three rows, and so get five
    // columns. An empty box counts as one, or the next line would divide by zero.
    const int count = std::max(1, int(_rewardControllers.size())), rows = (count + _columns - 1) / _columns;
    if (grid) grid->setColumns((count + rows - 1) / rows);
}

// Its name on one line with those of the others, until it shows something else.
void RewardController::StandBeside(int place, float away, float room, float letters, float lower) {
    if (!_card || !_rewardName) return;
    constexpr float seen = 0.4f;    // of a card, as they land there
    const float card = _card->height(), width = find<Rect>()->width();
    _room = room;
    _lower = lower;
    // The row already puts the reward at its place times the width and gap, so this is just the
    // rest. At place -1, with a width of 220 and an away of 300, it is 244 - 300 = -56, further to
    // the left.
    _aside = (place < 0 ? 1.f : -1.f) * (float(std::abs(place)) * (width + rowGap) - away);
    const float side = (width - std::max(card, room)) / 2;
    // What is added on the left is taken off on the right, which moves the contents without
    // changing their width. A room wider than the reward makes the sides negative.
    if (auto* column = find<Column>())
        column->setPadding({side + _aside, card * below + lower, side - _aside, (seen - 1) / 2 * card});
    // Multiplies the size that LayBare has just set; a second call without LayBare would shrink
    // the name twice.
    _rewardName->setFontSize(_rewardName->fontSize() * letters);
}

// In the middle of a row, where the light is.
void RewardBox::honourBest() {
    const auto count = _rewardControllers.size();
    // With more than one row there is no single middle, so the rewards stay as they are.
    if (count == 0 || int(count) > _columns) return;
    // Reused rewards may stand in another order, so they are first lined up as they were filled.
    // Moving the best one then leaves the order of the others alone.
    for (std::size_t i = 0; i < count; ++i) _rewardControllers[i]->object().setSiblingIndex(int(i));
    // The same one that a show lets come last.
    auto best = _rewardControllers.begin();
    // Of equals the later one wins: with worths of 3, 5 and 5 it is the third.
    for (auto reward = best; reward != _rewardControllers.end(); ++reward)
        if ((*reward)->worth() >= (*best)->worth()) best = reward;
    (*best)->object().setSiblingIndex(int(count / 2));
    (*best)->TellRarity();
    if (!_presentsBest) return;
    (*best)->Present(_presentedSize);
    // Needs Present first, since the facts and the rise of the best one decide where the others
    // go.
    surround(**best);
}

// All others have plates of one size beside that of the best one.
void RewardBox::surround(RewardController& best) {
    constexpr float screen = 2100;                      // the narrowest there is
    const float step = best.tellsFacts() ? 60 : -86;    // their plates begin so much lower; higher than a single line
    const float facts = 455 * factsShare(best.cardSize());
    // The index of the best one is also the number of those before it.
    const int middle = best.object().siblingIndex(), after = int(_rewardControllers.size()) - 1 - middle;
    const float width = best.find<Rect>()->width();
    const float half = std::max({width, best.NameWidth() + 2 * plateEdge, best.itemController() ? facts : 0}) / 2;
    // With an even count the best one is off the centre: of four it has two before it and one
    // after, and stands half a step to the right. The left side then has that much more space.
    const float aside = float(middle - after) * (width + rowGap) / 2;
    float room = 0;    // for the longest name
    for (auto& reward : _rewardControllers) {
        if (reward.get() == &best) continue;
        // Before the width is asked for, because LayBare changes the size of the letters and may
        // add the amount to the name.
        reward->LayBare();
        room = std::max(room, reward->NameWidth() + 2 * plateEdge);
    }
    const float longest = room;
    const std::array sides{std::pair(middle, screen / 2 + aside), std::pair(after, screen / 2 - aside)};
    // Each plate takes its room and one gap. With a half of 300 and two others in a side of 1050,
    // the room is at most 750 / 2 - 24 = 351.
    for (auto [others, side] : sides)
        if (others > 0) room = std::min(room, (side - half) / float(others) - rowGap);
    // The distance from the middle of the best one to that of its neighbour. In the same example
    // both bounds meet: 300 + 24 + 175.5 and 1050 - 375 - 175.5 are 499.5.
    float first = half + rowGap + room / 2;
    for (auto [others, side] : sides)
        if (others > 0) first = std::min(first, side - float(others - 1) * (room + rowGap) - room / 2);
    // The edges of a plate don't shrink, so they are taken off first: from 500 down to 351 the
    // letters get 307 / 456, about 0.67 of their size.
    const float letters = (room - 2 * plateEdge) / (longest - 2 * plateEdge);
    for (auto& reward : _rewardControllers) {
        // Negative before the best one, positive after it, and zero for the best one itself, which
        // is left alone.
        const int place = reward->object().siblingIndex() - middle;
        if (place)
            reward->StandBeside(place, first + float(std::abs(place) - 1) * (room + rowGap), room, letters,
                                best.rise() + step);
    }
}

void RewardBox::Init(const std::vector<wire::RewardDefinition>& rewardDefinitions, bool hideWhenEmpty) {
    Clear();
    for (auto& definition : rewardDefinitions) next().Init(definition);
    arrange();
    // Also shows the box again when a later filling has something in it. Without the flag its
    // visibility is left to the caller.
    if (hideWhenEmpty) SetActiveSafe(&object(), !rewardDefinitions.empty());
}

void RewardBox::Init(const rewards::NotificationRewards& rewards) {
    Clear();
    for (auto& chest : rewards.chests) {
        auto view = Create<ItemView>(Item{chest.itemType, {}});
        view->forceNftFrame = !chest.nonNft;
        view->showLevelOnGroup = true;
        view->showItemDetails = false;
        next().InitChest(view, chest.amount);
    }
    const bool isOnlyOne = rewards.chests.size() + rewards.items.size() + rewards.dusts.size() + rewards.boosters.size()
                               + rewards.miscRewards.size()
                           == 1;
    for (auto& item : rewards.items) {
        auto view = Create<ItemView>(item);
        view->showItemDetails = false;
        view->showQualityInPercent = isOnlyOne;    // large enough to be read
        next().InitEquipment(view, 1);
    }
    for (auto& dust : rewards.dusts) next().InitDust(dust.rarity, dust.amount);
    for (auto& booster : rewards.boosters)
        next().InitBooster({.rewardType = RewardType::Booster, .boosterType = booster.boosterType},
                           std::chrono::milliseconds(booster.duration), 1);
    for (auto& reward : rewards.miscRewards) next().InitMisc(reward, reward.amount);
    arrange();
    // Comes when all are filled, since it compares their worth and measures their names.
    honourBest();
}

}
