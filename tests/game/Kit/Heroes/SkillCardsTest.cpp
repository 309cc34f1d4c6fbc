/*
 * Checks skill texts in two languages and the popover that explains a status effect. The first
 * part fills the description for the known skills and looks for placeholders left over. The second
 * opens a popover, finds a link by probing the text, and touches first the link and then a place
 * outside.
 */
#include "game/Kit/Heroes/SkillCards.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Kit/Platforms.h"
#include "tests/engine/widgets/Widgets.h"

#include "engine/base/Enums.h"

#include <gmock/gmock.h>

namespace tindlewick::cards {

using testing::HasSubstr, testing::Not;

TEST_F(WidgetTest, ASkillIsToldInTheNumbersOfTheRulesAndExplainsItsEffects) {
    show("Skill: !Popovers/Skill {}");
    library().single<config::ConfigSubsystem>().Setup();
    library().single<input::InputSubsystem>().Setup();
    // The top level gets the canvas of root, below which the explanation is looked for later.
    application.get<kit::TopLevel>().canvas = root->find<Canvas>();
    at("Skill").setActive(false);    // begins to listen anew
    at("Skill").setActive(true);
    auto& text = find<Text>("Skill/Content/Text");
    for (auto& language : {"en", "de"}) {
        auto& settings = library().single<localization::LocalizationSettings>();
        settings.setSelectedLocale(*settings.findLocale(language));
        for (auto skill : ToList<wire::SkillType>()) {
            if (skill == wire::SkillType::None) continue;
            find<PawnSkillDescription>("Skill").Init(skill);
            // A brace left in the text would be a placeholder that no number has replaced.
            EXPECT_THAT(text.text(), Not(HasSubstr("{"))) << language;
        }
    }

    auto& popover = find<SkillPopover>("Skill");
    popover.Init(wire::SkillType::Curse, {1200, 900});
    run(0.4f);
    const auto area = text.rect().onScreen();
    // Stays zero if no probed point lies on the link, which the assertion below reports. The scan
    // goes in steps of 10 units and keeps the last hit.
    vec2 link{0};
    for (float y = area.y; y < area.y + area.height; y += 10)
        for (float x = area.x; x < area.x + area.width; x += 10)
            if (text.linkAt({x, y}) == "6") link = {x, y};
    ASSERT_NE(link, vec2(0));
    pointer(Kind::PointerDown, link);
    pointer(Kind::PointerUp, link);
    run(0.4f);
    auto explained = [&] { return !root->findAllBelow<PawnStatusEffectDescription>().empty(); };
    EXPECT_TRUE(explained());
    EXPECT_EQ(at("Skill").find<OpacityGroup>()->alpha(), 1) << "it was touched, not left";
    // A touch in the corner, away from the popover, closes the explanation.
    pointer(Kind::PointerDown, {5, 5});
    pointer(Kind::PointerUp, {5, 5});
    run(0.4f);
    EXPECT_FALSE(explained());
}

}
