#pragma once

#include "engine/base/Type.h"

namespace tindlewick::player {

ENUM(SortKey, std::int32_t, None = 0, Level, AP, Custom)
ENUM(SortDirection, std::int32_t, Ascending = 0, Descending)

/// How a player wants an army or the heroes sorted, as it is kept with the account.
struct SortModeDefinition {
    SortKey sortKey = SortKey::None;
    SortDirection direction = SortDirection::Ascending;
    FIELDS((sortKey, as("SortKey")), (direction, as("Direction")))
};

}
