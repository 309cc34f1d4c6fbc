// What everything stands on: flows, events, tweens, records, objects.
#include "tools/bench/Bench.h"

#include "engine/base/Flow.h"
#include "engine/base/Json.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Rect.h"
#include "protocol/ItemRecords.h"

#include <boost/json.hpp>
#include <malloc.h>

namespace tindlewick::bench {

// Overrides nothing, so a frame full of these shows what their mere presence costs.
class Idle : public Component {};
COMPONENT(Idle, Component)

namespace {

constexpr int many = 1000, calls = 100'000;    // long enough to be measured well
int sum = 0;

// The unit that flows and events are measured by. noinline keeps it a real call, and the empty asm
// makes the compiler write sum each time; without them the loop in plainCalls could shrink to a
// single addition, and the ratios would mean nothing.
[[gnu::noinline]] void plainCall(int i) {
    sum += i;
    asm volatile("" ::: "memory");
}
void plainCalls() {
    for (int i = 0; i < calls; ++i) plainCall(i);
}
Task<int> atOnce(int i) {
    plainCall(i);
    co_return i;
}

}

BENCH("a flow that ends at once, by a plain call", 16) {
    Application application;
    return ratio(
        [] {
            for (int i = 0; i < calls; ++i) atOnce(i).forget();
        },
        plainCalls);
}

BENCH("awaiting something finished, by a plain call", 4) {
    Application application;
    auto waits = [](Task<int> finished) -> Task<> {
        // One finished task is awaited 100,000 times, so no flow is made inside the loop, and the
        // one that waits itself costs hardly counts.
        for (int i = 0; i < calls; ++i) plainCall(co_await finished);
    };
    auto finished = atOnce(1);
    return ratio([&] { waits(finished).forget(); }, plainCalls);
}

BENCH("an event with 10 handlers, by as many functions", 1.3) {
    Application application;
    auto owner = Create<Object>();
    Event<int> event;
    std::vector<std::function<void(int)>> functions;
    auto handle = [](int value) {    // even a small one calls a few others
        // With 10 handlers that makes 40 plain calls for an event on both sides; handing it out
        // may add 30 percent to them.
        for (int i = 0; i < 4; ++i) plainCall(value + i);
    };
    for (int i = 0; i < 10; ++i) {
        event.add(owner.get(), [=](int value) { handle(value + i); });
        functions.emplace_back([=](int value) { handle(value + i); });
    }
    return ratio(
        [&] {
            for (int i = 0; i < calls; ++i) event(i);
        },
        [&] {
            for (int i = 0; i < calls; ++i)
                for (auto& function : functions) function(i);
        });
}

BENCH("1,000 tweens, by a loop over as many functions", 2) {
    Application application;
    // Gets its full size now and must not grow: the tweens and functions below keep references to
    // its elements.
    std::vector<float> values(many);
    std::vector<std::function<void(float)>> functions;
    for (auto& value : values) {
        // At 0.01 a step it would take 100 million steps to end a tween, so all of them stay at
        // work while they are measured.
        tweenTo([&] { return value; }, [&](float now) { value = now; }, 1.f, 1e6f).ease(Ease::OutQuad);
        functions.emplace_back([&](float now) { value = now; });
    }
    float time = 0;
    return ratio([&] { application.step(0.01); },
                 [&] {
                     time += 0.01f;
                     for (auto& function : functions) function(eased(Ease::OutQuad, time / 1e6f));
                 });
}

BENCH("1,000 cards of 4 nodes, by allocating and filling as many blocks of the same sizes", 4) {
    Application application;
    openAssets();
    library().setSource(std::make_shared<TextSource>(
        std::vector<std::pair<std::string, std::string>>{{"Canvas.yaml", "!Canvas"}, {"Card.yaml", R"(!Image
sprite: Raised
size: 300 80
Icon: !Image {sprite: hood, anchor: left, size: 40}
Name: !Text {style: Name, anchor: topLeft, at: 50 0, text: Mirabel}
Value: !Text {style: Value, anchor: bottomLeft, at: 50 0, text: 12}
)"}},
        std::make_shared<FolderSource>("assets")));
    auto& card = library().get("Card");
    auto& canvas = *Instantiate(library().get("Canvas"));
    SceneObject* cards = nullptr;
    auto make = [&] {
        cards = newObject("Cards", &canvas);
        cards->add<Rect>();
        for (int i = 0; i < many; ++i) Instantiate(card, cards);
    };
    auto clear = [&] {
        Destroy(cards);
        application.step(0.01);
    };
    std::vector<std::size_t> sizes;
    // One build is written down, then fill asks for blocks of just these sizes. The pointer is
    // cleared before clear() so that only the building is recorded.
    blockSizes = &sizes;
    make();
    blockSizes = nullptr;
    clear();

    std::vector<std::unique_ptr<char[]>> blocks;
    auto fill = [&] {
        // Writing to each block makes the system provide its memory, as filling a card would.
        for (auto size : sizes) std::memset(blocks.emplace_back(new char[size]).get(), 1, size);
    };
    auto free = [&] { blocks.clear(); };
    // ratio has one tidy for both sides, but here each needs its own. So both are measured twice
    // by hand, and the better time of each counts.
    const double first = measure(make, clear), against = measure(fill, free);
    return std::min(first, measure(make, clear)) / std::min(against, measure(fill, free));
}

BENCH("30,000 items from JSON into records, by the bare parser", 2) {
    std::vector<wire::NakamaItem> items(30'000);
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i].nft = fmt::format("item-{}", i);
        items[i].owner = "Mirabel";
    }
    const auto page = toJson(items);
    return ratio([&] { fromJson<std::vector<wire::NakamaItem>>(page); },
                 [&] {
                     // Frees nothing singly and lets go of everything at the end of the call, so
                     // the parser is compared at its quickest.
                     boost::json::monotonic_resource pool;
                     boost::json::parse(page, &pool);
                 });
}

namespace {
/// A scene in which nothing happens.
struct Sleeping {
    explicit Sleeping(int components) {
        Entered here(&application);
        openAssets();
        for (int i = 0; i < components; ++i) newObject("Idle")->add<Idle>();
        // The first 100 frames pass before anything is measured, so what is only done once doesn't
        // count. The benchmark that allows no allocation at all depends on it.
        run();
    }
    void run() {
        for (int i = 0; i < 100; ++i) application.step(0.01);
    }
    Application application;
};
}

BENCH("a frame with 10,000 idle components, by one with 10", 1.1) {
    Sleeping crowd(10'000), few(10);
    return ratio([&] { crowd.run(); }, [&] { few.run(); });
}

BENCH("allocations in 100 frames with 10,000 idle components", 0) {
    Sleeping crowd(10'000);
    const auto before = allocations;
    crowd.run();
    return double(allocations - before);
}

BENCH("kB of memory for an application without window and scenes", 10) {
    constexpr int count = 100;
    std::vector<std::unique_ptr<Application>> running;
    const auto before = mallinfo2().uordblks;
    // Each application stays in the vector until memory is read again. 512,000 bytes more for the
    // 100 would give 5 kB.
    for (int i = 0; i < count; ++i) running.emplace_back(std::make_unique<Application>())->step(0.01);
    return double(mallinfo2().uordblks - before) / count / 1024;
}

}
