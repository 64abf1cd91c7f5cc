#include "app/core/languages/html_end_tag_auto_completer.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/model/text_version.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace veltramond::app {
namespace {

/// Nobody who types waits for more.
constexpr int32_t MostToRead = 50'000;

struct Tag {
    std::u16string name;
    bool isEnd = false;
};

bool IsSame(std::u16string_view left, std::u16string_view right) {
    return base::EqualsText(left, right, base::StringComparison::OrdinalIgnoreCase);
}

/// Whether an element ends where another one begins: people leave such end tags out.
bool IsEndedBy(std::u16string_view element, std::u16string_view next) {
    static constexpr struct {
        std::u16string_view elements, next;
    } Rows[] = {
        {u" p ",
         u" address article aside blockquote center dd details dialog dir div dl dt fieldset figcaption figure footer form "
         u"h1 h2 "
         u"h3 h4 h5 h6 header hgroup hr li main menu nav ol p pre section summary table tbody td tfoot th thead tr ul "},
        {u" li ", u" li "},
        {u" dd dt ", u" dd dt "},
        {u" td th ", u" td th tr tbody tfoot thead "},
        {u" tr ", u" tr tbody tfoot thead "},
        {u" tbody tfoot thead ", u" tbody tfoot thead "},
        {u" caption colgroup ", u" colgroup tr tbody tfoot thead "},
        {u" option ", u" option optgroup "},
        {u" optgroup ", u" optgroup "},
        {u" rp rt ", u" rp rt "},
        {u" head ", u" body "},
    };
    std::u16string first = u" " + base::ToLower(element) + u" ", second = u" " + base::ToLower(next) + u" ";
    return std::ranges::any_of(Rows, [&](const auto& row) {
        return row.elements.find(first) != row.elements.npos && row.next.find(second) != row.next.npos;
    });
}

/// Walks over the tags of a page, in either direction. Empty elements are left out.
class TagReader {
public:
    explicit TagReader(const text::TextSnapshotOffset& start)
        : reader(start.Snapshot(), start.Offset()), start(start.Offset()) {}

    /// None at the end of the text, or too far away from the start.
    std::optional<Tag> ReadNext() {
        std::u16string name;
        while (IsNear() && !reader.IsAtSnapshotEnd()) {
            auto token = reader.ReadToken();
            if (!token) continue;
            if (token->Key() == u"StartTagName") name = TextOf(*token);
            if (token->Key() == u"EndTagText") return Tag{TextOf(*token), true};
            if (token->Key() != u"StartTagEndDelimiter" || TextOf(*token) == u"/>") continue;
            if (HtmlEndTagAutoCompleter::IsElementContentAllowed(name)) return Tag{name};
        }
        return std::nullopt;
    }
    std::optional<Tag> ReadPrevious() {
        while (IsNear() && !reader.IsAtSnapshotStart()) {
            auto token = reader.ReadTokenReverse();
            if (!token) continue;
            if (token->Key() == u"EndTagText") return Tag{TextOf(*token), true};
            if (token->Key() == u"StartTagEndDelimiter") isEmpty = TextOf(*token) == u"/>";
            if (token->Key() != u"StartTagName" || std::exchange(isEmpty, false)) continue;
            std::u16string name = TextOf(*token);
            if (HtmlEndTagAutoCompleter::IsElementContentAllowed(name)) return Tag{name};
            AddSibling(name);
        }
        return std::nullopt;
    }

    /// Of the elements that began behind the reader, those that stand in none of the others end what is still open there.
    void AddSibling(const std::u16string& name) {
        if (std::ranges::find(siblings, name) == siblings.end()) siblings.push_back(name);
    }
    void EnterParent(const std::u16string& name) { siblings = {name}; }
    bool IsEnded(const std::u16string& name) const {
        return std::ranges::any_of(siblings, [&](const auto& sibling) { return IsEndedBy(name, sibling); });
    }

    int32_t Offset() const { return reader.Offset(); }

private:
    bool IsNear() const { return std::abs(reader.Offset() - start) < MostToRead; }
    std::u16string TextOf(const text::Token& token) const {
        auto text = reader.Snapshot()->GetSubstring(token.TextRange(), text::LineTerminator::Newline);
        return std::u16string(base::Trim(text));
    }

