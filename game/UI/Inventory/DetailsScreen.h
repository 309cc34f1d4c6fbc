#pragma once

#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/SlideIns/SlideIn.h"

namespace tindlewick::inventory {

/// A screen with a panel about one entry of its list. The list makes room for it.
class DetailsScreen : public Component {
public:
    SceneObject& OpenDetails(const SceneObject& source);
    void CloseDetails();
    bool hasDetails() const { return bool(_details); }
    /// Unless something is chosen in it: what makes a hero stronger, or else the first that there is.
    void ChooseFirst(const items::ItemGridController& list);

private:
    void LateUpdate() override;
    Ref<Rect> _body;                         // keeps clear of the panel beside it
    Ref<SceneObject> _beside;                // where that one lies: the filter comes over it
    Maybe<SceneObject> _coveredByDetails;    // away meanwhile
    FIELDS(_body, _beside, _coveredByDetails)
    Ref<slideins::SlideIn> _details;
};

/// Scrolls to a kind that went out of sight when its list made room for the panel.
Task<> KeepInSight(Ref<items::ItemGridController> kinds, items::ItemTypeIdentifier identifier);

}
