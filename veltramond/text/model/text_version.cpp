/*
 * Keeps the chain of a document's text versions and carries offsets and ranges along it.
 * CreateNext and LinkNext build steps, each holding a successor and the operations that lead to
 * it, and publish them through the atomic next, which readers load without a lock. TranslateToNext
 * and TranslateFromNext cross one step, and Translate strings offsets through many. A step that is
 * replaced or unlinked stays with its version until that is destroyed, so the spans and pointers
 * that readers got from it hold as long as they keep the version.
 */
#include "veltramond/text/model/text_version.h"

#include "veltramond/base/chain_release.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <ranges>

namespace veltramond::text {

namespace {

// Negative keeps an offset before inserted text, the other mode puts it behind. If 3 characters at
// 5 are replaced by 5 others, offset 6 goes to 5 or to 10, and offset 9 goes to 11 in both modes.
// For a mere insertion at the offset itself, Negative stays and the other mode moves on by the
// inserted length.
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

// The mirror image: an offset within the inserted text falls to the start or the end of what was
// deleted. With the same replacement, 7 goes back to 5 or to 8, and 11 goes back to 9.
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
    // An ignored operation may be skipped only if it keeps the length, since otherwise the text
    // behind it moves all the same.
    if (operation.IsIgnoredForTranslation() && operation.LengthDelta() == 0) return;
    TextRange::AdjustForTextChangeOperation(range, operation, trackingModes);
}

}  // namespace

/// What leads from one version to the next. Most changes go through the text from top to bottom, and their undo from bottom
/// to top. Then only the operations that touch a place are looked at one by one, and the others are skipped by their sums:
/// replacing all matches in a large text would otherwise cost each range that follows it a walk over all matches.
class TextVersion::Step {
public:
    Step(base::Ref<TextVersion> nextVersion, std::span<const TextChangeOperation> changeOperations,
         std::span<const MovedText> movedTexts)
        : next(std::move(nextVersion)),
          operations(changeOperations.begin(), changeOperations.end()),
          movedTexts(movedTexts.begin(), movedTexts.end()) {
        // So few are walked one by one; deltas stays empty, which is how IsAscending knows.
        constexpr size_t FewOperations = 8;
        if (operations.size() <= FewOperations) return;
        auto overlapsPrevious = [](const auto& previous, const auto& operation) {
            return operation.StartOffset() < previous.InsertionEndOffset();
        };
        // Those that don't even touch do the same in any order.
        auto reachesPrevious = [](const auto& previous, const auto& operation) {
            return operation.DeletionEndOffset() >= previous.StartOffset();
        };
        // One overlap rules out top to bottom. Bottom to top then needs each operation to end
        // before the previous one starts, as only then do its offsets still hold in the older
        // text.
        if (std::ranges::adjacent_find(operations, overlapsPrevious) != operations.end()) {
            if (std::ranges::adjacent_find(operations, reachesPrevious) != operations.end()) return;
            isFromBottomToTop = true;
        }
        deltas.reserve(operations.size() + 1);
        deltas.push_back(0);
        for (size_t index = 0; index < operations.size(); ++index)
            deltas.push_back(deltas.back() + operations[PlaceOf(index)].LengthDelta());
    }

    /// Whether the operations are known from top to bottom.
    bool IsAscending() const { return !deltas.empty(); }
    size_t Count() const { return operations.size(); }
    /// One of the ascending operations, as if they had been applied in that order.
    TextChangeRangedOperation operator[](size_t index) const {
        TextChangeRangedOperation operation = operations[PlaceOf(index)];
        // The stored offset is that of the older text. After insertions of 2 characters at 50 and
        // then at 10, the second in ascending order is the one at 50, and it reads 52 here.
        if (isFromBottomToTop) operation.startOffset += deltas[index];
        return operation;
    }
    /// By how much the operations before this one have moved what follows them.
    int32_t DeltaBefore(size_t index) const { return deltas[index]; }

    /// The first ascending operation that ends at an offset of the older text or behind it.
    size_t FindEndingFrom(int32_t offset) const {
        return FindFirst([&](size_t index) { return (*this)[index].DeletionEndOffset() - deltas[index] >= offset; });
    }
    /// One past the last ascending operation that starts at an offset of the newer text or before it.
    size_t FindStartingAfter(int32_t offset) const {
        return FindFirst([&](size_t index) { return (*this)[index].StartOffset() > offset; });
    }

