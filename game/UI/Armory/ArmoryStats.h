#pragma once

#include "engine/widgets/Bar.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Standing/Ranks.h"

// How strong the army is, and who is in it: each panel for one part of the army that the armory's mode says.
namespace tindlewick::armory {

class ArmoryStatsBase : public Component {
public:
    virtual void Refresh() = 0;

protected:
    ArmoryStatsBase() = default;
    void Enabled() override;
    void Disabled() override { _listening.end(); }
    void ShowPower(int ancientPower) { _armoryAP->setText(std::to_string(ancientPower)); }
    void Count(bool isCore);

    Asset<ArmorySubsystem> _armorySubsystem;

private:
    Map<wire::PawnType, Ref<Text>> _pawnCounts;    // each goes with what it stands in
    Ref<Text> _armoryAP;
    Maybe<Text> _noPawns;
    FIELDS(_armorySubsystem, _pawnCounts, _armoryAP, _noPawns)
    Scope _listening;
};

/// The main army for ranked matches, beside what the player's rank asks for and allows.
class ArmoryStats : public ArmoryStatsBase {
public:
    void Refresh() override;
    void Explain();    ///< what the marks of the bar stand for

private:
    Asset<standing::RanksConfig> _ranksConfig;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Maybe<standing::RankIcon> _rank;
    Maybe<Text> _rankName, _rankMinAP, _rankMaxAP;
    Maybe<Bar> _bar;
    Maybe<Rect> _minimumMark;    // on the bar
    LocalizedString _title, _explanation;
    FIELDS(_ranksConfig, _profileSubsystem, _rank, _rankName, _rankMinAP, _rankMaxAP, _bar, _minimumMark, _title,
           _explanation)
    OPERATIONS(Explain)
};

class ArmoryStatsBattleTower : public ArmoryStatsBase {
public:
    void Refresh() override;
};

/// The reserve, and how many it can hold.
class ArmoryStatsSupport : public ArmoryStatsBase {
public:
    void Refresh() override;

private:
    Maybe<Text> _slotAmounts;
    FIELDS(_slotAmounts)
};

}
