#pragma once

#include "engine/widgets/InputField.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"

namespace tindlewick {

/// A list of texts that opens beside its owner and closes at the next press, or with Escape. It copies its first option
/// for each text. It needs a Canvas of a high order, to lie above what follows.
class OptionList : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    void Show(const std::vector<std::string>& options, int chosen);
    void Hide();
    Event<int> onPicked;

private:
    void Created() override;
    void Update() override;
    Ref<ScrollView> _scroll;
    Ref<Toggle> _option;
    Ref<Button> _blocker;    // covers all else while the list is open
    float _mostHeight = 480;
    FIELDS(_scroll, _option, _blocker, _mostHeight)
    std::vector<Ref<Toggle>> _shown;
};

/// One of several texts.
class Dropdown : public Button {
public:
    const std::vector<std::string>& options() const { return _options; }
    void setOptions(std::vector<std::string> options);    ///< chooses the first, silently
    int value() const { return _value; }
    void setValue(int index);
    void setValueSilently(int index);
    Event<int> onValueChanged;

private:
    void Created() override;
    Ref<Text> _label;
    Ref<OptionList> _list;
    std::vector<std::string> _options;
    int _value = 0;
    FIELDS(_label, _list, _options, _value, onValueChanged)
};

/// A field that offers those of many texts that hold what was typed so far.
class ComboBox : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    void setOptions(std::vector<std::string> options) { _options = std::move(options); }
    void Reset();
    bool isValid() const { return std::ranges::find(_options, _field->text()) != _options.end(); }
    Event<std::string, bool> onSelectionChanged;    ///< the text, and whether it is one of the options

private:
    void Created() override;
    void suggest();
    Ref<InputField> _field;
    Ref<OptionList> _list;
    std::vector<std::string> _options;
    FIELDS(_field, _list, _options, onSelectionChanged)
    std::vector<std::string> _offered;
};

}
