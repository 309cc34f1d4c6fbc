#pragma once

#include "engine/widgets/ScrollView.h"

namespace tindlewick::picking {

/// Shows what is in it larger where the screen is higher than that of a phone, and as wide as there is room. Something
/// at its right end tells that it goes on there, and leads there when pressed.
class Shelf : public Widget {
public:
    float zoom() const;
    float neededHeight(float) override { return _height * zoom(); }

private:
    void LateUpdate() override;
    void GoOn();
    float beyond() const;    ///< its right end
    Ref<Rect> _content;
    Ref<OpacityGroup> _more;
    float _height = 0, _mostZoom = 1.4f;    // of the content
    float _leastWidth = 0;                  // so much of it is always seen
    FIELDS(_content, _more, _height, _mostZoom, _leastWidth)
    OPERATIONS(GoOn)
};

}
