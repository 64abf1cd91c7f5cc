/*
 * Turns the text of a pattern into a RegexNode tree in one pass, without recursion for nested
 * groups. Parse takes characters from the reader and handles brackets and bars itself; the rest
 * goes to ReadItem, whose helpers each return one node. AddItem then looks for a quantifier and
 * puts the node into the innermost open group, and CloseGroup folds a group into a node for the
 * one around it. One flag separates the dialect of language definitions from that of searches.
 * Text that cannot be read ends in an InvalidRegexPatternException. The helpers at the end escape
 * literal text for patterns and replacements.
 */
#include "veltramond/text/lexing/regex/regex_parser.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/pattern_reader.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <array>
#include <optional>

namespace veltramond::text {
namespace {

using base::UnicodeCategory;
using Kind = RegexNode::Kind;

[[noreturn]] void Fail(SRName message) {
    throw InvalidRegexPatternException(SR::GetString(message));
}

/// All white space, as \s means it outside brackets.
CharClass AnyWhitespace() {
    CharClass result =
        CharClass::OfCategories(MaskOf(UnicodeCategory::SpaceSeparator) | MaskOf(UnicodeCategory::LineSeparator) |
                                MaskOf(UnicodeCategory::ParagraphSeparator));
    // Tab to carriage return, and U+0085 below, are control characters in Unicode, so the
    // separator categories do not cover them.
    result.Add(u'\t', u'\r');
    result.Add(u'\x85');
    return result;
}

/// White space that ends no line.
CharClass InlineWhitespace() {
    CharClass result = CharClass::OfCategories(MaskOf(UnicodeCategory::SpaceSeparator));
    result.AddRange(CharClass(u"\t\v\f\x85"));
    return result;
}

struct BuiltInMacro {
    std::u16string_view name;
    // A function, so that a class is only built when a pattern names it.
    CharClass (*make)();
};
constexpr std::array<BuiltInMacro, 8> BuiltInMacros = {{
    {u"All", CharClass::All},
    {u"Alpha", CharClass::Alpha},
    {u"Digit", CharClass::Digit},
    {u"HexDigit", CharClass::HexDigit},
    {u"Whitespace", InlineWhitespace},
    {u"LineTerminator", CharClass::LineTerminator},
    {u"LineTerminatorWhitespace", AnyWhitespace},
    {u"Word", CharClass::Word},
}};

/// The class that {Digit}, {NonDigit} or {DigitMacro} stands for.
std::optional<CharClass> FindBuiltInMacro(std::u16string_view key) {
    if (key.ends_with(u"Macro")) key.remove_suffix(5);
    // Tested before the prefix, because None also begins with Non and would leave just "e".
    if (key == u"None") return CharClass::None();
    bool isNegated = key.starts_with(u"Non");
    if (isNegated) key.remove_prefix(3);
    for (const BuiltInMacro& macro : BuiltInMacros) {
        // NonDigitMacro has been cut down to Digit by now and gives the complement of that class.
        // NonAll is refused, so it ends as an unknown key; None is the name for that set.
        if (macro.name == key && !(isNegated && key == u"All")) return isNegated ? macro.make().Complement() : macro.make();
    }
    return std::nullopt;
}

/// Reads one pattern. Groups that are still open wait on a stack, so a pattern may nest as deep as trees may be high.
class Parser {
public:
    Parser(std::u16string_view pattern, CaseSensitivity caseSensitivity, bool allowCapturing, const IRegexMacroMap* macros)
        : reader(pattern), caseSensitivity(caseSensitivity), allowCapturing(allowCapturing), macros(macros) {}

    RegexNode Parse();

private:
    /// A group whose closing bracket is yet to come; the first one is the pattern itself.
    struct Group {
        // A group that only brackets its content keeps this kind and gets no node of its own in
        // CloseGroup.
        Kind kind = Kind::Concatenation;
        int32_t number = 0;
        // The branches that a bar has already ended; the items below belong to the branch still
        // being read.
        std::vector<RegexNode> alternatives;
        std::vector<RegexNode> items;
    };

    void ReadItem(PatternReader::Character character);
    void OpenGroup();
    void OpenLookBehind();
    void SkipComment();
    void PushGroup(Kind kind, int32_t number = 0);
    void EndAlternative();
    RegexNode CloseGroup();
    void AddItem(RegexNode item);
    RegexNode ReadQuantifier(RegexNode item);
    RegexNode ReadRange(RegexNode item);
    /// Who searches is told. In a language, such a range is empty.
    void CheckOrder(int64_t first, int64_t last) const {
        // Definitions pass through here without an error, so code after a call must cope with a
        // last value below the first.
        if (allowCapturing && last < first) Fail(SRName::ExRegexParserBackwardRange);
    }

