#pragma once

#include "veltramond/editor/marks/squiggle_tag.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"

namespace veltramond::editor {

/// Marks the mistakes that a language's parser has found in a document. The language registers a provider for it:
///
///     RegisterService(&base::TypeOf<ParseErrorTagger>(),
///                     Make<text::CodeDocumentTaggerProvider<ParseErrorTagger>>(&base::TypeOf<ParseErrorTagger>()));
class ParseErrorTagger : public text::CollectionTagger<ISquiggleTag> {
    CLASS(ParseErrorTagger, text::CollectionTagger<ISquiggleTag>)
public:
    static constexpr int32_t DefaultMaximumParseErrorCount = 5000;

    explicit ParseErrorTagger(const Ref<text::CodeDocument>& document);

    /// Those further down are left out.
    int32_t MaximumParseErrorCount() const { return maximumParseErrorCount; }
    void SetMaximumParseErrorCount(int32_t value);

protected:
    void OnConstructed() override;
    void OnClosed() override { parseDataChanged = {}; }

private:
    void UpdateTaggedRanges();

    std::atomic<int32_t> maximumParseErrorCount = DefaultMaximumParseErrorCount;
    Subscription parseDataChanged;
};

}  // namespace veltramond::editor
