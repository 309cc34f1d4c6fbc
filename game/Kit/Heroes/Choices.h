#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Kit/GrayScaleApplier.h"
#include "game/Kit/Heroes/CardFlags.h"
#include "game/Kit/PooledGridController.h"

// Heroes and pawns as cards, of which one can be chosen.
namespace tindlewick::cards {

/// A card that can be chosen, or greys out and says across itself why it can't. With nobody on it, it is a place to
/// fill.
class ChoosableCard : public Component {
public:
    void SelectSilently(bool value);    ///< for a card that is bound anew
    void AddTo(ToggleGroup& group);

    bool IsEnabled() const { return !_grayScaleApplier->isGrey(); }
    void SetEnabled(bool value);    ///< a flagged card stays off
    bool isOverpowered() const { return _flags->has(CardFlag::Overpowered); }
    bool isUnderpowered() const { return _flags->has(CardFlag::Underpowered); }
    bool hasSquadSizeReached() const { return _flags->has(CardFlag::SquadSizeReached); }
    void SetOverpowered(bool value, bool instant) { set(CardFlag::Overpowered, value, instant); }
    void SetUnderpowered(bool value, bool instant) { set(CardFlag::Underpowered, value, instant); }
    void SetSquadSizeReached(bool value, bool instant) { set(CardFlag::SquadSizeReached, value, instant); }

    void ActivateNotification() { SetActiveSafe(_notificationBadge, true); }
    void DeactivateNotification() { SetActiveSafe(_notificationBadge, false); }

protected:
    virtual void showState() = 0;    // its plate is another one when it is off
    virtual bool isReadOnly() const { return false; }

    Ref<Toggle> _toggle;
    Maybe<Toggle> _emptyToggle;
    bool _allowSelectionWhenDisabled = false;

private:
    void set(CardFlag flag, bool value, bool instant);
    Ref<kit::GrayScaleApplier> _grayScaleApplier;
    Ref<CardFlags> _flags;
    Maybe<SceneObject> _notificationBadge;
    FIELDS(_toggle, _emptyToggle, _grayScaleApplier, _flags, _notificationBadge)
};

/// An entry of such a list. Its `card()` is a ChoosableCard; by `idOf` its list tells one from another.
template <class T> class ChoiceElement : public kit::PooledElement<T> {
public:
    bool isHeard = false;    ///< by its list, for good
};

/// A list of such cards. It remembers who is chosen, whatever is scrolled or built anew.
template <class TData, class TElement> class ChoiceGridController : public kit::PooledGridController<TData, TElement> {
    using Pooled = kit::PooledGridController<TData, TElement>;

public:
    using Choice = ChoiceGridController;
    void Initialize(std::vector<TData> data) {
        Pooled::Initialize(std::move(data));
        showEmpty();
    }
    void Deselect() {
        for (auto* element : this->ActiveElements())
            if (element->card().isSelected()) element->card().Deselect();
    }
    auto* GetSelected() const {
        return cardOf([](auto& card) { return card.isSelected(); });
    }
    Event<TData> OnSelected, OnDeselected;
    Event<> OnEmptySelected, OnEmptyDeselected;

protected:
    ChoiceGridController() = default;
    void Created() override {
        Pooled::Created();
        this->OnElementCreated.add(this, [this](const Ref<TElement>& element) { hear(*element); });
        this->OnDataAdded.add(this, [this](auto&) { showEmpty(); });
        this->OnDataRemoved.add(this, [this](auto&) { showEmpty(); });
    }
    template <class F> auto* cardOf(F isWanted) const {    // a card in sight
        for (auto* element : this->ActiveElements())
            if (isWanted(element->card())) return &element->card();
        return decltype(&std::declval<TElement>().card())();
    }
    const SceneObject& viewport() const { return *_viewport; }
    void choose(const TData& data) {
        _selected = TElement::idOf(data);
        OnSelected(data);
    }

    using Id = decltype(TElement::idOf(std::declval<const TData&>()));
    Id _selected{};

private:
    void showEmpty() {
        _viewport->setActive(this->Count() > 0);
        _empty->setActive(this->Count() == 0);
    }
    // Cards come and go as the list is scrolled: their marks go with whom they show, and nobody hears of that.
    void bind(Rect& rect, int index, bool isNew) override {
        Pooled::bind(rect, index, isNew);
        auto& element = *rect.template find<TElement>();
        element.card().SelectSilently(_selected != Id{} && TElement::idOf(element.data()) == _selected);
    }
    // One that came back chosen would put out the others of its group.
    void Return(TElement& element) override {
        element.card().SelectSilently(false);
        Pooled::Return(element);
    }
    void hear(TElement& element) {
        if (std::exchange(element.isHeard, true)) return;
        auto& card = element.card();
        card.AddTo(*_toggleGroup);
        card.OnSelected.add(this, [this, &element](auto&...) { choose(element.data()); });
        card.OnDeselected.add(this, [this, &element](auto&...) { OnDeselected(element.data()); });
        card.OnEmptySelected.add(this, [this](auto&...) { _selected = {}, OnEmptySelected(); });
        card.OnEmptyDeselected.add(this, [this](auto&...) { _selected = {}, OnEmptyDeselected(); });
    }

    Ref<ToggleGroup> _toggleGroup;
    Ref<SceneObject> _viewport, _empty;
    FIELDS(_toggleGroup, _viewport, _empty)
};

}
