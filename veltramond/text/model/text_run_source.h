#pragma once

#include <cstdint>
#include <string_view>

namespace veltramond::text {

/// A stretch of a text that lies in one piece of memory. It begins at the offset `start` of the text.
struct TextRun {
    std::u16string_view characters;
    int32_t start = 0;

    /// Whether it holds the character at an offset of the text.
    bool Holds(int32_t offset) const { return static_cast<uint32_t>(offset - start) < characters.size(); }
    char16_t operator[](int32_t offset) const { return characters[offset - start]; }
    int32_t End() const { return start + static_cast<int32_t>(characters.size()); }
};

/// A text as a matcher reads it: long runs, such as the leaves of a string tree. The source is asked only when a match
/// leaves the run that it had.
class TextRunSource {
public:
    virtual ~TextRunSource() = default;
    virtual int32_t Length() const = 0;
    /// The run that holds the character at an offset from 0 to Length() - 1. It stays valid until the next call.
    virtual TextRun RunAt(int32_t offset) = 0;
};

/// A text that lies in memory as a whole. It must outlive the source.
class FlatTextRunSource final : public TextRunSource {
public:
    explicit FlatTextRunSource(std::u16string_view text) : text(text) {}
    int32_t Length() const override { return static_cast<int32_t>(text.size()); }
    TextRun RunAt(int32_t) override { return {text, 0}; }

private:
    std::u16string_view text;
};

}  // namespace veltramond::text
