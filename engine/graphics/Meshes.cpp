#include "engine/graphics/Meshes.h"

#include <glm/gtc/matrix_transform.hpp>

namespace tindlewick {

COMPONENT(Scenery, Component)
COMPONENT(Decal, Renderer)

namespace {

struct FlatSquare {
    FlatSquare() {
        auto& square = *model;
        square.isMark = true;
        square.low = {-0.5f, 0, -0.5f}, square.high = {0.5f, 0, 0.5f};
        for (auto [x, z] :
             {std::pair(-0.5f, -0.5f), std::pair(0.5f, -0.5f), std::pair(0.5f, 0.5f), std::pair(-0.5f, 0.5f)})
            square.vertices.push_back({{x, 0, z}, {0, 127, 0, 0}, {255, 255, 255, 255}});
        square.indices = {0, 1, 2, 0, 2, 3};
        square.parts.push_back({"square", 0, 6, square.low, square.high});
    }
    Pin<Model> model = Create<Model>();
};

/// Gathers meshes into one model.
class Merger {
public:
    void add(const Model& model, const ModelPart* part, const glm::mat4& place, bool sways = false);
    Pin<Model> finish();

private:
    Pin<Model> _merged = Create<Model>();
};

void Merger::add(const Model& model, const ModelPart* part, const glm::mat4& place, bool sways) {
    auto& to = *_merged;
    const auto turn = glm::transpose(glm::inverse(glm::mat3(place)));
    const auto first = std::uint32_t(to.vertices.size());
    to.isFigure |= model.isFigure, to.isMark |= model.isMark;
    if (to.palette.empty()) to.palette = model.palette;
    for (auto vertex : model.vertices) {
        if (sways) vertex.normal[3] = std::int8_t(-127 * std::clamp(vertex.position.y / 2.5f, 0.f, 1.f));
        vertex.position = vec3(place * vec4(vertex.position, 1));
        const auto normal = glm::normalize(turn * vec3(vertex.normal[0], vertex.normal[1], vertex.normal[2]));
        for (int i = 0; i < 3; ++i) vertex.normal[i] = std::int8_t(std::lround(normal[i] * 127));
        // The height of a flame, or how far a plant sways, grows with it.
        vertex.normal[3] = std::int8_t(std::clamp(float(vertex.normal[3]) * std::abs(place[1].y), -127.f, 127.f));
        to.low = glm::min(to.low, vertex.position), to.high = glm::max(to.high, vertex.position);
        to.vertices.push_back(vertex);
    }
    const auto from = std::size_t(part ? part->first : 0),
               count = part ? std::size_t(part->count) : model.indices.size();
    for (auto i = from; i < from + count; ++i) to.indices.push_back(first + model.indices[i]);
    for (auto glow : model.glows) {
        glow.spot.place = place * glow.spot.place;
        to.glows.push_back(glow);
    }
}

Pin<Model> Merger::finish() {
    if (_merged->vertices.empty()) _merged->low = _merged->high = vec3(0);
    _merged->parts.push_back({"merged", 0, int(_merged->indices.size()), _merged->low, _merged->high});
    _merged->pack();
    return _merged;
}

}

const Model* flatSquare() { return Application::current().get<FlatSquare>().model.get(); }

Pin<Model> mergeMeshes(const SceneObject& root) {
    Merger merger;
    const auto home = glm::inverse(root.transform().matrix());
    for (auto* renderer : root.findAllBelow<MeshRenderer>(false))
        if (auto* model = renderer->model(); model && renderer->isActive())
            merger.add(*model, renderer->part().empty() ? nullptr : model->part(renderer->part()),
                       home * renderer->transform().matrix());
    return merger.finish();
}

bool PiecePlace::parse(std::string_view text, PiecePlace& place) {
    float all[5] = {0, 0, 0, 0, 1};
    for (int count = 3; count <= 5; ++count)
        if (parseNumbers(text, all, count)) {
            place = {{all[0], all[1], all[2]}, count > 3 ? all[3] : 0, count > 4 ? all[4] : 1};
            return true;
        }
    return false;
}
void PiecePlace::print(std::string& out) const {
    const float all[] = {at.x, at.y, at.z, yaw, scale};
    printNumbers(all, 5, out);
}
glm::mat4 PiecePlace::matrix() const {
    return glm::scale(glm::translate(glm::mat4(1), at) * glm::mat4_cast(fromEuler({0, yaw, 0})), vec3(scale));
}

void Scenery::Created() {
    Merger solids, marks;    // what blends is drawn after all else
    for (auto& [path, places] : _pieces) {
        auto& model = library().asset<Model>(path);
        const bool sways = std::ranges::find(_plants, path) != _plants.end();
        for (auto& place : places) (model.isMark ? marks : solids).add(model, nullptr, place.matrix(), sways);
    }
    for (auto* merger : {&solids, &marks})
        if (auto merged = merger->finish(); !merged->vertices.empty())
            newObject(merged->isMark ? "Marks" : "Solids", &object())->add<MeshRenderer>().setModel(merged.get());
}

void Decal::Created() {
    setModel(flatSquare());
    setCastsShadow(false);
    if (!sharedMaterial()) setMaterial(Create<Material>(library().asset<Shader>("Shaders/Decal")).get());
}
void Decal::setColor(Color color) { material().setColor("_Color", color); }
void Decal::setTexture(Texture* texture) { material().setTexture("_Texture", texture); }

}
