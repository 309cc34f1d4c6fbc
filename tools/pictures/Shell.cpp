// From the icon to the hub, without a server.
#include "tools/pictures/Picture.h"

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Toggle.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Kit/Assets/AssetController.h"
#include "game/Kit/Items/AddItemsController.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "game/Kit/Popovers/ItemPopovers.h"
#include "game/Kit/Popups/Confirmations.h"
#include "game/UI/Login/Connection.h"
#include "game/UI/Login/LoginController.h"
#include "game/UI/MainMenu/MatchPopups.h"
#include "game/UI/MainMenu/NewGameController.h"
#include "game/UI/MainMenu/PlayButton.h"

namespace tindlewick::pictures {
namespace {

// Gives the first object of that name below the roots of the active scene, or its component T.
// Things made from a template are found by the template's name, because "(Clone)" after it also
// counts. Only objects with a Rect are looked at. A name that occurs twice gives the one met
// first, so whoever means the other has to go down from a parent with at(). It throws where the
// name is missing, but T is dereferenced as it is, so the object must have one.
template <class T = SceneObject> T& find(std::string_view name) {
    for (auto& root : Application::current().get<Scenes>().active().roots())
        for (auto* rect : root->findAllBelow<Rect>())
            if (rect->object().name() == name || rect->object().name() == std::string(name) + "(Clone)") {
                if constexpr (std::same_as<T, SceneObject>) return rect->object();
                else return *rect->object().find<T>();
            }
    throw std::invalid_argument(fmt::format("there is no '{}'", name));
}

// A scene as a file has it, but for what talks with the server.
void fill(const char* scene, std::initializer_list<std::string_view> without) {
    // Only the names of the topmost parts are compared; what lies deeper in a part comes along
    // with it.
    for (auto& part : library().get(std::string("Scenes/") + scene).children())
        if (std::ranges::find(without, part->name()) == without.end()) Instantiate(*part);
}

// The hour completes the name of a scene: "Dusk" fills in Scenes/MainMenuBackgroundDusk. The
// balances are written after the step of no length, since what starts in it would write over them.
void hub(const char* hour = "Dusk") {
    Instantiate(library().get("Start/Project"));
    fill((std::string("MainMenuBackground") + hour).c_str(), {});
    fill("MainMenu", {"Controller"});
    find<Text>("UserNameText").setText("Mirabel Thorne");
    find<Text>("RankText").setText("Knight II");
    find<Image>("RankImage").setSprite("rank-2");
    SetActiveSafe(&find("Six"), false);
    for (auto* star : {"One", "Two", "Three"}) find<Toggle>(star).setIsOn(true);
    Application::current().step(0);    // what has started shows what it found: nothing
    constexpr std::pair<const char*, const char*> balances[] = {
        {"TokenBalance", "12,480"}, {"PremiumBalance", "1,240"}, {"RunestoneBalance", "86"}};
    for (auto [name, amount] : balances) find(name).at("Content/Amount")->find<Text>()->setText(amount);
    find("Stamina").at("Content/Amount")->find<Text>()->setText("7/10");
    find("CashGames").at("Content/Amount")->find<Text>()->setText("3/5");
    find<Text>("CostText").setText("5");
}

}

PICTURE(boot) {
    fill("Boot", {"Bootloader"});
    // The text and the bar know nothing of each other, so 25% here and 0.25 below have to be
    // changed together.
    find<Text>("Status").setText(fmt::format("{} (12/50 MB)... 25%", localization::translated("Boot/Downloading")));
    SetActiveSafe(&find("Progress"), true);
    find<Bar>("Progress").setValue(0.25f);
}
PICTURE(title) {
    fill("Title", {"Controller", "Intro"});
    // This has to come before the step, in which the component would otherwise begin its work.
    find<login::Ping>("Connection").setEnabled(false);    // as if a server had answered
    Application::current().step(0);
}
static const Picture login("login", [] {
    fill("Title", {"Controller", "Intro"});
    // The step lets the screen start before it is told which kinds of account to offer.
    Application::current().step(0);
    using enum wire::AccountType;
    find<login::LoginController>("Screen").PrepareElements({Email, Google, Apple});
});
PICTURE(loading) {
    auto* levels = Instantiate<scenes::LevelController>(library().get("Start/Levels"));
    // A step of no length starts the controller without moving the clock, so the loading screen
    // begins at its first moment.
    Application::current().step(0);
    levels->ShowLoadingScreen().forget();
}
PICTURE(disconnect) {
    hub();
    // The notice becomes a child of the instancer's top canvas instead of another root of the
    // scene.
    Instantiate(library().get("Notices/Disconnect"), &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}
PICTURE(hub) { hub(); }
PICTURE(search) {
    hub();
    find<mainmenu::PlayButton>("PlayButton").Turn(true).forget();
    // Twenty steps of 0.05 make one second, in which the turning of the button runs on before the
    // timer is written.
    for (int i = 0; i < 20; ++i) Application::current().step(0.05);
    find<Text>("Timer").setText("00:12");
    auto& ranks = find<mainmenu::IntervalRankController>("Ranks");
    // The list starts from one rank, and each of the two calls after it adds the neighbouring
    // ones.
    ranks.AddRanks(wire::Rank::KnightII, wire::Rank::None);
    for (int i = 0; i < 2; ++i) ranks.AddAdjacentRanks();
}
// PICTURE makes identifiers out of the name, so a name with a dash has to be written out like
// this.
static const Picture cooldown("search-cooldown", [] {
    hub();
    SetActiveSafe(&find("PlayButton"), false);
    SetActiveSafe(&find("DisabledPlayButton"), true);
    find<Text>("Reason").setText(localization::translated("MainMenu/GaveUp"));
    find("DisabledPlayButton").at("Content/Wait/Countdown")->find<Text>()->setText("2m");
});
static const Picture wayIn("way-in", [] {    // --seconds 0.1,0.3,1 shows how a place comes, and the flame
    hub();
    // The coroutine may still be running when this lambda is long gone, so it must not capture
    // anything: a capture would be lost with the lambda at the end of the statement.
    []() -> Task<> {
        auto way = co_await ui::UIInstancer::Instance()->SpawnFunctionTransition();
        co_await way->Show();
    }()
                .forget();
});
/// For --seconds 0.6,1.2,1.4,1.6
PICTURE(received) {
    hub();
    player::playerMessages().ShowRewards({.miscRewards = {{.rewardType = wire::RewardType::Runestones, .amount = 20}}});
}
PICTURE(prize) {
    hub();
    using namespace items;
    Instantiate<AddItemsController>(library().get("Rewards/AddItems"))
        ->Init({{ItemType::From(NftType::ArcherWeaponEpic1, Level::Two), {.quality = 200}}});
}
PICTURE(popovers) {
    hub();
    auto* top = &ui::UIInstancer::Instance()->TopLevelCanvas()->object();
    // Both popovers are placed by points on the screen, taken from things the hub already shows,
    // so hub() has to come first. The second one stands 200 and 500 away from the middle of its
    // plate.
    Instantiate<popovers::Popover>(library().get("Popovers/Text"), top)
        ->Init("Diamonds", "They buy stamina, and soon much more.", find<Rect>("PremiumBalance").onScreen().middle());
    items::ItemAttributes kind;
    kind.values.attack = 120;
    items::AttributeStack bow(kind, 180, false, {{items::Attribute::Attack, {0.5f, 1}}});
    Instantiate<popovers::AttributePopover>(library().get("Popovers/Attribute"), top)
        ->Init(items::Attribute::Attack, find<Rect>("ProfilePlate").onScreen().middle() + vec2(200, 500), {}, bow);
}
PICTURE(commander) {
    // The hub is not used here, because another scene takes the place of the main menu above the
    // same project.
    Instantiate(library().get("Start/Project"));
    fill("MainMenuBackgroundDay", {});
    fill("AfterSignup", {"Controller"});
    // Sixty steps of 0.05 are three seconds for the popup to arrive before it is answered. The
    // same time passes again before the screen is sent on.
    for (int i = 0; i < 60; ++i) Application::current().step(0.05);
    find<popups::Popup>("WelcomePlayer").Success();
    for (int i = 0; i < 60; ++i) Application::current().step(0.05);
    find<mainmenu::NewGameController>("Screen").Next();
}

/// By the name of its template: tools/shot popup AddEnergy out.png --seconds 0.5
static const Picture
    popup("popup",
          [](const std::string& name) {
              hub();
              // A bare name is looked for among the popups, so AddEnergy becomes Popups/AddEnergy,
              // while a name with a slash is taken as the whole path. The comparisons below are
              // with the name as given, so a popup asked for by its path is shown without these
              // contents.
              Instantiate<popups::Popup>(library().get(name.find('/') == name.npos ? "Popups/" + name : name))->Show();
              if (name == "ConfirmUnlink")
                  find<popups::ConfirmUnlinkController>(name).Setup(Sprite::named("envelope"), "E-mail");
              if (name == "ConfirmDeleteAccount")
                  find<popups::ConfirmDeleteAccountController>(name).Setup("Mirabel Thorne");
              if (name == "ImportAccount") find<Text>("UserName").setText("Oswin_Kerr");
              if (name == "ViewAsset")
                  find<assets::ViewAssetPopupController>(name).Init(assets::AssetType::Runestones, false);
              if (name == "Surrender") find<mainmenu::SurrenderPopupController>("Surrender").Init({}, {}, true);
              // What follows belongs to AddEnergy alone, so contents for another popup have to go
              // above this line.
              if (name != "AddEnergy") return;
              auto text = [&](const std::string& place) {    // the hub has a "Daily" too
                  return find(name).at("PopupContainer/Content/Body/" + place)->find<Text>();
              };
              // For "Daily" the path becomes PopupContainer/Content/Body/Daily/Texts/Title.
              for (auto* row : {"Daily", "Purchase"}) text(fmt::format("{}/Texts/Title", row))->setText("x20");
              text("Purchase/Texts/Note")->SetSubstitution("[AMOUNT]", "5");
              text("Purchase/Actions/Buy/Content/Label")->setText("20");
          },
          {1280, 720});
// These differ from the picture "hub" by the background alone, which has Dusk for its hour.
static const Picture dawn("hub-dawn", [] { hub("Dawn"); });
static const Picture day("hub-day", [] { hub("Day"); });
static const Picture night("hub-night", [] { hub("Night"); });

}
