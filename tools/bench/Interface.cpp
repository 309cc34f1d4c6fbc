// What the interface costs: cards, long lists, small changes, and frames in which only an ember glows.
#include "tools/bench/Bench.h"

#include "engine/base/InputEvents.h"
#include "engine/base/Screen.h"
#include "engine/graphics/Device.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Theme.h"
#include "game/UI/Grid/PooledGridController.h"

#include <cstdlib>
#include <new>

std::size_t tindlewick::bench::allocations = 0;
void* operator new(std::size_t size) {
    ++tindlewick::bench::allocations;
    if (auto* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace tindlewick::bench {

class Entry : public grid::PooledElement<int> {
public:
    const int& data() const override { return _entry; }
    void setData(const int& entry) override {
        _entry = entry;
        find<Text>()->setText(std::to_string(entry));
    }

private:
    int _entry = -1;
};
COMPONENT(grid::PooledElement<int>, Component)
COMPONENT(Entry, grid::PooledElement<int>)
class EntryList : public grid::PooledGridController<int, Entry> {};
COMPONENT(EntryList::Grid, grid::PooledScrollRectController)
COMPONENT(EntryList, EntryList::Grid)

namespace {

std::string nameOf(int i) { return fmt::format("Mirabel {}", i); }

/// Opens the theme with pages of its own, and a device to draw on.
struct Page {
    Application application;
    Entered here{&application};
    Page(std::vector<std::pair<std::string, std::string>> files) {
        openAssets();
        library().setSource(std::make_shared<TextSource>(std::move(files), std::make_shared<FolderSource>("assets")));
    }
};

}

BENCH("1,000 cards with names and numbers, by a copy of them and bare letters", 2) {
    Page page({{"Canvas.yaml", "!Canvas"}, {"Card.yaml", R"(!Image
sprite: Raised
size: 300 80
Icon: !Image {sprite: hood, anchor: left, size: 40}
Name: !Text {style: Name, anchor: topLeft, at: 50 0, text: ''}
Value: !Text {style: Value, anchor: bottomLeft, at: 50 0, text: ''}
)"}});
    auto& card = library().get("Card");
    auto& canvas = *Instantiate(library().get("Canvas"));
    auto& application = page.application;
    auto make = [&](bool isFilled) {
        auto* cards = newObject("Cards", &canvas);
        cards->add<Rect>();
        for (int i = 0; i < 1000; ++i) {
            auto* one = Instantiate(card, cards);
            if (!isFilled) continue;
            one->child("Name")->find<Text>()->setText(nameOf(i));
            one->child("Value")->find<Text>()->setText(std::to_string(i));
        }
        if (isFilled) Interface::current().layOut();
        Destroy(cards);
        return cards;
    };
    auto& name = Theme::current().font(FontFace::Title);
    auto& value = Theme::current().font(FontFace::Emphasis);
    std::vector<Glyph> glyphs;
    return ratio(
        [&] {
            make(true);
            application.step(0.01);
        },
        [&] {
            make(false);
            application.step(0.01);
            for (int i = 0; i < 1000; ++i) {
                glyphs.clear();
                float pen = 0;
                name.shape(nameOf(i), glyphs, pen);
                value.shape(std::to_string(i), glyphs, pen);
            }
        });
}

BENCH("a list of 10,000 entries, by one of 100: to build it and to scroll a page", 1.1) {
    Page page({{"Row.yaml", "!Text+Entry {style: Value, size: 380 60, text: ''}"}, {"List.yaml", R"(!Canvas
List: !ScrollView+EntryList {size: 1200 900, scrollRect: List, template: Row, Content: !Rect {anchor: fillTop}}
)"}});
    auto& application = page.application;
    auto& list = *Instantiate(library().get("List"))->findBelow<EntryList>();
    auto show = [&](int count) {
        std::vector<int> entries;
        for (int i = 0; i < count; ++i) entries.push_back(i);
        return [&, entries] {
            list.Initialize(entries);
            application.step(0.01);
            list.find<ScrollView>()->setOffset({0, 900});
            application.step(0.01);
        };
    };
    return ratio(show(10'000), show(100));
}

// ---- whole screens -----------------------------------------------------------------------------------------------
namespace {

/// A screen after its first second, when all that is to be remembered is.
struct Screenful {
    Application application;
    Entered here{&application};
    graphics::Device& device = application.set(std::make_shared<graphics::Device>(glm::ivec2(2400, 1080)));
    explicit Screenful(const char* path) {
        application.get<Screen>().isTouch = true;
        openAssets();
        Instantiate(library().get(path));
        run();
    }
    void run() {
        for (int i = 0; i < 60; ++i) {
            device.startFrame();
            application.step(1 / 60.);
        }
    }
    double drawCalls() { return Interface::current().drawCalls(); }
    double allocated() {
        auto before = allocations;
        run();
        return double(allocations - before);
    }
};

}

BENCH("draw calls of the kit", 8) { return Screenful("Kit/Showcase").drawCalls(); }
BENCH("draw calls of the settings", 8) { return Screenful("Settings/SettingsPanel").drawCalls(); }
BENCH("allocations in a second of the kit, with ember and glow", 0) { return Screenful("Kit/Showcase").allocated(); }
BENCH("allocations in a second of the settings", 0) { return Screenful("Settings/SettingsPanel").allocated(); }

}
