#pragma once

#include "veltramond/base/task.h"

#include <string>
#include <vector>

namespace veltramond::platform {

/// Hands finished pages to the system, which has them printed.
class PrintSpooler {
public:
    /// Whether this system takes any.
    static bool IsAvailable();
    /// The names of all printers: first the one that the user has chosen for all programs, if there is one.
    static base::Task<std::vector<std::u16string>> PrintersAsync();
    /// Prints a PDF on the named printer; without a name, on the one chosen for all programs. Answers whether the system has
    /// taken it.
    static base::Task<bool> PrintAsync(std::string pdf, std::u16string title, std::u16string printer = {});
};

}  // namespace veltramond::platform
