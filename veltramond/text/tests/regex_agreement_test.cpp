// The engine against ICU's, on patterns that mean the same to both.

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/regex_analysis.h"
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_parser.h"

#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <unicode/uregex.h>
#include <vector>

namespace veltramond::text {
namespace {

/// Start and end of a match and of its groups; empty when there is none.
using Places = std::vector<int32_t>;

/// A text in runs of a few characters, so that matches cross from one into the next all the time.
class ShortRunSource final : public TextRunSource {
public:
    explicit ShortRunSource(std::u16string_view text) : text(text) {}
    int32_t Length() const override { return static_cast<int32_t>(text.size()); }
    // Rounds down to a multiple of three: offset 7 gives the run that starts at 6 and holds units
    // 6 to 8. The last run may be shorter, and at the very end it may be empty.
    TextRun RunAt(int32_t offset) override {
        int32_t start = offset / 3 * 3;
        return {text.substr(start, 3), start};
    }

private:
    // A view, so the text has to outlive the source and the matcher that reads from it.
    std::u16string_view text;
};

/// A text with the searches that both engines make in it.
class Engines {
public:
    // The parameter `text` is moved from in the initializers, so the body has to say `this->text`.
    // ICU keeps a pointer to those characters instead of copying them; the member must stay
    // unchanged while searches go on.
    Engines(std::u16string pattern, std::u16string text) : text(std::move(text)), ours(Compile(pattern)) {
        UErrorCode error = U_ZERO_ERROR;
        UParseError place;
        // With these flags `^` and `$` work at every line, and the line feed alone ends a line.
        icu.reset(uregex_open(pattern.data(), static_cast<int32_t>(pattern.size()), UREGEX_MULTILINE | UREGEX_UNIX_LINES,
                              &place, &error));
        // The limit lets a search fail that backtracks for too long, which `FindIcu` passes on as
        // nullopt.
        uregex_setTimeLimit(icu.get(), 20, &error);
        uregex_setText(icu.get(), this->text.data(), static_cast<int32_t>(this->text.size()), &error);
        // ICU calls do nothing once the error code holds a failure, so this one check covers
        // opening, limit and text.
        isKnownToIcu = U_SUCCESS(error);
    }

    bool IsKnownToIcu() const { return isKnownToIcu; }

    Places FindOurs(int32_t from) {
        ShortRunSource source(text);
        RegexMatcher matcher(source);
        auto length = static_cast<int32_t>(text.size());
        RegexMatch match = matcher.FindNext(ours, from, length, length);
        if (!match) return {};
        Places places = {match.start, match.end};
        // A group that took no part is listed as -1, -1, which is also what ICU reports for it.
        // For `(a)b` on `ab` the list is 0, 2, 0, 1.
        for (int group = 1; group <= ours.CaptureCount(); ++group) {
            RegexMatch capture = matcher.Capture(group);
            places.insert(places.end(), {capture.start, capture.end});
        }
        return places;
    }

    /// Nothing when ICU gives up.
    std::optional<Places> FindIcu(int32_t from) {
        UErrorCode error = U_ZERO_ERROR;
        bool isFound = uregex_find(icu.get(), from, &error);
        // Giving up must stay apart from finding nothing: the first is nullopt, the second an
        // empty list that our engine has to confirm.
        if (U_FAILURE(error)) return std::nullopt;
        if (!isFound) return Places();
        Places places;
        for (int group = 0; group <= ours.CaptureCount(); ++group) {
            places.push_back(uregex_start(icu.get(), group, &error));
            places.push_back(uregex_end(icu.get(), group, &error));
        }
        return places;
    }

private:
    static RegexCode Compile(const std::u16string& pattern) {
        return RegexCode(RegexParser::ParseSearch(pattern, CaseSensitivity::Sensitive));
    }

    struct Close {
        void operator()(URegularExpression* expression) const { uregex_close(expression); }
    };
    std::u16string text;
    RegexCode ours;
    std::unique_ptr<URegularExpression, Close> icu;
    bool isKnownToIcu = false;
};

void ExpectAgreement(const std::u16string& pattern, const std::u16string& text) {
    Engines engines(pattern, text);
    // A pattern that ICU refuses is passed over, since there is nothing to compare it with.
    if (!engines.IsKnownToIcu()) return;
    // Includes the offset behind the last character, where an empty match is still possible.
    for (int32_t from = 0; from <= static_cast<int32_t>(text.size()); ++from) {
        // Behind a high surrogate the search would begin in the middle of a character. With a pair
        // at 3 and 4, offset 4 is left out.
        if (from > 0 && base::IsHighSurrogate(text[from - 1])) continue;
        std::optional<Places> expected = engines.FindIcu(from);
        // Leaves the whole text, not just this offset, as the next ones would probably use up the
        // limit again.
        if (!expected) return;
        ASSERT_EQ(engines.FindOurs(from), *expected)
            << base::ToUtf8(pattern) << " from " << from << " of " << base::ToUtf8(text);
    }
}

/// Where a pass reads nothing, ICU stops only loops without counts.
bool HasCountedEmptyPasses(const RegexNode& node) {
    // `{2}`, `{2,}` and `{0,3}` count, while `*`, `+` and `?` do not. So `(a?){2,}` is reported
    // but `(a?)*` is not, and the recursion below finds such a loop at any depth.
    bool isCounted = node.Minimum() > 1 || (node.Maximum() > 1 && node.Maximum() != RegexNode::Unbounded);
    if (node.GetKind() == RegexNode::Kind::Quantifier && isCounted && CanMatchEmpty(node.Child())) return true;
    return std::any_of(node.Children().begin(), node.Children().end(), HasCountedEmptyPasses);
}

/// Writes patterns at random.
class PatternWriter {
public:
    explicit PatternWriter(uint32_t seed) : random(seed) {}

