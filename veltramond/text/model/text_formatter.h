#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

namespace veltramond::text {

class ITextPositionRangeCollection;
class TextSnapshot;

/// What a formatter is to format.
enum class TextFormatMode { All = 0, Ranges = 1 };

/// A service that lays out code as its language likes it, in one change of the document that keeps the selection where it
/// was.
class ITextFormatter {
    INTERFACE(ITextFormatter)
public:
    virtual ~ITextFormatter() = default;
    virtual void Format(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                        TextFormatMode mode) const = 0;
};

}  // namespace veltramond::text
