/*
 * Rewrites the white space between and inside the tags of an XML text. Format makes a Layout that
 * reads the text token by token, keeps the open elements on a stack and notes each change in the
 * white space edits, which are applied only at the end. Until then an element may still turn out
 * to contain text, and the edits in its content are taken back. Offsets therefore refer to the
 * snapshot as it was before formatting.
 */
#include "veltramond/languages/web/xml/xml_text_formatter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/white_space_edits.h"
#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace veltramond::languages::xml {
namespace {

using text::TextRange;
using text::Token;

/// Reads a text from tag to tag, and says what is to stand between them.
class Layout {
public:
    Layout(const XmlTextFormatter& formatter, const text::TextSnapshot& snapshot, base::Ref<text::IMergableLexer> lexer,
           WhiteSpaceEdits& edits)
        : formatter(formatter),
          snapshot(snapshot),
          characters(snapshot.GetBufferReader()),
          tokens(characters, std::move(lexer)),
          edits(edits) {}

    void Run() {
        // Behind the last edit, text may still follow that belongs to the same element.
        while (!edits.IsDone() || (Level() > 0 && edits.Count() > elements[1].firstEdit)) {
            Token token = tokens.GetNextToken();
            if (token.Id() == XmlTokenId::DocumentEnd) return;
            if (token.Id() == XmlTokenId::Whitespace) {
                space = token;
                continue;
            }
            // Only white space that ends exactly where the token starts is its gap; an older one
            // is forgotten.
            if (space.EndOffset() != token.StartOffset()) space = Token();
            Read(token);
        }
    }

private:
    struct OpenElement {
        std::u16string name;
        /// Of the edits in its content.
        size_t firstEdit = 0;
        /// Whether nothing in it may change.
        bool isFixed = false;
        bool hasElements = false;
        bool hasOtherMarkup = false;
        /// Where its start tag stands, if that begins a line.
        int32_t column = -1;
    };
    /// An attribute, or something else in a start tag.
    struct TagPart {
        TextRange space;
        int32_t startOffset = 0;
        int32_t endOffset = 0;
    };

    void Read(const Token& token) {
        switch (token.Id()) {
            case XmlTokenId::Default:
            case XmlTokenId::Entity:
            case XmlTokenId::Identifier:
            case XmlTokenId::CDataSectionStartDelimiter:
            case XmlTokenId::InvalidStartTagStartDelimiter:
            case XmlTokenId::InvalidEndTagStartDelimiter:
                return ReadText();
            case XmlTokenId::StartTagStartDelimiter:
                return ReadStartTag(token);
            case XmlTokenId::EndTagStartDelimiter:
                return ReadEndTag(token);
            case XmlTokenId::CommentStartDelimiter:
            case XmlTokenId::ProcessingInstructionStartDelimiter:
            case XmlTokenId::DeclarationStartDelimiter:
            case XmlTokenId::DocTypeDeclarationStartDelimiter:
                return ReadOtherMarkup(token);
            case XmlTokenId::CommentEndDelimiter:
                if (commentStart >= 0) edits.MoveWithLine({commentStart, token.EndOffset()});
                return;
            case XmlTokenId::DocTypeDeclarationEndDelimiter:
                isInDocType = false;
                return;
        }
    }

    OpenElement& Innermost() { return elements.back(); }
    int32_t Level() const { return static_cast<int32_t>(elements.size()) - 1; }

    /// White space beside text belongs to the text, and so may all that is between the tags around it.
    void ReadText() {
        OpenElement& element = Innermost();
        element.isFixed = true;
        // Takes back what was changed since the element's start tag, its child elements included:
        // if b was put on a new line within p and text follows it, b goes back to its place.
        if (Level() > 0) edits.Truncate(std::min(edits.Count(), element.firstEdit));
        isBehindText = true;
    }

    bool HasNewLine() const { return space.EndPosition().line > space.StartPosition().line; }
    int32_t EmptyLineCount() const {
        int32_t count = std::max(0, space.EndPosition().line - space.StartPosition().line - 1);
        switch (formatter.ElementSpacingMode()) {
            case XmlElementSpacingMode::Preserve:
                return count;
            case XmlElementSpacingMode::NormalizeEmptyLines:
                return std::min(count, 1);
            default:
                return 0;
        }
    }

    void SetGapBefore(const Token& token, std::u16string_view text) {
        if (!edits.CanEditBefore(token.StartOffset())) return;
        edits.Replace(space.Length() > 0 ? space.TextRange() : TextRange(token.StartOffset()), text);
    }

    /// Answers whether the token may move.
    bool IsMovable() {
        // Text marks only the next tag, so the flag is cleared as it is read. Inside an element,
        // text fixes the rest of the content too; at document level it holds only the markup that
        // comes next.
        bool isBesideText = std::exchange(isBehindText, false);
        return Level() > 0 ? !Innermost().isFixed : !isBesideText;
    }

