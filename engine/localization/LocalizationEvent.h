#pragma once

#include "engine/localization/LocalizationSettings.h"

namespace tindlewick::localization {

/// Shows one localized value, and shows it again whenever the language changes.
class BaseLocalizationEvent : public Component {
public:
    virtual void Translate() = 0;
    void HandleLocaleChanged(Ref<Locale>) { Translate(); }

protected:
    void Created() override;
    void listen();    // to the language, once

private:
    bool _isListening = false;
};

/// Shows a value of another kind than text: its event sets an image's sprite, for example.
template <class Table> class LocalizationEventOf : public BaseLocalizationEvent {
public:
    using Value = typename Table::Value;
    using Base = LocalizationEventOf;
    void SetRef(const LocalizedReference<Table, Value>& reference) {
        _value = reference;
        listen();
        Translate();
    }
    void SetRef(Table* table, Guid guid) { SetRef({table, guid}); }
    void Translate() override {
        if (!_value.IsEmpty()) onTranslation(_value.GetValue());
    }
    Event<Value> onTranslation;

protected:
    LocalizationEventOf() = default;

private:
    LocalizedReference<Table, Value> _value;
    FIELDS(onTranslation, _value)
};
class AssetLocalizationEvent : public LocalizationEventOf<LocalizationAssetTable> {};
class PrefabLocalizationEvent : public LocalizationEventOf<LocalizationPrefabTable> {};

/// What the player reads on a label. Every Text is one: Ref<StringLocalizationEvent> takes a Text node.
class StringLocalizationEvent : public BaseLocalizationEvent {
public:
    void SetRef(const LocalizedString& reference);
    void SetRef(LocalizationStringTable* table, Guid guid) { SetRef({table, guid}); }
    /// Keys are literal: "{amount}", "[AMOUNT]". A value may contain the key of a later one.
    void SetSubstitution(std::string_view key, std::string text);
    void SetSubstitution(std::string_view key, const LocalizedString& text);
    void ClearSubstitutions();    ///< shows only at the next translation
    void Translate() override;
    const LocalizedString& string() const { return _string; }

    Event<std::string> onTranslation;

protected:
    void Created() override;
    virtual void ShowTranslation(const std::string& /*text*/) {}    // before the event
    void forgetReference() { _string = {}; }

private:
    struct Substitution {
        std::string key, value;
        FIELDS(key, value)
    };
    struct ComplexSubstitution {
        std::string key;
        LocalizedString value;
        FIELDS(key, value)
    };
    LocalizedString _string;
    std::vector<Substitution> _substitutions;
    std::vector<ComplexSubstitution> _complexSubstitutions;
    FIELDS(onTranslation, _string, _substitutions, _complexSubstitutions)
};

}

namespace tindlewick {
using localization::StringLocalizationEvent;
}
