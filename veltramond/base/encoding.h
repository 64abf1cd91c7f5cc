#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace veltramond::base {

/// A way to store text as bytes. There is one object per encoding, alive as long as the process.
class Encoding {
public:
    static const Encoding& Utf8();
    /// UTF-8 whose files begin with a byte-order mark.
    static const Encoding& Utf8WithMark();
    static const Encoding& Utf16();
    static const Encoding& Utf16BigEndian();
    // As some programs write it.
    static const Encoding& Utf16WithoutMark();
    static const Encoding& Utf16BigEndianWithoutMark();
    static const Encoding& Utf32();
    static const Encoding& Utf32BigEndian();
    /// Windows code pages; null for one that this machine cannot convert. Some are known only by another name.
    static const Encoding* ForCodePage(int codePage, const std::string& otherName = {});
    /// The encoding whose byte-order mark the bytes begin with, or null.
    static const Encoding* FromMark(std::string_view bytes);

    /// Such as "UTF-8" or "windows-1252".
    std::u16string Name() const;
    int CodePage() const { return codePage; }
    /// Whether it has all characters.
    bool IsUnicode() const { return converterName.starts_with("UTF"); }
    /// The bytes that a file in this encoding begins with; often none.
    std::string_view Mark() const { return mark; }

    /// Without a mark. What the encoding lacks becomes "?", and hasLoss tells of it.
    std::string Encode(std::u16string_view text, bool* hasLoss = nullptr) const;
    /// All bytes at once, a mark at their start skipped. Invalid ones become U+FFFD.
    std::u16string Decode(std::string_view bytes) const;

    /// Decodes bytes that arrive in pieces; a character may be cut by the end of one. Marks are the caller's business.
    class Decoder {
    public:
        virtual ~Decoder() = default;
        /// Appends to text. The last piece flushes what is incomplete.
        virtual void Decode(std::string_view bytes, bool isLast, std::u16string& text) = 0;
        /// How many U+FFFD stand for bytes that are no characters.
        int64_t InvalidCount() const { return invalidCount; }
        /// How many characters were no ASCII. Only UTF-8 tells.
        int64_t WideCount() const { return wideCount; }

    protected:
        int64_t invalidCount = 0;
        int64_t wideCount = 0;
    };
    std::unique_ptr<Decoder> MakeDecoder() const;

    /// Encodes a text that arrives in pieces; a character may be cut by the end of one. Some encodings switch between sets
    /// of characters, so that what a piece looks like depends on those before it.
    class Encoder {
    public:
        virtual ~Encoder() = default;
        /// The last piece ends what is open.
        virtual std::string Encode(std::u16string_view text, bool isLast) = 0;
    };
    std::unique_ptr<Encoder> MakeEncoder() const;

private:
    friend struct Encodings;
    Encoding(int codePage, std::string converterName, std::string_view mark)
        : codePage(codePage), converterName(std::move(converterName)), mark(mark) {}

    int codePage;
    std::string converterName;
    std::string_view mark;
};

}  // namespace veltramond::base
