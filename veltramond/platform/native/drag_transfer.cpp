/*
 * Carries out both ends of a drag through Qt. On the giving side, the package becomes MIME data
 * with a picture, and a blocking call returns the operation that took place. On the receiving
 * side, a drop event is turned into a view of its data, and the receiver's decision is written
 * back into the same event. Both sides translate operations through one pair of flag conversions,
 * in which no operation and Qt's ignored action are both zero flags.
 */
#include "veltramond/platform/native/drag_transfer.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/input/drag_router.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/native/mime_data.h"

#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QPixmap>
#include <QPointer>
#include <algorithm>

namespace veltramond::platform {

namespace {

Qt::DropActions ToQt(DataPackageOperation operations) {
    Qt::DropActions actions;
    if (Has(operations, DataPackageOperation::Copy)) actions |= Qt::CopyAction;
    if (Has(operations, DataPackageOperation::Move)) actions |= Qt::MoveAction;
    if (Has(operations, DataPackageOperation::Link)) actions |= Qt::LinkAction;
    return actions;
}

DataPackageOperation FromQt(Qt::DropActions actions) {
    auto operations = DataPackageOperation::None;
    if (actions.testFlag(Qt::CopyAction)) operations = operations | DataPackageOperation::Copy;
    if (actions.testFlag(Qt::MoveAction)) operations = operations | DataPackageOperation::Move;
    if (actions.testFlag(Qt::LinkAction)) operations = operations | DataPackageOperation::Link;
    return operations;
}

/// The beginning of the text, as a slip of paper.
Ref<CanvasBitmap> PictureOf(const DataPackageView& data, ElementTheme theme) {
    constexpr size_t LongestText = 200;
    constexpr int MostLines = 4;
    constexpr double Widest = 320;
    constexpr double Padding = 4;

    if (!data.Contains(StandardDataFormats::Text)) return nullptr;
    CanvasTextLayout text(data.GetTextAsync().Wait().substr(0, LongestText), {.font = {.size = 12}}, 0);
    // Only the lines that are drawn count towards the height. If the fourth line has its top at 48
    // and is 16 high, the slip is 48 + 16 + 8 = 72 high, however many lines follow. A text 400
    // wide would need 408 and is held to 320.
    int lines = std::min(text.LineCount(), MostLines);
    const auto& last = text.LineMetrics()[static_cast<size_t>(lines) - 1];
    Size size(std::min(Widest, text.LayoutBounds().width + 2 * Padding), last.top + last.height + 2 * Padding);

    auto picture = Make<CanvasRenderTarget>(size);
    DrawingSession session = picture->CreateDrawingSession();
    auto layer = session.CreateLayer(0.85);
    auto brush = [theme](const char16_t* key) { return Theme::Find(key, theme)->As<Ref<Brush>>(); };
    session.DrawBorder(Rect({}, size), Thickness(1), CornerRadius(), brush(u"PopupBorderBrush"), brush(u"PopupBrush"));
    for (int line = 0; line < lines; ++line) {
        double top = text.LineMetrics()[static_cast<size_t>(line)].top;
        session.DrawTextLine(text, line, {Padding, Padding + top}, brush(u"TextBrush"));
    }
    return picture;
}

}  // namespace

DataPackageOperation CarryData(QObject& window, const DragContent& content, ElementTheme theme) {
    auto* drag = new QDrag(&window);  // the desktop deletes it
    // The drag takes ownership of the MIME data, hence the release.
    drag->setMimeData(ToMimeData(content.data).release());
    // The content's own picture goes first. Data without text yield none, and then the pixmap
    // stays unset.
    if (auto picture = content.picture ? content.picture : PictureOf(*content.data, theme)) {
        drag->setPixmap(QPixmap::fromImage(picture->Image()));
        drag->setHotSpot({-12, -12});  // beside the pointer, so that the place of the drop stays visible
    }
    auto wanted = content.data->RequestedOperation();
    // A package that requests nothing is still offered as a copy, since a drag without actions
    // could not be dropped anywhere.
    if (wanted == DataPackageOperation::None) wanted = DataPackageOperation::Copy;
    // Move is the default whenever it is among the offered operations, so Copy with Move proposes
    // Move. A cancelled drag comes back as None.
    return FromQt(drag->exec(ToQt(wanted), Has(wanted, DataPackageOperation::Move) ? Qt::MoveAction : Qt::CopyAction));
}

base::Ref<DataPackageView> DataOf(const QDropEvent& event) {
    if (auto own = OwnDataIn(event.mimeData())) return own;
    // Whoever keeps the view longer than the drag lasts finds nothing in it.
    QPointer<const QMimeData> data = event.mimeData();
    // The guarded pointer turns null once Qt deletes the MIME data, so a late call gets null
    // instead of a dangling address.
    return FromMimeData([data] { return data.data(); }, FromQt(event.possibleActions()));
}

void Answer(QDropEvent& event, DataPackageOperation operation) {
    if (operation == DataPackageOperation::None) return event.ignore();
    // Expects a single operation: Copy is 1 and Move is 2 in Qt, and both together would give 3,
    // which is not a plain drop action. The action is set explicitly because it may differ from
    // the one proposed.
    event.setDropAction(static_cast<Qt::DropAction>(ToQt(operation).toInt()));
    event.accept();
}

}  // namespace veltramond::platform
