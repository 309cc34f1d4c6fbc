/*
 * Puts the player's standing on screen: rank pictures, rows of stars, ribbons, the commander's
 * portrait and token amounts. A ribbon passes its rank to its icon and reads it back from there,
 * so the icon is the one place where that rank is kept. The season's best rank and the portrait
 * draw once at start and again whenever the profile is refreshed.
 */
#include "game/Kit/Standing/Ranks.h"

#include "engine/base/Numbers.h"

namespace tindlewick::standing {

COMPONENT(RankIcon, Component)
COMPONENT(RankStarController, Component)
COMPONENT(RankRibbon, Component)
COMPONENT(ApplyCurrentRankAppearance, Component)
COMPONENT(CommanderPortrait, Component)
COMPONENT(TokenText, Component)

using wire::Rank;

Task<> RankIcon::Start() {
    if (_initializeOnStart) Init(_rankOnStart);
    co_return;
}

void RankIcon::Init(Rank rank) {
    _rank = rank;
    // A rank without an entry leaves the old picture up, while RankValue already gives the new
    // rank.
    if (auto appearance = _ranksConfig->GetAppearance(rank))
        _rankImage->setSprite(_reducedImage && appearance->imageReduced ? appearance->imageReduced : appearance->image);
}

void RankStarController::Init(Rank rank, std::optional<int> rankingStars) {
    constexpr int starsOfTheLast = 6;
    auto& ranks = _configSubsystem->server().rankInformation;
    auto startOf = [&](Rank rank) {
        auto* found = ranks.find(rank);
        return found ? found->minStars : 0;
    };
    const int start = startOf(rank);
    // Both numbers count from the start of the rank. If it starts at 10 and the next at 14, a
    // player with 12 gets four stars shown and two of them lit.
    const int held = rankingStars.value_or(_profileSubsystem->profile().rankingStars) - start;
    // The last rank has no next one to measure against, so its length is fixed.
    const int span = rank == Rank::Grandmaster ? starsOfTheLast : startOf(Rank(int(rank) + 1)) - start;
    for (int i = 0; i < int(_stars.size()); ++i) {
        SetActiveSafe(&_stars[i]->object(), i < span);
        _stars[i]->setIsOn(i < held);
    }
}

Task<> RankRibbon::Start() {
    if (_initializeOnStart) Init();
    co_return;
}
void RankRibbon::Init(Rank rank) {
    if (_rankIcon) _rankIcon->Init(rank);
    Init();
}
void RankRibbon::Init() {
    // The rank comes from the icon alone, so without one neither ribbon nor stars are touched.
    auto appearance = _rankIcon ? _ranksConfig->GetAppearance(_rankIcon->RankValue()) : std::nullopt;
    if (!appearance) return;
    if (_ribbonImage) _ribbonImage->setSprite(appearance->ribbonImage);
    if (_rankStarController) _rankStarController->Init(_rankIcon->RankValue());
}

Task<> ApplyCurrentRankAppearance::Start() {
    _eventHub->OnProfileRefreshed.add(this, &ApplyCurrentRankAppearance::Show);
    Show();
    co_return;
}
void ApplyCurrentRankAppearance::Show() {
    auto appearance = _ranksConfig->GetAppearance(_profileSubsystem->profile().maxRankSeason);
    if (!appearance) return;
    if (_text) _text->SetRef(appearance->name);
    if (_image)
        _image->setSprite(_useReduced && appearance->imageReduced ? appearance->imageReduced : appearance->image);
}

Task<> CommanderPortrait::Start() {
    _eventHub->OnProfileRefreshed.add(this, &CommanderPortrait::Init);
    Init();
    co_return;
}
void CommanderPortrait::Init() {
    auto type = _profileSubsystem->profile().commanderType;
    if (type == wire::CommanderType::None) type = _defaultCommanderType;
    if (auto appearance = _commanderConfig->GetAppearance(type)) _portraitImage->setSprite(appearance->portraitRound);
}

void TokenText::SetText(const BigInteger& value) {
    auto& server = _configSubsystem->server();
    auto text = ToFixed(value, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay);
    // What is less than a coin stands back.
    const auto fraction = std::size_t(std::max(server.tokenDecimalPlacesDisplay, 0)) + 1;
    // With two places shown, 12.34 gives a fraction of 3, the point and two digits, and the style
    // opens right before the point. With none shown it is 1 and no style is set.
    if (fraction > 1 && fraction < text.size()) text.insert(text.size() - fraction, "<style=Fraction>") += "</style>";
    TextComponent().setRich(true);
    TextComponent().setText(std::move(text));
}
void TokenText::SetText(int value) { TextComponent().setText(culture().format(value, "N0")); }

}
