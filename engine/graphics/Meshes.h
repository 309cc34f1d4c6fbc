#pragma once

#include "engine/graphics/Renderer.h"

namespace tindlewick {

/// One square unit on the ground, its middle at the origin: what marks, rings and decals are drawn on. All share it, so
/// that they are drawn together.
const Model* flatSquare();

/// The meshes of all active renderers below an object as one, in its space. Who merges standing things saves a draw
/// call for each kind of them.
Pin<Model> mergeMeshes(const SceneObject& root);

/// "12 0 1", "12 0 1 90", "12 0 1 90 1.2": where a piece stands, its turn in degrees, its size.
struct PiecePlace {
    vec3 at{0};
    float yaw = 0, scale = 1;
    static bool parse(std::string_view text, PiecePlace& place);
    void print(std::string& out) const;
    glm::mat4 matrix() const;
};

/// What only stands and looks well, as one mesh: the island, walls, trees, tents.
///
///     !Scenery
///     pieces:
///       Models/Board/pine-tall: [1 0 -3 110 1.9, 4 0 -4]
class Scenery : public Component {
private:
    void Created() override;
    Map<std::string, std::vector<PiecePlace>> _pieces;
    std::vector<std::string> _plants;    // of the pieces: the wind moves their tops
    FIELDS(_pieces, _plants)
};

/// A picture that lies on the ground: a crack, the shape of a blast. Its material is Shaders/Decal unless it has
/// another.
class Decal : public Renderer {
public:
    void setColor(Color color);
    void setTexture(Texture* texture);

protected:
    void Created() override;
};

}
