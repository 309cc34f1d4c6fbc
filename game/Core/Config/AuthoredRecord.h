#pragma once

#include "engine/base/Json.h"
#include "engine/scene/Library.h"

namespace tindlewick::config {

/// A record of the protocol that a designer wrote down, "Configuration/Gameplay": the server that comes with the game
/// reads the same file. An application without one has the defaults.
template <class T> T authored(const std::string& name) {
    auto file = name + ".json";
    auto& source = library().source();
    auto text = source ? source->read(file) : std::nullopt;
    try {
        return text ? fromJson<T>(*text) : T{};
    } catch (const JsonError& error) { throw AuthoringError(file + ": " + error.what()); }
}

}
