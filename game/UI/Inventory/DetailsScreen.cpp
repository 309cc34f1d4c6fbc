/*
 * Keeps at most one current details panel beside a list. Opening another replaces it, and closing
 * the current one takes the selection off the entries below the body. Late in each frame the
 * body's right margin is fitted to the panel, so the list gives way to it and takes the room back
 * afterwards.
 */
#include "game/UI/Inventory/DetailsScreen.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(DetailsScreen, Component)

SceneObject& DetailsScreen::OpenDetails(const SceneObject& source) {
    auto before = _details;
    auto& panel = ui::UIInstancer::Instance()->SpawnSlider(source, _beside.get());
    // Must point to the new panel before the old one is hidden below. The old one's close handler
    // then sees that it is no longer current and leaves the new selection alone.
    _details = &panel;
    if (before) panel.ComeAtOnce();
    panel.onClosed.add(this, [this, closed = Ref(&panel)] {
        if (_details != closed) return;
        _details = {};
        for (auto* list : _body->object().findAllBelow<items::ItemGridController>(false))
            for (auto& entry : list->entries())
                if (std::exchange(entry->selected, false)) entry->FireItemUpdated();
    });
    if (before) before->Hide(true, true);
    return panel.object();
}

void DetailsScreen::CloseDetails() {
    if (_details) _details->Close();
}

void DetailsScreen::ChooseFirst(const items::ItemGridController& list) {
    auto& entries = list.entries();
    if (std::ranges::any_of(entries, &items::ItemView::selected, &Pin<items::ItemView>::operator*)) return;
    // An entry that helps somebody comes first, then the first one that isn't missing. With
    // neither there is nothing to tell about, so the panel closes.
    auto first = std::ranges::find_if(entries, [](auto& entry) { return entry->isBetter; });
    if (first == entries.end()) first = std::ranges::find_if(entries, [](auto& entry) { return !entry->isMissing; });
    if (first == entries.end()) return CloseDetails();
    // Copied out of the list, because a click handler may build the entries anew and leave the
    // iterator dangling.
    const auto chosen = *first;
    chosen->FireItemClicked();
    chosen->FireItemUpdated();
}

void DetailsScreen::LateUpdate() {
    SetActiveSafe(_coveredByDetails, !_details);
    auto margin = _body->margin();
    margin.right = 0;
    if (auto* panel = _details ? _details->object().child("Panel") : nullptr) {
        constexpr float gap = 32;
        auto &content = *_body->above(), &screen = *find<Rect>();
        const auto inner = content.onScreen(), outer = screen.onScreen();
        // Room already free to the right of the content, turned from screen units into the
        // layout's own. With a screen 1920 wide on display and 960 in layout, content ending at
        // 1800 leaves 120 * 960 / 1920 = 60. A panel of 400 then needs a margin of 400 + 32 - 60 =
        // 372.
        const float beside = (outer.x + outer.width - inner.x - inner.width) * screen.width() / outer.width;
        margin.right = std::max(0.f, panel->find<Rect>()->width() + gap - beside);
    }
    if (margin != _body->margin()) _body->setMargin(margin);
}

Task<> KeepInSight(Ref<items::ItemGridController> kinds, items::ItemTypeIdentifier identifier) {
    co_await kinds->scope.join();
    co_await WaitFor::Frames(2);    // by then it is laid out anew
    auto& kindsShown = kinds->entries();
    const auto place =
        std::ranges::find(kindsShown, identifier, [](auto& view) -> auto& { return view->item.itemType.identifier; });
    // For a kind that isn't listed this equals the number of entries, so the check against end()
    // has to come before it is used.
    const int index = int(place - kindsShown.begin());
    // Its row is the first then: none is cut at the upper edge.
    if (place != kindsShown.end() && !kinds->IsInSight(index))
        co_await kinds->ScrollToIndex(index, 0.2f, Ease::OutCubic);
}

}
