/*
 * Adapts the text of an automation peer to Qt's text and editing interfaces for accessibility.
 * Reads go through Ask, which answers at once from the peer, or with a fallback when the peer
 * cannot answer. Edits, selections and scrolling go through Change, which hands them to a runner,
 * so a read right after a change may still see the old state. TellOfText works the other way: it
 * sends changes to Qt, and compares caret and selection with what AccessibleText was last told, so
 * that only differences are announced.
 */
#include "veltramond/platform/native/accessible_text.h"

#include "veltramond/base/errors.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/text_content_provider.h"
#include "veltramond/platform/drawing/qt_values.h"

#include <QAccessible>
#include <QTextBoundaryFinder>
#include <QWindow>
#include <algorithm>
#include <utility>

namespace veltramond::platform {
namespace {

using Boundary = QAccessible::TextBoundaryType;

// A message that is too long would cut the connection to the desktop, and nobody listens to so much.
constexpr int LongestAnswer = 1 << 20;
// Counts UTF-16 units: a paragraph of 40000 is read as 0 to 16384, 16384 to 32768 and 32768 to
// 40000.
constexpr int LongestLine = 1 << 14;

// The place is set twice because the search backwards moves the finder. A place on a boundary
// begins its own sentence, and -1, Qt's answer for no further boundary, becomes the start or the
// end of the text.
TextSpan SentenceAt(const std::u16string& text, int place) {
    QString content = ToQt(text);
    QTextBoundaryFinder finder(QTextBoundaryFinder::Sentence, content);
    finder.setPosition(place);
    auto start = finder.isAtBoundary() ? place : finder.toPreviousBoundary();
    finder.setPosition(place);
    auto end = finder.toNextBoundary();
    return {static_cast<int>(std::max<qsizetype>(0, start)), static_cast<int>(end < 0 ? content.size() : end)};
}

/// The character, word, sentence or line that an offset is in.
TextSpan UnitAt(const ITextContentProvider& text, Boundary unit, int offset) {
    if (unit == Boundary::NoBoundary) return {0, text.TextLength()};
    // Characters, words and sentences are looked for inside one paragraph, so that the whole text
    // need not be copied. In a paragraph from 0 to 40000, offset 20000 moves the start by 20000 /
    // 16384 * 16384 to 16384, and the end to 32768.
    TextSpan line = unit == Boundary::LineBoundary ? text.LineAt(offset) : text.ParagraphAt(offset);
    // Very long ones are read piece by piece.
    line.start += std::max(0, offset - line.start) / LongestLine * LongestLine;
    line.end = std::min(line.end, line.start + LongestLine);
    if (unit == Boundary::LineBoundary || unit == Boundary::ParagraphBoundary) return line;

    std::u16string content = text.TextIn(line);
    int place = std::clamp(offset - line.start, 0, static_cast<int>(content.size()));
    // Stays empty for a word or a sentence at the very end of the piece, where nothing follows the
    // place.
    TextSpan found{place, place};
    if (unit == Boundary::CharBoundary) {
        found.start = CharacterStart(content, place);
        found.end = NextCharacter(content, found.start);
    } else if (place < static_cast<int>(content.size())) {
        found = unit == Boundary::WordBoundary ? WordAt(content, place) : SentenceAt(content, place);
    }
    // From places in the piece back to offsets in the text: 5 to 9 in a piece that starts at 16384
    // becomes 16389 to 16393.
    return {line.start + found.start, line.start + found.end};
}

// Keeps no copy of the text, only what was last told of caret and selection: answers are worked
// out afresh from the peer.
class AccessibleText final : public QAccessibleTextInterface, public QAccessibleEditableTextInterface {
public:
    AccessibleText(const Ref<AutomationPeer>& peer, const QAccessibleInterface& shown, PeerActionRunner run)
        : peer(peer), shown(shown), run(std::move(run)) {}

    // The text
    int characterCount() const override {
        return Ask(0, [](const ITextContentProvider& text) { return text.TextLength(); });
    }
    QString text(int startOffset, int endOffset) const override {
        return Ask(QString(), [&](const ITextContentProvider& text) {
            auto span = Within(text, startOffset, endOffset);
            return ToQt(text.TextIn({span.start, std::min(span.end, span.start + LongestAnswer)}));
        });
    }
    QString textAtOffset(int offset, Boundary unit, int* startOffset, int* endOffset) const override {
        return Unit(offset, unit, 0, startOffset, endOffset);
    }
    QString textBeforeOffset(int offset, Boundary unit, int* startOffset, int* endOffset) const override {
        return Unit(offset, unit, -1, startOffset, endOffset);
    }
    QString textAfterOffset(int offset, Boundary unit, int* startOffset, int* endOffset) const override {
        return Unit(offset, unit, 1, startOffset, endOffset);
    }
    // The whole text counts as one run without attributes, whatever the offset.
    QString attributes(int, int* startOffset, int* endOffset) const override {
        *startOffset = 0;
        *endOffset = characterCount();
        return {};
    }

