#pragma once

#include "engine/graphics/Camera.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

/// What a camera sees, as a picture in its rectangle, between the other widgets. The camera draws only while somebody
/// looks, and as sharp as the screen is.
class CameraView : public Widget {
public:
    Camera* camera() const { return _camera.get(); }
    void setCamera(Camera* camera);
    void draw(Painter& painter, const Area& box) override;
    bool takesPointer() const override { return _takesPointer; }

protected:
    void Disabled() override;
    void LateUpdate() override;

private:
    bool _takesPointer = true;
    FIELDS(_takesPointer)
    Ref<Camera> _camera;
    Pin<Texture> _picture;
};

}
