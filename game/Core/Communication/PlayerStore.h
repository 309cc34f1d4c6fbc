#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Events/EventHub.h"

namespace tindlewick::communication {

/// Answers may come in another order than they were asked for: one that was asked for earlier than what is held is old.
class Answers {
public:
    int ask() { return ++_asked; }
    bool isNews(int asked) { return asked > _held ? (_held = asked, true) : false; }

private:
    int _asked = 0, _held = 0;
};

/// A store of what the server keeps for the player who is signed in. It is empty for the next one, and what was on its
/// way for the one before ends with him.
class PlayerStore : public ScriptableObjectSubsystem {
public:
    /// Reads all anew and tells so; fails when the server doesn't answer, and shows nothing.
    Task<> Refresh();
    /// The same in the background, again and again until it comes.
    Task<> KeepUp();

    void Setup() override;
    void Dispose() override;

protected:
    virtual Task<> Read() = 0;    ///< into the store, without a word
    virtual void TellLoaded() {}
    virtual void CleanUp() = 0;

    RPC& rpc() const { return _communicationSubsystem->nakama().rpc(); }
    Notifications& server() const { return _communicationSubsystem->nakama().notifications(); }
    UtcTime now() const { return _communicationSubsystem->GetServerTimeCached(); }
    /// Where an operation has failed: tells the player why. Unless the server has refused it, it may have been done all
    /// the same, and only the answer was lost: then the store reads anew.
    void ShowFailure(std::exception_ptr failure);
    void KeepUpAfter(std::exception_ptr failure);    ///< the same, where the caller shows it
    /// Keeps up with what the server grants from there, also when nobody waits for the answer any more.
    void Follow(wire::RewardSourceType source);

    Asset<CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    FIELDS(_communicationSubsystem, _eventHub)

    Scope _listening;
    Scope _signedIn;    // what is done for this player joins it
    Answers _answers;
    Busy _working;    // an operation, which reads anew by itself

private:
    void HandleUserLoggedOut();
    Latest _keepingUp;
};

}
