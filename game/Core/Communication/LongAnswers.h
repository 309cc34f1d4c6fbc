#pragma once

#include "engine/base/Json.h"
#include "engine/base/Waits.h"

namespace tindlewick::communication {

/// A frame would wait for it.
inline bool isLong(const std::string& answer) { return answer.size() > 1'000'000; }

/// Reads it on another thread.
template <class T> Task<T> readAside(std::string answer) {
    auto read = co_await background([answer = std::move(answer)] { return std::make_shared<T>(fromJson<T>(answer)); });
    co_return std::move(*read);
}

}
