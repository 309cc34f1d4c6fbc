/*
 * Declares a panel that presents one pawn at a time on controls it keeps. Callers hand a pawn to
 * Show, which combines it with the item, hero and appearance assets held here.
 */
#pragma once

#include "game/Core/Items/ItemSubsystem.h"
#include "game/Kit/Heroes/AppearanceConfigs.h"
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Kit/Items/Attributes.h"
#include "game/Kit/Items/ItemEquipmentController.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::heroes {
// Declared here only to name it in an Asset member; the source file includes the full type.
class HeroesSubsystem;
}

namespace tindlewick::picking {

/// Everything about one picked pawn. Its skills and attributes explain themselves when they are pressed.
class PickedPreview : public hud::Panel {
public:
    // Taken by value, so the task has its own pawn however long the showing lasts.
    Task<> Show(wire::GameplayPawn pawn);

private:
    void Created() override;

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<cards::DisplayPawnConfig> _pawnsConfig;
    Asset<cards::HeroesConfig> _heroesConfig;
    Ref<Image> _class;
    Ref<Text> _name, _level;
    Ref<items::ItemAttributesController> _attributes;
    std::vector<Ref<cards::HeroSkillDisplay>> _skills;
    // Show walks these cards and looks for an item of each key, so the keys decide which
    // categories appear.
    Map<items::Category, Ref<items::ItemEquipmentController>> _equipment;
    Color _levelColor;
    FIELDS(_itemSubsystem, _heroesSubsystem, _pawnsConfig, _heroesConfig, _class, _name, _level, _attributes, _skills,
           _equipment, _levelColor)
};

}
