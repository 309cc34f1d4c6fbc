#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Layout.h"

namespace tindlewick::mainmenu {

/// The hub's rarer places, folded behind one button. They live on while nobody sees them, and its mark tells when
/// something waits in one of them.
class HubMenu : public Component {
public:
    void OpenPlaces() { Unfold(true); }
    void ClosePlaces() { Unfold(false); }
    bool isOpen() const { return _isOpen; }
    bool Holds(const Component& one) const { return one.object().isBelow(_places->object()); }
    bool Hides(const Component& one) const { return !_isOpen && Holds(one); }
    SceneObject& mark() const { return *_mark; }    ///< on the button

private:
    Task<> Start() override;
    void Unfold(bool isOpen);
    Ref<OpacityGroup> _places;
    Ref<Grid> _grid;
    Ref<SceneObject> _shade;    // a press beside them leads back
    Ref<SceneObject> _mark;
    FIELDS(_places, _grid, _shade, _mark)
    OPERATIONS(OpenPlaces, ClosePlaces)
    bool _isOpen = false;
};

}
