#pragma once

#include "engine/base/Enums.h"
#include "engine/base/Files.h"
#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Lean.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/TileLook.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "game/UI/MainMenu/HubMenu.h"
#include "game/UI/MainMenu/MatchPopups.h"
#include "game/UI/MatchResult/MatchSummaryController.h"
#include "game/UI/Picking/PickingPhase.h"
#include "rules/Functions.h"
#include "rules/computer/AI.h"
#include "tests/online/Games.h"

#include <gmock/gmock.h>

namespace tindlewick::online {

using board::BoardCoordinates, match::GameplayStateId, wire::RequestCode;

/// Somebody who plays by what can be seen and tapped. A tuning record of the computer's side chooses what to do; now
/// and then it is a skill that this wouldn't use.
class Hands {
public:
    Hands(Game& game, std::uint64_t seed) : _game(game), _chance(seed) {
        static const auto strengths = readRecord<std::vector<gameplay::ai::Parameters>>(
            std::filesystem::path(ASSETS_FOLDER) / "Match/Strengths.json");
        _advice = strengths.back();
    }

    Map<std::string, int> deeds;    ///< what was done, and how often
    int done() const { return count("Move") + count("Attack") + count("Heal") + count("Skill"); }
    int count(const std::string& deed) const {
        auto* found = deeds.find(deed);
        return found ? *found : 0;
    }

    /// Where things go wrong all the time, whatever didn't work out is tried anew.
    bool isPatient = false;

    /// Goes on as far as it can at this moment. False while there is nothing to do but wait.
    bool play() {
        if (!isPatient) return playOn();
        try {
            return playOn();
        } catch (const std::exception& hindrance) {
            note(hindrance.what());
            return false;
        }
    }

    /// By the flag, and yes. False while there is no answer to give.
    bool giveUp() {
        Entered here(&_game.application);
        if (auto* popup = find<mainmenu::SurrenderPopupController>()) {
            if (!popup->find<popups::Popup>()->isOpen()) return false;
            popup->Surrender().forget();
            return true;
        }
        display().Surrender();
        return false;
    }

    /// Shows the other player a face, if there is a button for it.
    bool emote(match::Emote face) {
        Entered here(&_game.application);
        auto& own = display().player().emote();
        if (!own.isVisible() || _game.match().normalizedRemainingEmoteCooldown() > 0) return false;
        press(*own.findBelow<Button>());
        hud::Emote* chosen = nullptr;
        _game.await([&] {
            for (auto* one : all<hud::Emote>())
                if (one->emote() == face && canPress(*one)) chosen = one;
            return chosen;
        });
        press(*chosen);
        _game.await([&] { return _game.match().normalizedRemainingEmoteCooldown() > 0; });
        note(std::string(nameOf(face)));
        return true;
    }
    void muteOpponent() {
        Entered here(&_game.application);
        press(*display().opponent().emote().findBelow<Button>());
    }
    bool seesFace() const {
        Entered here(&_game.application);
        return find<hud::EmoteEffect>();
    }

    bool isShown(const std::string& text) const {
        Entered here(&_game.application);
        for (auto* label : all<Text>())
            if (label->text() == localization::translated(text)) return true;
        return false;
    }

    void planMove() {
        Entered here(&_game.application);
        while (!_game.actions->planned() || !_game.actions->planned()->target) act(false);
    }

    /// Plans a walk to the square right behind the walker, as the camera sees it. Says whether any pawn has one.
    bool planMoveBehindOneself() {
        Entered here(&_game.application);
        pointAway();
        const auto state = match::ruledStateOf(_game.match());
        for (auto& action : legalActions(rules(), state)) {
            if (action.code != RequestCode::MovePawn) continue;
            Ref<entities::Pawn> pawn = board().views().Pawns.Get(action.actor);
            auto* behind = board().GetTile(action.square);
            if (!spotOn(pawn->coordinates()) || board().GetBefore(*behind) != pawn->tile()) continue;
            if (board().selectedPawn && !pawn->selected()) lookAway();
            if (!pawn->selected()) tap(pawn->coordinates());
            tap(action.square);
            auto planned = _game.actions->planned();
            EXPECT_TRUE(planned && planned->target == action.square) << action.square.ToString();
            return true;
        }
        return false;
    }

