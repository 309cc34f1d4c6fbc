#include "engine/base/ProgressPromise.h"

#include <algorithm>

namespace tindlewick {
namespace {

/// Lives as long as one of its members may still report.
class Average : public Object {
public:
    Average(ProgressPromise<> combined, std::size_t count) : _combined(std::move(combined)), _members(count) {}

    Task<> Follow(std::size_t index, ProgressPromise<>::Member member) {
        if (member.progress) {
            _members[index].progress = member.progress->value;
            member.progress->changed.add(this, [this, index](float value) { report(index, value); });
        }
        if (co_await member.promise.settled() != Outcome::Resolved) co_return;
        _members[index].done = true;
        report(index, 1);
        if (std::ranges::all_of(_members, &Part::done)) _combined.Resolve();
    }

private:
    struct Part {
        float progress = 0;
        bool done = false;
    };
    void report(std::size_t index, float value) {
        _members[index].progress = value;
        float sum = 0;
        for (auto& member : _members) sum += member.progress;
        _combined.SetProgress(sum / float(_members.size()));
    }

    ProgressPromise<> _combined;
    std::vector<Part> _members;
};

}

ProgressPromise<> allProgress(std::vector<ProgressPromise<>::Member> members) {
    for (std::size_t i = 0; i < members.size(); ++i)
        for (std::size_t j = 0; j < i; ++j)
            if (members[i].promise == members[j].promise) throw std::invalid_argument("a member is given twice");
    ProgressPromise<> combined;
    if (members.empty()) combined.Resolve();
    auto average = Create<Average>(combined, members.size());
    for (std::size_t i = 0; i < members.size(); ++i) average->Follow(i, members[i]).forget();
    return combined;
}

}
