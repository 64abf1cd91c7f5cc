/*
 * Chains the callers: each waits for the task it finds in last and leaves its own there.
 */
#include "veltramond/base/turn.h"

#include <utility>

namespace veltramond::base {

Task<std::shared_ptr<const void>> TakeTurn(Task<>& last) {
    TaskSource<> end;
    // A shared pointer calls its deleter even for a null pointer, so dropping the last copy
    // completes end.
    std::shared_ptr<const void> turn(nullptr, [end](const void*) { end.SetResult(); });
    // Swapped before the wait, so that the next caller queues behind this turn and not behind the
    // former one.
    auto former = std::exchange(last, end.Result());
    co_await former;
    co_return turn;
}

}  // namespace veltramond::base
