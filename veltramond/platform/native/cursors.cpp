/*
 * Turns a cursor of the program into one of Qt: none for null, a picture for a custom cursor with
 * a known number, and otherwise one of the system's shapes.
 */
#include "veltramond/platform/native/cursors.h"

#include "veltramond/base/resource.h"
#include "veltramond/platform/input/core_cursor.h"

#include <QCursor>
#include <QPixmap>

namespace veltramond::platform {

// Has no default case, so that a compiler can warn of a type that is not listed. Custom gets here
// when its picture could not be used, and ends as an arrow.
static Qt::CursorShape ShapeOf(CoreCursorType type) {
    switch (type) {
        case CoreCursorType::Cross:
            return Qt::CrossCursor;
        case CoreCursorType::Hand:
            return Qt::PointingHandCursor;
        case CoreCursorType::Help:
            return Qt::WhatsThisCursor;
        case CoreCursorType::IBeam:
            return Qt::IBeamCursor;
        case CoreCursorType::SizeAll:
            return Qt::SizeAllCursor;
        // Qt names diagonals by the slash they look like: BDiag is "/", FDiag is "\".
        case CoreCursorType::SizeNortheastSouthwest:
            return Qt::SizeBDiagCursor;
        case CoreCursorType::SizeNorthSouth:
            return Qt::SizeVerCursor;
        case CoreCursorType::SizeNorthwestSoutheast:
            return Qt::SizeFDiagCursor;
        case CoreCursorType::SizeWestEast:
            return Qt::SizeHorCursor;
        case CoreCursorType::UniversalNo:
            return Qt::ForbiddenCursor;
        case CoreCursorType::Wait:
            return Qt::WaitCursor;
        case CoreCursorType::Arrow:
        case CoreCursorType::Custom:
            break;
    }
    return Qt::ArrowCursor;
}

/// A picture with the place that points.
struct CursorPicture {
    uint32_t id;
    const char* file;
    // In pixels from the left and top of the picture.
    int hotSpotX;
    int hotSpotY;
};
static constexpr CursorPicture Pictures[] = {
    {27001, "cursors/reverse_arrow.png", 16, 12},
    {27002, "cursors/search_forward.png", 11, 22},
    {27003, "cursors/search_backward.png", 11, 22},
};

QCursor MakeCursor(const CoreCursor* cursor) {
    if (!cursor) return Qt::BlankCursor;
    if (cursor->Type() == CoreCursorType::Custom) {
        for (const auto& picture : Pictures) {
            // Only the entry with the cursor's number is loaded: 27002 gives search_forward.png,
            // pointing at 11, 22. If loading fails, the loop runs out and the shape below is used.
            auto file = picture.id == cursor->Id() ? base::Resource("platform", picture.file) : std::nullopt;
            QPixmap pixels;
            if (file && pixels.loadFromData(reinterpret_cast<const uchar*>(file->data()), static_cast<uint>(file->size()))) {
                return QCursor(pixels, picture.hotSpotX, picture.hotSpotY);
            }
        }
    }
    return ShapeOf(cursor->Type());
}

}  // namespace veltramond::platform
