/*
 * Sends log lines to the one listener of the process, or to standard error without one; each
 * LogListener installs its function and keeps the former.
 */
#include "veltramond/base/log.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace veltramond::base {
namespace {

// Held while the listener runs: it must not end meanwhile.
std::recursive_mutex lock;
std::function<void(const std::u16string&)> listener;

}  // namespace

void Log(std::u16string_view message) {
    std::lock_guard guard(lock);
    if (listener) return listener(std::u16string(message));
    std::fprintf(stderr, "%s\n", ToUtf8(message).c_str());
}

void Log(std::u16string_view where, const std::exception_ptr& exception) {
    Log(std::u16string(where) + u": " + DescribeException(exception));
}

LogListener::LogListener(std::function<void(const std::u16string&)> function) {
    std::lock_guard guard(lock);
    former = std::exchange(listener, std::move(function));
}

// Puts back what was there before, so listeners must end in the reverse order of their start, or
// an ended one would return.
LogListener::~LogListener() {
    std::lock_guard guard(lock);
    listener = std::move(former);
}

}  // namespace veltramond::base
