#pragma once

class QCursor;

namespace veltramond::platform {

class CoreCursor;

/// Null hides the pointer. A custom cursor whose picture is missing is an arrow.
QCursor MakeCursor(const CoreCursor* cursor);

}  // namespace veltramond::platform
