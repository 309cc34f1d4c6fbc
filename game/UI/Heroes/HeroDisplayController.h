#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Core/Heroes/HeroesSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/UI/Heroes/AppearanceConfigs.h"
#include "game/UI/Heroes/HeroLevelController.h"
#include "game/UI/Shared/GrayScaleApplier.h"

namespace tindlewick::cards {

struct HeroDisplaySettings {
    bool dragEnabled = false, readOnly = true, heroIsFriendly = true, showLevelUp = true;
};

/// What one card shows. The match pawn is there only on the screens of a match. With nobody in it, it is a place to
/// fill.
struct HeroDisplay {
    std::optional<heroes::Hero> hero;
    std::optional<wire::ArmoryPawn> armoryPawn;
    std::optional<wire::GameplayPawn> gameplayPawn;
    std::optional<HeroDisplaySettings> settings;
    bool IsEmpty() const { return !hero && !armoryPawn && !gameplayPawn; }
};

/// A toggle that also tells of presses when it can't be chosen.
class CardToggle : public Toggle {
public:
    void OnPointerClick(PointerEvent& event) override;
    Event<> OnPressed;
};

ENUM(CardFlag, std::int32_t, Overpowered = 0, Underpowered, SquadSizeReached)

/// A hero or a pawn as a tile that can be chosen. It greys out, and says across itself why it can't be chosen.
class HeroDisplayController : public Component {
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
    void AddTo(ToggleGroup& group);

    bool IsEnabled() const { return !_grayScaleApplier->isGrey(); }
    void SetEnabled(bool value);    ///< a flagged card stays off
    bool isOverpowered() const { return has(CardFlag::Overpowered); }
    bool isUnderpowered() const { return has(CardFlag::Underpowered); }
    bool hasSquadSizeReached() const { return has(CardFlag::SquadSizeReached); }
    void SetOverpowered(bool value, bool instant) { set(CardFlag::Overpowered, value, instant); }
    void SetUnderpowered(bool value, bool instant) { set(CardFlag::Underpowered, value, instant); }
    void SetSquadSizeReached(bool value, bool instant) { set(CardFlag::SquadSizeReached, value, instant); }

    void ActivateNotification() { SetActiveSafe(_notificationBadge, true); }
    void DeactivateNotification() { SetActiveSafe(_notificationBadge, false); }
    Task<> AddEXP(int exp) { return _heroLevelController->AddEXP(exp); }    ///< ends when its bar shows it

    Event<HeroDisplay> OnSelected, OnDeselected, OnEmptySelected, OnEmptyDeselected;
    Event<Ref<HeroDisplayController>> OnHeroClicked;

private:
    void Created() override;
    bool has(CardFlag flag) const { return _flags & 1 << int(flag); }
    void set(CardFlag flag, bool value, bool instant);
    bool isFriendly() const { return !_heroDisplay.settings || _heroDisplay.settings->heroIsFriendly; }
    void showState();
    void showLevelUp();
    Toggle& face() const;    // of the card, or of the empty place

    Asset<HeroesConfig> _heroesConfig;
    Asset<DisplayPawnConfig> _pawnConfig;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<CardToggle> _toggle;
    Maybe<Toggle> _emptyToggle;
    Ref<shared::GrayScaleApplier> _grayScaleApplier;
    Ref<HeroLevelController> _heroLevelController;
    Ref<Image> _portrait, _edge, _icon;
    Ref<Text> _apText, _name;
    Ref<SceneObject> _flag;
    Maybe<SceneObject> _levelUp, _notificationBadge;
    Ref<Text> _flagText;
    Map<CardFlag, LocalizedString> _flagTexts;    // one without a text shows no flag
    float _flagDuration = 0.15f, _flagRotation = 7.5f;
    FIELDS(_heroesConfig, _pawnConfig, _heroesSubsystem, _matchSubsystem, _toggle, _emptyToggle, _grayScaleApplier,
           _heroLevelController, _portrait, _edge, _icon, _apText, _name, _flag, _levelUp, _notificationBadge,
           _flagText, _flagTexts, _flagDuration, _flagRotation)

    HeroDisplay _heroDisplay;
    bool _allowSelectionWhenDisabled = false;
    int _flags = 0;
};

}
