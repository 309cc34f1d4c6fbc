#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Sprite.h"
#include "protocol/Emotes.h"
#include "protocol/MatchRecords.h"

// How the things of the game look on cards, buttons and tooltips. What isn't listed has no appearance.
namespace tindlewick::appearances {

/// One icon serves every size, used and unused: the theme's plates show the state.
struct SkillAppearance {
    LocalizedString name, description;
    Sprite icon;
    Color color;
    FIELDS(name, description, icon, color)
};

class SkillsConfig : public SingleAsset {
public:
    const SkillAppearance* GetAppearance(wire::SkillType type) const { return _appearances.find(type); }

private:
    Map<wire::SkillType, SkillAppearance> _appearances;
    FIELDS(_appearances)
};

struct StatusEffectAppearance {
    LocalizedString name, description;
    Sprite icon;
    Color color;
    FIELDS(name, description, icon, color)
};

class StatusEffectsConfig : public SingleAsset {
public:
    const StatusEffectAppearance* GetAppearance(wire::StatusEffectType type) const { return _appearances.find(type); }

private:
    Map<wire::StatusEffectType, StatusEffectAppearance> _appearances;
    FIELDS(_appearances)
};

struct EmoteAppearance {
    LocalizedString name;
    Sprite icon;
    Asset<SceneObject> effect;    ///< plays it, and goes by itself
    FIELDS(name, icon, effect)
};

class EmoteConfig : public SingleAsset {
public:
    const EmoteAppearance* GetAppearance(match::Emote emote) const { return _appearances.find(emote); }
    const EmoteAppearance* GetCategoryAppearance(match::EmoteCategory category) const {
        return _categoryAppearances.find(category);
    }

private:
    Map<match::Emote, EmoteAppearance> _appearances;
    Map<match::EmoteCategory, EmoteAppearance> _categoryAppearances;
    FIELDS(_appearances, _categoryAppearances)
};

}
