#include "base/collation.h"

#include <memory>
#include <unicode/ucol.h>

namespace veltramond::base {
namespace {

struct Close {
    void operator()(UCollator* collator) const { ucol_close(collator); }
};

const UCollator* Collator() {
    static const std::unique_ptr<UCollator, Close> collator = [] {
        UErrorCode status = U_ZERO_ERROR;
        return std::unique_ptr<UCollator, Close>(ucol_open(nullptr, &status));
    }();
    return collator.get();
}

}  // namespace

int CompareForReaders(std::u16string_view left, std::u16string_view right) {
    // Without any data of its own ICU has no collator, and code points serve.
    if (!Collator()) return left.compare(right);
    return ucol_strcoll(Collator(), left.data(), static_cast<int32_t>(left.size()), right.data(),
                        static_cast<int32_t>(right.size()));
}

}  // namespace veltramond::base
