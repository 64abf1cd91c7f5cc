/*
 * Reads the tags of a documentation comment around a place and lists those that can be typed
 * there. DocumentationTags walks the tokens in both directions until it meets one that is neither
 * documentation nor white space, keeping the tags on each side and the place where the comment
 * ends. ListDocumentationTags takes the enclosing element from the tags in front and the member
 * from the end of the comment, and chooses its items by both.
 */
#include "veltramond/languages/dotnet/completion/documentation_tags.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/completion/documented_member.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using editor::CommonImageKind;
using editor::CommonImageSourceProvider;
using editor::CompletionItem;

bool IsNamePart(char16_t unit) {
    return base::IsLetterOrDigit(unit) || unit == u':' || unit == u'_' || unit == u'-' || unit == u'.';
}

/// Writes the items, each with an angle bracket in front unless there is one already.
class TagList {
public:
    // The bracket goes into the inserted text and not into the item's name, so `<` is never
    // written twice when the user has already typed it.
    explicit TagList(bool hasBracket) : start(hasBracket ? u"" : u"<") {}

    void Add(std::u16string_view text, std::u16string_view after = {}) { Add(text, text, after); }
    void Add(std::u16string_view text, std::u16string_view before, std::u16string_view after,
             CommonImageKind image = CommonImageKind::XmlTag) {
        auto item = base::Make<CompletionItem>(std::u16string(text), CommonImageSourceProvider::Of(image));
        // The text is inserted in two halves around the caret: `see cref="` in front and `"/>`
        // behind leave the caret between the quotes.
        item->SetAutoCompletePreText(start + std::u16string(before));
        if (!after.empty()) item->SetAutoCompletePostText(std::u16string(after));
        items.push_back(std::move(item));
    }
    /// `param name="count"`, once for each name.
    void AddNamed(std::u16string_view element, const std::vector<std::u16string>& names, std::u16string_view written,
                  std::u16string_view end = {}) {
        for (const auto& name : names) {
            std::u16string text = std::u16string(element) + u" name=\"" + name + u"\"";
            // The closing quote is part of the search, so a documented `counter` does not hide
            // `count`. With an empty `written`, no name is left out, as references may repeat.
            if (written.find(u"<" + text) == written.npos) Add(text, text + std::u16string(end), {});
        }
    }

    std::vector<base::Ref<CompletionItem>> items;

private:
    std::u16string start;
};

// Elements not named here, such as `c` and `code`, are offered no tags inside, except for the list
// elements that are handled before this is asked.
bool HoldsText(std::u16string_view element) {
    constexpr std::u16string_view Elements[] = {u"para",      u"remarks", u"example",    u"returns",
                                                u"typeparam", u"term",    u"permission", u"description",
                                                u"value",     u"param",   u"summary",    u"exception"};
    return std::ranges::find(Elements, element) != std::end(Elements);
}

}  // namespace

DocumentationTag::DocumentationTag(std::u16string_view text) {
    // The order of the tests matters: `</` comes first, then `/>` and `<!`. What remains is a
    // start tag, even if its `>` is not yet typed.
    kind = text.starts_with(u"</")                            ? Kind::End
           : text.ends_with(u"/>") || text.starts_with(u"<!") ? Kind::Empty
                                                              : Kind::Start;
    // Skips `</` or `<`. `<param name="a">` gives `param`; `<!--` gives an empty name, since `!`
    // is no part of a name.
    size_t start = kind == Kind::End ? 2 : 1, end = start;
    while (end < text.size() && IsNamePart(text[end])) ++end;
    if (start < text.size()) name = text.substr(start, end - start);
}

DocumentationTags::DocumentationTags(const text::TextSnapshotOffset& offset, const CompletionTable& table) {
    const auto& snapshot = offset.Snapshot();
    auto textOf = [&](const text::Token& token) {
        return snapshot->GetSubstring(token.StartOffset(), token.EndOffset() - token.StartOffset(),
                                      text::LineTerminator::Newline);
    };
    // White space has to count as well, because line ends and indents separate the delimiters of
    // one comment.
    auto isInComment = [&](const text::Token& token) {
        return table.contexts.kindOf(token.Id()) == CaretToken::Documentation ||
               base::IsWhiteSpace((*snapshot)[token.StartOffset()]);
    };
    auto reader = snapshot->GetReader(offset.Offset());
    while (auto token = reader.ReadTokenReverse()) {
        if (!isInComment(*token)) break;
        // A tag that reaches beyond the place belongs to neither side; the loop below leaves out
        // one that starts before it.
        if (token->Id() != table.commentTagTokenId || token->EndOffset() > offset.Offset()) continue;
        before.push_back(textOf(*token));
        // Tags arrive nearest first. Putting each in front keeps `text` in document order, while
        // `before` is turned round after the loop. Just the tag tokens are collected, not the
        // words between them.
        text.insert(0, before.back());
    }
    std::ranges::reverse(before);
    reader.SetOffset(offset.Offset());
    int32_t place = offset.Offset();
    while (auto token = reader.ReadToken()) {
        if (!isInComment(*token)) break;
        // Set before tags are picked out, so that words, delimiters and white space move the end
        // too. It thus comes to lie where the next token outside the comment starts.
        place = token->EndOffset();
        if (token->Id() != table.commentTagTokenId || token->StartOffset() < offset.Offset()) continue;
        after.push_back(textOf(*token));
        text += after.back();
    }
    end = text::TextSnapshotOffset(snapshot, place);
}

