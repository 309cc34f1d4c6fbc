#pragma once

#include "engine/base/InputEvents.h"
#include "engine/base/Platform.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Tutorial/Tutorial.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::pictures {

/// Somebody who plays the tutorial as it asks him to: he reads each text, and taps where the pointer points. He knows
/// nothing else: of the turn that he has for himself he only finds the end. One with a will of his own first tries
/// what lies around what the hand proposes.
class Pupil {
public:
    explicit Pupil(std::function<void(double seconds)> pass) : pass(std::move(pass)) {}

    double reading = 3;                ///< seconds that a text takes
    int taps = 0;                      ///< that the lessons asked for
    std::vector<std::string> texts;    ///< that were read
    bool isHasty = false;              ///< he taps what the hand shows before its words are there
    bool endsTurn = true;              ///< the one that he has for himself; else its time runs out
    Random* will = nullptr;

    /// Whether nobody leads him any more.
    static bool isFree() { return matches().match() && matches().match()->type() == match::MatchType::AI; }

    /// Until the next thing to tap has stood there long enough: that place, in pixels. None once the match has ended.
    std::optional<vec2> next() {
        std::string text;
        double waited = 0, idle = 0;
        for (; !hasEnded(); pass(frame)) {
            const auto place = wanted();
            if (!place) {
                if ((idle += frame) > (isFree() ? 200 : 30))
                    throw std::runtime_error("the tutorial asks for nothing any more");
                waited = 0;
                if (idle > 5) _last.reset();    // what comes there then is another thing
                continue;
            }
            idle = 0;
            if (const auto now = textShown(); now != text) text = now, waited = 0;
            if ((waited += frame) < (isHasty && !isFree() ? 0.1 : text.empty() ? 1 : reading)) continue;
            if (!text.empty()) texts.push_back(text);
            if (place != std::exchange(_last, place)) _again = 0;
            if (++_again > (isHasty ? 60 : 6)) throw std::runtime_error("nothing comes of a tap: " + text);
            return place;
        }
        return std::nullopt;
    }
    void tap(vec2 place) {
        using enum InputEvent::Kind;
        for (auto kind : {PointerMove, PointerDown, PointerUp}) {
            const bool isPhone = Application::current().platform().kind() != Platform::Kind::Desktop;
            Application::current().get<InputEvents>().add(
                {.kind = kind, .pointer = isPhone ? 0 : InputEvent::mouse, .position = place});
            pass(frame);
        }
    }
    bool play() {
        auto place = next();
        if (place && will && layer() && layer()->Guide().CurrentType() == tutorial::GuideType::Click) {
            const vec2 reach = vec2(Application::current().get<Screen>().size) / 5.f;
            tap(*place + reach * vec2(will->range(-1.f, 1.f), will->range(-1.f, 1.f)));
            pass(0.5);
            place = next();
        }
        if (place) tap(*place), ++taps;
        return bool(place);
    }

private:
    static constexpr double frame = 0.02;

    static match::MatchSubsystem& matches() { return library().single<match::MatchSubsystem>(); }
    static bool hasEnded() { return matches().match() && matches().match()->ended(); }
    static tutorial::Tutorial* layer() {
        auto& layer = ui::UIInstancer::Instance()->Tutorial();
        return layer && layer->object().isActive() ? layer.get() : nullptr;
    }
    static std::string textShown() {
        auto* popover = layer() ? layer()->Guide().findBelow<tutorial::TutorialPopover>() : nullptr;
        auto* text = popover && popover->IsVisible() ? popover->findBelow<Text>() : nullptr;
        return text ? text->text() : "";
    }

    /// A notice that waits for any tap, the button of a text, or what the hand shows.
    std::optional<vec2> wanted() const {
        Ref<hud::HeadUpDisplay> display = matches().gameplay().HUD;
        if (!display || !matches().match()) return std::nullopt;
        for (auto* label : display->notice().object().findAllBelow<Text>(false))
            if (label->object().name() == "SubText" && label->color().a > 0.9f) return vec2(8, 300);
        if (!layer()) return isFree() && endsTurn ? endOfTurn(*display) : std::nullopt;
        auto& guide = layer()->Guide();
        if (!guide.IsVisible || guide.IsMoving() || guide.find<OpacityGroup>()->alpha() < 1) return std::nullopt;
        if (guide.CurrentType() == tutorial::GuideType::Click) return guide.find<Rect>()->toScreen();
        auto* button = guide.findBelow<Button>(false);
        const bool isThere = button && button->findAbove<OpacityGroup>()->alpha() >= 1;
        return isThere ? std::optional(button->find<Rect>()->onScreen().middle()) : std::nullopt;
    }

    static std::optional<vec2> endOfTurn(hud::HeadUpDisplay& display) {
        auto& match = *matches().match();
        if (!match.isPlayerTurn() || match.paused() || display.announcedTurn() != match.turns()) return std::nullopt;
        return display.turn().button().find<Rect>()->onScreen().middle();
    }

    std::function<void(double)> pass;
    std::optional<vec2> _last;
    int _again = 0;
};

}
