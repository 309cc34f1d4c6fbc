#include "engine/base/Application.h"
#include "engine/base/Numbers.h"

namespace tindlewick {

WaitFor::Wait::Wait(Flow* waiting, int amount, Update kind) : update(kind) {
    flow = waiting;
    auto& application = Application::current();
    due = (kind == Update::FixedUpdate ? application._fixedFrame : application._frame) + amount;
    if (kind == Update::UpdateOrLateUpdate || kind == Update::FixedUpdate) return;
    for (int i = 0; i < amount; ++i) logError("Utils: ArgumentOutOfRangeException in WaitFor.Frames, {}", int(kind));
    due = 0;
}
bool WaitFor::Wait::await_ready() const {
    auto& application = Application::current();
    return due <= (update == Update::FixedUpdate ? application._fixedFrame : application._frame) && !flow->ended;
}
void WaitFor::Wait::await_suspend(std::coroutine_handle<>) {
    if (flow->ended) {
        flow->waiting = true;
        return Flow::end(flow);
    }
    flow->wait();
    auto& application = Application::current();
    (update == Update::FixedUpdate ? application._fixedWaits : application._frameWaits).append(*this);
}
Promise<> WaitFor::Seconds(float amount) { return Delay(int(std::ceil(amount * 1000))); }

void PlanAction(Object* owner, std::function<void()> action, int milliseconds) {
    auto& application = Application::current();
    application._planned.push_back(
        {float(application._time) * 1000 + float(milliseconds), owner, true, std::move(action)});
}
void PlanAction(std::function<void()> action, int milliseconds) {
    auto& application = Application::current();
    application._planned.push_back(
        {float(application._time) * 1000 + float(milliseconds), {}, false, std::move(action)});
}
Promise<> Delay(int milliseconds) {
    Promise<> promise;
    PlanAction([promise] { promise.Resolve(); }, milliseconds);
    return promise;
}

Promise<> Delay(std::chrono::duration<double, std::milli> span) { return Delay(toInteger(span.count())); }

Promise<> NextFrame() {
    Promise<> promise;
    Application::current().post([promise] { promise.Resolve(); });
    return promise;
}

Promise<> All(std::vector<IPromise> members) {
    Promise<> promise;
    [](std::vector<IPromise> members, Promise<> promise) -> Task<> {
        for (auto& member : members)
            if (member) co_await member.settled();
        Application::current().post([promise] { promise.Resolve(); });
    }(std::move(members), promise)
                                                                .forget();
    return promise;
}

Promise<IPromise> Race(std::vector<IPromise> members) {
    Promise<IPromise> promise;
    for (auto& member : members)
        if (member)
            [](IPromise member, Promise<IPromise> promise) -> Task<> {
                if (!member.winsWith(co_await member.settled())) co_return;
                co_await WaitFor::Frames(1);
                promise.Resolve(member);
            }(member, promise)
                                                                  .forget();
    return promise;
}

void runInBackground(std::function<void()> work) { Application::current().runInBackground(std::move(work)); }
void post(Application& application, std::function<void()> work) { application.post(std::move(work)); }

}
