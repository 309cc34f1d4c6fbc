/*
 * Decides which clicks get through to the screens while a lesson runs. OnPointerClick looks for
 * the pixel in each allowed element and what lies in it, raises OnAllowedClicked for each element
 * hit, and then sends down, click and up to the handlers it finds. The waits listen to that event,
 * so they see an allowed click even when nothing is passed on.
 */
#include "game/Kit/Tutorial/TutorialClickBlocker.h"

#include "engine/base/Waits.h"
#include "engine/widgets/Interface.h"

#include <deque>
#include <set>

namespace tindlewick::tutorial {

COMPONENT(TutorialClickBlocker, Widget)

// ---- what is allowed
void TutorialClickBlocker::Allow(const Objects& objects) {
    for (auto& each : objects) {
        if (!each || !each->findAbove<Canvas>())
            throw std::invalid_argument(fmt::format("'{}' can't be clicked: it stands on no canvas",
                                                    each ? each->name() : std::string("none")));
        // Kept free of duplicates, so one click raises the event once for an element.
        if (!IsValid(each)) _allowedObjects.push_back(each);
    }
}

void TutorialClickBlocker::Disallow(const Objects& objects) {
    for (auto& each : objects) std::erase(_allowedObjects, each);
}

bool TutorialClickBlocker::IsValid(const Ref<SceneObject>& target) const {
    return target && std::ranges::find(_allowedObjects, target) != _allowedObjects.end();
}

Task<> TutorialClickBlocker::WaitForClickOn(Objects targets) {
    // A target that isn't allowed would never raise the event. With none left the wait returns at
    // once instead of hanging.
    std::erase_if(targets, [this](auto& each) { return !IsValid(each); });
    if (targets.empty()) co_return;
    const Promise<> clicked(scope);
    Scope waiting{scope};
    waiting.atEnd(OnAllowedClicked.add(this, [targets, clicked](const Ref<SceneObject>& object) {
        if (std::ranges::find(targets, object) != targets.end()) clicked.Resolve();
    }));
    co_await clicked;
}

Task<> TutorialClickBlocker::AllowAndWaitForClickOn(Objects targets, ClickThrough mode, bool disallowAfter) {
    Allow(targets);
    Scope waiting;
    // The capture sets the new mode right now; the body puts the old one back when the scope ends,
    // also if the wait is given up.
    waiting.atEnd([=, self = Ref<TutorialClickBlocker>(this), before = std::exchange(ClickThroughMode, mode)] {
        if (!self) return;
        self->ClickThroughMode = before;
        if (disallowAfter) self->Disallow(targets);
    });
    const Held clicked(WaitForClickOn(targets));
    co_await clicked;
}

// ---- clicks
namespace {

// A group that lets no pointer through cuts off everything in it, a clipping part only the pixels
// outside its own rect.
bool isCut(const SceneObject& object, vec2 pixel) {
    auto* group = object.find<OpacityGroup>();
    if (group && group->isEnabled() && !group->takesPointer()) return true;
    auto* rect = object.find<Rect>();
    for (auto& component : object.components())
        if (auto* drawn = dynamic_cast<Drawn*>(component.get()))
            if (component->isActive() && drawn->hidesOutside() && !rect->isUnder(pixel)) return true;
    return false;
}

bool isHit(const SceneObject& object, vec2 pixel) {
    auto* rect = object.find<Rect>();
    return rect && rect->isUnder(pixel) && std::ranges::any_of(object.components(), [](auto& component) {
               auto* drawn = dynamic_cast<Drawn*>(component.get());
               return drawn && component->isActive() && drawn->takesPointer();
           });
}

// The element first, then what is in it, level by level.
TutorialClickBlocker::Objects hitsIn(SceneObject& element, vec2 pixel) {
    TutorialClickBlocker::Objects hits;
    // An element scrolled out of a clipping list isn't hit, even if its own rect lies under the
    // pixel.
    for (auto* above = element.parent(); above; above = above->parent())
        if (isCut(*above, pixel)) return hits;
    for (std::deque<SceneObject*> next{&element}; !next.empty(); next.pop_front()) {
        auto& object = *next.front();
        // Children are queued only past this check, so a cut takes the whole branch; a parent that
        // is merely missed doesn't, as a child may reach beyond it.
        if (!object.isActive() || isCut(object, pixel)) continue;
        if (isHit(object, pixel)) hits.push_back(&object);
        for (auto& child : object.children()) next.push_back(child.get());
    }
    return hits;
}

using Told = std::set<const void*>;

template <class Handler>
void tell(const Ref<SceneObject>& hit, PointerEvent event, Told& told, void (Handler::*hear)(PointerEvent&)) {
    auto* handler = hit ? hit->findAbove<Handler>() : nullptr;
    // A label and an icon in one button both lead up to the button's handler; the second is turned
    // away here.
    if (!handler || !told.insert(handler).second) return;
    if constexpr (std::same_as<Handler, PointerClickHandler>) Interface::current().OnClick(hit);
    (handler->*hear)(event);
}

}

bool TutorialClickBlocker::HasAllowedAt(vec2 pixel) const {
    return std::ranges::any_of(_allowedObjects, [=](auto& each) { return each && !hitsIn(*each, pixel).empty(); });
}

void TutorialClickBlocker::OnPointerClick(PointerEvent& event) {
    // A handler may cause another click while this one is passed on; that one is dropped.
    const auto processing = _isProcessingClick.take();
    if (!processing) return;
    // Who hears of the click may end the step, and allow others: this click was made before.
    const auto mode = ClickThroughMode;
    const auto allowed = _allowedObjects;
    const PointerEvent click = event;
    Told told;
    bool isMeant = false;
    for (auto& element : allowed) {
        if (!element) continue;
        auto hits = hitsIn(*element, click.position);
        if (hits.empty()) continue;
        isMeant = true;
        OnAllowedClicked(element);
        if (mode == ClickThrough::None) continue;
        // For a button hit together with its label, only the button is kept.
        if (mode == ClickThrough::First) hits.resize(1);
        for (auto& hit : hits) {
            auto passed = click;
            passed.hovered = passed.pressed = hit;
            tell(hit, passed, told, &PointerDownHandler::OnPointerDown);
            tell(hit, passed, told, &PointerClickHandler::OnPointerClick);
            tell(hit, passed, told, &PointerUpHandler::OnPointerUp);
        }
    }
    if (!isMeant) OnOtherClicked();
}

}
