/*
 * Checks that the box in which sparks begin follows the size of another widget.
 */
#include "game/Kit/SparkBurst.h"

#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::kit {

struct SparkBurstTest : WidgetTest {};

TEST_F(SparkBurstTest, SparksBeginAllOverTheirWidgetWhateverItsSize) {
    show(R"(
Card: !Rect
  size: 200 100
  Sparks: !SparkBurst+UIParticleSystemSizer {rect: Card, padding: -20 10}
)");
    auto& sparks = find<SparkBurst>("Card/Sparks");
    // The padding is added once per axis: 200 - 20 and 100 + 10.
    EXPECT_EQ(sparks.box(), vec2(180, 110));
    find<Rect>("Card").setSize({500, 300});
    run(0.02f);
    EXPECT_EQ(sparks.box(), vec2(480, 310));
}

}
