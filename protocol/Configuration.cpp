/*
 * Implements the lookups of the configuration records and the building and printing of a version.
 * The table lookups share one pattern: find by key, then fall back to a neutral answer instead of
 * failing.
 */
#include "protocol/Configuration.h"

#include "engine/base/Enums.h"

namespace tindlewick::wire {

Version::Version(const std::vector<int>& values) {
    std::int32_t* parts[] = {&major, &minor, &patch};
    // Stops at the shorter of the two lists: {1, 2} gives 1.2.0, and a fourth value is ignored.
    for (std::size_t i = 0; i < values.size() && i < std::size(parts); ++i) *parts[i] = values[i];
}

std::string Version::ToString() const { return fmt::format("{}.{}.{}", major, minor, patch); }

bool GetServerConfigurationResponse::IsDisabled(AdLocation location) const {
    auto name = nameOf(location);
    return std::find(disabledAdLocations.begin(), disabledAdLocations.end(), name) != disabledAdLocations.end();
}

float DamageConstants::GetMageDistanceModifier(int distance) const {
    auto* modifier = mageDistanceModifier.find(distance);
    return modifier ? *modifier : 0;
}

const SkillDefinition& SkillConstants::find(SkillType type) const {
    // Static, so that the returned reference stays valid after the call when the skill is unknown.
    static const SkillDefinition none;
    auto* definition = definitions.find(type);
    return definition ? *definition : none;
}
SkillDefinition SkillConstants::Get(SkillType type) const { return find(type); }

std::optional<StatusEffectDefinition> StatusEffectConstants::Get(StatusEffectType type) const {
    auto* definition = definitions.find(type);
    return definition ? std::optional(*definition) : std::nullopt;
}

}
