#pragma once

#include "engine/base/Map.h"
#include "engine/scene/Component.h"
#include "game/Kit/Place.h"
#include "protocol/Level.h"
#include "protocol/NftType.h"

namespace tindlewick::mainmenu {

/// The full screens of the hub: a member's name is its template, Functions/<name>, and stands in analytics.
ENUM(MainMenuFunction, std::int32_t, FormationEditor = 0, Quests, Marketplace, Inventory, Shop, BeginnersTrial, Profile,
     ClaimChests, Forge, SeasonPass, Armory, VIPSysten, BattleTower, None, Heroes, HeroDetail, Journal)

/// What a screen is told when it opens: "tab", "originalFunction", "mode", "hero".
using MetaData = Map<std::string, std::string>;

/// Stands on the root of each of them, beside the screen's own component.
class MainMenuFunctionController : public Component {
public:
    void SetMetaData(MetaData metaData);
    const MetaData& metaData() const { return _metaData; }
    void Loaded() { OnLoaded(); }
    const kit::PlaceView* place() const { return _place.get(); }    ///< where it stands, if it has a place of its own
    void Arrive(const kit::PlaceView& from);    ///< its panels come to the place, where the player already is
    void Close();                               ///< they leave before it does
    Event<> OnMetaDataSet, OnLoaded;            ///< the second once it can be seen

private:
    void Created() override;
    void Destroyed() override;
    Task<> Leave();
    Maybe<kit::PlaceView> _place;
    Maybe<OpacityGroup> _shade, _panels;
    FIELDS(OnMetaDataSet, _place, _shade, _panels)
    OPERATIONS(Close)
    MetaData _metaData;
    Busy _leaving;
};

/// The levels that are there while a screen is open.
struct AdditiveLevels {
    std::vector<scenes::Level> levels;
    FIELDS(levels)
};

/// The stage behind the hub, which makes room for its full screens; also the one of the season pass.
class BackgroundPreview : public Component {
public:
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
};

/// The stage on which chests are opened.
class ClaimChestSequence : public BackgroundPreview {
public:
    virtual void Preview(items::NftType type) = 0;    ///< a closed one, to look at
};

/// The screen in front of it.
class ClaimChestController : public Component {
public:
    virtual void Init(ClaimChestSequence& sequence) = 0;
    virtual Task<> AnimateNextChest() = 0;    ///< plays the first opened one that the player hasn't seen
};

/// The small panel of the season pass. Points that fly into it are counted up at once; the server tells the truth
/// later.
class SeasonPassMini : public Component {
public:
    virtual void AddXP(float xp) = 0;
    virtual Task<> Hide() = 0;    ///< fades, and is gone
};

/// The toast that says what VIP experience the player was just given.
class VIPAddXP : public Component {
public:
    virtual Task<> Init(int addedXP) = 0;    ///< until it is gone again
};

/// The stage on which pets of one kind are looked at.
class PetPreview : public Component {
public:
    virtual void StartPreview(items::NftType type) = 0;
    virtual void StopPreview() = 0;
};

}
