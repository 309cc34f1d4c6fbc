// What the world costs the main thread, as ratios against plain arrays that do the same work in the same run.
#include "tools/bench/Bench.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/Meshes.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Showing.h"
#include "game/Board/Stage/Figure.h"

#include <glm/gtc/matrix_access.hpp>

namespace tindlewick::bench {
namespace {

/// The least that such a frame must do: sample and blend two clips for 24 skeletons, test 500 boxes, move 2,000
/// particles.
class PlainFrame {
public:
    // The boxes stand on a grid of 25 by 20 with half extents of 0.5: x runs from -6 to 18 and z
    // from -3 to 16, so i = 26 stands at x = -5, z = -2.
    PlainFrame() {
        for (int i = 0; i < 500; ++i) _boxes.push_back({vec3(float(i % 25) - 6, 0, float(i / 25) - 3), vec3(0.5f)});
        _particles.resize(2000);
    }
    // Expects an entered application whose library can load the knight, since its skeleton and
    // both clips are looked up anew in each call. Nothing is drawn: poses, tests and particles are
    // worked out on the calling thread alone.
    void run(const glm::mat4& view, float seconds) {
        auto& skeleton = *library().asset<Model>("Models/knight").skeleton;
        auto &idle = *skeleton.clip("Idle"), &walk = *skeleton.clip("Movement");
        // Each skeleton reads both clips one second further on than the one before it, blends them
        // half and half and places the joints in the same vector, which is reused from one
        // skeleton to the next.
        for (int i = 0; i < 24; ++i) {
            _pose.sample(skeleton, idle, seconds + float(i));
            _other.sample(skeleton, walk, seconds + float(i));
            _pose.blend(_other, 0.5f);
            _pose.place(skeleton, glm::mat4(1), _joints);
        }
        vec4 sides[6], sizes[6];
        for (int i = 0; i < 6; ++i) {
            // The six sides of the picture come straight out of the view matrix: the last row
            // minus or plus row 0, 1 or 2. So i = 0 gives w - x, i = 1 gives w + x, and i = 5
            // gives w + z; a point is inside where all six are positive.
            sides[i] = glm::row(view, 3) + glm::row(view, i / 2) * (i % 2 ? 1.f : -1.f);
            // With the signs taken off, the dot product with a box's half extents is how far the
            // box reaches towards that side from its center. A center 0.4 beyond a side with a
            // reach of 0.5 still passes, for -0.4 > -0.5.
            sizes[i] = glm::abs(sides[i]);
        }
        for (auto& [center, extents] : _boxes) {
            bool seen = true;
            // No early way out after a failed side: a box outside the picture is put to all six
            // tests like one inside.
            for (int i = 0; i < 6; ++i)
                seen &= glm::dot(vec3(sides[i]), center) + sides[i].w > -glm::dot(vec3(sizes[i]), extents);
            _seen += seen;
        }
        // The time step is fixed here and doesn't follow `seconds`. No particle is born or dies;
        // the speeds settle towards -10 in y, where losing a hundredth equals the pull of 0.1.
        for (auto& particle : _particles) {
            particle.speed = particle.speed * 0.99f + vec3(0, -0.1f, 0);
            particle.at += particle.speed * 0.016f;
            particle.age += 0.016f;
        }
    }

private:
    struct Particle {
        vec3 at{0}, speed{0};
        float age = 0;
    };
    // Center and half extents of each box.
    std::vector<std::pair<vec3, vec3>> _boxes;
    std::vector<Particle> _particles;
    Pose _pose, _other;
    std::vector<glm::mat4> _joints;
    int _seen = 0;
};

// Adds to the bare stage what a match has on it: six knights, twenty tinted tiles and 2,000
// particles. Needs a current application whose assets are open. What it adds itself hangs under
// "More".
void fillMatch() {
    Instantiate(library().get("Stage/Match"));
    auto* more = newObject("More");
    for (int i = 0; i < 6; ++i) {
        auto* figure = Instantiate(library().get("Stage/Knight"), vec3(float(i) + 1, 0, 12), quat(1, 0, 0, 0), more);
        figure->find<SkinnedRenderer>()->material();
    }
    for (int i = 0; i < 20; ++i) {
        auto* tile = newObject("Tile", more);
        // Five tiles in a row, four rows: i = 7 lies at x = 5, z = 6. They float 0.02 above y = 0.
        tile->transform().setPosition({float(i % 5) + 3, 0.02f, float(i / 5) + 5});
        auto& renderer = tile->add<MeshRenderer>();
        renderer.setModel(flatSquare());
        // A new material for each tile, so the size and color set below belong to this tile alone.
        renderer.setMaterial(Create<Material>(library().asset<Shader>("Shaders/Tile")).get());
        renderer.material().setFloat("_Rect_Size", 0.9f);
        renderer.material().setColor("_Color", {1, 1, 0, 0.5f});
    }
    auto* effect = newObject("Effect", more);
    // The object sleeps while its particle system is set up, so that it wakes with burst, lifetime
    // and speed in place and not with the defaults.
    effect->setActive(false);
    auto& particles = effect->add<ParticleSystem>();
    // With lifetimes of exactly one second and a looping burst of 2,000, about as many particles
    // are in flight as PlainFrame moves.
    particles.loops = true, particles.burst = 2000, particles.lifetime = {1, 1}, particles.speed = {1, 2};
    effect->setActive(true);
}

}

BENCH("a match frame without drawing, by plain arrays", 1.5) {
    Application application;
    openAssets();
    fillMatch();
    // Two seconds go by before the measuring, twice the lifetime of a particle, so the effect is
    // in full swing.
    for (int i = 0; i < 120; ++i) application.step(1 / 60.);
    auto* camera = Camera::main();
    PlainFrame plain;
    // Taken once and used by both sides, so the world's lists and the plain boxes are tested
    // against the same sight.
    const auto view = camera->view();
    auto& world = application.get<World>();
    return ratio<WallClock>(
        [&] {
            application.step(1 / 60.);
            // This only gathers what would be drawn; the application has been given no device.
            world.list(
                {.sight = view, .eye = camera->transform().position(), .forward = camera->transform().forward()});
        },
        [&] { plain.run(view, float(application.time())); });
}

BENCH("3,000 standing objects outside the picture beside 300 inside, by these", 1.2) {
    auto fill = [](Application& application, int outside) {
        // Two applications live side by side in this bench, so the filling and each frame must
        // enter their own first; otherwise they would work on whichever is current.
        Entered here(&application);
        openAssets();
        auto* object = newObject("Camera");
        object->transform().setPosition({44, 42, 7});
        object->transform().setRotation(lookRotation(vec3(5.75f, 0, 7) - vec3(44, 42, 7)));
        auto& camera = object->add<Camera>();
        for (int i = 0; i < 300 + outside; ++i) {
            auto* one = newObject("Barrel");
            // The grid has 13 by 14 = 182 places, so i = 182 stands where i = 0 does. From i = 300
            // on, everything moves 500 along x, far out of the picture: i = 300 stands at x = 501,
            // z = 9.
            one->transform().setPosition({float(i % 13) + (i < 300 ? 0 : 500), 0, float(i / 13 % 14)});
            one->add<MeshRenderer>().setModel(&library().asset<Model>("Models/Board/barrel"));
        }
        // The camera is captured through a reference to the component itself, so it outlives
        // `fill`, but both captures hold only as long as the application does.
        return [&application, &camera] {
            Entered here(&application);
            application.step(1 / 60.);
            auto& drawn = application.get<World>().list({.sight = camera.view(),
                                                         .eye = camera.transform().position(),
                                                         .forward = camera.transform().forward()});
            return drawn.solids.size() + drawn.shadows.size();
        };
    };
    Application crowded, quiet;
    auto all = fill(crowded, 3000), inside = fill(quiet, 0);
    // Each side runs once for its count. If the crowd lists even one entry more than the quiet
    // world, the result is infinite and over the limit, however quick it was.
    return all() > inside() ? INFINITY : ratio<WallClock>(all, inside);    // nor may it take more draw calls
}

BENCH("drawing a match at low quality, by high", 0.5) {
    Application application;
    openAssets();
    application.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
    Instantiate(library().get("Stage/Match"));
    // The quality is set when `draw` is called, not when the returned function runs. High must
    // therefore be measured to its end before `draw` is called for Low.
    auto draw = [&](Quality quality) {
        application.get<World>().quality = quality;
        return [&application] {
            application.step(1 / 60.);
            // Waits until the driver has carried out everything, so that its work falls into the
            // measured time.
            glFinish();
        };
    };
    using AllThreads = WorkClock<CLOCK_PROCESS_CPUTIME_ID>;    // without a graphics card the driver has many
    draw(Quality::High)();                                     // the first frame of each compiles
    const double high = measure<AllThreads>(draw(Quality::High));
    draw(Quality::Low)();
    // A limit of 0.5 means that low quality must save at least half the processor time of high.
    return measure<AllThreads>(draw(Quality::Low)) / high;
}

}
