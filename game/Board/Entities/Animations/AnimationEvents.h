#pragma once

#include "game/Board/Entities/Animations/AnimationType.h"

// The moments of a pawn's clips: a blow lands, an arrow leaves the bow, a foot touches the ground. Each carries an
// asset that says what it belongs to; abilities wait for them with a time limit.
namespace tindlewick::animations {

ENUM(PawnAnimationEvent, std::int32_t, ActionBegin = 0, Action, ActionEnd)
ENUM(ToolAnimationEvent, std::int32_t, EquipBegin = 0, Equip, EquipEnd, ActionBegin, Action, ActionEnd, UnequipBegin,
     Unequip, UnequipEnd)

class PawnAnimationEventParams : public DataAsset {
public:
    AnimationType Animation() const { return _animation; }
    bool For(AnimationType animation) const { return animation == _animation; }

private:
    AnimationType _animation{};
    FIELDS(_animation)
};

class ToolAnimationEventParams : public PawnAnimationEventParams {
public:
    ToolType Tool() const { return _tool; }
    using PawnAnimationEventParams::For;
    bool For(ToolType tool, AnimationType animation) const { return tool == _tool && For(animation); }

private:
    ToolType _tool{};
    FIELDS(_tool)
};

/// One moment of a skill, named by its clip and by its ability. Pawns share it: FiredBy tells whose it is this time.
class SkillAnimationEventParams : public DataAsset {
public:
    void Fire(SceneObject* by = nullptr);
    Task<> Wait();    ///< for the next time
    Event<> OnFired;
    SceneObject* FiredBy() const { return _firedBy; }    ///< while OnFired is raised

private:
    std::optional<Promise<>> _waitPromise;
    SceneObject* _firedBy = nullptr;
};

/// Races an event against the clock: true when one that fits came in time.
template <class P>
Task<bool> awaitEvent(Event<Asset<P>>* event, Ref<Object> owner, std::function<bool(P&)> fits, float timeout) {
    Promise<> came;
    auto hear = [came, fits](Asset<P> params) {
        if (fits(*params)) came.Resolve();
    };
    auto leave = event ? event->add(owner.get(), hear) : [] {};
    auto winner = co_await Race({came, Delay(int(timeout * 1000))});
    leave();
    came.Cancel();    // or the race would wait for it for ever
    co_return winner == IPromise(came);
}

class PawnAnimationEventsHandler : public Component {
public:
    using Params = PawnAnimationEventParams;
    Event<Asset<Params>> OnPawnActionBegin, OnPawnAction, OnPawnActionEnd;
    Task<bool> Await(PawnAnimationEvent event, Asset<Params> params, float timeout);
    Task<bool> Await(PawnAnimationEvent event, std::function<bool(Params&)> checkParams, float timeout);

    void PawnActionBegin(Asset<DataAsset> param) { raise(OnPawnActionBegin, param); }
    void PawnAction(Asset<DataAsset> param) { raise(OnPawnAction, param); }
    void PawnActionEnd(Asset<DataAsset> param) { raise(OnPawnActionEnd, param); }

private:
    void raise(Event<Asset<Params>>& event, Asset<DataAsset> param);
    FIELDS(OnPawnActionBegin, OnPawnAction, OnPawnActionEnd)
    OPERATIONS(PawnActionBegin, PawnAction, PawnActionEnd)
};

class ToolAnimationEventsHandler : public Component {
public:
    using Params = ToolAnimationEventParams;
    Event<Asset<Params>> OnToolEquipBegin, OnToolEquip, OnToolEquipEnd, OnToolActionBegin, OnToolAction,
        OnToolActionEnd, OnToolUnequipBegin, OnToolUnequip, OnToolUnequipEnd;
    Task<bool> Await(ToolAnimationEvent event, Asset<Params> params, float timeout);
    Task<bool> Await(ToolAnimationEvent event, std::function<bool(Params&)> checkParams, float timeout);

    void ToolEquipBegin(Asset<DataAsset> param) { raise(OnToolEquipBegin, param); }
    void ToolEquip(Asset<DataAsset> param) { raise(OnToolEquip, param); }
    void ToolEquipEnd(Asset<DataAsset> param) { raise(OnToolEquipEnd, param); }
    void ToolActionBegin(Asset<DataAsset> param) { raise(OnToolActionBegin, param); }
    void ToolAction(Asset<DataAsset> param) { raise(OnToolAction, param); }
    void ToolActionEnd(Asset<DataAsset> param) { raise(OnToolActionEnd, param); }
    void ToolUnequipBegin(Asset<DataAsset> param) { raise(OnToolUnequipBegin, param); }
    void ToolUnequip(Asset<DataAsset> param) { raise(OnToolUnequip, param); }
    void ToolUnequipEnd(Asset<DataAsset> param) { raise(OnToolUnequipEnd, param); }

private:
    void raise(Event<Asset<Params>>& event, Asset<DataAsset> param);
    FIELDS(OnToolEquipBegin, OnToolEquip, OnToolEquipEnd, OnToolActionBegin, OnToolAction, OnToolActionEnd,
           OnToolUnequipBegin, OnToolUnequip, OnToolUnequipEnd)
    OPERATIONS(ToolEquipBegin, ToolEquip, ToolEquipEnd, ToolActionBegin, ToolAction, ToolActionEnd, ToolUnequipBegin,
               ToolUnequip, ToolUnequipEnd)
};

class SkillAnimationEventHandler : public Component {
public:
    void SkillEvent(Asset<DataAsset> param);
    OPERATIONS(SkillEvent)
};

class MiscAnimationEventsHandler : public Component {
public:
    Event<Asset<DataAsset>> OnFootstep;
    void Footstep(Asset<DataAsset> param) { OnFootstep(param); }
    FIELDS(OnFootstep)
    OPERATIONS(Footstep)
};

}