    /// Taps twice on an enemy whom somebody can only strike after a walk. Tells who does it, once there is one.
    Guid strikeAfterAWalk() {
        Entered here(&_game.application);
        pointAway();
        for (auto* pawn : board().views().Pawns.For(_game.match().player())) {
            if (pawn->commander() || !pawn->canAttack() || !spotOn(pawn->coordinates())) continue;
            if (board().selectedPawn && !pawn->selected()) lookAway();
            if (!pawn->selected()) tap(pawn->coordinates());
            _game.step(0.5);    // at once it would be a second tap on him
            for (auto* foe : board().views().Pawns.For(_game.match().opponent())) {
                const auto reach = pawn->GetTargetablesFor(actions::ActionType::Attack);
                if (std::ranges::count(reach, foe->coordinates()) || !spotOn(foe->coordinates())
                    || !library().single<flow::ClickService>().FindStand(*pawn, *foe->tile()))
                    continue;
                tap(foe->coordinates());
                _game.step(0.2);
                EXPECT_NE(foe->ui()->foretold(), "") << "what the blow would do";
                tap(foe->coordinates());
                return pawn->id();
            }
        }
        return {};
    }

    bool pressIfThere(std::string_view name) {
        Entered here(&_game.application);
        for (auto* one : all<Button>())
            if (one->object().name() == name && canPress(*one)) return press(*one), true;
        return false;
    }
    void pressOneOf(std::initializer_list<std::string_view> names) {    ///< the first that is there
        std::ranges::any_of(names, [this](auto name) { return pressIfThere(name); });
    }
    void press(std::string_view name) {
        _game.stepUntil(
            [&] {
                if (pressIfThere(name)) return true;
                Entered here(&_game.application);
                auto* menu = find<mainmenu::HubMenu>();
                if (menu && std::ranges::any_of(all<Button>(), [&](auto* one) {
                        return one->object().name() == name && menu->Hides(*one);
                    }))
                    pressIfThere("MorePlaces");
                return false;
            },
            0.05);
    }

    /// One tap further through the result, if there is one.
    void leaveResult() {
        Entered here(&_game.application);
        for (auto* way : {"Return", "ClaimCoins", "LevelUp", "Continue"})
            for (auto* one : all<Button>())
                if (one->object().name() == way && canPress(*one))
                    return tap(placeOf(*one));    // or next time: it slides
        if (find<results::MatchSummaryController>()) tap(vec2(3));
    }
    /// Through the result, back to the hub.
    void leave() {
        Entered here(&_game.application);
        auto* levels = scenes::LevelController::Instance();
        _game.stepUntil(
            [&] {
                leaveResult();
                return levels->LoadedLevel() == scenes::Level::MainMenu;
            },
            0.05);
    }

private:
    /// The same for as long as somebody can go on with what he has begun. On a board that grew anew stand other pawns.
    auto moment() const {
        auto* match = _game.matches->match();
        auto* board = _game.board();
        const bool isThere = match && board;
        return std::tuple(Ref(isThere ? board->views().Pawns.Commander(match->player()) : nullptr),
                          isThere ? match->turns() : 0, isThere ? match->state().ActivePlayer() : wire::Player::None,
                          _game.flow->ActiveStateId());
    }

    bool playOn() {
        Entered here(&_game.application);
        auto& match = _game.match();
        auto state = _game.flow->ActiveStateId();
        bool isOwnTurn = match.isPlayerTurn() && match.state().ActivePlayer() == match.player();
        if (match.ended() || match.paused() || !isOwnTurn) return false;
        if (_game.commands->IsExecuting() || _game.actions->executing()) return false;
        const bool isPicking = match.isInPickingPhase() && state == GameplayStateId::Picking;
        if (!isPicking && state != GameplayStateId::PlayerTurn) return false;
        const auto moment = this->moment();
        try {
            isPicking ? pick() : match.isInPlacingPhase() ? place() : act();
        } catch (const std::exception&) {
            if (this->moment() == moment) throw;
            note("TooLate");    // the time was up in the middle of it, and whoever was chosen may have fallen since
            _actions = 0;
        }
        return true;
    }

    void note(std::string deed) { ++deeds.slot(std::move(deed)); }

