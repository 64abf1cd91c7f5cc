/*
 * Makes random GUIDs and converts them from and to text. The bytes are kept in the order in which
 * the text shows them, so Parse reads back what ToString writes in each of its formats, whatever
 * the machine's byte order.
 */
#include "veltramond/base/guid.h"

#include <cstring>
#include <random>

namespace veltramond::base {

Guid Guid::NewGuid() {
    // One for each thread, so that no lock is needed.
    thread_local std::random_device source;
    Guid guid;
    for (size_t i = 0; i < guid.bytes.size(); i += 4) {
        uint32_t random = source();
        std::memcpy(&guid.bytes[i], &random, 4);
    }
    // Marks the GUID as version 4, a random one: 0xAB becomes 0x4B. The next line sets the variant
    // in the same way.
    guid.bytes[6] = (guid.bytes[6] & 0x0F) | 0x40;
    guid.bytes[8] = (guid.bytes[8] & 0x3F) | 0x80;
    return guid;
}

std::optional<Guid> Guid::Parse(std::u16string_view text) {
    bool hasFrame = text.size() == 38 &&
                    ((text.front() == u'{' && text.back() == u'}') || (text.front() == u'(' && text.back() == u')'));
    if (hasFrame) text = text.substr(1, 36);
    if (text.size() != 36 && (text.size() != 32 || hasFrame)) return std::nullopt;

    Guid guid;
    size_t digits = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text.size() == 36 && (i == 8 || i == 13 || i == 18 || i == 23)) {
            if (text[i] != u'-') return std::nullopt;
            continue;
        }
        // Makes capitals small. Digits are tested on the unit itself, as this would also turn the
        // control character 0x10 into a "0".
        char16_t unit = text[i] | 0x20;
        int digit = text[i] >= u'0' && text[i] <= u'9' ? text[i] - u'0'
                    : unit >= u'a' && unit <= u'f'     ? unit - u'a' + 10
                                                       : -1;
        if (digit < 0) return std::nullopt;
        // The first digit of a pair moves up when the second comes: "4b" gives 4, then 0x4B.
        guid.bytes[digits / 2] = static_cast<uint8_t>(guid.bytes[digits / 2] << 4 | digit);
        ++digits;
    }
    return guid;
}

std::u16string Guid::ToString(char format) const {
    std::u16string text;
    for (size_t i = 0; i < bytes.size(); ++i) {
        if (format != 'N' && (i == 4 || i == 6 || i == 8 || i == 10)) text += u'-';
        text += u"0123456789abcdef"[bytes[i] >> 4];
        text += u"0123456789abcdef"[bytes[i] & 15];
    }
    if (format == 'B') return u"{" + text + u"}";
    if (format == 'P') return u"(" + text + u")";
    return text;
}

}  // namespace veltramond::base
