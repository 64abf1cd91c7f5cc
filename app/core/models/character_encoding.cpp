/*
 * Offers the character encodings that a user can choose from, and maps between a choice, its name
 * and the encoding object that does the work. A CharacterEncoding is only a pointer to a row of a
 * constant table, so copies are cheap and the texts it hands out last as long as the program.
 * FromName and Of search the table from the top and fall back to automatic detection, the first
 * row. GetEncoding goes the other way, with null for automatic detection. UTF-8 has two rows with
 * one code page, so several methods must look at more than the number.
 */
#include "app/core/models/character_encoding.h"

#include "veltramond/base/encoding.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <iterator>

namespace veltramond::app {

// One choice of the table. The views point to literals, so a row owns nothing and needs no
// cleanup. The name is the key for FromName and is handed on by GetEncoding; the other two texts
// are for display.
struct CharacterEncoding::Row {
    int codePage;
    std::u16string_view name;
    std::u16string_view displayName;
    std::u16string_view description;
};

// The order matters. Automatic detection must stay first, as the default constructor points there
// and All sorts only what follows. Searches take the first match: "iso-2022-jp" gives 50220 and
// not 50222, and code page 65001 gives the row with signature. Names are compared exactly, so
// "EUC-JP" (20932) and "euc-jp" (51932) are different keys; changing the case of a name changes
// what it finds.
const CharacterEncoding::Row CharacterEncoding::Rows[] = {
    {0, u"", u"Auto", u"Automatic Detection"},
    {37, u"IBM037", u"IBM037", u"IBM EBCDIC (US-Canada)"},
    {437, u"IBM437", u"IBM437", u"OEM United States"},
    {500, u"IBM500", u"IBM500", u"IBM EBCDIC (International)"},
    {708, u"ASMO-708", u"ASMO-708", u"Arabic (ASMO 708)"},
    {720, u"DOS-720", u"DOS-720", u"Arabic (DOS)"},
    {737, u"ibm737", u"IBM737", u"Greek (DOS)"},
    {775, u"ibm775", u"IBM775", u"Baltic (DOS)"},
    {850, u"ibm850", u"IBM850", u"Western European (DOS)"},
    {852, u"ibm852", u"IBM852", u"Central European (DOS)"},
    {855, u"IBM855", u"IBM855", u"OEM Cyrillic"},
    {857, u"ibm857", u"IBM857", u"Turkish (DOS)"},
    {858, u"IBM00858", u"IBM00858", u"OEM Multilingual Latin I"},
    {860, u"IBM860", u"IBM860", u"Portuguese (DOS)"},
    {861, u"ibm861", u"IBM861", u"Icelandic (DOS)"},
    {862, u"DOS-862", u"DOS-862", u"Hebrew (DOS)"},
    {863, u"IBM863", u"IBM863", u"French Canadian (DOS)"},
    {864, u"IBM864", u"IBM864", u"Arabic (864)"},
    {865, u"IBM865", u"IBM865", u"Nordic (DOS)"},
    {866, u"cp866", u"CP866", u"Cyrillic (DOS)"},
    {869, u"ibm869", u"IBM869", u"Greek, Modern (DOS)"},
    {870, u"IBM870", u"IBM870", u"IBM EBCDIC (Multilingual Latin-2)"},
    {874, u"windows-874", u"Windows-874", u"Thai (Windows)"},
    {875, u"cp875", u"CP875", u"IBM EBCDIC (Greek Modern)"},
    {932, u"shift_jis", u"Shift-JIS", u"Japanese (Shift-JIS)"},
    {936, u"gb2312", u"GB2312", u"Chinese Simplified (GB2312)"},
    {949, u"ks_c_5601-1987", u"Korean", u"Korean"},
    {950, u"big5", u"Big5", u"Chinese Traditional (Big5)"},
    {1026, u"IBM1026", u"IBM1026", u"IBM EBCDIC (Turkish Latin-5)"},
    {1047, u"IBM01047", u"IBM01047", u"IBM Latin-1"},
    {1140, u"IBM01140", u"IBM01140", u"IBM EBCDIC (US-Canada-Euro)"},
    {1141, u"IBM01141", u"IBM01141", u"IBM EBCDIC (Germany-Euro)"},
    {1142, u"IBM01142", u"IBM01142", u"IBM EBCDIC (Denmark-Norway-Euro)"},
    {1143, u"IBM01143", u"IBM01143", u"IBM EBCDIC (Finland-Sweden-Euro)"},
    {1144, u"IBM01144", u"IBM01144", u"IBM EBCDIC (Italy-Euro)"},
    {1145, u"IBM01145", u"IBM01145", u"IBM EBCDIC (Spain-Euro)"},
    {1146, u"IBM01146", u"IBM01146", u"IBM EBCDIC (UK-Euro)"},
    {1147, u"IBM01147", u"IBM01147", u"IBM EBCDIC (France-Euro)"},
    {1148, u"IBM01148", u"IBM01148", u"IBM EBCDIC (International-Euro)"},
    {1149, u"IBM01149", u"IBM01149", u"IBM EBCDIC (Icelandic-Euro)"},
    {1200, u"utf-16", u"UTF-16", u"Unicode"},
    {1201, u"unicodeFFFE", u"UTF-16BE", u"Unicode (Big endian)"},
    {1250, u"windows-1250", u"Windows-1250", u"Central European (Windows)"},
    {1251, u"windows-1251", u"Windows-1251", u"Cyrillic (Windows)"},
    {1252, u"Windows-1252", u"Windows-1252", u"Western European (Windows)"},
    {1253, u"windows-1253", u"Windows-1253", u"Greek (Windows)"},
    {1254, u"windows-1254", u"Windows-1254", u"Turkish (Windows)"},
    {1255, u"windows-1255", u"Windows-1255", u"Hebrew (Windows)"},
    {1256, u"windows-1256", u"Windows-1256", u"Arabic (Windows)"},
    {1257, u"windows-1257", u"Windows-1257", u"Baltic (Windows)"},
    {1258, u"windows-1258", u"Windows-1258", u"Vietnamese (Windows)"},
    {1361, u"Johab", u"Johab", u"Korean (Johab)"},
    {10000, u"macintosh", u"Mac Roman", u"Western European (Mac)"},
    {10001, u"x-mac-japanese", u"Mac Japanese", u"Japanese (Mac)"},
    {10002, u"x-mac-chinesetrad", u"Mac Chinese Trad.", u"Chinese Traditional (Mac)"},
    {10003, u"x-mac-korean", u"Mac Korean", u"Korean (Mac)"},
    {10004, u"x-mac-arabic", u"Mac Arabic", u"Arabic (Mac)"},
    {10005, u"x-mac-hebrew", u"Mac Hebrew", u"Hebrew (Mac)"},
    {10006, u"x-mac-greek", u"Mac Greek", u"Greek (Mac)"},
    {10007, u"x-mac-cyrillic", u"Mac Cyrillic", u"Cyrillic (Mac)"},
    {10008, u"x-mac-chinesesimp", u"Mac Chinese Simp.", u"Chinese Simplified (Mac)"},
    {10010, u"x-mac-romanian", u"Mac Romanian", u"Romanian (Mac)"},
    {10017, u"x-mac-ukrainian", u"Mac Ukrainian", u"Ukrainian (Mac)"},
    {10021, u"x-mac-thai", u"Mac Thai", u"Thai (Mac)"},
    {10029, u"x-mac-ce", u"Mac CE", u"Central European (Mac)"},
    {10079, u"x-mac-icelandic", u"Mac Icelandic", u"Icelandic (Mac)"},
    {10081, u"x-mac-turkish", u"Mac Turkish", u"Turkish (Mac)"},
    {10082, u"x-mac-croatian", u"Mac Croatian", u"Croatian (Mac)"},
    {12000, u"utf-32", u"UTF-32", u"Unicode (UTF-32)"},
    {12001, u"utf-32BE", u"UTF-32BE", u"Unicode (UTF-32 Big endian)"},
    {20000, u"x-Chinese-CNS", u"Chinese-CNS", u"Chinese Traditional (CNS)"},
    {20001, u"x-cp20001", u"CP20001", u"TCA Taiwan"},
    {20002, u"x-Chinese-Eten", u"Chinese-Eten", u"Chinese Traditional (Eten)"},
    {20003, u"x-cp20003", u"CP20003", u"IBM5550 Taiwan"},
    {20004, u"x-cp20004", u"CP20004", u"TeleText Taiwan"},
    {20005, u"x-cp20005", u"CP20005", u"Wang Taiwan"},
    {20105, u"x-IA5", u"IA5", u"Western European (IA5)"},
    {20106, u"x-IA5-German", u"IA5-German", u"German (IA5)"},
    {20107, u"x-IA5-Swedish", u"IA5-Swedish", u"Swedish (IA5)"},
    {20108, u"x-IA5-Norwegian", u"IA5-Norwegian", u"Norwegian (IA5)"},
    {20127, u"us-ascii", u"US-ASCII", u"US-ASCII"},
    {20261, u"x-cp20261", u"CP20261", u"T.61"},
    {20269, u"x-cp20269", u"CP20269", u"ISO-6937"},
    {20273, u"IBM273", u"IBM273", u"IBM EBCDIC (Germany)"},
    {20277, u"IBM277", u"IBM277", u"IBM EBCDIC (Denmark-Norway)"},
    {20278, u"IBM278", u"IBM278", u"IBM EBCDIC (Finland-Sweden)"},
    {20280, u"IBM280", u"IBM280", u"IBM EBCDIC (Italy)"},
    {20284, u"IBM284", u"IBM284", u"IBM EBCDIC (Spain)"},
    {20285, u"IBM285", u"IBM285", u"IBM EBCDIC (UK)"},
    {20290, u"IBM290", u"IBM290", u"IBM EBCDIC (Japanese katakana)"},
    {20297, u"IBM297", u"IBM297", u"IBM EBCDIC (France)"},
    {20420, u"IBM420", u"IBM420", u"IBM EBCDIC (Arabic)"},
    {20423, u"IBM423", u"IBM423", u"IBM EBCDIC (Greek)"},
    {20424, u"IBM424", u"IBM424", u"IBM EBCDIC (Hebrew)"},
    {20833, u"x-EBCDIC-KoreanExtended", u"KoreanExt", u"IBM EBCDIC (Korean Extended)"},
    {20838, u"IBM-Thai", u"IBM-Thai", u"IBM EBCDIC (Thai)"},
    {20866, u"koi8-r", u"KOI8-R", u"Cyrillic (KOI8-R)"},
    {20871, u"IBM871", u"IBM871", u"IBM EBCDIC (Icelandic)"},
    {20880, u"IBM880", u"IBM880", u"IBM EBCDIC (Cyrillic Russian)"},
    {20905, u"IBM905", u"IBM905", u"IBM EBCDIC (Turkish)"},
    {20924, u"IBM00924", u"IBM00924", u"IBM Latin-1"},
    {20932, u"EUC-JP", u"EUC-JP", u"Japanese (JIS 0208-1990 and 0212-1990)"},
    {20936, u"x-cp20936", u"CP20936", u"Chinese Simplified (GB2312-80)"},
    {20949, u"x-cp20949", u"CP20949", u"Korean Wansung"},
    {21025, u"cp1025", u"CP1025", u"IBM EBCDIC (Cyrillic Serbian-Bulgarian)"},
    {21866, u"koi8-u", u"KOI8-U", u"Cyrillic (KOI8-U)"},
    {28591, u"iso-8859-1", u"ISO-8859-1", u"Western European (ISO)"},
    {28592, u"iso-8859-2", u"ISO-8859-2", u"Central European (ISO)"},
    {28593, u"iso-8859-3", u"ISO-8859-3", u"Latin 3 (ISO)"},
    {28594, u"iso-8859-4", u"ISO-8859-4", u"Baltic (ISO)"},
    {28595, u"iso-8859-5", u"ISO-8859-5", u"Cyrillic (ISO)"},
    {28596, u"iso-8859-6", u"ISO-8859-6", u"Arabic (ISO)"},
    {28597, u"iso-8859-7", u"ISO-8859-7", u"Greek (ISO)"},
    {28598, u"iso-8859-8", u"ISO-8859-8", u"Hebrew (ISO-Visual)"},
    {28599, u"iso-8859-9", u"ISO-8859-9", u"Turkish (ISO)"},
    {28603, u"iso-8859-13", u"ISO-8859-13", u"Estonian (ISO)"},
    {28605, u"iso-8859-15", u"ISO-8859-15", u"Latin 9 (ISO)"},
    {29001, u"x-Europa", u"Europa", u"Europa"},
    {38598, u"iso-8859-8-i", u"ISO-Logical", u"Hebrew (ISO-Logical)"},
    {50220, u"iso-2022-jp", u"ISO-2022-JP", u"Japanese (JIS)"},
    {50221, u"csISO2022JP", u"CSISO2022JP", u"Japanese (JIS-Allow 1 byte Kana)"},
    {50222, u"iso-2022-jp", u"ISO-2022-JP", u"Japanese (JIS-Allow 1 byte Kana - SO/SI)"},
    {50225, u"iso-2022-kr", u"ISO-2022-KR", u"Korean (ISO)"},
    {50227, u"x-cp50227", u"CP50227", u"Chinese Simplified (ISO-2022)"},
    {51932, u"euc-jp", u"EUC-JP", u"Japanese (EUC)"},
    {51936, u"EUC-CN", u"EUC-CN", u"Chinese Simplified (EUC)"},
    {51949, u"euc-kr", u"EUC-KR", u"Korean (EUC)"},
    {52936, u"hz-gb-2312", u"HZ-GB-2312", u"Chinese Simplified (HZ)"},
    {54936, u"GB18030", u"GB18030", u"Chinese Simplified (GB18030)"},
    {57002, u"x-iscii-de", u"ISCII-DE", u"ISCII Devanagari"},
    {57003, u"x-iscii-be", u"ISCII-BE", u"ISCII Bengali"},
    {57004, u"x-iscii-ta", u"ISCII-TA", u"ISCII Tamil"},
    {57005, u"x-iscii-te", u"ISCII-TE", u"ISCII Telugu"},
    {57006, u"x-iscii-as", u"ISCII-AS", u"ISCII Assamese"},
    {57007, u"x-iscii-or", u"ISCII-OR", u"ISCII Oriya"},
    {57008, u"x-iscii-ka", u"ISCII-KA", u"ISCII Kannada"},
    {57009, u"x-iscii-ma", u"ISCII-MA", u"ISCII Malayalam"},
    {57010, u"x-iscii-gu", u"ISCII-GU", u"ISCII Gujarati"},
    {57011, u"x-iscii-pa", u"ISCII-PA", u"ISCII Punjabi"},
    {65000, u"utf-7", u"UTF-7", u"Unicode (UTF-7)"},
    {65001, u"utf-8", u"UTF-8 BOM", u"Unicode (UTF-8 with signature)"},
    {65001, u"utf-8-nosig", u"UTF-8", u"Unicode (UTF-8 without signature)"},
};

// The array decays to a pointer to its first row, so a default object means automatic detection
// and the pointer is not null.
CharacterEncoding::CharacterEncoding() : row(Rows) {}

// The list is built and sorted at the first call and kept, so the reference stays valid and later
// calls cost nothing. A change of culture after that does not sort it again.
const std::vector<CharacterEncoding>& CharacterEncoding::All() {
    static const std::vector<CharacterEncoding> sorted = [] {
        std::vector<CharacterEncoding> all;
        for (const Row& each : Rows) all.push_back(CharacterEncoding(each));
        // Starting one behind the beginning keeps automatic detection on top, whatever its display
        // name. The sort is stable, so rows with equal display names keep the order of the table:
        // the "EUC-JP" of 20932 comes before that of 51932.
        std::stable_sort(all.begin() + 1, all.end(), [](const auto& left, const auto& right) {
            return base::CompareText(left.DisplayName(), right.DisplayName(), base::StringComparison::CurrentCulture) < 0;
        });
        return all;
    }();
    return sorted;
}

// The name must match to the letter: "utf-8" is found, "UTF-8" is not. An unknown name gives
// automatic detection instead of an error, so a caller cannot tell it from a choice of automatic
// detection by the result.
CharacterEncoding CharacterEncoding::FromName(std::u16string_view name) {
    const Row* found = std::ranges::find(Rows, name, &Row::name);
    return found == std::end(Rows) ? CharacterEncoding() : CharacterEncoding(*found);
}

CharacterEncoding CharacterEncoding::Of(const base::Encoding& encoding) {
    // UTF-8 without signature is recognised by the identity of its object, before the search. By
    // code page it would end at the first row with 65001, which is the one with signature, and the
    // choice would change on the way from GetEncoding back to here.
    if (&encoding == &base::Encoding::Utf8()) return FromName(u"utf-8-nosig");
    // For the rest, the code page decides: an encoding that reports 1252 gives "Windows-1252". One
    // whose code page is not in the table gives automatic detection.
    const Row* found = std::ranges::find(Rows, encoding.CodePage(), &Row::codePage);
    return found == std::end(Rows) ? CharacterEncoding() : CharacterEncoding(*found);
}

// The view points into the static table, not into this object, so it may outlive it. The same goes
// for the display name and the description.
std::u16string_view CharacterEncoding::Name() const {
    return row->name;
}

std::u16string_view CharacterEncoding::DisplayName() const {
    return row->displayName;
}

std::u16string_view CharacterEncoding::Description() const {
    return row->description;
}

// Not a unique key: both rows of UTF-8 return 65001. Use the name to tell those two apart.
// Automatic detection returns 0.
int CharacterEncoding::CodePage() const {
    return row->codePage;
}

// Text to show beside the choice. A row without a name has no code page worth showing, so it tells
// of the fallback instead.
std::u16string CharacterEncoding::CodePageDescription() const {
    if (row->name.empty()) return u"with fallback to UTF-8";
    std::string number = std::to_string(row->codePage);
    // The number holds only ASCII digits, so each char can be widened to one char16_t without
    // decoding: 1252 becomes "Codepage 1252".
    return u"Codepage " + std::u16string(number.begin(), number.end());
}

// Goes by the code page, which covers both rows of UTF-8 with the one entry 65001. The rest are
// automatic detection, UTF-16 and UTF-32 in both byte orders, and UTF-7. GB18030 (54936) is not
// counted, although it can hold the whole of Unicode. A new Unicode row with another code page
// must be added to this list, too.
bool CharacterEncoding::IsAutoDetectOrUnicode() const {
    constexpr int CodePages[] = {0, 1200, 1201, 12000, 12001, 65000, 65001};
    return std::ranges::count(CodePages, row->codePage) > 0;
}

// Null means that there is no fixed encoding and the caller has to detect one, so check the result
// before use. The Unicode cases return the addresses of objects that the Encoding class hands out
// by reference, and Of relies on that identity for UTF-8.
const base::Encoding* CharacterEncoding::GetEncoding() const {
    switch (row->codePage) {
        case 0:
            return nullptr;
        case 1200:
            return &base::Encoding::Utf16();
        case 1201:
            return &base::Encoding::Utf16BigEndian();
        case 12000:
            return &base::Encoding::Utf32();
        case 12001:
            return &base::Encoding::Utf32BigEndian();
        case 65001:
            // Both rows have this code page, so the name decides: "utf-8" writes the signature,
            // and "utf-8-nosig" is the plain object that Of compares with.
            return row->name == u"utf-8" ? &base::Encoding::Utf8WithMark() : &base::Encoding::Utf8();
        default:
            // Takes the remaining code pages, UTF-7 among them. Number and name go along together,
            // as neither is enough by itself everywhere in the table: 50220 and 50222 share the
            // name "iso-2022-jp". The name is converted to UTF-8, since the table keeps it as
            // UTF-16.
            return base::Encoding::ForCodePage(row->codePage, base::ToUtf8(row->name));
    }
}

}  // namespace veltramond::app