    RegexNode Literal(char16_t unit) const { return RegexNode::Text({unit}, caseSensitivity); }
    RegexNode ReadEscape(char16_t unit);
    RegexNode ReadLiteral(char16_t unit);
    RegexNode ReadQuotedText();
    RegexNode ReadMacro();
    RegexNode ReadCharClass();
    bool AddNamedSet(CharClass& set, char16_t letter);
    void AddCharacters(CharClass& set, char32_t first);
    char32_t CompletePair(char16_t first);
    CharClass WordCharacters() const { return allowCapturing ? CharClass::WholeWord() : CharClass::Word(); }
    CategoryMask ReadCategories();

    PatternReader reader;
    CaseSensitivity caseSensitivity;
    // True for searches, false for language definitions. Besides the numbering of groups it
    // decides whether an opening brace is a literal or a macro, which class \w means, whether
    // brackets join surrogate pairs, and whether ranges in the wrong order are errors.
    bool allowCapturing;
    const IRegexMacroMap* macros;
    // The number given out last. Groups are numbered by their opening brackets: in ((a)b) the
    // outer one is 1 and the inner one 2.
    int32_t groupCount = 0;
    // Holds at least the pattern's own group from the start of Parse until its last CloseGroup, so
    // back() is valid throughout.
    std::vector<Group> groups;
};

RegexNode Parser::Parse() {
    groups.emplace_back();
    while (!reader.IsAtEnd()) {
        PatternReader::Character character = reader.Read();
        // A character that was escaped or written as a code is never syntax here, so \( opens no
        // group.
        if (character.spelling != PatternReader::Spelling::Plain) {
            ReadItem(character);
            continue;
        }
        switch (character.unit) {
            // Plain white space between items only lays out the pattern. To be matched it must be
            // escaped, quoted or put in brackets.
            case u' ':
            case u'\t':
            case u'\n':
            case u'\r':
                break;
            case u'(':
                OpenGroup();
                break;
            case u'|':
                if (groups.back().items.empty()) Fail(SRName::ExRegexParserNoLeftExpressionForBarOperand);
                EndAlternative();
                break;
            case u')':
                // One that closes nothing ends the pattern.
                if (groups.size() == 1) return CloseGroup();
                // CloseGroup has popped the group before AddItem runs, so the node lands in the
                // group around it, together with a quantifier after the bracket.
                AddItem(CloseGroup());
                break;
            default:
                ReadItem(character);
        }
    }
    // Groups left open are closed by the end of the pattern: (a(b reads as (a(b)). Nothing can
    // follow them, so no quantifier is looked for.
    while (groups.size() > 1) {
        RegexNode group = CloseGroup();
        groups.back().items.push_back(std::move(group));
    }
    return CloseGroup();
}

void Parser::ReadItem(PatternReader::Character character) {
    // A code stands for the character itself, even for a letter that would name a class after a
    // backslash.
    if (character.spelling == PatternReader::Spelling::Code) return AddItem(Literal(character.unit));
    if (character.spelling == PatternReader::Spelling::Escaped) return AddItem(ReadEscape(character.unit));
    switch (character.unit) {
        case u'"':
            return AddItem(ReadQuotedText());
        case u'$':
            return AddItem(RegexNode(Kind::LineEnd));
        case u'^':
            return AddItem(RegexNode(Kind::LineStart));
        case u'.':
            return AddItem(RegexNode(CharClass(u'\n').Complement()));
        case u'[':
            return AddItem(ReadCharClass());
        case u'{':
            // Only a brace that starts an item gets here. Right after an item ReadQuantifier takes
            // it as a count, so in a definition a {Digit} needs the space.
            return AddItem(allowCapturing ? Literal(u'{') : ReadMacro());
        default:
            return AddItem(ReadLiteral(character.unit));
    }
}

/// What is repeated is a whole character, also when it takes two units.
RegexNode Parser::ReadLiteral(char16_t unit) {
    bool isPair = base::IsHighSurrogate(unit) && base::IsLowSurrogate(reader.Peek());
    return isPair ? RegexNode::Text({unit, reader.Pop()}, caseSensitivity) : Literal(unit);
}

void Parser::OpenGroup() {
    if (!reader.Accept(u'?')) {
        // In a definition the brackets only hold things together, and no number is used up.
        return allowCapturing ? PushGroup(Kind::CapturingGroup, ++groupCount) : PushGroup(Kind::Concatenation);
    }
    if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedGroupingConstructEnd);
    switch (reader.Pop()) {
        case u'#':
            return SkipComment();
        case u'=':
            return PushGroup(Kind::PositiveLookAhead);
        case u'!':
            return PushGroup(Kind::NegativeLookAhead);
        case u'<':
            return OpenLookBehind();
        default:
            Fail(SRName::ExRegexParserUnknownGroupingConstruct);
    }
}

void Parser::OpenLookBehind() {
    if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedLookBehindConstructEnd);
    PushGroup(reader.Pop() == u'=' ? Kind::PositiveLookBehind : Kind::NegativeLookBehind);
}

