#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/lexing/regex/char_class.h"
#include "veltramond/text/model/word_break_finder.h"

namespace veltramond::text {

/// The finder that every language starts with. A word is a run of letters, digits and additional characters, a single
/// standalone character or symbol, or a run of anything else that is no blank.
class DefaultWordBreakFinder : public base::Object, public IWordBreakFinder {
    CLASS(DefaultWordBreakFinder, base::Object)
public:
    /// The underscore.
    static CharClass DefaultWordContainsAdditionalCharacters();
    /// Brackets, quotation marks and punctuation.
    static CharClass DefaultWordStandaloneCharacters();

    /// What belongs to words besides letters and digits.
    const CharClass& WordContainsAdditionalCharacters() const { return additionalCharacters; }
    void SetWordContainsAdditionalCharacters(CharClass value) { additionalCharacters = std::move(value); }
    /// What always is a word of its own.
    const CharClass& WordStandaloneCharacters() const { return standaloneCharacters; }
    void SetWordStandaloneCharacters(CharClass value) { standaloneCharacters = std::move(value); }

    int32_t FindCurrentWordEnd(const TextSnapshotOffset& snapshotOffset) const override;
    int32_t FindCurrentWordStart(const TextSnapshotOffset& snapshotOffset) const override;
    int32_t FindNextWordStart(const TextSnapshotOffset& snapshotOffset) const override;
    int32_t FindPreviousWordStart(const TextSnapshotOffset& snapshotOffset) const override;

private:
    CharClass additionalCharacters = DefaultWordContainsAdditionalCharacters();
    CharClass standaloneCharacters = DefaultWordStandaloneCharacters();
};

}  // namespace veltramond::text
