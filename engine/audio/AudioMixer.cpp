/*
 * Finds mixer groups by path and turns their decibels into a factor. Volumes are kept under the
 * group's name, and `SetFloat`, `GetFloat` and `gain` all meet there, so groups of the same name
 * share one volume. A parameter is a group's name with "Volume" behind it; one that fits no group
 * changes nothing.
 */
#include "engine/audio/AudioMixer.h"

namespace tindlewick {

DATA_ASSET(AudioMixerGroup, DataAsset)
DATA_ASSET(AudioMixer, SingleAsset)

std::vector<Asset<AudioMixerGroup>> AudioMixer::FindMatchingGroups(std::string_view path) const {
    std::vector<Asset<AudioMixerGroup>> found;
    for (auto& group : _groups) {
        auto whole = group->name();
        for (auto above = group->parent(); above; above = above->parent()) whole = above->name() + "/" + whole;
        if (whole.find(path) != whole.npos) found.push_back(group);
    }
    // "Music" also lies in the paths of all that Music holds: the group itself comes first.
    std::ranges::partition(found, [&](auto& group) { return group->name() == path; });
    return found;
}

const AudioMixerGroup* AudioMixer::groupOf(std::string_view parameter) const {
    if (!parameter.ends_with("Volume")) return nullptr;
    parameter.remove_suffix(6);
    for (auto& group : _groups)
        if (group->name() == parameter) return group.get();
    return nullptr;
}

bool AudioMixer::SetFloat(const std::string& parameter, float decibels) {
    auto* group = groupOf(parameter);
    if (group) _decibels.set(group->name(), decibels);
    return group;
}
std::optional<float> AudioMixer::GetFloat(const std::string& parameter) const {
    auto* group = groupOf(parameter);
    if (!group) return {};
    auto* set = _decibels.find(group->name());
    return set ? *set : 0;
}

// Decibels add up along the parents: -14 in a group whose parent has -6 makes -20, a factor of
// 0.1. No group, or none with a volume set, gives 1.
float AudioMixer::gain(const AudioMixerGroup* group) const {
    float decibels = 0;
    for (; group; group = group->parent().get())
        if (auto* set = _decibels.find(group->name())) decibels += *set;
    return std::pow(10.f, decibels / 20);
}

}
