#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Renderer.h"
#include "engine/motion/Animator.h"

namespace tindlewick {

class Camera;

ENUM(Quality, std::int32_t, Low = 0, Medium, High)

/// Something that draws itself anew for every camera: particles, trails, lines.
class Effect : public Component {
public:
    virtual void list(graphics::DrawList& list, const graphics::Sight& sight) = 0;
    virtual void advance(float) {}    ///< ages by some seconds, whether or not somebody looks

protected:
    void Enabled() override;
    void Disabled() override;
};

/// All that can be seen, and each frame the lists of what to draw of it. It draws nothing itself and knows no OpenGL:
/// graphics::Painter shows its lists in Moment::World.
class World {
public:
    explicit World(Application& application);
    World(const World&) = delete;

    Quality quality = Quality::High;

    void add(Renderer& renderer);
    void remove(Renderer& renderer);
    void change(Renderer& renderer);

    const graphics::DrawList& list(const graphics::View& view);

    /// For effects that fly about as models: hold one while active, place it while listing.
    int holdPiece(const Model& model) { return kindOf(model, "", plain(&model)); }
    void dropPiece(int piece) { --_kinds[std::size_t(piece)].users; }
    void addPiece(int piece, const glm::mat4& place);

    std::vector<Ref<Camera>> cameras;    ///< in the order in which they draw
    std::vector<Ref<Lamp>> lamps;
    const Weather* weather = nullptr;    ///< of the place where one is, if it has one
    std::vector<Ref<Effect>> effects;
    const Material& plain(const Model* model);    ///< what it is drawn with where nobody chose a material

private:
    struct Entry {
        Renderer* renderer = nullptr;    // none: free
        Transform* transform = nullptr;
        const SkinnedRenderer* skinned = nullptr;
        Ref<Animator> animator;    // of a figure
        // What it is drawn as since its batch was chosen: asking each renderer in every frame takes longer than all
        // else.
        Pin<const Model> model;
        Pin<const Material> material;
        std::uint32_t form = 0;    // of the material
        int batch = -1;
        std::uint32_t version = 0;    // of a transform that another renderer watches
        std::uint16_t rows = 0, phase = 0;
        Bounds bounds;           // of the mesh
        glm::mat3x4 place{1};    // rows: ready for the shader
    };
    struct Kind {    // a batch over the frames
        graphics::Batch batch;
        int users = 0;
        Shader::Queue queue = Shader::Queue::Solid;
        int seen = 0, shading = 0;
        float height = 1e9f;    // of its lowest instance
    };

    int kindOf(const Model& model, const std::string& part, const Material& material);
    bool chooseBatch(Entry& entry);
    void leaveBatch(Entry& entry);
    struct Sieve;
    void refresh(std::size_t at);
    void refreshBlock(std::size_t first, std::size_t end);
    void show(std::size_t at, const graphics::View& view);
    std::uint16_t put(const glm::mat3x4& matrix);
    std::uint16_t putFigure(const Entry& entry, std::span<const glm::mat4> joints);
    int stripOf(const Texture* texture);
    std::uint16_t putValues(const Material& material);
    void shine(const Entry& entry, std::span<const glm::mat4> joints, const graphics::View& view);
    void addShade(vec3 at, float size, const graphics::View& view);
    void arrange();

    // What is tested in every frame lies side by side.
    std::vector<float> _x, _y, _z, _radius;
    std::vector<std::uint32_t> _layers;
    std::vector<std::uint8_t> _casts, _seen;
    std::vector<std::uint8_t> _moved;    // the transforms write 1 here; asked: those that tell somebody else already
    static constexpr std::uint8_t asked = 2;
    static constexpr std::size_t blockSize = 64;
    std::vector<vec4> _blocks;    // middle and radius of as many neighbours: mostly they are out of sight together
    std::vector<Entry> _entries;
    std::vector<Kind> _kinds;
    int _shadeKind = -1;    // the dark spot under who stands on the ground

    Pin<Material> _solid, _mark;
    graphics::DrawList _list;
    struct Item {
        int kind;
        std::uint8_t uses;    // 1: it is seen, 2: it throws a shadow
        graphics::Instance instance;
    };
    std::vector<Item> _items;
    std::uint32_t _lists = 0;
};

}
