/*
 * Passes the device's push token to the game server when the player logs in. Setup listens for the
 * login and starts StartMessaging, which waits for Firebase and then listens for tokens and
 * messages. The two halves meet in _token: HandleTokenReceived fills it and HandleUserLoggedIn
 * sends it. RequestPermission stands apart from this and can be called without an instance.
 */
#include "game/Core/Services/PushNotificationSubsystem.h"

#include "game/Core/Services/InitializationSubsystem.h"

namespace tindlewick::notifications {

DATA_ASSET(PushNotificationSubsystem, ScriptableObjectSubsystem)

using subsystem::FirebaseStatus, subsystem::InitializationSubsystem;

namespace {
constexpr const char* ANDROID_NOTIFICATION_PERMISSION = "android.permission.POST_NOTIFICATIONS";
}

void PushNotificationSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    // Setup may run again; without this each handler would be attached twice.
    _listening.end();
    _listening.on(_eventHub->OnUserLoggedIn, this, &PushNotificationSubsystem::HandleUserLoggedIn);
    StartMessaging().forget();
}

void PushNotificationSubsystem::Dispose() {
    ScriptableObjectSubsystem::Dispose();
    _listening.end();
    _starting.end();
}

Task<> PushNotificationSubsystem::StartMessaging() {
    co_await _starting.newest();
    // The wait ends at Available or at any status beyond it, so whether Firebase can be used is
    // asked separately afterwards.
    co_await Until([] { return InitializationSubsystem::FirebaseAppStatus() >= FirebaseStatus::Available; });
    if (!InitializationSubsystem::IsFirebaseAvailable()) co_return;
    auto& messages = Application::current().get<services::PushMessages>();
    _listening.on(messages.OnTokenReceived, this, &PushNotificationSubsystem::HandleTokenReceived);
    _listening.on(messages.OnMessageReceived, this, &PushNotificationSubsystem::HandleMessageReceived);
}

void PushNotificationSubsystem::HandleTokenReceived(const std::string& token) {
    _token = token;
    logWarning("Push Notifications: received a token");
}

void PushNotificationSubsystem::HandleMessageReceived(const std::string& message) {
    logWarning("Push Notifications Message: {}", message);
}

Task<> PushNotificationSubsystem::HandleUserLoggedIn() {
    // Without a token there is nothing to tell the server, and the login goes on without a call.
    if (InitializationSubsystem::IsFirebaseAvailable() && !_token.empty())
        co_await _communicationSubsystem->nakama().rpc().SavePushNotificationsToken(_token);
}

Task<> PushNotificationSubsystem::RequestPermission() {
    auto& application = Application::current();
    // Android alone gets past this point. There the player is asked if the permission isn't held
    // yet, and PushMessages follows once it has been granted.
    if (!InitializationSubsystem::IsFirebaseAvailable() || application.platform().kind() != Platform::Kind::Android)
        co_return;
    auto& permissions = application.get<services::Permissions>();
    if (permissions.has(ANDROID_NOTIFICATION_PERMISSION)) co_return;
    if (co_await permissions.request(ANDROID_NOTIFICATION_PERMISSION))
        co_await application.get<services::PushMessages>().requestPermission();
}

}
