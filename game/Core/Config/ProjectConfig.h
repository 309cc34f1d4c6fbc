#pragma once

#include "engine/scene/Library.h"
#include "game/Core/Communication/Types/Configuration.h"
#include "game/Core/Config/Environment.h"

namespace tindlewick::config {

/// Which servers the game talks to, which build it is, and where it runs. The environment may change while it runs.
class ProjectConfig : public SingleAsset {
public:
    Environment environment() const;
    std::string EnvironmentString() const;    ///< "production", "staging" …
    Environment GetBuildEnvironment(bool isDev) const { return isDev ? Environment::Staging : environment(); }
    void ChangeEnvironment(Environment environment);    ///< until the end of the run

    const std::string& BuildHash() const { return _buildHash; }
    const std::string& BuildVersion() const { return _buildVersion; }
    static wire::Version version();    ///< the application's

    static bool IsAndroid();
    static bool IsIOS();
    static bool IsDesktop();
    static bool IsMobile() { return !IsDesktop(); }
    static Vendor vendor();

    Event<Environment> OnEnvironmentChanged;

private:
    Environment _environmentOverride = Environment::None;
    std::string _buildHash, _buildVersion;
    FIELDS(_environmentOverride, _buildHash, _buildVersion)
};

/// "1.4.2"; a part that is no number is left out, and missing ones are 0.
wire::Version readVersion(const std::string& text);

}
