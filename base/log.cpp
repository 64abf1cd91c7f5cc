/*
 * Sends messages to the current listener, or to stderr when there is none.
 */
#include "base/log.h"

#include "base/errors.h"
#include "base/unicode.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace veltramond::base {
namespace {

std::mutex lock;
std::function<void(const std::u16string&)> listener;

}  // namespace

void Log(std::u16string_view message) {
    std::function<void(const std::u16string&)> target;
    {
        std::lock_guard guard(lock);
        // Copied so that the call happens outside the lock: a listener may then log or replace the
        // listener without a deadlock.
        target = listener;
    }
    if (target) return target(std::u16string(message));
    std::fprintf(stderr, "%s\n", ToUtf8(message).c_str());
}

void Log(std::u16string_view where, const std::exception_ptr& exception) {
    Log(std::u16string(where) + u": " + DescribeException(exception));
}

LogListener::LogListener(std::function<void(const std::u16string&)> function) {
    std::lock_guard guard(lock);
    former = std::exchange(listener, std::move(function));
}

LogListener::~LogListener() {
    std::lock_guard guard(lock);
    // Puts back the one found at construction, so nested listeners must end in reverse order.
    listener = std::move(former);
}

}  // namespace veltramond::base
