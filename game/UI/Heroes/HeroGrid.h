#pragma once

#include "game/UI/Grid/PooledGridController.h"
#include "game/UI/Heroes/HeroDisplayController.h"

namespace tindlewick::cards {

/// Whether their cards would look the same.
bool operator==(const HeroDisplay& a, const HeroDisplay& b);

class HeroElement : public grid::PooledElement<HeroDisplay> {
public:
    HeroDisplayController& Controller() const { return *find<HeroDisplayController>(); }
    const HeroDisplay& data() const override { return Controller().heroDisplay(); }
    void setData(const HeroDisplay& display) override { Controller().Init(display); }
};

/// A list of heroes, of which one can be chosen (see Heroes/HeroGrid). It remembers which, whatever is scrolled or
/// built anew. Only who is in sight has a card.
class HeroDisplayGridController : public grid::PooledGridController<HeroDisplay, HeroElement> {
public:
    void Initialize(std::vector<HeroDisplay> heroes);
    void Renew(const heroes::Hero& hero);    ///< who has changed is shown as he is now
    void Clear();                            ///< and nobody is chosen

    void Select(const heroes::Hero& hero);    ///< as a press would, also out of sight
    void Select(const wire::ArmoryPawn& pawn);
    void Deselect();
    HeroDisplayController* GetDisplay(const heroes::Hero& hero) const;
    HeroDisplayController* GetDisplay(const wire::ArmoryPawn& pawn) const;
    HeroDisplayController* GetSelected() const;
    std::optional<glm::ivec2> GetGridPosition(const heroes::Hero& hero) const;    ///< column and row, from 1
    Task<> ScrollTo(heroes::Hero hero, float duration, Ease ease);                ///< unless he is in sight

    Event<HeroDisplay> OnSelected, OnDeselected;
    Event<> OnEmptySelected, OnEmptyDeselected;

private:
    void Created() override;
    void bind(Rect& element, int index, bool isNew) override;
    void Return(HeroElement& element) override;
    void setUp(HeroDisplayController& card);
    void showEmpty();
    int indexOf(const std::string& heroId) const;
    void HandleSelected(HeroDisplay display);
    void HandleDeselected(HeroDisplay display) { OnDeselected(display); }
    void HandleEmptySelected(HeroDisplay);
    void HandleEmptyDeselected(HeroDisplay);

    Ref<ToggleGroup> _toggleGroup;
    Ref<SceneObject> _viewport, _empty;
    FIELDS(_toggleGroup, _viewport, _empty)

    std::string _selected;    // his id
};

}
