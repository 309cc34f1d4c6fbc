#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::standing {

/// The sign of a rank.
class RankIcon : public Component {
public:
    void Init(wire::Rank rank);
    wire::Rank RankValue() const { return _rank; }

private:
    Task<> Start() override;
    Asset<RanksConfig> _ranksConfig;
    Ref<Image> _rankImage;
    bool _reducedImage = false, _initializeOnStart = false;
    wire::Rank _rankOnStart{};
    FIELDS(_ranksConfig, _rankImage, _reducedImage, _initializeOnStart, _rankOnStart)
    wire::Rank _rank = wire::Rank::None;
};

/// How far the player is on the way through a rank: as many stars as the rank has, lit as many as are won.
class RankStarController : public Component {
public:
    /// Without `rankingStars`, those that the player has now.
    void Init(wire::Rank rank, std::optional<int> rankingStars = {});

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    std::vector<Ref<Toggle>> _stars;
    FIELDS(_profileSubsystem, _configSubsystem, _stars)
};

/// The ribbon of a rank, with its stars.
class RankRibbon : public Component {
public:
    void Init();    ///< of the rank that its icon shows
    void Init(wire::Rank rank);

private:
    Task<> Start() override;
    Asset<RanksConfig> _ranksConfig;
    Maybe<RankStarController> _rankStarController;
    Maybe<RankIcon> _rankIcon;
    Maybe<Image> _ribbonImage;
    bool _initializeOnStart = false;
    FIELDS(_ranksConfig, _rankStarController, _rankIcon, _ribbonImage, _initializeOnStart)
};

/// The best rank of the player's season.
class ApplyCurrentRankAppearance : public Component {
    Task<> Start() override;
    void Show();
    Asset<RanksConfig> _ranksConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Maybe<Image> _image;
    Maybe<Text> _text;
    bool _useReduced = false;
    FIELDS(_ranksConfig, _profileSubsystem, _eventHub, _image, _text, _useReduced)
};

/// The player's commander, in a round picture.
class CommanderPortrait : public Component {
    Task<> Start() override;
    void Init();
    Asset<CommanderConfig> _commanderConfig;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<Image> _portraitImage;
    wire::CommanderType _defaultCommanderType = wire::CommanderType::Rorevo;
    FIELDS(_commanderConfig, _eventHub, _profileSubsystem, _portraitImage, _defaultCommanderType)
};

/// An amount of the token, or another number, written for the player.
class TokenText : public Component {
public:
    void SetText(const BigInteger& value);    ///< in the token's smallest unit
    void SetText(int value);
    Text& TextComponent() const { return *_textComponent; }

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Text> _textComponent;
    FIELDS(_configSubsystem, _textComponent)
};

}
