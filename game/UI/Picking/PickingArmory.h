#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Heroes/PawnFilter.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::picking {

/// All pawns that the player can pick from, the core of the army before its reserve. Those picked in this turn are
/// marked, and those that no longer fit into the squad say why. With nobody left to choose the list is gone.
class PickingArmory : public hud::MatchWidget {
public:
    void Init(std::vector<wire::GameplayPawn> armory) { rebuild(std::move(armory)).forget(); }
    cards::HeroDisplayController* GetHero(const Guid& pawnId) const;
    Event<wire::GameplayPawn> OnHeroClick;    ///< one that can be picked
    float width() const;                      ///< that it takes from what is beside it, at this moment of its way
    bool isMoving() const { return Application::current().time() < _stillAt; }    ///< and nobody can be for a moment

private:
    void Follow(match::EventBus& events) override;
    Task<> rebuild(std::vector<wire::GameplayPawn> armory);
    Task<> Refresh();
    Task<> HandleTurnChanged();
    Task<> HandlePickingUpdate();
    Task<> HandleFilterChanged();
    void LateUpdate() override { fit(); }
    void open(bool instant);
    void show(float share);
    void showPicked(cards::HeroDisplayController& hero, bool isPicked) const;
    void fit();

    Ref<OpacityGroup> _list, _choosing;
    Ref<ScrollView> _scrollRect;
    Ref<SceneObject> _core, _coreContainer, _support, _supportContainer;
    Ref<cards::PawnFilter> _filter;
    Asset<SceneObject> _heroPrefab;
    float _pickedAlpha = 0.6f, _moving = 0.3f;
    vec2 _least{168, 176};    // of a card
    float _highest = 262;
    float _besideSquad = 24;
    FIELDS(_list, _choosing, _scrollRect, _core, _coreContainer, _support, _supportContainer, _filter, _heroPrefab,
           _pickedAlpha, _moving, _least, _highest, _besideSquad)

    std::vector<Ref<cards::HeroDisplayController>> _heroes;
    struct Fit {
        std::size_t core = 0, support = 0;
        float room = 0;
        bool operator==(const Fit&) const = default;
    } _wanted, _fitted;
    bool _isOpen = false;
    float _share = 0;    // of it that is there
    Latest _refreshing;
    double _stillAt = 0;    // until then a second tap would mean the card that was there before
};

}
