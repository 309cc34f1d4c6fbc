/*
 * Runs a guide over the hub's screens on the shared lesson layer and clears it away however the
 * steps end. A step polls until its element stands still in sight, frames it and points at it,
 * then waits for a click or until its text is read; if the element moves meanwhile, it is framed
 * again. The methods that Steps() waits for join _lesson first, so Leave() unwinds the running
 * step into Begin() by ending that scope. _open follows the hub's events and tells which screen is
 * open.
 */
#include "game/Tutorial/Guide.h"

#include "engine/base/Waits.h"
#include "engine/widgets/Interface.h"
#include "game/Core/Player/Analytics.h"
#include "game/UI/MainMenu/Hub.h"

namespace tindlewick::tutorial {

COMPONENT(Guide, Component)

using ui::MainMenuFunction;

void Guide::Created() {
    auto& instancer = *ui::UIInstancer::Instance();
    instancer.OnMainMenuFunctionSpawned.add(this, [this](MainMenuFunction function) { _open = function; });
    // What has left says nothing of what is open now, so that is asked for. LetLeave() depends on
    // it: it waits for _open to fall back to None.
    instancer.OnMainMenuFunctionLeft.add(
        this, [this](MainMenuFunction) { _open = ui::UIInstancer::Instance()->GetCurrentMainMenuFunction(); });
}

bool Guide::ShouldRun() {
    return !WasCompleted() && ui::UIInstancer::Instance()->GetCurrentMainMenuFunction() == MainMenuFunction::None
           && IsWanted();
}

void Guide::Tell(const std::string& event) const { analytics::LogEvent(name() + event); }

Task<> Guide::Begin() {
    // Joins scope, not _lesson: Leave() has to stop the steps while this method lives on to record
    // the end and take down the layer.
    co_await scope.join();
    const Ref<Tutorial> layer = Guide::layer();
    if (!layer) co_return;
    layer->Activate();
    layer->ClickBlocker().SetActive(true);
    _wayOut = Instantiate(library().get("Tutorial/WayOut"), &layer->object());
    _wayOut->findBelow<Button>()->onClick.add(this, &Guide::Leave);
    // The button's home. KeepWayOutFree() counts from here and not from where the button was last
    // put, so its moves don't add up.
    _wayOutAt = _wayOut->findBelow<Button>()->find<Rect>()->at().x;
    Tell("Started");
    std::exception_ptr failure;
    try {
        co_await Steps();
    } catch (const Cancelled&) {    // the player has left
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) logFailure(failure);
    // Reached after the last step, after leaving and after a logged failure alike, so none of them
    // leaves the guide to be run again.
    _profileSubsystem->prefs().SetBool(completedKey(), true).forget();
    if (_wayOut) Destroy(_wayOut);
    if (layer) co_await layer->Deactivate(false);
}

// ---- elements
static bool isSame(const Frame& a, const Frame& b) {
    // Both limits are exclusive: a middle that moved by 3 and 4 is 5 away and counts as still, one
    // that moved by 6 does not.
    constexpr float close = 6;
    return glm::distance(a.middle, b.middle) < close && glm::distance(a.size, b.size) < close;
}
// It may have slid away, or lie outside of its list.
static bool isInSight(const Ref<Rect>& target) {
    if (!target || !target->object().isActive()) return false;
    const auto middle = target->onScreen().middle();
    const vec2 screen(Application::current().get<Screen>().size);
    auto hides = [&](const Rect& above) {
        return std::ranges::any_of(above.object().components(), [&](auto& component) {
            auto* drawn = dynamic_cast<Drawn*>(component.get());
            return drawn && component->isActive() && drawn->hidesOutside() && !above.isUnder(middle);
        });
    };
    for (auto* above = target->above(); above; above = above->above())
        if (hides(*above)) return false;
    return middle.x > 0 && middle.y > 0 && middle.x < screen.x && middle.y < screen.y;
}

Task<Ref<Rect>> Guide::Find(Look look) {
    co_await _lesson.join();
    constexpr int interval = 100, patience = 15'000;
    Frame before;
    // Two looks in a row have to agree, so an element that is still sliding in isn't returned. One
    // first seen after 300 ms comes back at 400 ms if it hasn't moved. After 150 looks the step
    // fails, and Begin() logs it.
    for (int waited = 0; waited < patience; waited += interval) {
        const Ref<Rect> found = look();
        const auto now = isInSight(found) ? Frame(*found) : Frame();
        if (now.size.x > 0 && isSame(before, now)) co_return found;
        before = now;
        co_await Delay(interval);
    }
    throw std::runtime_error(fmt::format("what the {} wants to show next didn't come", name()));
}

Task<bool> Guide::StandsStill(Ref<Rect> target) {
    co_await _lesson.join();
    Frame before;
    // At most ten looks, about a second. An element still moving after the last one gives true as
    // long as it is in sight, and the caller then frames it again.
    for (int looks = 0; looks < 10 && target && !isSame(before, *target); ++looks) {
        before = *target;
        co_await Delay(100);
    }
    co_return isInSight(target);
}

Task<> Guide::WaitForMainMenuFunctionSpawn(MainMenuFunction function) {
    co_await _lesson.join();
    constexpr int patience = 20'000;
    auto opened = Until([&] { return _open == function; }, 0);
    co_await Race({opened, Delay(patience)});
    if (_open != function) throw std::runtime_error(fmt::format("a screen that the {} needs didn't open", name()));
}

// It moves along the upper edge, no farther than it must.
void Guide::KeepWayOutFree() {
    if (!_wayOut) return;
    auto& button = *_wayOut->findBelow<Button>();
    auto& rect = *button.find<Rect>();
    const float unit = Interface::current().unit(), screen = float(Application::current().get<Screen>().size.x);
    auto own = rect.onScreen().grown(6 * unit);
    // Measured as if the button stood at home: if it is now 40 units to the right of _wayOutAt,
    // the area goes back by 40 times unit.
    own.x += (_wayOutAt - rect.at().x) * unit;
    std::vector<Area> taken;
    for (auto& scene : Application::current().get<Scenes>().loaded())
        for (auto& root : scene->roots())
            for (auto* control : root->findAllBelow<Selectable>(false)) {
                const auto area = control->find<Rect>()->onScreen();
                const bool isBeside = area.y < own.y + own.height && own.y < area.y + area.height;
                // Only controls at the same height matter, as the button moves sideways. One that
                // is half a screen wide or wider is passed over, since it could rule out nearly
                // the whole edge.
                if (control != &button && isBeside && area.width < screen / 2) taken.push_back(area);
            }
    auto isFree = [&](float moved) {
        const float left = own.x + moved * unit, right = left + own.width;
        return left > 0 && right < screen
               && std::ranges::none_of(taken, [&](auto& it) { return it.x < right && left < it.x + it.width; });
    };
    // Tries 0, then 20 to the left, 20 to the right, 40 to the left and so on up to 780, so the
    // nearest free place wins, and the left one on a tie. If none is free, the button stays where
    // it is.
    for (float moved = 0; moved < 800; moved += 20)
        for (float to : {-moved, moved})
            if (isFree(to)) return rect.setAtX(_wayOutAt + to);
}

// ---- one step
Task<> Guide::PointAt(GuideType type, Ref<Rect> target, Ref<Rect> location, GuideStep step, Way way) {
    co_await _lesson.join();
    const Ref<Tutorial> layer = Guide::layer();
    auto& guide = layer->Guide();
    auto& overlay = layer->Overlay();
    KeepWayOutFree();
    co_await All({guide.ChangeType(type, true), type == GuideType::Click
                                                    ? guide.PointAt(location, step.position, way.moveDuration)
                                                    : guide.MoveTo(location, step.pointer, way.moveDuration)});
    // The element may have gone while the hand moved. Returning quietly is enough, since ClickOn()
    // and Show() then see for themselves that it is out of sight.
    if (!isInSight(target)) co_return;
    if (step.isLight) co_return co_await All({overlay.IsVisible() ? overlay.Hide() : Task<>(), guide.Show()});
    const CutoutStyle style{.pixelsPerUnit = step.borderScale, .padding = step.padding};
    auto framing = !overlay.IsCutoutVisible() ? overlay.ShowCutout(*target, style)
                   : way.slides               ? overlay.MoveCutout(*target, style)
                                              : overlay.TeleportCutout(*target, style);
    co_await All({overlay.IsVisible() ? Task<>() : overlay.Show(), framing});
    co_await guide.Show();
}

static Speech speechOf(const GuideStep& step, const std::vector<Substitution>& substitutions) {
    return {.localized = step.text, .substitutions = substitutions, .position = step.position, .offset = step.offset};
}

void Guide::LetPlay(const Ref<Rect>& target, Scope& meanwhile) {
    // ClickOn() comes here on each round, so what the last one allowed is taken back before
    // anything new is allowed.
    meanwhile.end();
    using enum EquipWeaponTarget;
    auto* tag = library().single<EquipWeaponGuideTargetStore>().Get<EquipWeaponGuideTarget>(
        [](auto& one) { return one.Value() == MainMenuRankedPlayButton; });
    const Ref<Rect> play = tag ? tag->Target() : nullptr;
    auto hubOf = [](const Ref<Rect>& it) { return it ? it->findAbove<mainmenu::MainMenuController>() : nullptr; };
    if (play == target || !hubOf(play) || hubOf(play) != hubOf(target)) return;    // another screen covers it
    const TutorialClickBlocker::Objects button{&play->object()};
    const Ref<TutorialClickBlocker> blocker = &layer()->ClickBlocker();
    blocker->Allow(button);
    meanwhile.atEnd([=] {
        if (blocker) blocker->Disallow(button);
    });
    meanwhile.atEnd(blocker->OnAllowedClicked.add(this, [=, this](const Ref<SceneObject>& clicked) {
        // Leave() unwinds ClickOn() and with it the scope that holds this handler, so it is
        // planned instead of being called from within the event.
        if (clicked == button[0]) PlanAction(this, [this] { Leave(); }, 0);
    }));
}

// A click counts as soon as the element is there. Should that move, say with the window, the hand follows.
Task<> Guide::ClickOn(Ref<Rect> target, Ref<Rect> location, GuideStep step, Way way) {
    co_await _lesson.join();
    const Ref<Tutorial> layer = Guide::layer();
    auto wait = [&] { return layer->ClickBlocker().AllowAndWaitForClickOn({&target->object()}, way.mode); };
    std::optional<Held> clicked;    // it doesn't outlive the guide
    Scope meanwhile;
    // clicked is refilled only after a click that isDone() didn't accept. A round caused by
    // movement keeps the same wait, so a click between two rounds isn't lost.
    for (clicked.emplace(wait());;) {
        LetPlay(target, meanwhile);
        if (!clicked->IsFinished()) co_await PointAt(GuideType::Click, target, location, step, way);
        if (!clicked->IsFinished()) layer->Guide().ShowPopover(speechOf(step, way.substitutions)).forget();
        const auto shown = isInSight(target) ? Frame(*target) : Frame();
        // The click, a loss of sight or a move of 6 or more ends the wait. Without a click
        // StandsStill() decides between another round and giving up; the click is tested again
        // after it, as it may come during that second.
        co_await Until([&] { return clicked->IsFinished() || !isInSight(target) || !isSame(shown, *target); }, 0);
        if (clicked->IsFinished()) {
            meanwhile.end();
            co_await WaitFor::Frames(1);
            if (!way.isDone || way.isDone()) break;
            clicked.emplace(wait());
        } else if (!co_await StandsStill(target) && !clicked->IsFinished())
            throw std::runtime_error(fmt::format("what the {} shows is gone", name()));
    }
    co_await All({way.hideGuideAfter ? layer->Guide().Hide() : Task<>(),
                  way.hideOverlayAfter ? layer->Overlay().Hide() : Task<>()});
}

Task<> Guide::Show(Ref<Rect> target, Ref<Rect> location, GuideStep step, Way way) {
    co_await _lesson.join();
    const Ref<Tutorial> layer = Guide::layer();
    for (;;) {
        co_await PointAt(GuideType::Show, target, location, step, way);
        auto read = layer->Guide().ShowPopover(speechOf(step, way.substitutions));
        const auto shown = isInSight(target) ? Frame(*target) : Frame();
        co_await Until([&] { return read.IsFinished() || !isInSight(target) || !isSame(shown, *target); }, 0);
        if (read.IsFinished()) break;
        if (!co_await StandsStill(target) && !read.IsFinished())
            throw std::runtime_error(fmt::format("what the {} shows is gone", name()));
    }
    co_await All({way.hideGuideAfter ? layer->Guide().Hide() : Task<>(),
                  way.hideOverlayAfter ? layer->Overlay().Hide() : Task<>()});
}

// Here nobody needs a way out of the guide, and what it says would soon lie in the way. The hand is gone while
// something else covers the way out.
Task<> Guide::LetLeave(Ref<Rect> exit, Ref<Rect> location, GuideStep step) {
    co_await _lesson.join();
    const Ref<Tutorial> layer = Guide::layer();
    co_await PointAt(GuideType::Click, exit, location, step, {});
    _wayOut->setActive(false);
    layer->Guide().ShowPopover(speechOf(step, {})).forget();
    layer->ClickBlocker().SetActive(false);
    Scope reading{scope};
    reading.atEnd(Interface::current().OnClick.add(this, [layer](const Ref<SceneObject>&) {
        if (layer) layer->Guide().HidePopover().forget();
    }));
    while (_open != MainMenuFunction::None && exit) {
        auto* top = Interface::current().hit(exit->onScreen().middle());
        const bool isFree = top && top->object().isBelow(exit->object());
        if (isFree != layer->Guide().IsVisible) co_await (isFree ? layer->Guide().Show() : layer->Guide().Hide());
        co_await Delay(100);
    }
    // A guide may go on in the hub after this, as EquipWeaponGuide does, so the blocker and the
    // way out are put back for its next step.
    layer->ClickBlocker().SetActive(true);
    _wayOut->setActive(true);
    co_await layer->Guide().Hide();
}

}
