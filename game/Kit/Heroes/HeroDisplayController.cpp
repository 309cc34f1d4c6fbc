/*
 * Fills a hero's card from whichever sources its display holds: a match pawn, an armory pawn or a
 * hero. The other Init overloads only build a HeroDisplay and end in the one that takes it, which
 * stores it, draws the state and then power, portrait and name. The stored display is what later
 * redraws and the events read, so a card that is bound anew reports whom it shows now.
 */
#include "game/Kit/Heroes/HeroDisplayController.h"

#include "engine/widgets/Theme.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/Match.h"
#include "protocol/Faces.h"

namespace tindlewick::cards {

DATA_ASSET(HeroesConfig, SingleAsset)
DATA_ASSET(DisplayPawnConfig, SingleAsset)
COMPONENT(CardToggle, Toggle)
COMPONENT(HeroDisplayController, ChoosableCard)

const SceneObject* DisplayPawnConfig::GetDisplayPawn(wire::PawnType type) const {
    auto* found = _displayPawns.find(type);
    return found ? &library().get(found->path) : nullptr;
}

void CardToggle::OnPointerClick(PointerEvent& event) {
    Toggle::OnPointerClick(event);
    // Asks Selectable by name, passing over any answer Toggle gives of its own, so a press can be
    // told even where the toggle refuses to be chosen.
    if (event.pointer >= InputEvent::mouse && Selectable::isInteractable()) OnPressed();
}

void HeroDisplayController::Created() {
    _toggle->onValueChanged.add(this, [this](bool on) { (on ? OnSelected : OnDeselected)(_heroDisplay); });
    find<CardToggle>()->OnPressed.add(this, [this] { OnHeroClicked(this); });
    if (_emptyToggle)
        _emptyToggle->onValueChanged.add(this,
                                         [this](bool on) { (on ? OnEmptySelected : OnEmptyDeselected)(_heroDisplay); });
    _heroLevelController->OnExpChanged.add(this, &HeroDisplayController::showLevelUp);
}

// ---- what it shows ------------------------------------------------------------------------------------------------
void HeroDisplayController::Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled) {
    HeroDisplaySettings settings;
    // Without a match the default settings stand: read-only and friendly. In a match, a pawn that
    // has a ghost there is read-only.
    if (auto* match = _matchSubsystem->match())
        settings = {.readOnly = bool(match->state().GetGhost(pawn.id)),
                    .heroIsFriendly = pawn.player == match->player()};
    Init(pawn, allowSelectionWhenDisabled, settings);
}

void HeroDisplayController::Init(const wire::GameplayPawn& pawn, bool allowSelectionWhenDisabled,
                                 HeroDisplaySettings settings) {
    _allowSelectionWhenDisabled = allowSelectionWhenDisabled;
    // The hero is put together from the pawn itself, not looked up by id as for an armory pawn, so
    // level and experience are those the match knows.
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
    auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
    Init({hero ? std::optional(*hero) : std::nullopt, pawn, {}, settings});
}

void HeroDisplayController::Init(HeroDisplay display) {
    _heroDisplay = std::move(display);
    if (_emptyToggle) SetActiveSafe(&_emptyToggle->object(), _heroDisplay.IsEmpty());
    if (auto& settings = _heroDisplay.settings) _toggle->setIsDisabled(settings->readOnly);
    // This must come before showLevelUp, because it hands the hero to the level controller, which
    // is then asked whether the level is full.
    showState();
    showLevelUp();
    SetActiveSafe(_newcomer, _heroDisplay.settings && _heroDisplay.settings->isNew);
    SetActiveSafe(_idle, _heroDisplay.settings && _heroDisplay.settings->isIdle);
    // From here on there is a hero, a match pawn or an armory pawn that isn't empty; the bare
    // dereferences below rest on that.
    if (_heroDisplay.IsEmpty()) return;

    auto& [hero, armoryPawn, pawn, settings] = _heroDisplay;
    // The match pawn brings its number along, an armory pawn has it worked out by the armory, and
    // only a hero alone falls back on his own attributes.
    if (pawn) showPower(pawn->ancientPower);
    else if (armoryPawn) showPower(_armorySubsystem->GetAncientPower(*armoryPawn));
    else if (hero->definition) showPower(hero->GetAttributes().numbers().ancientPower);
    auto* look = hero ? _heroesConfig->GetAppearance(hero->heroType) : nullptr;
    auto* pawnLook = _pawnConfig->GetAppearance(hero ? hero->type : armoryPawn ? armoryPawn->type : pawn->type);
    if (pawn) _portrait->setSprite(entities::portraitOf(*pawn, isFriendly()));
    else if (hero && hero->id != "-1")    // who is to be hired has no face of his own yet
        _portrait->setSprite(entities::portraitOf(hero->type, heroes::faceOf(hero->id), isFriendly()));
    else if (look) _portrait->setSprite(look->portrait);
    else if (pawnLook) _portrait->setSprite(pawnLook->portrait);
    // A hero's own name goes first, then that of his hero type, then that of his class.
    if (hero && !hero->name.empty()) _name->setText(hero->name);
    else if (look) _name->SetRef(look->name);
    else if (pawnLook) _name->SetRef(pawnLook->name);
    if (!pawnLook) return;
    _icon->setSprite(pawnLook->icon);
    _icon->setColor(pawnLook->color);
    if (_wash) _wash->setColor(pawnLook->color);
}

