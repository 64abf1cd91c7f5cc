/*
 * Opens the completion popup with keywords and the names found in the text. FindWord takes the
 * word around the caret and tells whether it follows a dot, FindSymbols supplies the names, and
 * RequestSession joins both into items without duplicates. The names come from the parser's last
 * result if that fits the current text; otherwise the text is read again, up to a limit of length.
 */
#include "veltramond/languages/web/javascript/javascript_completion_provider.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/completion_session.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/web/javascript/javascript_parser.h"
#include "veltramond/languages/web/javascript/scanner.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <unordered_set>

namespace veltramond::languages::javascript {
namespace {

using editor::CommonImageKind;
using editor::CommonImageSourceProvider;
using editor::CompletionItem;

constexpr std::u16string_view Keywords[] = {
    u"async",    u"await",  u"break",  u"case",   u"catch",      u"class",   u"const", u"continue", u"debugger",
    u"default",  u"delete", u"do",     u"else",   u"export",     u"extends", u"false", u"finally",  u"for",
    u"function", u"if",     u"import", u"in",     u"instanceof", u"let",     u"new",   u"null",     u"of",
    u"return",   u"static", u"super",  u"switch", u"this",       u"throw",   u"true",  u"try",      u"typeof",
    u"var",      u"void",   u"while",  u"with",   u"yield",
};

struct Word {
    std::u16string text;
    /// Whether it stands behind a dot: then it is no keyword.
    bool isMember = false;
};

/// The word that the caret is in, or that ends there.
Word FindWord(const base::Ref<text::TextSnapshot>& snapshot, int32_t caret) {
    // Two walks from the caret, back and then forward. With the caret between `na` and `me` in
    // `this.#name`, the first passes `na` and the `#`, the second passes `me`; the text is
    // `#name`, and the dot before it makes it a member.
    text::TextSnapshotReader reader(snapshot, caret);
    while (IsIdentifierPartCharacter(reader.PeekCharacterReverse())) reader.ReadCharacterReverse();
    if (reader.PeekCharacterReverse() == u'#') reader.ReadCharacterReverse();
    // The start is kept before blanks are skipped. They matter only for finding a dot, as in a
    // chain that goes on in the next line.
    int32_t start = reader.Offset();
    while (base::IsWhiteSpace(reader.PeekCharacterReverse())) reader.ReadCharacterReverse();
    bool isMember = reader.PeekCharacterReverse() == u'.';
    reader.SetOffset(caret);
    while (IsIdentifierPartCharacter(reader.Character())) reader.ReadCharacter();
    return {snapshot->GetSubstring(start, reader.Offset() - start, text::LineTerminator::Newline), isMember};
}

/// While somebody types, the parser waits. Names that are new since can be found at once, unless the text is large.
std::vector<JavaScriptSymbol> FindSymbols(editor::EditorView& view) {
    constexpr int32_t LongestTextToRead = 500'000;
    const auto& snapshot = view.CurrentSnapshot();
    auto data = base::As<JavaScriptParseData>(view.Corvanta().Document()->ParseData());
    bool isOld = !data || data->Snapshot() != snapshot;
    // Two cases end here: the parse data belongs to this very snapshot, or the text is too long to
    // read on each request. In the second the names may be old, or none if nothing was parsed yet.
    if (!isOld || snapshot->Length() > LongestTextToRead) return data ? data->Symbols() : std::vector<JavaScriptSymbol>();
    auto reader = snapshot->GetBufferReader();
    // Only the tokens are read and counted; no tree is built. It runs within the request, hence
    // the limit above.
    return CountSymbols(reader, ReadScript(reader).tokens);
}

}  // namespace

// Returns true only if a popup is open at the end. Each way out before that leaves no session
// behind.
bool JavaScriptCompletionProvider::RequestSession(editor::EditorView& view, bool canCommitWithoutPopup) {
    Word word = FindWord(view.CurrentSnapshot(), view.Selection().EndOffset());
    // No name begins like a number.
    if (!word.text.empty() && word.text[0] >= u'0' && word.text[0] <= u'9') return false;
    std::vector<base::Ref<CompletionItem>> items;
    // The views point into the constant table, so they stay valid. Behind a dot the set stays
    // empty, and a member named `delete` is offered like other names.
    std::unordered_set<std::u16string_view> keywords;
    if (!word.isMember) {
        for (auto keyword : Keywords) {
            items.push_back(base::Make<CompletionItem>(std::u16string(keyword),
                                                       CommonImageSourceProvider::Of(CommonImageKind::Keyword)));
            keywords.insert(keyword);
        }
    }
    for (const auto& symbol : FindSymbols(view)) {
        // The word being typed is no name yet.
        bool isTyped = symbol.usageCount == 1 && symbol.name == word.text;
        // A name used once that equals the word at the caret is that word itself. From a second
        // use on it is offered. Keywords are in the list already.
        if (isTyped || keywords.contains(symbol.name)) continue;
        items.push_back(
            base::Make<CompletionItem>(symbol.name, CommonImageSourceProvider::Of(CommonImageKind::FieldPublic)));
    }
    if (items.empty()) return false;

    auto session = base::Make<editor::CompletionSession>();
    session->SetCanCommitWithoutPopup(canCommitWithoutPopup);
    session->SetMatchOptions(editor::CompletionMatchOptions::TargetsDisplayText |
                             editor::CompletionMatchOptions::UseAcronyms | editor::CompletionMatchOptions::UseShorthand);
    session->SetCanFilterUnmatchedItems(true);
    // Each pair is a range of one character. These three can be part of a name.
    for (char16_t character : std::u16string_view(u"$_#")) session->AllowedCharacters().Add(character, character);
    session->Items().AddRange(std::move(items));
    session->SortItems();
    view.Scroller().ScrollToCaret();
    session->Open(view);
    // An open session with nothing that fits the word is closed again, and the caller learns that
    // no popup came.
    if (session->IsOpen() && !session->HasSomethingToOffer()) session->Cancel();
    return session->IsOpen();
}

}  // namespace veltramond::languages::javascript
