#pragma once

#include "engine/motion/Tween.h"
#include "engine/widgets/ScrollView.h"
#include "game/Kit/Pool.h"

namespace tindlewick::kit {

ENUM(GridSpacingMode, std::int32_t, Left = 0, Right, Center, SpaceAround, SpaceBetween, SpaceEvenly)

/// A grid on a scroll view, with widgets only for the rows that can be seen and two more: those that scroll out at one
/// end are bound to what comes in at the other. The content of the scroll view must be a plain Rect.
class PooledScrollRectController : public Component {
public:
    virtual void Initialize();                           ///< from the top, with the entries as they are now
    bool ReadyForDisplay() const { return _isReady; }    ///< before that it only keeps its entries
    int Columns() const { return _columnsCount; }
    int Rows() const { return _rowCount; }
    glm::ivec2 GetGridPosition(int index) const;    ///< column and row, from 1
    bool IsInSight(int index) const;                ///< all of it, and not where a list fades out at its foot
    Task<> ScrollToPosition(float normalizedPosition, float duration, Ease ease);
    Task<> ScrollToIndex(int index, float duration, Ease ease);    ///< until that entry is the uppermost, if it can be
    virtual int Count() const = 0;

protected:
    void Created() override;
    void LateUpdate() override;    // the screen may turn
    void UpdateContent();
    void refresh();    // after an edit: who shows another entry now is bound anew

    virtual Rect& take() = 0;
    virtual void giveBack(Rect& element) = 0;
    virtual void bind(Rect& element, int index, bool isNew) = 0;
    virtual vec2 templateSize() const = 0;
    void clear();
    vec2 itemScale() const { return _scale; }

    std::vector<Ref<Rect>> _activeElements;    // in the order of the entries

private:
    void InitializeValues();
    void place(Rect& element, int index);

    Ref<ScrollView> _scrollRect;
    float _layoutSpacing = 0;
    std::optional<float> _rowSpacing;    // where rows lie closer than what stands in them
    Edges _padding;
    vec2 _itemScale{1};
    bool _fillsRows = false;    // they grow until a row is full
    std::optional<vec2> _overrideElementSize;
    GridSpacingMode _gridSpacingMode = GridSpacingMode::Left;
    FIELDS(_scrollRect, _layoutSpacing, _rowSpacing, _padding, _itemScale, _fillsRows, _overrideElementSize,
           _gridSpacingMode)

    vec2 _viewport{0}, _scale{1}, _element{0}, _step{0}, _corner{0};
    int _columnsCount = 1, _rowCount = 0, _visibleRows = 0;
    int _first = 0;    // entry of the first active element
    bool _isReady = false;
};

/// The list itself: TElement is a PooledElement<TData>.
///
///     class HeroGrid : public PooledGridController<Ref<HeroView>, HeroElement> {};
///     COMPONENT(HeroGrid::Grid, PooledScrollRectController)
///     COMPONENT(HeroGrid, HeroGrid::Grid)
template <class TData, class TElement> class PooledGridController : public PooledScrollRectController {
public:
    using Grid = PooledGridController;
    using PooledScrollRectController::Initialize;
    void Initialize(std::vector<TData> data) {
        _data = std::move(data);
        _isGiven = true;
        if (ReadyForDisplay()) Initialize();
    }
    void Add(TData item) { Insert(Count(), std::move(item)); }
    void Insert(int index, TData item) {
        _data.insert(_data.begin() + index, item);
        refresh();
        OnDataAdded(item);
    }
    void Remove(const TData& item) {
        auto removed = item;    // it may be the list's own
        if (auto found = std::ranges::find(_data, removed); found != _data.end()) _data.erase(found);
        refresh();
        OnDataRemoved(removed);
    }
    void RemoveAt(int index) {
        auto removed = _data.at(std::size_t(index));
        _data.erase(_data.begin() + index);
        refresh();
        OnDataRemoved(removed);
    }
    void Clear() {
        _data.clear();
        refresh();
    }
    int Count() const override { return int(_data.size()); }
    const std::vector<TData>& entries() const { return _data; }
    std::vector<TElement*> ActiveElements() const {
        std::vector<TElement*> elements;
        for (auto& rect : _activeElements) elements.push_back(rect->template find<TElement>());
        return elements;
    }

    Event<Ref<TElement>> OnElementCreated;
    Event<TData> OnDataAdded, OnDataRemoved;

protected:
    PooledGridController() = default;
    void Created() override {
        PooledScrollRectController::Created();
        if (_isGiven) Initialize();
    }
    const SceneObject& elementTemplate() const { return *_template; }
    /// Other widgets for the same entries, from the next Initialize on.
    void setElementTemplate(const SceneObject& source) {
        if (&source == _template.get()) return;
        clear();
        _elementsPool = nullptr;
        _template = &const_cast<SceneObject&>(source);
    }
    virtual TElement& GetNext() {
        if (!_elementsPool)
            _elementsPool = std::make_unique<Pool<TElement>>(*_template, this->object(), _elementsPoolCapacity);
        return _elementsPool->GetNext();
    }
    virtual void Return(TElement& element) { _elementsPool->Return(element); }
    virtual void HandleBound(const TData&) {}    ///< an element shows this entry from now on
    std::vector<TData>& data() { return _data; }
    void bind(Rect& rect, int index, bool isNew) override {
        auto& element = *rect.find<TElement>();
        auto& entry = _data[std::size_t(index)];
        if (isNew) element.scale = itemScale();
        if (isNew || !(element.data() == entry)) {
            element.setData(entry);
            HandleBound(entry);
        }
        if (isNew) OnElementCreated(&element);
    }

private:
    Rect& take() override { return GetNext().rect(); }
    void giveBack(Rect& element) override { Return(*element.find<TElement>()); }
    vec2 templateSize() const override { return _template->template find<Rect>()->size(); }

    Asset<SceneObject> _template;
    int _elementsPoolCapacity = 0;
    FIELDS(_template, _elementsPoolCapacity)
    std::vector<TData> _data;
    bool _isGiven = false;
    std::unique_ptr<Pool<TElement>> _elementsPool;
};

}
