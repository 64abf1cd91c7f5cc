/*
 * Hands out a custom cursor that is made from its picture id on first use and shared afterwards.
 */
#include "editor/view/custom_cursors.h"

namespace veltramond::editor {

const Ref<const platform::CoreCursor>& CustomCursors::ReverseArrow() {
    constexpr uint32_t PictureId = 27001;
    static const Ref<const platform::CoreCursor> cursor =
        Make<platform::CoreCursor>(platform::CoreCursorType::Custom, PictureId);
    return cursor;
}

}  // namespace veltramond::editor
