#include "game/Kit/Items/WearFinds.h"

#include "game/Kit/Items/Attributes.h"

namespace tindlewick::items {

COMPONENT(WearFinds, Component)

// It may be told of what was found before the player has it.
void WearFinds::Created() { _itemSubsystem->OnItemsUpdated.add(this, &WearFinds::show); }

void WearFinds::Offer(std::vector<Item> found) {
    _found = std::move(found);
    if (_plate) find<Image>()->setSprite(_plate);
    for (auto* part : {&*_face, &_other->object()}) part->setActive(true);
    _growth->setActive(false);
    show();
}

void WearFinds::show() {
    if (_wearing) return;    // what he wears helps him no more
    auto& beneficiary = Application::current().get<Beneficiary>();
    _gain.reset(), _best.reset();
    for (auto& item : _found)
        if (auto gain = beneficiary.of(item); gain && (!_gain || gain->power > _gain->power))
            _gain = gain, _best = item;
    object().setActive(_gain.has_value());
    _other->setSprite(_gain ? "Quiet" : "Primary");
    if (_gain) _text->SetSubstitution("{hero}", _gain->hero);
}

Task<> WearFinds::Wear() {
    co_await scope.join();
    auto wearing = _wearing.take();
    if (!wearing || !_best) co_return;
    Application::current().get<Beneficiary>().wear(*_best);
    if (!_gain->better.empty()) {
        _plate = find<Image>()->sprite();
        find<Image>()->setSprite(Sprite());
        for (auto* part : {&*_face, &_other->object()}) part->setActive(false);
        _name->setText(_gain->hero);
        tell(0);
        _growth->setActive(true);
        tweenTo([] { return 0.f; }, [this](float share) { tell(share); }, 1.f, _duration)
            .ease(Ease::OutCubic)
            .target(this);
        co_await Delay(_stay);
    }
    onWorn();
}

void WearFinds::tell(float share) { _gains->setText(Told(_gain->better, share, *_attributesConfig)); }

}
