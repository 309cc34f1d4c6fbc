#pragma once

#include "engine/graphics/Pixels.h"
#include "engine/graphics/Program.h"

#include <GLES3/gl3.h>
#include <map>

namespace tindlewick {

/// Pictures from files, each kept in the very size in which it stands on the screen: small ones lie together in one
/// texture, so that a page of portraits takes no draw calls of its own. Large ones have theirs, as has what finds no
/// room there, and those that nobody has looked at for longest go when there are too many.
class PictureStore {
public:
    struct Place {
        GLuint texture = 0;
        float x = 0, y = 0, width = 0, height = 0;    ///< in the texture, as shares of it
        float detail = 0;                             ///< which of its smaller copies to read
    };
    PictureStore();
    ~PictureStore();
    PictureStore(const PictureStore&) = delete;

    const Place& place(const std::string& path, float pixelWidth);    ///< the text must stay where it is
    void clear();
    bool isFull() const { return _isFull; }
    GLuint texture() const { return _texture; }
    std::size_t bytes() const { return std::size_t(side) * _height * 4 + _largeBytes; }    ///< of the device's memory
    static constexpr GLenum unit = 15;

private:
    static constexpr int side = 2048, largest = 900, edge = 1;
    static constexpr std::size_t mostLargeBytes = std::size_t(48) << 20;
    struct Large {
        Place place;
        float width = 0;    // of its file, in pixels
        std::size_t bytes = 0;
        std::int64_t seen = 0;    // in which frame
    };
    using Key = std::pair<const std::string*, int>;
    struct Shelf {
        int top, height, left = edge;    // clear pixels lie between all
    };
    void make();
    Shelf* shelfFor(glm::ivec2 size);
    Place load(const std::string& path, int width);
    void makeRoom();

    std::map<Key, Place> _places;
    std::map<const std::string*, Large> _large;
    graphics::ContextBound _context;
    GLuint _texture = 0;
    std::size_t _largeBytes = 0;
    int _height = side / 2;    // most screens need no more; it grows when it is full
    std::vector<Shelf> _shelves;
    std::int64_t _begun = -1;    // the frame in which it was last cleared
    bool _isFull = false;
};

}
