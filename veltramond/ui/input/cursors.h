/*
 * Names the shared cursors that can be given to elements or windows.
 */
#pragma once

#include "veltramond/platform/input/core_cursor.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// The usual pointers. There is one object of each.
class Cursors {
public:
    static const Ref<const platform::CoreCursor>& Arrow();
    static const Ref<const platform::CoreCursor>& Hand();
    static const Ref<const platform::CoreCursor>& IBeam();
    // The letters are compass points: this one runs from top right to bottom left, SizeNWSE from
    // top left to bottom right.
    static const Ref<const platform::CoreCursor>& SizeNESW();
    static const Ref<const platform::CoreCursor>& SizeNS();
    static const Ref<const platform::CoreCursor>& SizeNWSE();
    static const Ref<const platform::CoreCursor>& SizeWE();
};

}  // namespace veltramond::ui
