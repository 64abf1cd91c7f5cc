/*
 * Hands out the editor's own pointers, each made on the first request for it and shared by later
 * callers.
 */
#include "veltramond/editor/view/custom_cursors.h"

namespace veltramond::editor {

/// The platform knows their pictures by these numbers.
template <uint32_t PictureId>
static const Ref<const platform::CoreCursor>& CursorOf() {
    // Each template argument has its own static, so each number gets one cursor, created once even
    // if threads race.
    static const Ref<const platform::CoreCursor> cursor =
        Make<platform::CoreCursor>(platform::CoreCursorType::Custom, PictureId);
    return cursor;
}

const Ref<const platform::CoreCursor>& CustomCursors::ReverseArrow() {
    return CursorOf<27001>();
}

const Ref<const platform::CoreCursor>& CustomCursors::IncrementalSearchForward() {
    return CursorOf<27002>();
}

const Ref<const platform::CoreCursor>& CustomCursors::IncrementalSearchBackward() {
    return CursorOf<27003>();
}

}  // namespace veltramond::editor
