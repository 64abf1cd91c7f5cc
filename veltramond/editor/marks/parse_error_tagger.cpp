/*
 * Turns the errors in a document's parse data into tagged ranges, with a tip where an error has a
 * description. Changed parse data or a new maximum runs UpdateTaggedRanges, which drops all marks
 * and builds them again from the provider's errors. GetRange picks the text to mark, or leaves an
 * error out.
 */
#include "veltramond/editor/marks/parse_error_tagger.h"

#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/parsing/parse_error.h"

#include <algorithm>

namespace veltramond::editor {

ParseErrorTagger::ParseErrorTagger(const Ref<text::CodeDocument>& document)
    : CollectionTagger(u"ParseError", {}, document, false) {}

void ParseErrorTagger::OnConstructed() {
    CollectionTagger::OnConstructed();
    parseDataChanged = Document()->ParseDataChanged().Subscribe([this](auto&, auto&) { UpdateTaggedRanges(); });
    // Parse data may be there already, and no event would come for it.
    UpdateTaggedRanges();
}

void ParseErrorTagger::SetMaximumParseErrorCount(int32_t value) {
    // A negative value must not reach the cast in UpdateTaggedRanges, where -1 would become a huge
    // count and let all errors through.
    value = std::max(0, value);
    if (maximumParseErrorCount.exchange(value) != value) UpdateTaggedRanges();
}

/// The text to be marked, or none for an error that has no place.
static std::optional<text::TextRange> GetRange(const text::TextSnapshot& snapshot, const text::TextPositionRange& place) {
    auto [start, end] = std::minmax(place.startPosition, place.endPosition);
    auto lines = snapshot.Lines();
    if (start.line < 0 || end.line >= lines.Count()) return std::nullopt;
    text::TextRange range(snapshot.PositionToOffset(start), snapshot.PositionToOffset(end));
    // An error behind the end of its line is that the line ends there.
    bool includesLineBreak = end.line + 1 < lines.Count() && end.character > lines[end.line].Length();
    if (includesLineBreak) ++range.endOffset;
    // What is missing at the end of the text is marked on its last character: behind that, nothing can be seen.
    if (range.IsZeroLength() && range.startOffset == snapshot.Length())
        range.startOffset = std::max(0, range.startOffset - 1);
    // An error at offset 20 of a text with 20 characters now covers 19 to 20. In an empty text it
    // stays at 0 to 0 and is left out.
    return range.IsZeroLength() ? std::nullopt : std::optional(range);
}

static Ref<IContentProvider> MakeTip(const text::parsing::ParseError& error) {
    using Level = text::parsing::ParseErrorLevel;
    std::u16string_view picture = error.level == Level::Error ? u"Error" : error.level == Level::Warning ? u"Warning" : u"";
    return Make<HtmlContentProvider>(TipMarkup::Picture(picture) + HtmlContentProvider::Escape(*error.description));
}

void ParseErrorTagger::UpdateTaggedRanges() {
    auto document = Document();
    if (!document) return;
    auto batch = CreateBatch();
    // Comes before the look for a provider, so that old marks also go when the new parse data has
    // none.
    Clear();
    auto provider = base::As<text::parsing::IParseErrorProvider>(document->ParseData());
    if (!provider) return;
    // Positions count in the text that was parsed, which may be older than the current one.
    auto snapshot = provider->Snapshot() ? provider->Snapshot() : document->CurrentSnapshot();
    const auto& errors = provider->Errors();
    // Limits errors, not marks: if the maximum is 3 and one of the first three has no place, two
    // are marked.
    size_t count = std::min(errors.size(), static_cast<size_t>(maximumParseErrorCount));
    for (const text::parsing::ParseError& error : std::span(errors).first(count)) {
        auto range = GetRange(*snapshot, error.positionRange);
        if (!range) continue;
        auto tip = error.description ? MakeTip(error) : nullptr;
        Add({snapshot, *range}, Make<SquiggleTag>(error.classificationType, tip), text::TextRangeTrackingModes::Default);
    }
}

}  // namespace veltramond::editor
