/*
 * Completes end tags while somebody types, and lets them type over what already waits behind the
 * caret. NotifyDocumentTextChanged takes each change: a ">" may bring the missing end tag, a "/"
 * may close the start tag or take over a waiting end tag. The shared state is knownPlaces, a stack
 * of offsets with the text around them and the characters already typed over there. Remember adds
 * to it after the document was changed, and Find drops newer entries until one fits the place of
 * the next change. FindMissingEndTag decides by counting whether an end tag is needed at all.
 */
#include "veltramond/languages/web/xml/xml_end_tag_auto_completer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/editing/typed_signs.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/languages/web/xml/xml_context.h"
#include "veltramond/languages/web/xml/xml_parser.h"
#include "veltramond/languages/web/xml/xml_token_reader.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace veltramond::languages::xml {
namespace {

/// Nobody who types waits for more.
constexpr int32_t MostToRead = 20'000;

/// What somebody types over is there once at each step of undo, too.
void DropTypedOver(text::CodeDocument& document, const text::TextRange& range) {
    // The typed character is in the text already, so what is deleted is the waiting copy behind
    // it.
    document.DeleteText(text::TextChangeTypes::AutoComplete, range,
                        {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .retainSelection = true});
}

/// How many end tags of that name follow and close nothing that begins behind the place, before one that closes something
/// else. None when they would have to be sought too far away.
std::optional<int> CountEndTags(const text::TextSnapshot& snapshot, int32_t offset, base::Ref<text::IMergableLexer> lexer,
                                const std::u16string& name) {
    auto characters = snapshot.GetBufferReader(offset);
    XmlTokenReader tokens(characters, std::move(lexer));
    tokens.Initialize();
    // Holds the elements that begin behind the place, so that their end tags are not counted.
    auto& inner = tokens.Context();
    int count = 0;
    std::u16string startTagName;
    for (; !tokens.IsAtEnd(); tokens.Advance()) {
        const auto& token = tokens.LookAheadToken();
        if (token.StartOffset() - offset > MostToRead) return std::nullopt;
        if (token.Id() == XmlTokenId::StartTagName) startTagName = tokens.GetTokenText(token);
        // Only ">" has length 1; a tag that ends with "/>" expects no end tag.
        if (token.Id() == XmlTokenId::StartTagEndDelimiter && token.Length() == 1) inner.Push({startTagName, {}});
        if (token.Id() != XmlTokenId::EndTagStartDelimiter) continue;
        // Elements left open within the closed one are popped along with it. An end tag that fits
        // none of them belongs to an element around the place.
        if (inner.Contains(tokens.EndTagName())) {
            while (inner.Pop().name != tokens.EndTagName()) continue;
        } else if (tokens.EndTagName() == name) {
            ++count;
        } else {
            break;
        }
    }
    return count;
}

}  // namespace

std::u16string FindMissingEndTag(const XmlContext& context, const text::TextSnapshotOffset& snapshotOffset) {
    const auto& elements = context.elementHierarchy;
    auto document = base::As<text::CodeDocument>(snapshotOffset.Snapshot()->Document());
    if (elements.empty() || !document) return {};
    const std::u16string& name = elements.back().name.text;
    // An end tag may belong to another element of the same name, directly around this one.
    auto isOther = [&](const XmlElementContext& element) { return element.name.text != name; };
    // Counts how many of the innermost elements in a row bear the name. In <a><a>| followed by one
    // </a>, two are open and one is closed, so one is missing. In <a><b><a>| only one counts, and
    // the search for end tags likewise stops at </b>.
    auto openCount = std::find_if(elements.rbegin(), elements.rend(), isOther) - elements.rbegin();
    auto closedCount = CountEndTags(*snapshotOffset.Snapshot(), snapshotOffset.Offset(),
                                    document->Language()->GetService<text::IMergableLexer>(), name);
    bool isMissing = closedCount && *closedCount < openCount;
    // The text was too long to count, so the last parse decides. A stray end tag of that name may
    // be the one for this element, and then none is reported missing.
    if (!closedCount) {
        auto parseData = base::As<XmlParseData>(document->ParseData());
        isMissing = parseData && !elements.back().hadEndTag && !parseData->HasStrayEndTag(name);
    }
    return isMissing ? name : std::u16string();
}

