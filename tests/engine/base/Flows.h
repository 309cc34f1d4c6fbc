#pragma once

#include "engine/base/Application.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tindlewick {

using Texts = std::vector<std::string>;

inline Texts told;
inline void tell(std::string what) { told.push_back(std::move(what)); }
inline void tellFrame(std::string what) { tell(fmt::format("{}@{}", what, Application::current().frame())); }

/// A flow without captures that goes on by itself.
template <class F, class... A> void start(F flow, A... parameters) { flow(std::move(parameters)...).forget(); }

/// What a component is to its flows, without a scene.
class Actor : public Object {
public:
    Scope scope;
    void destroy() {
        Pin<Actor> keep(this);
        retire();
        scope.close();
    }
};

/// An application whose tests note what happens, frame by frame. It must leave no object behind.
struct FlowTest : testing::Test {
    std::vector<std::string> logged;    // outlives the application, which may still log at its end
    Application application;

    FlowTest() {
        told.clear();
        application.log().setSink([this](const LogLine& line) { logged.push_back(line.text); });
    }
    void step(int frames = 1, double seconds = 1 / 60.) {
        while (frames--) application.step(seconds);
    }
    void TearDown() override {
        application.shutDown();
        EXPECT_EQ(Object::count(), 0);
    }
};

}
