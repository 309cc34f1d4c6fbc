/*
 * Runs a tutorial state as one coroutine script and gives the derived lessons the steps their
 * scripts are built from. Enter starts Run, which takes the controls away from the player, awaits
 * Teach and then moves the state machine on. A step typically opens a click or lets the guide
 * speak, darkens the rest of the screen, and waits for an answer before it clears up. Guide,
 * overlay and blocker belong to the shared Tutorial layer, so what one step leaves set is what the
 * next one finds. Places and frames are handed over as functions that are asked again, so that
 * they follow the camera and sliding widgets.
 */
#include "game/Tutorial/Lesson.h"

#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::tutorial {

DATA_ASSET(LessonBook, SingleAsset)
DATA_ASSET(Lesson, flow::MatchState<TutorialStateId>)

void Lesson::Enter(State* prev) {
    MatchState::Enter(prev);
    // Readings are counted per visit: entering the state again makes a saying with a limit heard
    // anew.
    _said = {};
    Run().forget();
}

Task<> Lesson::Run() {
    co_await inState.join();
    layer().Activate();
    blocker().SetActive(true);
    camera().setCanNavigate(false);
    // Kept beyond the handler, so that logging and the change of state happen after it. Cancelled
    // is thrown on instead: a script that was called off must not reach Machine->Set and move a
    // machine that may already be elsewhere.
    std::exception_ptr failure;
    try {
        co_await Teach();
    } catch (const Cancelled&) { throw; } catch (...) {
        failure = std::current_exception();
    }
    if (failure) logFailure(failure);
    Machine->Set(failure ? TutorialStateId::End : Next());
}

// ---- whom it works with --------------------------------------------------------------------------------------------
match::TutorialMatch& Lesson::match() const {
    auto* match = _matchSubsystem->GetMatch<match::TutorialMatch>();
    // Thrown within Teach, this lands in Run, which logs it and goes to End.
    if (!match) throw std::logic_error("a lesson is given, but the match that runs isn't the tutorial's");
    return *match;
}

Tutorial& Lesson::layer() const { return *ui::UIInstancer::Instance()->Tutorial(); }

Speech Lesson::say(const Saying& saying, std::vector<Substitution> substitutions) {
    // Counted by the address of the saying, so it has to stay where it is, as those in the book
    // do. With times = 2 the first two calls give the text and the third an empty Speech; with 0
    // nothing is counted. A call counts, not a showing: a step that repeats one Speech uses up a
    // single reading.
    if (saying.times && ++_said.slot(&saying) > saying.times) return {};
    return {.localized = saying.text,
            .substitutions = std::move(substitutions),
            .position = saying.position,
            .offset = saying.offset};
}

static vec2 pixelOf(vec3 place) { return vec2(Camera::main()->worldToScreen(place)); }

Task<> Lesson::BringIntoSight(BoardCoordinates square) {
    // A margin of a twentieth on every side: on 1920 by 1080 the tile's position must lie between
    // 96 and 1824 across and between 54 and 1026 down, or the camera moves.
    const vec2 screen(Application::current().get<Screen>().size), edge = screen * 0.05f;
    const auto place = pixelOf(board()->GetTile(square)->transform().position());
    const bool isSeen = glm::all(glm::greaterThan(place, edge)) && glm::all(glm::lessThan(place, screen - edge));
    return isSeen ? Task<>() : ShowWholeBoard();
}

Task<> Lesson::ShowWholeBoard() {
    co_await camera().Move(camera().DefaultPosition(), 0.f, _book->cameraSeconds, Ease::InOutSine);
    co_await WaitFor::Frames(2);    // until the picture is taken from there
}

Frame Lesson::frameOf(BoardCoordinates square) const {
    const Ref board = this->board();
    const auto* pawn = board->views().Pawns.At(square);
    // Of whoever stands there, with the sign of him who rests; or of a flame.
    const bool isCommander = pawn && pawn->commander();
    // Height and width are settled here, once; who comes or goes later doesn't change them. Only
    // the projection below is repeated.
    const float height = !pawn ? 0.3f : isCommander || pawn->inactive() ? 2.5f : 1.7f;
    const float half = isCommander ? 0.8f : 0.62f;    // of its width, in squares
    return Frame(std::function([=, tile = Ref<board::Tile>(board->GetTile(square)), last = Frame()]() mutable {
        // When the tile is gone the last frame stands, so the hole doesn't jump while it is being
        // hidden.
        if (!tile) return last;
        // Starts inside out, so that the first corner replaces both. All eight corners of the box
        // are needed, since under a tilted camera any of them may be the outermost.
        vec2 low(1e9f), high(-1e9f);
        for (float x : {-half, half})
            for (float z : {-half, half})
                for (float y : {0.f, height}) {
                    const auto corner = pixelOf(tile->transform().position() + vec3(x, y, z));
                    low = glm::min(low, corner), high = glm::max(high, corner);
                }
        // The middle stays in pixels, but the size is in interface units: corners at (400, 300)
        // and (600, 500) with a unit of 2 give the middle (500, 400) and the size (100, 100).
        return last = Frame((low + high) / 2.f, (high - low) / Interface::current().unit());
    }));
}

