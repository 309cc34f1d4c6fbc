/*
 * Shows the two sides before a match: who they are, how strong they are and what is at stake.
 * VersusScreen::Init fills a plate for each side and the stakes between them, and puts the moving
 * parts beyond the edges. Show then slides them in and lets the sides clash, and Hide takes them
 * out again and switches the object off. Init has to come before Show, which starts from the
 * places and alphas it sets.
 */
#include "game/UI/HUD/VersusScreen.h"

#include "engine/motion/TransformTweens.h"
#include "game/Core/Match/LastRival.h"
#include "game/Core/Match/SquadPower.h"

namespace tindlewick::hud {

COMPONENT(VersusPlate, MatchWidget)
COMPONENT(VersusStakes, MatchWidget)
COMPONENT(VersusScreen, MatchWidget)

static bool isRanked(const match::Match& match) {
    // A lesson or a local match doesn't count as ranked, whatever its mode says.
    return match.mode() == wire::GameMode::Ranked && match.type() != match::MatchType::Tutorial
           && match.type() != match::MatchType::Local;
}

void VersusPlate::Init(wire::Player player, const std::string& commander) {
    auto* info = match().GetPlayerInfo(player);
    // The commander's name stands in where the player isn't known or has no name.
    _name->setText(info && !info->profile.userName.empty() ? info->profile.userName : commander);
    // There is a look only if there is info, so the block below may read info without asking
    // again.
    auto look = info && isRanked(match()) ? _ranksConfig->GetAppearance(info->profile.currentRank) : std::nullopt;
    SetActiveSafe(_rank, bool(look));
    if (look) {
        _rankIcon->Init(info->profile.currentRank);
        _rankName->SetRef(look->name);
    }
    std::map<wire::PawnType, int> amounts;
    if (info)
        for (auto& pawn : info->armory)
            if (pawn.isCore) ++amounts[pawn.type];
    // A type that isn't in the armory counts 0 here, and its whole entry is hidden. Without info
    // that goes for all of them.
    for (auto& [type, text] : _classes) {
        text->setText(std::to_string(amounts[type]));
        text->object().parent()->setActive(amounts[type] > 0);
    }
}

void VersusStakes::Init() {
    const int own = match::ArmyPower(match(), match().player()), foes = match::ArmyPower(match(), match().opponent());
    // A power of 0 counts as unknown. Both have to be above 0, which also keeps the divisions
    // below from dividing by zero.
    const bool isKnown = own > 0 && foes > 0, isPrize = isRanked(match());
    object().setActive(isKnown || isPrize);
    SetActiveSafe(_balance, isKnown);
    SetActiveSafe(_prize, isPrize);
    if (isKnown) {
        // The lead as a share of the stronger side, from -1 to 1. 120 against 100 gives 20 / 120,
        // about 0.17, and the other way round -0.17, so both players get matching verdicts.
        const float more = float(own - foes) / float(std::max(own, foes));
        _own->setText(culture().format(own, "N0"));
        _foes->setText(culture().format(foes, "N0"));
        _verdict->SetRef(std::abs(more) <= _evenUpTo ? _even : more > 0 ? _stronger : _weaker);
        const auto last = isPrize ? match::LastRival::Of(match().profiles().player.userId) : std::nullopt;
        // Meeting the last rival again matters more than the balance, so this replaces the verdict
        // just set.
        if (last && last->name == match().profiles().opponent.userName) {
            _verdict->SetSubstitution("{rival}", last->name);
            _verdict->SetRef(last->hasWon ? _revenge : _returnMatch);
        }
        // Measured against the power kept from the last ranked match, whoever the rival was: 900
        // then and 1000 now show 100. A loss, or no earlier power, gives nothing to show.
        const int grown = last && last->power > 0 ? own - last->power : 0;
        SetActiveSafe(&_growth->object(), grown > 0);
        _growth->SetSubstitution("{amount}", culture().format(grown, "N0"));
        _growth->SetRef(_grown);
        // The own part of both powers together: 120 against 100 fills about 0.55 of the bar, and
        // equal sides fill half.
        _share->setFillAmount(float(own) / float(own + foes));
    }
    auto& profile = match().profiles().player;
    if (!isPrize) return;
    _stars->Init(profile.currentRank, profile.rankingStars);
    _way->Show(profile.currentRank, *_stars);
}

// Those that hang on the left edge come from beyond it, the others from beyond the right one.
static float outside(const Rect& rect) { return rect.anchor().least.x < 0.5f ? -rect.width() : rect.width(); }

// The left side belongs to the player and the right one to the opponent, as the plates below are
// filled that way. The commanders have to be passed in that order.
void VersusScreen::Init(wire::CommanderType left, wire::CommanderType right) {
    _waitingForOpponent->setAlpha(0);
    _background->setAlpha(0);
    _names->setAlpha(0);
    for (auto* rect :
         {&*_leftGradientContainer, &*_rightGradientContainer, &*_leftCommanderContainer, &*_rightCommanderContainer})
        rect->setAtX(outside(*rect));
    if (auto look = _commanderConfig->GetAppearance(left)) {
        _leftCommander->setSprite(look->GetRandomBattlePreviewImage(standing::Location::Top));
        // Takes the sprite already chosen, since asking for a random one again could give the edge
        // another picture.
        _leftEdge->setSprite(_leftCommander->sprite());
        _leftLight->Init(left);
        _leftPlate->Init(match().player(), look->name);
    }
    if (auto look = _commanderConfig->GetAppearance(right)) {
        _rightCommander->setSprite(look->GetRandomBattlePreviewImage(standing::Location::Bottom));
        _rightEdge->setSprite(_rightCommander->sprite());
        _rightLight->Init(right);
        _rightPlate->Init(match().opponent(), look->name);
    }
    _stakes->Init();
    _versus->transform().setLocalScale(vec3(0));
}

Tween VersusScreen::slide(Rect& rect, bool in, float seconds, Ease easing) {
    // Coming in ends at x = 0, going out at the place where Init put the part. The move starts
    // from where the part is now.
    return tweenTo([&rect] { return rect.at().x; }, [&rect](float x) { rect.setAtX(x); }, in ? 0 : outside(rect),
                   seconds)
        .target(&rect)
        .ease(easing);
}

Task<> VersusScreen::Show() {
    co_await scope.join();
    _background->tweenAlpha(_backgroundFadeTarget, _backgroundDuration);
    // Tweens that aren't awaited run side by side; the awaited ones and the delays set the pace.
    slide(*_leftGradientContainer, true, _showAnimationDuration, _showAnimationEasing);
    slide(*_rightGradientContainer, true, _showAnimationDuration, _showAnimationEasing);
    co_await WaitFor::Seconds(_animationDelay);
    _names->tweenAlpha(1, _showAnimationDuration);
    slide(*_leftCommanderContainer, true, _showAnimationDuration, _showAnimationEasing);
    // Both commanders take equally long, so waiting for the right one is enough for both.
    co_await slide(*_rightCommanderContainer, true, _showAnimationDuration, _showAnimationEasing);
    // What stands between them falls into its place: the two clash.
    _versus->transform().setLocalScale(vec3(2.6f));
    // InCubic starts slowly and is fastest at its end, so the shake right after it looks like the
    // blow of the landing.
    co_await tweenLocalScale(_versus->transform(), vec3(1), _showAnimationDuration).ease(Ease::InCubic);
    _onClash();
    for (auto* side : {&*_leftCommanderContainer, &*_rightCommanderContainer})
        shakePosition(side->transform(), 0.3f, {.strength = {14, 8, 0}, .vibrato = 24});
    co_await WaitFor::Seconds(_stillFrameDuration);
    co_await WaitFor::Frames(1);
    // The match may be gone after the waits, so it is asked for before its phase is. The hint
    // comes only if the preparation still goes on.
    if (_matchSubsystem->match() && match().isInPreparationPhase())
        co_await _waitingForOpponent->tweenAlpha(1, _showAnimationDuration);
}

Task<> VersusScreen::Hide() {
    co_await scope.join();
    // The hint may still be fading in, and that tween would work against the fade out.
    killTweens(_waitingForOpponent.get());
    _waitingForOpponent->tweenAlpha(0, _hideAnimationDuration);
    _background->tweenAlpha(0, _hideAnimationDuration);
    _names->tweenAlpha(0, _hideAnimationDuration);
    tweenLocalScale(_versus->transform(), vec3(0), _hideAnimationDuration).ease(_hideAnimationEasing);
    slide(*_leftCommanderContainer, false, _hideAnimationDuration, _hideAnimationEasing);
    slide(*_rightCommanderContainer, false, _hideAnimationDuration, _hideAnimationEasing);
    // The commanders leave first and the gradients follow, the reverse of how they came.
    co_await WaitFor::Seconds(_animationDelay);
    slide(*_leftGradientContainer, false, _hideAnimationDuration, _hideAnimationEasing);
    co_await slide(*_rightGradientContainer, false, _hideAnimationDuration, _hideAnimationEasing);
    // Comes after the last slide, because the parts have to stay active to be seen leaving.
    object().setActive(false);
}

}
