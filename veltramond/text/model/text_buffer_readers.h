#pragma once

#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::text {

/// Reads a string tree, leaf by leaf. Copying it is cheap.
class StringTreeWalker final : public ITextBufferReader {
public:
    explicit StringTreeWalker(StringTree tree) : StringTreeWalker(std::move(tree), TextPosition::Zero, 0) {}
    /// An offset outside the text is an ArgumentOutOfRangeException.
    StringTreeWalker(StringTree tree, const TextPosition& initialPosition, int32_t initialOffset);

    int32_t Length() const override { return tree.Length(); }
    std::unique_ptr<ITextBufferReader> Clone() const override;

private:
    TextRun FindRun(int32_t place) const override { return tree.RunAt(place); }
    std::optional<TextPosition> FindPosition(int32_t place) const override;

    StringTree tree;
};

/// Reads a plain string, such as an expression that somebody typed. The string is its own.
class StringTextBufferReader final : public ITextBufferReader {
public:
    explicit StringTextBufferReader(std::u16string text) : StringTextBufferReader(std::move(text), TextPosition::Zero, 0) {}
    /// Starts at an offset, and counts positions from the given one.
    StringTextBufferReader(std::u16string text, const TextPosition& position, int32_t offset);

    int32_t Length() const override { return static_cast<int32_t>(text->size()); }
    std::unique_ptr<ITextBufferReader> Clone() const override;

private:
    TextRun FindRun(int32_t) const override { return {*text, 0}; }

    base::Ref<const std::u16string> text;
};

/// Reads a hidden header, another reader's text and a hidden footer as one text. Offset 0 is the start of the middle text,
/// so that offsets in it are those of the document.
class WrappedTextBufferReader final : public ITextBufferReader {
public:
    /// The wrapped reader may have no header of its own.
    WrappedTextBufferReader(std::unique_ptr<ITextBufferReader> wrappedReader, std::u16string headerText,
                            std::u16string footerText);

    int32_t Length() const override { return wrappedReader->Length() + static_cast<int32_t>(footerText.size()); }
    int32_t OffsetDelta() const override { return static_cast<int32_t>(headerText.size()); }
    TextPosition PositionDelta() const override;
    std::unique_ptr<ITextBufferReader> Clone() const override;

private:
    TextRun FindRun(int32_t place) const override;

    std::unique_ptr<ITextBufferReader> wrappedReader;
    std::u16string headerText;
    std::u16string footerText;
};

}  // namespace veltramond::text
