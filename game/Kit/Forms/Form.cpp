/*
 * A form checks its input, sends it and tells what went wrong. Submit runs the validators through
 * IsValid, then Send, which each kind of form supplies; a failure goes to HandleFailure, which by
 * default leaves it to the player's messages, while blame writes it on the form's own line and
 * marks the field. SubmitButton drives Submit and shows loading around it. Message fades a line in
 * and out again, and InputNavigationController moves the focus between fields and passes on Enter
 * and Escape.
 */
#include "game/Kit/Forms/Form.h"

#include "game/Core/Communication/MessageTexts.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Overlays/UIInstancer.h"
#include "protocol/Backend.h"

namespace tindlewick::forms {

COMPONENT(InputFieldErrorState, Component)
COMPONENT(Validator, Component)
COMPONENT(FieldValidator, Validator)
COMPONENT(HasLength, FieldValidator)
COMPONENT(MaxLength, FieldValidator)
COMPONENT(IsEmpty, FieldValidator)
COMPONENT(IsOneWord, FieldValidator)
COMPONENT(IsEqualTo, FieldValidator)
COMPONENT(IsEmail, FieldValidator)
COMPONENT(Form, Component)
COMPONENT(SubmitButton, loading::Loadable)
COMPONENT(Message, Component)
COMPONENT(InputNavigationController, Component)

void InputFieldErrorState::show(bool error) {
    _fieldBackgroundComponent->setSprite(error ? _errorBackground : _fieldBackground);
    if (_errorIconComponent) SetActiveSafe(&_errorIconComponent->object(), error);
    if (!_placeHolderComponent) return;
    // Kept at the first call, before any error colour is set, so the way back is known even if
    // that call reports an error.
    if (!_placeholderColor) _placeholderColor = _placeHolderComponent->color();
    _placeHolderComponent->setColor(error ? _placeholderErrorColor : *_placeholderColor);
}

// ---- validators
bool Validator::report(bool isGood) const {
    if (_errorState) isGood ? _errorState->ResetErrorState() : _errorState->ApplyErrorState();
    return isGood;
}

int FieldValidator::length() const {
    int units = 0;
    // Counts UTF-16 units in UTF-8 text: continuation bytes add nothing, and a lead byte of a
    // four-byte character adds 2. A two-byte letter gives 1.
    for (unsigned char c : text()) units += (c & 0xC0) == 0x80 ? 0 : c >= 0xF0 ? 2 : 1;
    return units;
}

// A name, one @ and a host; quoted names and literal addresses are nobody's.
bool isEmailAddress(std::string_view text) {
    const auto at = text.find('@');
    if (at == text.npos || text.size() > 254) return false;
    auto isDotted = [](std::string_view part, std::string_view others) {
        // Starting as true makes an empty part fail, and a leading dot too; "a..b" fails at its
        // second dot, "a." at the end.
        bool afterDot = true;    // neither first nor last nor twice
        for (unsigned char c : part) {
            if (c == '.') {
                if (std::exchange(afterDot, true)) return false;
            } else if (std::isalnum(c) || c >= 0x80 || others.find(char(c)) != others.npos) afterDot = false;
            else return false;
        }
        return !afterDot;
    };
    // Neither list holds an @, so a second one makes the host fail.
    return isDotted(text.substr(0, at), "!#$%&'*+-/=?^_`{|}~") && isDotted(text.substr(at + 1), "-");
}
// An empty text fails before report is reached, so the field's error state stays as it was.
bool IsEmail::Validate() { return !text().empty() && report(isEmailAddress(text())); }

// ---- the form
bool Form::IsValid(bool spawnErrorMessage) {
    // A line left from an earlier check would otherwise outlast the mistake it tells of.
    if (!spawnErrorMessage && _messageTextControl) SetActiveSafe(&_messageTextControl->object(), false);
    std::string message;
    for (auto& validator : _validators)    // all of them: each colours its field
        if (!validator->Validate() && message.empty()) message = validator->GetErrorMessage();
    if (message.empty()) return true;
    if (spawnErrorMessage) ui::UIInstancer::Instance()->SpawnErrorMessage(message).forget();
    else say(message);
    return false;
}

void Form::say(const std::string& message) {
    if (!_messageTextControl) return;
    _messageTextControl->setText(message);
    SetActiveSafe(&_messageTextControl->object(), true);
}

void Form::blame(InputField& field, std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) {
        if (refusal.inner) return Form::HandleFailure(failure);    // it isn't the field's fault
        say(library().single<config::GameErrorMessageLocalizationConfig>().GetMessage(refusal.code, refusal.what()));
    } catch (const std::exception&) { return Form::HandleFailure(failure); }
    if (auto* state = field.find<InputFieldErrorState>()) state->ApplyErrorState();
}

