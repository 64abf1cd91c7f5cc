/*
 * Indents lines in XML by the tags before them. GetIndentAmount reads back from an offset to the
 * nearest tag and goes one step deeper if that tag opens an element. NotifyDocumentTextChanged
 * adds a second line break when Enter is pressed between a start tag and its end tag, so that the
 * end tag gets a line of its own.
 */
#include "languages/web/xml/xml_indent_provider.h"

#include "editor/view/corvanta.h"
#include "languages/web/xml/token_ids.h"
#include "text/model/string_helper.h"
#include "text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::languages::xml {

int32_t XmlIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    int32_t more = 0;
    while (auto token = reader.ReadTokenReverse()) {
        // After <a> on a line indented by 4, with a tab size of 4, the amount is 8. After <a/> it
        // is 4, as it is after an end tag or inside a start tag that is not finished.
        if (token->Id() == XmlTokenId::StartTagEndDelimiter) more = token->Length() == 1 ? snapshot->TabSize() : 0;
        if (token->Id() != XmlTokenId::StartTagStartDelimiter && token->Id() != XmlTokenId::EndTagStartDelimiter) continue;
        auto lines = snapshot->Lines();
        return lines[lines.IndexOf(token->StartOffset())].IndentAmount() + more;
    }
    return defaultAmount;
}

void XmlIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                  editor::EditorSnapshotChangedEventArgs& arguments) {
    const text::TextChange* change = arguments.textChange.get();
    bool isEnter = change && change->Type() == text::TextChangeTypes::Enter && !change->IsUndo() && !change->IsRedo() &&
                   change->Source() == base::Value(corvanta.ActiveView()) && change->Operations().size() == 1;
    if (!isEnter) return;

    int32_t caret = change->Operations()[0].InsertionEndOffset();
    text::TextSnapshotReader behind(arguments.newSnapshot, caret);
    auto next = behind.Token();
    // Only an end tag directly at the caret counts.
    if (!next || next->Id() != XmlTokenId::EndTagStartDelimiter || next->StartOffset() != caret) return;
    auto before = behind.ReadTokenReverse();
    // Passes over the line break and any indentation that Enter has brought.
    if (before && before->Id() == XmlTokenId::Whitespace) before = behind.ReadTokenReverse();
    if (!before || before->Id() != XmlTokenId::StartTagEndDelimiter || before->Length() != 1) return;
    std::u16string blanks = arguments.newSnapshot->GetSubstring({before->EndOffset(), caret}, text::LineTerminator::Newline);
    // With more than one line break, the tags were already apart before Enter.
    if (std::ranges::count(blanks, u'\n') != 1) return;

    auto& document = *corvanta.Document();
    auto lines = arguments.newSnapshot->Lines();
    // The end tag is indented like the line on which the start tag ends.
    int32_t amount = lines[lines.IndexOf(before->StartOffset())].IndentAmount();
    std::u16string line =
        u'\n' + text::StringHelper::GetIndentText(document.AutoConvertTabsToSpaces(), document.TabSize(), amount);
    // Goes in behind the caret, which stays on the line between the tags.
    document.InsertText(text::TextChangeTypes::AutoIndent, caret, line, {.checkReadOnly = true, .retainSelection = true});
}

}  // namespace veltramond::languages::xml
