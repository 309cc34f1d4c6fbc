#pragma once

#include "engine/base/Application.h"

namespace tindlewick::kit {

/// Panels that come and go tell it here, so that they can be heard.
struct Moments {
    Event<> OnPanelOpened, OnPanelClosed;
};
inline Moments& moments() { return Application::current().get<Moments>(); }

}
