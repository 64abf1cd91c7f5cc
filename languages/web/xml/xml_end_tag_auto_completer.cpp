/*
 * Completes tags in answer to what the user types. After ">" it looks back for the start tag,
 * counts the open elements and the end tags of that name around the caret, and inserts an end tag
 * if there are too few. After "/" in a start tag it inserts ">" and remembers the resulting
 * snapshot, so that a ">" typed next can be taken out again.
 */
#include "languages/web/xml/xml_end_tag_auto_completer.h"

#include "editor/view/corvanta.h"
#include "languages/web/xml/token_ids.h"
#include "text/model/text_snapshot_reader.h"

#include <cstdlib>
#include <optional>

namespace veltramond::languages::xml {
namespace {

using text::TextSnapshotReader;

/// Nobody who types waits for more.
constexpr int32_t MostToRead = 200'000;

bool IsFar(const TextSnapshotReader& reader, int32_t start) {
    return std::abs(reader.Offset() - start) > MostToRead;
}

/// How many elements of that name lie directly around the place, one in the other.
std::optional<int> CountOpenElements(TextSnapshotReader reader, const std::u16string& name) {
    int count = 0, depth = 0;
    int32_t start = reader.Offset();
    std::u16string found;
    bool isEmpty = false;
    while (auto token = reader.ReadTokenReverse()) {
        if (IsFar(reader, start)) return std::nullopt;
        switch (token->Id()) {
            case XmlTokenId::StartTagEndDelimiter:
                // The delimiter is longer than one character when it also holds the slash of an
                // empty element.
                isEmpty = token->Length() > 1;
                break;
            case XmlTokenId::StartTagName:
                found = *reader.TokenText();
                break;
            case XmlTokenId::StartTagStartDelimiter:
                if (isEmpty) break;
                if (depth > 0) {
                    --depth;
                } else if (found == name) {
                    ++count;
                } else {
                    return count;
                }
                break;
            case XmlTokenId::EndTagStartDelimiter:
                ++depth;
                break;
        }
    }
    return count;
}

/// How many end tags of that name follow, before one that closes something else.
std::optional<int> CountEndTags(TextSnapshotReader reader, const std::u16string& name) {
    int count = 0, depth = 0;
    int32_t start = reader.Offset();
    while (reader.Offset() < reader.Length()) {
        // The text is taken first, because reading the token moves on.
        auto text = reader.TokenText();
        auto token = reader.ReadToken();
        if (!token || IsFar(reader, start)) return std::nullopt;
        // An element that opens behind the place uses up an end tag of its own.
        if (token->Id() == XmlTokenId::StartTagEndDelimiter && token->Length() == 1) ++depth;
        if (token->Id() != XmlTokenId::EndTagText) continue;
        if (depth > 0) {
            --depth;
        } else if (text == name) {
            ++count;
        } else {
            break;
        }
    }
    return count;
}

/// The end tag that the start tag before the reader lacks, or nothing.
std::u16string FindMissingEndTag(const TextSnapshotReader& reader) {
    TextSnapshotReader tag = reader;
    auto end = tag.ReadTokenReverse();
    if (!end || end->Id() != XmlTokenId::StartTagEndDelimiter || end->Length() != 1) return {};
    if (!tag.GoToPreviousTokenWithId({XmlTokenId::StartTagName, XmlTokenId::StartTagStartDelimiter})) return {};
    if (tag.Token()->Id() != XmlTokenId::StartTagName) return {};
    std::u16string name = *tag.TokenText();
    auto open = CountOpenElements(reader, name);
    auto closed = CountEndTags(reader, name);
    // In <a><a></a> with the caret after the second start tag, two elements are open and one end
    // tag follows, so </a> is missing. If either count was given up, nothing is inserted.
    return open && closed && *closed < *open ? u"</" + name + u">" : std::u16string();
}

}  // namespace

void XmlEndTagAutoCompleter::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                       editor::EditorSnapshotChangedEventArgs& arguments) {
    auto typed = arguments.TypedText();
    const text::TextChange* change = arguments.textChange.get();
    bool isByUser =
        typed && !change->IsUndo() && !change->IsRedo() && change->Source() == base::Value(corvanta.ActiveView());
    if (!isByUser || (typed != u">" && typed != u"/")) return;

    int32_t caret = change->Operations()[0].InsertionEndOffset();
    auto& document = *corvanta.Document();
    TextSnapshotReader reader(arguments.newSnapshot, caret);
    auto justCompleted = completed.lock();
    completed.reset();
    // After "/" made <br/> of <br, a typed ">" gives <br/>> with the caret at 6. Offset 4 of the
    // remembered text holds ">", so the one from 5 to 6 goes. Any change in between gives another
    // old snapshot, and the ">" stays.
    if (typed == u">" && justCompleted && justCompleted == arguments.oldSnapshot && caret > 2 &&
        (*justCompleted)[caret - 2] == u'>') {
        document.DeleteText(text::TextChangeTypes::AutoComplete, {caret - 1, caret});
    } else if (typed == u">") {
        std::u16string endTag = FindMissingEndTag(reader);
        if (endTag.empty()) return;
        // The selection is kept, so the caret stays between the two tags.
        document.InsertText(text::TextChangeTypes::AutoComplete, caret, endTag,
                            {.checkReadOnly = true, .retainSelection = true});
    } else {
        auto slash = reader.PeekTokenReverse();
        if (!slash || slash->Id() != XmlTokenId::StartTagText) return;
        document.InsertText(text::TextChangeTypes::AutoComplete, caret, u">", {.checkReadOnly = true});
        completed = document.CurrentSnapshot();
    }
}

}  // namespace veltramond::languages::xml