void Parser::SkipComment() {
    while (!reader.IsAtEnd()) {
        // The first closing bracket ends the comment, however it is spelled, so comments do not
        // nest. The empty node keeps a group with nothing but a comment from counting as empty;
        // Concatenation drops it later.
        if (reader.Read().unit == u')') return AddItem(RegexNode());
    }
    Fail(SRName::ExRegexParserUnexpectedGroupingConstructEnd);
}

void Parser::PushGroup(Kind kind, int32_t number) {
    // The tree limit only acts when nodes are made, which is after the closing brackets. This
    // stops the stack itself: the pattern and 250 groups inside it fit, one more fails.
    if (groups.size() > RegexNode::HighestTree) Fail(SRName::ExRegexPatternTooLarge);
    groups.push_back({kind, number});
}

void Parser::EndAlternative() {
    Group& group = groups.back();
    // Catches an empty pattern, empty brackets and a bar with nothing after it, since CloseGroup
    // comes through here too.
    if (group.items.empty()) Fail(SRName::ExRegexParserNoRegularExpression);
    group.alternatives.push_back(RegexNode::Concatenation(std::move(group.items)));
    // A vector that was moved from has no specified content, and the next branch needs an empty
    // one.
    group.items.clear();
}

// Ends the last branch, takes the group off the stack and wraps its branches by kind. There is
// always at least one branch, and a single one comes back from Alternation unwrapped.
RegexNode Parser::CloseGroup() {
    EndAlternative();
    Group group = std::move(groups.back());
    groups.pop_back();
    RegexNode content = RegexNode::Alternation(std::move(group.alternatives));
    switch (group.kind) {
        case Kind::CapturingGroup:
            return RegexNode::CapturingGroup(std::move(content), group.number);
        case Kind::PositiveLookAhead:
        case Kind::NegativeLookAhead:
            return RegexNode::LookAhead(std::move(content), group.kind == Kind::NegativeLookAhead);
        case Kind::PositiveLookBehind:
        case Kind::NegativeLookBehind:
            return RegexNode::LookBehind(std::move(content), group.kind == Kind::NegativeLookBehind);
        default:
            // Handed back bare. In (ab)+c the quantifier is put around it before the outer
            // Concatenation could flatten it.
            return content;
    }
}

void Parser::AddItem(RegexNode item) {
    // All items pass here, so a quantifier binds to the last one alone: ab+ repeats just the b,
    // (ab)+ and "ab"+ repeat both letters.
    groups.back().items.push_back(ReadQuantifier(std::move(item)));
}

RegexNode Parser::ReadQuantifier(RegexNode item) {
    if (reader.Accept(u'*')) return RegexNode::Quantify(std::move(item), 0, RegexNode::Unbounded);
    if (reader.Accept(u'+')) return RegexNode::Quantify(std::move(item), 1, RegexNode::Unbounded);
    if (reader.Accept(u'?')) return RegexNode::Quantify(std::move(item), 0, 1);
    if (reader.Accept(u'{')) return ReadRange(std::move(item));
    return item;
}