    // Caret and selection
    int cursorPosition() const override {
        return Ask(0, [](const ITextContentProvider& text) { return text.CaretOffset(); });
    }
    void setCursorPosition(int position) override { Select(position, position); }
    int selectionCount() const override { return static_cast<int>(Selections().size()); }
    // An index that is not there gives 0 to 0, which TellOfText takes for no selection.
    void selection(int index, int* startOffset, int* endOffset) const override {
        auto spans = Selections();
        bool isThere = index >= 0 && index < static_cast<int>(spans.size());
        *startOffset = isThere ? spans[index].start : 0;
        *endOffset = isThere ? spans[index].end : 0;
    }
    // Replaces the selection, just as setSelection does with any index.
    void addSelection(int startOffset, int endOffset) override { Select(startOffset, endOffset); }
    void setSelection(int, int startOffset, int endOffset) override { Select(startOffset, endOffset); }
    void removeSelection(int) override {
        // The caret is read when the change runs, not when it is asked for.
        Change([](ITextContentProvider& text) { text.SelectSpan({text.CaretOffset(), text.CaretOffset()}); });
    }

    // Places on the screen
    QRect characterRect(int offset) const override {
        // Unlike in Within, -1 means the start here. The length itself is let through, as a caret
        // can stand behind the last character.
        auto area = Ask(Rect::Empty, [&](const ITextContentProvider& text) {
            return text.CharacterArea(std::clamp(offset, 0, text.TextLength()));
        });
        auto* system = shown.window();
        if (area.IsEmpty() || !system) return {};
        // Rounded outwards to whole pixels, then moved from the window's coordinates to those of
        // the screen.
        return ToQt(area).toAlignedRect().translated(system->mapToGlobal(QPoint()));
    }
    int offsetAtPoint(const QPoint& point) const override {
        auto* system = shown.window();
        if (!system) return -1;
        Point place = FromQt(QPointF(system->mapFromGlobal(point)));
        return Ask(-1, [&](const ITextContentProvider& text) { return text.OffsetAt(place); });
    }
    void scrollToSubstring(int startOffset, int endOffset) override {
        Change([=](ITextContentProvider& text) { text.ShowSpan(Within(text, startOffset, endOffset)); });
    }

    // Editing
    void deleteText(int startOffset, int endOffset) override { replaceText(startOffset, endOffset, {}); }
    void insertText(int offset, const QString& text) override { replaceText(offset, offset, text); }
    void replaceText(int startOffset, int endOffset, const QString& replacement) override {
        // Everything is captured by value, since the caller's string may be gone when the runner
        // gets to it.
        Change([=, inserted = FromQt(replacement)](ITextContentProvider& text) {
            text.ReplaceSpan(Within(text, startOffset, endOffset), inserted);
        });
    }

    // What the desktop last heard of
    int toldCaret = -1;
    // Equal to what selection() gives for none, so a text that starts without a selection causes
    // no event.
    TextSpan toldSelection{0, 0};

private:
    /// The text may be another one since somebody has heard of these offsets. -1 stands for the end of the text.
    static TextSpan Within(const ITextContentProvider& text, int startOffset, int endOffset) {
        int length = text.TextLength();
        auto limit = [length](int offset) { return offset < 0 ? length : std::min(offset, length); };
        // The braces matter: this form of minmax returns values, while the one with two arguments
        // would return references to temporaries. With a length of 10, the offsets -1 and 4 become
        // 4 to 10.
        auto [start, end] = std::minmax({limit(startOffset), limit(endOffset)});
        return {start, end};
    }

