#pragma once

#include "engine/scene/Library.h"

namespace tindlewick {

/// Sounds that share a volume: "Music", "Effects". What a group does, it does to the groups inside it.
class AudioMixerGroup : public DataAsset {
public:
    const std::string& name() const { return _name; }
    Asset<AudioMixerGroup> parent() const { return _parent; }

private:
    std::string _name;
    Asset<AudioMixerGroup> _parent;
    FIELDS(_name, _parent)
};

/// The volumes of all groups, in decibels; minus infinity is silence.
class AudioMixer : public SingleAsset {
public:
    std::vector<Asset<AudioMixerGroup>> FindMatchingGroups(std::string_view path) const;    ///< "Master/Music"
    bool SetFloat(const std::string& parameter, float decibels);    ///< "MusicVolume"; false when it has none
    std::optional<float> GetFloat(const std::string& parameter) const;
    float gain(const AudioMixerGroup* group) const;    ///< as a factor, with all groups above it

private:
    const AudioMixerGroup* groupOf(std::string_view parameter) const;
    std::vector<Asset<AudioMixerGroup>> _groups;
    FIELDS(_groups)
    Map<std::string, float> _decibels;    // by group
};

}
