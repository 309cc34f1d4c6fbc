// What the interface costs: cards, long lists, small changes, and frames in which only an ember glows.
#include "tools/bench/Bench.h"

#include "engine/base/InputEvents.h"
#include "engine/base/Screen.h"
#include "engine/graphics/Device.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Theme.h"
#include "game/Kit/Items/ItemGridController.h"

#include <cstdlib>
#include <hb.h>
#include <new>

std::size_t tindlewick::bench::allocations = 0;
std::vector<std::size_t>* tindlewick::bench::blockSizes = nullptr;
// Replaces the operator for the whole program. The standard new[] calls it too, so arrays are
// counted; what calls malloc directly is not.
void* operator new(std::size_t size) {
    ++tindlewick::bench::allocations;
    // The pointer is taken away while the size is added: if push_back has to grow the list, it
    // comes back in here, finds null and records nothing. Otherwise the list would be changed in
    // the middle of its own growth.
    if (auto* sizes = std::exchange(tindlewick::bench::blockSizes, nullptr)) {    // the list may grow meanwhile
        sizes->push_back(size);
        tindlewick::bench::blockSizes = sizes;
    }
    if (auto* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Both forms of delete have to go with the malloc above, since the operators are replaced as a
// set.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace tindlewick::bench {

class Entry : public kit::PooledElement<int> {
public:
    const int& data() const override { return _entry; }
    void setData(const int& entry) override {
        _entry = entry;
        find<Text>()->setText(std::to_string(entry));
    }

private:
    // No entry yet; the lists below count from 0.
    int _entry = -1;
};
COMPONENT(kit::PooledElement<int>, Component)
COMPONENT(Entry, kit::PooledElement<int>)
class EntryList : public kit::PooledGridController<int, Entry> {};
COMPONENT(EntryList::Grid, kit::PooledScrollRectController)
COMPONENT(EntryList, EntryList::Grid)

namespace {

std::string nameOf(int i) { return fmt::format("Mirabel {}", i); }

/// Opens the theme with pages of its own, and a device to draw on.
struct Page {
    Application application;
    // Declared after the application, so it is entered before the constructor's body opens the
    // assets, and left before the application is destroyed.
    Entered here{&application};
    Page(std::vector<std::pair<std::string, std::string>> files) {
        openAssets();
        library().setSource(std::make_shared<TextSource>(std::move(files), std::make_shared<FolderSource>("assets")));
    }
};

}

/// Letters as HarfBuzz alone sets them, without a word about fonts, languages or lines.
class BareLetters {
public:
    // The blob only points into _file and doesn't copy it, so the string must stay unchanged for
    // as long as the font is used. As a member it outlives the destructor's body, in which the
    // font goes.
    explicit BareLetters(const std::string& file) : _file(*library().source()->read("Baked/" + file + ".ttf")) {
        auto* blob = hb_blob_create(_file.data(), unsigned(_file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
        auto* face = hb_face_create(blob, 0);
        _font = hb_font_create(face);
        // HarfBuzz counts references: the font holds the face and the face holds the blob, so only
        // our own claims are given up here.
        hb_face_destroy(face);
        hb_blob_destroy(blob);
    }
    ~BareLetters() {
        hb_buffer_destroy(_buffer);
        hb_font_destroy(_font);
    }
    void shape(const std::string& text) {
        hb_buffer_clear_contents(_buffer);
        hb_buffer_add_utf8(_buffer, text.data(), int(text.size()), 0, -1);
        // Clearing the buffer also drops direction, script and language, and hb_shape needs a
        // direction, so they are guessed anew for each text.
        hb_buffer_guess_segment_properties(_buffer);
        hb_shape(_font, _buffer, nullptr, 0);
    }

private:
    std::string _file;
    hb_font_t* _font;
    hb_buffer_t* _buffer = hb_buffer_create();
};

BENCH("1,000 cards with names and numbers, laid out, by a copy of them and bare letters", 2) {
    Page page({{"Canvas.yaml", "!Canvas"}, {"Card.yaml", R"(!Image
sprite: Raised
size: 300 80
Icon: !Image {sprite: hood, anchor: left, size: 40}
Name: !Text {style: Name, anchor: topLeft, at: 50 0, text: ''}
Value: !Text {style: Value, anchor: bottomLeft, at: 50 0, text: ''}
)"}});
    auto& card = library().get("Card");
    auto& canvas = *Instantiate(library().get("Canvas"));
    SceneObject* cards = nullptr;
    // Both sides make the same 1,000 cards by this, so they differ only in fill and in the layout
    // after it.
    auto copy = [&](auto&& fill) {
        cards = newObject("Cards", &canvas);
        cards->add<Rect>();
        for (int i = 0; i < 1000; ++i) fill(*Instantiate(card, cards), i);
    };
    auto clear = [&] {
        Destroy(cards);
        page.application.step(0.01);
    };
    BareLetters name("grenze-600-latin"), value("alegreya-sans-800-latin");
    auto full = [&] {
        copy([](SceneObject& one, int i) {
            one.child("Name")->find<Text>()->setText(nameOf(i));
            one.child("Value")->find<Text>()->setText(std::to_string(i));
        });
        // Laid out by hand, within the measured time; otherwise it would be left to the step in
        // clear, which isn't counted.
        Interface::current().layOut();
    };
    auto bare = [&] {
        copy([&](SceneObject&, int i) {
            name.shape(nameOf(i));
            value.shape(std::to_string(i));
        });
    };
    return ratio(full, bare, clear);
}

// ---- long lists --------------------------------------------------------------------------------------------------
namespace {

// The base is built first, so the library already knows List and Row when the list is looked up.
// Each change is followed by one step, so that a measured call includes the frame that shows it.
struct ListPage : Page {
    EntryList* list;
    ListPage()
        : Page({{"Row.yaml", "!Text+Entry {style: Value, size: 380 60, text: ''}"}, {"List.yaml", R"(!Canvas
List: !ScrollView+EntryList {size: 1200 900, scrollRect: List, template: Row, Content: !Rect {anchor: fillTop}}
)"}}),
          list(Instantiate(library().get("List"))->findBelow<EntryList>()) {}
    void show(const std::vector<int>& entries) {
        list->Initialize(entries);
        application.step(0.01);
    }
    void scrollTo(float offset) {
        list->find<ScrollView>()->setOffset({0, offset});
        application.step(0.01);
    }
    std::size_t widgets() { return list->object().findAllBelow<Rect>(true).size(); }
    static std::vector<int> numbers(int count) {
        std::vector<int> all(std::size_t(count), 0);
        for (int i = 0; i < count; ++i) all[std::size_t(i)] = i;
        return all;
    }
    // Made once with the page, so that filling them is no part of a measurement.
    const std::vector<int> many = numbers(10'000), few = numbers(100);
};

}

// Both views are 900 high and their rows 60, so some 15 rows fit, however many entries there are.
// The limit of 1 lets the long list have no widget more than the short one.
BENCH("widgets of a list of 10,000 entries, by one of 100", 1) {
    ListPage few, many;
    auto count = [](ListPage& page, const std::vector<int>& entries) {
        // Two pages exist at once, and the one made last is current. Each has to be entered again
        // before it is used.
        Entered here(&page.application);
        page.show(entries);
        // Counts only after scrolling by a whole view, so rows that were added instead of used
        // again would show.
        page.scrollTo(900);
        return double(page.widgets());
    };
    return count(many, many.many) / count(few, few.few);
}
BENCH("a list of 10,000 entries is built, by one of 100", 1.1) {
    ListPage page;
    return ratio([&] { page.show(page.many); }, [&] { page.show(page.few); });
}
BENCH("a list of 10,000 entries scrolls a page and back, by one of 100", 1.1) {
    ListPage few, many;
    auto scroll = [](ListPage& page) {
        return [&page] {
            Entered here(&page.application);
            page.scrollTo(900);
            // Back at the top, so that each call starts where the last one did.
            page.scrollTo(0);
        };
    };
    // Both lists are filled before the clock runs, which leaves only the scrolling to be measured.
    for (auto [page, entries] : {std::pair(&few, &few.few), std::pair(&many, &many.many)}) {
        Entered here(&page->application);
        page->show(*entries);
    }
    return ratio(scroll(many), scroll(few));
}

BENCH("a full list whose amounts have a shadow, by one without", 1.3) {
    auto frame = [](const char* style) {
        std::string screen = "!Canvas\nCards: !Grid\n  columns: 8\n";
        // 48 cards in 8 columns make 6 rows, with amounts from 100 to 147. Only the style of the
        // amount differs between the two screens. Doubled braces are how fmt writes a single one.
        for (int i = 0; i < 48; ++i)
            screen += fmt::format("  Card{}: !Image {{sprite: RareItem, size: 128, Icon: !Image {{sprite: "
                                  "Products/gem-rare, size: 100}}, Edge: !Image {{sprite: ItemEdge, anchor: fill}}, "
                                  "Amount: !Text {{style: {}, anchor: bottomRight, text: '{}'}}}}\n",
                                  i, style, 100 + i);
        Page page({{"Full.yaml", screen}});
        auto& device = page.application.set(std::make_shared<graphics::Device>(glm::ivec2(480, 216)));
        Instantiate(library().get("Full"));
        return measure(
            [&] {
                device.startFrame();
                page.application.step(1 / 60.);
            },
            [] {}, std::chrono::milliseconds(100));
    };
    // Each style is measured twice, on a new page each time, and the better one counts, so that a
    // slow moment of the machine doesn't decide the ratio.
    const double shaded = frame("Amount"), plain = frame("Value");
    return std::min(shaded, frame("Amount")) / std::min(plain, frame("Value"));
}

// ---- small changes -----------------------------------------------------------------------------------------------
namespace {

/// How many rectangles are placed again when one label among 2,000 widgets gets another text.
double placedFor(const char* text) {
    Page page({{"Row.yaml", R"(!Row
spacing: 12
Icon: !Image {sprite: hood, size: 40}
Name: !Text {style: Name, text: Mirabel}
Value: !Text {style: Value, text: '1,000'}
)"},
               {"Page.yaml", "!Canvas {Fixed: !Column {size: 1200 40000, Lines: !Column {}}}"}});
    auto& lines = *Instantiate(library().get("Page"))->at("Fixed/Lines");
    // A row with its icon, name and value is 4 widgets, so 500 rows make the 2,000.
    for (int i = 0; i < 500; ++i) Instantiate(library().get("Row"), &lines);
    // The first layout places everything and has to be over before the count is read. laidOut only
    // ever serves here as a difference.
    page.application.step(0.01);
    auto before = Interface::current().laidOut();
    lines.children()[250]->child("Value")->find<Text>()->setText(text);
    page.application.step(0.01);
    return double(Interface::current().laidOut() - before);
}

}

// The text goes from 1,000 to 1,001, with as many letters as before.
BENCH("widgets laid out when one label among 2,000 changes and its size stays: itself", 1) {
    return placedFor("1,001");
}
// The four are Value, its Row, Lines and Fixed. Fixed keeps its 1200 by 40000 whatever it
// contains, so the change must not go on to the canvas.
BENCH("widgets laid out when it grows: itself, its row, the list, the page of fixed size", 4) {
    return placedFor("1,000,000");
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
        application.get<InputEvents>().add({.kind = InputEvent::Kind::PointerMove, .position = {1500, 540}});
        run();
    }
    void run() {
        // 60 frames of a sixtieth make the second that the benchmarks speak of. The constructor
        // runs one before anything is read, so allocated() measures the second one, and with a
        // limit of 0 a single allocation is too many.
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
BENCH("draw calls of the settings", 3) { return Screenful("Settings/SettingsPanel").drawCalls(); }
BENCH("allocations in a second of the kit, with ember and glow", 0) { return Screenful("Kit/Showcase").allocated(); }
BENCH("allocations in a second of the settings", 0) { return Screenful("Settings/SettingsPanel").allocated(); }

BENCH("a list that gets 5,000 items and scrolls a page, by one that gets 50", 1.1) {
    Page page({std::pair("List.yaml", "!Canvas\nList: !Kit/ItemGrid {size: 1200 900}")});
    library().single<communication::CommunicationSubsystem>().Setup();
    library().single<config::ConfigSubsystem>().Setup();
    library().single<items::ItemSubsystem>().Setup();
    auto& list = *Instantiate(library().get("List"))->findBelow<items::ItemGridController>();
    auto views = [](int count) {
        items::ItemViews views;
        for (int i = 0; i < count; ++i)
            views.push_back(Create<items::ItemView>(
                items::Item{items::ItemType::From(items::NftType::ArcherWeaponEpic1, items::Level::Three),
                            {.id = fmt::format("bow-{}", i), .quality = 100}}));
        return views;
    };
    // Opens the protected data() of the grid. No Reach is ever made: the using only gives the name
    // public access, and the member pointer still belongs to the base, so it can be called on a
    // plain list.
    struct Reach : items::ItemGridController {
        using ItemGridController::data;
    };
    auto many = views(5000), few = views(50);
    auto show = [&](items::ItemViews& views) {
        list.Initialize(std::move(views));
        page.application.step(0.01);
        list.findBelow<ScrollView>()->setOffset({0, 900});
        page.application.step(0.01);
        // Initialize was given the views by move, so they are fetched back from the list. Without
        // this the next call would show only what the move left behind, and copying them instead
        // would add the cost of 5,000 entries to the measurement.
        std::swap(views, (list.*&Reach::data)());    // for the next turn
    };
    return ratio([&] { show(many); }, [&] { show(few); });
}

}
