#pragma once

#include "veltramond/editor/names.h"

namespace veltramond::editor {

/// Opens a gap between the characters of a line, for something that is shown there instead of text. A tag on hidden
/// text stands in its place; every other one lies in front of its range.
class IIntraTextSpacerTag {
    INTERFACE(IIntraTextSpacerTag)
public:
    virtual ~IIntraTextSpacerTag() = default;
    /// Whose gap it is, as long as that is shown: it survives new tags for the same thing.
    virtual Value Key() const = 0;
    virtual platform::Size Size() const = 0;
    /// From the top of the gap to the baseline of the line.
    virtual double Baseline() const = 0;
    /// Whether its text is hidden as long as the gap is there.
    virtual bool HidesText() const { return false; }
};

/// Opens a gap above the line where its range starts, and one below the line where it ends.
class IIntraLineSpacerTag {
    INTERFACE(IIntraLineSpacerTag)
public:
    virtual ~IIntraLineSpacerTag() = default;
    virtual Value Key() const = 0;
    virtual double TopMargin() const = 0;
    virtual double BottomMargin() const = 0;
};

/// Hides its text.
class ICollapsedRegionTag {
    INTERFACE(ICollapsedRegionTag)
public:
    virtual ~ICollapsedRegionTag() = default;
};

}  // namespace veltramond::editor
