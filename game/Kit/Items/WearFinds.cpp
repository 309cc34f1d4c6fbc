/*
 * Keeps the found items and asks Beneficiary who gains by them, on an offer and when items change,
 * unless wearing is under way; with no gain the whole object is switched off. Wear hands the same
 * items to Beneficiary, shows the gains in place of the button and raises onWorn after a pause.
 * The next Offer restores the look.
 */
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
    _growth->object().setActive(false);
    show();
}

void WearFinds::show() {
    if (_wearing) return;    // what they wear helps them no more
    _gains = Application::current().get<Beneficiary>().of(_found);
    object().setActive(!_gains.empty());
    _other->setSprite(_gains.empty() ? "Primary" : "Quiet");
    if (_gains.empty()) return;
    _text->SetSubstitution("{hero}", _gains[0].hero);
    _text->SetRef(_gains.size() > 1 ? _several : _one);
}

Task<> WearFinds::Wear() {
    co_await scope.join();
    // Held to the end, it refuses a second press and keeps show() from replacing the gains that
    // tell() still reads.
    auto wearing = _wearing.take();
    if (!wearing || _gains.empty()) co_return;
    Application::current().get<Beneficiary>().wear(_found);
    _plate = find<Image>()->sprite();
    find<Image>()->setSprite(Sprite());
    for (auto* part : {&*_face, &_other->object()}) part->setActive(false);
    tell(0);
    _growth->object().setActive(true);
    tweenTo([] { return 0.f; }, [this](float share) { tell(share); }, 1.f, _duration).ease(Ease::OutCubic).target(this);
    // By default one gain stays for 1.5 seconds and three for 2.3; the count runs within that
    // time.
    co_await Delay(_stay + 400 * int(_gains.size() - 1));    // more to read
    onWorn();
}

void WearFinds::tell(float share) {
    std::string text;
    for (auto& gain : _gains | std::views::take(_most))
        text += fmt::format("{}<color=lit>{}</color>    {}", text.empty() ? "" : "\n", gain.hero,
                            Told(gain.better, share, *_attributesConfig));
    _growth->setText(text);
}

}
