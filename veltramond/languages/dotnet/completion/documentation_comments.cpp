/*
 * Reacts to typed changes in a .NET document and completes its documentation comments. A delimiter
 * character, a `>` and Enter lead to three separate paths, each behind its own switch. A path
 * first checks the text and tokens around the caret and then makes at most one further change,
 * marked as AutoComplete. Open and closed tags are told apart with DocumentationTags; the member
 * to describe comes from DocumentedMember, which needs an up-to-date syntax tree before it is
 * asked.
 */
#include "veltramond/languages/dotnet/completion/documentation_comments.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/languages/dotnet/completion/documentation_tags.h"
#include "veltramond/languages/dotnet/completion/documented_member.h"
#include "veltramond/languages/shared/wait_for_tree.h"
#include "veltramond/text/model/text_change_types.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using text::TextChangeTypes;

/// A line's text in front of the first character that is no blank.
std::u16string IndentOf(const text::TextSnapshotLine& line) {
    std::u16string text = line.Text();
    return text.substr(0, std::min(text.find_first_not_of(u" \t"), text.size()));
}

/// Whether one of the tags closes the element that was just opened.
bool IsClosed(std::u16string_view name, const std::vector<std::u16string>& following) {
    // Elements that both start and end behind the place are paired off here, so that their end
    // tags are not taken for the one sought. With `para` and the tags `<c>`, `</c>`, `</para>`,
    // `c` is pushed and removed again; `</para>` then finds no partner and its name matches, so
    // the result is true.
    std::vector<std::u16string> open;
    for (const auto& text : following) {
        DocumentationTag tag(text);
        if (tag.name.empty() || tag.kind == DocumentationTag::Kind::Empty) continue;
        if (tag.kind == DocumentationTag::Kind::Start) {
            open.push_back(tag.name);
            continue;
        }
        auto start = std::ranges::find(open.rbegin(), open.rend(), tag.name);
        // An end tag without a partner closes something opened in front of the place, and the
        // first such tag decides. `</summary>` behind a new `<para>` therefore means that `para`
        // is still open.
        if (start == open.rend()) return tag.name == name;
        // Drops the partner and whatever was opened inside it, so that an inner element without an
        // end tag does not hide the outer ones. base() points one past the element the reverse
        // iterator names, hence the `- 1`.
        open.erase(start.base() - 1, open.end());
    }
    return false;
}

}  // namespace

void DocumentationCommentAutoCompleter::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                                  editor::EditorSnapshotChangedEventArgs& arguments) {
    if (!arguments.IsTypedIn(corvanta) || corvanta.Document()->IsReadOnly()) return;
    auto& view = *corvanta.ActiveView();
    auto typed = arguments.TypedText();
    // One character does not make a delimiter: with `///`, each slash gets here, and FindTarget
    // turns away the first two because the line does not yet equal the delimiter.
    if (typed && *typed == table.commentDelimiter.substr(0, 1)) {
        if (writesStubs) InsertStub(view);
    } else if (typed && *typed == u">") {
        if (completesEndTags) CompleteEndTag(view);
    } else if (arguments.textChange->Type() == TextChangeTypes::Enter) {
        if (goesOnInNewLines) GoOnInNewLine(view);
    }
}

text::TextSnapshotOffset DocumentationCommentAutoCompleter::FindTarget(editor::EditorView& view) const {
    const auto& snapshot = view.CurrentSnapshot();
    auto reader = snapshot->GetReader(view.Selection().EndOffset());
    if (base::Trim(reader.SnapshotLine().Text()) != table.commentDelimiter) return {};
    // The token counts as well as the text, since the same characters can stand inside a string or
    // another kind of comment.
    auto delimiter = reader.ReadTokenReverse();
    if (!delimiter || delimiter->Id() != table.commentDelimiterTokenId) return {};
    while (base::IsWhiteSpace(reader.PeekCharacterReverse())) reader.ReadCharacterReverse();
    auto before = reader.PeekTokenReverse();
    // With documentation in front, the delimiter continues a comment that has no need of a second
    // stub.
    if (before && table.contexts.kindOf(before->Id()) == CaretToken::Documentation) return {};
    reader.SetOffset(view.Selection().EndOffset());
    while (base::IsWhiteSpace(reader.Character())) reader.ReadCharacter();
    bool isComment = reader.Character() == table.commentDelimiter[0];
    return isComment ? text::TextSnapshotOffset() : text::TextSnapshotOffset(snapshot, reader.Offset());
}

