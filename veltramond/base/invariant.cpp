#include "veltramond/base/invariant.h"

#include <cstdio>
#include <cstdlib>

namespace veltramond::base {

void ReportBrokenInvariant(const char* rule, const char* file, int line) {
    // Whatever else the program could do may stand on what is broken.
    std::fprintf(stderr, "%s:%d: broken invariant: %s\n", file, line, rule);
    std::abort();
}

}  // namespace veltramond::base
