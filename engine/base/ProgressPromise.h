#pragma once

#include "engine/base/Promise.h"

namespace tindlewick {

/// How far something is, from 0 to 1. Every report raises the event, also with the same value.
struct Progress {
    float value = 0;
    Event<float> changed;
};

/// A promise that also tells how far it is.
template <class T = void> class ProgressPromise : public Promise<T> {
public:
    float Progress() const { return _progress->value; }
    void SetProgress(float value) const {
        auto progress = _progress;
        progress->value = value;
        progress->changed(value);
    }
    Event<float>& OnProgress() const { return _progress->changed; }

    struct Member {
        IPromise promise;
        std::shared_ptr<tindlewick::Progress> progress;    // none: it counts only when it is done
        template <class U> Member(const ProgressPromise<U>& one) : promise(one), progress(one._progress) {}
        Member(IPromise one) : promise(std::move(one)) {}
        template <class U> Member(const Promise<U>& one) : promise(one) {}
    };
    /// The average of its members. It resolves once each of them has; one that failed never counts as done.
    static ProgressPromise<> All(std::vector<Member> members);

private:
    template <class> friend class ProgressPromise;
    std::shared_ptr<tindlewick::Progress> _progress = std::make_shared<tindlewick::Progress>();
};

ProgressPromise<> allProgress(std::vector<ProgressPromise<>::Member> members);
template <class T> ProgressPromise<> ProgressPromise<T>::All(std::vector<Member> members) {
    static_assert(std::is_void_v<T>, "say ProgressPromise<>::All");
    return allProgress(std::move(members));
}

}
