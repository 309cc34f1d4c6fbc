/*
 * Holds the backend and the communicator for the features derived from it and lends them out by
 * protected accessors.
 */
#pragma once

#include "game/Core/Communication/Remote/NakamaBackend.h"

namespace tindlewick::communication {

class NakamaCommunicator;

/// What the game server offers beside its functions.
class NakamaFeature : public Object {
public:
    // Both must be set: the accessors dereference them without a check.
    NakamaFeature(Pin<NakamaBackend> backend, Ref<NakamaCommunicator> communicator)
        : _backend(std::move(backend)), _communicator(communicator) {}

protected:
    NakamaBackend& backend() const { return *_backend; }
    NakamaCommunicator& communicator() const { return *_communicator; }

private:
    Pin<NakamaBackend> _backend;
    Ref<NakamaCommunicator> _communicator;
};

}
