/*
 * Fills a showcase page with sample data, so that the item, reward, merge, rank and panel controls
 * can be seen without a running game. catalogue() opens the item system, thing() builds an item on
 * it, and the samples hand such items to the real controllers when they are created.
 * ItemListSample also lends its views to the panels, and sends every change of filter or sorting
 * through Show().
 */
#include "game/Kit/Showcase/Showcase.h"

#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::kit {

COMPONENT(kit::TabController<ShowcaseTab>, Component)
COMPONENT(ShowcaseTabs, kit::TabController<ShowcaseTab>)
COMPONENT(ItemSample, Component)
COMPONENT(SocketSample, Component)
COMPONENT(RewardSample, Component)
COMPONENT(ItemListSample, Component)
COMPONENT(MergeListSample, Component)
COMPONENT(ValueSamples, Component)
COMPONENT(PanelSamples, Component)

using namespace items;

// The page has no project around it that would open the catalogue.
static ItemSubsystem& catalogue() {
    // The setup lives in the constructor of an object that the application hands out, so it
    // belongs to the making of that object and not to each call. The item system comes last, after
    // communication and configuration.
    struct Opened {
        Opened() {
            library().single<communication::CommunicationSubsystem>().Setup();
            library().single<config::ConfigSubsystem>().Setup();
            library().single<ItemSubsystem>().Setup();
        }
    };
    Application::current().get<Opened>();
    return library().single<ItemSubsystem>();
}

static Item thing(NftType type, Level level, int quality) {
    // A type that the catalogue doesn't know is built from type and level alone, so a sample can
    // still show it.
    auto known = catalogue().GetItemTypeByIdentifier({type, level});
    Item item{known ? *known : ItemType::From(type, level), {}};
    // The id holds just type and level, so two equal things share it. Lists that look items up by
    // id have to add something, as views() does.
    item.nftItem.id = fmt::format("{}-{}", std::uint32_t(type), int(level));
    item.nftItem.identifier = item.itemType.identifier;
    item.nftItem.quality = quality;
    return item;
}

// ---- one item ----------------------------------------------------------------------------------------------------
void ItemSample::Created() {
    auto view = Create<ItemView>(thing(_item.type, _item.level, _item.qualityPoints()));
    // A promised item keeps its type but loses its token data. This has to come before the next
    // line, whose flag would otherwise be wiped.
    if (_isPromised) view->item.nftItem = {};
    view->item.nftItem.nonNft = _isBound;
    view->isGroup = view->showItemCount = _count > 1;
    view->showItemDetails = view->isGroup || _isMissing;
    view->itemCount = _count;
    // Multiplied as BigInteger because 64 bits end near 9.2 times 10 to the 18th, which a price of
    // 10 would already pass.
    view->price = BigInteger(std::int64_t(_price)) * BigInteger(1'000'000'000'000'000'000);
    view->selected = _selected, view->checkable = view->checked = _checked, view->isMissing = _isMissing;
    view->pending = _pending, view->closable = _closable, view->equipState = _equipState;
    view->showQualityInPercent = _inPercent;
    if (!_action.IsEmpty()) view->action = ItemAction{_action, {}};
    // None stands for an empty socket and is passed on as one, so the gems keep their places.
    for (auto gem : _gems)
        view->gems.push_back(gem == NftType::None ? std::nullopt : std::optional(thing(gem, Level::One, 0)));
    view->OnItemClicked.add(this, [](Ref<ItemView> view) { view->selected = !view->selected; });
    // Clicks lead from Equipped to ReadyToUnlock and then to NotEquipped, where further clicks
    // leave it.
    view->OnItemEquippedClicked.add(this, [](Ref<ItemView> view) {
        view->equipState =
            view->equipState == EquipState::Equipped ? EquipState::ReadyToUnlock : EquipState::NotEquipped;
    });
    // Handed over last, when the view has all its values and listeners.
    find<ItemViewElement>()->setData(view);
}

void SocketSample::Created() {
    auto& socket = *find<ItemSocketController>();
    if (_locked) socket.Lock(_unlockable);
    if (_unlockable) socket.SetUnlockPrice("40");
    if (_gem != NftType::None) socket.SetGem(thing(_gem, Level::One, 0));
    if (_selected) socket.Select();
    socket.setPending(_pending);
    socket.onClearClick.add(this, [](Ref<ItemSocketController> socket) { socket->Clear(); });
}

void RewardSample::Created() {
    // Called for its setup alone, which the reward needs in place before Init().
    catalogue();
    auto& reward = *find<RewardController>();
    reward.Init(_reward);
    reward.SetClaimState(_state);
}

// ---- lists -------------------------------------------------------------------------------------------------------
ItemViews ItemListSample::views(int count) {
    std::vector<ItemType> types;
    for (auto& type : catalogue().GetItemTypes())
        if (type.rarity != Rarity::Common && type.category <= Category::Feet) types.push_back(type);
    ItemViews views;
    for (int i = 0; i < count; ++i) {
        // Steps of 37 mix the types: out of 100 they pick 0, 37, 74, 11. At least one type has to
        // pass the filter above, since the index is a remainder by their number.
        auto& type = types[std::size_t(i * 37) % types.size()];
        // Quality stays from 0 to 255: the first ones get 0, 53, 106, 159, 212, 9.
        auto item = thing(type.identifier.type, type.identifier.level, (i * 53) % 256);
        // The index makes the id unique, which ShowDetails() relies on to find the right
        // controller.
        item.nftItem.id += fmt::format("-{}", i);
        views.push_back(Create<ItemView>(item));
    }
    return views;
}

