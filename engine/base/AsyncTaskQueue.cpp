#include "engine/base/AsyncTaskQueue.h"

#include "engine/base/Waits.h"

namespace tindlewick {
namespace {

struct ResolveAtEnd {
    Promise<> promise;
    ~ResolveAtEnd() { promise.Resolve(); }
};

Task<> runAfter(IPromise before, std::function<Task<>()> job, Promise<> end) {
    ResolveAtEnd atEnd{end};
    if (before && !before.IsFinished()) {
        co_await before.settled();
        co_await WaitFor::Frames(1);
    }
    co_await job();
}

}

Task<> AsyncTaskQueue::Enqueue(std::function<Task<>()> job) {
    // Not the task itself: whoever keeps it keeps its failure from being logged.
    Promise<> end;
    return runAfter(std::exchange(_last, end), std::move(job), end);
}

}