    static void demand(bool isSo, const std::string& what) {
        if (!isSo) throw std::runtime_error(what);
    }
    /// What the server tells in the moment of a tap may take it back, once in many matches. Nobody taps in vain twice.
    bool wasHeard(bool isSo, const std::string& what) {
        demand(isSo || !std::exchange(_isUnheard, true), what);
        return isSo;
    }
    // ---- before the fight: one by hand, the others by the button
    void pick() {
        _game.ask();        // the slots of a new turn come behind it
        _game.step(0.3);    // while cards go to new places nobody can pick them
        auto slots = [&] { return _game.match().state().GetPickingSlots(_game.match().player()); };
        auto open = [&] { return std::ranges::count_if(slots(), [](auto& slot) { return !slot.locked && !slot.id; }); };
        if (!display().picking()) return;
        if (const auto before = open()) {
            cards::HeroDisplayController* card = nullptr;
            for (int i = 0; i < 50 && !(card = cardToPick()); ++i) _game.step();    // the list still comes back to life
            if (card) {
                auto& armory = display().picking()->armory();
                do {    // while cards go to new places a tap means nobody, and a late turn moves them in the middle of
                        // it
                    _game.await([&] { return !armory.isMoving(); });
                    press(*card);
                } while (armory.isMoving() && open() == before);
                _game.await([&] { return open() < before; });
                note("Pick");
            }
            if (open()) {
                press<picking::AutoPickButton>();
                _game.await([&] { return !open(); });
                note("AutoPick");
            }
        }
        auto* confirm = find<picking::ConfirmButton>();
        if (confirm && confirm->findBelow<Button>()->isInteractable()) endTurn([&] { press(*confirm); });
    }
    cards::HeroDisplayController* cardToPick() const {
        auto& armory = display().picking()->armory();
        for (auto& pawn : _game.match().GetPlayerInfo(_game.match().player())->armory)
            if (auto* card = armory.GetHero(pawn.id);
                card && card->IsEnabled() && !card->isSelected() && canPress(*card))
                return card;
        return nullptr;
    }

    void place() {
        _game.ask();    // the summoning of the last ghosts comes behind the turn's change
        auto& match = _game.match();
        auto placed = [&] {
            return std::ranges::count(match.state().Ghosts(), match.player(),
                                      [](auto& ghost) { return ghost->player; });
        };
        if (!display().armory().isVisible()) return tap(vec2(3));    // the notice waits for it
        if (!placed() && match.placements()) {
            cards::HeroDisplayController* card = nullptr;
            _game.await([&] { return card = cardToPlace(); });    // the list still slides in
            press(*card);
            _game.step(0.5);    // what it wears slides in over a part of the board
            pointAway();
            auto zone = match.layout().GetZone(match.player());
            std::erase_if(zone, [&](auto square) {
                return board().GetTile(square)->pawn() || board().GetTile(square)->obstacle() || !spotOn(square);
            });
            if (zone.empty()) note("NoZone");
            if (!zone.empty()) {
                tap(zone[std::size_t(_chance.range(0, int(zone.size())))]);
                _game.await([&] { return placed() && !_game.commands->IsExecuting(); });
                note("Place");
                if (placed() == 1 && _chance.range(0, 2)) moveGhost(zone);
            }
        }
        if (placed() != match.placements()) {
            press<hud::AutoPlaceButton>();
            _game.await([&] { return placed() == match.placements() && !_game.commands->IsExecuting(); });
            note("AutoPlace");
        }
        if (display().turn().button().isEnabled()) endTurn();
    }

    /// Whoever was placed goes to the free square that is tapped after him.
    void moveGhost(std::vector<BoardCoordinates> zone) {
        const auto ghosts = _game.match().state().Ghosts();
        const auto own = std::ranges::find(ghosts, _game.match().player(), [](auto& ghost) { return ghost->player; });
        if (own == ghosts.end()) return;
        const auto id = (*own)->id;
        auto square = [&] {
            auto ghost = _game.match().state().GetGhost(id);
            return ghost ? BoardCoordinates(ghost->coordinates) : BoardCoordinates::Invalid;
        };
        const auto from = square();
        if (!spotOn(from)) return;
        tap(from);
        _game.step(0.5);
        pointAway();
        std::erase_if(zone, [&](BoardCoordinates to) { return to == from || !spotOn(to); });
        if (zone.empty()) return lookAway();
        const auto to = zone[std::size_t(_chance.range(0, int(zone.size())))];
        tap(to);
        _game.await([&] { return square() == to && !_game.commands->IsExecuting(); });
        note("PlaceElsewhere");
    }

