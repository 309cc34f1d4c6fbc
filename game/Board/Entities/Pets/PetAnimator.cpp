/*
 * Leads a figure through an ordered row of stances, one neighbour at a time. Setting a stance
 * merely changes the goal; Update compares it with the place held and starts the next transition
 * once the running clip has ended. At the goal, and after a single movement, settle plays the loop
 * of that place.
 */
#include "game/Board/Entities/Pets/PetAnimator.h"

namespace tindlewick::pets {

COMPONENT(PetAnimator, Component)

// Hidden and shown again, it is at once as it was meant to be.
void PetAnimator::Enabled() {
    if (_stances.empty()) return;
    if (placeOf(_stance) < 0) _stance = _stances.begin()->first;
    _place = placeOf(_stance);
    settle();
}

int PetAnimator::placeOf(Stance stance) const {
    auto found = std::ranges::find(_stances, stance, [](auto& entry) { return entry.first; });
    return found == _stances.end() ? -1 : int(found - _stances.begin());
}

void PetAnimator::settle() {
    find<stage::Figure>()->Play((_stances.begin() + _place)->second.loop, _blend);
    _isMoving = false;
}

void PetAnimator::Trigger(const std::string& clip, Stance from) {
    if (_isMoving || _stance != from || placeOf(from) != _place) return;
    find<stage::Figure>()->Play(clip, _blend);
    _isMoving = true;
}

void PetAnimator::Update() {
    auto& figure = *find<stage::Figure>();
    if (_isMoving && !figure.HasEnded()) return;
    const int goal = placeOf(_stance);
    if (goal < 0 || goal == _place) {
        if (_isMoving) settle();
        return;
    }
    // Taken before the place changes, for the way down uses the clips of the stance being left:
    // from 2 to 0, first those of 2, then of 1.
    auto& here = (_stances.begin() + _place)->second;
    if (goal > _place) figure.Play((_stances.begin() + ++_place)->second.into, _blend);
    else {
        --_place;
        figure.Play(here.outOf.empty() ? here.into : here.outOf, _blend, here.outOf.empty());
    }
    _isMoving = true;
}

}
