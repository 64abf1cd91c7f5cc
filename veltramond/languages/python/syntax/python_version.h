#pragma once

#include <cstdint>

namespace veltramond::languages::python {

/// Version 3 is that of today, with all that it has learned since.
enum class PythonVersion : uint8_t { Version2, Version3 };

/// The versions that have something.
struct PythonVersionRange {
    PythonVersion min;
    PythonVersion max;

    static const PythonVersionRange All;
    static const PythonVersionRange Version2Only;
    static const PythonVersionRange Version3OrLater;

    constexpr bool Contains(PythonVersion version) const { return min <= version && version <= max; }
    friend bool operator==(const PythonVersionRange&, const PythonVersionRange&) = default;
};

inline constexpr PythonVersionRange PythonVersionRange::All = {PythonVersion::Version2, PythonVersion::Version3};
inline constexpr PythonVersionRange PythonVersionRange::Version2Only = {PythonVersion::Version2, PythonVersion::Version2};
inline constexpr PythonVersionRange PythonVersionRange::Version3OrLater = {PythonVersion::Version3, PythonVersion::Version3};

}  // namespace veltramond::languages::python
