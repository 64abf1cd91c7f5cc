#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/editor/marks/indicator_taggers.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/text_snapshot.h"

#include <optional>
#include <vector>

namespace veltramond::editor {

/// The indicators of one kind in a document. To look for some makes nothing; to add or remove them, ask for the tagger:
///
///     document.IndicatorManager().Bookmarks().GetTagger()->Toggle(line, Make<BookmarkIndicatorTag>());
template <class TaggerClass, class TagClass>
class Indicators {
public:
    using TagRange = text::TagVersionRange<TagClass>;

    explicit Indicators(text::CodeDocument& document) : document(document) {}

    /// Makes it if there is none. It lasts until the document gets another language.
    Ref<TaggerClass> GetTagger() const {
        if (auto existing = FindTagger()) return existing;
        auto provider = Make<text::CodeDocumentTaggerProvider<TaggerClass>>(Key());
        document.Language()->RegisterService(Key(), provider);
        auto self = std::static_pointer_cast<text::CodeDocument>(document.shared_from_this());
        return base::As<TaggerClass>(provider->GetTagger(base::TypeOf<TagClass>(), self));
    }

    int32_t Count() const {
        auto tagger = FindTagger();
        return tagger ? tagger->Count() : 0;
    }
    /// Where an indicator is.
    std::optional<TagRange> Find(const Ref<TagClass>& tag) const {
        auto tagger = FindTagger();
        return tagger ? tagger->Find(tag) : std::nullopt;
    }
    std::vector<TagRange> GetInstances() const {
        auto tagger = FindTagger();
        return tagger ? tagger->TagRanges() : std::vector<TagRange>();
    }
    /// Those that have a part of a range, in their order. Empty ranges are found, too, and find what they lie in. A deleted
    /// range is an ArgumentNullException.
    std::vector<TagRange> GetInstances(const text::TextSnapshotRange& snapshotRange) const {
        if (snapshotRange.IsDeleted()) throw base::ArgumentNullException(u"snapshotRange");
        auto tagger = FindTagger();
        if (!tagger) return {};
        auto instances = tagger->TagRanges(snapshotRange);
        // Where one of them is empty, the tagger has those that only touch.
        std::erase_if(instances, [&](TagRange& instance) {
            text::TextRange range = instance.versionRange.Translate(snapshotRange.Snapshot()).TextRange();
            const text::TextRange& wanted = snapshotRange.TextRange();
            if (range.IsDeleted()) return true;
            if (wanted.IsZeroLength() && range.Contains(wanted.startOffset)) return false;
            if (range.IsZeroLength() && wanted.Contains(range.startOffset)) return false;
            return !range.OverlapsWith(wanted);
        });
        return instances;
    }

private:
    static Value Key() { return &base::TypeOf<TaggerClass>(); }
    Ref<TaggerClass> FindTagger() const {
        auto stored = document.Properties().template TryGetValue<Ref<text::Tagger>>(Key());
        return stored ? base::As<TaggerClass>(*stored) : nullptr;
    }

    text::CodeDocument& document;
};

/// The indicators of a document. Part of it.
class IndicatorManager {
public:
    using BookmarkIndicators = Indicators<BookmarkIndicatorTagger, BookmarkIndicatorTag>;
    using BreakpointIndicators = Indicators<BreakpointIndicatorTagger, BreakpointIndicatorTag>;
    /// At most one is expected.
    using CurrentStatementIndicators = Indicators<CurrentStatementIndicatorTagger, CurrentStatementIndicatorTag>;

    explicit IndicatorManager(text::CodeDocument& document)
        : bookmarks(document), breakpoints(document), currentStatement(document) {}
    IndicatorManager(const IndicatorManager&) = delete;

    const BookmarkIndicators& Bookmarks() const { return bookmarks; }
    const BreakpointIndicators& Breakpoints() const { return breakpoints; }
    const CurrentStatementIndicators& CurrentStatement() const { return currentStatement; }

private:
    BookmarkIndicators bookmarks;
    BreakpointIndicators breakpoints;
    CurrentStatementIndicators currentStatement;
};

}  // namespace veltramond::editor
