#pragma once

#include "engine/widgets/Toggle.h"
#include "protocol/Armories.h"
#include "protocol/MatchRecords.h"

namespace tindlewick::cards {

ENUM(Filter, std::int32_t, None = 0, Support, Knights, Archers, Mages, Clerics)
Filter GetFilterFromPawnType(wire::PawnType type);

/// The row of class toggles above a list of pawns. It hides nothing itself: lists ask it for every entry when it
/// changes.
class PawnFilter : public Component {
public:
    bool isOn() const { return !_filters.empty(); }
    bool IsEnabled(Filter filter) const { return std::ranges::find(_filters, filter) != _filters.end(); }
    bool IsEnabled(wire::PawnType type) const { return IsEnabled(GetFilterFromPawnType(type)); }
    Toggle* GetToggle(Filter filter) const;

    void ToggleSupport(bool value) { set(Filter::Support, value); }
    void ToggleKnights(bool value) { set(Filter::Knights, value); }
    void ToggleArchers(bool value) { set(Filter::Archers, value); }
    void ToggleMages(bool value) { set(Filter::Mages, value); }
    void ToggleClerics(bool value) { set(Filter::Clerics, value); }
    void Add(wire::PawnType type);
    void Reset();    ///< silently

    bool Include(const wire::ArmoryPawn& pawn) const { return Include(pawn.type); }
    bool Include(wire::PawnType type) const { return !isOn() || IsEnabled(type); }
    bool Include(const wire::GameplayPawn& pawn) const;    ///< in a match the reserve has a switch of its own
    Event<> OnChanged;
    Promise<> WaitForChanged() { return _waiting.emplace_back(); }    ///< until the next change

private:
    void Created() override;
    void set(Filter filter, bool value);
    void show(Filter filter, bool value) const;
    Map<Filter, Ref<Toggle>> _toggles;
    FIELDS(_toggles)
    std::vector<Filter> _filters;
    std::vector<Promise<>> _waiting;
};

}
