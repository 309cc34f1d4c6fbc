#pragma once

#include "engine/graphics/Pixels.h"
#include "engine/graphics/WorldPainter.h"

namespace tindlewick {

class Application;
class Texture;

namespace graphics {

/// Shows what the cameras of an application see, in Moment::World. Without a device it does nothing.
class Showing {
public:
    explicit Showing(Application& application);
    ~Showing();

    /// The whole frame's: of all cameras together.
    const WorldPainter::Costs& costs() const { return _costs; }
    Pixels read(const Texture& texture) const;    ///< what a camera drew there
    GLuint nameOf(const Texture& texture) const { return _painter ? _painter->nameOf(texture) : 0; }
    std::function<void(const char* pass)> onPass;

private:
    void show();

    Application& _application;
    std::unique_ptr<WorldPainter> _painter;
    WorldPainter::Costs _costs;
};

}
}
