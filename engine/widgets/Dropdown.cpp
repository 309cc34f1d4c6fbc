#include "engine/widgets/Dropdown.h"

#include "engine/widgets/Interface.h"

#include <unicode/unistr.h>

namespace tindlewick {

COMPONENT(OptionList, Component)
COMPONENT(Dropdown, Button)
COMPONENT(ComboBox, Component)

void OptionList::Created() {
    _blocker->onClick.add(this, &OptionList::Hide);
    _option->object().setActive(false);
    object().setActive(false);
}

void OptionList::Show(const std::vector<std::string>& options, int chosen) {
    for (auto& option : std::exchange(_shown, {}))
        if (option) Destroy(&option->object()), option->object().setActive(false);
    float high = 0;
    for (int i = 0; i < int(options.size()); ++i) {
        auto& option = *Instantiate(*_option, &_scroll->content().object());
        option.object().setActive(true);
        option.findBelow<Text>()->setText(options[std::size_t(i)]);
        option.SetIsOnWithoutNotify(i == chosen);
        option.onValueChanged.add(this, [this, i](bool) {
            Hide();
            onPicked(i);
        });
        high += option.find<Rect>()->height();
        _shown.push_back(&option);
    }
    auto& rect = *find<Rect>();
    object().setActive(!options.empty());
    rect.setHeight(std::min(_mostHeight, high));
    // Below its owner, or above it where the screen ends.
    bool isAbove = false;
    for (int tries = 0; tries < 2; ++tries) {
        float side = isAbove ? 1.f : 0.f;
        rect.setAnchor({{0, side}, {1, side}});
        rect.setPivot({0.5f, 1 - side});
        auto box = rect.onScreen();
        if (isAbove || box.y + box.height <= float(Interface::current().screen().size.y)) break;
        isAbove = true;
    }
    if (chosen >= 0 && chosen < int(_shown.size())) _scroll->show(*_shown[std::size_t(chosen)]->find<Rect>());
}

// The buttons that lead back have heard the key before, and whatever lies under the list let it pass.
void OptionList::Update() {
    constexpr int escape = 41;
    auto isEscape = [](auto& event) { return event.kind == InputEvent::Kind::KeyDown && event.key == escape; };
    if (std::ranges::any_of(Application::current().get<InputEvents>().all(), isEscape)) Hide();
}

void OptionList::Hide() { object().setActive(false); }

// ---- dropdown ----------------------------------------------------------------------------------------------------
void Dropdown::Created() {
    setValueSilently(_value);
    onClick.add(this, [this] { _list->Show(_options, _value); });
    _list->onPicked.add(this, &Dropdown::setValue);
}

void Dropdown::setOptions(std::vector<std::string> options) {
    _options = std::move(options);
    setValueSilently(0);
}

void Dropdown::setValueSilently(int index) {
    _value = std::clamp(index, 0, std::max(0, int(_options.size()) - 1));
    _label->setText(_options.empty() ? "" : _options[std::size_t(_value)]);
}

void Dropdown::setValue(int index) {
    int before = _value;
    setValueSilently(index);
    if (_value != before) onValueChanged(_value);
}

// ---- combo box ---------------------------------------------------------------------------------------------------
static icu::UnicodeString folded(const std::string& text) { return icu::UnicodeString::fromUTF8(text).foldCase(); }

void ComboBox::Created() {
    _field->onValueChanged.add(this, [this](std::string text) {
        suggest();
        onSelectionChanged(text, isValid());
    });
    _list->onPicked.add(this, [this](int index) {
        auto picked = _offered[std::size_t(index)];
        _field->setTextSilently(picked);
        _field->Leave();
        onSelectionChanged(picked, true);
    });
}

void ComboBox::suggest() {
    _offered.clear();
    auto typed = folded(_field->text());
    for (auto& option : _options)
        if (!typed.isEmpty() && folded(option).indexOf(typed) >= 0) _offered.push_back(option);
    if (_offered.empty() || isValid()) _list->Hide();
    else _list->Show(_offered, -1);
}

void ComboBox::Reset() {
    _options.clear();
    _field->setTextSilently("");
    _list->Hide();
}

}