    std::u16string Text() {
        std::u16string result;
        // The two emoji share their high surrogate and differ in the low one, so comparing half a
        // character is not enough. Few different letters, with a and b listed twice, make matches
        // frequent.
        static const std::u16string characters[] = {u"a", u"a", u"b", u"b", u"c", u"\n", u"\U0001F600", u"\U0001F601"};
        // Nine texts in ten get fewer than 12 characters before the closing b, the tenth up to 99.
        for (int length = Below(Below(10) ? 12 : 100); length > 0; --length) result += characters[Below(8)];
        return result + u"b";
    }

    std::u16string Alternatives(int depth) {
        std::u16string result = Sequence(depth);
        // Below(3) / 2 is 0, 0 or 1, so one time in three there is a second alternative.
        for (int more = Below(3) / 2; more > 0; --more) result += u"|" + Sequence(depth);
        return result;
    }

private:
    int Below(int limit) { return static_cast<int>(random() % limit); }

    std::u16string Sequence(int depth) {
        std::u16string result;
        for (int items = 1 + Below(3); items > 0; --items) result += Item(depth);
        return result;
    }

    // Each look-ahead or group passes on a depth smaller by one, and at depth 0 neither is
    // written, so the recursion ends. The limits given to `Below` must match the sizes of the
    // three tables.
    std::u16string Item(int depth) {
        static const std::u16string simple[] = {u"a",  u"b", u"c", u".",          u"[ab]",          u"[^a]",         u"\\n",
                                                u"ab", u"a", u"b", u"\U0001F600", u"[a\U0001F600]", u"[^\U0001F600]"};
        static const std::u16string places[] = {u"^", u"$", u"(?<=a)", u"(?<!b)", u"(?<=ab)", u"(?<!a|bc)"};
        static const std::u16string counts[] = {u"", u"", u"", u"*", u"+", u"?", u"{2}", u"{1,2}", u"{2,}", u"{0,3}"};
        int kind = Below(10);
        // Anchors, look-behinds and look-aheads return here without a count; groups and simple
        // items go on to get one.
        if (kind == 0) return places[Below(6)];
        if (kind == 1 && depth > 0) return (Below(2) ? u"(?=" : u"(?!") + Alternatives(depth - 1) + u")";
        std::u16string item = kind < 5 && depth > 0 ? u"(" + Alternatives(depth - 1) + u")" : simple[Below(13)];
        return item + counts[Below(10)];
    }

    std::mt19937 random;
};

TEST(RegexAgreement, EverydayPatterns) {
    // Besides code and markup the text holds combining marks and characters outside the basic
    // plane, so that classes and word boundaries are tried on more than ASCII.
    const std::u16string text =
        u"x = \"a \\\" b\"; /* one ** two */ if (count >= 10) return 0x1F + 3.25e-7; // 2024-12-31\n"
        u"  <a href='me@host.org'>caf\u00E9</a>\tfoo_bar fooBar\n\nlast "
        u"re\u0301sume\u0301 \u0939\u093F\u0928\u094D\u0926\u0940 \U00020BB7\u91CE \U0001F600!";
    for (std::u16string_view pattern : {
             u"[A-Za-z_]\\w*",
             u"\\\"([^\\\"\\\\]|\\\\.)*\\\"",
             u"/\\*([^*]|\\*+[^*/])*\\*+/",
             u"(\\d+)-(\\d+)-(\\d+)",
             u"0[xX][0-9a-fA-F]+|\\d+(\\.\\d*)?([eE][+\\-]?\\d+)?",
             u"([\\w.]+)@(\\w+(\\.\\w+)+)",
             u"<(\\w+)[^>]*>.*</",
             u"(if|return|for)(?!\\w)",
             u"^\\s*$",
             u"(?<=foo)(_|[A-Z])\\p{L}+",
             u"\\p{Ll}[\\u0080-\\uFFFF]|\\S+\\z",
             u".+$",
             u"\\b\\w+\\b",
             u"(?<!\\w)\\w(?!\\w)|\\W{2,}",
             u"([^\\W\\d]|_)+",
         })
        ExpectAgreement(std::u16string(pattern), text);
}

TEST(RegexAgreement, RandomPatterns) {
    auto seed = std::random_device()();
    SCOPED_TRACE("seed " + std::to_string(seed));
    PatternWriter writer(seed);
    // The assertion in `ExpectAgreement` leaves that function alone, so the loop has to look for a
    // failure itself.
    for (int count = 0; count < 5000 && !testing::Test::HasFailure(); ++count) {
        std::u16string pattern = writer.Alternatives(3);
        // For a skipped pattern no text is drawn. The choice depends on the pattern alone, so one
        // seed still gives the same sequence.
        if (!HasCountedEmptyPasses(RegexParser::ParseSearch(pattern, CaseSensitivity::Sensitive)))
            ExpectAgreement(pattern, writer.Text());
    }
}

}  // namespace
}  // namespace veltramond::text
