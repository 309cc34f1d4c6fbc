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
    _gains->setText(items::Told(_fitting.Gains(), share, *_attributesConfig, std::size_t(_most), _between));
}

void GrowthList::Show(const std::vector<armory::Fitting>& grown, const std::vector<int>& levels) {
    const auto old = object().children();
    for (auto& row : std::vector<Ref<SceneObject>>(old.begin(), old.end())) Destroy(row);
    for (std::size_t i = 0; i < grown.size(); ++i)
        Instantiate(*_row, &object())->find<GrowthRow>()->Init(grown[i], i < levels.size() ? levels[i] : 0);
}

}
