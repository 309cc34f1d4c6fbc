/*
 * Shows localized values and renews them when the language changes. Creation or SetRef subscribes
 * to OnLocaleChanged and translates at once; from then on each change comes back through
 * HandleLocaleChanged to Translate. For strings, Translate fetches the value, puts in the
 * substitutions and hands the result to ShowTranslation, then to onTranslation.
 */
#include "engine/localization/LocalizationEvent.h"

#include "engine/base/Replace.h"

namespace tindlewick::localization {

COMPONENT(BaseLocalizationEvent, Component)
COMPONENT(StringLocalizationEvent, BaseLocalizationEvent)
COMPONENT(AssetLocalizationEvent::Base, BaseLocalizationEvent)
COMPONENT(AssetLocalizationEvent, AssetLocalizationEvent::Base)
COMPONENT(PrefabLocalizationEvent::Base, BaseLocalizationEvent)
COMPONENT(PrefabLocalizationEvent, PrefabLocalizationEvent::Base)

namespace {

template <class List, class Value> void substitute(List& list, std::string_view key, Value value) {
    if (key.empty()) throw std::invalid_argument("a substitution needs a key");
    auto known = std::ranges::find(list, key, [](auto& entry) -> std::string_view { return entry.key; });
    // A known key keeps its place, and with it its turn in the replacing.
    if (known != list.end()) known->value = std::move(value);
    else list.push_back({std::string(key), std::move(value)});
}

}

// Creation and every SetRef may come here; the flag prevents a second subscription, which would
// translate twice per change.
void BaseLocalizationEvent::listen() {
    if (!std::exchange(_isListening, true))
        LocalizationSettings::Instance().OnLocaleChanged.add(this, &BaseLocalizationEvent::HandleLocaleChanged);
}

// Before its first frame, so that nobody sees an empty label.
void BaseLocalizationEvent::Created() {
    listen();
    Translate();
}

// Without a reference nothing is subscribed yet; SetRef makes up for it.
void StringLocalizationEvent::Created() {
    if (!_string.IsEmpty()) BaseLocalizationEvent::Created();
}

void StringLocalizationEvent::SetRef(const LocalizedString& reference) {
    _string = reference;
    if (!_string.IsEmpty()) listen();
    Translate();
}

void StringLocalizationEvent::SetSubstitution(std::string_view key, std::string text) {
    substitute(_substitutions, key, std::move(text));
    Translate();
}

void StringLocalizationEvent::SetSubstitution(std::string_view key, const LocalizedString& text) {
    substitute(_complexSubstitutions, key, text);
    Translate();
}

void StringLocalizationEvent::ClearSubstitutions() {
    _substitutions.clear();
    _complexSubstitutions.clear();
}

void StringLocalizationEvent::Translate() {
    if (_string.IsEmpty()) return;
    auto text = _string.GetValue();
    for (auto& [key, value] : _substitutions) replaceAll(text, key, value);
    // After the plain ones: with "{who}" set to "{unit}", "{who} moves" becomes "{unit} moves",
    // and only then is {unit} replaced.
    for (auto& [key, value] : _complexSubstitutions) replaceAll(text, key, value.IsEmpty() ? "" : value.GetValue());
    ShowTranslation(text);
    onTranslation(text);
}

}
