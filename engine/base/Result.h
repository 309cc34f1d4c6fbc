#pragma once

#include <optional>
#include <utility>

namespace tindlewick {

/// Either an error or a success value.
template <class TError, class TOk> class Result {
public:
    static Result Ok(TOk value) { return {std::nullopt, std::move(value)}; }
    static Result Err(TError error) { return {std::move(error), std::nullopt}; }
    bool IsError() const { return _error.has_value(); }
    bool IsOk() const { return _value.has_value(); }
    const TError& Error() const { return _error.value(); }
    const TOk& Value() const { return _value.value(); }

private:
    Result(std::optional<TError> error, std::optional<TOk> value)
        : _error(std::move(error)), _value(std::move(value)) {}
    std::optional<TError> _error;
    std::optional<TOk> _value;
};

}
