#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "game/Core/Input/Controls.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"

// What every screen is built from where the player types something and sends it.
namespace tindlewick::forms {

/// How an input field shows that something is wrong with it.
class InputFieldErrorState : public Component {
public:
    void ApplyErrorState() { show(true); }
    void ResetErrorState() { show(false); }

private:
    void show(bool error);
    Sprite _fieldBackground, _errorBackground;
    Ref<Image> _fieldBackgroundComponent;
    Maybe<Image> _errorIconComponent;
    Maybe<Text> _placeHolderComponent;
    Color _placeholderErrorColor;
    FIELDS(_fieldBackground, _errorBackground, _fieldBackgroundComponent, _errorIconComponent, _placeHolderComponent,
           _placeholderErrorColor)
    std::optional<Color> _placeholderColor;    // before the first error
};

/// One demand on what was typed. It stands beside the field's InputFieldErrorState.
class Validator : public Component {
public:
    virtual bool Validate() = 0;
    std::string GetErrorMessage() const { return _errorMessage.IsEmpty() ? "" : _errorMessage.GetValue(); }

protected:
    bool report(bool isGood) const;    // colours the field, and gives the answer back

private:
    LocalizedString _errorMessage;
    Maybe<InputFieldErrorState> _errorState;
    FIELDS(_errorMessage, _errorState)
};

class FieldValidator : public Validator {
protected:
    const std::string& text() const { return _fieldToCheck->text(); }
    int length() const;    // in 16-bit units, as the server counts
    Ref<InputField> _fieldToCheck;
    FIELDS(_fieldToCheck)
};
class HasLength : public FieldValidator {
    bool Validate() override { return report(length() >= _passwordMinLength); }
    int _passwordMinLength = 8;
    FIELDS(_passwordMinLength)
};
class MaxLength : public FieldValidator {
    bool Validate() override { return report(length() <= _maxLength); }
    int _maxLength = 15;
    FIELDS(_maxLength)
};
class IsEmpty : public FieldValidator {
    bool Validate() override { return report(!text().empty()); }
};
class IsOneWord : public FieldValidator {
    bool Validate() override { return report(text().find(' ') == std::string::npos); }
};
class IsEqualTo : public FieldValidator {
    bool Validate() override { return report(!text().empty() && text() == _fieldToValidateWith->text()); }
    Ref<InputField> _fieldToValidateWith;
    FIELDS(_fieldToValidateWith)
};
class IsEmail : public FieldValidator {
    bool Validate() override;
};
bool isEmailAddress(std::string_view text);

/// Checks its fields and sends them. A form of its own overrides Send, which fails with what the player should read.
class Form : public Component {
public:
    Task<bool> Submit();                     ///< true when the work is done
    bool IsValid(bool spawnErrorMessage);    ///< shows the first message: in the banner, or in the form

protected:
    virtual Task<> Send() { co_return; }
    virtual bool tellsInBanner() const { return true; }
    virtual void HandleFailure(std::exception_ptr failure);
    void say(const std::string& message);
    void blame(InputField& field, std::exception_ptr failure);    ///< says it beside the field

private:
    std::vector<Ref<Validator>> _validators;
    Maybe<Text> _messageTextControl;
    FIELDS(_validators, _messageTextControl)
};

/// Sends its form, busy meanwhile, and closes its popup with Yes when it is done.
class SubmitButton : public loading::Loadable {
public:
    Task<> Click();
    Event<> OnSubmitSuccess;

private:
    void Created() override;
    Maybe<Form> _form;    // none: the one in which it lies, as the popup
    Maybe<popups::Popup> _popup;
    FIELDS(OnSubmitSuccess, _form, _popup)
    OPERATIONS(Click)
};

/// A line that slides in, can be read, and fades again.
class Message : public Component {
public:
    void SetText(const std::string& text) { _textControl->setText(text); }
    void Show();
    void Hide(bool disable);

private:
    Ref<Text> _textControl;
    Ref<OpacityGroup> _canvasGroup;
    float _originPositionY = 0, _targetPositionY = 0, _animationSpeed = 0.45f;
    int _visibilityDuration = 3;    // seconds
    Ease _animationEase = Ease::OutExpo;
    FIELDS(_textControl, _canvasGroup, _originPositionY, _targetPositionY, _animationSpeed, _visibilityDuration,
           _animationEase)
    OPERATIONS(Show)
    int _shows = 0;
};

/// Tab and its neighbours lead through the fields of a form, as long as no popup lies over it.
class InputNavigationController : public Component {
public:
    Event<> OnEsc, OnEnter;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override { _listening.end(); }
    bool isOnTop() const;
    void HandleTab();
    void FocusCurrentControl();

    std::vector<Ref<InputField>> _inputFields;
    FIELDS(OnEsc, OnEnter, _inputFields)
    std::unique_ptr<input::UIControls> _uiControls;
    std::size_t _currentInput = 0;
    Scope _listening{scope};
};

}
