/*
 * Checks the build label and the hidden choice of server on the login screen. The switcher counts
 * clicks on its text, fills the dropdown at the twentieth, and passes a chosen entry on to
 * ProjectConfig, from which the environment is read back.
 */
#include "game/UI/Login/Connection.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::login {
namespace {

TEST_F(WidgetTest, ALabelTellsWhichBuildThisIs) {
    // The config has to be among the files before the label is shown, as its text is read straight
    // afterwards.
    files.push_back({"Start/ProjectConfig.yaml", "!ProjectConfig {buildHash: ab12, buildVersion: rehearsal}"});
    show("Version: !Text+Version {}");
    EXPECT_EQ(find<Text>("Version").text(), "1.0.0.ab12 (rehearsal)");
}

TEST_F(WidgetTest, WhoClicksTwentyTimesMayChooseTheServer) {
    show(R"(
Connection: !ConnectionSwitcher
  optionNames: {Production: Main, Staging: Rehearsal, Local: Local, Testing: Testing}
  connectionText: Login/Connection
  DropdownGroup: !Node+OpacityGroup {active: false, Dropdown: !Kit/Dropdown {}}
  TextGroup: !Node+OpacityGroup {Text: !Text {}}
)");
    auto& switcher = find<ConnectionSwitcher>("Connection");
    auto& dropdown = find<Dropdown>("Connection/DropdownGroup/Dropdown");
    auto& text = find<Text>("Connection/TextGroup/Text");
    auto& project = library().single<config::ProjectConfig>();
    EXPECT_EQ(text.text(), "Server: Main");
    EXPECT_EQ(dropdown.options(), std::vector<std::string>{"Main"});
    for (int i = 0; i < 19; ++i) switcher.HandleTextClick();
    EXPECT_EQ(dropdown.options().size(), 1u);
    switcher.HandleTextClick();
    EXPECT_EQ(dropdown.options(), (std::vector<std::string>{"Main", "Rehearsal", "Local", "Testing"}));
    // Options keep the order of optionNames, so index 1 is Staging, displayed as Rehearsal.
    dropdown.setValue(1);
    EXPECT_EQ(project.environment(), config::Environment::Staging);
    EXPECT_EQ(text.text(), "Server: Rehearsal");
    switcher.HandleStart();
    EXPECT_TRUE(at("Connection/TextGroup").isActive()) << "it is too late to choose";
}

}
}
