// Takes a picture of the game without a display.
#include "tools/pictures/Picture.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Enums.h"
#include "engine/base/Files.h"
#include "engine/base/Screen.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Showing.h"
#include "engine/graphics/World.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Interface.h"
#include "game/Kit/CustomCursor.h"

#include <charconv>
#include <iostream>

namespace tindlewick::pictures {

// The map is made on first use, because pictures enter themselves from constructors that may run
// before main() and in no fixed order between files.
static std::map<std::string, const Picture*, std::less<>>& pictures() {
    static std::map<std::string, const Picture*, std::less<>> all;
    return all;
}
// Wraps the plain function in one that ignores the subject, so that take() can call both kinds
// alike. The map keeps only this object's address: it must neither move nor go before the program
// ends, and a second picture of the same name replaces the first.
Picture::Picture(std::string_view name, std::function<void()> fill, Develop develop)
    : fill([fill = std::move(fill)](const std::string&) { fill(); }), develop(std::move(develop)) {
    pictures()[std::string(name)] = this;
}
Picture::Picture(std::string_view name, std::function<void(const std::string&)> fill, glm::ivec2 size, Develop develop)
    : fill(std::move(fill)), hasSubject(true), size(size), develop(std::move(develop)) {
    pictures()[std::string(name)] = this;
}

// What the command line asks for. Once read() has returned it, the picture is set and the seconds
// are sorted and never empty.
struct Order {
    std::string name, subject;
    const Picture* picture = nullptr;
    std::filesystem::path file;
    glm::ivec2 size{0};
    std::vector<double> seconds;
    std::string language = "en-US";
    bool phone = false, pointer = false;
    int notch = 0;
    std::filesystem::path sound;
    std::optional<Quality> quality;
};

class Phone : public Platform {
    Kind kind() const override { return Kind::Android; }
};

constexpr auto usage =
    R"(tools/shot NAME FILE.png [WIDTHxHEIGHT] [--seconds S,S,…] [--language L] [--phone [--notch PIXELS]] [--pointer] [--quality Low|Medium|High] [--sound FILE.wav]
Takes a picture without a display. Several moments of the same run give FILE-1.png, FILE-2.png, …
Its names, besides all scenes and templates, as Popups/Surrender:)";

// The whole text must be the number: "12px" fails because reading stops at the p. Writing the test
// as !(value >= 0) refuses NaN along with negatives; 0 and 100000 themselves still pass.
template <class T> static T number(std::string_view text) {
    T value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !(value >= 0) || value > 100'000)
        throw std::invalid_argument(fmt::format("'{}' is no number that fits", text));
    return value;
}

// Empty parts are kept, so "1,,2" gives three and an empty text gives one. The parts point into
// the given text, which has to outlive them.
static std::vector<std::string_view> split(std::string_view text, char by) {
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = text.find(by)) != text.npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

static Order read(std::span<char*> arguments) {
    Order order;
    std::vector<std::string> plain;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        std::string argument = arguments[i];
        // Moves the loop's own index on, so that the value isn't read again as an argument of its
        // own.
        auto value = [&] {
            if (++i == arguments.size()) throw std::invalid_argument(argument + " needs a value");
            return std::string_view(arguments[i]);
        };
        if (argument == "--seconds")
            for (auto part : split(value(), ',')) order.seconds.push_back(number<double>(part));
        else if (argument == "--language") order.language = value();
        else if (argument == "--phone") order.phone = true;
        else if (argument == "--pointer") order.pointer = true;
        else if (argument == "--quality") {
            order.quality = fromName<Quality>(value());
            if (!order.quality) throw std::invalid_argument("the qualities are Low, Medium and High");
        } else if (argument == "--sound") order.sound = value();
        else if (argument == "--notch") order.notch = number<int>(value());
        else plain.push_back(argument);
    }
    if (plain.empty()) throw std::invalid_argument("a name and a file are needed");
    // A path such as Popups/Surrender is short for the picture "asset" with that path as its
    // subject.
    if (plain[0].find('/') != plain[0].npos) plain.insert(plain.begin(), "asset");
    order.name = plain[0];
    auto found = pictures().find(order.name);
    if (found == pictures().end()) throw std::invalid_argument(fmt::format("no picture is named '{}'", order.name));
    order.picture = found->second, order.size = order.picture->size;
    // Taking the subject out leaves name, file and perhaps size for either kind of picture. If
    // only one word follows the name, it goes as the subject, and the check below then misses the
    // file.
    if (order.picture->hasSubject && plain.size() > 1) order.subject = plain[1], plain.erase(plain.begin() + 1);
    if (plain.size() < 2 || plain.size() > 3) throw std::invalid_argument("a name and a file are needed");
    order.file = plain[1];
    if (plain.size() == 3) {
        auto sides = split(plain[2], 'x');
        if (sides.size() != 2) throw std::invalid_argument("a size is written as 1280x720");
        order.size = {number<int>(sides[0]), number<int>(sides[1])};
    }
    if (order.seconds.empty()) order.seconds = {0};
    // Time only runs forward in take(), so the moments have to ascend. The files are numbered in
    // that order too: "5,1" gives FILE-1 at one second.
    std::ranges::sort(order.seconds);
    return order;
}