    text::TextSnapshotReader reader;
    int32_t start;
    bool isEmpty = false;
    std::vector<std::u16string> siblings;
};

/// Whether a token of an embedded language is no text and no comment.
bool IsCode(const text::Token& token) {
    const auto& type = token.ClassificationType();
    return !type || !(type->Key().ends_with(u"String") || type->Key().ends_with(u"Comment"));
}

/// The next element around a place that has no end tag before it, going outwards with each call.
std::optional<std::u16string> ReadOpenElement(TagReader& tags) {
    std::vector<std::u16string> ended;
    while (auto tag = tags.ReadPrevious()) {
        if (tag->isEnd) {
            ended.push_back(std::move(tag->name));
            continue;
        }
        if (ended.empty() && !tags.IsEnded(tag->name)) {
            tags.EnterParent(tag->name);
            return std::move(tag->name);
        }
        // What begins inside an ended element ended with it, at the latest.
        auto start = std::find_if(ended.rbegin(), ended.rend(), [&](const auto& name) { return IsSame(name, tag->name); });
        if (start != ended.rend()) ended.erase(std::prev(start.base()), ended.end());
        if (ended.empty()) tags.AddSibling(tag->name);
    }
    return std::nullopt;
}

/// How many end tags of that name follow and close nothing that begins behind the place, before one that closes something
/// else.
int CountEndTags(const text::TextSnapshotOffset& place, const std::u16string& name) {
    TagReader tags(place);
    std::vector<std::u16string> open;
    int count = 0;
    while (auto tag = tags.ReadNext()) {
        if (!tag->isEnd) {
            open.push_back(std::move(tag->name));
            continue;
        }
        auto start = std::find_if(open.rbegin(), open.rend(), [&](const auto& other) { return IsSame(other, tag->name); });
        if (start != open.rend()) {
            open.erase(std::prev(start.base()), open.end());
        } else if (tag->name == name) {
            ++count;
        } else {
            break;
        }
    }
    return count;
}

/// Whether an element lacks its end tag behind a place in it. One that follows may belong to an element of the same name
/// around it. The reader stands at the element's start. Some may have been counted before the place.
bool IsEndTagMissing(TagReader& outwards, const text::TextSnapshotOffset& place, const std::u16string& name,
                     int closed = 0) {
    closed += CountEndTags(place, name);
    for (int open = 1; open <= closed; ++open) {
        auto outer = ReadOpenElement(outwards);
        if (!outer || !IsSame(*outer, name)) return false;
    }
    return true;
}

/// The latest end tags of a document that came by themselves and have stood untouched since. Only those may go by
/// themselves.
class AddedEndTags final : public base::Object {
    CLASS(AddedEndTags, base::Object)
public:
    static base::Ref<AddedEndTags> Of(text::CodeDocument& document) {
        return document.Properties().GetOrCreateSingleton(u"AddedEndTags", [] { return base::Make<AddedEndTags>(); });
    }

    void Add(const text::TextSnapshot& snapshot, int32_t offset, const std::u16string& endTag) {
        constexpr size_t Most = 50;
        if (endTags.size() == Most) endTags.erase(endTags.begin());
        auto length = static_cast<int32_t>(endTag.size());
        endTags.push_back(
            {snapshot.Version()->CreateRange(offset, length, text::TextRangeTrackingModes::DeleteWhenZeroLength), length});
    }
    /// To be called after each change: a range keeps all versions since it was last asked.
    void Follow(const text::TextSnapshot& snapshot) {
        std::erase_if(endTags,
                      [&](EndTag& each) { return each.range.Translate(snapshot.Version()).Length() != each.length; });
    }
    bool Contains(const text::TextSnapshot& snapshot, const text::TextRange& range) {
        return std::ranges::any_of(endTags, [&](EndTag& each) { return each.range.Translate(snapshot.Version()) == range; });
    }

private:
    struct EndTag {
        text::TextVersionRange range;
        int32_t length;
    };
    std::vector<EndTag> endTags;
};

/// The end tag of a document that was completed last, as long as somebody types right behind it: who has not seen that types
/// its name, too. Undoing and doing it again is no edit.
class CompletedEndTag final : public base::Object {
    CLASS(CompletedEndTag, base::Object)
public:
    static base::Ref<CompletedEndTag> Of(text::CodeDocument& document) {
        return document.Properties().GetOrCreateSingleton(u"CompletedEndTag", [] { return base::Make<CompletedEndTag>(); });
    }

