#include "game/UI/HUD/Pawns/PawnEquipment.h"

namespace tindlewick::hud {

COMPONENT(PawnEquipment, Panel)

using items::Item, items::ItemType, items::NFTItem;

static std::vector<std::optional<Item>> gemsIn(const wire::MatchItem& item, const wire::GameplayPawn& pawn) {
    std::vector<std::optional<Item>> gems;
    auto* sockets = pawn.sockets.find(item.nft);
    for (auto& id : sockets ? *sockets : std::vector<std::string>{}) {
        auto gem = std::ranges::find(pawn.gems, id, &wire::NakamaItem::nft);
        if (gem == pawn.gems.end()) gems.emplace_back();
        else gems.push_back(Item{ItemType::From(gem->type, gem->level), NFTItem::From(*gem)});
    }
    return gems;
}

// An empty slot shows the broken thing that everybody has.
void PawnEquipment::Init(const wire::GameplayPawn& pawn) {
    for (auto& [category, card] : _items) {
        auto view = Create<items::ItemView>();
        view->showItemDetails = false;
        auto* worn = pawn.equipment.find(category);
        auto item = std::ranges::find(pawn.items, worn ? *worn : "", &wire::MatchItem::matchItemId);
        if (worn && item != pawn.items.end()) {
            view->item.itemType = ItemType::From(item->type, item->level);
            view->item.nftItem = {.id = item->nft, .quality = item->quality, .nonNft = item->nonNft};
            view->gems = gemsIn(*item, pawn);
        } else view->item.itemType = items::GetItemType(pawn.type, category, items::Rarity::Common);
        card->Init(view);
    }
}

}