    cards::HeroDisplayController* cardToPlace() const {
        auto cards = display().armory().list().GetPlacables();
        auto found = std::ranges::find_if(cards, [](auto* card) { return canPress(*card); });
        return found == cards.end() ? nullptr : *found;
    }

    // ---- the fight
    rules::Rules rules() { return {library().single<config::ConfigSubsystem>().gameplay(), _chance}; }

    std::optional<rules::LegalAction> choose(const rules::MatchState& state) {
        auto legal = legalActions(rules(), state);
        auto oneOf = [&](auto& all) { return all[std::size_t(_chance.range(0, int(all.size())))]; };
        std::erase_if(legal, [&](auto& action) { return action.code == RequestCode::EndTurn; });
        if (legal.empty() || ++_actions > 12) return {};
        if (std::exchange(_isHidden, false)) return oneOf(legal);
        if (!count("Capture")) {    // nobody leaves a point before it is taken
            auto isOpen = [&](BoardCoordinates square) {
                return std::ranges::any_of(state.capturePoints, [&](auto& point) {
                    return point.capturedBy != state.currentPlayer
                           && std::ranges::find(point.zone, square) != point.zone.end();
                });
            };
            std::erase_if(legal, [&](auto& action) {
                return action.code == RequestCode::MovePawn && isOpen(state.pawn(action.actor)->coordinates);
            });
            for (auto& action : legal)
                if (action.code == RequestCode::MovePawn && isOpen(action.square)) return action;
        }
        std::vector<rules::LegalAction> skills;
        for (auto& action : legal)
            if (action.code == RequestCode::ExecSkill) skills.push_back(action);
        if (!skills.empty() && _chance.range(0, 4) == 0) return oneOf(skills);

        const auto choice = chooseNext(rules(), state, _advice, _chance).front();
        for (auto& action : legal)
            if (action.code == choice.code && toText(action.request(state)) == toText(choice.request)) return action;
        return {};
    }

    void act(bool confirms = true) {
        const auto begun = moment();
        if (confirms && _chance.range(0, 10) == 0) emote(match::Emote(_chance.range(1, 7)));
        pointAway();
        if (_game.commands->IsExecuting()) return;    // news that the board doesn't show yet
        auto &left = display().selectedPawn(), &right = display().targetedPawn();
        EXPECT_FALSE(left.isVisible() && right.isVisible() && left.id() == right.id()) << "both panels show the same";
        const auto state = match::ruledStateOf(_game.match());
        const auto action = choose(state);
        if (!action) return endTurn();

        Ref<entities::Pawn> pawn = board().views().Pawns.Get(action->actor);
        const bool isSkill = action->code == RequestCode::ExecSkill;
        auto target = action->target ? squareOf(state, action->target) : action->square;
        if (_isHidden = !spotOn(pawn->coordinates()) || !spotOn(target); _isHidden) return note("Hidden");
        if (board().selectedPawn && !pawn->selected()) lookAway();    // a tap could mean it as a target
        if (!pawn->selected()) {
            tap(pawn->coordinates());
            if (!wasHeard(pawn->selected(), "no tap chooses the pawn at " + pawn->coordinates().ToString())) return;
            if (!isPatient) compareReach(pawn, begun);
        }
        if (isSkill) choose(action->skill);
        pointAway();
        if (_isHidden = !spotOn(target); _isHidden) return note("Covered"), lookAway();    // by what slid in
        if (!isSkill || target != pawn->coordinates()) tap(target);
        auto planned = _game.actions->planned();
        if (!wasHeard(planned && planned->target == target,
                      fmt::format("a tap doesn't plan {} from {} to {}", int(action->code),
                                  pawn->coordinates().ToString(), target.ToString())))
            return;
        if (!confirms) return;
        press(confirmButton(planned));
        if (_game.actions->planned()) return;
        const auto name = std::string(nameOf(planned->type));
        note(name);
        if (isSkill) note(std::string(nameOf(action->skill)));
    }

