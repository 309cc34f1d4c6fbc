#pragma once

#include "engine/scene/Library.h"
#include "game/Core/Communication/RPC.h"

namespace tindlewick::communication {

/// What one kind of backend offers the client. Setup makes everything anew, so it belongs into a context that outlives
/// scenes, ahead of whoever subscribes to it.
class Communicator : public SingleAsset {
public:
    virtual void Setup() = 0;
    virtual Task<> Initialize() { co_return; }
    virtual void Dispose();

    Gameplay& gameplay() const { return *_gameplay; }
    RPC& rpc() const { return *_rpc; }

protected:
    void offer(Pin<wire::IBackend> backend);

private:
    Pin<Gameplay> _gameplay;
    Pin<RPC> _rpc;
};

/// Between attempts that may go on for ever: 0.5 s at first, at most 8 s.
class GrowingPause {
public:
    Promise<> next() { return Delay(std::exchange(_milliseconds, std::min(_milliseconds * 2, 8000))); }

private:
    int _milliseconds = 500;
};

}
