// What the world costs the main thread, as ratios against plain arrays that do the same work in the same run.
#include "tools/bench/Bench.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Device.h"
#include "engine/graphics/Meshes.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Showing.h"
#include "game/Stage/Figure.h"

#include <random>

namespace tindlewick::bench {
namespace {

/// The least that such a frame must do: sample and blend two clips for 24 skeletons, test 500 boxes, move 2,000
/// particles.
class PlainFrame {
public:
    PlainFrame() {
        for (int i = 0; i < 500; ++i) _boxes.push_back({vec3(float(i % 25) - 6, 0, float(i / 25) - 3), vec3(0.5f)});
        _particles.resize(2000);
    }
    void run(const glm::mat4& view, float seconds) {
        auto& skeleton = *library().asset<Model>("Models/knight").skeleton;
        auto &idle = *skeleton.clip("Idle"), &walk = *skeleton.clip("Movement");
        for (int i = 0; i < 24; ++i) {
            _pose.sample(skeleton, idle, seconds + float(i));
            _other.sample(skeleton, walk, seconds + float(i));
            _pose.blend(_other, 0.5f);
            _pose.place(skeleton, glm::mat4(1), _joints);
        }
        for (auto& [center, extents] : _boxes) {
            auto clip = view * vec4(center, 1);
            _seen += std::abs(clip.x) < clip.w + extents.x && std::abs(clip.y) < clip.w + extents.y;
        }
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
    std::vector<std::pair<vec3, vec3>> _boxes;
    std::vector<Particle> _particles;
    Pose _pose, _other;
    std::vector<glm::mat4> _joints;
    int _seen = 0;
};

void fillMatch() {
    Instantiate(library().get("Stage/Match"));
    auto* more = newObject("More");
    for (int i = 0; i < 6; ++i) {
        auto* figure = Instantiate(library().get("Stage/Knight"), vec3(float(i) + 1, 0, 12), quat(1, 0, 0, 0), more);
        figure->find<SkinnedRenderer>()->material();
    }
    auto square = flatSquare();
    for (int i = 0; i < 20; ++i) {
        auto* tile = newObject("Tile", more);
        tile->transform().setPosition({float(i % 5) + 3, 0.02f, float(i / 5) + 5});
        auto& renderer = tile->add<MeshRenderer>();
        renderer.setModel(square.get());
        renderer.setMaterial(Create<Material>(library().asset<Shader>("Shaders/Tile")).get());
        renderer.material().setFloat("_Rect_Size", 0.9f);
        renderer.material().setColor("_Color", {1, 1, 0, 0.5f});
    }
    auto* effect = newObject("Effect", more);
    effect->setActive(false);
    auto& particles = effect->add<ParticleSystem>();
    particles.loops = true, particles.burst = 2000, particles.lifetime = {1, 1}, particles.speed = {1, 2};
    effect->setActive(true);
}

}

BENCH("a match frame without drawing, by plain arrays", 1.5) {
    Application application;
    openAssets();
    fillMatch();
    for (int i = 0; i < 120; ++i) application.step(1 / 60.);
    auto* camera = Camera::main();
    PlainFrame plain;
    const auto view = camera->view();
    auto& world = application.get<World>();
    return ratio(
        [&] {
            application.step(1 / 60.);
            world.list(
                {.sight = view, .eye = camera->transform().position(), .forward = camera->transform().forward()});
        },
        [&] { plain.run(view, float(application.time())); });
}

BENCH("3,000 standing objects outside the picture, by 300 inside", 1.2) {
    Application application;
    openAssets();
    auto* object = newObject("Camera");
    object->transform().setPosition({44, 42, 7});
    object->transform().setRotation(lookRotation(vec3(5.75f, 0, 7) - vec3(44, 42, 7)));
    auto& camera = object->add<Camera>();
    auto& world = application.get<World>();
    auto place = [&](int count, float away) {
        auto* crowd = newObject("Crowd");
        for (int i = 0; i < count; ++i) {
            auto* one = newObject("Barrel", crowd);
            one->transform().setPosition({away + float(i % 13), 0, float(i / 13 % 14)});
            one->add<MeshRenderer>().setModel(&library().asset<Model>("Models/Board/barrel"));
        }
        return crowd;
    };
    place(300, 0);
    auto* outside = place(3000, 500);
    auto list = [&] {
        world.list(
            {.sight = camera.view(), .eye = object->transform().position(), .forward = object->transform().forward()});
    };
    list();
    auto with = measure(list);
    outside->setActive(false);
    return with / measure(list);
}

BENCH("drawing a match at low quality, by high", 0.5) {
    Application application;
    openAssets();
    application.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
    Instantiate(library().get("Stage/Match"));
    auto draw = [&](Quality quality) {
        application.get<World>().quality = quality;
        return [&application] {
            application.step(1 / 60.);
            glFinish();
        };
    };
    draw(Quality::High)();    // the first frame of each compiles
    const double high = measure(draw(Quality::High));
    draw(Quality::Low)();
    return measure(draw(Quality::Low)) / high;
}

}