    /// What is lit for a pawn is what the room accepts of it, and nothing else. It begins to light within three frames;
    /// while somebody still falls, or a square still fades, it may take a moment until all is true.
    void compareReach(Ref<entities::Pawn> pawn, const auto& begun) {
        auto litFor = [&](std::initializer_list<std::string_view> marks) {
            std::vector<std::string> squares;
            for (auto& tile : board().tiles())
                if (auto* look = tile ? &tile->look().shown() : nullptr;
                    look && look->mark && look->color.a > 0
                    && std::ranges::any_of(marks, [&](auto mark) { return look->mark->path.ends_with(mark); }))
                    squares.push_back(tile->coordinates().ToString());
            return squares;
        };
        auto accepted = [&](RequestCode code, auto isMeant) {
            const auto state = match::ruledStateOf(_game.match());
            std::vector<std::string> squares;
            for (auto& tile : board().tiles()) {
                if (!tile) continue;
                rules::LegalAction action{.code = code, .actor = pawn->id(), .square = tile->coordinates()};
                if (code == RequestCode::AttackPawn) {
                    auto* target = state.pawnAt(action.square);
                    auto* obstacle = state.obstacleAt(action.square);
                    if ((!target && !obstacle) || !isMeant(target)) continue;
                    action.target = target ? target->id : obstacle->id;
                    action.targetType = target ? wire::TargetType::Pawn : wire::TargetType::Obstacle;
                }
                auto request = action.request(state);
                auto next = state;
                if (!refusal(rules(), state, code, request) && rules::functionFor(code)(rules(), next, request).isOk())
                    squares.push_back(action.square.ToString());
            }
            return squares;
        };
        auto isOwn = [&](auto* target) { return target && target->player() == pawn->player(); };
        auto isOther = [&](auto* target) { return !isOwn(target); };
        auto lit = [&] {
            return std::array{litFor({"-reach"}), litFor({"-attack", "-aim", "-target"}), litFor({"-heal"})};
        };
        auto possible = [&] {
            return std::array{accepted(RequestCode::MovePawn, isOwn), accepted(RequestCode::AttackPawn, isOther),
                              accepted(RequestCode::AttackPawn, isOwn)};
        };
        auto isLit = [&] { return lit() != decltype(lit()){}; };
        const bool wasLit = isLit();
        _game.step(0.3);    // until all of them shine
        if (moment() != begun) return;
        EXPECT_TRUE(wasLit || !isLit()) << pawn->coordinates().ToString();
        for (int i = 0; i < 50 && lit() != possible(); ++i) _game.step();
        if (moment() != begun) return;
        EXPECT_EQ(lit(), possible()) << fmt::format("{} at {}", nameOf(pawn->type()), pawn->coordinates().ToString());
    }

    Button& confirmButton(const actions::ActionPtr& planned) const {
        auto& plan = display().turn().plan();
        for (int i = 0; i < 30 && plan.action() != planned; ++i) _game.step();
        if (plan.action() == planned) return plan.button();
        auto* skill = dynamic_cast<actions::SkillAction*>(planned.get());
        throw std::runtime_error(
            fmt::format("nothing confirms {} {}", nameOf(planned->type), skill ? nameOf(skill->skill) : ""));
    }
    void choose(wire::SkillType skill) {
        hud::PawnSkill* button = nullptr;
        for (int i = 0; i < 30 && !button; ++i) {    // the panel still slides in
            _game.step();
            for (auto* one : display().selectedPawn().object().findAllBelow<hud::PawnSkill>(false))
                if (one->skill() == skill) button = one;
        }
        demand(button, fmt::format("there is no button for skill {}", int(skill)));
        press(*button);
    }
    static BoardCoordinates squareOf(rules::MatchState state, const Guid& id) {
        return rules::Target::From(id, state).coordinates;
    }

    /// By two presses on the button, or one when nothing is left to do, unless another one ends it.
    void endTurn(std::function<void()> press = {}) {
        _actions = 0;
        auto isOver = [&, before = _game.match().turns()] {
            return _game.match().turns() != before || _game.match().ended();
        };
        if (press) press();
        else
            for (int presses = 0; presses < 2; ++presses) {
                auto& button = display().turn().button();
                _game.await([&] { return button.isEnabled() || isOver(); });
                if (isOver()) break;
                this->press<hud::TurnButton>();
                _game.await([&] { return button.isArmed() || isOver(); });
                if (isOver()) break;
                _game.step(0.6);    // nobody confirms by a double tap
            }
        _game.await(isOver);
    }