    // Shifts the range past the operations that end before it, then applies those that touch it.
    // Take insertions of one character at 50, at 110, 120 and so on to 180, and at 250. The range
    // 100 to 200 first becomes 101 to 201; the eight inside then move its end to 209 in one jump,
    // and the one at 250, by now at 259, ends the loop.
    TextRange TranslateThroughAscending(const TextRange& former, TextRangeTrackingModes trackingModes) const {
        bool isLine = HasFlag(trackingModes, TextRangeTrackingModes::LineBased);
        if (isLine && isFromBottomToTop) return TranslateLineFromBottomToTop(former, trackingModes);
        size_t index = FindEndingFrom(former.startOffset);
        TextRange range(former.startOffset + DeltaBefore(index), former.endOffset + DeltaBefore(index));
        while (index < Count() && !range.IsDeleted()) {
            const TextChangeRangedOperation operation = (*this)[index];
            if (operation.StartOffset() > range.endOffset) break;
            // Behind the start of the range only its end can be touched, unless a line is divided there.
            bool isBehindStart = operation.StartOffset() > range.startOffset && !isLine;
            // The first operation that reaches the former end. If this one already does, there is
            // nothing to jump over and it is followed by itself.
            size_t atEnd = isBehindStart ? FindEndingFrom(former.endOffset) : index;
            if (atEnd > index) {
                range.endOffset += DeltaBefore(atEnd) - DeltaBefore(index);
                index = atEnd;
            } else {
                Follow(range, operation, trackingModes);
                ++index;
            }
        }
        return range;
    }

    base::Ref<TextVersion> next;
    /// In the order in which they were applied.
    std::vector<TextChangeRangedOperation> operations;
    std::vector<MovedText> movedTexts;

private:
    /// Positions in lines hold only in the order in which the operations were applied.
    TextRange TranslateLineFromBottomToTop(TextRange range, TextRangeTrackingModes trackingModes) const {
        // Operations behind the range were applied first and don't move it. The walk starts at the
        // last one that may touch it and goes up, which is the applied order; those left above the
        // range only shift it, by their sum.
        size_t index = FindFirst([&](size_t each) { return operations[PlaceOf(each)].StartOffset() > range.endOffset; });
        for (; index > 0 && !range.IsDeleted(); --index) {
            const auto& operation = operations[PlaceOf(index - 1)];
            if (operation.DeletionEndOffset() < range.startOffset) break;
            Follow(range, operation, trackingModes);
        }
        if (range.IsDeleted()) return range;
        return {range.startOffset + DeltaBefore(index), range.endOffset + DeltaBefore(index)};
    }
    size_t PlaceOf(size_t index) const { return isFromBottomToTop ? operations.size() - 1 - index : index; }
    // Binary search, so the test must turn from false to true at most once in ascending order. If
    // it stays false the result is Count(), for which deltas has an entry too: the sum of all.
    template <class Test>
    size_t FindFirst(const Test& test) const {
        auto indices = std::views::iota(size_t(0), operations.size());
        return std::ranges::partition_point(indices, std::not_fn(test)) - indices.begin();
    }

    // The entry at an index is the summed length change of the ascending operations before it.
    // Empty when no such order is known.
    std::vector<int32_t> deltas;
    bool isFromBottomToTop = false;
};

TextVersion::TextVersion(base::Ref<DocumentLink> document, int32_t number, int32_t length)
    : link(std::move(document)), number(number), length(length) {}

TextVersion::~TextVersion() {
    // next owns its step although it is a raw pointer. The successor is taken out and released
    // separately, since letting the step drop it could nest one destructor in another for each
    // version of a long chain.
    std::unique_ptr<Step> step(next.load());
    if (step) base::ReleaseChainLink(std::move(step->next));
}

const TextVersion* TextVersion::Next() const {
    // Pairs with the exchange in LinkNext, so a step that is seen here is seen fully built.
    const Step* step = next.load(std::memory_order_acquire);
    return step ? step->next.get() : nullptr;
}

std::span<const TextChangeRangedOperation> TextVersion::Operations() const {
    const Step* step = next.load(std::memory_order_acquire);
    return step ? std::span(step->operations) : std::span<const TextChangeRangedOperation>();
}

std::span<const MovedText> TextVersion::MovedTexts() const {
    const Step* step = next.load(std::memory_order_acquire);
    return step ? std::span(step->movedTexts) : std::span<const MovedText>();
}

// The operation counts of the parts must add up to the number of operations, as LinkNext cuts them
// off from the back. One number is used up for each part.
base::Ref<TextVersion> TextVersion::CreateNext(std::span<const TextChangeOperation> operations,
                                               std::span<const TextChangePart> parts) {
    if (operations.empty()) {
        throw base::ArgumentException(u"textChange", SR::GetString(SRName::ExTextChangeRequiresOneOperation));
    }
    int32_t newLength = length;
    for (const auto& operation : operations) newLength += operation.LengthDelta();
    auto newVersion = base::Make<TextVersion>(link, NumberAfter(parts.size()), newLength);
    LinkNext(newVersion, operations, parts);
    return newVersion;
}

