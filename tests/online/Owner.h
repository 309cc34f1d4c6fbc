#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "tests/online/Visitor.h"

#include <gmock/gmock.h>

namespace tindlewick::online {

/// Somebody rich who does things with his things. Whatever he does may be refused, come late or be cut off.
struct Owner : Visitor {
    explicit Owner(server::RunningServer& server) : Visitor(server, "rich") {}
    items::ItemSubsystem& store() { return game.single<items::ItemSubsystem>(); }

    /// As soon as it has popped in.
    template <class F> Selectable* cardOf(F is) {
        Selectable* card = nullptr;
        game.await([&] {
            for (auto* one : all<items::ItemController>())
                if (one->itemView() && is(*one->itemView()) && canPress(*one->find<Selectable>()))
                    card = one->find<Selectable>();
            return bool(card);
        });
        return card;
    }

    std::vector<std::string> ids() {
        std::vector<items::ItemTypeIdentifier> kinds;
        for (auto& type : store().GetItemTypes()) kinds.push_back(type.identifier);
        std::vector<std::string> ids;
        for (auto& thing : store().GetNFTItemsByIdentifiers(kinds, true, true, true))
            if (!items::ItemSubsystem::TypeIsChest(thing.identifier.type)) ids.push_back(thing.id);
        return ids;
    }
    /// Nothing is missing, shown twice or waits for ever, whatever became of the last deed.
    void expectTruth() {
        Entered here(&game.application);
        game.control("mend");
        game.await([&] { return !isBusy(); });
        wait(12);    // transactions end, and a line that was cut is back
        while (auto* popup = openPopup()) popup->Cancel(), wait(0.5);
        auto owned = game.run([&] { return game.communication->nakama().rpc().ReadAllItem({}, 800); });
        std::vector<std::string> truth;
        for (auto& item : owned.items)
            if (!items::ItemSubsystem::TypeIsChest(item.type)) truth.push_back(item.nft);
        EXPECT_THAT(ids(), testing::UnorderedElementsAreArray(truth));
        for (auto& id : truth) EXPECT_FALSE(store().ItemIsPending(id)) << id;
        for (auto* grid : all<items::ItemGridController>()) {
            std::set<std::string> shown;
            for (auto& view : grid->entries())
                if (!view->item.nftItem.id.empty()) EXPECT_TRUE(shown.insert(view->item.nftItem.id).second);
        }
    }
};

}
