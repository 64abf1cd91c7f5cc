#include "veltramond/text/model/text_version.h"

#include "veltramond/base/chain_release.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <limits>

namespace veltramond::text {

namespace {

int32_t TranslateForward(int32_t offset, const TextChangeRangedOperation& operation, TextOffsetTrackingMode trackingMode) {
    if (trackingMode == TextOffsetTrackingMode::Negative) {
        if (operation.StartOffset() >= offset) return offset;
        if (operation.DeletionEndOffset() >= offset) return operation.StartOffset();
    } else {
        if (operation.StartOffset() > offset) return offset;
        if (operation.DeletionEndOffset() > offset) return operation.InsertionEndOffset();
    }
    return offset + operation.LengthDelta();
}

int32_t TranslateBackward(int32_t offset, const TextChangeRangedOperation& operation, TextOffsetTrackingMode trackingMode) {
    if (trackingMode == TextOffsetTrackingMode::Negative) {
        if (offset <= operation.StartOffset()) return offset;
        if (offset <= operation.InsertionEndOffset()) return operation.StartOffset();
    } else {
        if (offset < operation.StartOffset()) return offset;
        if (offset < operation.InsertionEndOffset()) return operation.DeletionEndOffset();
    }
    return offset - operation.LengthDelta();
}

void Follow(TextRange& range, const TextChangeRangedOperation& operation, TextRangeTrackingModes trackingModes) {
    if (operation.IsIgnoredForTranslation() && operation.LengthDelta() == 0) return;
    TextRange::AdjustForTextChangeOperation(range, operation, trackingModes);
}

}  // namespace

/// What leads from one version to the next. Most changes go through the text from top to bottom. Then only the operations
/// that touch a place are looked at one by one, and the others are skipped by their sums: replacing all matches in a large
/// text would otherwise cost each range that follows it a walk over all matches.
class TextVersion::Step {
public:
    Step(base::Ref<TextVersion> nextVersion, std::span<const TextChangeOperation> changeOperations)
        : next(std::move(nextVersion)), operations(changeOperations.begin(), changeOperations.end()) {
        constexpr size_t FewOperations = 8;
        if (operations.size() <= FewOperations) return;
        auto overlapsPrevious = [](const auto& previous, const auto& operation) {
            return operation.StartOffset() < previous.InsertionEndOffset();
        };
        if (std::adjacent_find(operations.begin(), operations.end(), overlapsPrevious) != operations.end()) return;
        deltas.reserve(operations.size() + 1);
        deltas.push_back(0);
        for (const auto& operation : operations) deltas.push_back(deltas.back() + operation.LengthDelta());
    }

    bool IsAscending() const { return !deltas.empty(); }
    /// By how much the operations before this one have moved what follows them.
    int32_t DeltaBefore(size_t index) const { return deltas[index]; }

    /// The first ascending operation that ends at an offset of the older text or behind it.
    size_t FindEndingFrom(int32_t offset) const {
        auto endsBefore = [this](const TextChangeRangedOperation& operation, int32_t place) {
            return operation.DeletionEndOffset() - deltas[&operation - operations.data()] < place;
        };
        return std::lower_bound(operations.begin(), operations.end(), offset, endsBefore) - operations.begin();
    }
    /// One past the last ascending operation that starts at an offset of the newer text or before it.
    size_t FindStartingAfter(int32_t offset) const {
        auto startsAfter = [](int32_t place, const TextChangeRangedOperation& operation) {
            return place < operation.StartOffset();
        };
        return std::upper_bound(operations.begin(), operations.end(), offset, startsAfter) - operations.begin();
    }

    TextRange TranslateThroughAscending(const TextRange& former, TextRangeTrackingModes trackingModes) const {
        size_t index = FindEndingFrom(former.startOffset);
        TextRange range(former.startOffset + DeltaBefore(index), former.endOffset + DeltaBefore(index));
        while (index < operations.size() && !range.IsDeleted() && operations[index].StartOffset() <= range.endOffset) {
            // Behind the start of the range only its end can be touched.
            bool isBehindStart = operations[index].StartOffset() > range.startOffset;
            size_t atEnd = isBehindStart ? FindEndingFrom(former.endOffset) : index;
            if (atEnd > index) {
                range.endOffset += DeltaBefore(atEnd) - DeltaBefore(index);
                index = atEnd;
            } else {
                Follow(range, operations[index++], trackingModes);
            }
        }
        return range;
    }

