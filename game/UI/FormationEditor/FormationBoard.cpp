/*
 * Lays out the grid of squares, edits the pawns on it and shows whether the result keeps to the
 * limits. Edits go into the tiles; OnChanged of the board then tells its listeners to read the
 * tiles again. The turn order is not stored apart: it is sorted each time from the order number in
 * the entry of each tile. Edits of the whole board raise _changing, so that listeners hear of them
 * once. Stepping to another formation and closing the screen both go through MayDrop first.
 */
#include "game/UI/FormationEditor/FormationBoard.h"

#include "engine/base/Culture.h"

namespace tindlewick::formationeditor {

COMPONENT(FormationPawnController, Component)
COMPONENT(FormationMinimumAPSliderController, Component)
COMPONENT(FormationSelectorController, Component)
COMPONENT(FormationEditorController, Component)

// ---- the board ----------------------------------------------------------------------------------------------------
// The back row first: whoever stands nearer covers it.
void FormationPawnController::Created() {
    // Events of single tiles are swallowed while changeAll runs. Without this a load would make
    // the listeners draw a half-filled board again and again.
    auto tell = [this] {
        if (!_changing) OnChanged();
    };
    for (int row = _rows - 1; row >= 0; --row)
        for (int column = 0; column < _columns; ++column) {
            auto& tile = *Instantiate(*_tile, &_board->object())->find<TileController>();
            // The column gives x and the row gives y: with the default square of 166 by 131, row 2
            // and column 5 lie at (830, 262). Place takes them the other way round, row first.
            tile.find<Rect>()->setAt(_square * vec2(column, row));
            tile.Place({row, column});
            tile.find<Toggle>()->setToggleGroup(_choice.get());
            tile.OnTileClicked.add(this, [tell](auto&) { tell(); });
            tile.OnTileCloseClicked.add(this, [](const Ref<TileController>& closed) { closed->Clear(); });
            tile.OnPawnAdded.add(this, [tell](auto&) { tell(); });
            tile.OnPawnRemoved.add(this, [this](auto&) { HandlePawnRemoved(); });
            _tiles.push_back(&tile);
        }
    // In the same group as the squares, so that choosing him and choosing a square exclude each
    // other.
    _commanderTile->find<Toggle>()->setToggleGroup(_choice.get());
    _commanderTile->OnTileClicked.add(this, [tell](auto&) { tell(); });
}

// OnChanged comes once, after the last tile, even if nothing was different. The commander's tile
// is not part of the loop.
template <class F> void FormationPawnController::changeAll(F change) {
    ++_changing;
    for (auto& tile : _tiles) change(*tile);
    --_changing;
    OnChanged();
}

void FormationPawnController::LoadFormation(Formation formation) {
    // The commander is set before the pawns because changeAll ends with OnChanged, and whoever
    // listens reads him then.
    if (formation.commander.type == wire::CommanderType::None) _commanderTile->Clear();
    else _commanderTile->SetFormationCommander(formation.commander);
    changeAll([&](TileController& tile) {
        tile.Clear();
        // An entry whose coordinates lie outside the grid matches no tile and does not appear. Of
        // two entries for one square the later one stays.
        for (auto& entry : formation.entries) {
            if (entry.coordinates != tile.Coordinates()) continue;
            // An entry with order 0 acts by its place in the list: the third gets 3. A number that
            // is already there is kept, even if this makes two alike.
            const int place = int(&entry - formation.entries.data()) + 1;
            tile.SetFormationEntry(entry.order ? entry : entry.WithOrder(place));
        }
        // Taken back after the tile is filled, so that nothing the load did itself counts as an
        // unsaved edit.
        tile.isDirty = false;
    });
    _commanderTile->isDirty = false;
}

void FormationPawnController::ClearFormation() {
    changeAll([](TileController& tile) { tile.Clear(); });
}
void FormationPawnController::UnequipAll() {
    changeAll([](TileController& tile) { tile.Unequip(); });
}

// ---- turns --------------------------------------------------------------------------------------------------------
std::vector<Ref<TileController>> FormationPawnController::ComputeTurnOrder() const {
    std::vector<Ref<TileController>> order;
    std::ranges::copy_if(_tiles, std::back_inserter(order), [](auto& tile) { return tile->HasPawn(); });
    // Only the rank counts, so gaps in the numbers do no harm. Equal numbers keep the sequence of
    // _tiles: back row first, then by column.
    std::ranges::stable_sort(order, {}, [](auto& tile) { return tile->formationEntry().order; });
    return order;
}

// Who acts after him moves up.
void FormationPawnController::HandlePawnRemoved() {
    // While the whole board changes, numbering again would write into tiles that are about to be
    // changed themselves.
    if (_changing) return;
    int place = 0;
    // Closes the gap: turns 1, 3, 4 become 1, 2, 3. The loop runs over a finished list, so writing
    // new numbers does not disturb it.
    for (auto& tile : ComputeTurnOrder()) tile->SetFormationEntry(tile->formationEntry().WithOrder(++place));
    OnChanged();
}

void FormationPawnController::CreatePawn(TileController& tile, PawnType pawnType) {
    auto order = ComputeTurnOrder();
    // One more than the highest number: after 1, 2, 5 comes 6. The new entry carries only turn and
    // type, so it starts without items.
    tile.SetFormationEntry({.order = order.empty() ? 1 : order.back()->formationEntry().order + 1, .type = pawnType});
}

void FormationPawnController::SwitchTurns(TileController& a, TileController& b) {
    // Kept aside because the next line overwrites it. With turns 2 and 5, a gets 5 and b gets 2,
    // and the others stay where they are.
    const int turn = a.formationEntry().order;
    a.SetFormationEntry(a.formationEntry().WithOrder(b.formationEntry().order));
    b.SetFormationEntry(b.formationEntry().WithOrder(turn));
    OnChanged();
}

void FormationPawnController::ActLast(TileController& tile) {
    // The tile must have a pawn, or the order could be empty and have no back(). Of A1, B2, C3, A
    // goes to 4; the numbering that follows makes it B1, C2, A3 and raises OnChanged.
    tile.SetFormationEntry(tile.formationEntry().WithOrder(ComputeTurnOrder().back()->formationEntry().order + 1));
    HandlePawnRemoved();
}

// ---- what is on it ------------------------------------------------------------------------------------------------
bool FormationPawnController::IsDirty() const {
    return _commanderTile->isDirty || std::ranges::any_of(_tiles, [](auto& tile) { return tile->isDirty; });
}

TileController* FormationPawnController::selected() const {
    // Looks at the squares only, so the result is null while the commander is chosen. A chosen
    // square may be empty: callers ask HasPawn themselves.
    auto chosen = std::ranges::find_if(_tiles, [](auto& tile) { return tile->IsSelected(); });
    return chosen != _tiles.end() ? chosen->get() : nullptr;
}

std::vector<std::string> FormationPawnController::GetItemsInFormation() const {
    std::vector<std::string> items{_commanderTile->Commander().pet.value_or("")};
    for (auto& tile : _tiles) {
        auto& entry = tile->formationEntry();
        items.insert(items.end(), {entry.weapon, entry.head, entry.chest, entry.legs, entry.feet});
    }
    return items;
}

int FormationPawnController::GetCurrentAncientPower() const {
    int power = 0;
    for (auto& tile : ComputeTurnOrder())
        power += _formationSubsystem->GetAncientPowerFromFormationEntry(tile->formationEntry());
    return power;
}

// ---- which one, and whether it may play -----------------------------------------------------------------------------
Task<> FormationSelectorController::Start() {
    // Listens before the first formation is loaded, because the OnChanged of that load fills in
    // the numbers.
    _formationPawnController->OnChanged.add(this, &FormationSelectorController::UpdateMetaData);
    const auto listed = this->listed();
    for (auto& arrow : _arrows) arrow->setInteractable(listed.size() > 1);
    SetCurrentFormation(listed.empty() ? Formation{.name = _newFormation.GetValue()} : listed.front());
    co_return;
}

std::vector<Formation> FormationSelectorController::listed() const {
    auto formations = _formationSubsystem->Formations();
    if (_showOnlyValid) std::erase_if(formations, std::not_fn(&Formation::IsValid));
    return formations;
}

void FormationSelectorController::SetCurrentFormation(const Formation& formation) {
    _currentFormation = formation.id;
    _formationNameText->setText(formation.name);
    _formationPawnController->LoadFormation(formation);
}

Task<> FormationSelectorController::Step(int indexModifier) {
    co_await scope.join();
    if (!co_await MayDrop(_formationPawnController)) co_return;
    // Read after the answer, since the formations may have changed while the question was open.
    const auto listed = this->listed();
    const int count = int(listed.size());
    if (count < 2) co_return;
    auto current = std::ranges::find(listed, _currentFormation, &Formation::id);
    // If the current one is not listed, forward starts before the first and leads to index 0,
    // while backward starts at 0 and wraps to the last.
    const int from = current != listed.end() ? int(current - listed.begin()) : indexModifier > 0 ? -1 : 0;
    // Adding count keeps the sum from going negative: of 4, one back from 0 is (0 - 1 + 4) % 4 =
    // 3, and one on from 3 is 0.
    SetCurrentFormation(listed[std::size_t((from + indexModifier + count) % count)]);
}

std::string FormationSelectorController::GetLimitString(int currentValue, int maxValue) {
    return culture().format(currentValue, "N0") + "/" + culture().format(maxValue, "N0");
}

void FormationSelectorController::UpdateMetaData() {
    auto& rules = _configSubsystem->gameplay();
    const int pawns = _formationPawnController->GetPawnCount(),
              power = _formationPawnController->GetCurrentAncientPower(),
              cap = _formationSubsystem->GetAncientPowerCap(), minimum = _formationSubsystem->GetAncientPowerMinimum();
    // The minimum is relaxed here: with a minimum of 1000 and a subtrahend of 50, a formation is
    // weak only below 950.
    const bool isWeak = power < minimum - rules.minAncientPowerSubtrahend;
    const bool areFew = pawns < rules.pawnsInFormationToIgnoreMinAp;
    auto show = [this](Text& label, std::string text, bool isValid) {
        label.setText(std::move(text));
        label.setColor(isValid ? std::nullopt : std::optional(_invalidColor));
    };
    // Weakness is blamed on one label only: on the count while there are few pawns, on the power
    // once there are enough.
    show(*_pawnCountText, GetLimitString(pawns, rules.maxPawnsInFormation),
         pawns > 0 && pawns <= rules.maxPawnsInFormation && !(isWeak && areFew));
    show(*_ancientPowerText, GetLimitString(power, cap), power <= cap && !(isWeak && !areFew));
    // Gets the full minimum without the subtrahend, so it can still ask for more while the power
    // label is already valid.
    _minimumApSlider->Init(power, minimum);
}

void FormationMinimumAPSliderController::Init(int ancientPower, int minimum) {
    const bool isEnough = ancientPower >= minimum;
    // A minimum of 0 is met by any power from 0 up, so it is not divided by. Power 50 of 200 moves
    // the bar to 0.25.
    _slider->MoveTo(isEnough ? 1 : float(ancientPower) / float(minimum));
    _starToggle->setActive(isEnough);
    _apText->setText(fmt::format("{} / {}", ancientPower, minimum));
    // What is still lacking, 150 for 50 of 200, and 0 once it is enough. The clamp needs a minimum
    // that is not negative.
    _apRequirementText->SetSubstitution("{AP}", std::to_string(std::clamp(minimum - ancientPower, 0, minimum)));
    _apRequirementText->object().setActive(!isEnough);
    _apEnoughText->setActive(isEnough);
}

// ---- the screen ---------------------------------------------------------------------------------------------------
Task<bool> MayDrop(Ref<FormationPawnController> board) {
    if (!board->IsDirty()) co_return true;
    // Any answer but Yes keeps the plan, also when the question is merely dismissed.
    co_return co_await ui::UIInstancer::Instance()->ShowPopup(ui::PopupType::FormationConfirmUnsaved)
        == popups::PopupResult::Yes;
}

void FormationEditorController::Created() {
    _formationPawnController->OnChanged.add(this, [this] {
        for (auto& button : _forPawns) button->setInteractable(_formationPawnController->GetPawnCount() > 0);
    });
}

Task<> FormationEditorController::Close() {
    co_await scope.join();
    // Held in a local until the coroutine ends, thus also while the question is open. A call that
    // gets nothing here ends without asking.
    auto closing = _closing.take();
    if (!closing || !co_await MayDrop(_formationPawnController)) co_return;
    _formationPawnController->commander().Deselect();    // he leaves his stage before the hub takes its own
    ui::UIInstancer::Instance()->LeaveFunction(&object());
}

}
