// The kit of the interface with its states, and the compositions that screens are made of.
#include "tools/pictures/Picture.h"

#include "engine/base/Enums.h"
#include "engine/base/InputEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Showcase/Showcase.h"
#include "game/Kit/Tutorial/Tutorial.h"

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

SceneObject& screen(const std::string& path) {
    Instantiate(library().get("Kit/Backdrop"));
    return *Instantiate(library().get(path));
}

Task<> teach(Ref<tutorial::Tutorial> layer, Ref<Rect> element, tutorial::GuideType type) {
    layer->Activate();
    layer->ClickBlocker().SetActive(true);
    layer->Overlay().Show(true).forget();
    layer->Overlay().ShowCutout(*element, {.padding = tutorial::Padding::all(0.1f)}).forget();
    co_await layer->Guide().ChangeType(type, true);
    co_await layer->Guide().MoveTo(element, {0, -0.5f});
    co_await layer->Guide().Show();
    co_await layer->Guide().ShowPopover({
        .content = "Your knight holds this <color=gold><b>capture point</b></color>. Whoever holds more of them at the "
                   "end of a turn wounds the other commander.",
        .position = tutorial::Position::BottomCenter,
    });
}

}

PICTURE(kit) {
    auto& kit = *Instantiate(library().get("Kit/Showcase"));
    auto& application = Application::current();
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

// What comes over a screen, as its button opens it: tools/shot panel Selection out.png --seconds 1
static const Picture panel("panel",
                           [](const std::string& button) {
                               auto& page = at(screen("Kit/Screen"), "SafeArea/Content");
                               auto& panels = *Instantiate(library().get("Kit/Showcase/Panels"), &page);
                               Application::current().step(0);
                               at(panels, "Buttons/" + button).find<Button>()->Click();
                           },
                           {2400, 1080});

// So many things that were received at once: tools/shot rewards 7 out.png --seconds 1
static const Picture
    rewards("rewards",
            [](const std::string& count) {
                screen("Kit/Screen");
                std::vector<items::Item> things;
                for (auto& view : kit::ItemListSample::views(std::stoi(count))) things.push_back(view->item);
                Instantiate<items::AddItemsController>(library().get("Rewards/AddItems"))->Init(std::move(things));
            },
            {2400, 1080});

// A panel before anybody has told it anything: tools/shot slide Notices/PendingPurchase out.png --seconds 1
static const Picture slide("slide", [](const std::string& name) { screen(name).find<slideins::SlideIn>()->Show(); },
                           {2400, 1080});

PICTURE(settings) { screen("Settings/SettingsPanel"); }

PICTURE(popup) { screen("Kit/Showcase/ExamplePopup").find<popups::Popup>()->Show(); }

// A step of a lesson above a screen: tools/shot lesson Show out.png --seconds 2
static const Picture
    lesson("lesson",
           [](const std::string& type) {
               library().single<ui::UIInstancer>().Setup();
               auto& kit = *Instantiate(library().get("Kit/Showcase"));
               auto& layer = *Instantiate<tutorial::Tutorial>(library().get("Tutorial/Layer"), &kit);
               Application::current().step(1 / 60.);
               teach(&layer, &*kit.findBelow<Button>()->find<Rect>(), *fromName<tutorial::GuideType>(type)).forget();
           },
           {2400, 1080});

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

// Names come in every script; each line is set in one look of the theme.
PICTURE(letters) {
    auto& content = at(screen("Kit/Screen"), "SafeArea/Content");
    auto& column = *Instantiate(library().get("Kit/Showcase/Section"), &content);
    for (auto* style : {"PanelTitle", "Title", "Setting", "Label", "Value", "Small"})
        for (auto* text :
             {"The quick fox 0123456789 1,640/2,000 fi fl AV To Äpfel Straße Ça naïve Łódź Příliš žluťoučký",
              "Быстрая лиса Їжак Ґанок 42  Γρήγορη αλεπού Ώρα 7  Nguyễn Thị Ánh  İstanbul ısı  x\u0301 z\u0307 ş"}) {
            auto& line = *Instantiate(at(column, "Title"), &column);
            line.find<Text>()->setStyle(style);
            line.find<Text>()->setText(text);
        }
}
}