RegexNode Parser::ReadRange(RegexNode item) {
    // The minimum and the maximum. They stay unset until a digit is read, which tells {3,} from
    // {3,0}.
    std::optional<int32_t> counts[2];
    bool hasComma = false;
    for (;;) {
        if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedRangeEnd);
        char16_t unit = reader.Pop();
        if (unit == u'}') break;
        if (unit == u',') {
            hasComma = true;
            continue;
        }
        if (unit < u'0' || unit > u'9') {
            throw InvalidRegexPatternException(
                SR::GetString(SRName::ExRegexParserInvalidRangeCharacter, {std::u16string_view(&unit, 1)}));
        }
        // The flag is the index: 0 before the comma, 1 after it.
        std::optional<int32_t>& count = counts[hasComma];
        // Worked out in 64 bits and then capped, so a long row of digits ends at Unbounded and
        // does not overflow. For 12 the count goes from 1 to 1 * 10 + 2.
        int64_t longer = int64_t(count.value_or(0)) * 10 + (unit - u'0');
        count = static_cast<int32_t>(std::min<int64_t>(longer, RegexNode::Unbounded));
    }
    if (!counts[0]) Fail(SRName::ExRegexParserNoRangeMinimum);
    // {3} means exactly three, {3,} three or more. {,3} has already failed for want of a minimum.
    int32_t maximum = hasComma ? counts[1].value_or(RegexNode::Unbounded) : *counts[0];
    // A minimum at the cap could not be told from Unbounded.
    if (allowCapturing && *counts[0] == RegexNode::Unbounded) Fail(SRName::ExRegexPatternTooLarge);
    // A search with {3,2} fails here; in a definition Quantify makes it exactly two.
    CheckOrder(*counts[0], maximum);
    return RegexNode::Quantify(std::move(item), *counts[0], maximum);
}

RegexNode Parser::ReadEscape(char16_t unit) {
    switch (unit) {
        case u'A':
            return RegexNode(Kind::DocumentStart);
        case u'z':
            return RegexNode(Kind::DocumentEnd);
        case u'b':
            return RegexNode(Kind::WordBoundary);
        case u'B':
            return RegexNode(Kind::NonWordBoundary);
        case u'd':
            return RegexNode(CharClass::Digit());
        case u'D':
            return RegexNode(CharClass::NonDigit());
        case u'w':
            return RegexNode(WordCharacters());
        case u'W':
            return RegexNode(WordCharacters().Complement());
        case u's':
            return RegexNode(AnyWhitespace());
        case u'S':
            return RegexNode(AnyWhitespace().Complement());
        case u'p':
            return RegexNode(CharClass::OfCategories(ReadCategories()));
        case u'P':
            return RegexNode(CharClass::OfCategories(ReadCategories()).Complement());
        default:
            // Whatever has no meaning of its own stands for itself, such as \( or \*.
            return Literal(unit);
    }
}

RegexNode Parser::ReadQuotedText() {
    std::u16string text;
    while (!reader.IsAtEnd()) {
        PatternReader::Character character = reader.Read();
        // Only a plain quotation mark ends the text. An escaped one is part of it, as are white
        // space and operators.
        if (!character.IsPlain(u'"')) {
            text += character.unit;
            continue;
        }
        if (text.empty()) Fail(SRName::ExRegexParserEmptyQuotedString);
        return RegexNode::Text(std::move(text), caseSensitivity);
    }
    Fail(SRName::ExRegexParserUnexpectedQuotedStringEnd);
}

RegexNode Parser::ReadMacro() {
    std::u16string key;
    for (;;) {
        if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedMacroReferenceEnd);
        PatternReader::Character character = reader.Read();
        if (character.IsPlain(u'}')) break;
        key += character.unit;
    }
    // The caller's macros come first, so one of them may take the name of a built-in class. The
    // node is copied, and the map keeps its own.
    if (const RegexNode* macro = macros ? macros->GetRegexNodeForMacro(key) : nullptr) return *macro;
    if (auto characters = FindBuiltInMacro(key)) return RegexNode(std::move(*characters));
    throw InvalidRegexPatternException(SR::GetString(SRName::ExInvalidMacroKey, {key}));
}

RegexNode Parser::ReadCharClass() {
    // A caret negates only in first place; further on, as in [a^], it is an ordinary character.
    bool isNegated = reader.Accept(u'^');
    CharClass set;
    for (;;) {
        if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedCharClassEnd);
        PatternReader::Character character = reader.Read();
        if (character.IsPlain(u']')) break;
        // AddNamedSet both tests and adds: if it knows the letter, the set has already grown and
        // the character must not be added again.
        bool isNamedSet = character.spelling == PatternReader::Spelling::Escaped && AddNamedSet(set, character.unit);
        if (!isNamedSet) AddCharacters(set, CompletePair(character.unit));
    }
    // As text it can merge with its neighbours, so a[.]b becomes the single text a.b. With a
    // negated class the one character is what must not match, so that stays a class.
    if (!isNegated && set.IsSingleCharacter()) return Literal(set.Intervals()[0].start);
    set.SetIsNegated(isNegated);
    return RegexNode(std::move(set));
}

