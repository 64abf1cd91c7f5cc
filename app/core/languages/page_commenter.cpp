/*
 * Chooses comment signs by the place where the primary selection starts, then leaves the edit to a
 * shared commenter. Comment and Uncomment both ask Find, so they agree on the signs for the same
 * place. Find asks LanguageAt which embedded language the token there belongs to, and falls back
 * to the signs of markup.
 */
#include "app/core/languages/page_commenter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/lexers/lexical_state.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::app {

using base::Ref;
using text::ITextPositionRangeCollection;
using text::TextChangeOptions;
using text::TextSnapshot;

void PageCommenter::Comment(const Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                            const TextChangeOptions& options) const {
    Find(snapshot, selection).Comment(snapshot, selection, options);
}

void PageCommenter::Uncomment(const Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                              const TextChangeOptions& options) const {
    Find(snapshot, selection).Uncomment(snapshot, selection, options);
}

// The commenters are static, so the reference stays valid after the call. The start alone decides:
// a selection that runs from a script into the markup behind it gets the signs of the script
// throughout.
const text::ILineCommenter& PageCommenter::Find(const Ref<TextSnapshot>& snapshot,
                                                const ITextPositionRangeCollection& selection) const {
    static const text::RangeLineCommenter markup(u"<!--", u"-->");
    static const text::RangeLineCommenter block(u"/*", u"*/");
    static const text::LineBasedLineCommenter slashes(u"//");
    static const text::LineBasedLineCommenter quote(u"'");
    static const struct {
        std::u16string_view language;
        /// For whole lines, and for the rest; the same where there is only one.
        const ILineCommenter &lines, &part;
    } languages[] = {
        {u"Css", block, block},       {u"JavaScript", slashes, block}, {u"CSharp", slashes, block},
        {u"PhpCore", slashes, block}, {u"VB", quote, quote},           {u"VBScript", quote, quote},
    };
    auto range = snapshot->PositionRangeToTextRange(selection.Primary().NormalizedTextPositionRange());
    auto lines = snapshot->Lines();
    auto firstLine = lines[lines.IndexOf(range.startOffset)];
    // Blanks in front of a tag may still belong to what stands before it.
    int32_t start = range.startOffset;
    while (start < firstLine.EndOffset() && base::IsWhiteSpace((*snapshot)[start])) ++start;
    // With nothing but blanks up to the end of the line, the character in front of the selection
    // decides: a caret behind "a = 1;" asks at the ";". An empty line asks at its own start.
    if (start == firstLine.EndOffset()) start = std::max(range.startOffset - 1, firstLine.StartOffset());
    auto key = LanguageAt(snapshot, start);
    const auto* known = std::ranges::find(languages, key, [](const auto& each) { return each.language; });
    // The empty key has no row, so the page itself ends here, as does a language that is not
    // listed.
    if (known == std::end(languages)) return markup;
    // A sign at the start of a line would comment, or be a part of, what stands in front of the code.
    bool beginsLine = LanguageAt(snapshot, firstLine.FirstNonWhitespaceCharacterOffset()) == key;
    // In JavaScript, "a = 1;" on a line of its own gets slashes; behind a script tag on the same
    // line it gets the block signs.
    return beginsLine ? known->lines : known->part;
}

std::u16string_view PageCommenter::LanguageAt(const Ref<TextSnapshot>& snapshot, int32_t offset) const {
    text::TextSnapshotReader reader(snapshot, offset);
    auto token = reader.Token();
    const auto* lexer = token ? token->Lexer() : nullptr;
    auto pageLexer = page.GetService<text::IMergableLexer>();
    if (!lexer || !pageLexer || lexer == pageLexer.get()) return {};
    // Lexers are compared by identity: a child language is found only if its service is the very
    // object that made the token.
    for (const auto& transition : pageLexer->GetAllLexicalStateTransitions()) {
        const auto& language = transition->ChildLanguage();
        if (language && language->GetService<text::IMergableLexer>().get() == lexer) return language->Key();
    }
    return {};
}

}  // namespace veltramond::app
