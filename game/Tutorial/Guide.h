#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/GuideTargets.h"
#include "game/Kit/Tutorial/Tutorial.h"

namespace tindlewick::tutorial {

/// How one step looks: what it says, and how its element is framed and pointed at.
struct GuideStep {
    LocalizedString text;    ///< without one, the hand alone has to do
    Position position = Position::TopRight;
    vec2 offset{0};     ///< of what it says, in its own sizes
    vec2 pointer{0};    ///< of what is only shown: away from the element, in its sizes
    float borderScale = 1;
    Padding padding;
    bool isLight = false;    ///< nothing is dimmed: it speaks of more than its element
    FIELDS(text, position, offset, pointer, borderScale, padding, isLight)
};

/// Leads through some screens of the hub, once in a player's life: it dims them, points at one element after the other,
/// and lets through only the click that it wants. The element itself does the work. The player may leave it at any
/// time, and an element that doesn't come, or goes, ends it too.
class Guide : public Component {
public:
    bool WasCompleted() const { return _profileSubsystem->prefs().GetBool(completedKey()); }
    bool ShouldRun();    ///< never while a screen covers the hub
    Task<> Begin();      ///< until its layer is gone again
    void Leave() { _lesson.end(); }

protected:
    struct Way {
        ClickThrough mode = ClickThrough::All;
        std::function<bool()> isDone;    ///< the click had its effect; else it is asked for again
        float moveDuration = 0;          ///< of the pointer
        bool slides = false;             ///< the hole goes there from where it is
        bool hideGuideAfter = true, hideOverlayAfter = true;
        std::vector<Substitution> substitutions;
    };
    using Look = std::function<Rect*()>;

    void Created() override;
    virtual std::string name() const = 0;    ///< its events begin with it
    virtual const char* completedKey() const = 0;
    virtual bool IsWanted() = 0;
    virtual Task<> Steps() = 0;    ///< joins _lesson, as all that it waits for

    Task<Ref<Rect>> Find(Look look);    ///< as soon as it can be seen and stands still; fails when it doesn't come
    Task<> ClickOn(Ref<Rect> target, Ref<Rect> location, GuideStep step, Way way);
    Task<> Show(Ref<Rect> target, Ref<Rect> location, GuideStep step, Way way);    ///< until it has been read
    /// The player does as he likes until he leaves the screen.
    Task<> LetLeave(Ref<Rect> exit, Ref<Rect> location, GuideStep step);
    Task<> WaitForMainMenuFunctionSpawn(ui::MainMenuFunction function);
    void Tell(const std::string& event) const;
    static const Ref<Tutorial>& layer() { return ui::UIInstancer::Instance()->Tutorial(); }

    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Scope _lesson{scope};

private:
    Task<> PointAt(GuideType type, Ref<Rect> target, Ref<Rect> location, GuideStep step, Way way);
    /// In the hub: whoever would rather fight leaves the guide by that.
    void LetPlay(const Ref<Rect>& target, Scope& meanwhile);
    Task<bool> StandsStill(Ref<Rect> target);    ///< after a while; else it has gone
    void KeepWayOutFree();                       ///< it covers nothing that can be pressed
    Ref<SceneObject> _wayOut;
    float _wayOutAt = 0;
    ui::MainMenuFunction _open = ui::MainMenuFunction::None;    // behind doors that are open again
};

/// One whose elements bear tags of that kind.
template <class Tag, class Store> class GuideWith : public Guide {
protected:
    using Target = decltype(std::declval<Tag>().Value());

    Tag* Find(Target value) const {
        return _targetStore->template Get<Tag>([value](auto& tag) { return tag.Value() == value; });
    }
    Task<> ClickOn(Target value, std::string event, Way way = {}) {
        co_await _lesson.join();
        const Ref<Rect> target = co_await Guide::Find([this, value] { return rectOf(value); });
        co_await Guide::ClickOn(target, Find(value)->GuideLocation(), _steps.slot(value), std::move(way));
        Tell(event);
    }
    Task<> Show(Target value, std::string event, Way way = {}) {
        co_await _lesson.join();
        const Ref<Rect> target = co_await Guide::Find([this, value] { return rectOf(value); });
        co_await Guide::Show(target, Find(value)->GuideLocation(), _steps.slot(value), std::move(way));
        Tell(event);
    }
    Task<> LetLeave(Target value, std::string event) {
        co_await _lesson.join();
        const Ref<Rect> target = co_await Guide::Find([this, value] { return rectOf(value); });
        co_await Guide::LetLeave(target, Find(value)->GuideLocation(), _steps.slot(value));
        Tell(event);
    }
    Rect* rectOf(Target value) const {
        auto* tag = Find(value);
        return tag ? tag->Target() : nullptr;
    }

    Asset<Store> _targetStore;
    Map<Target, GuideStep> _steps;
};

}
