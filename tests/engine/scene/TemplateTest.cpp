/*
 * Checks how texts become templates, how templates and living objects are copied, and which
 * messages faulty files give. A test puts its files into the library, gets a template and
 * instantiates it; faults does the first two steps and returns the message instead of an object.
 * Probe has fields for references, lists, events and numbers, so a copy shows what is redirected,
 * what is kept and what starts anew.
 */
#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tindlewick {

class Probe : public Component {
public:
    Ref<Probe> other, outside;
    std::vector<Ref<Probe>> probes;
    Event<int> onPick;
    // Only level is listed in FIELDS. The other two are neither read from a file nor copied, so a
    // copy starts with their initial 0.
    int level = 1, runTime = 0, picked = 0;
    void Pick(int n) { picked = n; }
    void Reset() { picked = -1; }
    FIELDS(other, outside, probes, onPick, level)
    OPERATIONS(Pick, Reset)
};
COMPONENT(Probe, Component)

class Leaf : public Component {
public:
    float height = 2;
    FIELDS(height)
};
COMPONENT(Leaf, Component)

namespace day {
// Shares its name with the class in night, so a plain !Twin cannot be decided and the error has to
// offer both full names.
class Twin : public Component {};
COMPONENT(Twin, Component)
}
namespace night {
class Twin : public Component {};
COMPONENT(Twin, Component)
}

struct TemplateTest : testing::Test {
    Application application;
    void files(std::vector<std::pair<std::string, std::string>> all) {
        library().setSource(std::make_shared<TextSource>(all));
    }
    // Returns the complete message, which may hold several lines, or "none" when the text can be
    // read. Errors of another type pass through and fail the test.
    std::string faults(std::string text) {
        files({{"Test.yaml", text}});
        try {
            library().get("Test");
            return "none";
        } catch (const AuthoringError& error) { return error.what(); }
    }
};

