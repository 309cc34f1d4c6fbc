/*
 * Keeps small settings in the user values of the current profile and brings them to the server. A
 * set writes to the profile and to _ours, then Send() has SendAll() pass on the whole store. Each
 * profile that is read anew goes through PutInto(), which lays _ours over the server's values and
 * sends again if something was missing there. A failed send therefore needs no queue: LookAgain()
 * has the profile read after a pause.
 */
#include "game/Core/Profile/ProfilePrefs.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::profile {

DATA_ASSET(ProfilePrefs, InitializableScriptableObject)

namespace {

template <class T> std::optional<T> get(const Map<std::string, T>& values, const std::string& key) {
    auto* value = values.find(key);
    return value ? std::optional<T>(*value) : std::nullopt;
}

}

communication::Account& ProfilePrefs::account() const { return _communicationSubsystem->nakama().account(); }
// Refers into the current profile, which each read replaces: fetch it again after a co_await
// instead of keeping it.
wire::UserValues& ProfilePrefs::values() const { return *_profileSubsystem->profile().userValues; }

// The four kinds are separate maps, so a key that was set as an int is found here although
// TryGetBool() has nothing for it.
bool ProfilePrefs::HasKey(const std::string& key) const {
    auto& all = values();
    return all.ints.contains(key) || all.bools.contains(key) || all.strings.contains(key) || all.floats.contains(key);
}

// ---- setting
template <class T> Task<> ProfilePrefs::Set(Map<std::string, T> wire::UserValues::* kind, std::string key, T value) {
    (_ours.*kind).set(key, value);
    (values().*kind).set(key, std::move(value));
    // Both maps hold the value by now: the getters see it at once, and _ours brings it back when a
    // fresh profile replaces the other.
    return Send();
}
Task<> ProfilePrefs::SetInt(std::string key, int value) { return Set(&wire::UserValues::ints, std::move(key), value); }
Task<> ProfilePrefs::SetBool(std::string key, bool value) {
    return Set(&wire::UserValues::bools, std::move(key), value);
}
Task<> ProfilePrefs::SetString(std::string key, std::string value) {
    return Set(&wire::UserValues::strings, std::move(key), std::move(value));
}
Task<> ProfilePrefs::SetFloat(std::string key, float value) {
    return Set(&wire::UserValues::floats, std::move(key), value);
}

// The server keeps the last store that it gets, whole. So one goes after the other, each with all that is set by then.
Task<> ProfilePrefs::Send() {
    co_await _player.join();
    // Each change takes a number and waits until a send has covered it. If change 1 is under way
    // when 2 and 3 come, both wait; the first to wake starts one more send, which sets _sent to 3
    // and serves both.
    for (const int change = ++_changes;;) {
        if (_sending.IsFinished()) _sending = SendAll();
        auto sending = _sending;
        // Waits without throwing, since this send may carry only earlier changes. Its failure is
        // passed on below only if it covered this one.
        co_await IPromise(sending).settled();
        if (_sent >= change) co_return co_await sending;
    }
}

Task<> ProfilePrefs::SendAll() {
    co_await _player.join();
    // Until the profile has come, values() is nearly empty, and sending it would wipe what the
    // server keeps.
    co_await Until([this] { return !_profileSubsystem->profile().userId.empty(); });
    // Noted after the waits and right before values() is handed over, so that changes made
    // meanwhile are covered and later ones get another send.
    _sent = _changes;
    const auto signIn = GetString(wire::UserValues::lastSignIn);
    try {
        co_await _communicationSubsystem->nakama().rpc().SetUserValues(values());
        account().HandleSignInKept(signIn);
        _pause = {};
    } catch (const std::exception& failure) {
        auto* refusal = dynamic_cast<const wire::RpcException*>(&failure);
        // Without an inner error the server itself refused. Were _ours kept, PutInto() would find
        // the values missing after each read and send them again.
        if (refusal && !refusal->inner) _ours = {};    // the server won't have them
        // Not awaited, so that the caller hears of the failure now and not after the pause.
        LookAgain().forget();
        throw;
    }
}

// The profile tells what has reached the server. What hasn't is sent once more.
Task<> ProfilePrefs::LookAgain() {
    co_await _player.join();
    co_await _looking.newest();
    co_await _pause.next();
    co_await _profileSubsystem->KeepUp();
}

void ProfilePrefs::PutInto(wire::UserValues& fresh) {
    // Put in only when the sign-in is a new one. After a refusal has emptied _ours, the same
    // sign-in isn't added again.
    if (auto signIn = account().signIn(); signIn != _signIn) {
        _ours.strings.set(wire::UserValues::lastSignIn, signIn);
        _signIn = signIn;
    }
    // Must come before the values are laid over: the account is to hear which sign-in the server
    // holds, not the one set here.
    account().HandleSignInKept(get(fresh.strings, wire::UserValues::lastSignIn).value_or(""));

    bool isMissing = false;
    auto put = [&](auto kind) {
        for (auto& [key, value] : _ours.*kind) {
            auto* known = (fresh.*kind).find(key);
            // A key counts as missing if it is absent or differs: with 3 on the server and 5 in
            // _ours, the profile gets 5 and a send follows.
            isMissing |= !known || *known != value;
            (fresh.*kind).set(key, value);
        }
    };
    put(&wire::UserValues::ints);
    put(&wire::UserValues::bools);
    put(&wire::UserValues::strings);
    put(&wire::UserValues::floats);
    // A send that is still running is left alone; should it fail, LookAgain() leads back here.
    if (isMissing && _sending.IsFinished()) Send().forget();
}

void ProfilePrefs::CleanUp() {
    // The old player's scope ends first, before the state that its waiting tasks use is emptied.
    // The two counters run on, since only their order matters.
    _player.end();
    _ours = {};
    _signIn = {};
    _sending = {};
}

// ---- getting
std::optional<int> ProfilePrefs::TryGetInt(const std::string& key) const { return get(values().ints, key); }
std::optional<bool> ProfilePrefs::TryGetBool(const std::string& key) const { return get(values().bools, key); }
std::optional<std::string> ProfilePrefs::TryGetString(const std::string& key) const {
    return get(values().strings, key);
}
std::optional<float> ProfilePrefs::TryGetFloat(const std::string& key) const { return get(values().floats, key); }

}
