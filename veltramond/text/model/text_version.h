#pragma once

#include "veltramond/base/type.h"
#include "veltramond/text/model/text_change_operation.h"
#include "veltramond/text/model/text_version_range.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace veltramond::text {

class TextDocument;

/// What all versions of a document know of it. It outlives the document, so that old snapshots stay usable.
struct DocumentLink {
    base::WeakRef<TextDocument> document;
    std::atomic<int32_t> tabSize = 4;
};

/// One state of a document's text, without the text. Each version keeps its successor, so whoever keeps one can follow a
/// range from there to the newest; none keeps the document. Any thread may read it.
class TextVersion final : public base::Object {
    CLASS(TextVersion, base::Object)
public:
    TextVersion(base::Ref<DocumentLink> document, int32_t number, int32_t length);
    ~TextVersion() override;

    /// Null when the document is gone.
    base::Ref<TextDocument> Document() const { return link->document.lock(); }
    int32_t TabSize() const { return link->tabSize; }
    int32_t Number() const { return number; }
    int32_t Length() const { return length; }

    /// The version that came after this one; null for the newest. Undoing or redoing merged changes passes through versions
    /// that no snapshot has.
    const TextVersion* Next() const;
    /// What led to it, in the order in which it was applied. Empty for the newest.
    std::span<const TextChangeRangedOperation> Operations() const;
    std::span<const MovedText> MovedTexts() const;

    // Translating. TextRange, TextSnapshotOffset and their relatives do this on top of it.
    bool IsBefore(const TextVersion& other) const;
    bool IsOfSameDocument(const TextVersion& other) const { return link == other.link; }
    /// Versions of two documents are an ArgumentException.
    void CheckSameDocument(const TextVersion& other) const;
    /// The place in the next version.
    TextRange TranslateToNext(TextRange textRange, TextRangeTrackingModes trackingModes) const;
    int32_t TranslateToNext(int32_t offset, TextOffsetTrackingMode trackingMode) const;
    /// The place in this version of an offset of the next one.
    int32_t TranslateFromNext(int32_t offset, TextOffsetTrackingMode trackingMode) const;
    /// The place of an offset in any other version.
    static int32_t Translate(const TextVersion& fromVersion, const TextVersion& toVersion, int32_t offset,
                             TextOffsetTrackingMode trackingMode);

    /// A range that follows the text from here on.
    TextVersionRange CreateRange(const TextRange& textRange,
                                 TextRangeTrackingModes trackingModes = TextRangeTrackingModes::Default) const;
    TextVersionRange CreateRange(int32_t startOffset, int32_t length, TextRangeTrackingModes trackingModes) const {
        return CreateRange({startOffset, startOffset + length}, trackingModes);
    }

    std::u16string ToString() const;

private:
    friend class TextDocument;
    class Step;

    // The document links versions, under its lock.
    base::Ref<TextVersion> CreateNext(std::span<const TextChangeOperation> operations,
                                      std::span<const TextChangePart> parts);
    /// Each part leads to a version of its own, so that who follows them needs to know nothing of merged changes. Does
    /// nothing when that version comes next already. Another one, whose change was given up, makes place.
    void LinkNext(const base::Ref<TextVersion>& newVersion, std::span<const TextChangeOperation> operations,
                  std::span<const TextChangePart> parts);
    void UnlinkNext(const TextVersion& newVersion);
    bool LeadsTo(const TextVersion& newVersion) const;
    int32_t NumberAfter(size_t changeCount) const;

    base::Ref<DocumentLink> link;
    int32_t number;
    int32_t length;
    std::atomic<Step*> next = nullptr;
    /// Steps to versions that were given up. Other threads may still look at them.
    std::vector<std::unique_ptr<Step>> formerSteps;
};

}  // namespace veltramond::text
