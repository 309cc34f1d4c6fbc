#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::hud {

/// Lets the hero of a card be pulled out of its list onto the board. Up and down it moves the list, as long as the
/// finger stays there.
class CardPull : public MatchWidget, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    Ref<ScrollView> _moved;    // the list, until the finger leaves it
};

}
