/*
 * Fills the panels that tell how strong a part of the army is and which pawns are in it. While a
 * panel is enabled, events of the armory subsystem run its own Refresh, which writes the power and
 * then has Count fill in the pawns of the core or of the support. The panels keep no figures
 * between refreshes but read them from the subsystem again, so it doesn't matter which event came
 * first.
 */
#include "game/UI/Armory/ArmoryStats.h"

#include "game/Kit/Heroes/SkillCards.h"

namespace tindlewick::armory {

COMPONENT(ArmoryStatsBase, Component)
COMPONENT(ArmoryStats, ArmoryStatsBase)
COMPONENT(ArmoryStatsBattleTower, ArmoryStatsBase)
COMPONENT(ArmoryStatsSupport, ArmoryStatsBase)

void ArmoryStatsBase::Enabled() {
    // These events hand over a pawn, which Refresh has no use for, so the lambda drops it.
    auto refresh = [this](const ArmoryPawn&) { Refresh(); };
    for (auto* event :
         {&_armorySubsystem->OnPawnRecruited, &_armorySubsystem->OnPawnChanged, &_armorySubsystem->OnPawnResigned})
        _listening.atEnd(event->add(this, refresh));
    _listening.on(_armorySubsystem->OnPawnsSaved, this, &ArmoryStatsBase::Refresh);
    _listening.on(_armorySubsystem->OnValidate, this, &ArmoryStatsBase::Refresh);    // it may have been read anew
    // Nothing is heard while the panel is disabled, so it catches up here.
    Refresh();
}

// Goes by the labels, not by the pawns: a type without a label is neither counted nor taken into
// account for _noPawns.
void ArmoryStatsBase::Count(bool isCore) {
    bool isEmpty = true;
    for (auto& [type, label] : _pawnCounts) {
        const auto count = std::ranges::count_if(_armorySubsystem->pawns(), [&, type = type](auto& pawn) {
            return pawn.isCore == isCore && pawn.type == type;
        });
        label->setText(std::to_string(count));
        SetActiveSafe(label->object().parent(), count > 0);
        isEmpty &= count == 0;
    }
    if (_noPawns) SetActiveSafe(&_noPawns->object(), isEmpty);
}

void ArmoryStats::Refresh() {
    const int power = _armorySubsystem->GetCurrentArmoryAp(false), most = _armorySubsystem->GetAncientPowerCap(),
              least = std::abs(_armorySubsystem->GetAncientPowerMinimum());
    const auto rank = _profileSubsystem->profile().currentRank;
    ShowPower(power);
    if (_rank) _rank->Init(rank);
    if (_rankName) {
        auto look = _ranksConfig->GetAppearance(rank);
        look ? _rankName->SetRef(look->name) : _rankName->setText("");
    }
    const bool isTooWeak = power < least;    // to win stars; nobody else needs to hear of it
    if (_rankMinAP) {
        SetActiveSafe(&_rankMinAP->object(), isTooWeak);
        _rankMinAP->SetSubstitution("{power}", std::to_string(least - power));
    }
    if (_rankMaxAP) _rankMaxAP->SetSubstitution("{power}", std::to_string(most));
    // The larger of cap and power is the full bar, and the 1 prevents a division by zero. With a
    // cap of 200, a minimum of 100 and a power of 50 the bar stands at 0.25 and the mark at 0.5; a
    // power of 250 fills it to exactly 1.
    const float whole = float(std::max({most, power, 1}));
    if (_bar) _bar->setValue(float(power) / whole);
    if (_minimumMark) {
        SetActiveSafe(&_minimumMark->object(), isTooWeak);
        const float share = float(least) / whole;
        _minimumMark->setAnchor({{share, 0.5f}, {share, 0.5f}});
    }
    Count(true);
}

void ArmoryStats::Explain() {
    const auto area = find<Rect>()->onScreen();
    cards::Explain(_title.GetValue(), _explanation.GetValue(), {area.middle().x, area.y});
}

void ArmoryStatsBattleTower::Refresh() {
    ShowPower(_armorySubsystem->GetCurrentArmoryAp(false));
    Count(true);
}

void ArmoryStatsSupport::Refresh() {
    ShowPower(_armorySubsystem->GetSupportArmoryAp());
    const auto count = std::ranges::count(_armorySubsystem->pawns(), false, &ArmoryPawn::isCore);
    if (_slotAmounts) _slotAmounts->setText(fmt::format("{}/{}", count, _armorySubsystem->maxSupport()));
    Count(false);
}

}
