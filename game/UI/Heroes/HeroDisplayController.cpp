/*
 * Fills one card from a hero, an armory pawn or a match pawn, and lets it be chosen. The Init
 * overloads that take a pawn build a HeroDisplay and end in the one that stores it, which has to
 * happen first, as the drawing methods and face() read it from there. Whether the card is grey is
 * kept by the gray scale applier: SetEnabled switches it, and showState then picks sprites and ink
 * to match. Flags work through SetEnabled too.
 */
#include "game/UI/Heroes/HeroDisplayController.h"

#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Theme.h"
#include "game/Core/Match/Match.h"
#include "game/Gameplay/Entities/Pawn.h"

namespace tindlewick::cards {

DATA_ASSET(HeroesConfig, SingleAsset)
DATA_ASSET(DisplayPawnConfig, SingleAsset)
COMPONENT(CardToggle, Toggle)
COMPONENT(HeroDisplayController, Component)

const SceneObject* DisplayPawnConfig::GetDisplayPawn(wire::PawnType type) const {
    auto* found = _displayPawns.find(type);
    return found ? &library().get(found->path) : nullptr;
}

void CardToggle::OnPointerClick(PointerEvent& event) {
    Toggle::OnPointerClick(event);
    // Selectable's own check is called by name, so no override further down can answer instead.
    if (event.pointer >= InputEvent::mouse && Selectable::isInteractable()) OnPressed();
}

void HeroDisplayController::Created() {
    // The display is read when the event fires, so a card that was filled anew reports whom it
    // shows now.
    _toggle->onValueChanged.add(this, [this](bool on) { (on ? OnSelected : OnDeselected)(_heroDisplay); });
    _toggle->OnPressed.add(this, [this] { OnHeroClicked(this); });
    if (_emptyToggle)
        _emptyToggle->onValueChanged.add(this,
                                         [this](bool on) { (on ? OnEmptySelected : OnEmptyDeselected)(_heroDisplay); });
    _heroLevelController->OnExpChanged.add(this, &HeroDisplayController::showLevelUp);
}

// ---- what it shows ------------------------------------------------------------------------------------------------
void HeroDisplayController::Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled) {
    HeroDisplaySettings settings;
    // In a match the card is read-only once the state has a ghost for this pawn's id. Without a
    // match the defaults hold: read-only and friendly.
    if (auto* match = _matchSubsystem->match())
        settings = {.readOnly = bool(match->state().GetGhost(pawn.id)),
                    .heroIsFriendly = pawn.player == match->player()};
    Init(pawn, allowSelectionWhenDisabled, settings);
}

void HeroDisplayController::Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled,
                                 HeroDisplaySettings settings) {
    _allowSelectionWhenDisabled = allowSelectionWhenDisabled;
    // Level, experience and name are the match pawn's own. Only the definition is looked up, by
    // hero type.
    heroes::Hero hero{.id = pawn.heroId,
                      .nftId = pawn.nftId,
                      .level = pawn.level,
                      .exp = pawn.exp,
                      .type = pawn.type,
                      .name = pawn.name,
                      .heroType = pawn.heroType,
                      .definition = _heroesSubsystem->GetHeroDefinitionByType(pawn.heroType)};
    wire::ArmoryPawn armoryPawn{pawn.id, pawn.heroId, pawn.type, pawn.equipment, pawn.isCore};
    Init({std::move(hero), std::move(armoryPawn), pawn, settings});
}

void HeroDisplayController::Init(const wire::ArmoryPawn& pawn, HeroDisplaySettings settings) {
    // An unknown hero id leaves the hero out, yet the display isn't empty, because the armory pawn
    // is set.
    auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
    Init({hero ? std::optional(*hero) : std::nullopt, pawn, {}, settings});
}

