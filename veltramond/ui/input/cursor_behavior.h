#pragma once

#include "veltramond/platform/input/core_cursor.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Gives elements their cursors: CursorBehavior::SetCursor(*splitter, Cursors::SizeWE()). The innermost element below the
/// mouse or pen counts; one that has captured the pointer keeps its cursor wherever the pointer is.
class CursorBehavior : public Object {
    CLASS(CursorBehavior, Object)
public:
    ATTACHED_PROPERTY(Ref<const platform::CoreCursor>, Cursor)

private:
    static void OnCursorChanged(platform::DependencyObject& object);
};

}  // namespace veltramond::ui
