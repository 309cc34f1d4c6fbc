// The kit of the interface with its states, and the compositions that screens are made of.
#include "tools/pictures/Picture.h"

#include "engine/base/InputEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Library.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/UI/Popups/Popup.h"
#include "game/UI/Shared/Bar.h"

namespace tindlewick::pictures {
namespace {

SceneObject& at(SceneObject& below, std::string_view path) {
    auto* found = below.at(path);
    if (!found) throw std::invalid_argument(fmt::format("'{}' has no '{}'", below.name(), path));
    return *found;
}
void say(SceneObject& below, std::string_view path, std::string text) {
    at(below, path).find<Text>()->setText(std::move(text));
}
void burn(SceneObject& below, std::string_view path, float share, float planned = 0) {
    auto* bar = at(below, path).find<shared::Bar>();
    bar->setPlanned(planned);
    bar->setValue(share);
}
std::string of(std::string value, std::string limit) { return value + "<style=Label>/" + limit + "</style>"; }

SceneObject& screen(const std::string& path) {
    Instantiate(library().get("Kit/Backdrop"));
    return *Instantiate(library().get(path));
}

struct Player {
    std::string name, portrait, health, power;
    float healthShare, powerShare;
    std::array<const char*, 4> pawns;
};
void fill(SceneObject& display, const Player& player) {
    auto& top = at(display, "Content/Top");
    top.findBelow<Image>();
    at(top, "Portrait/Picture").find<Image>()->setSprite(player.portrait);
    say(top, "Values/Name", player.name);
    say(top, "Values/Healthbar/Value/Value", player.health);
    burn(top, "Values/Healthbar/Bar", player.healthShare);
    say(top, "Values/AncientPowerBar/Value/Value", player.power);
    burn(top, "Values/AncientPowerBar/Bar", player.powerShare);
    std::size_t pawn = 0;
    for (auto& count : at(display, "Content/UnitCounter").children()) say(*count, "Value", player.pawns[pawn++]);
}

struct Pawn {
    std::string name, portrait, icon, power, level, health;
    float experience, healthShare, before;
    std::array<const char*, 6> attributes;
    struct Effect {
        const char *icon, *color, *turns;
    };
    std::vector<Effect> effects;
    struct Skill {
        const char* icon;
        enum { Ready, Chosen, Cooling, Locked } state;
        const char* turns = "";
    };
    std::array<Skill, 3> skills;
};
void fill(SceneObject& display, const Pawn& pawn) {
    auto& hero = at(display, "Content/Top/Hero");
    at(hero, "Portrait").find<Image>()->setSprite(pawn.portrait);
    at(hero, "Class/Icon").find<Image>()->setSprite(pawn.icon);
    say(hero, "Power/Content/Value", pawn.power);
    say(hero, "Name", pawn.name);
    at(hero, "Level/Value").find<Text>()->SetSubstitution("{level}", pawn.level);
    burn(hero, "Level/Bar", pawn.experience);
    std::size_t index = 0;
    for (auto& each : at(display, "Content/Top/Right/Attributes").children())
        say(*each, "Value", pawn.attributes[index++]);
    for (auto& effect : pawn.effects) {
        auto& made = *Instantiate(library().get("HUD/StatusEffect"), &at(display, "Content/Top/Right/StatusEffects"));
        Color color;
        Color::parse(effect.color, color);
        made.find<Image>()->setColor(color);
        at(made, "Icon").find<Image>()->setSprite(effect.icon);
        at(made, "Icon").find<Image>()->setColor(color);
        say(made, "Turns/Value", effect.turns);
    }
    say(display, "Content/Healthbar/Value/Value", pawn.health);
    burn(display, "Content/Healthbar/Bar", pawn.healthShare, pawn.before);
    index = 0;
    for (auto& skill : at(display, "Content/Skills").children()) {
        auto& [icon, state, turns] = pawn.skills[index++];
        at(*skill, "Icon").find<Image>()->setSprite(icon);
        if (state == Pawn::Skill::Chosen)
            skill->find<Toggle>()->setIsOn(true), skill->transform().setLocalScale(vec3(1.06f));
        if (state >= Pawn::Skill::Cooling) skill->find<Image>()->setSprite("SkillOff");
        if (state == Pawn::Skill::Cooling) {
            at(*skill, "IconFill").setActive(true);
            at(*skill, "Cooldown").setActive(true);
            say(*skill, "Cooldown", turns);
        }
        if (state == Pawn::Skill::Locked) {
            at(*skill, "Lock").setActive(true);
            at(*skill, "Icon").find<Image>()->setColor(Color{0.42f, 0.475f, 0.486f, 1});
        }
    }
}

}

PICTURE(kit) {
    auto& kit = *Instantiate(library().get("Kit/Showcase"));
    auto& application = Application::current();
    auto hero = [&](const char* card, const char* name, const char* portrait, const char* icon, const char* power,
                    const char* level, const char* experience, float share) -> SceneObject& {
        auto& hero = at(kit, std::string("SafeArea/Page/Content/Parts/Right/Heroes/Cards/") + card + "/Part");
        at(hero, "Portrait").find<Image>()->setSprite(portrait);
        at(hero, "Class/Icon").find<Image>()->setSprite(icon);
        say(hero, "Power/Content/Value", power);
        say(hero, "Name", name);
        at(hero, "Level/Value").find<Text>()->SetSubstitution("{level}", level);
        say(hero, "Level/Experience", experience);
        burn(hero, "Progress", share);
        return hero;
    };
    hero("Ready", "Edda Marsh", "Portraits/knight-blue-1", "visored-helm", "354", "18", "Level up!", 1);
    hero("Selected", "Wynn", "Portraits/cleric-blue-1", "flanged-mace", "352", "19", "840/4,200", 0.2f);
    hero("Flagged", "Liesel", "Portraits/archer-blue-2", "hood", "471", "22", "3,100/4,400", 0.7f);
    hero("Opponent", "Osric", "Portraits/mage-red-2", "pointy-hat", "406", "21", "1,900/4,300", 0.4f);
    application.step(1 / 60.);
    // A finger rests on one button, and another was pressed before.
    auto touch = [&](int finger, const char* path, bool lifts) {
        auto place =
            at(kit, std::string("SafeArea/Page/Content/Top/Buttons/Large/") + path + "/Part").find<Rect>()->onScreen();
        auto& input = application.get<InputEvents>();
        input.add({.kind = InputEvent::Kind::PointerDown, .pointer = finger, .position = place.middle()});
        if (lifts) input.add({.kind = InputEvent::Kind::PointerUp, .pointer = finger, .position = place.middle()});
    };
    touch(0, "Busy", true);
    touch(1, "Pressed", false);
}

PICTURE(settings) { screen("Settings/SettingsPanel"); }

PICTURE(popup) {
    Instantiate(library().get("Kit/Backdrop"));
    auto& popup = *Instantiate(library().get("Kit/Popup"));
    say(popup, "PopupContainer/Content/Title", "Give up this match?");
    say(popup, "PopupContainer/Content/BodyText",
        "You lose two stars, and the runestones that you have won so far stay on the field for whoever comes next.");
    auto& body = at(popup, "PopupContainer/Content/Body");
    auto& field = *Instantiate(library().get("Kit/InputField"), &body);
    field.find<InputField>()->setText("Mirabel Thorne");
    auto& list = *Instantiate(library().get("Kit/List"), &body);
    list.find<Rect>()->setSize({Size::automatic, 220});
    for (int i = 0; i < 5; ++i) {
        auto& row = *Instantiate(library().get("Kit/ListRow"), &at(list, "Content"));
        say(row, "Texts/Title", "Win three ranked matches");
        say(row, "Texts/Note", "2/3 done");
        at(row, "Icon").find<Image>()->setSprite("scroll-unfurled");
    }
    auto& buttons = at(popup, "PopupContainer/Content/Buttons");
    auto& quiet = *Instantiate(library().get("Kit/QuietButton"), &buttons);
    say(quiet, "Content/Label", "Play on");
    quiet.find<Rect>()->setWidth(400);
    auto& danger = *Instantiate(library().get("Kit/DangerButton"), &buttons);
    say(danger, "Content/Label", "Surrender");
    danger.find<Rect>()->setWidth(400);
    popup.find<popups::Popup>()->Show();
}

// Labels and buttons that stand in the world, above those who they belong to.
PICTURE(overhead) {
    Instantiate(library().get("Stage/Match"));
    auto& camera = *Camera::main();
    for (int i = 0; i < 4; ++i) {
        auto& canvas = *Instantiate(library().get("Kit/Overhead"));
        canvas.transform().setPosition({2 + float(i) * 2.5f, 1.9f, 3 + float(i)});
        canvas.transform().setRotation(camera.transform().rotation());
        canvas.transform().setLocalScale(vec3(0.009f));
        auto& button = *Instantiate(library().get("Kit/SmallButton"), &canvas);
        say(button, "Content/Label", "Attack");
    }
}

PICTURE(headup) {
    auto& hud = at(screen("HUD/HeadUpDisplay"), "SafeArea/Content");
    fill(at(hud, "LeftPlayerDisplay"), Player{"Mirabel Thorne",
                                              "Portraits/rorevo-blue-0",
                                              of("1,640", "2,000"),
                                              of("2,310", "2,600"),
                                              0.82f,
                                              0.888f,
                                              {"2", "2", "2", "2"}});
    fill(at(hud, "RightPlayerDisplay"), Player{"Oswin_Kerr",
                                               "Portraits/zevid-red-0",
                                               of("1,180", "2,000"),
                                               of("1,985", "2,600"),
                                               0.59f,
                                               0.763f,
                                               {"2", "3", "2", "1"}});
    using Skill = Pawn::Skill;
    fill(at(hud, "LeftPawnDisplay"), Pawn{"Corvin Hale",
                                          "Portraits/archer-blue-0",
                                          "hood",
                                          "318",
                                          "17",
                                          of("860", "1,140"),
                                          0.62f,
                                          0.754f,
                                          0,
                                          {"312", "184", "18%", "92%", "6%", "40"},
                                          {{"shield-echoes", "info", "2"}},
                                          {Skill{"striking-arrows", Skill::Cooling, "2"},
                                           {"barbed-arrow", Skill::Chosen},
                                           {"high-shot", Skill::Locked}}});
    fill(at(hud, "RightPawnDisplay"), Pawn{"Brandt",
                                           "Portraits/knight-red-0",
                                           "visored-helm",
                                           "296",
                                           "15",
                                           "<color=bad><size=36>428</size></color>" + of("", "1,380"),
                                           0.3f,
                                           0.31f,
                                           0.59f,
                                           {"268", "310", "9%", "84%", "0%", "25"},
                                           {{"small-fire", "legendary", "3"}, {"knocked-out-stars", "lit", "1"}},
                                           {Skill{"charging-bull", Skill::Ready},
                                            {"sword-slice", Skill::Ready},
                                            {"shield-echoes", Skill::Cooling, "1"}}});
    auto& turn = at(hud, "TurnDisplay/Content");
    say(turn, "Stamina/Value/Value", "<color=gold>4</color>" + of("", "10"));
    burn(turn, "Stamina/Bar", 0.4f, 0.6f);
    burn(turn, "Timer", 0.62f);
}

}
