#pragma once

#include "engine/widgets/ScrollView.h"
#include "game/Kit/Heroes/HeroDisplayController.h"
#include "game/Kit/Heroes/PawnFilter.h"
#include "game/Kit/Sides/MatchWidget.h"

namespace tindlewick::picking {

/// All pawns that the player can pick from, the core of the army before its reserve. Those picked in this turn are
/// marked, and those that no longer fit into the squad say why.
class PickingArmory : public hud::MatchWidget {
public:
    void Init(std::vector<wire::GameplayPawn> armory) { rebuild(std::move(armory)).forget(); }
    cards::HeroDisplayController* GetHero(const Guid& pawnId) const;
    Event<wire::GameplayPawn> OnHeroClick;                                        ///< one that can be picked
    bool isMoving() const { return Application::current().time() < _stillAt; }    ///< and nobody can be for a moment

private:
    void Follow(match::EventBus& events) override;
    Task<> rebuild(std::vector<wire::GameplayPawn> armory);
    Task<> Refresh();
    Task<> HandleTurnChanged();
    Task<> HandlePickingUpdate();
    Task<> HandleFilterChanged();
    void showTurn(bool instant);
    void showPicked(cards::HeroDisplayController& hero, bool isPicked) const;
    void fit(std::size_t cards, std::size_t sections);

    Ref<OpacityGroup> _opponentOverlay;
    Ref<ScrollView> _scrollRect;
    Ref<SceneObject> _core, _coreContainer, _support, _supportContainer;
    Ref<cards::PawnFilter> _filter;
    Asset<SceneObject> _heroPrefab;
    float _opponentOverlayFadeDuration = 0.25f, _pickedAlpha = 0.6f, _moving = 0.25f;
    float _leastWidth = 176, _mostWidth = 244, _between = 20;    // of a card
    float _sectionWidth = 60, _besideCards = 0;                  // of what else lies in the list
    FIELDS(_opponentOverlay, _scrollRect, _core, _coreContainer, _support, _supportContainer, _filter, _heroPrefab,
           _opponentOverlayFadeDuration, _pickedAlpha, _moving, _leastWidth, _mostWidth, _between, _sectionWidth,
           _besideCards)

    std::vector<Ref<cards::HeroDisplayController>> _heroes;
    std::pair<std::size_t, std::size_t> _fitted;    // cards, and parts of the army
    Latest _refreshing;
    double _stillAt = 0;    // until then a second tap would mean the card that was there before
};

}
