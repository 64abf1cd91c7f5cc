/*
 * Lays a text out as a single line and notes how far each UTF-16 position lies from the edge where
 * reading starts. Offsets thus count from the right in right-to-left text, and LeftInLayout turns
 * them back into places of the layout.
 */
#include "platform/drawing/shaped_text.h"

#include "platform/drawing/qt_values.h"

#include <QTextLayout>
#include <QTextOption>

namespace veltramond::platform {

ShapedText::ShapedText(std::u16string_view text, const QFont& font, bool isRightToLeft)
    : layout(std::make_unique<QTextLayout>(ToQt(text), font)), isRightToLeft(isRightToLeft) {
    // Without AlignAbsolute, Qt would take left as right in right-to-left text.
    QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
    option.setWrapMode(QTextOption::NoWrap);
    option.setTextDirection(isRightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    option.setFlags(QTextOption::IncludeTrailingSpaces);
    layout->setTextOption(option);
    layout->beginLayout();
    QTextLine line = layout->createLine();
    layout->endLayout();

    int length = static_cast<int>(text.size());
    // One more than the text has units, for the end; an empty text has just that entry.
    offsets.resize(text.size() + 1);
    isGroupStart.resize(text.size() + 1);
    leadingEdge = line.cursorToX(0);
    baseline = line.y() + line.ascent();
    int group = 0;
    for (int i = 0; i <= length; ++i) {
        bool isStart = i == length || layout->isValidCursorPosition(i);
        isGroupStart[static_cast<size_t>(i)] = isStart;
        if (isStart) group = i;
        // A position inside a group, such as the second half of a surrogate pair, gets the offset
        // of the group's start.
        double x = line.cursorToX(group);
        offsets[static_cast<size_t>(i)] = static_cast<float>(isRightToLeft ? leadingEdge - x : x - leadingEdge);
    }
}

ShapedText::~ShapedText() = default;

double ShapedText::LeftInLayout(int first, int last) const {
    // With the leading edge at 100, offsets 20 to 50 begin at 50 in right-to-left text, where the
    // last is leftmost.
    return isRightToLeft ? leadingEdge - Offset(last) : leadingEdge + Offset(first);
}

}  // namespace veltramond::platform
