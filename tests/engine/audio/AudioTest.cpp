/*
 * Checks playback, mixing and decoding against a game clock that the tests step by hand, so that
 * no result hangs on real time. The fixture points the library at the real assets and gathers the
 * text of the log, where the failures are looked for. Tests that play a sound make a source, start
 * it and let run move the clock on.
 */
#include "engine/audio/AudioSource.h"

#include <gtest/gtest.h>

namespace tindlewick {

struct AudioTest : testing::Test {
    Application application;
    std::vector<std::string> log;
    std::shared_ptr<ContentSource> assets = std::make_shared<FolderSource>(ASSETS_FOLDER);
    void SetUp() override {
        library().setSource(assets);
        application.log().setSink([this](const LogLine& line) { log.push_back(line.text); });
    }
    AudioSource& source(const std::string& clip) {
        auto& source = newObject("Source")->add<AudioSource>();
        source.clip = &library().asset<AudioClip>("Sounds/Clips/" + clip);
        return source;
    }
    void run(float seconds) {
        // Rounded and not cut, so that a product just short of a whole number loses no step of 10
        // ms.
        for (int i = 0; i < int(std::lround(seconds * 100)); ++i) application.step(0.01);
    }
};

TEST_F(AudioTest, ASoundEndsByTheGamesClock) {
    auto& fire = source("press-1");
    ASSERT_GT(fire.clip->length(), 0.05f);
    fire.Play();
    EXPECT_TRUE(fire.isPlaying());
    application.step(0.01);
    // The step right after Play leaves the time at 0, so the four steps of the next run give 0.04.
    EXPECT_EQ(fire.time(), 0);
    run(0.04f);
    EXPECT_NEAR(fire.time(), 0.04f, 1e-4f);
    run(fire.clip->length());
    EXPECT_FALSE(fire.isPlaying());

    auto& loop = source("fire-loop");
    loop.loop = true;
    loop.pitch = 2;
    loop.Play();
    // At pitch 2 one pass takes half the length. Of the 1.01 seconds after it one step goes to the
    // start, and the second that is left covers two seconds of the clip.
    run(loop.clip->length() / 2 + 1.01f);
    EXPECT_TRUE(loop.isPlaying());
    EXPECT_NEAR(loop.time(), 2, 0.03f);
    loop.object().setActive(false);
    EXPECT_FALSE(loop.isPlaying());
}

TEST_F(AudioTest, GroupsAddUpInDecibels) {
    auto& mixer = library().single<AudioMixer>();
    auto groups = mixer.FindMatchingGroups("Music");
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(mixer.FindMatchingGroups("Master").front()->name(), "Master");
    EXPECT_EQ(mixer.gain(groups[0].get()), 1);
    EXPECT_TRUE(mixer.SetFloat("MusicVolume", -6.0206f));
    EXPECT_TRUE(mixer.SetFloat("MasterVolume", -6.0206f));
    // -6.0206 dB is a factor of 0.5, and the group lies under the master: 0.5 * 0.5 = 0.25.
    EXPECT_NEAR(mixer.gain(groups[0].get()), 0.25f, 1e-4f);
    EXPECT_TRUE(mixer.SetFloat("MasterVolume", -INFINITY));
    EXPECT_EQ(mixer.gain(groups[0].get()), 0);
    EXPECT_FALSE(mixer.SetFloat("NobodyVolume", 0));
}

TEST_F(AudioTest, ADamagedSoundIsNamedAndSilent) {
    // Read before the source is replaced, since the damaged file is made from its first 60 bytes.
    auto good = *assets->read("Sounds/Clips/press-1.ogg");
    library().setSource(std::make_shared<TextSource>(
        std::vector<std::pair<std::string, std::string>>{{"Short.ogg", good.substr(0, 60)}, {"Text.ogg", "no sound"}}));
    for (std::string name : {"Short", "Text", "Missing"}) {
        log.clear();
        auto& clip = library().asset<AudioClip>(name);
        EXPECT_EQ(clip.length(), 0);
        ASSERT_EQ(log.size(), 1u);
        EXPECT_NE(log[0].find(name + ".ogg"), std::string::npos) << log[0];
    }
}

TEST_F(AudioTest, WithoutADeviceTheGameSaysSoOnceAndRunsOn) {
    setenv("ALSOFT_DRIVERS", "nobody", 1);    // read when the first device is opened
    openSoundDevice();
    auto& press = source("press-1");
    for (int i = 0; i < 3; ++i) {
        press.Play();
        run(press.clip->length() + 0.05f);
        EXPECT_FALSE(press.isPlaying());
    }
    ASSERT_EQ(log.size(), 1u);
    EXPECT_NE(log[0].find("no sound device"), std::string::npos) << log[0];
}

TEST_F(AudioTest, AReaderGoesRoundWithoutAGap) {
    auto& clip = library().asset<AudioClip>("Sounds/Clips/fire-loop");
    AudioClip::Reader reader(clip);
    std::vector<std::int16_t> start, end;
    EXPECT_EQ(reader.read(start, 100, true), 100u);
    reader.seek(clip.frames() - 50);
    EXPECT_EQ(reader.read(end, 100, true), 100u);
    // The offset counts samples, so it stands for 50 frames only with one sample to a frame.
    EXPECT_TRUE(std::equal(end.begin() + 50, end.end(), start.begin()));
    reader.seek(clip.frames() - 50);
    EXPECT_EQ(reader.read(end, 100, false), 50u);
}

}
