#pragma once

#include "engine/base/Application.h"

namespace tindlewick::player {

/// What the title and the hub ask of matches without knowing them. The match's own area fills it in; until it does,
/// there is nothing to play.
class MatchEntry {
public:
    virtual ~MatchEntry() = default;
    virtual bool isOffered() const { return false; }

    /// True when the player still was in a match, and its level loads now.
    virtual Promise<bool> ResumeRunningMatch() { return Promise<bool>::Resolved(false); }

    virtual void StartSearch() {}    ///< for a ranked opponent: the Play button
    virtual void CancelSearch() {}
    virtual bool isSearching() const { return false; }
    virtual float searchSeconds() const { return 0; }    ///< since the search began
    virtual void StartTraining() {}                      ///< against the server's own player
};
inline MatchEntry& matchEntry() { return Application::current().get<MatchEntry>(); }

}
