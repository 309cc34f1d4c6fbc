/*
 * Turns the armory's validation messages into marks on cards and slots and one line of text.
 * Validate runs after a validation and whenever the army has been set up with cards: it takes the
 * old marks away, sets new ones for all messages, and then puts only the first message into words.
 * That text appears only if its code is listed in _errorCodesToHandle and its type has a look;
 * otherwise the frame is hidden. Choosing another pawn redoes just the slot badges.
 */
#include "game/UI/Armory/ArmoryValidator.h"

#include "game/UI/Armory/ArmoryPawnDisplay.h"

namespace tindlewick::armory {

COMPONENT(ArmoryValidator, Component)

using wire::ArmoryErrorCodes, wire::ArmoryMessageType;

/// A message about the whole army names nobody.
static bool isAbout(const ArmoryMessage& message, const std::optional<ArmoryPawn>& pawn) {
    // The message carries its pawn as text, so it has to parse as a Guid before it can be
    // compared. No pawn, a pawn without an id or an unreadable text all count as no match.
    Guid id;
    return pawn && pawn->id && Guid::parse(message.pawn, id) && id == pawn->id;
}

void ArmoryValidator::Created() {
    // The same state that Hide leaves behind, so the first Show fades in from nothing.
    _stateFrame->setAlpha(0);
    SetActiveSafe(&_stateFrame->object(), false);
    _armorySubsystem->OnValidate.add(this, &ArmoryValidator::Validate);
    _army->OnInitialized.add(this, &ArmoryValidator::HandleArmoryInitialized);
    _army->OnSelected.add(this, &ArmoryValidator::HandleHeroSelected);
}

void ArmoryValidator::HandleArmoryInitialized() {
    // The list is gathered anew, or marks would go to cards of the former set-up.
    _heroDisplays.clear();
    for (auto* card : object().findAllBelow<cards::HeroDisplayController>(false)) _heroDisplays.push_back(card);
    Validate();
}

void ArmoryValidator::Validate() {
    for (auto& card : _heroDisplays)
        if (card) card->DeactivateNotification();
    // Has to come before the early returns: without messages the pawn display gets an empty list,
    // and would otherwise keep the badges of the last validation.
    HandleHeroSelected(_army->selected());
    auto& messages = _armorySubsystem->messages();
    if (messages.empty()) return Hide(false).forget();
    HandleNotifications();
    auto& first = messages[0];
    if (std::ranges::find(_errorCodesToHandle, first.code) == _errorCodesToHandle.end())
        return Hide(false).forget();    // the other part's panel tells it
    HandleMessageText(first);
    // Without a look the frame would still wear the colours of an earlier message, so it goes at
    // once instead of fading.
    if (!HandleMessageType(first.messageType)) return Hide(true).forget();
    Show().forget();
}

// What is missing, or too much.
std::optional<std::pair<std::string_view, int>> ArmoryValidator::AmountOf(const ArmoryMessage& message) const {
    const int cap = _armorySubsystem->GetAncientPowerCap(), least = _armorySubsystem->GetAncientPowerMinimum(),
              power = _armorySubsystem->GetCurrentArmoryAp(false);
    const int core = int(std::ranges::count(_armorySubsystem->pawns(), true, &ArmoryPawn::isCore));
    switch (message.code) {
    case ArmoryErrorCodes::NotEnoughAncientPower:
        // A cap of 200 and a power of 150 give 50, and a power above the cap gives 0. The inner
        // max keeps the upper bound from falling below the lower one, which std::clamp does not
        // allow.
        return std::pair("{AMOUNT}", std::clamp(cap - power, 0, std::max(cap, 0)));
    case ArmoryErrorCodes::TooManyPawns:
    // Both codes tell the distance to CORE_SIZE: two pawns too many and two too few both give 2.
    case ArmoryErrorCodes::NotEnoughPawns: return std::pair("{AMOUNT}", std::abs(ArmorySubsystem::CORE_SIZE - core));
    case ArmoryErrorCodes::MinLimitsNotReached:
        // With a minimum of 100, a power of 60 and a subtrahend of 10 this gives 30.
        return std::pair("{MINAP}", std::abs(least - power - _configSubsystem->gameplay().minAncientPowerSubtrahend));
    case ArmoryErrorCodes::NotEnoughAncientPowerForStar: return std::pair("{MINAP}", std::abs(power - least));
    default: return {};
    }
}

void ArmoryValidator::HandleMessageText(const ArmoryMessage& message) {
    auto* text = _errorConfig->GetError(message.code, message.messageType);
    if (!text) return;
    if (auto amount = AmountOf(message)) _messageText->SetSubstitution(amount->first, std::to_string(amount->second));
    _messageText->SetRef(*text);
}

bool ArmoryValidator::HandleMessageType(ArmoryMessageType type) {
    auto* look = _looks.find(type);
    if (!look) return false;
    _stateImage->setColor(look->color);
    _messageText->setColor(look->fontColor);
    _textboxImage->setSprite(look->sprite);
    return true;
}

// ---- marks
void ArmoryValidator::HandleNotifications() {
    // Only adds marks; Validate has cleared the old ones before.
    for (auto& message : _armorySubsystem->messages())
        for (auto& card : _heroDisplays)
            if (card && isAbout(message, card->heroDisplay().armoryPawn)) card->ActivateNotification();
}

void ArmoryValidator::HandleHeroSelected(const cards::HeroDisplay& display) {
    if (!_army->pawnDisplay()) return;
    std::vector<items::Category> slots;
    for (auto& message : _armorySubsystem->messages())
        if (isAbout(message, display.armoryPawn)) slots.push_back(message.slot);
    _army->pawnDisplay()->ShowBadges(slots);
}

// ---- coming and going
Task<> ArmoryValidator::Show() {
    co_await scope.join();
    co_await _fading.newest();
    SetActiveSafe(&_stateFrame->object(), true);
    co_await _stateFrame->tweenAlpha(1, _fadeAnimationSettings.duration).ease(_fadeAnimationSettings.easing);
}

Task<> ArmoryValidator::Hide(bool instant) {
    co_await scope.join();
    co_await _fading.newest();
    // An invisible frame needs no fade and is just switched off.
    if (_stateFrame->alpha() > 0)
        co_await _stateFrame->tweenAlpha(0, instant ? 0 : _fadeAnimationSettings.duration)
            .ease(_fadeAnimationSettings.easing);
    SetActiveSafe(&_stateFrame->object(), false);
}

}
