/*
 * Builds small scenes to be photographed and registers each under a name: sheets of figures,
 * breakable obstacles, equipment, portraits and faces for emotes. A builder places objects and a
 * camera and leaves it at that. The sheets get their light from light(), which gives a camera the
 * mood of a match; portraits and emotes use studio() instead, with a texture and lamps of their
 * own. Those two take their name apart, write one line of YAML for a figure, lay it over the
 * library's source and instantiate it. The figure has to stand near the origin, where camera and
 * lamps are aimed.
 */
#include "tools/pictures/Developing.h"
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Board/Stage/Figure.h"
#include "game/Board/Weapons/Armor.h"

#include <algorithm>

namespace tindlewick::pictures {

/// On a lawn of its own, in the light of a match.
static void light(Camera& camera, vec3 middle) {
    // The mood comes first, since this assignment replaces the whole of blended: a middle set
    // before it would be lost.
    camera.blended = library().asset<Mood>("Moods/Match").values;
    camera.blended->middle = camera.blended->shadowMiddle = middle;
    camera.blended->shadowed = 13;
}
// The sheet has to bring its own camera, as Instantiate hands that back and light() works on it.
static void showSheet(const char* path, vec3 middle) { light(*Instantiate<Camera>(library().get(path)), middle); }
PICTURE(classes) { showSheet("Stage/Classes", {3, 0, 4.5f}); }
PICTURE(commanders) { showSheet("Stage/Commanders", {0, 0, 0}); }

/// What can be broken: whole, damaged, and at its last point.
PICTURE(obstacles) {
    auto* sheet = newObject("Obstacles");
    // The model's name serves twice, as the name of the new object and as the end of its path in
    // the library.
    auto put = [&](const std::string& model, vec3 place, float turn = 90) {
        auto& renderer = newObject(model, sheet)->add<MeshRenderer>();
        renderer.transform().setLocalPosition(place);
        renderer.transform().setLocalEuler({0, turn, 0});
        renderer.setModel(&library().asset<Model>("Models/Board/" + model));
    };
    float z = 0;
    // Each kind is a row along z and each state a column along x, so the sheet covers x from 0 to
    // 2 and z from 0 to 5.
    for (std::string kind : {"crates", "barrel", "palisade-end", "palisade-middle", "palisade-corner", "palisade-t"}) {
        float x = 0;
        for (auto* state : {"-wrecked", "-broken", ""}) {
            // A chequered ground: x + z is 0 at the first square, which is light, and 1 at both of
            // its neighbours, which are dark.
            put(int(x + z) % 2 ? "tile-dark-a" : "tile-light-a", {x, 0, z});
            put("shade", {x, 0.004f, z});
            // x moves on here and not earlier, because tile and shade must still get the same
            // place as the obstacle. The end and the middle of the palisade stand at 0 degrees,
            // the other kinds at 90.
            put(kind + state, {x++, 0, z}, kind.ends_with("end") || kind.ends_with("middle") ? 0 : 90);
        }
        ++z;
    }
    auto* eye = newObject("Camera");
    eye->transform().setPosition({17, 13, 2.5f});
    // lookRotation takes a direction, so the camera's place is subtracted from the point it looks
    // at. Whoever moves the camera must change both.
    eye->transform().setRotation(lookRotation(vec3(1.1f, 0, 2.5f) - vec3(17, 13, 2.5f)));
    auto& camera = eye->add<Camera>();
    camera.setAngle(9.6f);
    // The centre of the sheet: halfway between 0 and 2 along x, and between 0 and 5 along z.
    light(camera, {1, 0, 2.5f});
}

/// What a class can wear, in hand: tools/shot arms Knight a.png
static const Picture
    arms("arms",
         [](const std::string& name) {
             // Checked before anything is built, because the name becomes part of a path and of
             // the item names below.
             auto type = fromName<wire::PawnType>(name);
             if (!type) throw std::invalid_argument("a Knight, Archer, Mage or Cleric bears arms");
             int row = 0, column = 0;
             // How many weapons are shown of each rarity. The counts add up to 12, which fills two
             // rows of six: Broken and Uncommon in the first, the rest in the second. Another
             // count also needs weapons numbered up to it, and room before the camera.
             for (auto [rarity, count] :
                  {std::pair("Broken", 2), {"Uncommon", 4}, {"Rare", 3}, {"Epic", 2}, {"Legendary", 1}})
                 for (int i = 1; i <= count; ++i) {
                     auto* hero = Instantiate<entities::DisplayPawn>(library().get("Pawns/Display/" + name));
                     hero->transform().setPosition({1.5f * float(row), 0, 1.25f * float(column)});
                     hero->transform().setRotation(fromEuler({0, 78, 0}));
                     // Looks run from 0 to 7 and then begin again: the twelve heroes get 0 to 7
                     // and 0 to 3.
                     hero->ShowLook((row * 6 + column) % 8);
                     // For a Knight's second Rare weapon this gives "KnightWeaponRare2". The armor
                     // below has no such number to count, so its names end in 1, as in
                     // "KnightChestRare1".
                     hero->Equip(*fromName<items::NftType>(fmt::format("{}Weapon{}{}", name, rarity, i)));
                     for (auto* slot : {"Chest", "Legs", "Feet"})
                         hero->object().findBelow<tools::Armor>()->Wear(
                             *fromName<items::NftType>(fmt::format("{}{}{}1", name, slot, rarity)));
                     if (++column == 6) column = 0, ++row;
                 }
             auto* eye = newObject("Camera");
             eye->transform().setPosition({14, 6.5f, 3.1f});
             eye->transform().setRotation(lookRotation(vec3(0.9f, 0.55f, 3.1f) - vec3(14, 6.5f, 3.1f)));
             auto& camera = eye->add<Camera>();
             camera.setAngle(14.5f);
             light(camera, {0.7f, 0, 3.1f});
         },
         {1600, 800});

/// How somebody holds himself for his picture.
struct Stance {
    const char* clip;
    float seconds;
    // The three angles go into the figure's rotation as lean, turn, tilt, in that order: turn is
    // about the upright axis.
    int turn, lean = 0, tilt = 0;
    // aside moves him along z and rise along y. near is a factor on the camera's angle, so 0.9
    // shows him larger and 1.1 smaller.
    float aside = 0, rise = 0, near = 1, lit = 0.5f;    // lit: his face, by a lamp of its own
};

/// Cards stand in rows: nobody stands there like his neighbour, and each does what he likes best.
constexpr Stance stances[4][8] = {
    {{"Attack.Shot", 0.9f, 108, 0, 0, 0.06f, 0.05f},
     {"Victory", 0.62f, 84},
     {"Idle", 2.2f, 84, 0, 0, 0, 0, 0.95f},
     {"Skill.ShootThrough.1", 0.9f, 108, 0, 0, 0.1f, 0.1f, 0.95f},
     {"Attack.Shot", 0.9f, 104, 0, 0, 0.06f, 0, 0.92f},
     {"Victory", 0.5f, 98},
     {"Idle", 2.2f, 100, 0, 0, 0, -0.05f},
     {"Idle", 1.2f, 92, 0, 0, 0, 0.08f, 0.95f}},
    {{"Heal", 0.62f, 84},
     {"Idle", 0.4f, 84, 0, 0, 0, -0.05f},
     {"Heal", 0.4f, 78},
     {"Skill.Cleanse.1", 0.7f, 84},
     {"Victory", 0.62f, 88},
     {"ActionIdle", 0.3f, 74, 0, 0, 0, 0, 0.92f},
     {"Victory", 0.5f, 80},
     {"ActionIdle", 0.7f, 94}},
    {{"ActionIdle", 0.3f, 66},
     {"Victory", 0.62f, 84},
     {"Skill.ProtectingShield.1", 0.56f, 74, 0, 0, 0, 0.05f},
     {"Idle", 2.8f, 96},
     {"Idle", 2.8f, 104, 0, 0, 0.03f, 0, 1, 2.8f},
     {"Equip", 0.3f, 78},
     {"Victory", 0.5f, 78},
     {"Idle", 1.5f, 74}},
    {{"ActionIdle", 0.7f, 78},
     {"Idle", 0.4f, 92, 0, 0, 0, 0, 0.9f},
     {"Equip", 0.3f, 80, 0, 0, 0, 0.1f},
     {"Victory", 0.62f, 88},
     {"Idle", 1.5f, 72, 0, 0, 0, 0.05f},
     {"Attack.Cast", 0.5f, 82},
     {"ActionIdle", 0.3f, 90},
     {"Idle", 2.6f, 78, 0, 0, 0, -0.05f}},
};

// The lamp hangs on the camera's side of the origin, at about the height of a head. It is an
// object of the scene, so a second call would add a second lamp.
static void lightFace(float strength = 0.5f) {
    auto& face = newObject("Face")->add<Lamp>();
    face.transform().setPosition({1.5f, 0.95f, -0.2f});
    face.strength = strength;
}

/// Before somebody at the origin, whom it shows on a clear ground.
static Camera& studio(vec3 place, vec3 sight, float angle) {
    // sight is a direction and not a point. The camera is returned so that the caller can still
    // change the mood, which is set here in full.
    auto* eye = newObject("Camera");
    eye->transform().setPosition(place);
    eye->transform().setRotation(lookRotation(sight));
    auto& camera = eye->add<Camera>();
    // Twice the screen in both directions: a screen of 480 by 600 gives a texture of 960 by 1200.
    camera.setTarget(Create<Texture>(Application::current().get<Screen>().size * 2).get());
    camera.clear = CameraClear::Nothing;
    camera.setAngle(angle);
    camera.blended = library().asset<Mood>("Moods/Match").values;
    camera.blended->sunTravels = {-0.7f, -0.38f, 0.55f};    // low enough to reach under hats
    camera.blended->middle = camera.blended->shadowMiddle = {0, 0, 0};
    camera.blended->shadowed = 4;
    camera.blended->fill = 0.85f, camera.blended->sun = 1.02f, camera.blended->glow = 0;
    camera.blended->flames = 0.42f;
    return camera;
}

/// "knight", "knight-red" or "knight-red-2", as the files of assets/Portraits are named. They also dare somebody,
/// cheer and mourn: "rorevo-blue-0-dares", "rorevo-blue-0-cheers", "rorevo-blue-0-mourns". "mage-red-2-greets" is the
/// trader of the shop, with nothing in his hands: assets/Textures/Trader.png, 640x640.
static const Picture portrait(
    "portrait",
    [](std::string name) {
        // The endings are read before the next line cuts them off. Afterwards
        // "rorevo-blue-0-dares" is "rorevo-blue-0", and kind, side and look are found as in a
        // plain name.
        const bool dares = name.ends_with("-dares"), cheers = name.ends_with("-cheers"),
                   mourns = name.ends_with("-mourns"), greets = name.ends_with("-greets");
        if (dares || cheers || mourns || greets) name.erase(name.rfind('-'));
        constexpr std::string_view classes[] = {"archer", "cleric", "knight", "mage"};
        constexpr std::string_view commanders[] = {"ruvor", "rorevo", "viraz", "zevid"};
        const auto kind = name.substr(0, name.find('-'));
        const bool isCommander = std::ranges::count(commanders, kind), isRed = name.find("-red") != name.npos;
        // A look counts if it is a single character after a hyphen: "knight-red-2" has look 2,
        // while "knight-red" has an 'e' before its last letter and gets 0.
        const char look = name.size() > 2 && name[name.size() - 2] == '-' ? name.back() : '0';
        // Commanders have looks 0 and 1, classes 0 to 7. The check also keeps the index into
        // stances within its eight columns.
        if ((!isCommander && !std::ranges::count(classes, kind)) || look < '0' || look > (isCommander ? '1' : '7'))
            throw std::invalid_argument(fmt::format("nobody is named '{}'; 'knight-red-2' is somebody", name));

        // They face each other. The weapon is still up when he begins to lower it, and he looks as grim as in the
        // fight; his rival is sure to win, and keeps the weapon close.
        constexpr Stance own{"Unequip", 0, 62, 9, 8, -0.12f}, rival{"ActionIdle", 0.3f, 118, 8, -1, 0.2f, 0.06f, 1.1f};
        // The first that applies wins. The last case serves the greeting and a commander's plain
        // portrait; a class's plain portrait is replaced below.
        auto stance = dares    ? (isRed ? rival : own)
                      : cheers ? Stance{isCommander ? "Triumph" : "Victory", 0.62f, isCommander ? 84 : 88}
                      : mourns ? Stance{"Idle.Stunned", 0, 76}
                               : Stance{"Idle", 0, 76};
        if (dares && isRed && kind == "zevid")
            stance.turn = 110, stance.tilt = 18, stance.aside = 0.1f;    // his blade reaches far
        // The rows of stances follow the order of classes, so both must change together.
        // "knight-red-2" takes row 2, column 2, the shield skill at 0.56 seconds; the blue knight
        // with look 2 stands the same way.
        if (!isCommander && !dares && !cheers && !mourns && !greets)
            stance = stances[std::ranges::find(classes, kind) - std::begin(classes)][look - '0'];
        auto figure = fmt::format("!Figure {{kind: {}, side: {}, look: {}, rotation: {} {} {}, clip: {}, seconds: {}, "
                                  "position: 0 {} {}}}",
                                  kind, int(isRed), look, stance.lean, stance.turn, stance.tilt, stance.clip,
                                  stance.seconds, stance.rise, stance.aside);
        // The old source is handed to the new one, so "Portrait" is found in the text while the
        // rest of the library stays within reach.
        library().setSource(std::make_shared<TextSource>(
            std::vector<std::pair<std::string, std::string>>{{"Portrait.yaml", figure}}, library().source()));
        auto* shown = Instantiate(library().get("Portrait"));
        if (greets || (cheers && isCommander))
            shown->findBelow<Socket>()->object().setActive(false);    // his fist says it, and fits into a wreath
        shown->transform().setLocalScale(
            vec3(isCommander ? 1 / 1.33f : 0.94f));    // room for the flames of the smaller

        auto& edge = newObject("Edge")->add<Lamp>();    // a warm one, from behind
        edge.transform().setPosition({-0.9f, 1.9f, 1.4f});
        edge.strength = 1.2f;
        // In a dare the face gets no lamp, and lit has no effect.
        if (!dares) lightFace(stance.lit);

        const bool isWide = kind == "viraz";                     // her crook and her antennae reach far
        // The camera sinks by low and its sight rises by nearly as much, so the aim stays put.
        // Red: height 1.12 - 0.62 = 0.5, and 0.5 - 0.1 + 0.6 gives about 1.0 at the figure,
        // against 1.02 without a dare.
        const float low = !dares ? 0 : isRed ? 0.62f : 0.22f;    // from there he is the larger
        const float tall = cheers || mourns ? 1.2f : 1;          // 736x720: with all that is held up
        const auto size = Application::current().get<Screen>().size;
        // The angle grows with the picture's shape: 480 by 600 gives 6.975 * 0.8 = 5.58 degrees,
        // and from 20:9 on it stays at 15.5, before the factors for the wide one and for near.
        auto& camera = studio({4.6f, (isWide && !dares ? 1.2f : 1.12f) - low, 0},
                              {-4.6f, 0.28f * (tall - 1) - 0.1f + low * 0.97f, 0},
                              15.5f * 9 / 20 * std::min(tall * float(size.x) / float(size.y), 20 / 9.f)
                                  * (isWide ? 1.22f : 1) * stance.near);
        camera.blended->front = mix(Color{0, 0, 0, 1}, camera.blended->front, 0.85f), camera.blended->rim = 0.3f;
        if (!dares) return;
        // This replaces the direction from studio(). Its z is mirrored between the two sides, so
        // their pictures are lit from opposite directions.
        camera.blended->sunTravels = {-0.62f, -0.5f, isRed ? -0.6f : 0.6f};    // where they clash
        camera.blended->fill = 0.75f, camera.blended->sun = 1.75f;
    },
    {480, 600}, halved);

/// What a commander's face tells the other, "ruvor-red-EmojiAngry": pictures of assets/Emotes.
static const Picture mood(
    "mood",
    [](const std::string& name) {
        struct Mood {
            const char *name, *clip;
            float seconds;
            int lean = 0, tilt = 0;
        };
        constexpr Mood moods[] = {
            {"EmojiAngry", "Unequip", 0, 0, 10},          {"EmojiInjured", "Hit", 0.12f},
            {"EmojiCool", "ActionIdle", 0.3f, 8},         {"EmojiOwOEyebrows", "Idle", 0.4f, 0, -14},
            {"EmojiStarstruck", "Triumph", 0.62f, 0, -6}, {"EmojiBigSmile", "Victory", 0.5f}};
        // The first and the last piece count: "ruvor-red-EmojiAngry" gives "ruvor" and
        // "EmojiAngry". The side is looked for separately below.
        const auto kind = name.substr(0, name.find('-')), shown = name.substr(name.rfind('-') + 1);
        auto* mood = std::ranges::find(moods, shown, &Mood::name);
        if (mood == std::end(moods)) throw std::invalid_argument("ruvor-red-EmojiAngry, -EmojiInjured and so on");
        // For "ruvor-red-EmojiAngry" this is side 1, rotation 0 84 10 and the clip Unequip at its
        // start.
        const auto figure =
            fmt::format("!Figure {{kind: {}, side: {}, look: 0, rotation: {} 84 {}, clip: {}, "
                        "seconds: {}}}",
                        kind, int(name.find("-red") != name.npos), mood->lean, mood->tilt, mood->clip, mood->seconds);
        library().setSource(std::make_shared<TextSource>(
            std::vector<std::pair<std::string, std::string>>{{"Mood.yaml", figure}}, library().source()));
        auto* commander = Instantiate(library().get("Mood"));
        commander->transform().setLocalScale(vec3(1 / 1.33f));
        // Both what he holds and its sockets would stand in the way of so narrow a view, so each
        // socket is switched off, not just the first as in a portrait.
        for (auto* hand : commander->findAllBelow<Socket>()) hand->object().setActive(false);
        lightFace();
        studio({4.6f, 1.03f, 0}, {-4.6f, -0.01f, 0}, 5.2f);
    },
    {224, 224}, rounded);

}
