/*
 * Checks how assets and components are found by path, loaded in the background, shared, released
 * and freed. The fixture feeds the library from a few YAML texts in memory and gathers what is
 * logged. Loads are asked for first and finish during a step of the application, so the tests look
 * at their tasks before and after it. Some of the texts are wrong on purpose: one names a card
 * that doesn't exist, another a card where prices are wanted.
 */
#include "engine/scene/LazyLoadedReference.h"

#include <gtest/gtest.h>

namespace tindlewick {

class Card : public Component {
public:
    bool started = false;
    int level = 1;
    FIELDS(level)
private:
    // Runs as part of a frame, so the flag tells whether the object was handed over before or
    // after its start.
    Task<> Start() override {
        started = true;
        co_return;
    }
};
COMPONENT(Card, Component)

class Prices : public DataAsset {
public:
    int gold = 0;
    AssetReference<Card> card;
    LazyLoadedReference<Prices> next;
    FIELDS(gold, card, next)
};
DATA_ASSET(Prices, DataAsset)

/// Counts how often a file is read.
struct CountingSource : TextSource {
    using TextSource::TextSource;
    mutable std::map<std::string, int> reads;
    // Reading is const, hence the mutable counter. It also counts reads that find nothing.
    std::optional<std::string> read(const std::string& path) const override {
        ++reads[path];
        return TextSource::read(path);
    }
};

struct CatalogTest : testing::Test {
    std::vector<std::string> logged;    // outlives the application, which may still log at its end
    Application application;
    // A leads on to B, while B names a missing card and a next one of the wrong type. Row lies in
    // the same folder but isn't of type Prices.
    std::shared_ptr<CountingSource> source =
        std::make_shared<CountingSource>(std::vector<std::pair<std::string, std::string>>{
            {"Card.yaml", "!Card\nlevel: 3\n"},
            {"Prices/A.yaml", "!Prices\ngold: 7\ncard: Card\nnext: Prices/B\n"},
            {"Prices/B.yaml", "!Prices\ngold: 8\ncard: Missing\nnext: Card\n"},
            {"Prices/Row.yaml", "!Node\n"},
        });
    void SetUp() override {
        library().setSource(source);
        application.log().setSink([this](const LogLine& line) { logged.push_back(line.text); });
    }
    // For a task that has finished; the tests step the application before they call it.
    template <class T> T valueOf(const Task<T>& task) { return task.outcome()->value.value(); }
};

TEST_F(CatalogTest, ANewObjectIsHandedOverInTheFrameInWhichItStarted) {
    auto card = Instantiate(AssetReference<Card>{"Card"});
    EXPECT_FALSE(card.IsFinished());
    application.step(0.02);
    ASSERT_TRUE(card.IsFinished());
    EXPECT_TRUE(valueOf(card)->started);
    // The level comes from the file and replaces the default of 1.
    EXPECT_EQ(valueOf(card)->level, 3);
}

TEST_F(CatalogTest, WhatEverybodyReleasedIsFreedUnlessSomethingElseNamesIt) {
    AssetReference<Prices> a{"Prices/A"}, b{"Prices/B"};
    // A is asked for twice and so needs two releases, though its file is read just once.
    auto first = LoadAsset(a), second = LoadAsset(a), other = LoadAsset(b);
    application.step(0.02);
    library().asset<Prices>("Prices/B");    // named by code that never gives it back
    EXPECT_EQ(source->reads["Prices/A.yaml"], 1);
    ReleaseAsset(a);
    ReleaseAsset(b);
    UnloadUnusedAssets();
    // One of the two loads of A hasn't been given back yet, so the asset outlives this first
    // unloading.
    EXPECT_EQ(valueOf(second)->gold, 7);
    ReleaseAsset(a);
    UnloadUnusedAssets();
    // The value in the task doesn't keep the asset alive: it turns empty when A is freed. B was
    // released too, but stays because it was also named directly.
    EXPECT_FALSE(valueOf(first));
    EXPECT_TRUE(valueOf(other));
}

TEST_F(CatalogTest, AFolderIsALabel) {
    auto all = LoadAssets<Prices>("Prices");
    application.step(0.02);
    // Row is left out because of its type, without making the whole load fail.
    ASSERT_EQ(valueOf(all).size(), 2u);
    EXPECT_EQ(valueOf(all)[1]->gold, 8);
}

TEST_F(CatalogTest, ALazyReferenceLoadsOnceAndACopyLoadsByItself) {
    auto& prices = library().asset<Prices>("Prices/A");
    // The second call comes before the first has finished and joins the same load. Until then the
    // synchronous getter has nothing to give.
    auto first = prices.next.GetValue(), second = prices.next.GetValue();
    EXPECT_FALSE(prices.next.GetValueSync());
    application.step(0.02);
    EXPECT_EQ(valueOf(first), valueOf(second));
    EXPECT_EQ(prices.next.GetValueSync()->gold, 8);

    // A copy takes over what is referred to, but not the loaded state, so it has to load anew.
    auto copy = prices.next;
    EXPECT_FALSE(copy.GetValue().IsFinished());
}

TEST_F(CatalogTest, ALazyReferenceTellsTheWrongTypeFromNothing) {
    LazyLoadedReference<Prices> wrong(AssetReference<Prices>{"Card"}), missing(AssetReference<Prices>{"Nowhere"});
    // A missing file resolves to nothing and is logged, while a file of another type rejects the
    // task.
    auto none = missing.GetValue(), failed = wrong.GetValue();
    application.step(0.02);
    EXPECT_EQ(failed.outcome()->status, Outcome::Rejected);
    EXPECT_FALSE(valueOf(none));
    EXPECT_EQ(logged, std::vector<std::string>{"Nowhere can't be loaded: there is no file 'Nowhere.yaml'"});
    // The failure is remembered, so asking again is answered at once. Release forgets it, and the
    // next call starts a new load.
    EXPECT_TRUE(missing.GetValue().IsFinished());
    missing.Release();
    EXPECT_FALSE(missing.GetValue().IsFinished());
}

}