    void Set(const text::TextSnapshot& snapshot, const text::TextRange& newRange, std::u16string textBefore,
             std::u16string textBehind) {
        range = newRange;
        before = std::move(textBefore);
        behind = std::move(textBehind);
        Note(snapshot, newRange.endOffset);
    }
    void Follow(const editor::EditorSnapshotChangedEventArgs& arguments) {
        const auto& operation = arguments.textChange->Operations()[0];
        bool isBehind = Find(*arguments.oldSnapshot) && operation.DeletionEndOffset() == typedEnd &&
                        operation.StartOffset() >= range.endOffset;
        if (isBehind) Note(*arguments.newSnapshot, operation.InsertionEndOffset());
        if (!isBehind) length = -1;
    }

    /// Where it stands with its indentation, unless something else has happened since.
    std::optional<text::TextRange> Find(const text::TextSnapshot& snapshot) const {
        bool isThere = snapshot.Length() == length && TextIn(snapshot) == text;
        return isThere ? std::optional(range) : std::nullopt;
    }
    /// What stood there up to the slash, and behind it.
    const std::u16string& Before() const { return before; }
    const std::u16string& Behind() const { return behind; }

private:
    void Note(const text::TextSnapshot& snapshot, int32_t newTypedEnd) {
        typedEnd = newTypedEnd;
        length = snapshot.Length();
        text = TextIn(snapshot);
    }
    std::u16string TextIn(const text::TextSnapshot& snapshot) const {
        return snapshot.GetSubstring({range.startOffset, typedEnd}, text::LineTerminator::Newline);
    }

    text::TextRange range;
    int32_t typedEnd = 0;
    // Of the document, and from the end tag to the last letter that was typed.
    int32_t length = -1;
    std::u16string text;
    std::u16string before, behind;
};

bool IsElementName(std::u16string_view text) {
    auto isInName = [](char16_t unit) {
        return base::IsLetterOrDigit(unit) || unit == u'-' || unit == u':' || unit == u'_';
    };
    return !text.empty() && base::IsLetter(text.front()) && base::IsLetterOrDigit(text.back()) &&
           std::ranges::all_of(text, isInName);
}

constexpr int32_t MostBlanks = 200;

/// Where the next end tag begins, when nothing but blanks stands before it and its element ends where another one begins.
std::optional<int32_t> FindEndedEndTag(const text::TextSnapshotOffset& place, std::u16string_view next) {
    constexpr int32_t LongestName = 20;
    int32_t last = std::min(place.Snapshot()->Length(), place.Offset() + MostBlanks + LongestName);
    std::u16string behind = place.Snapshot()->GetSubstring({place.Offset(), last}, text::LineTerminator::Newline);
    size_t start = std::min(behind.find_first_not_of(u" \t\n"), behind.size()), end = behind.find(u'>', start);
    std::u16string_view endTag = std::u16string_view(behind).substr(start, end == behind.npos ? 0 : end - start);
    bool isEnded = endTag.starts_with(u"</") && IsEndedBy(endTag.substr(2), next);
    return isEnded ? std::optional(place.Offset() + static_cast<int32_t>(start)) : std::nullopt;
}

/// How far the end tag reaches that waits right behind a place, or on the next line. 0 for none that belongs there. One that
/// has come by itself and touches the place always does.
int32_t FindKnownEndTag(TagReader outwards, const text::TextSnapshotOffset& place, const std::u16string& name,
                        AddedEndTags& added) {
    std::u16string known = u"</" + name + u">";
    int32_t end = std::min(place.Snapshot()->Length(), place.Offset() + MostBlanks + static_cast<int32_t>(known.size()));
    std::u16string behind = place.Snapshot()->GetSubstring({place.Offset(), end}, text::LineTerminator::Newline);
    size_t blanks = std::min(behind.find_first_not_of(u" \t\n"), behind.size());
    if (!std::u16string_view(behind).substr(blanks).starts_with(known)) return 0;
    auto length = static_cast<int32_t>(blanks + known.size());
    text::TextRange endTag(place.Offset(), place.Offset() + length);
    // In a long page, nobody can count the end tags.
    bool isLong = place.Snapshot()->Length() - place.Offset() > MostToRead;
    if (blanks == 0 && (isLong || added.Contains(*place.Snapshot(), endTag))) return length;
    // Behind a slash that is being typed, it is no tag yet: the count begins where it ends.
    return IsEndTagMissing(outwards, {place.Snapshot(), endTag.endOffset}, name, 1) ? 0 : length;
}

/// A tag that begins its line stands below the one that it belongs to: gives the blanks for that, and moves the tag's start
/// in front of those that it has.
std::u16string IndentTag(const text::TextSnapshot& snapshot, int32_t& start, int32_t placeAbove) {
    auto lines = snapshot.Lines();
    auto line = lines[lines.IndexOf(start)];
    if (line.FirstNonWhitespaceCharacterOffset() != start) return {};
    start = line.StartOffset();
    auto above = lines[lines.IndexOf(placeAbove)];
    return editor::GetIndentTextLike(above, above.IndentAmount());
}

}  // namespace