void XmlEndTagAutoCompleter::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                       editor::EditorSnapshotChangedEventArgs& arguments) {
    const text::TextChange* change = arguments.textChange.get();
    // At several carets, each end tag finds its place, but none comes by itself.
    if (change && change->Operations().size() > 1)
        return IndentEndTags(corvanta, arguments.newSnapshot, FindTypedSigns(corvanta, arguments, u"/"));
    // Undo and redo bring back their own text and must not be completed again. The source has to
    // be the active view, so changes from elsewhere are left alone.
    bool isByUser = change && change->Operations().size() == 1 && !change->IsUndo() && !change->IsRedo() &&
                    change->Source() == base::Value(corvanta.ActiveView());
    if (!isByUser) return;

    auto& document = *corvanta.Document();
    const auto& operation = change->Operations()[0];
    text::TextSnapshotOffset caret(arguments.newSnapshot, operation.InsertionEndOffset());
    auto typed = arguments.TypedText();
    bool isTyped = typed && typed->size() == 1;
    // Has to come before Find, which removes entries: the copy holds the places as they were
    // before this key. The reference keeps this object alive as long as the callback.
    if (isTyped) {
        editor::TypedSigns::Of(*corvanta.ActiveView())->WhenTakenBack([keep = RefTo(this), former = knownPlaces] {
            keep->knownPlaces = former;
        });
    }
    // Looks in the old snapshot, for which the place was remembered. The caret stood where a typed
    // character begins, or behind the text that a deletion removed.
    const auto* known = Find(*arguments.oldSnapshot, isTyped ? operation.StartOffset() : operation.DeletionEndOffset());
    if (known) {
        // Copied, because known points into knownPlaces, and Remember may move the entries.
        std::u16string taken = known->taken;
        if (isTyped && SkipKnownCharacter(document, caret, taken)) return;
        // A letter that is deleted again waits behind the caret, as before. Else it becomes another end tag, or none.
        bool isDeletedAgain = !taken.empty() && operation.InsertionLength() == 0 && operation.DeletionLength() == 1 &&
                              (*arguments.oldSnapshot)[operation.StartOffset()] == taken.back();
        // With "</a" typed over, deleting the "a" puts back "a" and remembers "</". Typing an "x"
        // that does not fit puts all of "</a" back behind it, so the waiting end tag is whole
        // again.
        std::u16string back = isDeletedAgain ? taken.substr(taken.size() - 1) : taken;
        if (!back.empty())
            document.InsertText(text::TextChangeTypes::AutoComplete, caret.Offset(), back,
                                {.canMergeIntoPreviousChange = true, .checkReadOnly = true, .retainSelection = true});
        if (isDeletedAgain && taken.size() > 1) Remember(document, caret.Offset(), taken.substr(0, taken.size() - 1));
    } else if (isTyped && *typed == u">") {
        AddEndTag(document, caret);
    } else if (isTyped && *typed == u"/") {
        if (!EndTag(document, caret)) SkipKnownEndTag(corvanta, caret);
        // If the snapshot is still the same, nothing was added or taken over, and the caret's
        // offset is valid for indenting. SkipKnownEndTag indents by itself when it succeeds.
        if (document.CurrentSnapshot() == caret.Snapshot()) IndentEndTags(corvanta, caret.Snapshot(), {caret.Offset()});
    }
}

void XmlEndTagAutoCompleter::AddEndTag(text::CodeDocument& document, const text::TextSnapshotOffset& caret) {
    auto context = XmlContextFactory::CreateContext(caret);
    // Only the place directly behind the ">" of an open element fits. A ">" in plain text or at
    // the end of "/>" does not.
    bool isBehindStartTag =
        context && !context->elementHierarchy.empty() && context->elementHierarchy.back().contentOffset == caret.Offset();
    // The inserted end tag is not remembered; SkipKnownEndTag finds it by reading the text behind
    // the caret.
    std::u16string name = isBehindStartTag ? FindMissingEndTag(*context, caret) : u"";
    if (name.empty()) return;
    document.InsertText(text::TextChangeTypes::AutoComplete, caret.Offset(), u"</" + name + u">",
                        {.checkReadOnly = true, .retainSelection = true});
}

bool XmlEndTagAutoCompleter::EndTag(text::CodeDocument& document, const text::TextSnapshotOffset& caret) {
    int32_t slash = caret.Offset() - 1;
    // Asks about the place in front of the slash, which is still in the start tag.
    auto context = XmlContextFactory::CreateContext({caret.Snapshot(), slash});
    // One that has its end already is being changed; and a slash in a value without quotes is a part of it.
    if (!context || !context->targetElement || context->targetElement->contentOffset > 0) return false;
    char16_t before = slash > 0 ? (*caret.Snapshot())[slash - 1] : u'\0';
    bool isBehindName = context->type == XmlContextType::StartTagName && context->initializationRange.Length() > 0;
    // "<a/" and "<a b='1'/" are completed, "<a b/" is not.
    if (!isBehindName && !base::IsWhiteSpace(before) && before != u'"' && before != u'\'') return false;
    if (context->type == XmlContextType::StartTagAttributeValue) return false;
    document.InsertText(text::TextChangeTypes::AutoComplete, caret.Offset(), u">",
                        {.checkReadOnly = true, .retainSelection = true});
    // Nothing was typed over yet, so the entry is empty; a ">" typed next replaces the one that
    // waits.
    Remember(document, caret.Offset(), {});
    return true;
}

