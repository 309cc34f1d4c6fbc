/*
 * Shows what the bootloader tells through its two events. Progress brings out the bar and a status
 * hides it again, so the last event decides what is seen.
 */
#include "game/Start/BootScreen.h"

#include "game/Core/Settings/SettingsSubsystem.h"

namespace tindlewick::start {

COMPONENT(BootScreen, Component)

void BootScreen::Created() {
    _bootloader->OnProgress.add(this, &BootScreen::ShowProgress);
    _bootloader->OnStatus.add(this, &BootScreen::ShowStatus);
    SetActiveSafe(&_progress->object(), false);
    settings::SpeakChosenLanguage();    // the service itself comes with the rest of the game
    _status->setText(localization::translated("Boot/Initializing"));
}

std::string BootScreen::BuildProgressText(const std::string& text, float share) {
    // A share of 0.46 adds "46%" to the text; at zero the text stands alone.
    return share > 0 ? fmt::format("{} {:.0f}%", text, share * 100) : text;
}

void BootScreen::ShowProgress(std::string text, float share) {
    // Takes off the colour that an earlier error may have left.
    _status->setColor({});
    _status->setText(BuildProgressText(text, share));
    SetActiveSafe(&_progress->object(), true);
    _progress->setValue(share);
}

void BootScreen::ShowStatus(std::string text, scenes::StatusType type) {
    Color bad;
    Color::parse("bad", bad);
    _status->setColor(type == scenes::StatusType::Error ? std::optional(bad) : std::nullopt);
    _status->setText(std::move(text));
    SetActiveSafe(&_progress->object(), false);
}

}
