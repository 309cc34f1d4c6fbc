#pragma once

#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Communication/Types/Match.h"
#include "game/Core/Communication/Types/Progress.h"
#include "game/UI/Heroes/AppearanceConfigs.h"
#include "game/UI/Shared/Bar.h"

namespace tindlewick::cards {

struct HeroDisplaySettings {
    bool dragEnabled = false, readOnly = true, heroIsFriendly = true, showLevelUp = true;
};

/// What one card shows. The match pawn is there only on the screens of a match.
struct HeroDisplay {
    std::optional<heroes::Hero> hero;
    std::optional<wire::ArmoryPawn> armoryPawn;
    std::optional<wire::GameplayPawn> gameplayPawn;
    std::optional<HeroDisplaySettings> settings;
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
    void Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled, HeroDisplaySettings settings);
    const HeroDisplay& heroDisplay() const { return _heroDisplay; }
    const std::optional<wire::GameplayPawn>& gameplayPawn() const { return _heroDisplay.gameplayPawn; }

    bool isSelected() const { return _toggle->isOn(); }
    void Select(bool invokeEvents);
    void Deselect() { _toggle->setIsOn(false); }
    void AddTo(ToggleGroup& group) { _toggle->setToggleGroup(&group); }

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool value);    ///< a flagged card stays off
    bool isOverpowered() const { return has(CardFlag::Overpowered); }
    bool isUnderpowered() const { return has(CardFlag::Underpowered); }
    bool hasSquadSizeReached() const { return has(CardFlag::SquadSizeReached); }
    void SetOverpowered(bool value, bool instant) { set(CardFlag::Overpowered, value, instant); }
    void SetUnderpowered(bool value, bool instant) { set(CardFlag::Underpowered, value, instant); }
    void SetSquadSizeReached(bool value, bool instant) { set(CardFlag::SquadSizeReached, value, instant); }

    Event<HeroDisplay> OnSelected, OnDeselected;
    Event<Ref<HeroDisplayController>> OnHeroClicked;

private:
    void Created() override;
    bool has(CardFlag flag) const { return _flags & 1 << int(flag); }
    void set(CardFlag flag, bool value, bool instant);
    void showState();

    Asset<HeroesConfig> _heroesConfig;
    Asset<DisplayPawnConfig> _pawnConfig;
    Ref<CardToggle> _toggle;
    Ref<Image> _portrait, _edge, _icon;
    Ref<Text> _apText, _name, _levelText;
    Ref<SceneObject> _flag;
    Ref<Text> _flagText;
    Map<CardFlag, LocalizedString> _flagTexts;    // one without a text shows no flag
    float _flagDuration = 0.15f, _flagRotation = 7.5f;
    FIELDS(_heroesConfig, _pawnConfig, _toggle, _portrait, _edge, _icon, _apText, _name, _levelText, _flag, _flagText,
           _flagTexts, _flagDuration, _flagRotation)

    HeroDisplay _heroDisplay;
    bool _allowSelectionWhenDisabled = false, _isEnabled = true;
    int _flags = 0;
};

}
