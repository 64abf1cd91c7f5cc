#pragma once

#include "veltramond/base/type.h"

#include <cstdint>
#include <optional>
#include <string_view>

namespace veltramond::text {

/// Counts of a text, and what they say of how it reads.
struct TextStatistics {
    TextStatistics() = default;
    explicit TextStatistics(std::u16string_view text);

    int32_t characters = 0;
    int32_t whitespaceCharacters = 0;
    /// A to Z, in either case.
    int32_t letters = 0;
    int32_t vowels = 0;
    int32_t lines = 0;
    int32_t whitespaceLines = 0;
    int32_t words = 0;
    int32_t syllables = 0;
    int32_t sentences = 0;

    int32_t NonWhitespaceCharacters() const { return characters - whitespaceCharacters; }
    int32_t NonWhitespaceLines() const { return lines - whitespaceLines; }
    int32_t Consonants() const { return letters - vowels; }
    double AverageLettersPerWord() const { return Ratio(letters, words); }
    double AverageSyllablesPerWord() const { return Ratio(syllables, words); }
    double AverageWordsPerSentence() const { return Ratio(words, sentences); }
    /// From 0, hard to read, to 100.
    double FleschReadingEaseScore() const;
    /// The years of school that it takes to read the text.
    double FleschKincaidGradeLevel() const;

    static int32_t CountSyllables(std::u16string_view word);

private:
    static double Ratio(int32_t dividend, int32_t divisor) { return double(dividend) / (divisor == 0 ? 1 : divisor); }
};

/// A service with which a language counts in its own way.
class ITextStatisticsFactory {
    INTERFACE(ITextStatisticsFactory)
public:
    virtual ~ITextStatisticsFactory() = default;
    /// Nothing when the usual way will do.
    virtual std::optional<TextStatistics> CreateTextStatistics(std::u16string_view text) const = 0;
};

}  // namespace veltramond::text
