#pragma once

#include "veltramond/editboxes/mask/mask_pattern.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editboxes {

/// What a mask makes of a text.
struct MaskMatchResult {
    /// Whether the mask takes the text, or at least its beginning.
    bool isMatch = false;
    /// Only the beginning: something is missing.
    bool isPartialMatch = false;
    /// What the mask takes, in the mask's own letter case where it says so.
    std::u16string matchedText;
    /// The rest of the mask: its own characters, and the prompt character for each place that somebody has to fill.
    std::u16string promptText;
    /// Where the characters of the mask itself stand in the text with its prompts.
    std::vector<int> literalOffsets;

    std::u16string EditableText() const { return matchedText + promptText; }
};

/// A mask, ready to be held against texts.
///
/// All ways through the mask are followed at once, character by character, so that no text takes more steps than its length
/// times the size of the mask. The way that reaches furthest counts.
class MaskRegexCode {
public:
    /// A mask that would grow too large is a text::InvalidRegexPatternException.
    MaskRegexCode(const MaskNode& mask, CaseSensitivity caseSensitivity, char16_t promptChar);

    /// The prompt character stands for what is not there yet: no part of the mask takes it.
    MaskMatchResult Match(std::u16string_view text, bool createPrompts) const;

private:
    /// A place in the mask. It takes one character and leads on, or leads on to several others.
    struct Place {
        enum class Kind { End, Literal, Class, Fork };
        Kind kind = Kind::End;
        char16_t literal = 0;
        int classIndex = -1;
        int next = -1;
        std::vector<int> ways = {};
        /// A fork that somebody's text decides: whether to go on with a repetition.
        bool isRepetition = false;
        /// How many alternatives it stands in.
        int depth = 0;
        /// The fewest characters from here to the end.
        int distance = 0;
    };
    struct ClassPair {
        text::CharClass accepted;
        text::CharClass written;
    };
    /// One character on a way through the text.
    struct Step {
        int former;
        char16_t coerced;
        bool isLiteral;
    };
    /// Where one way has got to.
    struct Way {
        int place;
        int depth;
        int lastStep;
    };
    class Run;

    // Building
    int Add(Place place);
    int Build(const MaskNode& node, int next, int depth);
    void MeasureDistances();

    bool Accepts(const Place& place, char16_t unit) const;
    char16_t Coerce(const Place& place, char16_t unit) const;
    /// What still has to be written from a place on. Inside alternatives deeper than the threshold it is not sure yet which
    /// characters the mask wants.
    std::u16string CreatePrompts(int place, int threshold, int& alternationPromptLength) const;

    std::vector<Place> places;
    std::vector<ClassPair> classes;
    int start = 0;
    CaseSensitivity caseSensitivity;
    char16_t promptChar;
};

}  // namespace veltramond::editboxes
