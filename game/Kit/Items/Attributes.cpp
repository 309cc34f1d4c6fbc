/*
 * Writes attribute values as text, colours them by how they changed, and keeps rows of them in
 * step with what they are compared to. A ValueRow holds a value and a base: SetValue draws the
 * plain number and hides any difference, SetBaseValue then draws the difference over it, so they
 * are called in that order. ItemAttributesController feeds its rows from attribute holders and
 * remembers the original values for previews. After each update showNothing decides which rows
 * give way to the sentence of WorthNothing.
 */
#include "game/Kit/Items/Attributes.h"

#include "engine/base/Culture.h"
#include "engine/base/Numbers.h"
#include "engine/base/Percent.h"
#include "engine/localization/LocalizationSettings.h"

namespace tindlewick::items {

COMPONENT(ValueRow, Component)
COMPONENT(AttributeController, ValueRow)
COMPONENT(WorthNothing, AttributeController)
COMPONENT(QualityAttributeController, ValueRow)
COMPONENT(ItemAttributesController, Component)

static constexpr AttributeValue nought;

/// Sums of shares are never quite what they should be: what no digit shows is no difference.
static AttributeValue visible(AttributeValue difference) {
    // Only the fine part is tested, so whole differences pass as they are: 0.004 becomes nought,
    // 0.2 stays.
    return difference.fine != 0 && std::abs(difference.fine) < 0.005f ? nought : difference;
}

/// Also a fifth of a per cent makes somebody stronger.
static AttributeModificationType changeBy(AttributeValue difference) {
    // The fine part decides if there is one, otherwise the whole: a fine -0.2 is a decrease, a
    // whole 5 an increase.
    const float way = difference.fine == 0 ? float(difference.whole) : difference.fine;
    return way > 0   ? AttributeModificationType::Increase
           : way < 0 ? AttributeModificationType::Decrease
                     : AttributeModificationType::Unchanged;
}

std::string Told(const std::vector<Better>& gains, float share, const appearances::AttributesConfig& look,
                 std::size_t most, std::string_view between) {
    std::string text;
    // An attribute without an appearance is left out but still counts towards the first few.
    for (auto& [attribute, before, after] : gains | std::views::take(most)) {
        auto* appearance = look.GetAppearance(attribute);
        if (!appearance) continue;
        // The cast cuts off the fraction: from 374 to 408 at a share of 0.25 adds 8 of 8.5 and
        // shows 382. From a share of 1 on, the final value itself is printed, so rounding can't
        // leave it short.
        const AttributeValue now{before.whole + int(float(after.whole - before.whole) * share),
                                 before.fine + (after.fine - before.fine) * share};
        text += fmt::format("{}{} {} <sprite=next color=muted> <color={}>{}</color>", text.empty() ? "" : between,
                            appearance->fullName.GetValue(), Format(attribute, before),
                            appearances::markOf(look.increaseColor()), Format(attribute, share < 1 ? now : after));
    }
    return text;
}

// ---- one row -----------------------------------------------------------------------------------------------------
Task<> ValueRow::Start() {
    if (auto* button = find<Button>()) button->onClick.add(this, [this] { HandleClick(); });
    if (auto* appearance = this->appearance()) {
        if (_image) _image->setSprite(appearance->image);
        if (_labelText) _labelText->SetRef(_useFullName ? appearance->fullName : appearance->shortName);
    }
    return {};
}

AttributeValue ValueRow::diff() const { return visible(_value - _baseValue); }
// Both must be nought: a row that falls from 12 to nothing stays, so that the loss can be seen.
bool ValueRow::isNothing() const { return _value == nought && _baseValue == nought; }

Color ValueRow::colorOf(AttributeModificationType change) const {
    switch (change) {
    case AttributeModificationType::Increase: return _attributesConfig->increaseColor();
    case AttributeModificationType::Decrease: return _attributesConfig->decreaseColor();
    case AttributeModificationType::Unchanged: return _attributesConfig->unchangedColor();
    default: return _attributesConfig->defaultColor();
    }
}

Color ValueRow::darkened(Color color) const {
    // A factor of 0.95 leaves a twentieth of each channel. The clamp keeps a factor above 1 from
    // making them negative.
    float rest = std::clamp(1 - _zeroValueDarkenFactor, 0.f, 1.f);
    return {color.r * rest, color.g * rest, color.b * rest, 1};
}

std::string ValueRow::text(AttributeValue value, bool isSigned) const {
    // A signed nought is empty because it stands for a difference; SetBaseValue puts its own "+0"
    // where one is wanted.
    if (value == nought) return isSigned ? "" : "-";
    bool isAbove = value.fine == 0 ? value.whole > 0 : value.fine > 0;
    return (isSigned && isAbove ? "+" : "") + format(value);
}

std::string ValueRow::colored(AttributeValue value, AttributeModificationType change, bool isSigned) const {
    auto color = colorOf(change);
    if (value == nought && _darkenZeroValues) color = darkened(color);
    return fmt::format("<color={}>{}</color>", appearances::markOf(color), text(value, isSigned));
}

void ValueRow::show(std::string text) {
    if (_valueText) _valueText->setText(std::move(text));
}

void ValueRow::SetValue(AttributeValue value, AttributeModificationType change) {
    _value = value;
    // Full tens count as half stars: 94 gives 9 halves, so 4.5 stars, and 87 gives 4.
    if (_stars) _stars->setValue(std::floor(value.fine / 10) / 2);
    show(colored(value, change, false));
    // What an earlier comparison left must not stand beside the new number; SetBaseValue brings it
    // back if needed.
    if (_diffText) SetActiveSafe(&_diffText->object(), false);
    showOld(false);
    bool isDark = value == nought && _darkenZeroValues;
    auto shade = [&](Color color) { return isDark ? darkened(color) : color; };
    if (_labelText) _labelText->setColor(shade(_attributesConfig->defaultColor()));
    if (!_image) return;
    // Taken once, before the first shading. Read later, it could be a darkened colour, which would
    // be darkened again and never find its way back.
    if (!_iconColor) _iconColor = _image->color();
    _image->setColor(shade(*_iconColor));
}

void ValueRow::SetBaseValue(AttributeValue value) {
    _baseValue = value;
    // The base is stored even if no difference is shown, since diff and isNothing use it.
    if (!_showDiff) return;
    using enum AttributeModificationType;
    auto diff = this->diff();
    bool isShown = diff != nought || (_showZeroDiff && _value > nought);
    if (_diffText) SetActiveSafe(&_diffText->object(), isShown);
    if (!isShown) return;
    auto change = changeBy(diff);
    // The difference has three forms, and the first whose text exists is taken: a text of its own,
    // the old number beside the new one, or brackets behind the value.
    if (_diffText) {
        _diffText->setText(colored(diff, change, true));
        return show(colored(_value, change, false));
    }
    if (_oldText) {
        _oldText->setText(text(_baseValue, false));
        showOld(change != Unchanged);
        return show(colored(_value, change == Unchanged ? Default : change, false));
    }
    auto mark = [&](AttributeModificationType of) { return appearances::markOf(colorOf(of)); };
    // With 159 over a base of 142 this reads "159 (+17)", and with equal values "159 (+0)".
    show(
        fmt::format("<color={}>{}</color> <voffset=0.2em><size=65%><color={}>(</color><color={}>{}</color><color={}>)</"
                    "color></size></voffset>",
                    mark(change == Unchanged ? Default : change), text(_value, false), mark(Unchanged), mark(change),
                    diff == nought ? "+0" : text(diff, true), mark(Unchanged)));
}

/// 94.00001 % is 94 %.
static bool isBroken(float percent) { return HasFraction(std::round(percent * 100) / 100); }

// The fine pattern is used only if two decimals would show a fraction: 94.004 gives "94", while
// 12.5 with "0.00" gives "12.50".
static std::string number(AttributeValue value, std::string_view finePattern) {
    if (value.fine == 0) return culture().format(value.whole, "0");
    return culture().format(value.fine, isBroken(value.fine) ? finePattern : "0");
}

std::string Format(Attribute attribute, AttributeValue value) {
    if (value == nought) return "-";
    if (GetAttributeType(attribute) == AttributeType::Absolute) return culture().format(value.whole, "N0");
    return percent(culture().format(value.fine, isBroken(value.fine) ? "N2" : "N0"));
}

std::string AttributeController::format(AttributeValue value) const {
    if (_groupsThousands && Type() == AttributeType::Absolute) return Format(_attribute, value);
    // The type of the attribute chooses the decimals, _isPercentage only whether the sign for per
    // cent follows.
    auto text = number(value, Type() == AttributeType::Percentage ? "0.00" : "0");
    return _isPercentage ? percent(std::move(text)) : text;
}
std::string QualityAttributeController::format(AttributeValue value) const { return percent(number(value, "0.0")); }

// Changes only what is drawn: _value and _baseValue stay, and so do the answers of diff and
// isNothing.
void QualityAttributeController::Clear() {
    show("-");
    if (_stars) _stars->setValue(0);
    if (_diffText) SetActiveSafe(&_diffText->object(), false);
    showOld(false);
}

// ---- what is worth nothing ---------------------------------------------------------------------------------------
void WorthNothing::Created() {
    // The names are put in as finished text, so another language needs them built anew. Show takes
    // its list by value and thus gets a copy of _attributes.
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(this, [this](auto) { Show(_attributes); });
}

void WorthNothing::Show(std::vector<Attribute> attributes) {
    _attributes = std::move(attributes);
    object().setActive(!_attributes.empty());
    std::string names;
    for (auto attribute : _attributes) {
        auto* appearance = _attributesConfig->GetAppearance(attribute);
        // Three names become "A, B and C"; a single one has no separator.
        if (!names.empty()) names += attribute == _attributes.back() ? " " + _and.GetValue() + " " : ", ";
        // The link carries the number of the attribute, by which OnPointerClick finds it again.
        names += fmt::format("<link={}>{}</link>", int(attribute), appearance ? appearance->fullName.GetValue() : "");
    }
    find<Text>()->SetSubstitution("{names}", names);
}

void WorthNothing::OnPointerClick(PointerEvent& event) {
    const auto link = find<Text>()->linkAt(event.position);
    // _attribute is set before the event, so that a listener who is handed this object as a row
    // reads the pressed name from attribute().
    for (auto attribute : _attributes)
        if (link == std::to_string(int(attribute))) return onClick(_attribute = attribute);
}

// ---- all of them -------------------------------------------------------------------------------------------------
Task<> ItemAttributesController::Start() {
    for (auto& [attribute, row] : _attributeSetup)
        if (row) row->onClick.add(this, [this, row = row](Attribute) { OnAttributeClicked(row); });
    if (_nothing)
        _nothing->onClick.add(this,
                              [this](Attribute) { OnAttributeClicked(Ref<AttributeController>(_nothing.get())); });
    return {};
}

void ItemAttributesController::showNothing() {
    // Without a place for the sentence no row is hidden.
    if (!_nothing) return;
    std::vector<Attribute> nothing;
    for (auto& [attribute, row] : _attributeSetup) {
        if (!row) continue;
        const bool isNothing = row->isNothing() && !std::ranges::count(_kept, attribute);
        row->object().setActive(!isNothing);
        if (isNothing) nothing.push_back(attribute);
    }
    _nothing->Show(std::move(nothing));
}

void ItemAttributesController::Keep(const IAttributeHolder& attributes) {
    // The list holds through later updates until Keep is called again.
    _kept.clear();
    for (auto& [attribute, row] : _attributeSetup)
        if (attributes.GetAttributeValue(attribute) != nought) _kept.push_back(attribute);
    showNothing();
}

void ItemAttributesController::InitControls() {
    for (auto& [attribute, row] : _attributeSetup)
        if (row) row->SetValue(nought), row->SetBaseValue(nought);
    showNothing();
}

void ItemAttributesController::InitControls(const IAttributeHolder& attributes) {
    InitControls(attributes, attributes);
}

void ItemAttributesController::InitControls(const IAttributeHolder& oldAttributes,
                                            const IAttributeHolder& newAttributes) {
    for (auto& [attribute, row] : _attributeSetup) {
        // A later preview starts from the old values, though the rows show the new ones.
        _originalAttributes.set(attribute, oldAttributes.GetAttributeValue(attribute));
        if (row) row->SetValue(newAttributes.GetAttributeValue(attribute));
    }
    AddBaseAttributes(oldAttributes);
}

// Leaves _originalAttributes alone, so ResetPreview doesn't return to this base.
void ItemAttributesController::AddBaseAttributes(const IAttributeHolder& baseAttributes) {
    for (auto& [attribute, row] : _attributeSetup)
        if (row) row->SetBaseValue(baseAttributes.GetAttributeValue(attribute));
    showNothing();
}

void ItemAttributesController::InitPreview(const IAttributeHolder& currentAttributes,
                                           const IAttributeHolder& newAttributes) {
    using enum AttributeModificationType;
    auto change = CompareAttributes(currentAttributes, newAttributes);
    for (auto& [attribute, row] : _attributeSetup) {
        auto* original = _originalAttributes.find(attribute);
        // Only attributes that an InitControls with holders has recorded can be previewed.
        if (!row || !original) continue;
        auto difference = visible(change.GetAttributeValue(attribute));
        const auto kind = changeBy(difference);
        // The change is added to the original instead of showing the new holder's own value, so
        // the holders may be just a part of the total: +34 on an original 374 shows 408.
        row->SetValue(*original + difference, kind == Unchanged ? Default : kind);
        row->SetBaseValue(*original);
    }
    showNothing();
}

void ItemAttributesController::ResetPreview() {
    for (auto& [attribute, row] : _attributeSetup)
        if (auto* original = _originalAttributes.find(attribute); row && original) {
            // Value and base become equal, which removes the difference and its colours.
            row->SetValue(*original);
            row->SetBaseValue(*original);
        }
    showNothing();
}

}
