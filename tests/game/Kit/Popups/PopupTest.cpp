/*
 * Follows a popup from Show to its answer, which goes out twice: as an event for the chosen button
 * and through the promise that Show returns. Both are written to one string, so "yes 0 " means the
 * event came first and then the result. The popup takes time to grow and to shrink, and the tests
 * press buttons in each of these phases.
 */
#include "game/Kit/Popups/Popup.h"

#include "game/Core/Player/Analytics.h"
#include "tests/engine/widgets/Widgets.h"

namespace tindlewick::popups {

struct PopupTest : WidgetTest {
    Popup* popup = nullptr;
    std::string told;
    Promise<PopupResult> answer;

    // The fields are placed inside the popup's YAML with an indent of two; further lines in them
    // must bring that indent along. Without fields the popup is kept after hiding, so it can be
    // shown again.
    void open(std::string fields = "") {
        show(R"(
Pop: !Kit/Popup
  )" + (fields.empty() ? "destroyOnHide: false" : fields)
             + R"(
  Buttons:
    No: !Kit/QuietButton {onClick: Popup.No}
    Yes: !Kit/Button {onClick: Popup.Yes}
)");
        popup = &find<Popup>("Pop");
        popup->onYes.add(root, [this] { told += "yes "; });
        popup->onNo.add(root, [this] { told += "no "; });
        popup->onCancel.add(root, [this] { told += "cancel "; });
        answer = popup->Show();
        // Listens to this first promise alone. A later Show returns another one, whose result has
        // to be read from it.
        answer.OnResolve().add(root, [this](PopupResult result) { told += std::to_string(int(result)) + " "; });
    }
    void press(const char* button) { click(std::string("Pop/PopupContainer/Content/Buttons/") + button); }
};

TEST_F(PopupTest, OneAnswerReachesWhoeverAsked) {
    open();
    run(0.1f);
    press("Yes");
    EXPECT_EQ(told, "") << "it is still growing";
    run(0.3f);
    // Of these three answers in a row the first wins; the others find the popup already answered.
    press("Yes");
    press("No");
    popup->Cancel();
    run(0.3f);
    EXPECT_EQ(told, "yes 0 ");
    EXPECT_FALSE(popup->object().isActive());

    told.clear();
    answer = popup->Show();
    run(0.3f);
    EXPECT_FLOAT_EQ(at("Pop/PopupContainer").transform().localScale().x, 1) << "it comes back at its full size";
    popup->Cancel();
    popup->Cancel();
    run(0.3f);
    // The number is missing because the new promise has no listener here.
    EXPECT_EQ(told, "cancel ");
    EXPECT_EQ(answer.Result(), PopupResult::Cancel);
}

TEST_F(PopupTest, AQuickAnswerCountsOnceThePanelStands) {
    open();
    run(0.2f);
    // Pressed while the panel grows, the answer is held back and given once the panel stands, and
    // still once for two presses.
    press("Yes");
    press("Yes");
    EXPECT_EQ(told, "");
    run(0.4f);
    EXPECT_EQ(told, "yes 0 ");
}

TEST_F(PopupTest, ShownAgainWhileItGoesItGivesBothAnswers) {
    open();
    run(0.3f);
    press("Yes");
    run(0.1f);
    // The first answer was given before this call, so nothing is lost. The second showing has its
    // own promise and can be answered differently.
    auto second = popup->Show();
    EXPECT_EQ(told, "yes 0 ");
    run(0.3f);
    press("No");
    run(0.3f);
    EXPECT_EQ(second.Result(), PopupResult::No);
}

TEST_F(PopupTest, ASlowOneDarkensTheScreenFirst) {
    open("slowFadeIn: true\n  BackgroundBlocker: {fadeDuration: 1}");
    run(0.9f);
    // The darkening takes 1 s, so after 0.9 s the panel hasn't begun to grow.
    EXPECT_FLOAT_EQ(at("Pop/PopupContainer").transform().localScale().x, 0);
    run(0.5f);
    EXPECT_TRUE(popup->isOpen());
}

TEST_F(PopupTest, OneThatGoesForGoodStillAnswersAndIsReported) {
    struct Reports : analytics::AnalyticsSink {
        std::string told;
        void LogEvent(const std::string& name, const std::vector<analytics::Param>& params) override {
            told += name + " ";
            if (params.size() > 1)
                told += std::get<std::string>(params[0].value) + " " + std::get<std::string>(params[1].value);
        }
    };
    auto reports = std::make_shared<Reports>();
    // Must be set before the popup opens, since the opening is reported as well.
    application.set<analytics::AnalyticsSink>(reports);
    open("destroyOnHide: true");
    run(0.3f);
    // The plain pointer would dangle after the popup has destroyed itself; the Ref turns empty.
    Ref<Popup> watched = popup;
    press("No");
    run(0.4f);
    EXPECT_FALSE(watched);
    EXPECT_EQ(told, "no 1 ");
    EXPECT_EQ(reports->told, "open_Pop_popup close_popup Pop No");
}

}