    /// The first tag begins the text. Answers whether this is the one.
    bool RemoveGapAtStart(const Token& token) {
        if (std::exchange(hasMarkup, true)) return false;
        SetGapBefore(token, u"");
        return true;
    }

    void ReadOtherMarkup(const Token& token) {
        commentStart = -1;
        if (isInDocType) return;
        isInDocType = token.Id() == XmlTokenId::DocTypeDeclarationStartDelimiter;
        bool isMovable = IsMovable();
        Innermost().hasOtherMarkup = true;
        if (!isMovable) return;
        // Unlike a start tag, other markup is not put on a new line if it shares one: a comment
        // behind a tag stays there.
        if (!RemoveGapAtStart(token) && HasNewLine()) SetGapBefore(token, edits.NewLine(Level(), EmptyLineCount()));
        if (token.Id() == XmlTokenId::CommentStartDelimiter) commentStart = token.StartOffset();
    }

    void ReadStartTag(const Token& token) {
        bool isMovable = IsMovable();
        Innermost().hasElements = true;
        bool isMoved = isMovable && edits.CanEditBefore(token.StartOffset());
        if (isMovable && !RemoveGapAtStart(token)) SetGapBefore(token, edits.NewLine(Level(), EmptyLineCount()));

        OpenElement element;
        // Fixed content passes down to child elements. The entry for the document is left out,
        // since text beside the root does not fix the root.
        element.isFixed = Level() > 0 && Innermost().isFixed;
        // The offset equals the length of the gap only if nothing but white space comes before the
        // tag, so a tag that begins the text counts as beginning a line.
        element.column = HasNewLine() || token.StartOffset() == space.Length() ? token.StartPosition().character : -1;
        Token last = ReadTagParts(element);
        // Done before xml:space is taken into account: preserve holds the content in place, not
        // the attributes of the tag itself.
        if (!element.isFixed) ArrangeParts(token, element, last, isMoved);
        element.isFixed |= isPreserved;
        // The end of an empty element tag has two characters and opens nothing; neither does a tag
        // cut off by the end of the text.
        if (last.Id() != XmlTokenId::StartTagEndDelimiter || last.Length() != 1) return;
        // Taken after the edits of the tag itself, so that text in the content does not take those
        // back.
        element.firstEdit = edits.Count();
        ++counts[element.name];
        elements.push_back(std::move(element));
    }

    /// Reads up to the end of the tag, which it answers with.
    Token ReadTagParts(OpenElement& element) {
        // Splits the tag at blanks and where an attribute begins. Tokens that follow without a
        // blank join the part before, so id="1" is one part; the end delimiter is a part of its
        // own and comes last.
        parts.clear();
        isPreserved = false;
        TextRange blank = TextRange::Deleted;
        bool isSpaceAttribute = false;
        while (true) {
            Token token = tokens.GetNextToken();
            bool isEnd = token.Id() == XmlTokenId::StartTagEndDelimiter || token.Id() == XmlTokenId::DocumentEnd;
            if (token.Id() == XmlTokenId::StartTagName) {
                element.name = snapshot.GetSubstring(token.TextRange(), text::LineTerminator::Newline);
                nameLength = token.Length();
                continue;
            }
            // The walker stands right behind the token, so the character before it is the token's
            // last.
            if (token.Id() == XmlTokenId::StartTagText && base::IsWhiteSpace(characters.PeekReverse())) {
                blank = token.TextRange();
                continue;
            }
            if (token.Id() == XmlTokenId::StartTagAttributeName) isSpaceAttribute = IsText(token, u"xml:space");
            if (token.Id() == XmlTokenId::StartTagAttributeValueText)
                isPreserved |= isSpaceAttribute && IsText(token, u"preserve");
            bool isNewPart = isEnd || token.Id() == XmlTokenId::StartTagAttributeName || !blank.IsDeleted() || parts.empty();
            if (isNewPart) parts.push_back({blank, token.StartOffset(), token.EndOffset()});
            parts.back().endOffset = token.EndOffset();
            blank = TextRange::Deleted;
            if (isEnd) return token;
        }
    }

    bool IsText(const Token& token, std::u16string_view text) {
        return token.Length() == std::ssize(text) &&
               snapshot.GetSubstring(token.TextRange(), text::LineTerminator::Newline) == text;
    }

