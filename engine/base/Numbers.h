#pragma once

#include "engine/base/Culture.h"

namespace tindlewick {

/// An amount of a token, counted in its smallest unit, as players read it: the digits beyond the shown ones are cut
/// off.
std::string ToFixed(const BigInteger& value, int decimalPlaces, int displayDecimalPlaces,
                    const Culture& culture = tindlewick::culture());
BigInteger DivideByDecimals(const BigInteger& value, int decimalPlaces);
BigInteger MultiplyFloat(const BigInteger& value, float multiplier, int precision = 100000);
float DivideToFloat(const BigInteger& value, const BigInteger& divisor, int precision = 100000);

/// The next multiple that is not below the value.
int RoundToNearestMultiplier(const Decimal& value, int multiple);
int RoundToNearestMultiplier(int value, int multiple);
int RoundToNearestMultiple(float value, int multiple);

int ToMilliseconds(float seconds);
bool HasFraction(float value);

/// What C++ leaves undefined: a number outside the range gives its nearest end, and no number gives 0.
int toInteger(double value);

}
