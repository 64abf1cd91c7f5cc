#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

/// The words that placeholder text is made of.
class LipsumGenerator {
public:
    /// The usual ones.
    LipsumGenerator();
    /// Takes the words out of two texts: those that the placeholder text starts with, of which there may be none, and those
    /// that follow. Without any of the latter it is an ArgumentException.
    LipsumGenerator(std::u16string_view startingWords, std::u16string_view words);

    const std::vector<std::u16string>& StartingWordList() const { return startingWordList; }
    const std::vector<std::u16string>& WordList() const { return wordList; }

private:
    std::vector<std::u16string> startingWordList;
    std::vector<std::u16string> wordList;
};

}  // namespace veltramond::text
