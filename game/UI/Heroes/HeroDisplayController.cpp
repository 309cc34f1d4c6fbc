#include "game/UI/Heroes/HeroDisplayController.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Theme.h"
#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::cards {

DATA_ASSET(HeroesConfig, SingleAsset)
DATA_ASSET(DisplayPawnConfig, SingleAsset)
COMPONENT(CardToggle, Toggle)
COMPONENT(HeroDisplayController, Component)

void CardToggle::OnPointerClick(PointerEvent& event) {
    Toggle::OnPointerClick(event);
    if (event.pointer >= InputEvent::mouse && Selectable::isInteractable()) OnPressed();
}

void HeroDisplayController::Created() {
    _toggle->onValueChanged.add(this, [this](bool on) { (on ? OnSelected : OnDeselected)(_heroDisplay); });
    _toggle->OnPressed.add(this, [this] { OnHeroClicked(this); });
}

void HeroDisplayController::Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled,
                                 HeroDisplaySettings settings) {
    _allowSelectionWhenDisabled = allowSelectionWhenDisabled;
    heroes::Hero hero{.id = pawn.heroId,
                      .nftId = pawn.nftId,
                      .level = pawn.level,
                      .exp = pawn.exp,
                      .type = pawn.type,
                      .name = pawn.name,
                      .heroType = pawn.heroType,
                      .definition = {}};
    wire::ArmoryPawn armoryPawn{pawn.id, pawn.heroId, pawn.type, pawn.equipment, pawn.isCore};
    Init({std::move(hero), std::move(armoryPawn), pawn, settings});
}

void HeroDisplayController::Init(HeroDisplay display) {
    _heroDisplay = std::move(display);
    auto& settings = _heroDisplay.settings;
    if (settings) _toggle->setIsDisabled(settings->readOnly);
    showState();
    if (auto& pawn = _heroDisplay.gameplayPawn) _apText->setText(std::to_string(pawn->ancientPower));
    if (!_heroDisplay.hero) return;

    auto& hero = *_heroDisplay.hero;
    bool isFriendly = !settings || settings->heroIsFriendly;
    auto* look = _heroesConfig->GetAppearance(hero.heroType);
    auto* pawnLook = _pawnConfig->GetAppearance(hero.type);
    if (auto& pawn = _heroDisplay.gameplayPawn) _portrait->setSprite(entities::portraitOf(*pawn, isFriendly));
    else if (look) _portrait->setSprite(look->portrait);
    if (!hero.name.empty()) _name->setText(hero.name);
    else if (look) _name->SetRef(look->name);
    if (pawnLook) _icon->setSprite(pawnLook->icon);
    _levelText->SetSubstitution("{level}", std::to_string(hero.level));
}

void HeroDisplayController::Select(bool invokeEvents) {
    if (invokeEvents) _toggle->setIsOn(true);
    else _toggle->SetIsOnWithoutNotify(true);
}

void HeroDisplayController::SetEnabled(bool value) {
    if (value && _flags) return;
    _isEnabled = value;
    bool isReadOnly = _heroDisplay.settings && _heroDisplay.settings->readOnly;
    _toggle->setIsDisabled(isReadOnly || (!value && (_flags || !_allowSelectionWhenDisabled)));
    showState();
}

void HeroDisplayController::showState() {
    bool isFriendly = !_heroDisplay.settings || _heroDisplay.settings->heroIsFriendly;
    find<Image>()->setSprite(!_isEnabled ? "CardOff" : isFriendly ? "HeroCard" : "FoeCard");
    _edge->setSprite(!_isEnabled ? "CardEdgeOff" : isFriendly ? "CardEdge" : "FoeCardEdge");
    _portrait->setGrey(!_isEnabled);
    auto ink = _isEnabled ? std::nullopt : std::optional(Theme::current().color("dim"));
    _name->setColor(ink);
    _apText->setColor(ink);
}

void HeroDisplayController::set(CardFlag flag, bool value, bool instant) {
    if (has(flag) == value) return;
    _flags ^= 1 << int(flag);
    SetEnabled(!value);
    auto* text = _flagTexts.find(flag);
    if (!text) return;

    auto& place = _flag->transform();
    killTweens(_flag.get());
    if (value) {
        _flagText->SetRef(*text);
        _flag->setActive(true);
        place.setLocalScale(vec3(0));
        place.setLocalRotation(quat(1, 0, 0, 0));
    }
    float seconds = instant ? 0 : _flagDuration;
    auto easing = value ? Ease::OutBack : Ease::InBack;
    auto rotation = glm::angleAxis(glm::radians(value ? _flagRotation : 0.f), vec3(0, 0, 1));
    tweenLocalRotation(place, rotation, seconds).ease(easing);
    tweenLocalScale(place, vec3(value), seconds).ease(easing).onComplete([this, value] { _flag->setActive(value); });
}

}
