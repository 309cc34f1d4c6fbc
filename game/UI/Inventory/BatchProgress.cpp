/*
 * Shows how many requests of a batch are done, as a bar and a text, and keeps whoever awaits a
 * step waiting a second longer.
 */
#include "game/UI/Inventory/BatchProgress.h"

#include "engine/base/Culture.h"

namespace tindlewick::inventory {

COMPONENT(BatchProgress, Component)

void BatchProgress::Begin(int total) {
    _total = total;
    // A total of 0 still gives the bar a maximum of 1.
    _bar->SetMaxValue(float(std::max(1, total)));
    _bar->SetValue(0, true);
    _amount->setText(fmt::format("0/{}", culture().format(total, "N0")));
}

Task<> BatchProgress::Reach(int done) {
    _amount->setText(fmt::format("{}/{}", culture().format(done, "N0"), culture().format(_total, "N0")));
    _bar->SetValue(float(done));
    co_await Delay(1000);
}

}
