/*
 * Drives the audio controller and the sound definitions in steps of 20 ms, with silent clips of
 * known length, so that the moments when sources stop, fade or return to the pool can be worked
 * out beforehand. The fixture serves clips and definitions from memory; tests get them by name,
 * start them and then let time run. Sources are shared through a pool of idle ones, which is why
 * many checks count that pool after a sound has ended. The last test leaves the fixture aside and
 * applies the sounds in the assets folder.
 */
#include "game/Core/Audio/AudioController.h"

#include <gtest/gtest.h>

namespace tindlewick::audio {

struct AudioControllerTest : testing::Test {
    Application application;
    void SetUp() override {
        // The name is the length: "12" gives 1.2 s. std::stoi stops at the first character that is
        // no digit, so "600" and "600b" are two different clips of 60 s each.
        library().addImport<AudioClip>(
            [](const std::string& path) -> Pin<Object> {    // as many tenths as its name says
                return AudioClip::silence(path, float(std::stoi(path)) / 10);
            });
        // Start and cut take time off the two ends of a clip. "Blow" keeps 2 - 0.5 - 0.5 = 1 s of
        // its clip, while "Nothing" keeps 2 - 1 - 1 = 0 s.
        library().setSource(std::make_shared<TextSource>(std::vector<std::pair<std::string, std::string>>{
            {"Blow.yaml",
             "!SoundEffectDefinition\nclip: {value: 20, start: 0.5, cut: 0.5}\nvolume: 0.5\nspatialBlend: 1\n"},
            {"Nothing.yaml", "!SoundEffectDefinition\nclip: {value: 20, start: 1, cut: 1}\n"},
            {"Fading.yaml", "!SoundEffectDefinition\nclip: {value: 20, fadeOut: true, fadeOutDuration: 0.5}\n"},
            {"Rest.yaml", "!SoundRest\nseconds: 2\n"},
            {"Greeting.yaml", "!SoundEffectDefinition\nclip: {value: 5}\nrest: Rest\n"},
            {"Answer.yaml", "!SoundEffectDefinition\nclip: {value: 5, moment: 0.2}\nrest: Rest\nstrikes: true\n"},
            {"Steps.yaml",
             "!SoundEffectDefinition\nrandomizeClips: true\nrandomizeVolume: true\nrandomVolumeRange: 0.2 0.4\n"
             "clips: [{value: 10, mute: true}, {value: 20}, {value: 30}]\n"}}));
    }
    Asset<AudioClip> clip(const char* tenths) { return &library().asset<AudioClip>(tenths); }
    SoundEffectDefinition& effect(const char* name) { return library().asset<SoundEffectDefinition>(name); }
    void run(float seconds) {
        // Rounding keeps a product that lands just below a whole number from losing a step: 1.18 s
        // are 59 steps.
        for (int i = 0; i < int(std::lround(seconds * 50)); ++i) application.step(0.02);
    }
};

TEST_F(AudioControllerTest, ASourceGoesBackSoonAfterItsSound) {
    auto source = AudioController::Play(clip("12"), {}, 0.7f, false);
    run(1.18f);
    EXPECT_TRUE(source->isPlaying());
    EXPECT_EQ(AudioController::idleSources(), 0);
    // By now 1.34 s have passed for a clip of 1.2 s. The source is back, switched off and with
    // clip and volume reset, so the next user inherits nothing.
    run(0.16f);
    EXPECT_EQ(AudioController::idleSources(), 1);
    EXPECT_FALSE(source->object().isActive());
    EXPECT_FALSE(source->clip);
    EXPECT_EQ(source->volume, 1);

    auto loop = AudioController::Play(clip("2"), {}, 1, true);
    EXPECT_EQ(loop, source);
    // Ten times the length of the 0.2 s clip: a looping source returns to the pool only once it is
    // stopped.
    run(2);
    EXPECT_TRUE(loop->isPlaying());
    loop->Stop();
    run(0.14f);
    EXPECT_EQ(AudioController::idleSources(), 1);
    AudioController::ResetAudio();
    run(0.02f);
    EXPECT_FALSE(source);
}

TEST_F(AudioControllerTest, NewMusicTakesOverAtTheSameBar) {
    // Nothing plays yet, and fading that out must not disturb the music started next.
    AudioController::FadeOutBackground();
    AudioController::PlayBackground(clip("600"), {}, 0.6f);
    run(6);
    auto first = AudioController::music(), second = first;
    EXPECT_FLOAT_EQ(first->volume, 0.6f);
    // Both clips last 60 s, so the new one can go on from where the old one has got to while the
    // two cross over.
    AudioController::PlayBackground(clip("600b"), {}, 0.6f);
    second = AudioController::music();
    run(0.4f);
    EXPECT_NEAR(second->time(), first->time(), 0.03f);
    EXPECT_LT(first->volume, 0.1f);
    run(0.2f);
    EXPECT_EQ(AudioController::idleSources(), 1);
    // The music has got to about 6.6 s, a position that a clip of 5 s doesn't have, and the new
    // one is expected to begin at 0.
    AudioController::PlayBackground(clip("50"), {}, 0.6f);
    EXPECT_EQ(AudioController::music()->time(), 0);
    run(0.6f);
    EXPECT_FALSE(second->isPlaying());
}

TEST_F(AudioControllerTest, AnEffectPlaysItsPartOfTheClip) {
    auto controller = effect("Blow").GetController(vec3(1, 2, 3));
    ASSERT_TRUE(controller);
    auto played = controller->Play();
    // The audible part lasts 1 s: 0.9 s is still within it, 1.14 s is past it.
    run(0.9f);
    EXPECT_FALSE(played.IsFinished());
    run(0.24f);
    EXPECT_TRUE(played.IsFinished());
    run(0.1f);
    EXPECT_EQ(AudioController::idleSources(), 1);

    // The source now plays for somebody else.
    auto other = AudioController::Play(clip("30"), {}, 1, false);
    // The controller's own sound is over and its source has been lent out again, so a late Stop
    // must leave the new sound alone.
    controller->Stop();
    EXPECT_TRUE(other->isPlaying());

    EXPECT_FALSE(effect("Nothing").GetController());
    effect("Nothing").Play();
    // The source that was idle before is busy with the 3 s clip, so the one counted here was taken
    // up for the empty effect and given back.
    run(0.12f);
    EXPECT_EQ(AudioController::idleSources(), 1);
}

TEST_F(AudioControllerTest, AnEffectDiesWithWhatItHangsOn) {
    auto* pawn = newObject("Pawn");
    effect("Blow").Play(*pawn);
    EXPECT_EQ(pawn->children().size(), 1u);
    // The playing source is a child of the pawn and goes with it, so it never reaches the pool.
    Destroy(pawn);
    run(0.3f);
    EXPECT_EQ(AudioController::idleSources(), 0);
}

TEST_F(AudioControllerTest, SoundsThatShareARestLeaveTimeBetweenThem) {
    auto& source = newObject("Source")->add<AudioSource>();
    EXPECT_TRUE(effect("Greeting").Apply(source, false));
    run(1.9f);
    EXPECT_FALSE(effect("Answer").Apply(source, false));
    // That makes 2.1 s since the greeting, more than the shared rest of 2 s; the refused try did
    // not start the rest anew. The answer then begins 0.02 s ahead of its moment at 0.2 s.
    run(0.2f);
    EXPECT_TRUE(effect("Answer").Apply(source, false));
    EXPECT_NEAR(source.time(), 0.18f, 1e-4f);    // its height is heard at once
}

TEST_F(AudioControllerTest, DefinitionsChooseFadeAndVary) {
    auto& source = newObject("Source")->add<AudioSource>();
    std::set<float> lengths;
    // With two clips equally likely, 40 draws would miss one of them about once in 2^39 runs. The
    // muted clip of 1 s must not turn up.
    for (int i = 0; i < 40; ++i) {
        effect("Steps").Apply(source, false);
        lengths.insert(source.clip->length());
        EXPECT_GE(source.volume, 0.2f);
        EXPECT_LE(source.volume, 0.4f);
    }
    EXPECT_EQ(lengths, (std::set{2.f, 3.f}));

    effect("Fading").Apply(source, false)->Play().forget();
    // The fade takes the last 0.5 s of a 2 s clip, so the volume is still full at 1.5 s. At 1.85 s
    // only 0.15 s remain.
    run(1.5f);
    EXPECT_EQ(source.volume, 1);
    run(0.35f);
    EXPECT_LT(source.volume, 0.6f);
    EXPECT_GT(source.volume, 0);

    // Invalid are fades that together outlast the clip (1 + 1 > 1.5), a start and cut that leave
    // nothing, a single fade longer than the clip (2.5 > 2) and a missing clip.
    struct {
        SoundEffectClip clip;
        bool valid;
    } cases[] = {
        {SoundEffectClip::From(clip("15")), true},
        {SoundEffectClip::From(clip("15")).SetFadeIn(1, Ease::Linear).SetFadeOut(1, Ease::Linear), false},
        {SoundEffectClip::From(clip("20")).StartAt(1).Cut(1), false},
        {SoundEffectClip::From(clip("20")).SetFadeIn(2.5f, Ease::Linear), false},
        {SoundEffectClip::From(nullptr), false},
    };
    for (auto& one : cases) EXPECT_EQ(one.clip.IsValid(), one.valid);
}

TEST_F(AudioControllerTest, ASoundIsTriedOutWithOtherSettings) {
    auto* object = newObject("Player");
    object->add<AudioSource>();
    auto& player = object->add<SoundEffectPlayer>();
    auto preview = player.Preview(&effect("Blow"), [](AudioSource& source) { source.volume = 0.1f; });
    run(0.5f);
    EXPECT_EQ(preview.Clip(), "20");
    EXPECT_FLOAT_EQ(preview.Volume(), 0.1f);
    // Playback began at 0.5 s into the clip and has run for 0.5 s.
    EXPECT_NEAR(preview.Time(), 1, 0.03f);
    EXPECT_EQ(player.Preview(&effect("Blow")).Clip(), "N/A") << "one at a time";
    run(1);
    EXPECT_TRUE(preview.promise.IsFinished());
}

TEST(Sounds, EveryOneOfTheGameCanBePlayed) {
    Application application;
    library().setSource(std::make_shared<FolderSource>(ASSETS_FOLDER));
    auto& source = newObject("Source")->add<AudioSource>();
    int sounds = 0;
    // Position 7 is just after "Sounds/", so files in deeper folders are passed over.
    for (auto& path : library().source()->list())
        if (path.starts_with("Sounds/") && path.ends_with(".yaml") && path.find('/', 7) == path.npos) {
            auto& effect = library().asset<SoundEffect>(path.substr(0, path.size() - 5));
            application.step(5);    // some leave time between them
            EXPECT_TRUE(effect.Apply(source, true)) << path;
            EXPECT_TRUE(source.outputMixerGroup) << path;
            ++sounds;
        }
    // Without this the test would also pass if the list held no sounds.
    EXPECT_GT(sounds, 100);
}

}
