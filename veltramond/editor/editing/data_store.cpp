/*
 * Carries text between editors and the clipboard as one package of formats. Text is stored with an
 * optional mark for its kind, and exporters may add coloured forms before the package is handed
 * over. What arrives is wrapped as a read-only view, so reads work on both sorts of store, while
 * each write passes through one check that throws for received data.
 */
#include "veltramond/editor/editing/data_store.h"

#include "veltramond/base/log.h"
#include "veltramond/editor/editing/text_exporter_factory.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::editor {
namespace {

using platform::StandardDataFormats;

// Other editors know these, too.
constexpr std::u16string_view BlockFormat = u"MSDEVColumnSelect";
constexpr std::u16string_view FullLineFormat = u"VisualStudioEditorOperationsLineCutCopyClipboardTag";

}  // namespace

DataStoreTextKind DataStore::TextKind() const {
    auto content = Content();
    // The mark's presence counts, not its value. Block wins if both marks are there.
    if (content->Contains(BlockFormat)) return DataStoreTextKind::Block;
    return content->Contains(FullLineFormat) ? DataStoreTextKind::FullLine : DataStoreTextKind::Default;
}

Value DataStore::GetData(std::u16string_view format) const {
    auto content = Content();
    // The platform has the data at hand: nothing is waited for.
    return content->Contains(format) ? content->GetDataAsync(std::u16string(format)).Wait() : Value();
}

// Empty when the format is missing or holds no string. A text of nothing but null characters
// yields an empty string instead: "a\0b" becomes "ab", "\0" becomes "".
std::optional<std::u16string> DataStore::GetText() const {
    Value data = GetData(StandardDataFormats::Text);
    const auto* found = data.TryGet<std::u16string>();
    if (!found) return std::nullopt;
    // No file of text holds these: it could not be opened again.
    std::u16string text = *found;
    std::erase(text, u'\0');
    return text;
}

void DataStore::SetText(std::u16string text, DataStoreTextKind kind) {
    SetData(StandardDataFormats::Text, std::move(text));
    SetTextKind(kind);
}

void DataStore::SetText(const text::StringTree& text, DataStoreTextKind kind) {
    // The document's own snapshot would keep all of its text, and what becomes of it.
    auto version = Make<text::TextVersion>(std::make_shared<text::DocumentLink>(), 0, text.Length());
    auto snapshot = Make<text::TextSnapshot>(version, text);
    // The function holds a reference to the snapshot, so the text outlives this call and the
    // caller's tree. The string is built when the function runs.
    Writable().SetData(StandardDataFormats::Text, [snapshot] { return Value(snapshot->Text()); });
    SetTextKind(kind);
}

// Default writes no mark, which is how TextKind recognises it.
void DataStore::SetTextKind(DataStoreTextKind kind) {
    if (kind == DataStoreTextKind::Block) SetData(BlockFormat, true);
    if (kind == DataStoreTextKind::FullLine) SetData(FullLineFormat, true);
}

void DataStore::SetData(std::u16string_view format, Value value) {
    Writable().SetData(format, std::move(value));
}

platform::DataPackage& DataStore::Writable() {
    if (!package) throw base::NotSupportedException(u"Data that came from somewhere cannot be changed.");
    return *package;
}

void DataStore::ApplyTextExporters(const Corvanta& corvanta, const Ref<text::TextSnapshot>& snapshot,
                                   std::span<const text::TextRange> textRanges) {
    // The colours of more would keep the user waiting.
    constexpr int64_t MaxColoredLength = 1 << 20;
    int64_t length = 0;
    // Ranges may run backwards, so a signed length could cancel out others in the sum.
    for (const text::TextRange& range : textRanges) length += range.AbsoluteLength();
    // Two ranges of 600,000 characters make 1,200,000, above the limit of 1,048,576, so neither is
    // exported. Exactly the limit still passes.
    if (textRanges.empty() || length > MaxColoredLength) return;

    TextExporterFactory factory(corvanta.HighlightingStyleRegistry());
    auto add = [&](text::ITextExporter& exporter) { SetData(exporter.DataFormat(), exporter.Export(snapshot, textRanges)); };
    // The exporter is a temporary that lives until this call ends, so add must not keep it.
    if (corvanta.CanCutCopyDragWithHtml()) add(*factory.CreateHtmlClipboard());
    if (corvanta.CanCutCopyDragWithRtf()) add(*factory.CreateRtf());
}

Ref<DataStore> ClipboardAccessor::GetDataStore() {
    auto content = platform::Clipboard::GetContent();
    return content ? Make<DataStore>(std::move(content)) : nullptr;
}

bool ClipboardAccessor::SetDataStore(const DataStore& dataStore) {
    // A received store has no package, so it cannot be put back this way.
    if (!dataStore.Package()) return false;
    try {
        return platform::Clipboard::SetContent(dataStore.Package());
    } catch (const base::Exception&) {
        // A handler may have added what no other program could read.
        base::Log(u"Putting text on the clipboard", std::current_exception());
        return false;
    }
}

}  // namespace veltramond::editor