int32_t TextVersion::NumberAfter(size_t changeCount) const {
    // The largest number is never used, so that it can stand for "none".
    constexpr uint32_t None = std::numeric_limits<int32_t>::max();
    // Unsigned, so that passing the highest number wraps. From 2147483646, one change leads to
    // -2147483648 and two lead to -2147483647.
    uint32_t next = static_cast<uint32_t>(number) + static_cast<uint32_t>(changeCount);
    bool isPassingNone = static_cast<uint32_t>(number) < None && next >= None;
    return static_cast<int32_t>(isPassingNone ? next + 1 : next);
}

void TextVersion::LinkNext(const base::Ref<TextVersion>& newVersion, std::span<const TextChangeOperation> operations,
                           std::span<const TextChangePart> parts) {
    if (LeadsTo(*newVersion)) return;
    // From the last to the first: once this version has its successor, others may go through all of them.
    auto next = newVersion;
    for (size_t index = parts.size(); index-- > 0;) {
        auto partOperations = operations.last(parts[index].operationCount);
        operations = operations.first(operations.size() - partOperations.size());
        int32_t delta = 0;
        for (const auto& operation : partOperations) delta += operation.LengthDelta();
        // The length is worked out backwards from the version behind. If one part adds 3
        // characters and the next removes 1, starting from number 5 and length 100, the new
        // version has number 7 and length 102, and the one between gets number 6 and length 102 +
        // 1 = 103.
        auto former = index == 0 ? RefTo(this) : base::Make<TextVersion>(link, NumberAfter(index), next->length - delta);
        auto step = std::make_unique<Step>(next, partOperations, parts[index].movedTexts);
        if (Step* givenUp = former->next.exchange(step.release())) former->formerSteps.emplace_back(givenUp);
        next = former;
    }
}

void TextVersion::UnlinkNext(const TextVersion& newVersion) {
    if (LeadsTo(newVersion)) formerSteps.emplace_back(next.exchange(nullptr));
}

// Compares the version itself at the end, not its number: a change that was given up and the one
// made in its place may have the same number.
bool TextVersion::LeadsTo(const TextVersion& newVersion) const {
    const TextVersion* version = Next();
    while (version && version->IsBefore(newVersion)) version = version->Next();
    return version == &newVersion;
}

// The sign of the wrapped difference tells the order: 2147483646 minus -2147483648 wraps to -2, so
// the first comes before the second. This holds for versions less than 2^31 numbers apart.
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
    // Moved text is looked at first and returns before any operation is applied. With 10 to 20
    // moved to 50, a range from 12 to 15 goes to 52 to 55. A range that only partly lies in moved
    // text follows the operations instead.
    for (const auto& [from, to] : step->movedTexts)
        if (from.startOffset <= range.startOffset && range.endOffset <= from.endOffset)
            return {range.startOffset - from.startOffset + to, range.endOffset - from.startOffset + to};
    if (step->IsAscending()) return step->TranslateThroughAscending(range, trackingModes);
    for (const auto& operation : step->operations) Follow(range, operation, trackingModes);
    return range;
}

int32_t TextVersion::TranslateToNext(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    const Step* step = next.load(std::memory_order_acquire);
    if (!step) return offset;
    for (const auto& [from, to] : step->movedTexts)
        if (from.startOffset <= offset && offset <= from.endOffset) return offset - from.startOffset + to;
    if (!step->IsAscending()) {
        for (const auto& operation : step->operations) offset = TranslateForward(offset, operation, trackingMode);
        return offset;
    }
    size_t index = step->FindEndingFrom(offset);
    offset += step->DeltaBefore(index);
    for (; index < step->Count() && (*step)[index].StartOffset() <= offset; ++index)
        offset = TranslateForward(offset, (*step)[index], trackingMode);
    return offset;
}

int32_t TextVersion::TranslateFromNext(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    const Step* step = next.load(std::memory_order_acquire);
    if (!step) return offset;
    for (const auto& [from, to] : step->movedTexts)
        if (to <= offset && offset <= to + from.Length()) return offset - to + from.startOffset;
    if (!step->IsAscending()) {
        // The last operation is taken back first, as its offsets presume those before it.
        for (const auto& operation : std::views::reverse(step->operations))
            offset = TranslateBackward(offset, operation, trackingMode);
        return offset;
    }
    size_t index = step->FindStartingAfter(offset);
    for (; index > 0 && (*step)[index - 1].InsertionEndOffset() >= offset; --index)
        offset = TranslateBackward(offset, (*step)[index - 1], trackingMode);
    return offset - step->DeltaBefore(index);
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
    // Versions know only their successors, so the way is collected from the older one on and then
    // gone backwards.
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
