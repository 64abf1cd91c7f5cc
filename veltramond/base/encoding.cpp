/*
 * Turns UTF-16 text into bytes and back, with one shared set of encodings that is built at first
 * use and grows by code pages as they are asked for. Whole texts go through Encoding::Encode and
 * Decode, which make a fresh encoder or decoder and hand it everything as the last piece. Whoever
 * has pieces makes one and keeps it for that one text, since it carries state from piece to piece.
 * UTF-8 is decoded by hand; its encoding and all other conversions run through ICU.
 */
#include "veltramond/base/encoding.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <iterator>
#include <map>
#include <mutex>
#include <unicode/ucnv.h>
#include <unicode/ucnv_cb.h>

namespace veltramond::base {

using namespace std::string_view_literals;

namespace {

struct CloseConverter {
    void operator()(UConverter* converter) const { ucnv_close(converter); }
};
using Converter = std::unique_ptr<UConverter, CloseConverter>;

/// Null when this machine has none of that name.
Converter FindConverter(const std::string& name) {
    UErrorCode error = U_ZERO_ERROR;
    Converter converter(ucnv_open(name.c_str(), &error));
    // U_SUCCESS also accepts ICU's warnings, such as the one for an ambiguous alias, which still
    // come with a usable converter.
    return U_SUCCESS(error) ? std::move(converter) : nullptr;
}

Converter OpenConverter(const std::string& name) {
    Converter converter = FindConverter(name);
    if (!converter) throw NotSupportedException(u"The encoding is not available on this machine.");
    return converter;
}

}  // namespace

// Stands outside the unnamed namespace because Encoding names it as a friend: that is what lets it
// call the private constructor.
struct Encodings {
    static constexpr int Utf8CodePage = 65001;

    Encoding utf8{Utf8CodePage, "UTF-8", ""};
    Encoding utf8WithMark{Utf8CodePage, "UTF-8", "\xEF\xBB\xBF"};
    Encoding utf16{1200, "UTF-16LE", "\xFF\xFE"};
    Encoding utf16BigEndian{1201, "UTF-16BE", "\xFE\xFF"};
    Encoding utf16WithoutMark{1200, "UTF-16LE", ""};
    Encoding utf16BigEndianWithoutMark{1201, "UTF-16BE", ""};
    // The suffix keeps the zero bytes. As a plain literal this mark would end after FF FE and
    // equal that of UTF-16, and the next one would lose all its bytes.
    Encoding utf32{12000, "UTF-32LE", "\xFF\xFE\0\0"sv};
    Encoding utf32BigEndian{12001, "UTF-32BE", "\0\0\xFE\xFF"sv};

    // Guards byCodePage only; the encodings above do not change once All() has built them.
    std::mutex lock;
    std::map<int, std::unique_ptr<Encoding>> byCodePage;

    static Encodings& All() {
        static Encodings all;
        return all;
    }

    const Encoding* Find(int codePage, const std::string& otherName) {
        // One per number: 65001 gives UTF-8 without a mark, 1200 gives UTF-16 with one. The other
        // variants are not found by number.
        for (const auto* encoding : {&utf8, &utf16, &utf16BigEndian, &utf32, &utf32BigEndian}) {
            if (encoding->codePage == codePage) return encoding;
        }
        std::lock_guard guard(lock);
        auto [entry, isNew] = byCodePage.try_emplace(codePage);
        // An entry stays as the first call left it, even null: later calls neither ask ICU again
        // nor look at their otherName. Entries are not removed, so the pointer outlasts the lock.
        if (!isNew) return entry->second.get();
        std::string number = std::to_string(codePage);
        for (const std::string& name : {"windows-" + number, "cp" + number, otherName}) {
            // The first name that ICU opens wins: for 437 these are "windows-437", "cp437", then
            // otherName. The converter opened here is only a test and closes at once.
            if (!entry->second && !name.empty() && FindConverter(name))
                entry->second.reset(new Encoding(codePage, name, ""));
        }
        return entry->second.get();
    }
};

namespace {

// Where the code pages of DOS have the micro sign, ICU has the Greek letter, which nobody types.
constexpr char16_t MicroSign = 0xB5;
constexpr char16_t GreekMu = 0x3BC;
// Decoder and encoder must go by the same list, since one undoes what the other does. Elsewhere,
// as in Greek code pages, both characters pass unchanged.
bool HasMicroSignForMu(int codePage) {
    constexpr int codePages[] = {437, 860, 861, 862, 863, 865};
    return std::ranges::find(codePages, codePage) != std::end(codePages);
}

class ConverterDecoder final : public Encoding::Decoder {
public:
    ConverterDecoder(const std::string& name, bool hasMicroSignForMu)
        : converter(OpenConverter(name)), hasMicroSignForMu(hasMicroSignForMu) {
        UErrorCode error = U_ZERO_ERROR;
        // ICU keeps this pointer for its callback, so the decoder has to stay at its address as
        // long as the converter lives.
        ucnv_setToUCallBack(converter.get(), &Replace, this, nullptr, nullptr, &error);
    }