bool Parser::AddNamedSet(CharClass& set, char16_t letter) {
    switch (letter) {
        case u'd':
        case u'D':
            // Added as categories with a flag for the complement, because a set may mix both, as
            // in [\Da].
            set.AddCategories(CharClass::Digit().PositiveCategories(), letter == u'D');
            return true;
        case u'w':
            set.AddRange(WordCharacters());
            return true;
        case u'W':
            set.AddCategories(WordCharacters().PositiveCategories(), true);
            return true;
        case u'p':
        case u'P':
            set.AddCategories(ReadCategories(), letter == u'P');
            return true;
        case u's':
            set.AddRange(CharClass::LineTerminatorWhitespace());
            return true;
        case u'S':
            set.AddRange(CharClass::NonLineTerminatorWhitespace());
            return true;
        default:
            return false;
    }
}

/// The rest of a character that takes two units. Languages go by units.
char32_t Parser::CompletePair(char16_t first) {
    bool isPair = allowCapturing && base::IsHighSurrogate(first) && base::IsLowSurrogate(reader.Peek());
    // Without the pair, a search for a character beyond U+FFFF in brackets would add its two
    // halves as separate members.
    return isPair ? base::CodePointOf(first, reader.Pop()) : first;
}

// Adds one character or a range to the set. A dash counts as a range sign only after a character,
// so in [-a] it stands for itself.
void Parser::AddCharacters(CharClass& set, char32_t first) {
    char32_t last = first;
    if (reader.Accept(u'-')) {
        if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedCharClassEnd);
        last = CompletePair(reader.Read().unit);
        CheckOrder(first, last);
    }
    constexpr char32_t FirstPair = 0x10000;
    // Only a search gets here, as definitions never join pairs. A range from U+0041 to U+10400 is
    // added in three parts: the pairs from U+10000 to U+10400, the units from E000 to FFFF, and
    // below those 0041 to D7FF. The surrogates between are left out, being halves of pairs and not
    // characters.
    if (last >= FirstPair) {
        set.AddPairs(std::max(first, FirstPair), last);
        if (first >= FirstPair) return;
        set.Add(static_cast<char16_t>(std::max<char32_t>(first, 0xE000)), 0xFFFF);
        last = 0xD7FF;
    }
    set.Add(static_cast<char16_t>(first), static_cast<char16_t>(last));
    if (caseSensitivity == CaseSensitivity::Sensitive) return;
    // The counter is wider than a unit: one of 16 bits would wrap at FFFF and never pass a range
    // that ends there. For [a-c] this adds A to C.
    for (char32_t unit = first; unit <= last; ++unit) {
        set.Add(base::ToUpper(static_cast<char16_t>(unit)));
        set.Add(base::ToLower(static_cast<char16_t>(unit)));
    }
}

CategoryMask Parser::ReadCategories() {
    if (!reader.Accept(u'{')) Fail(SRName::ExRegexParserOpenCurlyBraceExpected);
    std::u16string name;
    while (!reader.IsAtEnd() && !reader.Accept(u'}')) name += reader.Pop();
    // Callers then have one kind of exception to catch for a bad pattern, and it keeps the message
    // about the name.
    try {
        return CharClass::GetUnicodeCategories(name);
    } catch (const base::ArgumentException& exception) {
        throw InvalidRegexPatternException(exception.Message());
    }
}

}  // namespace

RegexNode RegexParser::ParseDefinition(std::u16string_view pattern, CaseSensitivity caseSensitivity,
                                       const IRegexMacroMap* macros) {
    return Parser(pattern, caseSensitivity, false, macros).Parse();
}

// Needs no macros, since an opening brace in a search is either a count or a literal.
RegexNode RegexParser::ParseSearch(std::u16string_view pattern, CaseSensitivity caseSensitivity) {
    return Parser(pattern, caseSensitivity, true, nullptr).Parse();
}

// The characters that act as syntax outside brackets. A closing brace is not among them, as it
// only has a meaning after an opening one, which is.
bool RegexHelper::IsPatternSpecialChar(char16_t unit) {
    return unit != u'\0' && std::u16string_view(u"\"$()*+.?[\\]^{|").find(unit) != std::u16string_view::npos;
}

// For text placed outside brackets: a.b becomes a\.b.
std::u16string RegexHelper::Escape(std::u16string_view text) {
    std::u16string result;
    for (char16_t unit : text) {
        if (IsPatternSpecialChar(unit)) result += u'\\';
        result += unit;
    }
    return result;
}

std::u16string RegexHelper::EscapeReplacement(std::u16string_view text) {
    std::u16string result;
    for (char16_t unit : text) {
        // In a replacement these two are escaped by doubling, so $5 becomes $$5.
        if (unit == u'\\' || unit == u'$') result += unit;
        result += unit;
    }
    return result;
}

}  // namespace veltramond::text