/// What the screen shows; where nothing is drawn onto it, what the camera drew into its texture, on a clear background.
static graphics::Pixels look(const graphics::Device& device) {
    auto& application = Application::current();
    auto& cameras = application.get<World>().cameras;
    const bool hasInterface = application.find<Interface>();
    // Only a lone camera that draws into a texture, with no interface, is read from that texture;
    // everything else is read from the screen.
    if (hasInterface || cameras.size() != 1 || !cameras[0]->target()) return device.read();
    auto pixels = application.get<graphics::Showing>().read(*cameras[0]->target());
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) {
        auto* rgba = &pixels.rgba[i];    // multiplied by its cover; light that shines over nothing covers it, too
        rgba[3] = std::max({rgba[0], rgba[1], rgba[2], rgba[3]});
        // PNG wants colours that aren't multiplied by their cover: 64 under a cover of 128 becomes
        // 127. The cover is at least as large as each colour by now, so nothing exceeds 255, and a
        // cover of 0 is skipped because it can't divide.
        for (int c = 0; c < 3 && rgba[3]; ++c) rgba[c] = std::uint8_t(rgba[c] * 255 / rgba[3]);
    }
    return pixels;
}

// Shared by the whole file because TakeAside() gets no order; take() sets it before it fills the
// picture.
static bool showsPointer = false;
/// It would cover what it has just pressed.
static void leaveOutPointer() {
    if (showsPointer) return;
    // Called before each frame, since a cursor may have come into a scene since the last one.
    for (auto& scene : Application::current().get<Scenes>().loaded())
        for (auto& root : scene->roots())
            for (auto* cursor : root->findAllBelow<kit::CustomCursor>(false)) cursor->object().setActive(false);
}

// Takes an extra picture while a run is under way, at the cost of three frames of its time. The
// device's flag is put back afterwards, so the frames that follow are treated as they were before.
void TakeAside(const std::filesystem::path& file) {
    auto& application = Application::current();
    auto& device = application.get<graphics::Device>();
    const bool wasWatched = std::exchange(device.isWatched, true);
    leaveOutPointer();
    for (int frame = 0; frame < 3; ++frame) {    // some things are made in a frame and seen in the next
        device.startFrame();
        application.step(1 / 60.);
        device.show();
    }
    device.isWatched = wasWatched;
    writeFile(file, writePng(look(device)));
}

static void take(const Order& order) {
    ApplicationSettings settings;
    settings.culture = order.language;
    if (order.phone) settings.platform = std::make_shared<Phone>();
    Application application(std::move(settings));
    Entered here(&application);
    library().setSource(std::make_shared<FolderSource>("assets"));
    application.get<Screen>().size = order.size;
    application.get<Screen>().notch = {order.notch, 0, order.notch, 0};
    auto& device = application.set(std::make_shared<graphics::Device>(order.size));
    application.get<Scenes>().setActive(application.get<Scenes>().create(order.name));
    auto& languages = localization::LocalizationSettings::Instance();
    // Looked up by the first two letters, "en" for "en-US"; a language that isn't found leaves the
    // selected one as it is.
    if (auto* locale = languages.findLocale(order.language.substr(0, 2))) languages.setSelectedLocale(*locale);
    if (!order.sound.empty()) recordSound(order.sound);
    // Off while the picture is filled, which may take many frames; TakeAside() turns it on for its
    // own.
    device.isWatched = false;
    showsPointer = order.pointer;
    order.picture->fill(order.subject);
    // Comes after filling, so that the order wins over a quality set there.
    if (order.quality) application.get<World>().quality = *order.quality;

    const double begun = application.time();    // a game may have been played up to here
    constexpr double frame = 1 / 60.;
    constexpr int drawn = 3;    // some things are made in a frame and seen in the next
    for (std::size_t i = 0; i < order.seconds.size(); ++i) {
        const double moment = begun + order.seconds[i];
        // Time adds up from sixtieths and may land a hair beside the moment, so the loop ends
        // within half a frame of it; otherwise one second could take 61 frames instead of 60. A
        // moment given twice still gets a frame of its own.
        do {    // at least one frame: the first lays out
            // Only the last frames before a moment are watched: for second 1, those that start
            // later than 0.95.
            device.isWatched = application.time() > moment - drawn * frame;
            leaveOutPointer();
            device.startFrame();
            application.step(frame);
            device.show();
        } while (application.time() < moment - frame / 2);
        auto file = order.file;
        // A single moment keeps the file's name; with several, out.png becomes out-1.png,
        // out-2.png and so on.
        if (order.seconds.size() > 1)
            file.replace_filename(fmt::format("{}-{}{}", file.stem().string(), i + 1, file.extension().string()));
        auto pixels = look(device);
        writeFile(file, writePng(order.picture->develop ? order.picture->develop(std::move(pixels)) : pixels));
    }
}

// An invalid argument, wherever it is thrown while the picture is taken, prints the usage and
// gives 2. Other exceptions pass on to main(), which prints only their text and gives 1.
static int run(std::span<char*> arguments) {
    try {
        take(read(arguments));
        return 0;
    } catch (const std::invalid_argument& error) {
        std::cerr << error.what() << "\n\n" << usage;
        for (auto& [name, picture] : pictures()) std::cerr << "\n    " << name << (picture->hasSubject ? " NAME" : "");
        std::cerr << "\n";
        return 2;
    }
}

}

int main(int count, char** arguments) {
    try {
        return tindlewick::pictures::run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
