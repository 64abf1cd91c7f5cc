/*
 * Counts nested layout changes and keeps the first exception of a handler until the outermost one
 * ends, where ThrowLater rethrows it or EndChange logs it.
 */
#include "veltramond/docking/logic/handler_failures.h"

#include "veltramond/base/log.h"
#include "veltramond/docking/layout/layout_part.h"

#include <exception>
#include <utility>

namespace veltramond::docking {

// All layouts belong to one thread.
static int runningChanges = 0;
static std::exception_ptr firstFailure;

void HandlerFailures::BeginChange() {
    ++runningChanges;
}

void HandlerFailures::EndChange() noexcept {
    // The count is still 1 here, so what this calls still runs inside the change.
    if (IsOutermostChange()) LayoutPart::InheritFromNewHolders();
    if (--runningChanges > 0) return;
    // Another failure has ended the change.
    if (auto failure = std::exchange(firstFailure, nullptr)) base::Log(u"After a change of the layout", failure);
}

bool HandlerFailures::IsInChange() {
    return runningChanges > 0;
}

bool HandlerFailures::IsOutermostChange() {
    return runningChanges == 1;
}

void HandlerFailures::ThrowLater() {
    // With a count of 2 the failure stays stored, and the outer change tells it.
    if (runningChanges > 1 || !firstFailure) return;
    std::rethrow_exception(std::exchange(firstFailure, nullptr));
}

void HandlerFailures::Call(const std::function<void()>& handlers) {
    if (runningChanges == 0) return handlers();
    try {
        handlers();
    } catch (...) {
        if (!firstFailure) firstFailure = std::current_exception();
    }
}

}  // namespace veltramond::docking