std::u16string DocumentationTags::ParentName() const {
    // End tags wait here for their start tags while the walk goes backwards. With `<summary>`,
    // `<para>`, `</para>`, `para` is pushed and then popped, and `summary` finds nothing waiting:
    // it is the parent.
    std::vector<std::u16string> closed;
    for (size_t i = before.size(); i-- > 0;) {
        DocumentationTag tag(before[i]);
        if (tag.kind == DocumentationTag::Kind::End) {
            closed.push_back(tag.name);
        } else if (tag.kind == DocumentationTag::Kind::Start) {
            if (closed.empty() || closed.back() != tag.name) return tag.name;
            closed.pop_back();
        }
    }
    return {};
}

std::vector<base::Ref<CompletionItem>> ListDocumentationTags(const text::TextSnapshotOffset& caret,
                                                             const CompletionTable& table) {
    // Inside a tag, only its name can be completed.
    auto reader = caret.Snapshot()->GetReader(caret.Offset());
    // Goes back over what is typed of a name, including the beginnings of `<!--` and `<![CDATA[`,
    // to see whether a `<` stands in front of it.
    char16_t last = reader.PeekCharacterReverse();
    while (IsNamePart(last) || last == u'!' || last == u'[') {
        reader.ReadCharacterReverse();
        last = reader.PeekCharacterReverse();
    }
    bool hasBracket = last == u'<';
    auto token = caret.Snapshot()->GetReader(caret.Offset()).PeekTokenReverse();
    auto around = caret.Snapshot()->GetReader(caret.Offset()).Token();
    bool isInTag = around && around->Id() == table.commentTagTokenId && around->StartOffset() < caret.Offset();
    bool isBehindOpenTag = token && token->Id() == table.commentTagTokenId && token->EndOffset() == caret.Offset() &&
                           (*caret.Snapshot())[caret.Offset() - 1] != u'>';
    // Between attributes or behind `</` the character in front is no `<`, so nothing is offered:
    // `<param na` stops at the blank.
    if ((isInTag || isBehindOpenTag) && !hasBracket) return {};

    // Starts at the bracket instead of the caret; otherwise the unfinished tag would count as an
    // open element and become its own parent.
    DocumentationTags tags({caret.Snapshot(), hasBracket ? reader.Offset() - 1 : caret.Offset()}, table);
    // Without a member the lists of names are empty, and the general tags are still offered.
    auto member = DocumentedMember::Find(tags.end).value_or(DocumentedMember());
    std::u16string parent = tags.ParentName();
    TagList list(hasBracket);
    if (parent == u"list") {
        list.Add(u"item");
        list.Add(u"listheader");
        return std::move(list.items);
    }
    if (parent == u"item" || parent == u"listheader") {
        list.Add(u"description");
        list.Add(u"term");
        return std::move(list.items);
    }
    if (!parent.empty() && !HoldsText(parent)) return {};
    list.Add(u"!--", u"!--", u"-->", CommonImageKind::XmlComment);
    list.Add(u"![CDATA[", u"![CDATA[", u"]]>", CommonImageKind::XmlCDataSection);
    list.Add(u"seealso", u"seealso cref=\"", u"\"/>");
    if (!parent.empty()) {
        list.Add(u"c");
        list.Add(u"code");
        list.Add(u"list", u"list type=\"", u"\"></list>");
        if (parent != u"para") list.Add(u"para");
        list.AddNamed(u"paramref", member.parameters, {}, u"/>");
        list.Add(u"see", u"see cref=\"", u"\"/>");
        list.AddNamed(u"typeparamref", member.typeParameters, {}, u"/>");
        return std::move(list.items);
    }
    // For elements that make sense once per comment. `exception`, `permission` and `include` are
    // added without this check because they may repeat.
    auto addOnce = [&](std::u16string_view element) {
        if (tags.text.find(u"<" + std::u16string(element)) == tags.text.npos) list.Add(element);
    };
    addOnce(u"example");
    // Ends without `>`: when the user types it, DocumentationCommentAutoCompleter can add the end
    // tag.
    list.Add(u"exception", u"exception cref=\"", u"\"");
    list.Add(u"include", u"include file='", u"' path='[@name=\"\"]'/>");
    list.AddNamed(u"param", member.parameters, tags.text);
    list.Add(u"permission", u"permission cref=\"", u"\"");
    addOnce(u"remarks");
    addOnce(u"summary");
    list.AddNamed(u"typeparam", member.typeParameters, tags.text);
    if (member.result == DocumentedMember::Result::Returned) addOnce(u"returns");
    if (member.result == DocumentedMember::Result::Value) addOnce(u"value");
    return std::move(list.items);
}

}  // namespace veltramond::languages::dotnet
