#pragma once

#include "engine/scene/Catalog.h"
#include "engine/scene/ContentCache.h"
#include "protocol/Level.h"

namespace tindlewick::scenes {

enum class StatusType { Info, Warning, Error };

/// Stands in the first scene and brings the game up: new content, then the objects that live through the whole run,
/// then the first level, unless the automatic login knows a better one.
class Bootloader : public Component {
public:
    Event<std::string, float> OnProgress;    ///< a text, and how much is done
    Event<std::string, StatusType> OnStatus;
    bool isLoading() const { return _isLoading; }    ///< while the start-up objects are made
    bool DisableTargetLoad = false;

private:
    Task<> Start() override;
    Task<> FindServer();
    Task<> DownloadAssets();
    Task<bool> UpdateContent();      // false where nothing is published: the game runs on what it brought along
    Task<bool> CheckConnection();    // likewise
    Task<> TryLater(std::exception_ptr failure, std::string text);
    Task<> Download();
    Task<> LoadAssets();
    Task<> LoadTarget();
    ContentCache* content() const;

    Level _target = Level::Title;
    std::string _preloadLabel;                            // of the content; "": all of it
    std::string _pingContentServerUrl = "/index.json";    // below the content's address
    float _pingTimeout = 2;
    std::vector<AssetReference<SceneObject>> _assets;
    FIELDS(_target, _preloadLabel, _pingContentServerUrl, _pingTimeout, _assets)

    bool _isLoading = false;
};

}
