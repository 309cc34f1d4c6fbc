/*
 * Takes the screen from the main menu's metadata to a filled grid. New metadata sets the mode in
 * the army subsystem, writes the title and loads that army; then OnMetaDataHandled passes the hero
 * on to the mode handler, which reads the mode back from the subsystem, so the mode has to be set
 * before the event. The title is also written anew when the locale or its room changes. Main army
 * and reserve are switched apart from this, by the tab controller.
 */
#include "game/UI/Armory/ArmoryController.h"

#include "engine/base/Enums.h"
#include "engine/localization/LocalizationSettings.h"
#include "engine/widgets/Interface.h"

namespace tindlewick::armory {

COMPONENT(ArmoryController, Component)
COMPONENT(ArmoryModeHandler, Component)
COMPONENT(kit::TabController<ArmoryTab>, Component)
COMPONENT(ArmoryTabController, kit::TabController<ArmoryTab>)

void ArmoryController::Created() {
    find<mainmenu::MainMenuFunctionController>()->OnMetaDataSet.add(this, &ArmoryController::HandleMetaDataSet);
    localization::LocalizationSettings::Instance().OnLocaleChanged.add(
        this, [this](Ref<localization::Locale>) { ShowTitle(); });
}

ArmoryType ArmoryController::GetArmoryType() const {
    auto* mode = metaData().find("mode");
    // A missing mode and a name that fits no ArmoryType both end as Ranked.
    return mode ? fromName<ArmoryType>(*mode).value_or(ArmoryType::Ranked) : ArmoryType::Ranked;
}

std::shared_ptr<heroes::Hero> ArmoryController::GetHero() const {
    auto* hero = metaData().find("hero");
    return hero ? _heroSubsystem->GetHeroById(*hero) : nullptr;
}

Task<> ArmoryController::HandleMetaDataSet() {
    co_await scope.join();
    co_await _opening.newest();
    const auto type = GetArmoryType();
    auto hero = GetHero();
    _armorySubsystem->SetMode(type);
    ShowTitle();
    co_await _armorySubsystem->LoadData(type);
    OnMetaDataHandled(hero);
}

void ArmoryController::ShowTitle() {
    const auto type = GetArmoryType();
    const auto title = _armorySubsystem->GetTitle(type);
    _title->setText(title);
    auto look = _ranksConfig->GetAppearance(_profileSubsystem->profile().currentRank);
    if (!look || type != ArmoryType::Ranked) return;
    constexpr float smallest = 0.8f;    // that titles shrink to
    _title->setText(title + " - " + look->name.GetValue());
    // Measured with the long text already set: in a width of 400, a need of 480 stays (384), one
    // of 520 falls back (416).
    if (_title->neededWidth() * smallest > _title->find<Rect>()->size().x) _title->setText(title);
}

// With the rank the title grows long, and it has the room that the balances leave.
void ArmoryController::Update() {
    constexpr float gap = 28;
    auto& title = *_title->find<Rect>();
    // Pixels become interface units before the gap goes off: 856 pixels at unit 2 give 428 - 28 =
    // 400.
    const float room = (_balances->onScreen().x - title.onScreen().x) / Interface::current().unit() - gap;
    if (std::abs(room - title.size().x) <= 1) return;
    title.setWidth(std::max(room, 0.f));
    ShowTitle();
}

// ---- which army ---------------------------------------------------------------------------------------------------
void ArmoryModeHandler::Created() {
    find<ArmoryController>()->OnMetaDataHandled.add(this, &ArmoryModeHandler::HandleMetaDataHandled);
}

void ArmoryModeHandler::HandleMetaDataHandled(const std::shared_ptr<heroes::Hero>& hero) {
    const auto type = _armorySubsystem->GetMode();
    auto* grid = _armoryStats.find(type);
    // Compares grids, not types: where two types share a grid, the second entry would otherwise
    // hide what the first has shown.
    for (auto& [other, army] : _armoryStats) SetActiveSafe(&army->object(), grid && army == *grid);
    if (!grid) return;
    // A hero without a pawn in this army counts as none, and the first card is activated instead.
    if (hero && _armorySubsystem->GetArmoryPawnByHeroId(hero->id, type)) return (*grid)->Refresh(*hero, type);
    (*grid)->Refresh();
    (*grid)->ActivateFirst();
}

// ---- its parts ----------------------------------------------------------------------------------------------------
void ArmoryTabController::ChangeTo(ArmoryTab tab) {
    MoveToKeyTransform(tab);
    // Comes last, so listeners find the new part's cards already shown.
    FireChangeKey(tab);
}

void ArmoryTabController::MoveToKeyTransform(ArmoryTab tab) {
    TabController::MoveToKeyTransform(tab);
    for (auto& [part, cards] : _parts) SetActiveSafe(cards, part == tab);
    if (_list) _list->setOffset(vec2(0));
}

std::optional<ArmoryTab> ArmoryTabController::TabAt(vec2 place) const {
    for (auto& [tab, element] : _tabs)
        if (element->isUnder(place)) return tab;
    return {};
}

}
