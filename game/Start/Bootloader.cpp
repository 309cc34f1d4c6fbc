/*
 * Brings the game up in a fixed order: a server is found, content is updated, the lasting objects
 * are made, and then the login or the target level takes over. Finding the server and downloading
 * repeat until they succeed, with a pause after each failure, while a failure in making the
 * objects ends the start. Listeners learn of all this through OnProgress and OnStatus.
 */
#include "game/Start/Bootloader.h"

#include "engine/base/PerfTimer.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/net/HttpClient.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Scenes/LevelController.h"
#include "game/Start/AutoLoginHandler.h"

namespace tindlewick::scenes {

COMPONENT(Bootloader, Component)

using localization::translated;

static constexpr auto unreachable = "Boot/Unreachable";

// The machine's own server needs room too, and can't tell it when it has none.
static bool isDiskFull() {
    // The data folder may not exist yet, and space can only be asked of an existing path. So it
    // climbs to the nearest parent that is there.
    auto folder = Application::current().settings().dataFolder;
    while (folder.has_relative_path() && !std::filesystem::exists(folder)) folder = folder.parent_path();
    std::error_code unknown;
    constexpr std::uintmax_t needed = 64 << 20;
    // When the space can't be found out, the disk counts as not full, so the player gets no wrong
    // hint. The limit is 64 MiB.
    return std::filesystem::space(folder, unknown).available < needed && !unknown;
}
static std::string trouble(std::string_view text, const std::string& reason = {}) {
    auto told = translated(text);
    if (!reason.empty()) told += "\n" + reason;
    return isDiskFull() ? told + "\n" + translated("Boot/DiskFull") : told;
}

Task<> Bootloader::Start() {
    _isLoading = false;
    co_await FindServer();
    co_await DownloadAssets();
    std::exception_ptr failure;
    try {
        co_await LoadAssets();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {    // the installation is damaged: nothing can go on, but the player should know
        OnStatus(describe(failure), StatusType::Error);
        std::rethrow_exception(failure);
    }
    // Not awaited, so Start is finished while the login still runs.
    if (!DisableTargetLoad) LoadTarget().forget();
}

Task<> Bootloader::FindServer() {
    while (true) {
        std::exception_ptr failure;
        try {
            co_await config::FindGameServer();
            co_return;
        } catch (const std::exception&) { failure = std::current_exception(); }
        co_await TryLater(failure, "Boot/NoServer");
    }
}

// ---- content: this first scene comes from the files beside the program, all others from what the server publishes
ContentCache* Bootloader::content() const { return Application::current().find<ContentCache>(); }

Task<> Bootloader::DownloadAssets() {
    // Without a cache, or where nothing is published, the library keeps the source it was given at
    // the start.
    if (!content() || !co_await UpdateContent()) co_return;
    library().setSource(content()->shared_from_this());
    // Texts read so far came from the old source; they have to be looked up again in the new one.
    localization::LocalizationSettings::Instance().forgetTexts();
}

Task<bool> Bootloader::UpdateContent() {
    OnStatus(translated("Boot/Manifest"), StatusType::Info);
    OnStatus(translated("Boot/Checking"), StatusType::Info);
    for (bool isRead = false; !isRead;) {
        // A false means that the server answered but publishes nothing, so waiting would not help.
        // A missing connection doesn't get here: CheckConnection waits it out itself.
        if (!co_await CheckConnection()) co_return false;
        std::exception_ptr failure;
        try {
            co_await content()->updateIndex();
            isRead = true;
        } catch (const std::exception&) { failure = std::current_exception(); }
        if (failure) co_await TryLater(failure, unreachable);
    }
    // Nothing to fetch: the new index is enough, and the source can be switched at once.
    if (content()->downloadSize(_preloadLabel) == 0) co_return true;
    OnStatus(translated("Boot/Found"), StatusType::Info);
    for (bool isDone = false; !isDone;) {
        co_await CheckConnection();
        std::exception_ptr failure;
        try {
            co_await Download();
            isDone = true;
        } catch (const std::exception&) { failure = std::current_exception(); }
        if (failure) co_await TryLater(failure, "Boot/Incomplete");
    }
    co_return true;
}

Task<> Bootloader::TryLater(std::exception_ptr failure, std::string text) {
    logFailure(failure);
    OnStatus(trouble(text, describe(failure)), StatusType::Error);
    // The timeout is in seconds, the delay in milliseconds: 2 becomes 2000.
    co_await Delay(int(_pingTimeout * 1000));
}

Task<bool> Bootloader::CheckConnection() {
    constexpr int notFound = 404;
    const auto address = Application::current().get<config::GameServerFinder>().contentUrl + _pingContentServerUrl;
    for (;;) {
        try {
            const auto answer = co_await net::getPage(address);
            // Only a success or a 404 is an answer. Anything else, such as a 503, counts as
            // unreachable and is tried again after the pause.
            if (answer.succeeded() || answer.status == notFound) co_return answer.succeeded();
        } catch (const std::exception&) {}    // told below
        OnStatus(trouble(unreachable), StatusType::Error);
        co_await Delay(int(_pingTimeout * 1000));
    }
}

Task<> Bootloader::Download() {
    auto downloading = content()->download(_preloadLabel);
    constexpr double megabyte = 1024 * 1024;
    // The download runs by itself, and this loop only looks at it once per frame to tell how far
    // it is.
    while (!downloading.IsFinished()) {
        auto progress = content()->progress();
        float share = progress.fraction();
        // Below one percent there is no bar yet. A share of 0.25 shows the megabytes and the bar,
        // and from 1 on only the installing is left.
        if (share < 0.01f) OnStatus(translated("Boot/Initiating"), StatusType::Info);
        else if (share < 1)
            OnProgress(fmt::format("{} ({}/{} MB)...", translated("Boot/Downloading"),
                                   int(double(progress.downloaded) / megabyte), int(double(progress.total) / megabyte)),
                       share);
        else OnStatus(translated("Boot/Installing"), StatusType::Info);
        co_await WaitFor::Frames(1);
    }
    // The loop also ends when the download has failed; this await throws that failure to
    // UpdateContent, which tries again.
    co_await downloading;
}

// ---- what lives through the whole run, one after the other
Task<> Bootloader::LoadAssets() {
    auto timer = PerfTimer::WithLog("Loading assets took");
    _isLoading = true;
    for (std::size_t i = 0; i < _assets.size(); ++i) {
        auto object = co_await Instantiate(_assets[i]);
        Application::current().get<Scenes>().keep(*object);
        // Counts the object just made: the third of four gives 0.75, the last one 1.
        OnProgress(translated("Boot/Loading"), float(i + 1) / float(_assets.size()));
    }
    _isLoading = false;
}

Task<> Bootloader::LoadTarget() {
    OnStatus(translated("Boot/Connecting"), StatusType::Info);
    bool isLoggedIn = false;
    try {
        isLoggedIn = co_await AutoLoginHandler::Instance()->TryLogin();
    } catch (const std::exception&) { logFailure(std::current_exception()); }    // the title offers another try
    // After a true the login has already loaded a level, and loading the target as well would
    // replace it. A throw leaves the false standing.
    if (!isLoggedIn) LevelController::Instance()->Load(_target, false);
}

}
