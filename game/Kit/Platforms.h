#pragma once

#include "engine/base/Platform.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/ScrollView.h"

namespace tindlewick::kit {

ENUM(RuntimePlatform, std::int32_t, Desktop = 0, Android, Ios)    // as Platform::Kind

/// Gives a list other physics under a finger than under a wheel.
class ScrollReactPlatformInteraction : public Component {
    Task<> Start() override;
    ScrollPhysics _mobile, _desktop;
    FIELDS(_mobile, _desktop)
};

/// Shows its element only on chosen platforms.
class ActiveOnPlatform : public Component {
    Task<> Start() override;
    std::vector<RuntimePlatform> _platforms;
    FIELDS(_platforms)
};

/// Stops what moves an element when the element goes.
class TweenKiller : public Component {
    void Destroyed() override;
};

/// Marks the badge that tells of something new.
class NotificationBadge : public Component {};

/// Opens panels from the header of a menu.
class MenuHeaderController : public Component {
public:
    void ShowSettings();
    void ShowNotifications();

private:
    Asset<SceneObject> _settingsTemplate, _notificationsTemplate;
    Ref<Rect> _parentSettings;
    FIELDS(_settingsTemplate, _notificationsTemplate, _parentSettings)
    OPERATIONS(ShowSettings, ShowNotifications)
};

/// Where screens are put that belong to no other: the scene tells it, whoever opens screens asks for it.
struct TopLevel {
    Ref<Canvas> canvas;
    Ref<Rect> permanentOverlay;
};
class TopLevelCanvas : public Component {
    void Created() override;
    Maybe<Rect> _permanentOverlay;
    Maybe<Canvas> _overrideCanvas;
    FIELDS(_permanentOverlay, _overrideCanvas)
};

/// What a dragged element may be dropped into.
class DragElementParentContainer : public Component {
public:
    virtual bool IsAvailable() const = 0;
};

/// Reports the size that another widget needs as its own.
class CloneLayoutElement : public Widget {
public:
    float neededWidth() override { return _target->neededWidth(); }
    float neededHeight(float width) override { return _target->neededHeight(width); }

private:
    Ref<Rect> _target;
    FIELDS(_target)
};

}