bool HtmlEndTagAutoCompleter::IsElementContentAllowed(std::u16string_view elementName) {
    constexpr std::u16string_view Empty[] = {
        u"area",  u"base",    u"basefont", u"br",   u"col",   u"embed",  u"frame", u"hr",  u"img",
        u"input", u"isindex", u"link",     u"meta", u"param", u"source", u"track", u"wbr",
    };
    return std::ranges::find(Empty, base::ToLower(elementName)) == std::end(Empty);
}

void HtmlEndTagAutoCompleter::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                        editor::EditorSnapshotChangedEventArgs& arguments) {
    AddedEndTags::Of(*corvanta.Document())->Follow(*corvanta.Document()->CurrentSnapshot());
    const text::TextChange* change = arguments.textChange.get();
    bool isByUser = change && change->Operations().size() == 1 && !change->IsUndo() && !change->IsRedo() &&
                    change->Source() == base::Value(corvanta.ActiveView());
    if (!isByUser) return;
    CompletedEndTag::Of(*corvanta.Document())->Follow(arguments);
    text::TextSnapshotOffset caret(arguments.newSnapshot, change->Operations()[0].InsertionEndOffset());
    if (change->Type() == text::TextChangeTypes::Enter) return OpenElement(*corvanta.ActiveView(), caret);
    auto typed = arguments.TypedText();
    if (typed == u">") AddEndTag(*corvanta.ActiveView(), caret);
    if (typed == u"/") CompleteEndTag(*corvanta.ActiveView(), caret);
}