TutorialGuide::Place Lesson::placeOn(Ref<Rect> element, vec2 offset) {
    return [=, last = vec2(0)]() mutable {
        if (!element) return last;
        const auto area = element->onScreen();
        // Screen y grows downwards, hence the minus. On an element of 200 by 100 the offset (0.5,
        // 0.2) lands 100 pixels right of the middle and 20 above it.
        return last = area.middle() + vec2(area.width * offset.x, -area.height * offset.y);
    };
}

TutorialGuide::Place Lesson::placeOn(BoardCoordinates square) const {
    // The camera has come to rest when this is first asked.
    return [this, square, tile = Ref<board::Tile>(board()->GetTile(square)), place = std::optional<vec3>(),
            last = vec2(0)]() mutable {
        // Looked up once and kept as a point in the world; what is repeated with each call is its
        // projection.
        if (tile && !place) place = _boardQueryService->FindPlaceToClick(square);
        return tile ? last = pixelOf(*place) : last;
    };
}

// ---- steps ---------------------------------------------------------------------------------------------------------
static Frame frameAround(std::vector<Ref<Rect>> elements) {
    // The smallest box around all elements, measured anew at each call. If one of them is gone,
    // the whole last frame is kept rather than one around the remainder. There must be at least
    // one element, or the corners keep their starting values.
    return Frame(std::function([=, last = Frame()]() mutable {
        vec2 low(1e9f), high(-1e9f);
        for (auto& element : elements) {
            if (!element) return last;
            const auto area = element->onScreen();
            low = glm::min(low, {area.x, area.y}), high = glm::max(high, {area.x + area.width, area.y + area.height});
        }
        return last = Frame((low + high) / 2.f, (high - low) / Interface::current().unit());
    }));
}

Task<> Lesson::Darken(std::vector<Ref<Rect>> elements, CutoutStyle style) {
    // After a step with keepsDark the overlay and its hole are still there; then the hole is only
    // put elsewhere and the darkness isn't shown a second time.
    auto showing = overlay().IsVisible() ? Task<>() : overlay().Show();
    const auto frame = frameAround(std::move(elements));
    auto framing =
        overlay().IsCutoutVisible() ? overlay().TeleportCutout(frame, style) : overlay().ShowCutout(frame, style);
    co_await All({showing, framing});
}

Task<> Lesson::WaitForRest(Ref<Rect> element) {
    co_await inState.join();
    // At rest means the same position twice, two frames apart: 300, 340, 360, 360 ends at the
    // second 360. An element that goes away ends the wait as well.
    for (vec2 before(-1); element && before != element->toScreen(); co_await WaitFor::Frames(2))
        before = element->toScreen();
}

Task<> Lesson::Lighten() {
    co_await inState.join();
    co_await All({guide().Hide(), overlay().Hide()});
}

// Who is quick clicks before all has been said.
Task<> Lesson::ClickOn(Ref<Rect> element, Step step) {
    co_await inState.join();
    co_await guide().ChangeType(GuideType::Click, true);
    co_await WaitForRest(element);
    TutorialClickBlocker::Objects good{&element->object()};
    for (auto& other : step.orOne) good.push_back(&other->object());
    // Listens before anything is shown, so a click during the fade already counts; the popover is
    // then skipped and the wait below ends at once.
    const Held clicked(blocker().AllowAndWaitForClickOn(good));
    co_await All({Darken(step.framed.empty() ? std::vector{element} : step.framed, step.frame),
                  guide().PointAt(element, step.speech.position, _book->pointerSeconds), guide().Show()});
    if (!clicked.IsFinished()) co_await guide().ShowPopover(step.speech);
    co_await clicked;
    co_await All({guide().Hide(), step.keepsDark ? Task<>() : overlay().Hide()});
}

