#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Start/Bootloader.h"

namespace tindlewick::start {

/// What is seen before anything else: how far the start-up is, and what holds it up.
class BootScreen : public Component {
public:
    static std::string BuildProgressText(const std::string& text, float share);    ///< "Loading content... 46%"

private:
    void Created() override;
    void ShowProgress(std::string text, float share);
    void ShowStatus(std::string text, scenes::StatusType type);

    Ref<scenes::Bootloader> _bootloader;
    Ref<Text> _status;
    Ref<Bar> _progress;
    FIELDS(_bootloader, _status, _progress)
};

}