void HtmlEndTagAutoCompleter::AddEndTag(editor::EditorView& view, const text::TextSnapshotOffset& caret) {
    text::TextSnapshotReader reader(caret.Snapshot(), caret.Offset());
    auto end = reader.ReadTokenReverse();
    if (!end || end->Key() != u"StartTagEndDelimiter") return ReadTypedName(view, caret);
    bool isName = reader.GoToPreviousToken(
        [](const text::Token& token) { return token.Key() == u"StartTagName" || token.Key() == u"StartTagStartDelimiter"; });
    if (!isName || reader.Token()->Key() != u"StartTagName") return;
    std::u16string name(base::Trim(*reader.TokenText()));
    if (name.empty()) return;
    bool isEmpty = end->Length() > 1 || !IsElementContentAllowed(name);
    std::u16string endTag = isEmpty ? u"" : u"</" + name + u">";
    const text::TextChangeOptions options{.checkReadOnly = true, .retainSelection = true};
    auto& document = *view.Corvanta().Document();

    auto added = AddedEndTags::Of(document);
    TagReader outwards({caret.Snapshot(), reader.Offset()});
    // The end tags of those that end here wait behind the caret: the last one becomes that of the new element.
    int32_t reached = caret.Offset(), ended = 0;
    auto next = FindEndedEndTag(caret, name);
    if (next) {
        TagReader around = outwards;
        for (auto open = ReadOpenElement(around); open && IsEndedBy(*open, name); open = ReadOpenElement(around)) {
            int32_t behind = reached + FindKnownEndTag(around, {caret.Snapshot(), reached}, *open, *added);
            auto length = static_cast<int32_t>(open->size() + std::u16string_view(u"</>").size());
            if (behind == reached || !added->Contains(*caret.Snapshot(), {behind - length, behind})) break;
            reached = behind;
            ended = around.Offset();
        }
    }
    outwards.AddSibling(name);
    if (!endTag.empty() && !IsEndTagMissing(outwards, {caret.Snapshot(), reached}, name)) endTag.clear();
    if (reached == caret.Offset()) {
        if (!endTag.empty() && document.InsertText(text::TextChangeTypes::AutoComplete, reached, endTag, options))
            added->Add(*document.CurrentSnapshot(), reached, endTag);
        return;
    }
    auto textOf = [&](int32_t start, int32_t end) {
        return caret.Snapshot()->GetSubstring({start, end}, text::LineTerminator::Newline);
    };
    int32_t tag = reader.Offset() - 1, start = tag;
    std::u16string before = IndentTag(*caret.Snapshot(), start, ended) + textOf(tag, caret.Offset());
    std::u16string blanks = textOf(caret.Offset(), *next), all = before + blanks + endTag;
    if (all == textOf(start, reached) ||
        !document.ReplaceText(text::TextChangeTypes::AutoComplete, start, reached - start, all, options))
        return;
    int32_t place = start + static_cast<int32_t>(before.size());
    view.Selection().SetCaretOffset(place);
    if (!endTag.empty()) added->Add(*document.CurrentSnapshot(), place + static_cast<int32_t>(blanks.size()), endTag);
}

void HtmlEndTagAutoCompleter::CompleteEndTag(editor::EditorView& view, const text::TextSnapshotOffset& caret) {
    const auto& snapshot = caret.Snapshot();
    int32_t start = caret.Offset() - 2;
    if (start < 0 || (*snapshot)[start] != u'<') return;
    // Who mends an end tag has the rest of it already.
    char16_t next = snapshot->GetBufferReader(caret.Offset()).Peek();
    if (base::IsLetter(next) || next == u'/' || next == u'>') return;
    text::TextSnapshotReader reader(snapshot, start);
    auto token = reader.Token();
    TagReader outwards({snapshot, start});
    auto name = token ? ReadOpenElement(outwards) : std::nullopt;
    if (!name) return;
    bool isInPage = token->Key() == u"EndTagStartDelimiter" && token->Length() == 2;
    constexpr std::u16string_view OwnLanguages[] = {u"script", u"style", u"textarea", u"title"};
    bool endsContent = std::ranges::any_of(OwnLanguages, [&](auto element) { return IsSame(*name, element); });
    if (!isInPage && !(endsContent && IsCode(*token))) return;

    auto& document = *view.Corvanta().Document();
    std::u16string endTag = IndentTag(*snapshot, start, outwards.Offset()) + u"</" + *name + u">";
    // What is there already comes here.
    int32_t end = caret.Offset() + FindKnownEndTag(outwards, caret, *name, *AddedEndTags::Of(document));
    const text::TextChangeOptions options{.canMergeIntoPreviousChange = true, .checkReadOnly = true};
    if (!document.ReplaceText(text::TextChangeTypes::AutoComplete, start, end - start, endTag, options)) return;
    text::TextRange completed(start, start + static_cast<int32_t>(endTag.size()));
    view.Selection().SetCaretOffset(completed.endOffset);
    CompletedEndTag::Of(document)->Set(*document.CurrentSnapshot(), completed,
                                       snapshot->GetSubstring({start, caret.Offset()}, text::LineTerminator::Newline),
                                       snapshot->GetSubstring({caret.Offset(), end}, text::LineTerminator::Newline));
}

