#pragma once

#include "game/Core/Match/Action.h"
#include "game/Kit/Heroes/PawnFilter.h"
#include "game/Kit/Tutorial/TutorialPopover.h"

namespace tindlewick::tutorial {

/// What a step says, and where from the pointer.
struct Saying {
    LocalizedString text;
    Position position = Position::BottomCenter;
    vec2 offset{0};            ///< in sizes of the speech
    std::int32_t times = 0;    ///< how often it is worth reading; 0: always
    FIELDS(text, position, offset, times)
};

/// All that the lessons say, and how long their moves take: assets/Tutorial/LessonBook.yaml, in the order of the match.
class LessonBook : public SingleAsset {
public:
    // ---- how one wins
    Saying aim, flames;
    // ---- picking
    Saying clickOnHero, clickOnAutoPick, clickOnConfirm;
    // ---- placing
    Saying armoryExplanation, armoryFilterExplanation, placeableCards, summoningsExplanation;    ///< any or none
    Map<cards::Filter, Saying> clickOnFilter;
    Saying clickOnCard, placeGhost, clickOnAutoPlace, firstEndPlacing;
    // ---- playing: what any turn may need
    Map<wire::PawnType, Saying> selectPawn;
    Map<actions::ActionType, Saying> planAction, execAction;
    // ---- the player's first turn and the opponent's
    Map<wire::PawnType, Saying> post;    ///< where each of them waits
    Saying moveStamina, nextWalker, restOfStamina, staminaEmpty, firstEndTurn, opponentCapturesPoint, ownCommanderHit;
    // ---- the player's second turn
    Saying strikeBack, nextStriker, stunNext, strengths, attackStamina, approach, skills, selectSkill, beam, takeFlame,
        capturePoint, heal;
    // ---- what the player plays by himself
    Saying restOfTurn, freeTurn, freeTurnAgain, turnTimer, won, opponentGivesUp;

    float pointerSeconds = 0.25f, cameraSeconds = 0.5f;
    std::int32_t pickDelay = 250, placeDelay = 1000,
                 hitDelay = 750;    ///< milliseconds between what the player watches
    FIELDS(aim, flames, clickOnHero, clickOnAutoPick, clickOnConfirm, armoryExplanation, armoryFilterExplanation,
           placeableCards, summoningsExplanation, clickOnFilter, clickOnCard, placeGhost, clickOnAutoPlace,
           firstEndPlacing, selectPawn, planAction, execAction, post, moveStamina, nextWalker, restOfStamina,
           staminaEmpty, firstEndTurn, opponentCapturesPoint, ownCommanderHit, strikeBack, nextStriker, stunNext,
           strengths, attackStamina, approach, skills, selectSkill, beam, takeFlame, capturePoint, heal, restOfTurn,
           freeTurn, freeTurnAgain, turnTimer, won, opponentGivesUp, pointerSeconds, cameraSeconds, pickDelay,
           placeDelay, hitDelay)
};

}
