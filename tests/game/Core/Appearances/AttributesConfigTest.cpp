/*
 * Checks the text that tells what a gem raises, with the real configuration from the assets
 * folder: nothing for no gem, one line for a plain attribute, and a list for quality.
 */
#include "game/Core/Appearances/AttributesConfig.h"

#include <gtest/gtest.h>

namespace tindlewick::appearances {

TEST(AttributesConfigTest, GemsTellWhatTheyRaise) {
    Application application;
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    auto& config = library().single<AttributesConfig>();
    EXPECT_EQ(config.BuildGemAttributesText({}), "");
    // The same name has another number among a pawn's attributes; 0.15 must not read as 15.000001.
    EXPECT_EQ(config.BuildGemAttributesText(GemBoost{items::GemAttribute::Lifesteal, 0.15f}),
              "Raises <sprite name=\"Lifesteal\" color=#F69683> <color=#F69683>LS (Lifesteal)</color> by "
              "<color=#8FD47C>+15%</color>");
    // Quality raises several attributes at once, so the sentence ends in a colon and a list
    // follows. Seven line breaks make seven lines after the first.
    auto quality = config.BuildGemAttributesText(GemBoost{items::GemAttribute::Quality, 0.05f});
    EXPECT_TRUE(quality.starts_with("Raises <sprite name=\"Quality\"> <color=#FFC65C>Quality</color> by")) << quality;
    EXPECT_NE(quality.find(":\n- <sprite name=\"Hitpoints\" color=#F4EAD7>"), quality.npos) << quality;
    EXPECT_EQ(std::ranges::count(quality, '\n'), 7);
}

}
