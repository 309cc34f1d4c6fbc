#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Core/Events/EventHub.h"

namespace tindlewick::communication {

/// Answers may come in another order than they were asked for: one that was asked for earlier than what is held is old.
class Answers {
public:
    int ask() { return ++_asked; }
    bool isNews(int asked) { return asked > _held ? (_held = asked, true) : false; }
    void change() { _held = ++_asked; }    ///< by what isn't an answer: all that was asked for before is old
    bool isBehind() const { return _asked > _held; }    ///< an answer hasn't come, or never will

private:
    int _asked = 0, _held = 0;
};

/// A store of what the server keeps for the player who is signed in. It is empty for the next one, and what was on its
/// way for the one before ends with him. Changes go through Tell: their answers are taken over at once.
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

    /// co_await Newest([this] { return rpc().AssetsReadAll(); }): asks again when something newer came before the
    /// answer.
    template <class F, class T = typename std::invoke_result_t<F&>::value_type> Task<T> Newest(F question) {
        co_await _signedIn.join();
        for (;;) {
            const int asked = _answers.ask();
            auto answer = co_await question();
            if (_answers.isNews(asked)) co_return answer;
        }
    }
    /// co_await Tell(rpc().RenameHero(…)): when it fails, the server may have done it all the same; when it crossed
    /// something else, nobody knows which was last. Then the store reads anew.
    template <class T> Task<T> Tell(Task<T> change) {
        co_await _signedIn.join();
        const int asked = _answers.ask();
        try {
            if constexpr (std::is_void_v<T>) {
                co_await change;
                Told(asked);
            } else {
                auto answer = co_await change;
                Told(asked);
                co_return answer;
            }
        } catch (const std::exception&) {
            KeepUp().forget();
            throw;
        }
    }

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

    virtual void HandleUserLoggedOut() { Forget(); }

private:
    void Forget();
    void Told(int asked);
    Latest _keepingUp;
};

}
