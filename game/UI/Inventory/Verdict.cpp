/*
 * Fills a panel with a sentence about a piece, the portrait of the hero it concerns and what he
 * wears now, and hides the portrait or the worn piece when there is none.
 */
#include "game/UI/Inventory/Verdict.h"

#include "game/Board/Entities/DisplayPawn.h"
#include "protocol/Faces.h"

namespace tindlewick::inventory {

COMPONENT(Verdict, Component)

void Verdict::Say(const LocalizedString& sentence, const std::string& heroId, const std::optional<items::Item>& worn) {
    const auto hero = _heroesSubsystem->GetHeroById(heroId);
    SetActiveSafe(_face->object().parent(), hero != nullptr);
    if (hero) _face->setSprite(entities::portraitOf(hero->type, heroes::faceOf(hero->id), true));
    // Without a hero the placeholder becomes empty text.
    _sentence->SetSubstitution("{hero}", hero ? _heroesSubsystem->GetHeroName(*hero) : std::string());
    _sentence->SetRef(sentence);
    SetActiveSafe(_worn->object().parent(), worn.has_value());
    if (worn) _worn->Init(Create<items::ItemView>(*worn));
}

}
