/*
 * Sorts failures by the system's error number: ErrorNumberOf gets it out of an exception, and a
 * small table gives it a short name and says whether it deserves a report. A failure that is not
 * in the table has no name, but is reported.
 */
#include "app/core/exception_extensions.h"

#include "veltramond/base/file_descriptor.h"

#include <algorithm>
#include <cerrno>
#include <system_error>

namespace veltramond::app {
namespace {

struct KnownFailure {
    int error;
    std::u16string_view abbreviation;
    bool isLoggable = false;
};

constexpr KnownFailure KnownFailures[] = {
    {ENOENT, u"File not found"},
    {EACCES, u"Access denied"},
    {EPERM, u"Access denied"},
    {EIO, u"Device malfunction"},
    {EBUSY, u"File in use"},
    {ETXTBSY, u"File in use"},
    {ESTALE, u"File server unavailable"},
    {EHOSTDOWN, u"File server unavailable"},
    {EROFS, u"File read-only"},
    {ENOSPC, u"Disk full", true},
    {EDQUOT, u"Disk full", true},
};

const KnownFailure* Find(const std::exception_ptr& exception) {
    int error = ErrorNumberOf(exception);
    const auto* place = std::ranges::find(KnownFailures, error, &KnownFailure::error);
    return place == std::end(KnownFailures) ? nullptr : place;
}

}  // namespace

int ErrorNumberOf(const std::exception_ptr& exception) {
    // Rethrowing a null pointer is undefined, so it is ruled out first.
    if (!exception) return 0;
    try {
        std::rethrow_exception(exception);
    } catch (const base::FileException& failure) {
        return failure.Error();
    } catch (const std::system_error& failure) {
        // The default condition turns a system code into the portable errno value, where there is
        // one, to match the table.
        return failure.code().default_error_condition().value();
    } catch (...) {
        return 0;
    }
}

std::u16string_view GetAbbreviation(const std::exception_ptr& exception) {
    const auto* known = Find(exception);
    return known ? known->abbreviation : u"";
}

bool IsLoggableFileAccessException(const std::exception_ptr& exception) {
    const auto* known = Find(exception);
    // ENOSPC is reported though it has a name, ENOENT is not; a null exception finds no entry
    // either, hence the first test.
    return exception && (!known || known->isLoggable);
}

bool IsFileNotFoundException(const std::exception_ptr& exception) {
    return ErrorNumberOf(exception) == ENOENT;
}

}  // namespace veltramond::app
