/*
 * Cuts two texts into words and keeps them as two lists, one for the opening of placeholder text
 * and one for the rest. The work is done in the constructor, and an object only comes into being
 * if the second list has at least one word.
 */
#include "veltramond/text/model/lipsum_generator.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::text {

namespace {

constexpr std::u16string_view LoremIpsumStartingWords = u"Lorem ipsum dolor sit amet consectetur adipisicing elit";
// The pieces are joined into one literal, so each but the last needs its space at the end;
// otherwise two words would run together.
constexpr std::u16string_view LoremIpsumWords =
    u"a ab accusamus accusantium ad adipisci adipisicing alias aliqua aliquam aliquid aliquip amet anim animi "
    u"aperiam architecto asperiores aspernatur assumenda at atque aut aute autem beatae blanditiis commodi "
    u"commodo consectetur consequat consequatur consequuntur corporis corrupti culpa cum cumque cupidatat "
    u"cupiditate debitis delectus deleniti deserunt dicta dignissimos distinctio do dolor dolore dolorem "
    u"doloremque dolores doloribus dolorum ducimus duis ea eaque earum eius eiusmod eligendi elit enim eos error "
    u"esse est et eum eveniet ex excepteur excepturi exercitation exercitationem expedita explicabo facere "
    u"facilis fuga fugiat fugit harum hic id illo illum impedit in incididunt incidunt inventore ipsa ipsam ipsum "
    u"irure iste itaque iure iusto labore laboriosam laboris laborum laudantium libero lorem magna magnam magni "
    u"maiores maxime minim minima minus modi molestiae molestias mollit mollitia nam natus necessitatibus nemo "
    u"neque nesciunt nihil nisi nobis non nostrud nostrum nulla numquam occaecati odio odit officia officiis "
    u"omnis optio pariatur perferendis perspiciatis placeat porro possimus praesentium proident provident quae "
    u"quaerat quam quas quasi qui quia quibusdam quidem quis quisquam quo quod quos ratione recusandae reiciendis "
    u"rem repellat repellendus reprehenderit repudiandae rerum saepe sapiente sed sequi similique sint sit soluta "
    u"sunt suscipit tempor tempora tempore temporibus tenetur totam ullam ullamco unde ut vel velit veniam "
    u"veritatis vero vitae voluptas voluptate voluptatem voluptates voluptatibus voluptatum";

// Everything else separates words: "well-known" stays whole, while "don't" becomes "don" and "t".
bool IsPartOfWord(char16_t character) {
    return base::IsLetterOrDigit(character) || character == u'_' || character == u'-';
}

// Goes from the start of one word to the start of the next, so runs of separators give no empty
// words: "a, b-c" yields "a" and "b-c". The words are copies and do not depend on the text
// afterwards.
std::vector<std::u16string> CreateWordList(std::u16string_view text) {
    std::vector<std::u16string> words;
    auto start = std::find_if(text.begin(), text.end(), IsPartOfWord);
    while (start != text.end()) {
        auto end = std::find_if_not(start, text.end(), IsPartOfWord);
        words.emplace_back(start, end);
        // After the last word this returns the end of the text, which stops the loop.
        start = std::find_if(end, text.end(), IsPartOfWord);
    }
    return words;
}

}  // namespace

LipsumGenerator::LipsumGenerator() : LipsumGenerator(LoremIpsumStartingWords, LoremIpsumWords) {}

LipsumGenerator::LipsumGenerator(std::u16string_view startingWords, std::u16string_view words)
    : startingWordList(CreateWordList(startingWords)), wordList(CreateWordList(words)) {
    // Both lists are already built here; an empty text simply gives an empty one. The starting
    // words are not checked, as they may be missing.
    if (words.empty()) throw base::ArgumentNullException(u"words");
    // Reached by a text that has characters but no word, such as "., !".
    if (wordList.empty()) throw base::ArgumentException(u"words", u"No valid words were found.");
}

}  // namespace veltramond::text
