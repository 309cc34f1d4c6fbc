#pragma once

#include "engine/base/Promise.h"

namespace tindlewick {

/// Runs asynchronous jobs one after another, in the order they came in. A failed one stops nobody else.
class AsyncTaskQueue {
public:
    /// The job is called at once when nothing runs, and ends the returned task as it ends itself.
    Task<> Enqueue(std::function<Task<>()> job);

private:
    IPromise _last;
};

}
