#pragma once

#include "veltramond/ui/names.h"

#include <any>
#include <string>
#include <vector>

namespace veltramond::ui {

/// Which way a position is translated. PositiveTracking may be added to both.
enum class TextProviderTranslateModes : int { FromSourceText = 0, ToSourceText = 1, PositiveTracking = 2 };

constexpr TextProviderTranslateModes operator|(TextProviderTranslateModes left, TextProviderTranslateModes right) {
    return static_cast<TextProviderTranslateModes>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(TextProviderTranslateModes set, TextProviderTranslateModes any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// Gives a layout its text, which may leave out parts of the source text, or show only a part of it. Positions count UTF-16
/// units.
class ITextProvider {
public:
    virtual ~ITextProvider() = default;

    virtual int Length() const = 0;
    virtual std::u16string GetSubstring(int characterIndex, int length) const = 0;
    /// From a position of the source text to one of this text, or back. Where parts of the source are left out, tracking
    /// matters: to the source, it leads behind the hidden part and not in front of it; from the source, it tells a hidden
    /// position by answering with the complement (~) of the nearest one.
    virtual int Translate(int characterIndex, TextProviderTranslateModes mode) const = 0;
};

/// A text, or a piece of a longer one that starts at the given position there.
class StringTextProvider : public ITextProvider {
public:
    explicit StringTextProvider(std::u16string text, int startCharacterIndex = 0)
        : text(std::move(text)), startCharacterIndex(startCharacterIndex) {}

    int StartCharacterIndex() const { return startCharacterIndex; }
    int Length() const override { return static_cast<int>(text.size()); }
    std::u16string GetSubstring(int characterIndex, int length) const override;
    /// A position that is no character of the text is an ArgumentOutOfRangeException.
    int Translate(int characterIndex, TextProviderTranslateModes mode) const override;

private:
    std::u16string text;
    int startCharacterIndex;
};

/// An empty box between characters, where something else will be shown. In the text it takes one character.
struct TextSpacer {
    /// Of that character: spacers in front of it count.
    int characterIndex = 0;
    platform::Size size;
    /// From the top of the box to the baseline that it stands on.
    double baseline = 0;
    /// By which the owner knows it again.
    std::any key;
};

/// The text of another provider with a character for each spacer.
class SpacerTextProvider : public ITextProvider {
public:
    static constexpr char16_t SpacerText = u'_';

    SpacerTextProvider(Ref<const ITextProvider> wrappedProvider, std::vector<TextSpacer> spacers);

    /// By their positions.
    const std::vector<TextSpacer>& Spacers() const { return spacers; }
    int Length() const override { return wrappedProvider->Length() + static_cast<int>(spacers.size()); }
    std::u16string GetSubstring(int characterIndex, int length) const override;
    int Translate(int characterIndex, TextProviderTranslateModes mode) const override;

private:
    Ref<const ITextProvider> wrappedProvider;
    std::vector<TextSpacer> spacers;
};

}  // namespace veltramond::ui
