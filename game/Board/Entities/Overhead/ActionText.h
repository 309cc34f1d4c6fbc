#pragma once

#include "engine/graphics/Material.h"
#include "engine/localization/LocalizedReference.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/Appearances.h"
#include "protocol/Attack.h"

namespace tindlewick::entities {

/// How the numbers that rise from a struck or healed pawn look, and what they say.
class ActionTextConfig : public DataAsset {
public:
    using Effect = std::optional<wire::Hit::Effect>;    ///< none: the hit has no numbers

    float TimeBetweenTexts() const { return _timeBetweenTexts; }
    std::string Format(const Effect& effect) const;
    std::string ContextText(wire::HitType type, bool critical, const Effect& effect) const;    ///< "" for none
    /// Whoever lost a hero wants to know why.
    std::string DefeatedBy(wire::PawnType type) const;
    Color GetColor(wire::HitType type, bool critical, const Effect& effect) const;
    static bool ShowCritical(wire::HitType type, bool critical, const Effect& effect);
    /// Of a blow by hand, from 0 to 1: a heavy one has a larger and hotter number.
    float Weight(wire::HitType type, const Effect& effect) const;

    int heavyFrom = 70, heaviest = 160;              ///< damage
    float heaviestScale = 1.4f, heaviestTilt = 7;    // degrees
    float burstsFrom = 0.4f;                         // of its weight
    Color hot{1, 0.72f, 0.3f, 1};
    float appearStartScale = 3, appearDuration = 0.3f;    ///< of a critical one
    Ease appearEase = Ease::OutQuart;
    float critShakeStrength = 1;
    int critShakeVibrato = 50;
    float offsetPosition = 10, offsetDuration = 10, disappearDuration = 0.3f;
    FIELDS(heavyFrom, heaviest, heaviestScale, heaviestTilt, burstsFrom, hot, appearStartScale, appearDuration,
           appearEase, critShakeStrength, critShakeVibrato, offsetPosition, offsetDuration, disappearDuration,
           _timeBetweenTexts, _missText, _evasionText, _critText, _defeatedBy, _defaultColor, _critColor,
           _hitTypeColors, _attributeColorOverrides, _statusEffectsConfig)

private:
    float _timeBetweenTexts = 0.15f;
    LocalizedString _missText, _evasionText, _critText;
    Map<wire::PawnType, LocalizedString> _defeatedBy;
    Color _defaultColor{1, 1, 1, 1}, _critColor{1, 0.92156863f, 0.015686275f, 1};
    Map<wire::HitType, Color> _hitTypeColors;
    Map<items::Attribute, Color> _attributeColorOverrides;
    Asset<appearances::StatusEffectsConfig> _statusEffectsConfig;
};

/// Letters that a material has the last word on: what strikes hard glows.
class ForgedText : public Text {
public:
    void draw(Painter& painter, const Area& box) override;

private:
    Asset<Material> _material;
    FIELDS(_material)
};

/// One of those numbers. It goes by itself.
class ActionText : public Component {
public:
    void Setup(const ActionTextConfig& config, wire::HitType type, bool critical,
               const ActionTextConfig::Effect& effect, std::string reason, float size);

private:
    void LateUpdate() override;
    Task<> Vanish(float lifetime, float seconds);

    Ref<OpacityGroup> _content;
    Ref<Text> _text, _context;
    Ref<SceneObject> _burst;                           // behind a heavy one
    float _maxLifetime = 1.5f, _reasonLifetime = 3;    // a reason has to be read
    FIELDS(_content, _text, _context, _burst, _maxLifetime, _reasonLifetime)
    vec3 _moved{0};    // back into the picture
};

/// Shows what hits did to the pawn beside it.
class ActionFeedback : public Component {
public:
    void Setup(Guid target) { _target = target; }
    /// A number for each of its effects. A blow that explains itself to nobody tells its reason below.
    void Show(wire::Hit hit, std::string reason = {}) { ShowOne(std::move(hit), std::move(reason)).forget(); }
    /// Over the square, where it stays when the fallen has gone.
    void ShowDefeat(wire::PawnType by, SceneObject* square);
    using Filter = std::function<bool(const wire::Hit::Effect&)>;
    void Show(std::vector<wire::Hit> hits, Filter filter = {});    ///< what they come to, by kind
    /// Over the pawn, or over something else.
    void Say(std::string text, SceneObject* place = nullptr) {
        Create(wire::HitType::None, false, {}, std::move(text), place);
    }

private:
    Task<> ShowOne(wire::Hit hit, std::string reason);
    Task<> ShowAll(std::vector<wire::Hit::Effect> effects);
    ActionText* Create(wire::HitType type, bool critical, const ActionTextConfig::Effect& effect,
                       std::string reason = {}, SceneObject* place = nullptr);

    Asset<ActionTextConfig> _config;
    Asset<SceneObject> _template;
    Ref<SceneObject> _location;
    float _onChest = 1.2f;         // lower, where somebody else stands behind him
    float _besideOthers = 0.5f;    // higher, every other one in a row of numbers …
    float _sizeBeside = 0.66f;     // … which are no wider than their squares
    FIELDS(_config, _template, _location, _onChest, _besideOthers, _sizeBeside)

    Guid _target;
};

}
