/*
 * Turns text into the codewords of a QR code. Encode writes the text as a bit segment in a given
 * or chosen mode, looks for a version with enough room, then puts mode and length in front and
 * pads to the full capacity. Protect cuts those data into blocks, computes error correction for
 * each as the remainder of a polynomial division, and interleaves the blocks. The version has to
 * be settled before the segment is put together, because the width of the length field depends on
 * it.
 */
#include "veltramond/barcodes/qr/qr_codewords.h"

#include "veltramond/barcodes/qr/galois256_polynomial.h"
#include "veltramond/barcodes/qr/qr_tables.h"
#include "veltramond/base/encoding.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/string_table.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <mutex>

namespace veltramond::barcodes {
namespace {

constexpr int ShiftJis = 932;
constexpr std::u16string_view Digits = u"0123456789";
// A character's position is its value in this mode, so the order matters: A is 10 and the colon is
// 44.
constexpr std::u16string_view AlphanumericCharacters = u"0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ $%*+-./:";

class BitStream {
public:
    // The highest of the count bits goes first: Append(5, 4) adds 0101.
    void Append(uint32_t value, int count) {
        while (count-- > 0) bits.push_back((value >> count & 1) != 0);
    }
    void Append(const BitStream& other) { bits.insert(bits.end(), other.bits.begin(), other.bits.end()); }
    int Length() const { return static_cast<int>(bits.size()); }
    std::vector<uint8_t> Bytes() const {
        std::vector<uint8_t> bytes((bits.size() + 7) / 8);
        // The first bit lands in the top of the first byte. Low bits of the last byte that nothing
        // fills stay 0.
        for (size_t i = 0; i < bits.size(); ++i) bytes[i / 8] |= static_cast<uint8_t>(bits[i] << (7 - i % 8));
        return bytes;
    }

private:
    std::vector<bool> bits;
};

/// The text in one mode, before the version is known.
struct Segment {
    QrEncodingMode mode;
    BitStream header;
    // In binary mode this counts the bytes of the UTF-8 text instead of its characters.
    int characterCount;
    BitStream data;
};

/// Whether a code stands for the same character in the standard's own table. The code page has added signs such as numbers
/// in circles, and where it has a wide dash, minus, cent or pound, scanners read another one.
bool IsInStandard(uint32_t code) {
    constexpr uint32_t Others[] = {0x8160, 0x8161, 0x817C, 0x8191, 0x8192, 0x81CA};
    bool isAdded = code >= 0x8540 && code < 0x889F;
    return !isAdded && std::ranges::find(Others, code) == std::end(Others);
}

/// Two bytes for each character, less what they all begin with; none as soon as one is no Kanji.
std::optional<std::vector<uint32_t>> FindKanji(const std::u16string& text) {
    const auto* encoding = base::Encoding::ForCodePage(ShiftJis);
    if (!encoding) return std::nullopt;
    std::string bytes = encoding->Encode(text);
    // The length shows whether every character took two bytes, and decoding again shows whether
    // any was replaced on the way.
    if (bytes.size() != 2 * text.size() || encoding->Decode(bytes) != text) return std::nullopt;
    std::vector<uint32_t> characters;
    for (size_t i = 0; i < bytes.size(); i += 2) {
        uint32_t code = static_cast<uint8_t>(bytes[i]) << 8 | static_cast<uint8_t>(bytes[i + 1]);
        bool isLow = code >= 0x8140 && code <= 0x9FFC;
        if ((!isLow && (code < 0xE040 || code > 0xEBBF)) || !IsInStandard(code)) return std::nullopt;
        code -= isLow ? 0x8140 : 0xC140;
        // Closes the gaps between the lead bytes so that 13 bits are enough. 0x8ABF less 0x8140 is
        // 0x097F, which gives 9 * 192 + 127 = 1855. The highest code, 0xEBBF, gives 8191, the
        // largest number of 13 bits.
        characters.push_back((code >> 8) * 0xC0 + (code & 0xFF));
    }
    return characters;
}

QrEncodingMode ChooseMode(const std::u16string& text) {
    // Without this, an empty text would pass the digit test below and count as numeric.
    if (text.empty()) return QrEncodingMode::Binary;
    // Digits are also alphanumeric, so the narrower set, which takes fewer bits, is tried first.
    if (text.find_first_not_of(Digits) == text.npos) return QrEncodingMode::Numeric;
    if (text.find_first_not_of(AlphanumericCharacters) == text.npos) return QrEncodingMode::Alphanumeric;
    return FindKanji(text) ? QrEncodingMode::Kanji : QrEncodingMode::Binary;
}

void CheckCharacters(const std::u16string& text, std::u16string_view characters) {
    size_t other = text.find_first_not_of(characters);
    if (other == text.npos) return;
    throw base::ArgumentException(
        u"value", base::FormatText(u"The value '{0}' cannot be used with QR Code because the character '{1}' is not able to "
                                   u"be encoded in its mode.",
                                   {text, std::u16string_view(text).substr(other, 1)}));
}

Segment EncodeSegment(const std::u16string& text, QrEncodingMode mode) {
    Segment segment{mode, {}, static_cast<int>(text.size()), {}};
    BitStream& data = segment.data;
    switch (mode) {
        case QrEncodingMode::Numeric:
            CheckCharacters(text, Digits);
            for (size_t i = 0; i < text.size(); i += 3) {
                uint32_t number = 0;
                int length = 0;
                for (char16_t digit : text.substr(i, 3)) {
                    number = number * 10 + digit - u'0';
                    ++length;
                }
                // Three digits take 10 bits, two take 7 and one takes 4: "12345" is 123 in 10
                // bits, then 45 in 7.
                data.Append(number, 3 * length + 1);
            }
            break;
        case QrEncodingMode::Alphanumeric: {
            CheckCharacters(text, AlphanumericCharacters);
            auto valueAt = [&](size_t i) { return static_cast<uint32_t>(AlphanumericCharacters.find(text[i])); };
            // A pair is one number in base 45: "AB" is 10 * 45 + 11 = 461. The highest, 44 * 45 +
            // 44 = 2024, still fits 11 bits. An odd last character goes alone into 6.
            for (size_t i = 0; i + 1 < text.size(); i += 2) data.Append(valueAt(i) * 45 + valueAt(i + 1), 11);
            if (text.size() % 2 == 1) data.Append(valueAt(text.size() - 1), 6);
            break;
        }
        case QrEncodingMode::Kanji: {
            auto characters = FindKanji(text);
            if (!characters) {
                throw base::ArgumentException(
                    u"value",
                    base::FormatText(u"The value '{0}' cannot be used with QR Code because it is not all Kanji.", {text}));
            }
            for (uint32_t character : *characters) data.Append(character, 13);
            break;
        }
        case QrEncodingMode::Binary: {
            std::string bytes = base::ToUtf8(text);
            // True as soon as one character lies outside ASCII, since only ASCII takes one byte
            // for each UTF-16 unit.
            if (bytes.size() > text.size()) {
                // Where nothing says that this is UTF-8, each scanner has a guess of its own.
                segment.header.Append(7, 4);
                // These twelve bits come before the mode, and Fits counts them as the header.
                segment.header.Append(26, 8);
            }
            segment.characterCount = static_cast<int>(bytes.size());
            for (char byte : bytes) data.Append(static_cast<uint8_t>(byte), 8);
            break;
        }
    }
    return segment;
}

int BitsOfCharacterCount(QrVersion version, QrEncodingMode mode) {
    // One row for each mode, indexed by the value of its enumerator, and one column for each range
    // of versions. The mode indicator that Encode writes is shifted by the same value, so the
    // enumerators must keep their order.
    constexpr int Bits[][3] = {{10, 12, 14}, {9, 11, 13}, {8, 16, 16}, {8, 10, 12}};
    int bracket = version <= QrVersion::Version9 ? 0 : version <= QrVersion::Version26 ? 1 : 2;
    return Bits[static_cast<int>(mode)][bracket];
}

constexpr int BitsOfMode = 4;

// Has to be asked anew for each version: not only the room grows, but also the length field, at
// versions 10 and 27. The closing zeros are not counted, as they may be cut short.
bool Fits(const Segment& segment, QrVersion version, QrErrorCorrectionLevel level) {
    int bits = segment.header.Length() + BitsOfMode + BitsOfCharacterCount(version, segment.mode) + segment.data.Length();
    return bits <= QrTables::DataBits(version, level);
}

/// Of x^8 + x^4 + x^3 + x^2 + 1, as the standard has it.
const Galois256PrimePolynomial prime(0x11D);

/// What each block of data is divided by; made once for each number of codewords.
Galois256Polynomial GeneratorOf(int degree) {
    static std::mutex lock;
    static std::vector<Galois256Polynomial> generators = {{prime, {1}}};
    std::lock_guard guard(lock);
    while (static_cast<int>(generators.size()) <= degree) {
        int exponent = static_cast<int>(generators.size()) - 1;
        generators.push_back(generators.back() * Galois256Polynomial(prime, {1, prime.GetCoefficient(exponent)}));
    }
    return generators[static_cast<size_t>(degree)];
}

/// The first codeword of each block, then the second of each, and so on.
void AppendInTurn(std::vector<uint8_t>& codewords, const std::vector<std::vector<uint8_t>>& blocks) {
    size_t longest = 0;
    for (const auto& block : blocks) longest = std::max(longest, block.size());
    for (size_t i = 0; i < longest; ++i) {
        for (const auto& block : blocks) {
            // Shorter blocks drop out once they are used up: a1 a2 and b1 b2 b3 become a1 b1 a2 b2
            // b3.
            if (i < block.size()) codewords.push_back(block[i]);
        }
    }
}

}  // namespace

QrCodewords QrCodewords::Encode(const std::u16string& text, QrErrorCorrectionLevel level, std::optional<QrEncodingMode> mode,
                                std::optional<QrVersion> givenVersion) {
    Segment segment = EncodeSegment(text, mode ? *mode : ChooseMode(text));
    QrVersion version = givenVersion.value_or(QrVersion::Version1);
    if (version < QrVersion::Version1 || version > QrVersion::Version40) {
        throw base::InvalidOperationException(u"Version brackets are only supported by Version1 - Version40 symbols");
    }
    while (!Fits(segment, version, level)) {
        // A given version is not exchanged for a larger one, and after version 40 there is none to
        // try.
        if (givenVersion || version == QrVersion::Version40) {
            throw base::InvalidOperationException(base::FormatText(
                u"{0} ({1}) symbol is overfilled with specified data",
                {givenVersion ? u"Version" : u"Highest version", base::ToText(QrTables::NumberOf(version))}));
        }
        version = static_cast<QrVersion>(static_cast<int>(version) + 1);
    }

    BitStream bits = std::move(segment.header);
    // The indicator has a single bit set, for example 0001 for the first mode.
    bits.Append(1u << static_cast<int>(segment.mode), BitsOfMode);
    bits.Append(static_cast<uint32_t>(segment.characterCount), BitsOfCharacterCount(version, segment.mode));
    bits.Append(segment.data);
    int room = QrTables::DataBits(version, level);
    // Up to four zeros end the data, fewer if less room is left. Fits has made sure that the
    // difference is not negative.
    bits.Append(0, std::min(4, room - bits.Length()));
    QrCodewords codewords{version, bits.Bytes()};
    // Fills the codewords that are left with 0xEC and 0x11 in turn; the exclusive or switches
    // between the two.
    for (uint8_t padding = 0xEC; static_cast<int>(codewords.data.size()) < room / 8; padding ^= 0xEC ^ 0x11) {
        codewords.data.push_back(padding);
    }
    return codewords;
}

// Needs the level that was given to Encode. The block sizes come from it, and start advances by
// them without looking for the end of data.
std::vector<uint8_t> QrCodewords::Protect(QrErrorCorrectionLevel level) const {
    std::vector<std::vector<uint8_t>> dataBlocks, protectionBlocks;
    auto start = data.begin();
    for (const auto& blocks : QrTables::BlocksOf(version, level)) {
        for (int i = 0; i < blocks.count; ++i, start += blocks.dataCodewords) {
            std::vector<uint8_t> block(start, start + blocks.dataCodewords);
            auto length = static_cast<size_t>(blocks.errorCorrectionCodewords);
            // Raising the data by the number of correction codewords leaves that many places free
            // at the end, which the remainder will take.
            auto dividend = Galois256Polynomial(prime, block).MultiplyByMonomial(blocks.errorCorrectionCodewords, 1);
            auto remainder = (dividend % GeneratorOf(blocks.errorCorrectionCodewords)).Coefficients();
            // Polynomials lose their leading zeros, but a block needs its full length. If 8 of 10
            // coefficients are left, two zeros go back in front.
            remainder.insert(remainder.begin(), length - remainder.size(), 0);
            dataBlocks.push_back(std::move(block));
            protectionBlocks.push_back(std::move(remainder));
        }
    }
    std::vector<uint8_t> codewords;
    AppendInTurn(codewords, dataBlocks);
    AppendInTurn(codewords, protectionBlocks);
    return codewords;
}

}  // namespace veltramond::barcodes
