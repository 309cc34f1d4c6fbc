#pragma once

#include "engine/scene/Subsystem.h"

namespace tindlewick::stores {

class StoresSubsystem : public ScriptableObjectSubsystem {
public:
    Task<> RequestReview();    ///< asks the store to ask the player; whether it does, nobody learns
};

}
