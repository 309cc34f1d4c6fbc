#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Catalog.h"
#include "engine/widgets/Sprite.h"
#include "protocol/Heroes.h"

// How heroes and classes look, on cards and on stages.
namespace tindlewick::cards {

struct HeroAppearance {
    Sprite portrait;
    LocalizedString name;    ///< of one who has none of its own
    FIELDS(portrait, name)
};

class HeroesConfig : public SingleAsset {
public:
    const HeroAppearance* GetAppearance(heroes::HeroType type) const { return _appearances.find(type); }
    std::string GetLabel(bool forHero) const { return (forHero ? _heroLabel : _mercenaryLabel).GetValue(); }

private:
    LocalizedString _heroLabel, _mercenaryLabel;
    Map<heroes::HeroType, HeroAppearance> _appearances;
    FIELDS(_heroLabel, _mercenaryLabel, _appearances)
};

struct PawnAppearance {
    LocalizedString name;
    Color color, light;                     ///< of its signs, and behind a head
    Sprite icon, portrait, cardPortrait;    ///< the second is cut for small cards
    FIELDS(name, color, light, icon, portrait, cardPortrait)
};

class DisplayPawnConfig : public SingleAsset {
public:
    const PawnAppearance* GetAppearance(wire::PawnType type) const { return _appearances.find(type); }
    const SceneObject* GetDisplayPawn(wire::PawnType type) const;    ///< for a stage without a match

private:
    Map<wire::PawnType, PawnAppearance> _appearances;
    Map<wire::PawnType, AssetReference<SceneObject>> _displayPawns;
    FIELDS(_appearances, _displayPawns)
};

}
