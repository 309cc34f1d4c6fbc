#include "game/Kit/Heroes/Growth.h"

#include "game/Kit/Items/Attributes.h"

namespace tindlewick::cards {

COMPONENT(GrowthRow, Component)
COMPONENT(GrowthList, Component)

void GrowthRow::Init(armory::Fitting fitting, int level) {
    _fitting = std::move(fitting);
    if (_levelText) {
        SetActiveSafe(&_levelText->object(), level > 0);
        _levelText->SetSubstitution("{level}", std::to_string(level));
    }
    auto& pawn = _fitting.pawn;
    auto* look = _pawnConfig->GetAppearance(pawn.type);
    if (look) _icon->setSprite(look->icon);
    if (auto hero = _heroesSubsystem->GetHeroById(pawn.heroId)) _name->setText(_heroesSubsystem->GetHeroName(*hero));
    else if (look) _name->SetRef(look->name);
    Show(0);
    auto share = std::make_shared<float>(0.f);
    tweenTo([share] { return *share; }, [this, share](float now) { *share = now, Show(now); }, 1.f, _duration)
        .target(&object())
        .ease(Ease::OutCubic);
}

void GrowthRow::Show(float share) {
    std::string text;
    auto gains = _fitting.Gains();
    gains.resize(std::min(gains.size(), std::size_t(_most)));
    for (auto& [attribute, before, after] : gains) {
        auto* look = _attributesConfig->GetAppearance(attribute);
        if (!look) continue;
        const items::AttributeValue now{before.whole + int(float(after.whole - before.whole) * share),
                                        before.fine + (after.fine - before.fine) * share};
        text += fmt::format("{}{} {} <sprite=next color=muted> <color={}>{}</color>", text.empty() ? "" : _between,
                            look->fullName.GetValue(), items::Format(attribute, before),
                            appearances::markOf(_attributesConfig->increaseColor()),
                            items::Format(attribute, share < 1 ? now : after));
    }
    _gains->setText(text);
}

void GrowthList::Show(const std::vector<armory::Fitting>& grown, const std::vector<int>& levels) {
    const auto old = object().children();
    for (auto& row : std::vector<Ref<SceneObject>>(old.begin(), old.end())) Destroy(row);
    for (std::size_t i = 0; i < grown.size(); ++i)
        Instantiate(*_row, &object())->find<GrowthRow>()->Init(grown[i], i < levels.size() ? levels[i] : 0);
}

}
