#include "tools/pictures/Developing.h"
#include "tools/pictures/MatchScene.h"
#include "tools/pictures/Picture.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Mood.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Canvas.h"
#include "game/Board/Bench/AbilityDebugger.h"
#include "game/Board/Entities/Destructible.h"
#include "game/Board/Entities/Locations.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::pictures {
namespace {

/// A case of assets/Bench, from the moment at which its answer comes.
bench::AbilityCase& begin(const std::string& name, bool isClose, bool isMirrored, bool hasWindow) {
    auto& debugger =
        *Instantiate(library().get(hasWindow ? "Stage/Bench" : "Stage/BenchDebugger"))->find<bench::AbilityDebugger>();
    auto& ability = library().asset<bench::AbilityCase>("Bench/" + name);
    if (isClose) debugger.LookCloser();
    debugger.Debug(Ref(&ability), isMirrored).forget();
    return ability;
}

/// In the case of a skill, whoever uses it wears the first things of a rarity.
void dress(const std::string& skill, const std::string& rarity) {
    const auto path = "Bench/" + skill + ".yaml";
    auto text = library().source()->read(path).value();
    const std::string_view executor = "executor: {type: ";
    const auto start = text.find(executor) + executor.size(), end = text.find(',', start);
    const auto who = text.substr(start, end - start);
    std::string worn;
    for (auto* slot : {"Weapon", "Chest", "Legs", "Feet"})
        worn += fmt::format("{0}: {{type: {1}{0}{2}1, level: One, quality: 0.5}}, ", slot, who, rarity);
    text.insert(end, fmt::format(", definition: {{name: {}, level: 18, equipment: {{{}}}}}", who,
                                 worn.substr(0, worn.size() - 2)));
    library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{path, text}},
                                                     library().source()));
}

/// When a skill looks best, and from where: before whoever uses it, and beside him. Those of a class differ at a
/// glance.
struct Shot {
    const char* skill;
    float seconds;
    float ahead = 6, aside = 5, above = 1.5f;
    float rise = -0.1f;    // over his head: where the picture's middle is
    float angle = 7.8f;    // how near it is
};
constexpr Shot shots[] = {
    {"Charge", 1.9f, 3, 8, 2.2f, -0.16f, 8.2f},
    {"MightySlash", 1.72f, 8, -1, 1, -0.12f, 9.4f},
    {"ProtectingShield", 2, 7, 2, 1.5f, -0.1f, 7},
    {"StunShot", 1.95f, 8, -2, 1, -0.1f, 7},
    {"ShootThrough", 2.2f},
    {"HighShot", 2.6f},
    {"Fireball", 1.6f, 7, 1, 1, -0.1f, 7},
    {"Frostnova", 2.12f, 6, 5, 1.5f, 0.18f},
    {"Blink", 2, 6, 5, 1.5f, 0, 9.8f},
    {"HealingNova", 2.15f, 6, 5, 1.5f, 0.25f},
    {"Cleanse", 1.75f},
    {"Curse", 1.65f},
};

}

// tools/shot ability "Charge close mirrored" a.png --seconds 1.5,1.8,2.1: as players see it, or closer; mirrored: the
// opponent acts; window: with all that ./play --bench shows.
static const Picture ability("ability",
                             [](const std::string& words) {
                                 auto has = [&](std::string_view word) { return words.find(word) != words.npos; };
                                 begin(words.substr(0, words.find(' ')), has("close"), has("mirrored"), has("window"));
                             },
                             {2400, 1080});

// "Charge-3", as the files of assets/Skills/Pictures are named: the third of his class does it. In "Charge-3-Epic" he
// is dressed in what is epic.
static const Picture skill(
    "skill",
    [](std::string name) {
        const auto dash = name.find('-'), dressed = name.rfind('-');
        const auto shot = std::ranges::find(shots, name.substr(0, dash), &Shot::skill);
        if (shot == std::end(shots) || dash == name.npos)
            throw std::invalid_argument("a skill and a look are needed, as Charge-3");
        if (dressed != dash) {
            dress(shot->skill, name.substr(dressed + 1));
            name.erase(dressed);
        }
        auto& ability = begin(shot->skill, true, false, false);
        pass(0.5);
        auto& board = sampleBoard();
        const auto [from, to] = ability.reach();
        auto* hero = board.views().Pawns.At(from);
        hero->find<SkinnedRenderer>()->setPart("look" + name.substr(dash + 1));
        pass(shot->seconds);
        for (auto& root : Application::current().get<Scenes>().active().roots()) {    // it is his picture alone
            for (auto* other : root->findAllBelow<entities::Pawn>())
                if (other != hero) other->object().setActive(false);
            for (auto* canvas : root->findAllBelow<Canvas>()) canvas->object().setActive(false);
        }
        const auto way = board.GetTile(to)->transform().position() - board.GetTile(from)->transform().position();
        const vec3 ahead = from == to ? vec3(0, 0, 1) : glm::normalize(way);
        const vec3 aside = std::abs(ahead.x) > 0.5f ? vec3(0, 0, 1) : vec3(1, 0, 0);
        const vec3 place = hero->transform().position();
        const float head = hero->locations().Get(entities::RiggedLocation::Head)->transform().position().y;
        const vec3 middle =
            vec3(place.x, head + shot->rise, place.z) + ahead * 0.2f;    // low pictures show his face, too
        const vec3 eye = place + ahead * shot->ahead + aside * shot->aside + vec3(0, shot->above, 0);
        Ref<Camera> camera = library().single<match::MatchSubsystem>().gameplay().Cameras.Camera;
        camera->transform().setPosition(eye);
        camera->transform().setRotation(lookRotation(middle - eye));
        camera->setAngle(shot->angle);
        camera->blended = library().asset<Mood>("Moods/Match").values;    // what is around keeps its colours
        for (auto* crate : board.object().findAllBelow<entities::Destructible>()) {
            const vec3 there = crate->transform().position() - place;
            const bool isBefore = glm::dot(there, glm::normalize(eye - place)) > 0.2f;
            if (isBefore || glm::length(there) < 1.6f) crate->object().setActive(false);
        }
    },
    {720, 720}, halved);

}
