#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/Standing/RanksConfig.h"
#include "game/Kit/TabController.h"
#include "game/UI/Armory/ArmoryArmyController.h"

namespace tindlewick::armory {

ENUM(ArmoryTab, std::int32_t, Main = 0, Reserve)

/// The army screen: with "mode" it is about another army than that for ranked matches, with "hero" it begins with the
/// pawn that this hero leads.
class ArmoryController : public Component {
public:
    Task<> HandleMetaDataSet();
    ArmoryType GetArmoryType() const;
    std::shared_ptr<heroes::Hero> GetHero() const;
    Event<std::shared_ptr<heroes::Hero>> OnMetaDataHandled;

private:
    void Created() override;
    void Update() override;
    void ShowTitle();
    const mainmenu::MetaData& metaData() const { return find<mainmenu::MainMenuFunctionController>()->metaData(); }

    Asset<standing::RanksConfig> _ranksConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroSubsystem;
    Ref<Text> _title;
    Ref<Rect> _balances;
    FIELDS(_ranksConfig, _profileSubsystem, _armorySubsystem, _heroSubsystem, _title, _balances)
    Latest _opening;
};

/// Shows the grid of the army that the screen is about.
class ArmoryModeHandler : public Component {
public:
    void HandleMetaDataHandled(const std::shared_ptr<heroes::Hero>& hero);

private:
    void Created() override;
    Asset<ArmorySubsystem> _armorySubsystem;
    Map<ArmoryType, Ref<ArmoryArmyController>> _armoryStats;    // more than one may share a grid
    FIELDS(_armorySubsystem, _armoryStats)
};

/// Main army and reserve: the list shows one of them.
class ArmoryTabController : public kit::TabController<ArmoryTab> {
public:
    void ChangeTo(ArmoryTab tab) override;
    void ChangeToMain(bool value) {
        if (value) ChangeTo(ArmoryTab::Main);
    }
    void ChangeToReserve(bool value) {
        if (value) ChangeTo(ArmoryTab::Reserve);
    }

    std::optional<ArmoryTab> TabAt(vec2 place) const;    ///< in pixels of the window

private:
    void MoveToKeyTransform(ArmoryTab tab) override;
    Map<ArmoryTab, Ref<SceneObject>> _parts;
    Map<ArmoryTab, Ref<Rect>> _tabs;
    Maybe<ScrollView> _list;
    FIELDS(_parts, _tabs, _list)
};

}