    void ArrangeParts(const Token& tag, const OpenElement& element, const Token& end, bool isMoved) {
        auto mode = formatter.AttributeSpacingMode();
        bool canWrap = formatter.TagWrapLength() > 0;
        // Counts from the tag's own start, without its indent. With a wrap length of 20, the name
        // item gives 1 + 4 = 5; id="1" makes 5 + 1 + 6 = 12 and stays; name="abcd" would make 12 +
        // 1 + 11 = 24, so it wraps and the column becomes 11 + 1 = 12.
        int32_t column = 1 + nameLength;
        for (size_t i = 0; i < parts.size(); ++i) {
            const TagPart& part = parts[i];
            bool isEnd = part.endOffset == end.EndOffset();
            int32_t length = part.endOffset - part.startOffset;
            bool isWanted = edits.CanEditBefore(part.startOffset);
            if (part.space.IsDeleted()) {
                // Only the end of an empty element tag gets a blank where there was none, and only
                // behind another part: a tag with just a name stays closed up.
                bool needsBlank = isEnd && end.Length() == 2 && i > 0 && mode != XmlAttributeSpacingMode::Preserve;
                if (needsBlank && isWanted) edits.Replace(TextRange(part.startOffset), u" ");
                continue;
            }
            bool isWrapped = canWrap && !isEnd && column + 1 + length > formatter.TagWrapLength();
            bool isSeparate = mode == XmlAttributeSpacingMode::SeparateLines && !isEnd && i > 0;
            // Kept up to date also for parts that may not be edited, as the place of later ones
            // depends on it.
            column = isWrapped || isSeparate ? length + 1 : column + 1 + length;
            if (!isWanted) continue;
            if (isWrapped || isSeparate) {
                // The element is not on the stack yet, so Level() is that of its tag and the part
                // goes one deeper.
                edits.Replace(part.space, edits.NewLine(Level() + 1));
            } else if (mode != XmlAttributeSpacingMode::Preserve) {
                edits.Replace(part.space, u" ");
            } else if (isMoved && element.column >= 0) {
                MoveWithTag(tag, part);
            }
        }
    }

    /// A part that begins a line keeps its distance from the tag.
    void MoveWithTag(const Token& tag, const TagPart& part) {
        auto lines = snapshot.Lines();
        auto line = lines[lines.IndexOf(part.startOffset)];
        if (line.FirstNonWhitespaceCharacterOffset() != part.startOffset || line.StartOffset() <= tag.StartOffset()) return;
        // A tag whose line is indented by 2 and that goes to 4 has a distance of 2; an attribute
        // line indented by 8 then goes to 10.
        int32_t distance = Level() * snapshot.TabSize() - lines[lines.IndexOf(tag.StartOffset())].IndentAmount();
        if (distance == 0) return;
        edits.Replace({line.StartOffset() - 1, part.startOffset}, edits.NewLineAt(line.IndentAmount() + distance));
    }

    void ReadEndTag(const Token& token) {
        bool isBesideText = std::exchange(isBehindText, false);
        Token nameToken = tokens.GetNextToken();
        std::u16string name = snapshot.GetSubstring(nameToken.TextRange(), text::LineTerminator::Newline);
        auto count = counts.find(name);
        // An end tag without an open element of its name is ignored. For the others the count
        // promises a match on the stack, so the loop below closes unclosed elements up to it and
        // cannot run past the entry of the document.
        if (count == counts.end() || count->second == 0) return;
        while (Innermost().name != name) CloseElement();
        OpenElement element = CloseElement();
        if (element.isFixed || isBesideText) return;
        // With nothing but blanks inside, the end tag only stays below its start tag.
        bool isBelow = HasNewLine() && (element.hasOtherMarkup || element.column == token.StartPosition().character);
        // The element is closed by now, so Level() is that of its start tag and both line up. An
        // end tag right behind its start tag stays there.
        if (element.hasElements || isBelow) SetGapBefore(token, edits.NewLine(Level(), EmptyLineCount()));
    }

    OpenElement CloseElement() {
        OpenElement element = std::move(elements.back());
        elements.pop_back();
        --counts[element.name];
        return element;
    }

    const XmlTextFormatter& formatter;
    const text::TextSnapshot& snapshot;
    // Has to be declared before tokens, which is built from it.
    text::StringTreeWalker characters;
    text::MergableLexerCoordinator tokens;
    WhiteSpaceEdits& edits;

    /// The first one stands for the document.
    std::vector<OpenElement> elements{1};
    std::unordered_map<std::u16string, int32_t> counts;
    /// Before the current token, if there is any.
    Token space;
    bool hasMarkup = false;
    bool isBehindText = false;
    bool isInDocType = false;
    /// Of the last comment; -1 for one that has to stay as it is.
    int32_t commentStart = -1;

    // Of the start tag that is being read
    std::vector<TagPart> parts;
    int32_t nameLength = 0;
    bool isPreserved = false;
};

}  // namespace

void XmlTextFormatter::Format(const base::Ref<text::TextSnapshot>& snapshot,
                              const text::ITextPositionRangeCollection& selection, text::TextFormatMode mode) const {
    WhiteSpaceEdits edits(snapshot, selection, mode);
    auto document = base::As<text::CodeDocument>(snapshot->Document());
    auto lexer = document ? document->Language()->GetService<text::IMergableLexer>() : nullptr;
    // Without a lexer, as for a text that is not a code document, nothing is changed.
    if (!lexer) return;
    Layout(*this, *snapshot, lexer, edits).Run();
    edits.Apply();
}

}  // namespace veltramond::languages::xml
