/*
 * Counts a text in one pass and derives readability scores from the counts. The constructor fills
 * the counts and hands each word it closes to CountSyllables; the scores are worked out from the
 * averages on each call. An average whose divisor is 0 is its dividend, so a text without sentence
 * marks reads as one sentence.
 */
#include "veltramond/text/model/text_statistics.h"

#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::text {

namespace {

bool IsAsciiLetter(char16_t character) {
    return (character >= u'A' && character <= u'Z') || (character >= u'a' && character <= u'z');
}

bool IsVowel(char16_t character) {
    return character < 128 && std::u16string_view(u"AEIOUYaeiouy").find(character) != std::u16string_view::npos;
}

bool IsWordCharacter(char16_t character) {
    switch (base::CategoryOf(character)) {
        case base::UnicodeCategory::DecimalDigitNumber:
        case base::UnicodeCategory::NonSpacingMark:
        case base::UnicodeCategory::SpacingCombiningMark:
        case base::UnicodeCategory::EnclosingMark:
        case base::UnicodeCategory::ConnectorPunctuation:
            return true;
        default:
            return character == u'\'' || base::IsLetter(character);
    }
}

bool EndsWith(std::u16string_view word, std::u16string_view ending) {
    return word.size() >= ending.size() && base::EqualsIgnoreCase(word.substr(word.size() - ending.size()), ending);
}

}  // namespace

TextStatistics::TextStatistics(std::u16string_view text) : characters(static_cast<int32_t>(text.size())), lines(1) {
    bool isLineBlank = true;
    size_t wordStart = 0;
    for (size_t index = 0; index <= text.size(); ++index) {
        bool isAtEnd = index == text.size();
        // A line feed is imagined behind the text, which closes the last word and the last line.
        // Empty text thus has one line, a blank one, and no words.
        char16_t character = isAtEnd ? u'\n' : text[index];
        if (isAtEnd || !IsWordCharacter(character)) {
            // Nothing lies between two neighbouring separators, so "a, b" has two words.
            if (index > wordStart) {
                ++words;
                syllables += CountSyllables(text.substr(wordStart, index - wordStart));
            }
            wordStart = index + 1;
        }
        if (character == u'\n') {
            if (isLineBlank) ++whitespaceLines;
            isLineBlank = true;
        } else if (!base::IsWhiteSpace(character)) {
            isLineBlank = false;
        }
        // The imagined character must not enter the counts below, or there would be one line too
        // many.
        if (isAtEnd) break;
        if (character == u'\n') ++lines;
        if (base::IsWhiteSpace(character)) ++whitespaceCharacters;
        if (IsAsciiLetter(character)) ++letters;
        if (IsVowel(character)) ++vowels;
        if (std::u16string_view(u".!?:;").find(character) != std::u16string_view::npos) ++sentences;
    }
}

int32_t TextStatistics::CountSyllables(std::u16string_view word) {
    // Beyond this return a word has at least four characters, which keeps the look-back by two and
    // three below within it.
    if (word.size() <= 3) return 1;
    int32_t count = 0;
    bool isInVowels = false;
    for (size_t index = 0; index < word.size(); ++index) {
        bool isVowel = IsVowel(word[index]);
        if (isVowel && !isInVowels && (index + 1 == word.size() || word[index + 1] != u'\'')) ++count;
        isInVowels = isVowel;
    }
    // A silent ending gives back the vowel counted for it: "make" falls from 2 to 1, while "table"
    // keeps its 2 and "tree" its 1.
    if (EndsWith(word, u"E") && !EndsWith(word, u"LE") && !IsVowel(word[word.size() - 2])) --count;
    if ((EndsWith(word, u"ES") || EndsWith(word, u"ED")) && !IsVowel(word[word.size() - 3])) --count;
    return count;
}

double TextStatistics::FleschReadingEaseScore() const {
    double score = 206.835f - 1.015f * AverageWordsPerSentence() - 84.6f * AverageSyllablesPerWord();
    // Without words both averages are 0, and the raw 206.835 is cut to 100.
    return std::clamp(score, 0.0, 100.0);
}

double TextStatistics::FleschKincaidGradeLevel() const {
    return std::max(0.0, 0.39f * AverageWordsPerSentence() + 11.8f * AverageSyllablesPerWord() - 15.59f);
}

}  // namespace veltramond::text