    base::Ref<TextVersion> next;
    std::vector<TextChangeRangedOperation> operations;

private:
    std::vector<int32_t> deltas;
};

TextVersion::TextVersion(base::Ref<DocumentLink> document, int32_t number, int32_t length)
    : link(std::move(document)), number(number), length(length) {}

TextVersion::~TextVersion() {
    std::unique_ptr<Step> step(next.load());
    if (step) base::ReleaseChainLink(std::move(step->next));
}

const TextVersion* TextVersion::Next() const {
    const Step* step = next.load(std::memory_order_acquire);
    return step ? step->next.get() : nullptr;
}

std::span<const TextChangeRangedOperation> TextVersion::Operations() const {
    const Step* step = next.load(std::memory_order_acquire);
    return step ? std::span(step->operations) : std::span<const TextChangeRangedOperation>();
}

base::Ref<TextVersion> TextVersion::CreateNext(std::span<const TextChangeOperation> operations) {
    if (operations.empty()) {
        throw base::ArgumentException(u"textChange", SR::GetString(SRName::ExTextChangeRequiresOneOperation));
    }
    int32_t nextLength = length;
    for (const auto& operation : operations) nextLength += operation.LengthDelta();
    // The largest number is never used, so that it can stand for "none".
    constexpr int32_t LastNumber = std::numeric_limits<int32_t>::max() - 1;
    int32_t nextNumber = number >= LastNumber ? std::numeric_limits<int32_t>::min() : number + 1;
    auto nextVersion = base::Make<TextVersion>(link, nextNumber, nextLength);
    LinkNext(nextVersion, operations);
    return nextVersion;
}

void TextVersion::LinkNext(const base::Ref<TextVersion>& nextVersion, std::span<const TextChangeOperation> operations) {
    if (Next() == nextVersion.get()) return;
    auto step = std::make_unique<Step>(nextVersion, operations);
    if (Step* former = next.exchange(step.release())) formerSteps.emplace_back(former);
}

void TextVersion::UnlinkNext(const TextVersion& nextVersion) {
    if (Next() == &nextVersion) formerSteps.emplace_back(next.exchange(nullptr));
}

bool TextVersion::IsBefore(const TextVersion& other) const {
    // Numbers start again at the lowest after the highest one.
    return static_cast<int32_t>(static_cast<uint32_t>(number) - static_cast<uint32_t>(other.number)) < 0;
}

void TextVersion::CheckSameDocument(const TextVersion& other) const {
    if (!IsOfSameDocument(other)) {
        throw base::ArgumentException(u"toVersion", SR::GetString(SRName::ExTextVersionDocumentMismatch));
    }
}

TextRange TextVersion::TranslateToNext(TextRange range, TextRangeTrackingModes trackingModes) const {
    const Step* step = next.load(std::memory_order_acquire);
    if (!step) return range;
    if (step->IsAscending()) return step->TranslateThroughAscending(range, trackingModes);
    for (const auto& operation : step->operations) Follow(range, operation, trackingModes);
    return range;
}

int32_t TextVersion::TranslateToNext(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    const Step* step = next.load(std::memory_order_acquire);
    if (!step) return offset;
    size_t index = 0;
    if (step->IsAscending()) {
        index = step->FindEndingFrom(offset);
        offset += step->DeltaBefore(index);
    }
    for (; index < step->operations.size(); ++index) {
        const auto& operation = step->operations[index];
        if (step->IsAscending() && operation.StartOffset() > offset) break;
        offset = TranslateForward(offset, operation, trackingMode);
    }
    return offset;
}

int32_t TextVersion::TranslateFromNext(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    const Step* step = next.load(std::memory_order_acquire);
    if (!step) return offset;
    size_t index = step->IsAscending() ? step->FindStartingAfter(offset) : step->operations.size();
    while (index > 0) {
        const auto& operation = step->operations[index - 1];
        if (step->IsAscending() && operation.InsertionEndOffset() < offset) return offset - step->DeltaBefore(index);
        offset = TranslateBackward(offset, operation, trackingMode);
        --index;
    }
    return offset;
}

int32_t TextVersion::Translate(const TextVersion& fromVersion, const TextVersion& toVersion, int32_t offset,
                               TextOffsetTrackingMode trackingMode) {
    fromVersion.CheckSameDocument(toVersion);
    if (!toVersion.IsBefore(fromVersion)) {
        for (const TextVersion* version = &fromVersion; version && version != &toVersion; version = version->Next()) {
            offset = version->TranslateToNext(offset, trackingMode);
        }
        return offset;
    }
    std::vector<const TextVersion*> versions;
    for (const TextVersion* version = &toVersion; version && version != &fromVersion; version = version->Next()) {
        versions.push_back(version);
    }
    for (auto version = versions.rbegin(); version != versions.rend(); ++version) {
        offset = (*version)->TranslateFromNext(offset, trackingMode);
    }
    return offset;
}

TextVersionRange TextVersion::CreateRange(const TextRange& textRange, TextRangeTrackingModes trackingModes) const {
    return {RefTo(this), textRange, trackingModes};
}

std::u16string TextVersion::ToString() const {
    return u"TextVersion[" + base::ToText(number) + u"]";
}

}  // namespace veltramond::text
