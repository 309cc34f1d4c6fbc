/*
 * Two lookup tables: one leads from a hero type to a portrait and a fallback name, the other from
 * a pawn type to a class name and an icon. Each hands out a pointer into its own map, or null for
 * a type without an entry, so check before use.
 */
#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Sprite.h"
#include "game/Core/Communication/Types/Heroes.h"

// How heroes and classes look on cards.
namespace tindlewick::cards {

struct HeroAppearance {
    Sprite portrait;
    LocalizedString name;    ///< of one who has none of its own
    FIELDS(portrait, name)
};

class HeroesConfig : public SingleAsset {
public:
    const HeroAppearance* GetAppearance(heroes::HeroType type) const { return _appearances.find(type); }

private:
    Map<heroes::HeroType, HeroAppearance> _appearances;
    FIELDS(_appearances)
};

struct PawnAppearance {
    LocalizedString name;
    Sprite icon;
    FIELDS(name, icon)
};

class DisplayPawnConfig : public SingleAsset {
public:
    const PawnAppearance* GetAppearance(wire::PawnType type) const { return _appearances.find(type); }

private:
    Map<wire::PawnType, PawnAppearance> _appearances;
    FIELDS(_appearances)
};

}