// A press alone proves nothing, so the condition decides. If it holds 200 milliseconds after the
// click, the race ends there and so does the loop; if it still fails after _answerDelay, the same
// step is shown again. Where it holds from the start, nothing is asked.
Task<> Lesson::ClickUntil(std::function<bool()> isDone, Ref<Rect> element, Step step) {
    co_await inState.join();
    while (element && !isDone()) {
        co_await ClickOn(element, step);
        const auto done = Until(isDone, 0);
        co_await Race({done, Delay(_answerDelay)});
    }
}

Task<> Lesson::Explain(Ref<Rect> element, Step step) {
    co_await inState.join();
    // Leaves before the darkness is touched, so a saying that is used up costs no flicker.
    if (step.speech.Content().empty()) co_return;
    co_await guide().ChangeType(GuideType::Show, true);
    co_await WaitForRest(element);
    co_await All({Darken(step.framed.empty() ? std::vector{element} : step.framed, step.frame),
                  guide().MoveTo(placeOn(element, step.offset), 0.f)});
    // Only now, when the guide has been moved, or it would appear at its former place.
    co_await guide().Show();
    co_await guide().ShowPopover(step.speech);
    co_await All({guide().Hide(), step.keepsDark ? Task<>() : overlay().Hide()});
}

Task<std::optional<BoardCoordinates>> Lesson::ClickOnOneOf(std::vector<BoardCoordinates> squares, Speech speech,
                                                           std::function<bool()> isAnswered) {
    co_await inState.join();
    // Copied before the list is moved away below. The list must not be empty: at() throws.
    const auto square = squares.at(0);
    // Shared with the wait that fills it in; still empty at the end if isAnswered came first.
    auto chosen = std::make_shared<std::optional<BoardCoordinates>>();
    const auto clicked = _boardQueryService->WaitForChoice(std::move(squares), chosen, inState);
    // Without isAnswered this never finishes, and only a click on a square ends the step.
    const auto answered = Until([=] { return isAnswered && isAnswered(); }, 0);
    auto isOver = [&] { return clicked.IsFinished() || answered.IsFinished(); };
    co_await guide().ChangeType(GuideType::Click, true);
    if (overlay().IsVisible()) co_await overlay().Hide();
    co_await BringIntoSight(square);
    guide().IsHandAbove = !board()->views().Pawns.At(square);
    guide().HasAnswer = [clicked] { return clicked.IsFinished(); };
    co_await All({guide().MoveTo(placeOn(square), _book->pointerSeconds), guide().Show()});
    if (!isOver()) co_await guide().ShowPopover(std::move(speech));
    co_await Race({clicked, answered});
    co_await guide().Hide();
    // The guide is shared, so both settings are taken back for the next step.
    guide().IsHandAbove = false;
    guide().HasAnswer = {};
    co_return *chosen;
}

Task<> Lesson::ShowSquare(BoardCoordinates square, Speech speech, bool isFramed) {
    co_await inState.join();
    if (speech.Content().empty()) co_return;
    co_await BringIntoSight(square);
    co_await guide().ChangeType(GuideType::Show, true);
    const auto frame = frameOf(square);
    auto below = [frame] {
        const auto now = frame.again();
        // Half the height below the middle, turned from units back into pixels, because the middle
        // is in pixels.
        return now.middle + vec2(0, now.size.y / 2 * Interface::current().unit());
    };
    std::vector<IPromise> together{guide().MoveTo(TutorialGuide::Place(below), 0.f)};
    if (isFramed) {
        together.push_back(overlay().Show());
        together.push_back(overlay().ShowCutout(frame));
    }
    co_await All(std::move(together));
    co_await guide().Show();
    co_await guide().ShowPopover(std::move(speech));
    co_await All({guide().Hide(), overlay().Hide()});
}

Task<> Lesson::EndTurn(Speech speech) {
    co_await inState.join();
    // Taken before anything is asked. The turn has ended when the counter differs from this,
    // whichever way it came about; a click that changes nothing has the hand back after
    // _answerDelay.
    const int turn = match().turns();
    const auto ended = Until([this, turn] { return match().turns() != turn; }, 0);
    while (!ended.IsFinished()) {
        const Held leading(_guideService->ClickEndTurn(speech, false));
        co_await Race({leading, ended});
        co_await Race({ended, Delay(_answerDelay)});
    }
    // Who was quicker than the hand has left it pointing, in the dark.
    blocker().Disallow({&display().turn().button().object()});
    co_await All({guide().Hide(), overlay().Hide()});
}

Task<> Lesson::WaitForTurnNotice() {
    co_await inState.join();
    // Passes at once if the notice for this turn has already been given.
    co_await Until([this] { return display().announcedTurn() == match().turns(); }, 0);
}

}
