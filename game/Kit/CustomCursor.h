#pragma once

#include "engine/widgets/Image.h"

namespace tindlewick::kit {

/// The pointer as the game draws it, in place of the system's. Fingers need none.
class CustomCursor : public Component {
public:
    static constexpr std::string_view companion = "Image";

private:
    Task<> Start() override;
    void LateUpdate() override;
    void Destroyed() override;
    vec2 _shownAt{-1};    // nobody knows where the mouse is before it moves
};

}
