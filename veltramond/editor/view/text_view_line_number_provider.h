#pragma once

#include "veltramond/editor/names.h"

#include <string>

namespace veltramond::editor {

class ITextViewLine;
class TextView;

/// A service through which a language numbers its lines in another way.
class ITextViewLineNumberProvider {
    INTERFACE(ITextViewLineNumberProvider)
public:
    virtual ~ITextViewLineNumberProvider() = default;
    /// The text that needs the most room.
    virtual std::u16string GetLargestLineNumberText(TextView& view) const = 0;
    /// Empty for a line without a number.
    virtual std::u16string GetLineNumberText(const ITextViewLine& viewLine) const = 0;
};

/// Counts the lines of the document from its own origin.
class DefaultTextViewLineNumberProvider final : public Object, public ITextViewLineNumberProvider {
    CLASS(DefaultTextViewLineNumberProvider, Object)
public:
    static const Ref<ITextViewLineNumberProvider>& Instance();

    std::u16string GetLargestLineNumberText(TextView& view) const override;
    std::u16string GetLineNumberText(const ITextViewLine& viewLine) const override;
};

}  // namespace veltramond::editor
