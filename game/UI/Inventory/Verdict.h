#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Kit/Items/ItemPools.h"

namespace tindlewick::inventory {

/// What one wants to know of a piece first: whom it helps, or who has no use for it. He shows his face beside it.
class Verdict : public Component {
public:
    /// The sentence names {hero}; without one there is no face. Below lies what he wears now, if that is told.
    void Say(const LocalizedString& sentence, const std::string& heroId, const std::optional<items::Item>& worn = {});

private:
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Ref<Image> _face;
    Ref<Text> _sentence;
    Ref<items::UniversalItemElement> _worn;
    FIELDS(_heroesSubsystem, _face, _sentence, _worn)
};

}