    /// Peers may outlive what they stand for.
    template <class Answer, class Question>
    Answer Ask(Answer otherwise, const Question& question) const {
        // The lock keeps the peer alive until the question is answered.
        auto asked = peer.lock();
        const auto* text = dynamic_cast<const ITextContentProvider*>(asked.get());
        if (!text) return otherwise;
        try {
            return question(*text);
        } catch (const base::InvalidOperationException&) {
            return otherwise;
        }
    }
    // The exception is caught inside the action, because the runner may call it long after this
    // method has returned.
    void Change(std::function<void(ITextContentProvider&)> change) const {
        run([change = std::move(change)](AutomationPeer& target) {
            try {
                change(dynamic_cast<ITextContentProvider&>(target));
            } catch (const base::InvalidOperationException&) {
                return;  // it has gone before its turn came
            }
        });
    }
    void Select(int startOffset, int endOffset) {
        Change([=](ITextContentProvider& text) {
            auto span = Within(text, startOffset, endOffset);
            // Within sorts the offsets, so a backward selection is turned round again: 8 and 3
            // pass as 8 to 3. Negative offsets are left out of this, or 5 and -1, which mean from
            // 5 to the end, would look backward.
            text.SelectSpan(startOffset >= 0 && endOffset >= 0 && endOffset < startOffset ? TextSpan{span.end, span.start}
                                                                                          : span);
        });
    }
    std::vector<TextSpan> Selections() const {
        return Ask(std::vector<TextSpan>(), [](const ITextContentProvider& text) { return text.SelectedSpans(); });
    }

    /// The one around an offset, or so many further on.
    QString Unit(int offset, Boundary unit, int direction, int* startOffset, int* endOffset) const {
        // Filled from inside the question, so both offsets stay 0 if the peer cannot answer.
        TextSpan found{0, 0};
        auto content = Ask(QString(), [&](const ITextContentProvider& text) {
            // Some ask for the place of the caret by this number.
            int place = offset == -2 ? text.CaretOffset() : Within(text, offset, offset).start;
            TextSpan span = UnitAt(text, unit, place);
            // The neighbour is the unit around the last offset before this one, or the one that
            // begins at its end. Where there is none, the answer is an empty span at that edge of
            // the text.
            if (direction < 0) span = span.start > 0 ? UnitAt(text, unit, span.start - 1) : TextSpan{0, 0};
            if (direction > 0) {
                int length = text.TextLength();
                span = span.end < length ? UnitAt(text, unit, span.end) : TextSpan{length, length};
            }
            // Cut before it is noted, so that the offsets reported match the text returned.
            span.end = std::min(span.end, span.start + LongestAnswer);
            found = span;
            return ToQt(text.TextIn(span));
        });
        *startOffset = found.start;
        *endOffset = found.end;
        return content;
    }

    // Weak, so that an interface still in use does not keep its peer alive.
    WeakRef<AutomationPeer> peer;
    const QAccessibleInterface& shown;
    PeerActionRunner run;
};

}  // namespace

std::unique_ptr<QAccessibleTextInterface> PresentText(const Ref<AutomationPeer>& peer, const QAccessibleInterface& shown,
                                                      PeerActionRunner run) {
    // Change relies on this check when it casts the peer to a reference.
    if (!dynamic_cast<const ITextContentProvider*>(peer.get())) return nullptr;
    return std::make_unique<AccessibleText>(peer, shown, std::move(run));
}

// A replacement is told as such and ends the call; caret and selection need another call with
// null.
void TellOfText(QAccessibleInterface& shown, const TextReplacement* replacement) {
    auto* text = dynamic_cast<AccessibleText*>(shown.textInterface());
    if (!text) return;
    // Taken by value, the event lives until updateAccessibility has returned.
    auto tell = [](auto event) { QAccessible::updateAccessibility(&event); };
    if (replacement) {
        QString removed = ToQt(replacement->removed), inserted = ToQt(replacement->inserted);
        if (removed.isEmpty()) return tell(QAccessibleTextInsertEvent(&shown, replacement->start, inserted));
        if (inserted.isEmpty()) return tell(QAccessibleTextRemoveEvent(&shown, replacement->start, removed));
        return tell(QAccessibleTextUpdateEvent(&shown, replacement->start, removed, inserted));
    }
    int caret = text->cursorPosition();
    // As toldCaret begins at -1, the first call announces even a caret at 0.
    if (std::exchange(text->toldCaret, caret) != caret) tell(QAccessibleTextCursorEvent(&shown, caret));
    TextSpan selection{0, 0};
    text->selection(0, &selection.start, &selection.end);
    auto former = std::exchange(text->toldSelection, selection);
    if (former.start == selection.start && former.end == selection.end) return;
    tell(QAccessibleTextSelectionEvent(&shown, selection.start, selection.end));
}

}  // namespace veltramond::platform
