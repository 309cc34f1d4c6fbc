/*
 * Shows what a merge of three pieces would give, requests it on confirmation, and plays the flight
 * afterwards. Open stores the pieces in _input and the result's attributes in _toAttributes,
 * because Confirm and the click handlers from Created run later and read them there. Open also
 * starts the flight's opening animation, which prepares what Confirm needs for Fly.
 */
#include "game/UI/Inventory/MergeItems.h"

#include "game/UI/Inventory/KindHeader.h"

namespace tindlewick::inventory {

COMPONENT(InventoryMergeItemsPopupController, Component)

void InventoryMergeItemsPopupController::Created() {
    _outputAttributes->OnAttributeClicked.add(this, [this](Ref<items::AttributeController> row) {
        // Open leaves _toAttributes empty if there is no stack for the result; a click on a row
        // then does nothing.
        if (_toAttributes) Explain(row, _outputItem->itemView()->item.itemType.identifier, *_toAttributes).forget();
    });
    _qualityAttribute->onClick.add(this, [this] { Explain(*_qualityAttribute); });
}

static Pin<ItemView> viewOf(Item item) {
    auto view = Create<ItemView>(std::move(item));
    view->showOriginalQuality = view->showQualityInPercent = true;
    return view;
}

Promise<player::PopupResult> InventoryMergeItemsPopupController::Open(const items::MergeMatch& input,
                                                                      const Item& output) {
    _input = input;
    for (std::size_t i = 0; i < _input.size(); ++i) _inputItems[i]->Init(viewOf(_input[i]));
    auto result = viewOf(output);
    result->showSockets = false;
    _outputItem->Init(result);
    _itemName->setText(_outputItem->ItemName());
    _title->SetSubstitution("{level}", std::to_string(int(output.itemType.identifier.level)));

    // The result is measured against the piece of the highest quality, so the rows show the gain
    // over the best one. The input must not be empty, as the iterator is dereferenced at once.
    auto& best = *std::ranges::max_element(_input, {}, [](auto& item) { return item.nftItem.quality; });
    const auto from = _itemSubsystem->GetAttributeStack(best);
    _toAttributes = _itemSubsystem->GetAttributeStack(output.itemType.identifier, output.nftItem.quality, false, {},
                                                      output.itemType.identifier.level);
    if (from && _toAttributes) {
        _outputAttributes->InitControls(from->WithQuality, _toAttributes->WithQuality);
        auto quality = [](auto& stack) { return items::AttributeValue(stack.Quality(), stack.QualityPercent()); };
        _qualityAttribute->SetValue(quality(_toAttributes->WithQuality));
        _qualityAttribute->SetBaseValue(quality(from->WithQuality));
    }
    ShowGems();
    _flight->Open().forget();
    return find<popups::Popup>()->Show();
}

// They come back with the merge, so their player should know them.
void InventoryMergeItemsPopupController::ShowGems() {
    std::vector<std::pair<Item, int>> kinds;
    for (auto& piece : _input)
        for (auto& gem : _itemSubsystem->GetSocketedGems(piece)) {
            // An entry may be empty; it adds no tile.
            if (!gem) continue;
            // Gems are grouped by item type across the pieces: two of one type in the first piece
            // and one in the third become a single tile with a count of 3.
            auto same = std::ranges::find(kinds, gem->itemType, [](auto& kind) { return kind.first.itemType; });
            if (same != kinds.end()) ++same->second;
            else kinds.emplace_back(*gem, 1);
        }
    SetActiveSafe(_gems, !kinds.empty());
    for (auto& [gem, count] : kinds) {
        auto& tile = *Instantiate(*_outputGemTemplate, _outputGemTemplate->parent());
        auto view = Create<ItemView>(gem);
        view->itemCount = count;
        view->isGroup = view->showLevelOnGroup = true;
        view->showItemCount = count > 1;
        view->showItemDetails = false;
        view->OnItemClicked.add(
            this, [place = Ref(tile.find<Rect>())](Ref<ItemView> view) { Explain(place, view->item).forget(); });
        tile.find<items::UniversalItemElement>()->Init(view);
        tile.setActive(true);
    }
}

Task<> InventoryMergeItemsPopupController::Confirm() {
    co_await scope.join();
    {
        // The hold ends with this block, before the flight starts.
        auto waiting = _confirmLoadable->Hold();
        try {
            co_await _itemSubsystem->Merge(_input[0].nftItem.id, _input[1].nftItem.id, _input[2].nftItem.id);
        } catch (const std::exception&) {
            player::playerMessages().ShowErrorMessage(std::current_exception());
            // Nothing flies and the popup gets no answer here, so the question remains and can be
            // confirmed again.
            co_return;
        }
    }
    co_await _flight->Fly();
    // Answered only now, because an earlier Yes would let the caller go on while the things are
    // still flying.
    find<popups::Popup>()->Yes();
}

}
