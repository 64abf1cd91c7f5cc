#pragma once

#include "base/task.h"

#include <string>

namespace veltramond::platform {

/// Hands finished pages to the system, which has them printed.
class PrintSpooler {
public:
    /// Whether this system takes any.
    static bool IsAvailable();
    /// Prints a PDF on the printer that the user has chosen for all programs. Answers whether the system has taken it.
    static base::Task<bool> PrintAsync(std::string pdf, std::u16string title);
};

}  // namespace veltramond::platform
