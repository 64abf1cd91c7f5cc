/*
 * Queues posted functions under a lock and runs the oldest one, on the calling thread, with each
 * call of RunNext.
 */
#pragma once

#include "veltramond/base/task.h"

#include <deque>
#include <functional>
#include <mutex>
#include <utility>

namespace veltramond::text {

/// Runs work when the test says so.
class ManualScheduler final : public base::Scheduler {
public:
    void Post(std::function<void()> function) override {
        std::lock_guard guard(lock);
        functions.push_back(std::move(function));
    }
    bool RunNext() {
        std::function<void()> function;
        {
            std::lock_guard guard(lock);
            if (functions.empty()) return false;
            function = std::move(functions.front());
            functions.pop_front();
        }
        // Runs after the lock is released, so the function may itself call Post; std::mutex must
        // not be locked twice by one thread.
        function();
        return true;
    }

private:
    std::mutex lock;
    std::deque<std::function<void()>> functions;
};

}  // namespace veltramond::text
