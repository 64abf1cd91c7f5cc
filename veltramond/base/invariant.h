#pragma once

#if defined(__has_feature)
#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
#define VELTRAMOND_CHECKS_INVARIANTS
#endif
#endif
#if !defined(NDEBUG) || defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
#define VELTRAMOND_CHECKS_INVARIANTS
#endif

namespace veltramond::base {

/// Whether structures look after each change whether their own rules still hold: in debug builds and under the sanitizers.
/// Elsewhere the compiler drops the checks. One that goes through a whole structure begins with this:
///
///     if constexpr (base::ChecksInvariants) CheckLines();
#ifdef VELTRAMOND_CHECKS_INVARIANTS
constexpr bool ChecksInvariants = true;
#else
constexpr bool ChecksInvariants = false;
#endif

/// Says which rule is broken, and where, and ends the program.
[[noreturn]] void ReportBrokenInvariant(const char* rule, const char* file, int line);

}  // namespace veltramond::base

/// A rule that holds whatever users and callers do: INVARIANT(start <= end). Where it does not, the program itself is wrong.
#define INVARIANT(...)                                      \
    (!::veltramond::base::ChecksInvariants || (__VA_ARGS__) \
         ? void(0)                                          \
         : ::veltramond::base::ReportBrokenInvariant(#__VA_ARGS__, __FILE__, __LINE__))