void Form::HandleFailure(std::exception_ptr failure) { player::playerMessages().ShowErrorMessage(failure); }

Task<bool> Form::Submit() {
    if (!IsValid(tellsInBanner())) co_return false;
    std::exception_ptr failure;
    try {
        co_await Send();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) HandleFailure(failure);
    co_return !failure;
}

// ---- its button
void SubmitButton::Created() {
    Loadable::Created();
    if (!_form) _form = findAbove<Form>();
    if (!_popup) _popup = findAbove<popups::Popup>();
}

Task<> SubmitButton::Click() {
    StartLoad(false);
    auto submitting = _form->Submit();
    // Keeps the loading state up for at least this long, even if the answer comes sooner.
    co_await Delay(minLoadingTime());
    const bool isDone = co_await submitting;
    if (isDone) {
        OnSubmitSuccess();
        if (_popup) _popup->Yes();
    }
    EndLoad(false, true);
}

// ---- a line
void Message::Show() {
    SetActiveSafe(&object(), true);
    killTweens(_canvasGroup.get());
    _canvasGroup->setAlpha(0);
    _canvasGroup->tweenAlpha(1, _animationSpeed).ease(_animationEase);
    auto* rect = find<Rect>();
    rect->setAtY(_originPositionY);
    tweenTo([rect] { return rect->at().y; }, [rect](float y) { rect->setAtY(y); }, _targetPositionY, _animationSpeed)
        .target(rect)
        .ease(_animationEase);
    // In milliseconds, with the fade-in counted: an animation of 0.5 and a visibility of 3 hide it
    // after 3500.
    const int readable = int(_animationSpeed * 1000) + _visibilityDuration * 1000;
    PlanAction(
        this,
        [this, show = ++_shows] {
            if (show == _shows) Hide(true);
        },
        readable);
}

void Message::Hide(bool disable) {
    killTweens(_canvasGroup.get());
    auto fading = _canvasGroup->tweenAlpha(0, _animationSpeed).ease(_animationEase);
    // Without disable the object stays active, only transparent.
    if (disable) fading.onComplete([this] { SetActiveSafe(&object(), false); });
}

// ---- the keyboard
void InputNavigationController::Created() {
    _uiControls = std::make_unique<input::UIControls>();
    auto& actions = _uiControls->UI;
    for (auto* action : {&actions.Tab, &actions.Enter, &actions.Escape, &actions.LeftShift}) action->setEnabled(true);
}

void InputNavigationController::Enabled() {
    auto& actions = _uiControls->UI;
    auto hear = [this](InputAction& action, auto handle) {
        _listening.atEnd(action.performed.add(this, [this, handle](const InputContext&) {
            // Asked at each press, since a popup may have opened after this was enabled.
            if (isOnTop()) handle();
        }));
    };
    hear(actions.Tab, [this] { HandleTab(); });
    hear(actions.Enter, [this] { OnEnter(); });
    hear(actions.Escape, [this] { OnEsc(); });
    FocusCurrentControl();
}

bool InputNavigationController::isOnTop() const {
    const SceneObject* top = &object();
    if (auto* parent = object().parent())
        for (auto& beside : parent->children())
            if (beside.get() == &object() || (beside->isActive() && beside->find<popups::Popup>())) top = beside.get();
    return top == &object();
}

void InputNavigationController::HandleTab() {
    const bool isBack = _uiControls->UI.LeftShift.value() > 0.9f;
    const auto count = _inputFields.size();
    // Adding count - 1 steps back without going below zero: of three fields, from 0 it gives 2.
    _currentInput = (_currentInput + (isBack ? count - 1 : 1)) % count;
    FocusCurrentControl();
}

void InputNavigationController::FocusCurrentControl() {
    // With no fields the index 0 is already out of range, and nothing gets the focus.
    if (_currentInput < _inputFields.size()) _inputFields[_currentInput]->Focus();
}

}
