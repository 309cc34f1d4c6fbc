/*
 * Keeps one offset, in units from the upper left corner of the content, and moves the content
 * against it. Callers and the wheel go through setOffset, which ends a run and stays within the
 * ends; drags and LateUpdate call apply directly and so may go beyond them. While dragged,
 * LateUpdate only measures the speed from what OnDrag gathered; afterwards it lets the content run
 * on or brings it back to an end.
 */
#include "engine/widgets/ScrollView.h"

#include "engine/widgets/Interface.h"

namespace tindlewick {

COMPONENT(ScrollView, Widget)

vec2 ScrollView::most() const {
    auto room = rect().size(), size = _content->size();
    // Content of 1000 in a room of 300 leaves 700 to scroll; content smaller than its room leaves
    // 0.
    auto most = glm::max(size - room, vec2(0));
    if (_direction == ScrollDirection::Vertical) most.x = 0;
    if (_direction == ScrollDirection::Horizontal) most.y = 0;
    return most;
}

Area ScrollView::shownPart(const Area& box) const {
    constexpr float reach = 32;
    float across = _direction == ScrollDirection::Vertical ? reach : 0;
    float down = _direction == ScrollDirection::Horizontal ? reach : 0;
    return {box.x - across, box.y - down, box.width + 2 * across, box.height + 2 * down};
}

void ScrollView::apply(vec2 offset) {
    if (_direction == ScrollDirection::Vertical) offset.x = 0;
    if (_direction == ScrollDirection::Horizontal) offset.y = 0;
    bool isNew = offset != _offset;
    _offset = offset;
    // The content hangs on the upper left corner.
    _content->setAt({-offset.x, offset.y});
    // Comes after the content has moved. Beyond an end the values leave 0 to 1: an offset of -40
    // with 400 to scroll gives 1.1 for y.
    if (isNew) onValueChanged(normalizedPosition());
}

void ScrollView::setOffset(vec2 offset) {
    stop();
    apply(glm::clamp(offset, vec2(0), most()));
}

vec2 ScrollView::normalizedPosition() const {
    auto most = this->most();
    return {most.x > 0 ? _offset.x / most.x : 0, most.y > 0 ? 1 - _offset.y / most.y : 1};
}

void ScrollView::setNormalizedPosition(vec2 position) {
    auto most = this->most();
    setOffset({position.x * most.x, (1 - position.y) * most.y});
}

void ScrollView::show(const Rect& entry) {
    auto content = _content->onScreen(), shown = entry.onScreen();
    float unit = Interface::current().unit();
    vec2 from = vec2(shown.x - content.x, shown.y - content.y) / unit;
    vec2 to = from + vec2(shown.width, shown.height) / unit, room = rect().size();
    // In a room of 100, an entry from 150 to 180 takes the offset from 0 to 80. If the entry is
    // larger than the room, `from` wins and its upper left part shows.
    setOffset(glm::min(from, glm::max(_offset, to - room)));
}

void ScrollView::showInMiddle(const Rect& entry) {
    const auto content = _content->onScreen(), shown = entry.onScreen();
    const auto middle = vec2(shown.middle() - vec2(content.x, content.y)) / Interface::current().unit();
    setOffset(middle - rect().size() / 2.f);
}

void ScrollView::OnPointerDown(PointerEvent&) { stop(); }

void ScrollView::OnBeginDrag(PointerEvent&) {
    _isDragged = true;
    _moved = vec2(0);
}

void ScrollView::OnDrag(PointerEvent& event) {
    auto way = -event.delta / Interface::current().unit();
    auto most = this->most();
    for (int axis : {0, 1}) {
        bool isBeyond = (_offset[axis] <= 0 && way[axis] < 0) || (_offset[axis] >= most[axis] && way[axis] > 0);
        if (isBeyond && _physics.movementType == MovementType::Elastic) way[axis] *= 0.4f;    // the end gives a little
    }
    // Several drags may come in one frame; LateUpdate turns their sum into a speed and clears it.
    _moved += way;
    auto to = _offset + way;
    apply(_physics.movementType == MovementType::Clamped ? glm::clamp(to, vec2(0), most) : to);
}

void ScrollView::OnEndDrag(PointerEvent&) { _isDragged = false; }

void ScrollView::OnScroll(PointerEvent& event) {
    float line = 1200 * _physics.scrollSensitivity;
    auto turns = event.delta;
    if (_direction == ScrollDirection::Horizontal && turns.x == 0) turns.x = -turns.y;
    setOffset(_offset + vec2(turns.x, -turns.y) * line);
}

void ScrollView::LateUpdate() {
    float seconds = std::max(1e-4f, Application::current().deltaTime());
    if (_isDragged) {
        // Half of the old speed stays each frame, so a finger that rests before it lets go leaves
        // hardly any.
        _speed = mix(_speed, _moved / seconds, 0.5f);
        _moved = vec2(0);
        return;
    }
    if (!_physics.inertia) _speed = vec2(0);
    if (_physics.movementType == MovementType::Unrestricted && _speed == vec2(0)) return;
    auto most = this->most(), offset = _offset;
    for (int axis : {0, 1}) {
        float end = std::clamp(offset[axis], 0.f, most[axis]);
        if (offset[axis] != end && _physics.movementType != MovementType::Unrestricted) {
            _speed[axis] = 0;    // back to the end, quickly at first
            // With an elasticity of 0.1 at 60 frames a second, this goes about 21 % of the
            // remaining way; the exponent makes the pace independent of the frame rate.
            offset[axis] +=
                (end - offset[axis]) * (1 - std::exp(-1.4f * seconds / std::max(0.01f, _physics.elasticity)));
            if (std::abs(offset[axis] - end) < 0.5f) offset[axis] = end;
        } else if (_speed[axis] != 0) {
            offset[axis] += _speed[axis] * seconds;
            _speed[axis] *= std::pow(_physics.decelerationRate, seconds);
            if (std::abs(_speed[axis]) < 8) _speed[axis] = 0;
        }
    }
    if (offset != _offset) apply(offset);
}

}
