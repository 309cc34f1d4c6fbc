#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/Kit/StarToggle.h"
#include "protocol/MatchResponses.h"

// The rank after a match: stars come and go, and with them the rank.
namespace tindlewick::results {

const wire::PlayerMatchResult* resultOf(wire::Player player, const wire::MatchResultResponse& matchResult);
Tween Pause(int milliseconds);    ///< one that a tap can end, like all that moves

/// The stars of one rank, filled as far as the player has come.
class RankRibbonController : public Component {
public:
    using Stars = std::vector<Ref<kit::StarToggle>>;
    void Setup(wire::Rank rank, int rankingStars) { find<standing::RankStarController>()->Init(rank, rankingStars); }
    Stars GetStars(bool lit) const;    ///< of those that the rank has
    Tween Fade(bool in);

private:
    Stars _stars;
    float _animationDuration = 0.3f;
    FIELDS(_stars, _animationDuration)
};

/// A number that tells whether it rose or fell.
class RankValueController : public Component {
public:
    void SetValue(int value);
    void UpdateValue(int newValue);

private:
    void Created() override;
    Ref<Text> _valueText;
    Ref<Image> _valueIncrease, _valueDecrease;
    FIELDS(_valueText, _valueIncrease, _valueDecrease)
    int _currentValue = 0;
};

/// Beyond the last rank players have a place and a prestige.
class MatchResultGrandmasterValuesController : public hud::MatchWidget {
public:
    void Init(const wire::MatchResultResponse& matchResult, wire::Rank rank, wire::Player player);
    Tween Fade(bool in);

private:
    Ref<RankValueController> _rankValueController, _prestigeValueController;
    float _fadeDuration = 0.2f;
    FIELDS(_rankValueController, _prestigeValueController, _fadeDuration)
};

/// Offers the steps; the screen decides their order.
class PlayerRankController : public Component {
public:
    void Setup(wire::Rank rank, int rankingStars);
    Task<> ApplyMatchResult(wire::MatchResultResponse matchResult, wire::Player player);
    /// Once those on the way have come, all stars are lit, and there is a rank above.
    bool isRankUpReady(int starsOnTheWay = 0) const;
    bool isRankDownNeeded() const;    ///< none is, and there is one below
    Task<wire::Rank> RankUp();        ///< the new rank, not yet shown
    Task<wire::Rank> RankDown();
    Task<> AnimateIn(bool rankUp);

private:
    Task<> AddStar(Ref<kit::StarToggle> slot);
    Task<> RemoveStar(Ref<kit::StarToggle> star);
    Task<> AnimateOut();
    void showWay();

    Asset<standing::RanksConfig> _ranksConfig;
    Ref<Image> _rankImage;
    Ref<Text> _rankName, _way;
    LocalizedString _oneStarLeft, _starsLeft;    // until the next rank
    Ref<RankRibbonController> _ribbon;
    Maybe<SceneObject> _grandmasterSparkles;
    Asset<SceneObject> _starSpawnTemplate;
    Ref<SceneObject> _starSpawnPosition;
    float _starSpawnStartScale = 0.1f, _starSpawnTargetScale = 1.2f, _starSpawnStartAnimationDuration = 0.3f,
          _starMoveDuration = 0.4f, _inAnimationDuration = 0.5f, _outAnimationDuration = 1;
    int _starSpawnDelay = 300, _starStay = 1000, _starBurstDelay = 150;    // milliseconds
    Event<> _onStarSpawn, _onStarAdded, _onStarRemove, _onAnimateRankOut, _onAnimateRankIn, _onAnimateInRankDown;
    FIELDS(_ranksConfig, _rankImage, _rankName, _way, _oneStarLeft, _starsLeft, _ribbon, _grandmasterSparkles,
           _starSpawnTemplate, _starSpawnPosition, _starSpawnStartScale, _starSpawnTargetScale,
           _starSpawnStartAnimationDuration, _starMoveDuration, _inAnimationDuration, _outAnimationDuration,
           _starSpawnDelay, _starStay, _starBurstDelay, _onStarSpawn, _onStarAdded, _onStarRemove, _onAnimateRankOut,
           _onAnimateRankIn, _onAnimateInRankDown)

    wire::Rank _currentRank{};
};

}
