#include "engine/widgets/CameraView.h"

#include "engine/graphics/Showing.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Painter.h"

namespace tindlewick {

COMPONENT(CameraView, Component)

void CameraView::setCamera(Camera* camera) {
    if (camera == _camera) return;
    if (_camera) _camera->setEnabled(false);
    _camera = camera;
    _picture = {};
}

void CameraView::Disabled() {
    if (_camera) _camera->setEnabled(false);
}

// The picture has the size that the layout gives it: a panel that grows as it opens needs no new one in each frame.
void CameraView::LateUpdate() {
    if (!_camera) return;
    const glm::ivec2 pixels(glm::ceil(rect().size() * Interface::current().unit()));
    if (pixels.x <= 0 || pixels.y <= 0) return;
    if (!_picture || _picture->size() != pixels) {
        _picture = Create<Texture>(pixels);
        _camera->setTarget(_picture.get());
    }
    _camera->setEnabled(true);
}

void CameraView::draw(Painter& painter, const Area& box) {
    if (!_camera || !_picture) return;
    if (auto name = Application::current().get<graphics::Showing>().nameOf(*_picture)) painter.drawing(box, name);
}

}
