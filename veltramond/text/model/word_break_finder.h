#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <cstdint>

namespace veltramond::text {

class TextSnapshot;
class TextSnapshotOffset;

/// Decides where words start and end. Answers are offsets in the snapshot of the question.
class IWordBreakFinder {
    INTERFACE(IWordBreakFinder)
public:
    virtual ~IWordBreakFinder() = default;
    /// The end of the word, or of the run of blanks, at or after the offset.
    virtual int32_t FindCurrentWordEnd(const TextSnapshotOffset& snapshotOffset) const = 0;
    /// The start of the word, or of the run of blanks, that holds the character before the offset.
    virtual int32_t FindCurrentWordStart(const TextSnapshotOffset& snapshotOffset) const = 0;
    /// Where the next word starts; a line feed is a stop of its own.
    virtual int32_t FindNextWordStart(const TextSnapshotOffset& snapshotOffset) const = 0;
    virtual int32_t FindPreviousWordStart(const TextSnapshotOffset& snapshotOffset) const = 0;
};

/// The finder of the language of the text; the default one for a text without a language.
base::Ref<IWordBreakFinder> WordBreakFinderOf(const TextSnapshot& snapshot);

}  // namespace veltramond::text
