/*
 * Shows a long list as a scrolling grid with elements only for the rows in and near the window.
 * InitializeValues measures the grid, and UpdateContent relies on those measures to pick the range
 * of entries, keep the elements still in it and bind the others anew. Scrolling needs only the
 * second step; a new window size or new data needs both, in that order.
 */
#include "game/Kit/PooledGridController.h"

namespace tindlewick::kit {

COMPONENT(PooledScrollRectController, Component)

void PooledScrollRectController::Created() {
    _scrollRect->onValueChanged.add(this, [this](vec2) { UpdateContent(); });
    _isReady = true;
}

void PooledScrollRectController::LateUpdate() {
    if (_scrollRect->rect().size() == _viewport) return;
    InitializeValues();
    // A kept element would keep its old scale, since UpdateContent sets that only on elements it
    // takes.
    clear();
    UpdateContent();
}

void PooledScrollRectController::Initialize() {
    InitializeValues();
    clear();
    _scrollRect->setOffset({0, 0});
    UpdateContent();
}

void PooledScrollRectController::clear() {
    for (auto& element : std::exchange(_activeElements, {}))
        if (element) giveBack(*element);
}

void PooledScrollRectController::InitializeValues() {
    _viewport = _scrollRect->rect().size();
    _scale = _itemScale;
    _element = _overrideElementSize.value_or(templateSize() * _scale);
    float spacing = _layoutSpacing;
    auto padding = _padding;
    float room = _viewport.x - padding.across();
    // The last one of a row needs no gap after it.
    _columnsCount = std::max(1, int(std::floor((room + spacing) / (_element.x + spacing))));
    // With room 350, spacing 10 and elements 100 wide there are 3 columns and 30 left. It is
    // negative when not even one element fits; then nothing is spread.
    float left = room + spacing - (_element.x + spacing) * float(_columnsCount), columns = float(_columnsCount);
    if (_fillsRows && left > 0) {
        // Only the elements grow, not the gaps: 30 left over 3 columns of 100 gives 1.1, and 3 *
        // 110 + 2 * 10 fills the 350.
        const float growth = 1 + left / columns / _element.x;
        _scale *= growth;
        _element *= growth;
        left = 0;
    }
    if (left >= 1) switch (_gridSpacingMode) {
        case GridSpacingMode::Left: break;
        case GridSpacingMode::Right: padding.left += std::floor(left); break;
        case GridSpacingMode::Center: padding.left += std::floor(left / 2); break;
        case GridSpacingMode::SpaceAround:
            padding.left += std::floor(std::floor(left / columns) / 2);
            spacing += std::floor(left / columns);
            break;
        case GridSpacingMode::SpaceBetween:
            if (_columnsCount > 1) spacing += std::floor(left / (columns - 1));
            break;
        case GridSpacingMode::SpaceEvenly:
            padding.left += std::floor(left / (columns + 1));
            spacing += std::floor(left / (columns + 1));
            break;
        }
    _step = _element + vec2(spacing, _rowSpacing.value_or(spacing));
    _corner = {padding.left, padding.top};
    // The two extra rows cover those cut by the upper and lower edge: a height of 500 with steps
    // of 110 gives 5 + 2.
    _visibleRows = int(std::ceil((_viewport.y - padding.along()) / _step.y)) + 2;
    // Rounds up, so 7 entries in 3 columns take 3 rows.
    _rowCount = (Count() + _columnsCount - 1) / _columnsCount;
    float height = _step.y * float(_rowCount) + padding.along();
    _scrollRect->content().setHeight(std::max(_viewport.y, height));
}

glm::ivec2 PooledScrollRectController::GetGridPosition(int index) const {
    return {index % _columnsCount + 1, index / _columnsCount + 1};
}

// Asks for half an element of space below as well: in a window of 500, an element 100 high may
// start at 350 at most.
bool PooledScrollRectController::IsInSight(int index) const {
    const float top = _corner.y + _step.y * float(GetGridPosition(index).y - 1) - _scrollRect->offset().y;
    return top >= 0 && top + _element.y * 1.5f <= _viewport.y;
}

void PooledScrollRectController::place(Rect& element, int index) {
    element.object().setName("Item" + std::to_string(index));
    // The transform multiplies by _scale again, so the size is given without it.
    element.setSize(_element / _scale);
    const vec2 cell = GetGridPosition(index) - 1;
    element.setAt({_corner.x + _step.x * cell.x, -_corner.y - _step.y * cell.y});
}

void PooledScrollRectController::UpdateContent() {
    if (_viewport == vec2(0)) return;    // nothing was shown yet
    int rowsAbove = 0;
    // Counts the rows that have scrolled out entirely, but stops at the last row. With steps of
    // 110, a corner at 10 and an offset of 250 it is 2, so 3 columns start at entry 6.
    while (rowsAbove < _rowCount - 1 && _step.y * float(rowsAbove + 1) <= _scrollRect->offset().y - _corner.y)
        ++rowsAbove;
    int first = rowsAbove * _columnsCount, last = std::min(Count(), first + _visibleRows * _columnsCount);

    auto before = std::exchange(_activeElements, {});
    std::vector<Ref<Rect>> free;
    _activeElements.resize(std::size_t(std::max(0, last - first)));
    for (std::size_t i = 0; i < before.size(); ++i) {
        int index = _first + int(i);
        // An entry still in range keeps its element and isn't bound again, which makes small
        // scrolls cheap.
        if (index >= first && index < last) _activeElements[std::size_t(index - first)] = before[i];
        else free.push_back(before[i]);
    }
    _first = first;
    for (std::size_t i = 0; i < _activeElements.size(); ++i) {
        auto& element = _activeElements[i];
        if (element) continue;
        int index = first + int(i);
        if (!free.empty()) {
            element = free.back();
            free.pop_back();
            bind(*element, index, false);
        } else {
            element = &take();
            element->object().setParent(&_scrollRect->content().object());
            element->setAnchor({{0, 1}, {0, 1}});
            element->transform().setLocalScale({_scale, 1});
            bind(*element, index, true);
        }
        place(*element, index);
    }
    for (auto& element : free)
        if (element) giveBack(*element);
}

void PooledScrollRectController::refresh() {
    if (_viewport == vec2(0)) return;
    InitializeValues();
    UpdateContent();
    // UpdateContent leaves kept elements as they were, so changed data shows only after this
    // binding.
    for (std::size_t i = 0; i < _activeElements.size(); ++i) bind(*_activeElements[i], _first + int(i), false);
}

Task<> PooledScrollRectController::ScrollToPosition(float normalizedPosition, float duration, Ease ease) {
    auto& scroll = *_scrollRect;
    co_await tweenTo([&scroll] { return scroll.verticalPosition(); },
                     [&scroll](float position) { scroll.setVerticalPosition(position); }, normalizedPosition, duration)
        .target(&scroll)
        .ease(ease);
    UpdateContent();
}

// Position 1 is the top and 0 the end. With 1000 hidden and steps of 110, the fourth row gives 1 -
// 0.33 = 0.67. Rows too near the end to reach the top stop at 0, and content that fits stays at 1.
Task<> PooledScrollRectController::ScrollToIndex(int index, float duration, Ease ease) {
    float hidden = _scrollRect->content().height() - _scrollRect->rect().height();
    float above = _step.y * float(GetGridPosition(index).y - 1);
    co_await ScrollToPosition(hidden > 0 ? 1 - std::min(above / hidden, 1.f) : 1, duration, ease);
}

}
