#pragma once

#include "engine/scene/SceneObject.h"

namespace tindlewick {

/// A push, and how a body comes back from it.
struct Push {
    float way = 0.2f, lean = 16;    ///< in the world; degrees towards there
    float wait = 0, reach = 0.08f, hold = 0.12f, back = 0.4f;
    FIELDS(way, lean, wait, reach, hold, back)
    float seconds() const { return wait + reach + hold + back; }
    float shareAt(float seconds) const;    ///< of the way
};

/// Lets the figure beside it give way to a push, over whatever its clips do, while its object stays where it is.
class Sway : public Component {
public:
    static void Give(SceneObject& figure, vec3 towards, const Push& push);
    glm::mat4 applied(const glm::mat4& place) const;

protected:
    void Created() override;

private:
    vec3 _way{0};
    quat _turn{1, 0, 0, 0};
};

}
