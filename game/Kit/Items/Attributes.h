#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Pointer.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Items/Beneficiary.h"
#include "game/Kit/Stars.h"

namespace tindlewick::items {

ENUM(AttributeModificationType, std::int32_t, Default = 0, Increase, Decrease, Unchanged)

/// "12", "12.50%"; "-" for nothing.
std::string Format(Attribute attribute, AttributeValue value);
/// "Hit points 374 > 408    Defence 33 > 36": the first few, on their way by this share.
std::string Told(const std::vector<Better>& gains, float share, const appearances::AttributesConfig& look,
                 std::size_t most = 2, std::string_view between = "    ");

/// One number with its icon and name, and how far it is from another one.
class ValueRow : public Component {
public:
    void SetValue(AttributeValue value, AttributeModificationType change = AttributeModificationType::Default);
    void SetBaseValue(AttributeValue value);    ///< shows the difference to it
    AttributeValue diff() const;
    bool isNothing() const;    ///< neither is it worth anything nor was it
    const std::optional<float>& popoverOffsetXOverride() const { return _popoverOffsetXOverride; }
    const std::optional<float>& popoverOffsetYOverride() const { return _popoverOffsetYOverride; }
    Rect& rect() const { return *find<Rect>(); }

protected:
    ValueRow() = default;
    Task<> Start() override;
    virtual const appearances::AttributeAppearance* appearance() const = 0;
    virtual std::string format(AttributeValue value) const = 0;    // of what is no nought, without its sign
    virtual void HandleClick() = 0;
    void show(std::string text);
    void showOld(bool isShown) {
        if (_oldText) SetActiveSafe(_oldText->object().parent(), isShown);
    }
    Asset<appearances::AttributesConfig> _attributesConfig;
    Maybe<Text> _diffText;
    Maybe<Text> _oldText;        // in a node of its own with its arrow: "142 > 159"
    Maybe<kit::Stars> _stars;    // of a quality: ten per cent are half a star

private:
    std::string text(AttributeValue value, bool isSigned) const;
    std::string colored(AttributeValue value, AttributeModificationType change, bool isSigned) const;
    Color colorOf(AttributeModificationType change) const;
    Color darkened(Color color) const;

    Maybe<Image> _image;
    Maybe<Text> _valueText, _labelText;
    bool _darkenZeroValues = false, _useFullName = false, _showDiff = false, _showZeroDiff = false;
    float _zeroValueDarkenFactor = 0.95f;
    std::optional<float> _popoverOffsetXOverride, _popoverOffsetYOverride;
    FIELDS(_attributesConfig, _image, _valueText, _diffText, _oldText, _labelText, _stars, _darkenZeroValues,
           _useFullName, _showDiff, _showZeroDiff, _zeroValueDarkenFactor, _popoverOffsetXOverride,
           _popoverOffsetYOverride)

    AttributeValue _value, _baseValue;
    std::optional<Color> _iconColor;
};

class AttributeController : public ValueRow {
public:
    Attribute attribute() const { return _attribute; }
    AttributeType Type() const { return GetAttributeType(_attribute); }
    Event<Attribute> onClick;

protected:
    Attribute _attribute{};

private:
    const appearances::AttributeAppearance* appearance() const override {
        return _attributesConfig->GetAppearance(_attribute);
    }
    std::string format(AttributeValue value) const override;
    void HandleClick() override { onClick(_attribute); }
    bool _isPercentage = false, _groupsThousands = false;
    FIELDS(onClick, _attribute, _isPercentage, _groupsThousands)
};

/// Names what is worth nothing in one quiet sentence. A press on a name asks about that attribute.
class WorthNothing : public AttributeController, public PointerClickHandler {
public:
    void Show(std::vector<Attribute> attributes);
    void OnPointerClick(PointerEvent& event) override;

private:
    void Created() override;
    LocalizedString _and;    // before the last one
    FIELDS(_and)
    std::vector<Attribute> _attributes;
};

/// How well an item is made: points and per cent.
class QualityAttributeController : public ValueRow {
public:
    void Clear();
    Event<> onClick;

private:
    const appearances::AttributeAppearance* appearance() const override {
        return &_attributesConfig->qualityAppearance();
    }
    std::string format(AttributeValue value) const override;
    void HandleClick() override { onClick(); }
    FIELDS(onClick)
};

/// The rows of everything that has attributes, and what a change would make of them. Where its template has a place for
/// it, what is worth nothing is only named there.
class ItemAttributesController : public Component {
public:
    void InitControls();    ///< noughts
    void InitControls(const IAttributeHolder& attributes);
    void InitControls(const IAttributeHolder& oldAttributes, const IAttributeHolder& newAttributes);
    void AddBaseAttributes(const IAttributeHolder& baseAttributes);
    void InitPreview(const IAttributeHolder& currentAttributes, const IAttributeHolder& newAttributes);
    void ResetPreview();
    void Keep(const IAttributeHolder& attributes);    ///< what is worth something there has its row anyway
    Event<Ref<AttributeController>> OnAttributeClicked;

private:
    Task<> Start() override;
    void showNothing();
    Map<Attribute, Ref<AttributeController>> _attributeSetup;
    Maybe<WorthNothing> _nothing;
    FIELDS(_attributeSetup, _nothing)
    std::vector<Attribute> _kept;
    Map<Attribute, AttributeValue> _originalAttributes;    // what was shown before a preview
};

}
