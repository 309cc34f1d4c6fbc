#pragma once

#include "game/Core/Config/ConnectionConfig.h"
#include "protocol/Configuration.h"

namespace tindlewick::config {

/// Which build this is, on what it runs, and which server environment it talks to.
class ProjectConfig : public SingleAsset {
public:
    config::Environment environment() const;    ///< production, unless another one is set
    std::string environmentString() const;      ///< "production"
    config::Environment GetBuildEnvironment(bool isDev) const { return isDev ? Environment::Staging : environment(); }
    ConnectionConfig* connection() const;    ///< of that environment, if it has one
    void ChangeEnvironment(config::Environment environment);
    Event<config::Environment> OnEnvironmentChanged;

    /// In every environment, for a server that was named at the start of the game: "http://127.0.0.1:7350".
    void UseServer(const std::string& address, const std::string& serverKey = {}, const std::string& httpKey = {});

    const std::string& buildHash() const { return _buildHash; }
    const std::string& buildVersion() const { return _buildVersion; }
    static wire::Version Version();
    static wire::Version ReadVersion(const std::string& text);

    bool isAndroid() const;
    bool isIOS() const;
    bool isDesktop() const;
    bool isMobile() const { return !isDesktop(); }
    config::Vendor vendor() const;

private:
    config::Environment _environmentOverride{};
    std::string _buildHash, _buildVersion;    // beside the version of the application
    Map<config::Environment, Asset<ConnectionConfig>> _connectionConfigurations;
    FIELDS(_environmentOverride, _buildHash, _buildVersion, _connectionConfigurations)
};

}
