#pragma once

#include "game/Board/Effects/VisualEffect.h"
#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Entities/Locations.h"
#include "protocol/Items.h"
#include "protocol/MatchRecords.h"

namespace tindlewick::entities {

/// One of the people of a class, by the look that a hero or a pawn has.
std::string portraitOf(wire::PawnType type, int look, bool isOwn);

/// A pawn as it is shown without a match: on the stage behind the hub, and in the previews of its screens.
class DisplayPawn : public Component {
public:
    wire::PawnType type() const { return _type; }
    animations::AnimationController& animations() const { return *find<animations::AnimationController>(); }
    Locations& locations() const { return *find<Locations>(); }
    bool isGhost() const { return _isGhost; }
    void Setup(bool enableNavigation, bool isGhost);
    void ShowLook(int look);                ///< which of the people of its class it is
    DisplayPawn& Ghost();                   ///< a see-through copy beside it, which fades in
    void Equip(const items::Item& item);    ///< shows what he holds or wears
    void Equip(items::NftType weapon);      ///< shows its skin
    void PutOn(const items::Item& item);    ///< and it flashes, unless he holds the like already

private:
    wire::PawnType _type = wire::PawnType::None;
    effects::VisualEffectDefinition _putOn;
    FIELDS(_type, _putOn)
    bool _isGhost = false;
};

}
