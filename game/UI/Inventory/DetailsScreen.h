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

private:
    void LateUpdate() override;
    Ref<Rect> _body;                                    // keeps clear of the panel beside it
    std::vector<Ref<SceneObject>> _coveredByDetails;    // too wide for what is left: away meanwhile
    FIELDS(_body, _coveredByDetails)
    Ref<slideins::SlideIn> _details;
};

/// Scrolls to a kind that went out of sight when its list made room for the panel.
Task<> KeepInSight(Ref<items::ItemGridController> kinds, items::ItemTypeIdentifier identifier);

}
