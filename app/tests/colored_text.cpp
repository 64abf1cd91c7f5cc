/*
 * Turns a text into coloured ranges and writes these out as marks, so that highlighting can be
 * compared as plain strings. Color runs the text through the token tagger of a new document, and
 * Mark looks up the type of each range in the ambient style registry. Mark copies what the ranges
 * cover and nothing else, so they must belong to the same text, be in order and leave no gaps.
 */
#include "app/tests/colored_text.h"

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::app {

std::vector<ColoredRange> Color(const base::Ref<text::SyntaxLanguage>& language, const std::u16string& text) {
    auto document = base::Make<text::CodeDocument>();
    document->SetLanguage(language);
    document->SetText(text);
    auto tagger = document->Properties().Get(text::TokenTaggerKey()).As<base::Ref<text::TokenTagger>>();
    std::vector<ColoredRange> ranges;
    auto add = [&](const text::TagSnapshotRange<text::ITokenTag>& each) {
        auto type = base::As<text::IClassificationTag>(each.tag)->ClassificationType();
        if (!each.snapshotRange.IsZeroLength()) ranges.push_back({each.snapshotRange.TextRange(), std::move(type)});
        return true;
    };
    text::NormalizedTextSnapshotRangeCollection all(document->CurrentSnapshot()->SnapshotRange());
    tagger->GetTags({all}, text::TagSink<text::ITokenTag>(add));
    return ranges;
}

std::u16string Mark(const std::u16string& text, const std::vector<ColoredRange>& ranges) {
    const auto& registry = *editor::AmbientHighlightingStyleRegistry::Instance();
    // An empty key stands for plain text, be it for want of a type, of a style or of formatting
    // that differs from the default.
    auto keyOf = [&](const ColoredRange& each) {
        auto style = each.type ? registry.GetHighlightingStyle(*each.type) : nullptr;
        return style && !style->HasDefaultFormatting() ? each.type->Key() : std::u16string();
    };
    std::u16string marked;
    // Neighbours with the same key become one run. The inner loop takes at least one range, as the
    // first matches its own key.
    for (size_t index = 0; index < ranges.size();) {
        const std::u16string key = keyOf(ranges[index]);
        int32_t start = ranges[index].range.startOffset;
        while (index < ranges.size() && keyOf(ranges[index]) == key) ++index;
        int32_t end = ranges[index - 1].range.endOffset;

        std::u16string_view run = std::u16string_view(text).substr(start, end - start);
        size_t first = run.find_first_not_of(u" \t\n");
        if (key.empty() || first == run.npos) {
            marked += run;
            continue;
        }
        // One past the last character that is no blank. For the run "  int " first is 2 and last
        // is 5, which gives "  «Keyword:int» ".
        size_t last = run.find_last_not_of(u" \t\n") + 1;
        marked.append(run.substr(0, first)).append(u"«" + key + u":").append(run.substr(first, last - first)).append(u"»");
        marked += run.substr(last);
    }
    return marked;
}

}  // namespace veltramond::app
