/*
 * Lays a text out on a single line and notes, for every position in it, the distance from the
 * leading edge and whether a group of inseparable characters starts there. ComposeMarks first
 * joins letters with their marks, so places in the layout can differ from positions in the text.
 */
#include "veltramond/platform/drawing/shaped_text.h"

#include "veltramond/platform/drawing/qt_values.h"

#include <QTextLayout>
#include <QTextOption>
#include <algorithm>

namespace veltramond::platform {

// ComposeMarks fills places while layout is being initialised, so places must already be
// constructed by then.
ShapedText::ShapedText(std::u16string_view text, const QFont& font, bool isRightToLeft)
    : layout(std::make_unique<QTextLayout>(ComposeMarks(text), font)), isRightToLeft(isRightToLeft) {
    QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
    option.setWrapMode(QTextOption::NoWrap);
    option.setTextDirection(isRightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    option.setFlags(QTextOption::IncludeTrailingSpaces);
    layout->setTextOption(option);
    layout->beginLayout();
    QTextLine line = layout->createLine();
    layout->endLayout();

    int length = static_cast<int>(text.size());
    offsets.resize(text.size() + 1);
    isGroupStart.resize(text.size() + 1);
    leadingEdge = line.cursorToX(0);
    baseline = line.y() + line.ascent();
    int group = 0;
    for (int i = 0; i <= length; ++i) {
        int place = PlaceInLayout(i);
        bool isComposed = i > 0 && place == PlaceInLayout(i - 1);
        bool isStart = i == length || (!isComposed && layout->isValidCursorPosition(place));
        isGroupStart[static_cast<size_t>(i)] = isStart;
        if (isStart) group = place;
        // A position inside a group gets the offset of the group's start, so the whole width falls
        // to the group's last character.
        double x = line.cursorToX(group);
        auto offset = static_cast<float>(isRightToLeft ? leadingEdge - x : x - leadingEdge);
        // Where letters are moved together, characters without width would have less than none.
        offsets[static_cast<size_t>(i)] = i > 0 ? std::max(offsets[static_cast<size_t>(i) - 1], offset) : 0;
    }
}

ShapedText::~ShapedText() = default;

QString ShapedText::ComposeMarks(std::u16string_view text) {
    if (std::ranges::none_of(text, [](char16_t unit) { return QChar(unit).isMark(); })) return ToQt(text);
    QString composed;
    places.reserve(text.size() + 1);
    int letter = -1;
    for (QChar character : text) {
        int place = static_cast<int>(composed.size());
        QString whole;
        if (character.isMark() && letter >= 0) {
            // An e followed by U+0301 becomes one character, and places holds 0, 0, 1. A further
            // mark is tried on the result; after one that doesn't join, letter is -1 and later
            // marks stay separate.
            whole = QString(QString(composed.at(letter)) + character).normalized(QString::NormalizationForm_C);
        }
        if (whole.size() == 1) {
            composed[letter] = whole.at(0);
            places.push_back(letter);
        } else {
            composed += character;
            places.push_back(place);
            letter = character.isMark() ? -1 : place;
        }
    }
    // The end of the text needs a place too, as there is one more position than characters.
    places.push_back(static_cast<int>(composed.size()));
    return composed;
}

double ShapedText::LeftInLayout(int first, int last) const {
    // From right to left, offsets grow leftward, so the left side belongs to the last position: a
    // leading edge of 100 and an offset of 30 give 70.
    return isRightToLeft ? leadingEdge - Offset(last) : leadingEdge + Offset(first);
}

}  // namespace veltramond::platform
