/*
 * Gives the asset library its models, skeletons and clips, all from one GLB each. A skeleton is
 * reached through its model and a clip through its skeleton, so asking for a clip loads the whole
 * file. Also here are the merging of equal corners and the box that stands in for an unreadable
 * model.
 */
#include "engine/motion/Model.h"

#include <unordered_map>

namespace tindlewick {

static Pin<Object> importModel(const std::string& path) {
    auto file = path + ".glb";
    Pin<Model> model;
    if (!guarded([&] {
            auto bytes = library().source() ? library().source()->read(file) : std::nullopt;
            if (!bytes) throw std::runtime_error(fmt::format("there is no model '{}'", file));
            model = readModel(file, *bytes);
        }))
        model = plainBox();
    // The box gets the path too, so a model is known by what was asked for.
    model->path = path;
    return model;
}
IMPORTED_ASSET(Model, importModel)

static Pin<Object> importSkeleton(const std::string& path) {
    auto& model = library().asset<Model>(path);
    return model.skeleton;
}
IMPORTED_ASSET(Skeleton, importSkeleton)

static Pin<Object> importClip(const std::string& path) {
    // "Models/archer/walk" is the clip "walk" in the skeleton of "Models/archer".
    auto slash = path.rfind('/');
    auto& skeleton = library().asset<Skeleton>(path.substr(0, slash));
    if (skeleton.joints.empty()) return Create<AnimationClip>();    // its model was damaged, and somebody was told
    if (auto* clip = skeleton.clip(path.substr(slash + 1))) return Pin<Object>(clip);
    throw AuthoringError(fmt::format("there is no clip '{}'", path));
}
IMPORTED_ASSET(AnimationClip, importClip)

const ModelPart* Model::part(std::string_view name) const {
    for (auto& part : parts)
        if (part.name == name) return &part;
    return nullptr;
}

void Model::pack() {
    static_assert(sizeof(Vertex) == 20, "corners are compared by their bytes: none may lie between two members");
    // The keys are views into the bytes of vertices, so that list must stay untouched until the
    // loop is over; the corners kept go to a list of their own.
    std::unordered_map<std::string_view, std::uint32_t> places;
    places.reserve(vertices.size());
    std::vector<Vertex> kept;
    for (auto& index : indices) {
        const std::string_view corner(reinterpret_cast<const char*>(&vertices[index]), sizeof(Vertex));
        const auto [place, isNew] = places.try_emplace(corner, std::uint32_t(kept.size()));
        if (isNew) kept.push_back(vertices[index]);
        // Number and order of the indices stay, so the ranges of the parts still hold. Corners
        // that no index names fall away.
        index = place->second;
    }
    kept.shrink_to_fit();
    vertices = std::move(kept);
    indices.shrink_to_fit();
}

Pin<Model> plainBox() {
    auto box = Create<Model>();
    box->low = {-0.25f, 0, -0.25f}, box->high = {0.25f, 0.5f, 0.25f};
    for (int axis = 0; axis < 3; ++axis)
        for (int side : {-1, 1}) {
            auto first = std::uint32_t(box->vertices.size());
            for (int corner = 0; corner < 4; ++corner) {
                vec3 at;
                // The two bits of corner choose the sides of the face along the two other axes.
                at[axis] = float(side), at[(axis + 1) % 3] = corner & 1 ? 1 : -1,
                at[(axis + 2) % 3] = corner & 2 ? 1 : -1;
                Vertex vertex{at * 0.25f + vec3(0, 0.25f, 0), {}, {150, 150, 150, 255}};
                vertex.normal[axis] = std::int8_t(127 * side);
                box->vertices.push_back(vertex);
            }
            // Opposite faces need opposite turning, or one of them would show its back.
            for (auto corner : side > 0 ? std::array{0u, 2u, 1u, 1u, 2u, 3u} : std::array{0u, 1u, 2u, 1u, 3u, 2u})
                box->indices.push_back(first + corner);
        }
    box->parts.push_back({"box", 0, int(box->indices.size()), box->low, box->high});
    return box;
}

}
