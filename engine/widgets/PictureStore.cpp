/*
 * Loads pictures, shrinks or enlarges them on the processor and hands out where they lie: in one
 * shared texture filled shelf by shelf, or in a texture of their own. place() looks among the
 * large ones first, then among the small ones by path and width, and calls load() when neither
 * knows the picture. load() turns to shelfFor() for room; when there is none it either makes a
 * separate texture or sets _isFull, which lets the next clear() double the shared texture. clear()
 * and makeRoom() drop entries, so references from place() last no longer than these.
 */
#include "engine/widgets/PictureStore.h"

#include "engine/base/Application.h"
#include "engine/graphics/Texture.h"

namespace tindlewick {
namespace {

using graphics::Pixels;

// Clear pixels would bleed their colour into the edges.
void multiplyByOpacity(Pixels& pixels) {
    // Adding 127 before the division rounds to the nearest: 200 at opacity 128 gives 25727 / 255 =
    // 100.
    for (std::size_t at = 0; at < pixels.rgba.size(); at += 4)
        for (int i = 0; i < 3; ++i)
            pixels.rgba[at + i] = std::uint8_t((pixels.rgba[at + i] * pixels.rgba[at + 3] + 127) / 255);
}

// Every pixel is the mean of what it covers: first across, then down. Where it covers less than one, a curve through
// the four nearest keeps edges sharp.
Pixels resized(const Pixels& from, glm::ivec2 size) {
    struct Share {
        int first;
        std::vector<float> weights;
    };
    // For each target pixel, the first source pixel it reads and the weight of that one and those
    // after it. The weights sum to one, so brightness stays.
    auto shares = [](int from, int to) {
        std::vector<Share> all;
        for (int i = 0; i < to; ++i) {
            float start = float(i) * float(from) / float(to), end = float(i + 1) * float(from) / float(to);
            if (from < to && from >= 4) {
                // Pixel centres lie at halves, hence the 0.5. Going from 4 to 8 pixels, target 0
                // lands at -0.25, so `before` is -2 and t is 0.75.
                const float at = (start + end) / 2 - 0.5f, t = at - std::floor(at);
                const int before = int(std::floor(at)) - 1;
                Share share{std::clamp(before, 0, from - 4), std::vector<float>(4)};
                const float curve[] = {((2 - t) * t - 1) * t / 2, ((3 * t - 5) * t * t + 2) / 2,
                                       ((4 - 3 * t) * t + 1) * t / 2, (t - 1) * t * t / 2};
                // Taps beyond the border add their weight to the border pixel: taps -2, -1, 0 and
                // 1 go to 0, 0, 0 and 1. So the passes below never read outside.
                for (int tap = 0; tap < 4; ++tap)
                    share.weights[std::size_t(std::clamp(before + tap - share.first, 0, 3))] += curve[tap];
                all.push_back(std::move(share));
                continue;
            }
            // From 5 to 2 pixels, the first target covers 0 to 2.5 with weights 0.4, 0.4 and 0.2,
            // the second begins at pixel 2 with 0.2, 0.4 and 0.4.
            Share share{std::min(int(start), from - 1), {}};
            // The small allowance keeps a rounding error in `end` from adding one more pixel with
            // next to no weight.
            for (int at = share.first; at < from && float(at) < end - 1e-4f; ++at)
                share.weights.push_back((std::min(end, float(at + 1)) - std::max(start, float(at))) / (end - start));
            // Fewer than four pixels are too few for the curve, so an enlarged picture repeats the
            // nearest one.
            if (from < to) share.weights = {1};
            all.push_back(std::move(share));
        }
        return all;
    };
    // Both passes read and write along the rows, all colours at once: lists bring many pictures in one frame.
    const auto width = std::size_t(size.x) * 4;
    // The first pass has the new width but still the old height; the second brings it to the new
    // height.
    std::vector<float> rows(width * std::size_t(from.size.y)), line(width);
    auto across = shares(from.size.x, size.x), down = shares(from.size.y, size.y);
    for (std::size_t y = 0; y < std::size_t(from.size.y); ++y)
        for (std::size_t x = 0; x < std::size_t(size.x); ++x) {
            auto* pixel = &from.rgba[(y * std::size_t(from.size.x) + std::size_t(across[x].first)) * 4];
            float sum[4] = {};
            for (float weight : across[x].weights) {
                for (int i = 0; i < 4; ++i) sum[i] += float(pixel[i]) * weight;
                pixel += 4;
            }
            std::ranges::copy(sum, &rows[y * width + x * 4]);
        }
    Pixels result{size, std::vector<std::uint8_t>(width * std::size_t(size.y))};
    for (std::size_t y = 0; y < std::size_t(size.y); ++y) {
        std::ranges::fill(line, 0.f);
        auto* row = &rows[std::size_t(down[y].first) * width];
        for (float weight : down[y].weights) {
            for (std::size_t x = 0; x < width; ++x) line[x] += row[x] * weight;
            row += width;
        }
        for (std::size_t x = 0; x < width; ++x)
            result.rgba[y * width + x] = std::uint8_t(std::clamp(line[x], 0.f, 255.f) + 0.5f);
    }
    return result;
}

// What lay there before would show as a line beside whatever stands between two pixels.
Pixels withClearEdge(const Pixels& from) {
    // One pixel on each side. The vector starts as zeros, so copying the picture to row 1, column
    // 1 leaves a clear frame around it.
    const glm::ivec2 size = from.size + 2;
    Pixels result{size, std::vector<std::uint8_t>(std::size_t(size.x) * std::size_t(size.y) * 4)};
    const auto row = std::size_t(from.size.x) * 4;
    for (std::size_t y = 0; y < std::size_t(from.size.y); ++y)
        std::copy_n(&from.rgba[y * row], row, &result.rgba[((y + 1) * std::size_t(size.x) + 1) * 4]);
    return result;
}

// Leaves the new texture bound to the store's unit. With `detailed` the smaller copies have to be
// generated after the upload, since the filter chosen below reads them.
GLuint makeTexture(int width, int height, const void* pixels, bool detailed) {
    GLuint texture;
    glGenTextures(1, &texture);
    glActiveTexture(GL_TEXTURE0 + PictureStore::unit);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    if (detailed) glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, detailed ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

// Each halving is one step: 1024 pixels shown at 256 give 2 - 0.5 = 1.5, which leans to the
// sharper copy. Enlarged pictures stay at 0.
float detailAt(float width, float shown) { return std::max(0.f, std::log2(width / std::max(shown, 1.f)) - 0.5f); }

}

PictureStore::PictureStore() { make(); }

void PictureStore::make() {
    std::vector<std::uint8_t> clear(std::size_t(side) * _height * 4);
    _texture = makeTexture(side, _height, clear.data(), false);
}

PictureStore::~PictureStore() {
    // Without the context bound there is nothing that GL calls could reach, so the textures aren't
    // deleted here.
    if (!_context.isBound()) return;
    // clear() may put another texture into _texture, so that one is deleted afterwards.
    clear();
    glDeleteTextures(1, &_texture);
}

// Keys are addresses of texts, not their contents: equal text at another address is loaded again.
const PictureStore::Place& PictureStore::place(const std::string& path, float pixelWidth) {
    const auto frame = Application::current().frame();
    if (auto large = _large.find(&path); large != _large.end()) {
        large->second.seen = frame;
        // There is one entry per path whatever the width, so a reference from an earlier call sees
        // this new detail too.
        large->second.place.detail = detailAt(large->second.width, pixelWidth);    // the same face is small elsewhere
        return large->second.place;
    }
    int width = std::max(1, int(std::lround(pixelWidth)));
    auto known = _places.find({&path, width});
    if (known != _places.end()) return known->second;
    const auto before = _largeBytes;
    auto place = load(path, width);
    // A place without size, from a full texture, is kept here as well and answers for this key
    // until clear().
    if (place.texture == _texture) return _places[{&path, width}] = place;
    // load() passes the file's width in `detail`; it goes into Large::width before the real detail
    // replaces it.
    auto& large = _large[&path] = {place, place.detail, _largeBytes - before, frame};
    large.place.detail = detailAt(large.width, pixelWidth);
    // The new entry was seen in this frame, so it can't be the one removed and the reference stays
    // good.
    makeRoom();
    return large.place;
}

// What this frame or the last one shows stays, however much that is.
void PictureStore::makeRoom() {
    while (_largeBytes > mostLargeBytes) {
        auto oldest = std::ranges::min_element(_large, {}, [](auto& each) { return each.second.seen; });
        // In frame 10, what was seen in 9 stays and what was seen in 8 may go. If even the oldest
        // is that recent, the limit is exceeded.
        if (oldest->second.seen + 1 >= Application::current().frame()) return;
        glDeleteTextures(1, &oldest->second.place.texture);
        _largeBytes -= oldest->second.bytes;
        _large.erase(oldest);
    }
}

PictureStore::Place PictureStore::load(const std::string& path, int width) {
    auto pixels = loadPicture(path);
    multiplyByOpacity(pixels);
    // The height follows from the file's proportions: 300 x 400 at width 90 becomes 120 high, and
    // never less than 1.
    int height = std::max(1, int(std::lround(float(width) * float(pixels.size.y) / float(pixels.size.x))));
    auto* shelf = width > largest || height > largest ? nullptr : shelfFor({width + edge, height + edge});
    const bool isAnew = _begun == Application::current().frame();    // and still there is too little room
    if (!shelf && (width > largest || height > largest || isAnew)) {
        // Each smaller copy has a quarter of the pixels of the one before, which adds up to about
        // a third more.
        _largeBytes += pixels.rgba.size() * 4 / 3;    // with its smaller copies
        return {makeTexture(pixels.size.x, pixels.size.y, pixels.rgba.data(), true),
                0,
                0,
                1,
                1,
                float(pixels.size.x)};    // until it is known how large it is shown
    }

    if (!shelf) {
        _isFull = true;
        return {_texture};
    }
    pixels = withClearEdge(resized(pixels, {width, height}));
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, _texture);
    // Frames of neighbours overlap by a pixel: at left 1 a picture 100 wide writes columns 0 to
    // 101, and the next, at left 102, starts writing at 101.
    glTexSubImage2D(GL_TEXTURE_2D, 0, shelf->left - edge, shelf->top - edge, pixels.size.x, pixels.size.y, GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels.rgba.data());
    Place place{_texture,
                float(shelf->left) / side,
                float(shelf->top) / float(_height),
                float(width) / side,
                float(height) / float(_height),
                0};
    shelf->left += width + edge;
    return place;
}

// The lowest one that is high enough. Where that would waste much, a new one is begun, as long as there is room.
PictureStore::Shelf* PictureStore::shelfFor(glm::ivec2 size) {
    Shelf* best = nullptr;
    for (auto& shelf : _shelves)
        if (shelf.height >= size.y && shelf.left + size.x <= side && (!best || shelf.height < best->height))
            best = &shelf;
    // For a height of 80, a shelf of up to 100 is taken; a higher one serves only when no new
    // shelf fits.
    if (best && best->height <= size.y * 5 / 4) return best;
    const int top = _shelves.empty() ? edge : _shelves.back().top + _shelves.back().height;
    if (top + size.y > _height) return best;
    // The pointer holds until the next shelf is added, since the vector may move.
    return &_shelves.emplace_back(Shelf{top, size.y});
}

void PictureStore::clear() {
    for (auto& [path, large] : _large) glDeleteTextures(1, &large.place.texture);
    _large.clear();
    _largeBytes = 0;
    _places.clear();
    _shelves.clear();
    // For the rest of this frame, what finds no room gets its own texture instead of setting
    // _isFull again.
    _begun = Application::current().frame();
    // The texture is replaced only if it was full and can still grow; otherwise it stays with its
    // old pixels, and the shelves start over on top of them.
    if (!std::exchange(_isFull, false) || _height == side) return;
    glDeleteTextures(1, &_texture);
    _height *= 2;
    make();
}

}
