#pragma once

#include "game/Kit/Heroes/HeroDisplayController.h"

namespace tindlewick::cards {

/// Whether their cards would look the same.
bool operator==(const HeroDisplay& a, const HeroDisplay& b);

class HeroElement : public ChoiceElement<HeroDisplay> {
public:
    HeroDisplayController& card() const { return *find<HeroDisplayController>(); }
    const HeroDisplay& data() const override { return card().heroDisplay(); }
    void setData(const HeroDisplay& display) override { card().Init(display); }
    static std::string idOf(const HeroDisplay& display) { return display.hero ? display.hero->id : ""; }
};

/// A list of heroes, of which one can be chosen (see Heroes/HeroGrid). Only who is in sight has a card.
class HeroDisplayGridController : public ChoiceGridController<HeroDisplay, HeroElement> {
public:
    void Renew(const heroes::Hero& hero);    ///< who has changed is shown as he is now
    void Clear();                            ///< and nobody is chosen

    void Select(const heroes::Hero& hero);    ///< as a press would, also out of sight
    void Select(const wire::ArmoryPawn& pawn);
    void Deselect();
    HeroDisplayController* GetDisplay(const heroes::Hero& hero) const;
    HeroDisplayController* GetDisplay(const wire::ArmoryPawn& pawn) const;
    std::optional<glm::ivec2> GetGridPosition(const heroes::Hero& hero) const;    ///< column and row, from 1
    Task<> ScrollTo(heroes::Hero hero, float duration, Ease ease);                ///< unless he is in sight

private:
    int indexOf(const std::string& heroId) const;
};

}
