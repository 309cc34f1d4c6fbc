#pragma once

#include "engine/widgets/Text.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Scenes/SceneController.h"

namespace tindlewick::scenes {

/// Whoever comes back here may go on as somebody else: neither his items nor a search for a match stay.
class TitleController : public SceneController {
    Task<> Load() override;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_itemSubsystem, _matchSubsystem)
};

/// The scene in which the player chooses a commander, in the light of the hour.
class AfterSignupController : public SceneController {
public:
    bool IsLoaded() const { return _isLoaded; }
    struct DaytimeConfig {
        scenes::Level level{};
        int start = 0, end = 0;    // hours, both included
        FIELDS(level, start, end)
    };

private:
    Task<> Load() override;
    std::vector<DaytimeConfig> _daytimeConfig;
    FIELDS(_daytimeConfig)
    bool _isLoaded = false;
};

/// What a table of hours has for now; none where it has a gap.
template <class T> const T* ofThisHour(const std::vector<T>& table) {
    auto now = Application::current().clock().localNow().time_since_epoch();
    const auto hour = std::chrono::floor<std::chrono::hours>(now).count() % 24;
    for (auto& entry : table)
        if (entry.start <= hour && hour <= entry.end) return &entry;
    logError("There is no backdrop for {} o'clock", hour);
    return nullptr;
}

/// Tells on the title why the automatic sign-in has stopped there.
class StopReason : public Component {
    Task<> Start() override;
    Ref<Text> _reason;
    FIELDS(_reason)
};

/// Lets the music fade when the level changes. It stands beside the level controller.
class LevelMusic : public Component {
    Task<> Start() override;
};

}
