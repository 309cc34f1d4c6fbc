#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Kit/Heroes/AppearanceConfigs.h"
#include "game/Kit/Heroes/Choices.h"
#include "game/Kit/Heroes/HeroLevelController.h"

namespace tindlewick::cards {

struct HeroDisplaySettings {
    bool dragEnabled = false, readOnly = true, heroIsFriendly = true, showLevelUp = true;
    bool isNew = false;            ///< among those who have seen something
    bool isIdle = false;           ///< in no army, and that is worth saying
    bool hasBetterGear = false;    ///< that he doesn't wear yet
};

/// What one card shows. The armory pawn is there where an army is shown, the match pawn only on the screens of a match.
/// With nobody in it, it is a place to fill.
struct HeroDisplay {
    std::optional<heroes::Hero> hero;
    std::optional<wire::ArmoryPawn> armoryPawn;
    std::optional<wire::GameplayPawn> gameplayPawn;
    std::optional<HeroDisplaySettings> settings;
    bool IsEmpty() const { return !hero && !gameplayPawn && (!armoryPawn || wire::IsEmptyArmoryPawn(*armoryPawn)); }
};

/// A toggle that also tells of presses when it can't be chosen.
class CardToggle : public Toggle {
public:
    void OnPointerClick(PointerEvent& event) override;
    Event<> OnPressed;
};

/// A hero or a pawn as a tile that can be chosen.
class HeroDisplayController : public ChoosableCard {
public:
    void Init(HeroDisplay display);
    void Init(const wire::ArmoryPawn& pawn, HeroDisplaySettings settings);
    void Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled, HeroDisplaySettings settings);
    /// As its match has it: one that is placed already can't be chosen any more.
    void Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled);
    const HeroDisplay& heroDisplay() const { return _heroDisplay; }
    const std::optional<wire::GameplayPawn>& gameplayPawn() const { return _heroDisplay.gameplayPawn; }

    bool isSelected() const { return face().isOn(); }
    void Select(bool invokeEvents);
    void Deselect() { face().setIsOn(false); }

    int ancientPower() const { return _ancientPower; }                      ///< as it is read on the card
    Task<> AddEXP(int exp) { return _heroLevelController->AddEXP(exp); }    ///< ends when its bar shows it

    Event<HeroDisplay> OnSelected, OnDeselected, OnEmptySelected, OnEmptyDeselected;
    Event<HeroDisplay> OnDragStart, OnDragEnd;    ///< raised by what lets the card be dragged
    Event<Ref<HeroDisplayController>> OnHeroClicked;

private:
    void Created() override;
    void showPower(int ancientPower);
    bool isFriendly() const { return !_heroDisplay.settings || _heroDisplay.settings->heroIsFriendly; }
    bool isReadOnly() const override { return _heroDisplay.settings && _heroDisplay.settings->readOnly; }
    void showState() override;
    void showLevelUp();
    Toggle& face() const;    // of the card, or of the empty place

    Asset<HeroesConfig> _heroesConfig;
    Asset<DisplayPawnConfig> _pawnConfig;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<HeroLevelController> _heroLevelController;
    Ref<Image> _portrait, _edge, _icon;
    Ref<Text> _apText, _name;
    Maybe<SceneObject> _levelUp, _newcomer, _idle, _betterGear;
    Maybe<Image> _light, _wash;
    FIELDS(_heroesConfig, _pawnConfig, _heroesSubsystem, _armorySubsystem, _matchSubsystem, _heroLevelController,
           _portrait, _edge, _icon, _apText, _name, _levelUp, _newcomer, _idle, _betterGear, _light, _wash)

    HeroDisplay _heroDisplay;
    int _ancientPower = 0;
    static constexpr int _grownFrom = 10;    // his card has another edge from then on
};

}