    // ---- the screens
    board::Board& board() const { return *_game.matches->gameplay().Board.as<board::Board>(); }
    hud::HeadUpDisplay& display() const { return *_game.matches->gameplay().HUD.as<hud::HeadUpDisplay>(); }
    template <class T> std::vector<T*> all() const {
        std::vector<T*> found;
        for (auto& scene : _game.application.get<Scenes>().loaded())
            for (auto& root : scene->roots())
                std::ranges::copy(root->findAllBelow<T>(false), std::back_inserter(found));
        return found;
    }
    template <class T> T* find() const {
        for (auto& scene : _game.application.get<Scenes>().loaded())
            if (auto* found = scene->template find<T>(false)) return found;
        return nullptr;
    }
    static vec2 placeOf(const Component& control) { return control.find<Rect>()->onScreen().middle(); }
    static bool canPress(const Component& control) {
        auto* top = Interface::current().hit(placeOf(control));
        auto* button = control.findBelow<Button>();
        return top && top->object().isBelow(control.object()) && (!button || button->isInteractable());
    }
    template <class T> void press() {
        auto* control = find<T>();
        demand(control, "what should be pressed isn't there");
        press(*control);
    }
    /// Nothing happens when it goes meanwhile: a late answer takes along what was planned before.
    void press(Component& component) {
        Ref<Component> control = &component;
        vec2 before{0};
        for (int i = 0; control && (glm::distance(placeOf(*control), before) > 1 || !canPress(*control)); ++i) {
            if (i > 100 && isPatient) return;
            demand(i <= 100, control->object().name() + " can't be pressed");
            before = placeOf(*control);    // it slides or grows
            _game.step(0.05);
        }
        if (control) tap(before);
    }

    flow::RaycastResult under(vec2 place) const {
        return library().single<flow::RaycastService>().Cast(input::ClickOrTouchContext::Click(place));
    }
    /// Where this square is seen, or who stands on it, even if the picture trembles a little.
    std::optional<vec2> spotOn(BoardCoordinates square) const {
        auto& eyes = library().single<flow::RaycastService>();
        auto* tile = board().GetTile(square);
        auto* pawn = tile->pawn();
        auto* lean = pawn ? pawn->find<entities::Lean>() : nullptr;
        const auto up = lean ? lean->tilt() * vec3(0, 1, 0) : vec3(0, 1, 0);
        auto isOnIt = [&](vec2 place) {
            const auto click = input::ClickOrTouchContext::Click(place);
            return under(place).tile == tile && !eyes.CastOnSigns(click).tile;
        };
        for (float height : {0.8f, 1.f, 0.6f, 0.4f, 1.15f, 0.f})
            for (float x : {0.f, -0.2f, 0.2f, -0.4f, 0.4f})
                for (float z : {0.f, -0.2f, 0.2f, -0.4f, 0.4f}) {
                    if (!pawn && height != 0) continue;
                    auto place =
                        vec2(Camera::main()->worldToScreen(tile->transform().position() + vec3(x, 0, z) + up * height));
                    if (isOnIt(place) && isOnIt(place + vec2(3, 0)) && isOnIt(place - vec2(3, 0))
                        && isOnIt(place + vec2(0, 3)) && isOnIt(place - vec2(0, 3)))
                        return place;
                }
        return std::nullopt;
    }
    /// Taps beside the board, until nobody is chosen.
    void lookAway() {
        auto size = Application::current().get<Screen>().size;
        for (vec2 place{4}; place.y < float(size.y) && board().selectedPawn; place.y += 20)
            for (int i = 0; i < 2 && under(place).clicked == flow::Clicked::Void; ++i) tap(place);
    }
    void tap(BoardCoordinates square) {
        std::optional<vec2> before, place = spotOn(square);
        for (int i = 0; i < 100 && (!place || place != before); ++i) {    // a blow shakes it, an arm passes before it
            _game.step();
            before = std::exchange(place, spotOn(square));
        }
        tap(place.value());
    }
    void point(vec2 place, InputEvent::Kind kind = InputEvent::Kind::PointerMove) {
        _game.application.get<InputEvents>().add({.kind = kind, .position = place});
        _game.step();
    }
    void pointAway() {    // off all widgets
        const vec2 size(Application::current().get<Screen>().size);
        point({size.x / 2, size.y - 2});
    }
    void tap(vec2 place) {
        point(place);
        point(place, InputEvent::Kind::PointerDown);
        point(place, InputEvent::Kind::PointerUp);
        for (int i = 0; i < 2; ++i) _game.step();
    }

    Game& _game;
    Random _chance;
    gameplay::ai::Parameters _advice;
    int _actions = 0;    // in this turn
    bool _isUnheard = false;
    bool _isHidden = false;    // what was chosen last stands behind somebody
};

}
