#pragma once

#include "game/Board/Arena/MovableCamera.h"
#include "game/Core/Match/TutorialMatch.h"
#include "game/Flow/MatchState.h"
#include "game/Tutorial/BoardQueryService.h"
#include "game/Tutorial/GuideService.h"
#include "game/Tutorial/LessonBook.h"
#include "game/UI/HUD/HeadUpDisplay.h"

namespace tindlewick::tutorial {

using match::TutorialStateId, wire::PawnType;

/// One state of the tutorial: a script that leads through a phase of the real match. It ends with its state, and one
/// that fails ends the tutorial: nobody is kept behind a darkness that nothing lifts.
class Lesson : public flow::MatchState<TutorialStateId> {
public:
    void Enter(State* prev) override;

protected:
    virtual Task<> Teach() = 0;
    virtual TutorialStateId Next() const = 0;

    // ---- steps. Each ends when the player has done what it asks, or has read it.
    struct Step {
        Speech speech;
        vec2 offset{0};                        ///< of the eye, in sizes of what it looks at
        CutoutStyle frame;                     ///< of the hole
        bool keepsDark = false;                ///< for the next step
        std::vector<Ref<Rect>> framed = {};    ///< together, where that is more than what is pointed at
        std::vector<Ref<Rect>> orOne = {};     ///< of these, which do as well
    };
    Task<> ClickOn(Ref<Rect> element, Step step);
    Task<> ClickUntil(std::function<bool()> isDone, Ref<Rect> element, Step step);    ///< asks again where nothing came
    Task<> Explain(Ref<Rect> element, Step step);    ///< left out when there is nothing to say
    /// Any of them does; the hand only proposes the first. None when the player has answered otherwise.
    Task<std::optional<BoardCoordinates>> ClickOnOneOf(std::vector<BoardCoordinates> squares, Speech speech,
                                                       std::function<bool()> isAnswered = {});
    /// Whoever stands there, or the square itself; left out when there is nothing to say.
    Task<> ShowSquare(BoardCoordinates square, Speech speech, bool isFramed);
    Task<> EndTurn(Speech speech);
    Task<> WaitForTurnNotice();                                           ///< until the turn that runs was announced
    Task<> Darken(std::vector<Ref<Rect>> elements, CutoutStyle style);    ///< but for these
    Task<> Lighten();                                                     ///< neither darkness nor pointer
    Task<> WaitForRest(Ref<Rect> element);                                ///< it may still slide in

    /// Nothing more once it was read often enough.
    Speech say(const Saying& saying, std::vector<Substitution> substitutions = {});
    template <class K>
    Speech sayOf(const Map<K, Saying>& sayings, K key, std::vector<Substitution> substitutions = {}) {
        auto* saying = sayings.find(key);
        return saying ? say(*saying, std::move(substitutions)) : Speech();
    }

    // ---- whom it works with
    match::TutorialMatch& match() const;
    match::Gameplay gameplay() const { return _matchSubsystem->gameplay(); }
    hud::HeadUpDisplay& display() const { return *gameplay().HUD.as<hud::HeadUpDisplay>(); }
    scenes::MovableCamera& camera() const { return *gameplay().Cameras.MovableCamera.as<scenes::MovableCamera>(); }
    Task<> BringIntoSight(BoardCoordinates square);    ///< the camera rests as long as it is seen
    Task<> ShowWholeBoard();
    Tutorial& layer() const;
    TutorialGuide& guide() const { return layer().Guide(); }
    TutorialOverlay& overlay() const { return layer().Overlay(); }
    TutorialClickBlocker& blocker() const { return layer().ClickBlocker(); }
    /// Shares of its size from its middle, up and to the right.
    static TutorialGuide::Place placeOn(Ref<Rect> element, vec2 offset);
    Frame frameOf(BoardCoordinates square) const;    ///< with whoever stands there
    TutorialGuide::Place placeOn(BoardCoordinates square) const;

    Asset<LessonBook> _book;
    Asset<BoardQueryService> _boardQueryService;
    Asset<GuideService> _guideService;
    FIELDS(_book, _boardQueryService, _guideService)

private:
    static constexpr int _answerDelay = 500;    // milliseconds that what a press asks for may take
    Task<> Run();
    Map<const Saying*, int> _said;
};

}
