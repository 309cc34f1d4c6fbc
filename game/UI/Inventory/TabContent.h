#pragma once

#include "game/Kit/Items/ItemGridController.h"

namespace tindlewick::inventory {

/// What lies under one tab of the inventory. Only the chosen one is active, and only that one listens.
class TabContent : public Component {
public:
    virtual void Activate() { SetActiveSafe(&object(), true); }
    virtual void Deactivate() {
        _listening.end();
        SetActiveSafe(&object(), false);
    }

protected:
    /// A panel beside the list, which makes room for it. It takes the place of the one before, and goes with the tab.
    template <class T> T& OpenDetails(const SceneObject& source) { return *openPanel(source).template find<T>(); }
    void ChooseFirst(const items::ItemGridController& list);
    bool hasDetails() const;

    Scope _listening{scope};

private:
    SceneObject& openPanel(const SceneObject& source);
};

}