void HeroDisplayController::showPower(int ancientPower) {
    _ancientPower = ancientPower;
    _apText->setText(std::to_string(ancientPower));
}

// Where more experience is of no use until the hero has broken through.
void HeroDisplayController::showLevelUp() {
    auto& hero = _heroDisplay.hero;
    bool isAsked = _heroDisplay.settings && _heroDisplay.settings->showLevelUp;
    // The level controller is asked last, after it is known that there is a hero with a definition
    // and levels left to reach.
    const bool canRise =
        isAsked && hero && hero->definition && !hero->isMaxLevel() && _heroLevelController->CurrentLevelFull();
    SetActiveSafe(_levelUp, canRise);
    SetActiveSafe(_betterGear, _heroDisplay.settings && _heroDisplay.settings->hasBetterGear);
}

// ---- whether it can be chosen -------------------------------------------------------------------------------------
Toggle& HeroDisplayController::face() const {
    // Selecting, deselecting and asking all go through this choice, so the display has to be set
    // before any of them.
    return _emptyToggle && _heroDisplay.IsEmpty() ? *_emptyToggle : *_toggle;
}

void HeroDisplayController::Select(bool invokeEvents) {
    if (invokeEvents) face().setIsOn(true);
    else face().SetIsOnWithoutNotify(true);
}

// Runs after Init and after each SetEnabled that isn't held back by a flag, so it derives
// everything from the grey state and the stored display.
void HeroDisplayController::showState() {
    bool isEnabled = IsEnabled();
    find<Image>()->setSprite(!isEnabled ? "CardOff" : isFriendly() ? "HeroCard" : "FoeCard");
    const bool isGrown = _heroDisplay.hero && _heroDisplay.hero->level >= _grownFrom;
    // Being off outranks being a foe, and that outranks the level: at level 12 a friend gets the
    // brass edge, a foe still FoeCardEdge, and either one CardEdgeOff when disabled.
    _edge->setSprite(!isEnabled      ? "CardEdgeOff"
                     : !isFriendly() ? "FoeCardEdge"
                     : isGrown       ? "CardEdgeBrass"
                                     : "CardEdge");
    if (_wash) SetActiveSafe(&_wash->object(), isEnabled);
    if (_light) {
        auto& hero = _heroDisplay.hero;
        // Neither a hero without an id nor one still to be hired, whose id is -1, gets a light
        // behind the head.
        const bool isSomebody = hero && !hero->id.empty() && hero->id != "-1";
        SetActiveSafe(&_light->object(), isSomebody && isEnabled);
        _light->setSprite(isFriendly() ? "HeadLight" : "FoeLight");
        auto* look = isSomebody ? _pawnConfig->GetAppearance(hero->type) : nullptr;
        if (look) _light->setColor(look->light);
    }
    auto ink = isEnabled ? std::nullopt : std::optional(Theme::current().color("dim"));
    _name->setColor(ink);
    _apText->setColor(ink);
    // An armory pawn whose hero wasn't found is shown as level 1. An empty place leaves the level
    // controller untouched.
    if (!_heroDisplay.IsEmpty())
        _heroLevelController->Init(_heroDisplay.hero.value_or(heroes::Hero{.level = 1}), !isEnabled);
}

}
