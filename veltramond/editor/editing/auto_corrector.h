#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/text/model/text_snapshot.h"

#include <string>
#include <vector>

namespace veltramond::text {
class CodeDocument;
}

namespace veltramond::editor {

/// A service of a language that corrects what the user has finished typing: a line when the caret leaves it, and at once
/// what a change leaves on other lines. Lines that nobody has typed in stay as they are, and so does undone and redone text.
class AutoCorrectorBase : public Object,
                          public IEditorDocumentTextChangeEventSink,
                          public IEditorViewSelectionChangeEventSink {
    CLASS(AutoCorrectorBase, Object)
public:
    void NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) override;
    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) override;

protected:
    /// Whole lines.
    virtual void AutoCorrect(const text::TextSnapshotRange& snapshotRange) = 0;
    /// All that was finished at once, from top to bottom and with other lines between them. To be overridden where one look
    /// or one change will do for thousands of them.
    virtual void AutoCorrectAll(const std::vector<text::TextSnapshotRange>& snapshotRanges);

private:
    class UnfinishedText;

    static Ref<UnfinishedText> UnfinishedTextOf(text::CodeDocument& document);
    /// The lines of ranges in one snapshot.
    void AutoCorrectLines(std::vector<text::TextSnapshotRange> ranges);
};

/// Gives words the letter case that the language has for them, such as keywords of one that does not care itself.
class AutoCaseCorrector : public AutoCorrectorBase {
    CLASS(AutoCaseCorrector, AutoCorrectorBase)
protected:
    void AutoCorrect(const text::TextSnapshotRange& snapshotRange) override { AutoCorrectAll({snapshotRange}); }
    void AutoCorrectAll(const std::vector<text::TextSnapshotRange>& snapshotRanges) override;
    /// Empty when the token is fine as it is.
    virtual std::u16string GetCaseCorrectText(const text::TextSnapshot& snapshot, const text::Token& token) const;
};

}  // namespace veltramond::editor
