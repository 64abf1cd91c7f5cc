/*
 * Makes each cursor at its first request and hands out that same object from then on.
 */
#include "veltramond/ui/input/cursors.h"

namespace veltramond::ui {

using platform::CoreCursor;
using platform::CoreCursorType;

template <CoreCursorType type>
static const Ref<const CoreCursor>& Get() {
    // Every cursor type has its own instance of this function and so its own static.
    // Initialization happens once, even with several threads, and the returned reference stays
    // valid after the call.
    static const Ref<const CoreCursor> cursor = Make<CoreCursor>(type);
    return cursor;
}

const Ref<const CoreCursor>& Cursors::Arrow() {
    return Get<CoreCursorType::Arrow>();
}

const Ref<const CoreCursor>& Cursors::Hand() {
    return Get<CoreCursorType::Hand>();
}

const Ref<const CoreCursor>& Cursors::IBeam() {
    return Get<CoreCursorType::IBeam>();
}

const Ref<const CoreCursor>& Cursors::SizeNESW() {
    return Get<CoreCursorType::SizeNortheastSouthwest>();
}

const Ref<const CoreCursor>& Cursors::SizeNS() {
    return Get<CoreCursorType::SizeNorthSouth>();
}

const Ref<const CoreCursor>& Cursors::SizeNWSE() {
    return Get<CoreCursorType::SizeNorthwestSoutheast>();
}

const Ref<const CoreCursor>& Cursors::SizeWE() {
    return Get<CoreCursorType::SizeWestEast>();
}

}  // namespace veltramond::ui
