#pragma once

#include <utility>

namespace tindlewick {

class Application;

/// The application that is being stepped on this thread, or whose flow, event or promise goes on right now.
inline thread_local constinit Application* currentApplication = nullptr;

/// Makes an application the current one for a while.
class Entered {
public:
    explicit Entered(Application* application) : _outer(std::exchange(currentApplication, application)) {}
    Entered(const Entered&) = delete;
    ~Entered() { currentApplication = _outer; }

private:
    Application* _outer;
};

}
