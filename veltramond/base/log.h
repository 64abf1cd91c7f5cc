#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace veltramond::base {

/// Writes one line that a developer reads later: what failed, and where. Goes to standard error unless somebody listens.
void Log(std::u16string_view message);
void Log(std::u16string_view where, const std::exception_ptr& exception);

/// Receives every line while it lives, for tests and error reports. Called on the thread that logs.
class LogListener {
public:
    explicit LogListener(std::function<void(const std::u16string&)> function);
    ~LogListener();
    LogListener(const LogListener&) = delete;

private:
    std::function<void(const std::u16string&)> former;
};

}  // namespace veltramond::base