    void Decode(std::string_view bytes, bool isLast, std::u16string& text) override {
        size_t formerLength = text.size();
        const char* source = bytes.data();
        const char* end = source + bytes.size();
        UErrorCode error = U_BUFFER_OVERFLOW_ERROR;
        while (error == U_BUFFER_OVERFLOW_ERROR) {
            size_t length = text.size();
            // One unit per byte is usually enough; if not, ICU has moved source and target on, and
            // the next round continues there. The minimum of 16 makes room for output that ICU
            // still holds when no bytes are left.
            text.resize(length + std::max<size_t>(end - source, 16));
            UChar* target = text.data() + length;
            error = U_ZERO_ERROR;
            ucnv_toUnicode(converter.get(), &target, text.data() + text.size(), &source, end, nullptr, isLast, &error);
            text.resize(target - text.data());
        }
        // Begins at formerLength, because what stood in text before belongs to the caller.
        if (hasMicroSignForMu) std::replace(text.begin() + formerLength, text.end(), GreekMu, MicroSign);
    }

private:
    static void Replace(const void* decoder, UConverterToUnicodeArgs* arguments, const char*, int32_t,
                        UConverterCallbackReason reason, UErrorCode* error) {
        // Resetting, closing and cloning a converter also call this, with higher reasons. They are
        // no invalid bytes, and closing happens while the decoder is being destroyed.
        if (reason > UCNV_IRREGULAR) return;
        // Clearing the error afterwards tells ICU that the bytes are dealt with; otherwise the
        // conversion would stop here.
        ++static_cast<ConverterDecoder*>(const_cast<void*>(decoder))->invalidCount;
        *error = U_ZERO_ERROR;
        // ICU itself would take a control character for some encodings.
        ucnv_cbToUWriteUChars(arguments, u"\uFFFD", 1, 0, error);
    }

    Converter converter;
    bool hasMicroSignForMu;
};

class ConverterEncoder final : public Encoding::Encoder {
public:
    ConverterEncoder(const std::string& name, bool isUnicode, bool hasMicroSignForMu)
        : converter(OpenConverter(name)), hasMicroSignForMu(hasMicroSignForMu) {
        UErrorCode error = U_ZERO_ERROR;
        ucnv_setSubstString(converter.get(), isUnicode ? u"\uFFFD" : u"?", 1, &error);
    }

