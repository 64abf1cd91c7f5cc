#pragma once

#include <exception>
#include <string_view>

namespace veltramond::app {

// Many failures of files are nobody's mistake: a file was deleted, or may not be read. They are counted, and not reported.

/// The system's number of the reason, such as ENOENT; 0 for a failure that has none.
int ErrorNumberOf(const std::exception_ptr& exception);
/// A short name for what often happens to files, such as "Access denied"; empty for anything else.
std::u16string_view GetAbbreviation(const std::exception_ptr& exception);
/// Whether it is worth a report.
bool IsLoggableFileAccessException(const std::exception_ptr& exception);
bool IsFileNotFoundException(const std::exception_ptr& exception);

}  // namespace veltramond::app
