/*
 * Stacks members from the top at the full width of the room, all stretched by one common factor.
 */
#include "engine/widgets/LooseColumn.h"

namespace tindlewick {

COMPONENT(LooseColumn, Column)

void LooseColumn::place() {
    const auto room = this->room();
    const auto members = this->members();
    std::vector<float> heights;
    float needed = 0;
    for (auto* member : members) needed += heights.emplace_back(member->neededHeight(room.width));
    const float free = room.height - _spacing * std::max(0.f, float(members.size()) - 1);
    // 300 free for 240 needed gives 1.25. Below 1 it stops, so members overflow rather than
    // shrink.
    const float stretch = needed > 0 ? std::clamp(free / needed, 1.f, _most) : 1;
    float y = room.y;
    for (std::size_t i = 0; i < members.size(); ++i) {
        members[i]->assign({room.x, y, room.width, heights[i] * stretch});
        y += heights[i] * stretch + _spacing;
    }
}

}
