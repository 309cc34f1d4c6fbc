#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"

namespace tindlewick::profile {

class ProfileSubsystem;

/// Small values that follow the account from device to device. A change holds at once, and the whole store is sent as
/// soon as the player's own has come; a set fails with the call, without taking the value back.
class ProfilePrefs : public InitializableScriptableObject {
public:
    bool HasKey(const std::string& key) const;

    Task<> SetInt(std::string key, int value);
    Task<> SetBool(std::string key, bool value);
    Task<> SetString(std::string key, std::string value);
    Task<> SetFloat(std::string key, float value);

    int GetInt(const std::string& key, int otherwise = 0) const { return TryGetInt(key).value_or(otherwise); }
    bool GetBool(const std::string& key, bool otherwise = false) const { return TryGetBool(key).value_or(otherwise); }
    std::string GetString(const std::string& key, const std::string& otherwise = {}) const {
        return TryGetString(key).value_or(otherwise);
    }
    float GetFloat(const std::string& key, float otherwise = 0) const { return TryGetFloat(key).value_or(otherwise); }

    std::optional<int> TryGetInt(const std::string& key) const;
    std::optional<bool> TryGetBool(const std::string& key) const;
    std::optional<std::string> TryGetString(const std::string& key) const;
    std::optional<float> TryGetFloat(const std::string& key) const;

    void Setup() override {}
    void Dispose() override { CleanUp(); }

private:
    friend class ProfileSubsystem;
    void CleanUp();                           // for the next player
    void PutInto(wire::UserValues& fresh);    // what was set here, and may not have reached the server yet

    template <class T> Task<> Set(Map<std::string, T> wire::UserValues::* kind, std::string key, T value);
    wire::UserValues& values() const;
    communication::Account& account() const;
    Task<> Send();
    Task<> SendAll();
    Task<> LookAgain();

    Asset<ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    FIELDS(_profileSubsystem, _communicationSubsystem)

    wire::UserValues _ours;    // set since the sign-in: nobody else is signed in, so they are the newest
    std::string _signIn;       // that they name
    int _changes = 0, _sent = 0;
    Task<> _sending;
    Latest _looking;
    communication::GrowingPause _pause;
    Scope _player;
};

}