// In "<a>x</|" with "</a>" on the next line, the line break and the waiting "</" are removed, so
// that "a>" follows the typed "</" directly.
void XmlEndTagAutoCompleter::SkipKnownEndTag(editor::Corvanta& corvanta, const text::TextSnapshotOffset& caret) {
    auto& document = *corvanta.Document();
    const auto& snapshot = *caret.Snapshot();
    int32_t start = caret.Offset() - 2;
    if (start < 0 || snapshot[start] != u'<') return;
    auto context = XmlContextFactory::CreateContext({caret.Snapshot(), start});
    if (!context || context->type != XmlContextType::Default || context->elementHierarchy.empty()) return;
    std::u16string endTag = u"</" + context->elementHierarchy.back().name.text + u">";
    // The one that came by itself may wait on the next line.
    int32_t known = caret.Offset();
    while (known < snapshot.Length() && base::IsWhiteSpace(snapshot[known])) ++known;
    text::TextRange next(known, known + static_cast<int32_t>(endTag.size()));
    if (next.endOffset > snapshot.Length() || snapshot.GetSubstring(next, text::LineTerminator::Newline) != endTag) return;
    // Counted from behind the typed "</", which therefore does not count itself. If an end tag is
    // still missing, the waiting one belongs to another element and has to stay.
    if (!FindMissingEndTag(*context, caret).empty()) return;
    DropTypedOver(document, {caret.Offset(), known + 2});
    IndentEndTags(corvanta, document.CurrentSnapshot(), {caret.Offset()});
    // Indenting may have moved the caret, so its offset is read again. The removed text comes from
    // the snapshot before the deletion.
    Remember(document, corvanta.ActiveView()->Selection().CaretOffset(),
             snapshot.GetSubstring({caret.Offset(), known + 2}, text::LineTerminator::Newline));
}

void XmlEndTagAutoCompleter::IndentEndTags(editor::Corvanta& corvanta, const base::Ref<text::TextSnapshot>& snapshot,
                                           std::vector<int32_t> places) {
    auto provider = corvanta.Document()->Language()->GetService<editor::IIndentProvider>();
    auto lines = snapshot->Lines();
    // Keeps only places where "</" comes first on its line: with the first sign at 12, the place
    // must be 14. An end tag behind other text does not change the indentation.
    std::erase_if(places, [&](int32_t place) {
        int32_t start = lines[lines.IndexOf(place)].FirstNonWhitespaceCharacterOffset();
        return start + 2 != place || (*snapshot)[start] != u'<';
    });
    if (provider) ReindentLines(*provider, snapshot, places);
}

bool XmlEndTagAutoCompleter::SkipKnownCharacter(text::CodeDocument& document, const text::TextSnapshotOffset& caret,
                                                const std::u16string& taken) {
    const auto& snapshot = *caret.Snapshot();
    int32_t offset = caret.Offset();
    char16_t typed = snapshot[offset - 1];
    // Blanks may stand behind the name.
    if (typed == u' ' && offset < snapshot.Length() && snapshot[offset] == u'>') {
        Remember(document, offset, taken);
        return true;
    }
    if (offset >= snapshot.Length() || snapshot[offset] != typed) return false;
    DropTypedOver(document, {offset, offset + 1});
    // After ">" the tag is complete, and nothing is left to type over.
    if (typed != u'>') Remember(document, offset, taken + typed);
    return true;
}

// Up to 20 characters on each side, cut at the ends of the text: offset 5 gives 0 to 25. They tell
// a remembered place from another that has come to the same offset.
static std::u16string GetSurroundings(const text::TextSnapshot& snapshot, int32_t offset) {
    text::TextRange range(std::max(0, offset - 20), std::min(snapshot.Length(), offset + 20));
    return snapshot.GetSubstring(range, text::LineTerminator::Newline);
}

void XmlEndTagAutoCompleter::Remember(text::CodeDocument& document, int32_t offset, std::u16string taken) {
    knownPlaces.push_back({offset, GetSurroundings(*document.CurrentSnapshot(), offset), std::move(taken)});
}

// Entries that do not fit are gone for good, so typing elsewhere empties the list. The returned
// pointer is valid only until the list changes.
const XmlEndTagAutoCompleter::KnownPlace* XmlEndTagAutoCompleter::Find(const text::TextSnapshot& snapshot, int32_t offset) {
    auto isHere = [&](const KnownPlace& place) {
        return place.offset == offset && place.surroundings == GetSurroundings(snapshot, offset);
    };
    while (!knownPlaces.empty() && !isHere(knownPlaces.back())) knownPlaces.pop_back();
    return knownPlaces.empty() ? nullptr : &knownPlaces.back();
}

}  // namespace veltramond::languages::xml
