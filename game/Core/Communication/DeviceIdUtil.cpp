/*
 * Looks for the device's id in a fixed order: the override, the stored id, then the platform's own
 * or a random Guid. What keep returns has been encrypted and saved, so the next call finds it; the
 * override is returned without being stored.
 */
#include "game/Core/Communication/DeviceIdUtil.h"
#include "engine/base/Application.h"
#include "engine/base/Guid.h"
#include "game/Core/Communication/Crypto.h"

namespace tindlewick::communication {

std::string GetUniqueDeviceId() {
    auto& application = Application::current();
    auto& prefs = application.prefs();
    if (prefs.has(DEVICE_ID_OVERRIDE)) return prefs.text(DEVICE_ID_OVERRIDE);

    auto keep = [&](const std::string& id) {
        prefs.setText(DEVICE_ID_KEY, Crypto::Encrypt(id));
        prefs.save();
        return id;
    };
    if (auto stored = prefs.text(DEVICE_ID_KEY); !stored.empty()) {
        try {
            return Crypto::Decrypt(stored);
        } catch (const std::exception&) {
            // Without this key, an unreadable stored id is replaced below.
            if (prefs.has(DEVICE_ID_KEY_BYPASS_ENCRYPTION)) return keep(stored);
        }
    }
    auto id = application.platform().deviceId();
    return keep(id == "n/a" ? Guid::random().text() : id);
}

}
