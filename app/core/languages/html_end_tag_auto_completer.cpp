#include "app/core/languages/html_end_tag_auto_completer.h"

#include "base/text_comparison.h"
#include "base/unicode.h"
#include "editor/view/corvanta.h"
#include "editor/view/selection/editor_view_selection.h"
#include "text/model/classification_type.h"
#include "text/model/code_document.h"
#include "text/model/string_helper.h"
#include "text/model/text_snapshot_reader.h"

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
        }
        return std::nullopt;
    }

private:
    bool IsNear() const { return std::abs(reader.Offset() - start) < MostToRead; }
    std::u16string TextOf(const text::Token& token) const {
        auto text = reader.Snapshot()->GetSubstring(token.TextRange(), text::LineTerminator::Newline);
        return std::u16string(base::Trim(text));
    }

    text::TextSnapshotReader reader;
    int32_t start;
    bool isEmpty = false;
};

bool IsSame(const std::u16string& left, const std::u16string& right) {
    return base::EqualsText(left, right, base::StringComparison::OrdinalIgnoreCase);
}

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
        if (ended.empty()) return std::move(tag->name);
        // What begins inside an ended element ended with it, at the latest.
        auto start = std::find_if(ended.rbegin(), ended.rend(), [&](const auto& name) { return IsSame(name, tag->name); });
        if (start != ended.rend()) ended.erase(std::prev(start.base()), ended.end());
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
/// around it. The reader stands at the element's start.
bool IsEndTagMissing(TagReader& outwards, const text::TextSnapshotOffset& place, const std::u16string& name) {
    int closed = CountEndTags(place, name);
    for (int open = 1; open <= closed; ++open) {
        auto outer = ReadOpenElement(outwards);
        if (!outer || !IsSame(*outer, name)) return false;
    }
    return true;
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
    const text::TextChange* change = arguments.textChange.get();
    bool isByUser = change && change->Operations().size() == 1 && !change->IsUndo() && !change->IsRedo() &&
                    change->Source() == base::Value(corvanta.ActiveView());
    if (!isByUser) return;
    text::TextSnapshotOffset caret(arguments.newSnapshot, change->Operations()[0].InsertionEndOffset());
    if (change->Type() == text::TextChangeTypes::Enter) return OpenElement(*corvanta.ActiveView(), caret);
    auto typed = arguments.TypedText();
    if (typed == u">") AddEndTag(*corvanta.Document(), caret);
    if (typed == u"/") CompleteEndTag(*corvanta.ActiveView(), caret);
}

void HtmlEndTagAutoCompleter::AddEndTag(text::CodeDocument& document, const text::TextSnapshotOffset& caret) {
    text::TextSnapshotReader reader(caret.Snapshot(), caret.Offset());
    auto end = reader.ReadTokenReverse();
    if (!end || end->Key() != u"StartTagEndDelimiter" || end->Length() != 1) return RemoveRepeatedName(document, caret);
    bool isName = reader.GoToPreviousToken(
        [](const text::Token& token) { return token.Key() == u"StartTagName" || token.Key() == u"StartTagStartDelimiter"; });
    if (!isName || reader.Token()->Key() != u"StartTagName") return;
    std::u16string name(base::Trim(*reader.TokenText()));
    if (name.empty() || !IsElementContentAllowed(name)) return;
    TagReader outwards({caret.Snapshot(), reader.Offset()});
    if (!IsEndTagMissing(outwards, caret, name)) return;
    document.InsertText(text::TextChangeTypes::AutoComplete, caret.Offset(), u"</" + name + u">",
                        {.checkReadOnly = true, .retainSelection = true});
}

void HtmlEndTagAutoCompleter::CompleteEndTag(editor::EditorView& view, const text::TextSnapshotOffset& caret) {
    const auto& snapshot = caret.Snapshot();
    int32_t start = caret.Offset() - 2;
    if (start < 0 || (*snapshot)[start] != u'<') return;
    text::TextSnapshotReader reader(snapshot, start);
    auto token = reader.Token();
    TagReader outwards({snapshot, start});
    auto name = token ? ReadOpenElement(outwards) : std::nullopt;
    if (!name) return;
    bool isInPage = token->Key() == u"EndTagStartDelimiter" && token->Length() == 2;
    if (!isInPage && (!IsCode(*token) || !(IsSame(*name, u"script") || IsSame(*name, u"style")))) return;

    // The end tag may be there already, right behind the caret or on the next line: then it comes here.
    constexpr int32_t MostBlanks = 200;
    std::u16string rest = *name + u">", known = u"</" + rest;
    int32_t end = std::min(snapshot->Length(), caret.Offset() + MostBlanks + static_cast<int32_t>(known.size()));
    std::u16string behind = snapshot->GetSubstring({caret.Offset(), end}, text::LineTerminator::Newline);
    size_t blanks = std::min(behind.find_first_not_of(u" \t\n"), behind.size());
    bool isKnown = std::u16string_view(behind).substr(blanks).starts_with(known) &&
                   (blanks == 0 || !IsEndTagMissing(outwards, caret, *name));
    auto& document = *view.Corvanta().Document();
    int32_t replaced = isKnown ? static_cast<int32_t>(blanks + known.size()) : 0;
    if (document.ReplaceText(text::TextChangeTypes::AutoComplete, caret.Offset(), replaced, rest, {.checkReadOnly = true}))
        view.Selection().SetCaretOffset(caret.Offset() + static_cast<int32_t>(rest.size()));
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

    auto& document = *view.Corvanta().Document();
    auto indent = [&](int32_t amount) {
        return text::StringHelper::GetIndentText(document.AutoConvertTabsToSpaces(), document.TabSize(), amount);
    };
    int32_t amount = lines[line - 1].IndentAmount(), start = lines[line].StartOffset();
    std::u16string content = indent(amount + document.TabSize());
    if (document.ReplaceText(text::TextChangeTypes::AutoIndent, start, caret.Offset() - start,
                             content + u'\n' + indent(amount), {.checkReadOnly = true}))
        view.Selection().SetCaretOffset(start + static_cast<int32_t>(content.size()));
}

/// Who has not seen that the end tag was completed types its name once more.
void HtmlEndTagAutoCompleter::RemoveRepeatedName(text::CodeDocument& document, const text::TextSnapshotOffset& caret) {
    constexpr int32_t LongestName = 50;
    int32_t first = std::max(0, caret.Offset() - 2 * LongestName);
    std::u16string before = caret.Snapshot()->GetSubstring({first, caret.Offset()}, text::LineTerminator::Newline);
    size_t start = before.rfind(u'<');
    if (start == before.npos || start + 2 >= before.size() || before[start + 1] != u'/') return;
    std::u16string_view typed = std::u16string_view(before).substr(start + 2);
    size_t half = typed.size() / 2;
    if (typed.size() % 2 != 0 || typed.substr(0, half) != typed.substr(half) || typed.find(u'>') != half - 1) return;
    document.DeleteText(text::TextChangeTypes::AutoComplete, {caret.Offset() - static_cast<int32_t>(half), caret.Offset()});
}

}  // namespace veltramond::app
