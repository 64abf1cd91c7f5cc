#pragma once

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
    static const Encoding& Utf32();
    static const Encoding& Utf32BigEndian();
    /// Windows code pages; null for one that this machine cannot convert.
    static const Encoding* ForCodePage(int codePage);
    /// The encoding whose byte-order mark the bytes begin with, or null.
    static const Encoding* FromMark(std::string_view bytes);

    int CodePage() const { return codePage; }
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
        /// Whether some bytes were no UTF-8. Other encodings don't tell.
        bool HasLoss() const { return hasLoss; }

    protected:
        bool hasLoss = false;
    };
    std::unique_ptr<Decoder> MakeDecoder() const;

private:
    friend struct Encodings;
    Encoding(int codePage, std::string converterName, std::string_view mark)
        : codePage(codePage), converterName(std::move(converterName)), mark(mark) {}

    int codePage;
    std::string converterName;
    std::string_view mark;
};

}  // namespace veltramond::base
