/*
 * Draws every camera of the world once a frame, in Moment::World, and sums up what that cost. For
 * each camera show() gathers a View and an Order, lets the painter draw them, and then puts the
 * picture into the camera's texture or onto the device. The painter is made at the first frame
 * that needs it and dropped at shutdown.
 */
#include "engine/graphics/Showing.h"

#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/World.h"

namespace tindlewick::graphics {

Showing::Showing(Application& application) : _application(application) {
    application.addPass(Moment::World, [this] { show(); });
    application.atShutDown([this] { _painter.reset(); });    // before the device
}
Showing::~Showing() = default;

void Showing::show() {
    auto* device = _application.find<Device>();
    if (!device) return;
    _application.get<Screen>().size = device->size();    // also where no interface asks for it
    // Returning here keeps the costs of the last frame that was drawn; the screen's size is
    // already up to date.
    if (!device->isWatched) return;
    // A painter that is no longer bound can't be used further: the next line makes a new one.
    if (_painter && !_painter->isBound()) _painter.reset();
    if (!_painter) _painter = std::make_unique<WorldPainter>();
    _painter->onPass = onPass;

    auto& world = _application.get<World>();
    _costs = {};
    bool first = true;
    for (auto& camera : world.cameras) {
        if (!camera) continue;
        View view;
        view.sight = camera->view();
        view.eye = camera->transform().position();
        view.forward = camera->transform().forward();
        // A blended mood goes before the camera's own, and the defaults serve where it has
        // neither. The weather is laid over whichever was taken.
        view.mood = camera->blended ? *camera->blended : camera->mood ? camera->mood->values : MoodValues();
        if (world.weather) view.mood = world.weather->over(view.mood);
        view.layers = camera->layers;
        view.shade = camera->shade;
        view.sky = camera->clear == CameraClear::Sky;
        view.clearColor = camera->clear == CameraClear::Nothing ? Color{0, 0, 0, 0} : camera->clearColor;
        // Starts anew each hour, before the conversion, so that the float stays fine: just below
        // 3600 its steps are about 0.00024.
        view.time = float(std::fmod(_application.time(), 3600));

        WorldPainter::Order order;
        order.size = camera->target() ? camera->pixels() : device->size();
        order.scale = world.quality == Quality::Low ? 0.75f : 1;
        order.shadowSide = world.quality == Quality::Low ? 0 : world.quality == Quality::Medium ? 896 : 1792;
        // High gives 1792 / 2 = 896, Medium 448; Low stays at 0.
        if (camera->target()) order.shadowSide /= 2;    // one figure needs less than a board
        order.covers = view.sky;
        _painter->draw(view, world.list(view), order);
        if (camera->target()) _painter->showOn(*camera->target());
        else {
            device->begin();
            _painter->show();
            first = false;
        }
        auto costs = _painter->costs();
        _costs.calls += costs.calls, _costs.triangles += costs.triangles, _costs.shades += costs.shades;
        // Not summed: the numbers after the last camera stand for the frame.
        _costs.buffers = costs.buffers, _costs.textures = costs.textures, _costs.targets = costs.targets;
    }
    if (!first || !world.cameras.empty()) device->begin();
}

// Before there is a painter the size is given with no bytes, so check for that before reading
// pixels.
Pixels Showing::read(const Texture& texture) const {
    return {texture.size(), _painter ? _painter->pixels(texture) : std::vector<std::uint8_t>()};
}

}
