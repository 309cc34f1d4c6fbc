#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::kit {

/// Beside a button that opens a screen or a popup: as long as that has no template, its object isn't there either.
///     !MainMenu/Entry {onClick: OpenForge, screen: Functions/Forge}
class OnlyWith : public Component {
public:
    bool isMet() const;
    const std::string& screen() const { return _screen; }

private:
    void Created() override;
    std::string _screen;
    FIELDS(_screen)
};

/// Holds the place of something that may have no template: {content: MainMenu/SeasonPass}
class Slot : public Component {
    void Created() override;
    std::string _content;
    FIELDS(_content)
};

}
