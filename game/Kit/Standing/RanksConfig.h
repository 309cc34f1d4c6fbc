#pragma once

#include "engine/localization/LocalizationSettings.h"
#include "engine/scene/Catalog.h"
#include "engine/widgets/Sprite.h"
#include "protocol/Profile.h"

namespace tindlewick::standing {

struct RankAppearance {
    LocalizedString name;
    Sprite image, imageReduced, ribbonImage;
    FIELDS(name, image, imageReduced, ribbonImage)
};

/// How each rank of the ladder looks.
class RanksConfig : public SingleAsset {
public:
    std::optional<RankAppearance> GetAppearance(wire::Rank rank) const;

private:
    Map<wire::Rank, RankAppearance> _appearances;
    FIELDS(_appearances)
};

ENUM(Location, std::int32_t, Top = 0, Bottom)    ///< of a commander while two are set against each other

struct CommanderAppearance {
    /// In the colours of that side; none when it has none.
    Sprite GetRandomBattlePreviewImage(Location location) const;

    Sprite emblem, portraitRound, portraitSquare, portraitBig, portraitLarge;
    Sprite victory, defeat;    // how he takes it
    Color backgroundColor;
    Sprite bannerImage;
    std::string name;
    LocalizedString description;
    Map<Location, std::vector<Sprite>> battlePreviewImages;
    FIELDS(emblem, portraitRound, portraitSquare, portraitBig, portraitLarge, victory, defeat, backgroundColor,
           bannerImage, name, description, battlePreviewImages)
};

/// The one before or after another: around and around, but never to none.
wire::CommanderType CommanderBeside(wire::CommanderType type, int by);

/// As an opponent in the battle tower.
struct BattleTowerCommanderAppearance {
    Sprite image;
    Color backgroundColor;
    FIELDS(image, backgroundColor)
};

class CommanderConfig : public SingleAsset {
public:
    std::optional<CommanderAppearance> GetAppearance(wire::CommanderType type) const;
    const BattleTowerCommanderAppearance* GetBattleTowerAppearance(wire::CommanderType type) const {
        return _battleTowerAppearances.find(type);
    }
    const SceneObject* GetDisplayPawn(wire::CommanderType type) const;    ///< for a stage without a match

private:
    Map<wire::CommanderType, CommanderAppearance> _appearances;
    Map<wire::CommanderType, BattleTowerCommanderAppearance> _battleTowerAppearances;
    Map<wire::CommanderType, AssetReference<SceneObject>> _displayPawns;
    FIELDS(_appearances, _battleTowerAppearances, _displayPawns)
};

}