    std::string Encode(std::u16string_view text, bool isLast) override {
        // Declared out here because text may view it until the loop below has ended.
        std::u16string changed;
        if (hasMicroSignForMu && text.find(MicroSign) != text.npos) {
            changed = text;
            std::ranges::replace(changed, MicroSign, GreekMu);
            text = changed;
        }
        const UChar* source = text.data();
        const UChar* end = source + text.size();
        std::string bytes;
        UErrorCode error = U_BUFFER_OVERFLOW_ERROR;
        while (error == U_BUFFER_OVERFLOW_ERROR) {
            size_t length = bytes.size();
            // A guess that may be too small: 100 units get 150 bytes, but 100 Chinese characters
            // in UTF-8 need 300 and take further rounds.
            bytes.resize(length + std::max<size_t>((end - source) * 3 / 2, 16));
            char* target = bytes.data() + length;
            error = U_ZERO_ERROR;
            ucnv_fromUnicode(converter.get(), &target, bytes.data() + bytes.size(), &source, end, nullptr, isLast, &error);
            bytes.resize(target - bytes.data());
        }
        return bytes;
    }

private:
    Converter converter;
    bool hasMicroSignForMu;
};

// Nearly every file is UTF-8, and most of it ASCII: eight bytes at a time.
class Utf8Decoder final : public Encoding::Decoder {
public:
    void Decode(std::string_view bytes, bool isLast, std::u16string& text) override {
        size_t start = text.size();
        // No character gives more units than it has bytes (four bytes give two, an invalid byte
        // one), so writing through out needs no checks.
        text.resize(start + pending.size() + bytes.size());
        char16_t* out = text.data() + start;
        if (pending.empty() || DecodePending(bytes, isLast, out)) DecodeWhole(bytes, isLast, out);
        text.resize(out - text.data());
    }

private:
    // Completes the character that the last piece cut, and takes its bytes away; false when it is still cut.
    bool DecodePending(std::string_view& bytes, bool isLast, char16_t*& out) {
        // At most three more bytes belong to it.
        size_t taken = std::min<size_t>(bytes.size(), 3);
        size_t before = pending.size();
        pending.append(bytes.substr(0, taken));
        bool endsHere = isLast && taken == bytes.size();
        size_t used = 0;
        while (used < before) {
            size_t length = DecodeOne(std::string_view(pending).substr(used), endsHere, out);
            // With three bytes added, even a four-byte character is complete. So 0 means that the
            // piece was shorter, and pending now holds all of it.
            if (length == 0) {
                pending.erase(0, used);
                return false;
            }
            used += length;
        }
        // With E2 pending and 82 AC 41 arriving, the character takes 3 bytes, 1 of them old: 2 are
        // removed, and 41 is left for DecodeWhole.
        bytes.remove_prefix(used - before);
        pending.clear();
        return true;
    }

    // All characters but one that the end of the piece cuts.
    void DecodeWhole(std::string_view bytes, bool isLast, char16_t*& out) {
        const char* next = bytes.data();
        const char* end = next + bytes.size();
        while (next < end) {
            while (end - next >= 8) {
                uint64_t word;
                std::memcpy(&word, next, 8);
                // A set high bit in one of the eight bytes means that not all are ASCII.
                if (word & 0x8080808080808080u) break;
                for (int i = 0; i < 8; ++i) out[i] = static_cast<unsigned char>(next[i]);
                next += 8;
                out += 8;
            }
            // DecodeOne reads its first byte unasked, so it may not get an empty rest.
            if (next == end) break;
            size_t length = DecodeOne({next, static_cast<size_t>(end - next)}, isLast, out);
            if (length == 0) {
                pending.assign(next, end);
                break;
            }
            next += length;
        }
    }

    // Writes one character and answers how many bytes it took; 0 when more bytes are needed. Each invalid sequence
    // becomes one U+FFFD, as long as it could have begun a character.
    size_t DecodeOne(std::string_view bytes, bool isLast, char16_t*& out) {
        auto byte = [&](size_t i) { return static_cast<unsigned char>(bytes[i]); };
        unsigned char lead = byte(0);
        if (lead < 0x80) {
            *out++ = lead;
            return 1;
        }
        // C0 and C1 could only begin overlong forms, F5 and above lie beyond Unicode, and 80 to BF
        // only continue a character.
        size_t length = lead >= 0xC2 && lead < 0xE0   ? 2
                        : lead >= 0xE0 && lead < 0xF0 ? 3
                        : lead >= 0xF0 && lead < 0xF5 ? 4
                                                      : 0;
        auto replace = [&](size_t count) {
            ++invalidCount;
            *out++ = 0xFFFD;
            return count;
        };
        if (length == 0) return replace(1);

        // The second byte's range keeps out overlong forms, surrogates and what lies beyond U+10FFFF.
        unsigned char low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
        unsigned char high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
        // Keeps the payload bits of the lead. For E2 82 AC: 2, then 2 << 6 | 2 = 0x82, then 0x82
        // << 6 | 0x2C = 0x20AC, the euro sign.
        char32_t codePoint = lead & (0xFF >> (length + 1));
        for (size_t i = 1; i < length; ++i) {
            if (i == bytes.size()) {
                return isLast ? replace(i) : 0;
            }
            // The offending byte is not taken, as it may begin a character: E2 82 41 gives one
            // U+FFFD, then "A".
            if (byte(i) < low || byte(i) > high) return replace(i);
            codePoint = codePoint << 6 | (byte(i) & 0x3F);
            low = 0x80;
            high = 0xBF;
        }
        ++wideCount;
        // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves a subtraction: U+1F600 gives D83D and
        // DE00.
        if (codePoint < 0x10000) {
            *out++ = static_cast<char16_t>(codePoint);
        } else {
            *out++ = static_cast<char16_t>(0xD7C0 + (codePoint >> 10));
            *out++ = static_cast<char16_t>(0xDC00 + (codePoint & 0x3FF));
        }
        return length;
    }

