#pragma once

#include "engine/widgets/Pointer.h"
#include "engine/widgets/Widget.h"

namespace tindlewick::tutorial {

/// What a click on an allowed element does beside being told.
ENUM(ClickThrough, std::int32_t, None = 0, First, All)

/// Catches every click on the screen below it, and passes on those that the lesson allows. What lies in an allowed
/// element belongs to it. The first of what is hit gets the click, or all; a handler never gets one click twice.
class TutorialClickBlocker : public Widget, public PointerClickHandler {
public:
    using Objects = std::vector<Ref<SceneObject>>;

    ClickThrough ClickThroughMode = ClickThrough::All;
    Event<Ref<SceneObject>> OnAllowedClicked;
    Event<> OnOtherClicked;    ///< nothing that is allowed lies there

    void SetActive(bool value) { object().setActive(value); }
    void Allow(const Objects& objects);    ///< they must stand on a canvas
    void Disallow(const Objects& objects);
    void Clear() { _allowedObjects.clear(); }
    bool IsValid(const Ref<SceneObject>& target) const;
    bool HasAllowedAt(vec2 pixel) const;

    /// Until one of those among them that are allowed is clicked.
    Task<> WaitForClickOn(Objects targets);
    /// Whoever stops waiting leaves them as they were.
    Task<> AllowAndWaitForClickOn(Objects targets, ClickThrough mode = ClickThrough::All, bool disallowAfter = true);

    void OnPointerClick(PointerEvent& event) override;
    bool takesPointer() const override { return true; }

private:
    Objects _allowedObjects;    // in the order in which they were allowed
    Busy _isProcessingClick;
};

}