void HeroDisplayController::Init(HeroDisplay display) {
    _heroDisplay = std::move(display);
    if (_emptyToggle) SetActiveSafe(&_emptyToggle->object(), _heroDisplay.IsEmpty());
    if (auto& settings = _heroDisplay.settings) _toggle->setIsDisabled(settings->readOnly);
    showState();
    showLevelUp();
    if (!_heroDisplay.hero) return;

    auto& hero = *_heroDisplay.hero;
    auto& pawn = _heroDisplay.gameplayPawn;
    // A match pawn brings its power along. For a hero alone it is worked out from his attributes,
    // which is tried only when he has a definition.
    if (pawn) _apText->setText(std::to_string(pawn->ancientPower));
    else if (!_heroDisplay.armoryPawn && hero.definition)
        _apText->setText(std::to_string(hero.GetAttributes().numbers().ancientPower));
    auto* look = _heroesConfig->GetAppearance(hero.heroType);
    auto* pawnLook = _pawnConfig->GetAppearance(hero.type);
    if (pawn) _portrait->setSprite(entities::portraitOf(*pawn, isFriendly()));
    else if (look) _portrait->setSprite(look->portrait);
    // A name of his own goes before the one of his type.
    if (!hero.name.empty()) _name->setText(hero.name);
    else if (look) _name->SetRef(look->name);
    if (pawnLook) _icon->setSprite(pawnLook->icon);
}

// Where more experience is of no use until the hero has broken through.
void HeroDisplayController::showLevelUp() {
    // Runs after showState in Init, since CurrentLevelFull asks the level controller, which gets
    // its hero there. Missing settings count as not asked for, whereas isFriendly takes them as a
    // yes.
    auto& hero = _heroDisplay.hero;
    bool isAsked = _heroDisplay.settings && _heroDisplay.settings->showLevelUp;
    SetActiveSafe(_levelUp, isAsked && hero && hero->definition && !hero->isMaxLevel()
                                && _heroLevelController->CurrentLevelFull());
}

// ---- whether it can be chosen -------------------------------------------------------------------------------------
Toggle& HeroDisplayController::face() const {
    return _emptyToggle && _heroDisplay.IsEmpty() ? *_emptyToggle : static_cast<Toggle&>(*_toggle);
}

void HeroDisplayController::Select(bool invokeEvents) {
    // With events this ends in OnSelected, just as a press does; without them only the mark
    // changes.
    if (invokeEvents) face().setIsOn(true);
    else face().SetIsOnWithoutNotify(true);
}

void HeroDisplayController::AddTo(ToggleGroup& group) {
    _toggle->setToggleGroup(&group);
    // Both toggles share the group, so the empty place and the cards put each other out.
    if (_emptyToggle) _emptyToggle->setToggleGroup(&group);
}

void HeroDisplayController::SetEnabled(bool value) {
    // With two flags set, clearing one still leaves _flags above zero, so the card stays grey
    // until the other is cleared as well.
    if (value && _flags) return;
    if (value) _grayScaleApplier->Deactivate();
    else _grayScaleApplier->Activate();
    bool isReadOnly = _heroDisplay.settings && _heroDisplay.settings->readOnly;
    // Read-only blocks in each case. Otherwise an enabled card can be chosen, and a grey one only
    // if it has no flag and _allowSelectionWhenDisabled is true.
    _toggle->setIsDisabled(isReadOnly || (!value && (_flags || !_allowSelectionWhenDisabled)));
    // Comes after the applier, because IsEnabled reads the grey state from it.
    showState();
}

void HeroDisplayController::showState() {
    bool isEnabled = IsEnabled();
    find<Image>()->setSprite(!isEnabled ? "CardOff" : isFriendly() ? "HeroCard" : "FoeCard");
    _edge->setSprite(!isEnabled ? "CardEdgeOff" : isFriendly() ? "CardEdge" : "FoeCardEdge");
    auto ink = isEnabled ? std::nullopt : std::optional(Theme::current().color("dim"));
    _name->setColor(ink);
    _apText->setColor(ink);
    if (_heroDisplay.hero) _heroLevelController->Init(*_heroDisplay.hero, !isEnabled);
}

void HeroDisplayController::set(CardFlag flag, bool value, bool instant) {
    // The next line flips the bit, so setting a flag twice would clear it without this check.
    if (has(flag) == value) return;
    // SquadSizeReached is 2 and so has bit 4: with Overpowered already set, _flags goes from 1 to
    // 5. This must precede SetEnabled, which reads _flags.
    _flags ^= 1 << int(flag);
    SetEnabled(!value);
    auto* text = _flagTexts.find(flag);
    if (!text) return;

    auto& place = _flag->transform();
    // A hiding still under way would otherwise switch the flag off at its end, after it was shown
    // again.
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
    // Scale goes to 1 or 0. When hiding, the object is switched off only at the end, so the
    // shrinking can be seen.
    tweenLocalScale(place, vec3(value), seconds).ease(easing).onComplete([this, value] { _flag->setActive(value); });
}

}