    std::string pending;
};

}  // namespace

const Encoding& Encoding::Utf8() {
    return Encodings::All().utf8;
}
const Encoding& Encoding::Utf8WithMark() {
    return Encodings::All().utf8WithMark;
}
const Encoding& Encoding::Utf16() {
    return Encodings::All().utf16;
}
const Encoding& Encoding::Utf16BigEndian() {
    return Encodings::All().utf16BigEndian;
}
const Encoding& Encoding::Utf16WithoutMark() {
    return Encodings::All().utf16WithoutMark;
}
const Encoding& Encoding::Utf16BigEndianWithoutMark() {
    return Encodings::All().utf16BigEndianWithoutMark;
}
const Encoding& Encoding::Utf32() {
    return Encodings::All().utf32;
}
const Encoding& Encoding::Utf32BigEndian() {
    return Encodings::All().utf32BigEndian;
}
const Encoding* Encoding::ForCodePage(int codePage, const std::string& otherName) {
    return Encodings::All().Find(codePage, otherName);
}

// Needs the first four bytes to tell UTF-32 from UTF-16: FF FE alone counts as UTF-16.
const Encoding* Encoding::FromMark(std::string_view bytes) {
    auto& all = Encodings::All();
    // UTF-32 before UTF-16, whose mark it begins with.
    for (const auto* encoding : {&all.utf8WithMark, &all.utf32, &all.utf32BigEndian, &all.utf16, &all.utf16BigEndian}) {
        if (bytes.starts_with(encoding->mark)) return encoding;
    }
    return nullptr;
}

std::u16string Encoding::Name() const {
    return FromUtf8(converterName);
}

std::string Encoding::Encode(std::u16string_view text, bool* hasLoss) const {
    if (hasLoss) *hasLoss = false;
    std::string bytes = MakeEncoder()->Encode(text, true);
    // Compares the whole way there and back, since a "?" in the bytes may have been in the text.
    if (hasLoss) *hasLoss = Decode(bytes) != text;
    return bytes;
}

std::u16string Encoding::Decode(std::string_view bytes) const {
    const Encoding* marked = FromMark(bytes);
    // Compares code pages, not objects, so that Utf8() skips a mark too, while windows-1252 keeps
    // EF BB BF as three characters.
    if (marked && marked->codePage == codePage) bytes.remove_prefix(marked->mark.size());
    std::u16string text;
    MakeDecoder()->Decode(bytes, true, text);
    return text;
}

std::unique_ptr<Encoding::Decoder> Encoding::MakeDecoder() const {
    if (codePage == Encodings::Utf8CodePage) return std::make_unique<Utf8Decoder>();
    return std::make_unique<ConverterDecoder>(converterName, HasMicroSignForMu(codePage));
}

std::unique_ptr<Encoding::Encoder> Encoding::MakeEncoder() const {
    return std::make_unique<ConverterEncoder>(converterName, IsUnicode(), HasMicroSignForMu(codePage));
}

}  // namespace veltramond::base
