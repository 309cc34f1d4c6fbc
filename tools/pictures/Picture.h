#pragma once

#include "engine/graphics/Device.h"
#include "engine/scene/Library.h"
#include "engine/scene/Scenes.h"

#include <filesystem>
#include <functional>

namespace tindlewick::pictures {

/// A picture that tools/shot can take. Each area keeps its own in a file of this folder:
///
///     PICTURE(kit) { Instantiate(library().get("Kit/Showcase")); }
///
/// It begins on a fresh application with the files of assets/, a Device and an empty active scene. What is then drawn
/// in Moment::Drawing onto the device's screen is the picture.
struct Picture {
    using Develop = std::function<graphics::Pixels(graphics::Pixels)>;
    Picture(std::string_view name, std::function<void()> fill, Develop develop = {});
    /// One that shows what is named after it: tools/shot portrait knight out.png
    Picture(std::string_view name, std::function<void(const std::string& subject)> fill, glm::ivec2 size,
            Develop develop = {});
    std::function<void(const std::string& subject)> fill;
    bool hasSubject = false;
    glm::ivec2 size{1280, 720};    ///< unless another is asked for
    Develop develop;               ///< what is still done to it before it is written
};

/// One more in between, of what is there now.
void TakeAside(const std::filesystem::path& file);

#define PICTURE(name)                                                                                                  \
    static void TW_CAT(fill_, name)();                                                                                 \
    static const ::tindlewick::pictures::Picture TW_CAT(picture_, name)(#name, TW_CAT(fill_, name));                   \
    static void TW_CAT(fill_, name)()

}
