#include "veltramond/editor/editing/text_exporter_base.h"

#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/text_snapshot.h"

#include <algorithm>

namespace veltramond::editor {

using Classifier = text::ITagger<text::IClassificationTag>;

constexpr int32_t PieceLength = 32 * 1024;

/// The document's token tagger, or null.
static Ref<Classifier> FindClassifier(const text::TextSnapshot& snapshot) {
    auto document = base::As<text::CodeDocument>(snapshot.Document());
    if (!document) return nullptr;
    for (const auto& provider : document->GetServices<text::ICodeDocumentTaggerProvider>()) {
        if (auto tagger = provider->GetTagger(base::TypeOf<text::ITokenTag>(), document))
            return base::As<Classifier>(tagger);
    }
    return nullptr;
}

TextExporterBase::TextExporterBase(Ref<HighlightingStyleRegistry> registry)
    : registry(registry ? std::move(registry) : AmbientHighlightingStyleRegistry::Instance()) {}

void TextExporterBase::ForEachRun(const Ref<text::TextSnapshot>& snapshot, std::span<const text::TextRange> textRanges,
                                  const std::function<void(const Run&)>& function) const {
    auto classifier = FindClassifier(*snapshot);
    for (size_t i = 0; i < textRanges.size(); ++i) {
        if (i > 0) function({u"\n", nullptr, nullptr});
        text::TextSnapshotRange range(snapshot, textRanges[i].NormalizedTextRange());
        std::u16string text = range.GetText(text::LineTerminator::Newline);
        int32_t position = range.StartOffset();
        auto pass = [&](int32_t end, Ref<HighlightingStyle> style, Ref<text::IClassificationType> type) {
            if (end <= position) return;
            auto start = static_cast<size_t>(position - range.StartOffset());
            auto length = static_cast<size_t>(end - position);
            function({std::u16string_view(text).substr(start, length), std::move(style), std::move(type)});
            position = end;
        };
        auto passTag = [&](const text::TagSnapshotRange<text::IClassificationTag>& tag) {
            pass(std::min(tag.snapshotRange.StartOffset(), range.EndOffset()), nullptr, nullptr);
            const auto& type = tag.tag->ClassificationType();
            pass(std::min(tag.snapshotRange.EndOffset(), range.EndOffset()),
                 type ? registry->GetHighlightingStyle(*tag.tag) : nullptr, type);
            return true;
        };
        // Piece by piece: the tokens of a whole text take many times its memory.
        while (classifier && position < range.EndOffset()) {
            int32_t end = position + std::min(PieceLength, range.EndOffset() - position);
            text::TextSnapshotRange piece(snapshot, position, end);
            classifier->GetTags({text::NormalizedTextSnapshotRangeCollection(piece)}, passTag);
            pass(end, nullptr, nullptr);
        }
        pass(range.EndOffset(), nullptr, nullptr);
    }
}

std::u16string TextExporterBase::WithLineTerminator(std::u16string text) const {
    if (lineTerminator == text::LineTerminator::CarriageReturnNewline) return text;
    std::erase(text, lineTerminator == text::LineTerminator::Newline ? u'\r' : u'\n');
    return text;
}

}  // namespace veltramond::editor