TEST_F(TemplateTest, ACopyPointsIntoItselfAndStartsFresh) {
    // Two forms of a handler are used. B.Pick passes on the argument of the event, while Pick(7)
    // brings its own and, having no path, means the root of the file even though it is written
    // below B.
    files({{"Test.yaml", R"(!Probe
other: B
outside: none
probes: [B, B/C]
onPick: B.Pick
B: !Probe
  other: .
  outside: none
  probes: []
  onPick: [Pick(7)]
  C: !Probe {other: ., outside: none, probes: []}
)"}});
    auto& first = *Instantiate(library().get("Test"));
    auto& stranger = *Instantiate(library().get("Test"));
    auto* probe = first.find<Probe>();
    EXPECT_EQ(first.name(), "Test(Clone)");
    EXPECT_EQ(probe->other, first.child("B")->find<Probe>());
    EXPECT_EQ(probe->probes[1]->object().name(), "C");

    // Changes the living object before it is copied: level is a field and has to arrive, runTime
    // is not. One reference now points into the tree that will be copied, the next one to an
    // object outside it.
    probe->level = 5, probe->runTime = 9, probe->outside = probe;
    first.child("B")->find<Probe>()->outside = stranger.find<Probe>();
    auto& copy = *Instantiate(first);
    EXPECT_EQ(copy.find<Probe>()->level, 5);
    EXPECT_EQ(copy.find<Probe>()->runTime, 0);
    // A reference within the copied tree is redirected to its counterpart in the copy; one that
    // leaves the tree still points to the same stranger.
    EXPECT_EQ(copy.find<Probe>()->outside, copy.find<Probe>());
    EXPECT_EQ(copy.child("B")->find<Probe>()->outside, stranger.find<Probe>());
    copy.find<Probe>()->onPick(3);
    EXPECT_EQ(copy.child("B")->find<Probe>()->picked, 3);
    EXPECT_EQ(first.child("B")->find<Probe>()->picked, 0);
    // The argument 3 is ignored in favour of the 7 in the file.
    copy.child("B")->find<Probe>()->onPick(3);
    EXPECT_EQ(copy.find<Probe>()->picked, 7);
}

TEST_F(TemplateTest, WhoUsesATemplateMayTakeAReferenceAway) {
    // The user overrides other with none and probes with an empty list. What it does not mention,
    // here outside, keeps the value of the part.
    files({{"Parts/Part.yaml", "!Probe\nother: .\noutside: .\nprobes: [.]\n"},
           {"Test.yaml", "!Leaf\nA: !Parts/Part {other: none, probes: []}\n"}});
    auto* part = Instantiate(library().get("Test"))->child("A")->find<Probe>();
    EXPECT_FALSE(part->other);
    EXPECT_TRUE(part->outside);
    EXPECT_TRUE(part->probes.empty());
}

TEST_F(TemplateTest, EveryFaultIsToldByItsLine) {
    EXPECT_EQ(faults(R"(!Leaf
heigth: 3
height: tall
A: !Leaf {height: 1}
B: !Laef {}
C: {height: 2}
)"),
              "Test.yaml:2: 'Test' has no field 'heigth'; did you mean 'height'?\n"
              "Test.yaml:3: 'height' should be a number, not 'tall'\n"
              "Test.yaml:5: there is no component 'Laef'\n"
              "Test.yaml:6: there is no 'C' below 'Test' to change; a new node needs a type, as in !Image");
}

TEST_F(TemplateTest, ADamagedFileIsAnErrorWithItsLine) {
    std::string deep = "!Leaf\n";
    for (int i = 0; i < 300; ++i) deep += std::string(std::size_t(i), ' ') + "A: !Leaf\n";
    // Only the start of each message is compared, so where an entry ends after the file or line,
    // the wording of the YAML parser is left open. The explicit length 16 keeps the zero byte in
    // its text: 6 characters for the first line, 8 up to the value, then the zero and the line
    // break.
    for (auto& [text, error] : std::vector<std::pair<std::string, std::string>>{
             {"", "Test.yaml:1: the file is empty"},
             {"# only a comment\n", "Test.yaml:1: the file is empty"},
             {"\xff\xfe!\0L\0", "Test.yaml:1: "},
             {"!Leaf\nname: \"unclosed\nB: 1\n", "Test.yaml:"},
             {"!Leaf\n\theight: 1\n", "Test.yaml:2: "},
             {"!Leaf\nheight: \xe9\n", "Test.yaml:"},
             {std::string("!Leaf\nheight: \0\n", 16), "Test.yaml:"},
             {"!Leaf\nheight: 1\nheight: 2\n", "Test.yaml:3: 'height' is given twice"},
             {"!Leaf\nheight: &a 1\nother: *a\n", "Test.yaml:3: aliases are not read here"},
             {"!Leaf\n[1, 2]: 3\n", "Test.yaml:2: a key must be a plain text"},
             {"!Leaf\nheight: 1\n---\n!Leaf\n", "Test.yaml:3: a file holds one document only"},
             {"!Leaf\n? {a: b}\n: 3\n", "Test.yaml:2: a key must be a plain text"},
             {"- 1\n- 2\n", "Test.yaml:1: 'Test' needs a type, as in !Image"},
             {"just text", "Test.yaml:1: "},
             {"!Test {}", "Test.yaml:1: there is no component 'Test'"},
             {"!Twin {}", "Test.yaml:1: 'Twin' may be tindlewick::day::Twin or tindlewick::night::Twin"},
             {"!Folder/Missing {}", "Test.yaml:1: there is no file 'Folder/Missing.yaml'"},
             {"!../Test {}", "Test.yaml:1: "},
             {deep, "Test.yaml:101: nested too deeply"},
             {std::string(100'000, '['), "Test.yaml:1: nested too deeply"},
             {std::string(100'000, '{'), "Test.yaml:1: "},
         })
        EXPECT_THAT(faults(text), testing::StartsWith(error)) << text.substr(0, 60);
    // The two files contain each other. Loading must end in an error instead of running in
    // circles, and the name must not count as present afterwards.
    files({{"A/A.yaml", "!Leaf\nB: !A/B {}\n"}, {"A/B.yaml", "!Leaf\nA: !A/A {}\n"}});
    EXPECT_THROW(library().get("A/A"), AuthoringError);
    EXPECT_FALSE(library().has("A/A"));
}

TEST_F(TemplateTest, ADestroyedObjectReadsAsNoneFromTheNextFrameOn) {
    files({{"Test.yaml", "!Leaf\nposition: 1 2 3\nA: !Leaf {position: 0 1 0}\n"}});
    auto& object = *Instantiate(library().get("Test"));
    // Neither node is turned or scaled, so the positions simply add up: (1, 2, 3) + (0, 1, 0).
    EXPECT_EQ(object.child("A")->transform().position(), vec3(1, 3, 3));
    Ref<Leaf> leaf = object.find<Leaf>(), below = object.child("A")->find<Leaf>();
    Destroy(&object);
    // Destroy takes effect during the next step. Until then the reference still reads as present;
    // afterwards it is none, for the child as well, and following it throws.
    EXPECT_TRUE(leaf);
    application.step(0.1);
    EXPECT_FALSE(leaf);
    EXPECT_FALSE(below);
    EXPECT_THROW((void)leaf->height, MissingReference);
}

TEST(Shutdown, LeavesNoObjectBehind) {
    // Taken before the application exists and compared after it is gone, which is why this test
    // does without the fixture. The inner block ends the application before the second count.
    int before = Object::count();
    {
        Application application;
        library().setSource(
            std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{{"Test.yaml", "!Leaf\n"}}));
        Instantiate(library().get("Test"));
        application.step(0.1);
    }
    EXPECT_EQ(Object::count(), before);
}

}
