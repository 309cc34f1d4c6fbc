#pragma once

#include "engine/graphics/Pixels.h"

// What is done to pictures that become part of the game.
namespace tindlewick::pictures {

graphics::Pixels halved(const graphics::Pixels& pixels);     ///< one pixel of four: edges are smooth
graphics::Pixels rounded(const graphics::Pixels& pixels);    ///< halved, and cut to fit into a round frame

}