void HtmlEndTagAutoCompleter::OpenElement(editor::EditorView& view, const text::TextSnapshotOffset& caret) {
    const auto& snapshot = caret.Snapshot();
    text::TextSnapshotReader reader(snapshot, caret.Offset());
    auto next = reader.Token();
    if (!next || next->Key() != u"EndTagStartDelimiter" || next->StartOffset() != caret.Offset()) return;
    auto lines = snapshot->Lines();
    int32_t line = lines.IndexOf(caret.Offset());
    if (line == 0) return;
    reader.SetOffset(lines[line - 1].EndOffset() - 1);
    auto before = reader.Token();
    bool isBehindStartTag = before && before->Key() == u"StartTagEndDelimiter" && before->Length() == 1;
    if (!isBehindStartTag) return;
    std::optional<text::Token> name = before;
    while (name && name->Key() != u"StartTagName" && !reader.IsAtSnapshotStart()) name = reader.ReadTokenReverse();
    bool isEmpty = name && !IsElementContentAllowed(base::Trim(snapshot->GetSubstring(name->TextRange())));
    if (isEmpty) return;

    auto& document = *view.Corvanta().Document();
    auto indent = [&](int32_t amount) { return editor::GetIndentTextLike(lines[line - 1], amount); };
    int32_t amount = lines[line - 1].IndentAmount(), start = lines[line].StartOffset();
    std::u16string content = indent(amount + document.TabSize());
    if (document.ReplaceText(text::TextChangeTypes::AutoIndent, start, caret.Offset() - start,
                             content + u'\n' + indent(amount), {.checkReadOnly = true}))
        view.Selection().SetCaretOffset(start + static_cast<int32_t>(content.size()));
}

/// What was typed stays, and what had been completed in its place goes. The name of an element farther out ends that, too.
void HtmlEndTagAutoCompleter::ReadTypedName(editor::EditorView& view, const text::TextSnapshotOffset& caret) {
    auto& document = *view.Corvanta().Document();
    auto completed = CompletedEndTag::Of(document);
    auto range = completed->Find(*caret.Snapshot());
    if (!range) return;
    int32_t place = range->endOffset;
    auto textOf = [&](int32_t start, int32_t end) {
        return caret.Snapshot()->GetSubstring({start, end}, text::LineTerminator::Newline);
    };
    std::u16string typed = textOf(place, caret.Offset() - 1);
    if (!IsElementName(typed)) return;

    auto replace = [&](int32_t start, const std::u16string& text, int32_t newCaret) {
        const text::TextChangeOptions options{.canMergeIntoPreviousChange = true, .checkReadOnly = true};
        if (document.ReplaceText(text::TextChangeTypes::AutoCorrect, start, caret.Offset() - start, text, options))
            view.Selection().SetCaretOffset(newCaret);
    };
    std::u16string endTag = typed + u">";
    auto length = static_cast<int32_t>(endTag.size());
    if (IsSame(textOf(std::max(range->startOffset, place - length - 2), place), u"</" + endTag))
        return replace(place - length, endTag, place);
    // The end tags of those in between may wait there, too.
    TagReader outwards({caret.Snapshot(), place});
    int32_t passed = 0;
    auto added = AddedEndTags::Of(document);
    while (auto open = ReadOpenElement(outwards)) {
        int32_t known = FindKnownEndTag(outwards, {caret.Snapshot(), caret.Offset() + passed}, *open, *added);
        if (!IsSame(*open, typed)) {
            passed += known;
            continue;
        }
        endTag = known > 0 ? u"" : u"</" + *open + u">";
        return replace(place, endTag, place + (known > 0 ? known + passed : static_cast<int32_t>(endTag.size())));
    }
    std::u16string before = completed->Before() + endTag;
    replace(range->startOffset, before + completed->Behind(), range->startOffset + static_cast<int32_t>(before.size()));
}

}  // namespace veltramond::app
