#pragma once

#include <functional>

namespace veltramond::docking {

/// A handler that is told of something may fail in the middle of a change of the layout. The change is finished all the
/// same, and the first failure told at its end.
class HandlerFailures {
public:
    /// Changes start others: the outermost one counts.
    static void BeginChange();
    static void EndChange() noexcept;
    static bool IsInChange();
    static bool IsOutermostChange();
    struct Change {
        Change() { BeginChange(); }
        ~Change() { EndChange(); }
    };
    /// At the end of a change, when all stands in its place.
    static void ThrowLater();

    /// Outside of a change it fails at once.
    static void Call(const std::function<void()>& handlers);
};

}  // namespace veltramond::docking
