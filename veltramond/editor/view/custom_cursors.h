#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/input/core_cursor.h"

namespace veltramond::editor {

/// Pointers that only the editor has.
class CustomCursors {
public:
    /// Above margins where lines can be selected: an arrow that points to the text.
    static const Ref<const platform::CoreCursor>& ReverseArrow();
    /// Above text that is searched for what one types, towards its end or its start.
    static const Ref<const platform::CoreCursor>& IncrementalSearchForward();
    static const Ref<const platform::CoreCursor>& IncrementalSearchBackward();
};

}  // namespace veltramond::editor
