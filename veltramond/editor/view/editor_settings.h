#pragma once

#include "veltramond/base/type.h"

namespace veltramond::editor {

enum class CaretKind { VerticalLine = 0, HorizontalUnderline = 1, Block = 2 };

enum class WordWrapMode { None = 0, Word = 1 };

/// How text can be selected. As an argument, None keeps the present mode.
enum class SelectionModes { None = 0, ContinuousStream = 1, Block = 2, All = 3 };

/// What may change the zoom level.
enum class ZoomModes { None = 0, Mouse = 1, Keyboard = 2, Touch = 4, All = 7 };

/// What views have to do anew after a change. Default is everything: lines are laid out from nothing.
enum class EditorViewInvalidationKinds {
    Default = 0,
    KeepCachedViewLines = 1,
    MarginVisibility = 2,
    Render = 4,
    CaretProperties = 8,
    CaretVisibility = 16,
    CaretLocations = 32,
};

#define FLAG_OPERATIONS(Flags)                                                           \
    constexpr Flags operator|(Flags left, Flags right) {                                 \
        return static_cast<Flags>(static_cast<int>(left) | static_cast<int>(right));     \
    }                                                                                    \
    constexpr bool Has(Flags set, Flags all) {                                           \
        return (static_cast<int>(set) & static_cast<int>(all)) == static_cast<int>(all); \
    }
FLAG_OPERATIONS(SelectionModes)
FLAG_OPERATIONS(ZoomModes)
FLAG_OPERATIONS(EditorViewInvalidationKinds)
#undef FLAG_OPERATIONS

}  // namespace veltramond::editor

ENUMERATION(veltramond::editor::CaretKind, u"CaretKind", {u"VerticalLine", 0}, {u"HorizontalUnderline", 1}, {u"Block", 2})
ENUMERATION(veltramond::editor::WordWrapMode, u"WordWrapMode", {u"None", 0}, {u"Word", 1})
FLAGS(veltramond::editor::SelectionModes, u"SelectionModes", {u"None", 0}, {u"ContinuousStream", 1}, {u"Block", 2},
      {u"All", 3})
FLAGS(veltramond::editor::ZoomModes, u"ZoomModes", {u"None", 0}, {u"Mouse", 1}, {u"Keyboard", 2}, {u"Touch", 4}, {u"All", 7})