void DocumentationCommentAutoCompleter::InsertStub(editor::EditorView& view) const {
    auto target = FindTarget(view);
    if (target.IsDeleted()) return;
    // Has to come before Find, which reads the document's parse data, and comes after FindTarget
    // so that a slash typed elsewhere causes no wait.
    WaitForTree(view);
    auto member = DocumentedMember::Find(target);
    if (!member) return;
    std::u16string indent = IndentOf(view.CurrentSnapshot()->GetReader(view.Selection().EndOffset()).SnapshotLine());
    // Every further line repeats indent and delimiter. For `int F(int a)` the lines are `///
    // <summary>`, an empty `/// `, `/// </summary>`, the `param` line for `a` and `///
    // <returns></returns>`. A Value result adds no line.
    std::u16string line = u"\n" + indent + std::u16string(table.commentDelimiter) + u" ";
    std::u16string after = line + u"</summary>";
    for (const auto& name : member->typeParameters) after += line + u"<typeparam name=\"" + name + u"\"></typeparam>";
    for (const auto& name : member->parameters) after += line + u"<param name=\"" + name + u"\"></param>";
    if (member->result == DocumentedMember::Result::Returned) after += line + u"<returns></returns>";
    view.TextChangeActions().InsertSurroundingText(TextChangeTypes::AutoComplete, u" <summary>" + line, after);
}

void DocumentationCommentAutoCompleter::CompleteEndTag(editor::EditorView& view) const {
    auto caret = view.Selection().EndSnapshotOffset();
    auto token = caret.Snapshot()->GetReader(caret.Offset()).PeekTokenReverse();
    if (!token || token->Id() != table.commentTagTokenId || token->EndOffset() != caret.Offset()) return;
    DocumentationTags tags(caret, table);
    if (tags.before.empty()) return;
    DocumentationTag tag(tags.before.back());
    // If the parent has the same name, the end tag that follows belongs to it: in
    // `<para><para></para>` followed by `</para>`, nothing may be removed.
    if (tag.kind == DocumentationTag::Kind::End && tags.ParentName() != tag.name) {
        // Who types the end tag needs no other one.
        text::TextRange next(caret.Offset(), caret.Offset() + token->Length());
        // The tags in `after` can lie anywhere further on, so the text directly behind the caret
        // is compared too.
        if (!tags.after.empty() && tags.after.front() == tags.before.back() &&
            caret.Snapshot()->GetSubstring(next) == tags.after.front())
            view.Corvanta().Document()->DeleteText(TextChangeTypes::AutoComplete, next,
                                                   {.canMergeIntoPreviousChange = true, .checkReadOnly = true});
        return;
    }
    if (tag.kind != DocumentationTag::Kind::Start || tag.name.empty() || IsClosed(tag.name, tags.after)) return;
    view.TextChangeActions().InsertSurroundingText(TextChangeTypes::AutoComplete, {}, u"</" + tag.name + u">");
}

void DocumentationCommentAutoCompleter::GoOnInNewLine(editor::EditorView& view) const {
    const auto& snapshot = view.CurrentSnapshot();
    int32_t caret = view.Selection().EndOffset();
    auto reader = snapshot->GetReader(caret);
    std::u16string newText = reader.SnapshotLine().Text();
    reader.GoToPreviousSnapshotLineEnd();
    auto formerLine = reader.SnapshotLine();
    std::u16string formerText = formerLine.Text();
    std::u16string_view former = base::Trim(formerText);
    if (!former.starts_with(table.commentDelimiter)) return;
    int32_t delimiter = formerLine.StartOffset() + int32_t(IndentOf(formerLine).size());
    auto token = snapshot->GetReader(delimiter).Token();
    if (!token || token->Id() != table.commentDelimiterTokenId) return;
    reader.SetOffset(caret);
    reader.GoToNextSnapshotLineStart();
    std::u16string next = reader.SnapshotLine().Text();
    // Without a next line, the reader's line starts at or before the caret, which counts as no
    // comment below.
    bool isLast = reader.SnapshotLine().StartOffset() <= caret || !base::Trim(next).starts_with(table.commentDelimiter);
    // Text carried down by Enter, or a comment line below, means that the comment was split and
    // has to go on.
    if (isLast && base::Trim(newText).empty()) {
        // An empty line ends the comment: nobody wants to delete it. Alone, it is what somebody has typed.
        if (former == table.commentDelimiter) {
            auto before = snapshot->GetReader(delimiter);
            before.GoToPreviousSnapshotLineEnd();
            std::u16string above = before.SnapshotLine().Text();
            bool isBehindOther = before.Offset() < delimiter && base::Trim(above).starts_with(table.commentDelimiter);
            if (isBehindOther)
                view.Corvanta().Document()->DeleteText(TextChangeTypes::AutoComplete, {delimiter, caret},
                                                       {.checkReadOnly = true});
            return;
        }
        text::TextSnapshotOffset end(snapshot, delimiter + int32_t(former.size()));
        // Behind `/// </summary>` no element is open, so the comment is complete and the new line
        // stays empty. Behind `/// <summary>` the parent is `summary`, and the comment goes on.
        if (former.ends_with(u'>') && DocumentationTags(end, table).ParentName().empty()) return;
    }
    view.TextChangeActions().ReplaceSelectedText(TextChangeTypes::AutoComplete,
                                                 std::u16string(table.commentDelimiter) + u" ");
}

}  // namespace veltramond::languages::dotnet