void ItemListSample::Created() {
    // The views are made once and kept. Show() passes on a selection of them, so a chosen item
    // stays chosen when the filter changes, and listeners are added a single time.
    _all = views(_count);
    for (auto& view : _all) view->OnItemClicked.add(this, &ItemListSample::ShowDetails);
    _sortButtons->onSort.add(this, [this](kit::SortKey, kit::SortDirection) { Show(); });
    _filter.OnUpdate.add(this, &ItemListSample::Show);
    _attributes->InitControls();
    Show();
}

// It covers the whole screen, so it lies on its canvas.
void ItemListSample::OpenFilter() {
    // Made on first use and kept for later. It works on _filter itself, whose OnUpdate leads back
    // to Show().
    if (!_filterPanel)
        _filterPanel = Instantiate<FilterController>(library().get("Kit/ItemFilter"), &findAbove<Canvas>()->object());
    _filterPanel->Open(&_filter);
}

void ItemListSample::Show() {
    ItemViews shown;
    std::ranges::copy_if(_all, std::back_inserter(shown),
                         [this](auto& view) { return _filter.matches(view->item.itemType); });
    auto worth = [this](const Pin<ItemView>& view) {
        if (_sortButtons->sortKey() == kit::SortKey::Level) return int(view->item.itemType.identifier.level);
        auto stack = stackOf(*view, *_itemSubsystem);
        // Views without a stack count as 0 and so come first in ascending order.
        return stack ? stack->GetAttributeValue(Attribute::AncientPower).whole : 0;
    };
    // Stable, so items of equal worth keep the order of _all.
    if (_sortButtons->sortKey() != kit::SortKey::None) std::ranges::stable_sort(shown, std::less(), worth);
    // The whole list is turned round, equal items included. Without a sort key this simply
    // reverses the order of _all.
    if (_sortButtons->sortDirection() == kit::SortDirection::Descending) std::ranges::reverse(shown);
    _items->Initialize(std::move(shown), _filter);
}

void ItemListSample::ShowDetails(Ref<ItemView> view) {
    view->selected = true;
    _name->setText(_items->GetItemViewControllerByNFTId(view->item.nftItem.id)->itemController->GetItemName());
    if (auto stack = stackOf(*view, *_itemSubsystem)) _attributes->InitControls(*stack);
}

void MergeListSample::Created() {
    std::vector<Pin<MergeItemView>> merges;
    for (auto type : {NftType::ArcherWeaponEpic1, NftType::KnightChestRare1, NftType::MageHeadUncommon1}) {
        MergeMatch match{thing(type, Level::Two, 220), thing(type, Level::Two, 200), thing(type, Level::Two, 160)};
        merges.push_back(Create<MergeItemView>(match, GetMergeResultItem(match)));
    }
    find<MergeItemGridController>()->Initialize(std::move(merges));
}

void ValueSamples::Created() {
    auto& ranks = library().single<config::ConfigSubsystem>().server().rankInformation;
    int number = 0;
    for (auto& ribbon : _ribbons->children()) {
        // Ribbons show every third rank: 0, 3, 6 and so on, in the order of the children.
        const auto rank = wire::Rank(3 * number++);
        ribbon->find<standing::RankRibbon>()->Init(rank);
        auto* information = ranks.find(rank);
        // Two stars above the least for the rank, or just two when the configuration doesn't list
        // it.
        ribbon->findBelow<standing::RankStarController>()->Init(rank, (information ? information->minStars : 0) + 2);
    }
    int rarity = 0;
    for (auto* dust : _dust->findAllBelow<DustController>()) {
        // Raised before use, so the first is 1 and the division is valid. The amounts are 1240,
        // 620, 413.
        ++rarity;
        dust->Init(Rarity(rarity), 1240 / rarity);
    }
    using enum assets::AssetType;
    std::vector<Pin<assets::PlayerAsset>> all;
    for (auto type : {Stamina, Cashgames, Runestones, PremiumCurrency, DustEpic, XPBooster, BattleTowerAttempts, ZELT})
        all.push_back(Create<assets::PlayerAsset>(assets::NakamaAsset{.type = type, .amount = 12}));
    _assets->Initialize(std::move(all));
}

// ---- panels ------------------------------------------------------------------------------------------------------
void PanelSamples::OpenSelection() {
    struct Builder : ItemSelectionController::ViewBuilder {
        ItemViews Build(const ItemSubsystem&, bool initial) override {
            auto views = ItemListSample::views(40);
            // The third view starts out selected on the initial build, to show how a choice made
            // earlier looks.
            views[2]->selected = initial;
            return views;
        }
    };
    Instantiate<ItemSelectionController>(library().get("Kit/ItemSelection"), &findAbove<Canvas>()->object())
        ->Open(Create<Builder>());
}

void PanelSamples::ShowRewards() {
    rewards::NotificationRewards all{.chests = {{ItemType::From(NftType::MiscChestEpic, Level::One), 2, true}}};
    // The views serve just as a source of items here, and are dropped once these are copied out.
    for (auto& view : ItemListSample::views(4)) all.items.push_back(view->item);
    all.dusts = {{Rarity::Rare, 15}, {Rarity::Epic, 4}};
    all.boosters = {{wire::BoosterType::ZELT, 2 * 3'600'000, 0.25f}};
    all.miscRewards = {
        {.rewardType = wire::RewardType::PremiumCurrency, .amount = 1250},
        {.rewardType = wire::RewardType::Runestones, .amount = 12},
        {.rewardType = wire::RewardType::Energy, .energyType = assets::EnergyType::Stamina, .amount = 5}};
    Instantiate<AddItemsController>(library().get("Rewards/AddItems"))->InitRewards(all);
}

}
