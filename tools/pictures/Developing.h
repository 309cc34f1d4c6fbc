#pragma once

#include "engine/graphics/Pixels.h"

// What is done to pictures that become part of the game.
namespace tindlewick::pictures {

graphics::Pixels halved(const graphics::Pixels& pixels);    ///< one pixel of four: edges are smooth
/// Dark, cool and without any edge: panels and letters lie on it.
graphics::Pixels subdued(graphics::Pixels pixels);

}
