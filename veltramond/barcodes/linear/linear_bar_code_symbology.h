#pragma once

#include "veltramond/barcodes/bar_code_symbology.h"

#include <vector>

namespace veltramond::barcodes {

class DrawingContext;

/// The elements of a symbol, from left to right. Bars and spaces are up to four modules wide, or narrow and wide. Around the
/// elements of each character stand a start and an end: an encoded character stands for the next one of the text that is
/// shown, a control character for none.
enum class LinearBarCodeSymbologyInstruction {
    Black1 = 0,
    Black2 = 1,
    Black3 = 2,
    Black4 = 3,
    // Less high than the others
    BlackAscender2 = 4,
    BlackDescender2 = 5,
    BlackHalfDescender2 = 6,
    BlackHalfTracker2 = 7,
    White1 = 8,
    White2 = 9,
    White3 = 10,
    White4 = 11,
    ControlCharacterStart = 12,
    EncodedCharacterStart = 13,
    CharacterEnd = 14,
};

/// Where the text stands. QuietZoneExtension puts the first and the last character beside the bars,
/// QuietZoneExtensionLeft only the first.
enum class LinearBarCodeValueDisplayStyle {
    None = 0,
    Centered = 1,
    LeftAligned = 2,
    RightAligned = 3,
    CharactersAlignedWithBars = 4,
    QuietZoneExtension = 5,
    QuietZoneExtensionLeft = 6,
};

/// A symbol of bars and spaces, with its text below. All lengths are those of zoom 1, where a narrow bar is 1 wide.
///
/// A subclass writes each value as letters, one for each instruction (see GetInstructionChar).
class LinearBarCodeSymbology : public BarCodeSymbology {
    CLASS(LinearBarCodeSymbology, BarCodeSymbology)
public:
    using Instruction = LinearBarCodeSymbologyInstruction;

    PROPERTY(double, BarHeight)
    /// A long symbol is at least so high for its width.
    PROPERTY(double, MinBarHeightWidthRatio)
    /// How much wider than narrow elements the wide ones are, from 2 to 10. Symbols of modules ignore it.
    PROPERTY(double, BarWidthRatio)
    PROPERTY(platform::Thickness, QuietZoneThickness)
    PROPERTY(LinearBarCodeValueDisplayStyle, ValueDisplayStyle)
    /// How far bars without text below reach down beside it.
    PROPERTY(double, ValueIntrusionOffset)
    /// The text below the bars.
    READ_ONLY_PROPERTY(std::optional<std::u16string>, DisplayValue)

    static char16_t GetInstructionChar(Instruction instruction);
    double GetInstructionBarWidth(Instruction instruction) const;

    const std::optional<std::u16string>& BarData() const { return barData; }
    /// Marks each character below its bars, those with a text in blue: for whoever writes a symbology.
    void SetAreCharacterMarkersVisible(bool value);

protected:
    struct Symbol {
        std::u16string barData;
        std::u16string displayValue;
    };
    virtual Symbol Encode(const std::u16string& value) const = 0;
    /// Whether BarWidthRatio applies.
    virtual bool HasWideBars() const { return false; }

    /// A setting has changed what the value becomes.
    void UpdateBarData();
    void OnValueChanged(const std::optional<std::u16string>& oldValue,
                        const std::optional<std::u16string>& newValue) override;
    Size MeasureDesiredSize(Size available) const override;
    void Render(platform::Canvas& canvas, const Rect& bounds) const override;

    // What subclasses write bar data with
    enum class Character { Control, Encoded };
    /// Bars and spaces in turn, by their widths: "211" is a wide bar, a narrow space and a narrow bar.
    static std::u16string Elements(std::string_view widths, bool beginsWithSpace = false);
    static void AppendCharacter(std::u16string& barData, Character kind, std::u16string_view elements);
    static constexpr std::u16string_view Digits = u"0123456789";
    /// From the last digit on, they count three times and once in turn; with this one the sum ends in 0.
    static char16_t CheckDigitOf(std::u16string_view digits);

    // What ValidateValue answers with: "The value … cannot be used with … because …."
    std::u16string Refuse(std::u16string_view value, std::u16string_view reason) const;
    std::u16string RefuseCharacter(std::u16string_view value, size_t index, std::u16string_view place = {}) const;
    /// None as long as all characters are among these.
    std::optional<std::u16string> RefuseOthers(std::u16string_view value, std::u16string_view characters) const;
    std::optional<std::u16string> RefuseBeyond(std::u16string_view value, char16_t last) const;

private:
    struct Element {
        Instruction instruction;
        double x;
        double width;
    };
    struct TextRange {
        double x1;
        double x2;
        std::u16string text;
        double sizeAdjust = 0;
    };

    /// How high the bars are: without text below them, and with it.
    struct BarHeights {
        double full;
        double aboveText;
    };

    /// All instructions at their places. Those without a width are there too.
    std::vector<Element> LayElements(double start) const;
    double WidthOf(const std::u16string& text) const;
    /// The height of a line of text.
    double TextHeight() const;
    std::vector<TextRange> GetTextRanges(const std::vector<Element>& elements, double x, double width) const;
    std::vector<TextRange> GetQuietZoneRanges(const std::vector<Element>& elements, std::u16string text, double x,
                                              double width) const;

    void DrawBars(DrawingContext& context, const std::vector<Element>& elements, const std::vector<TextRange>& ranges,
                  double top, BarHeights heights) const;
    static void DrawMarkers(DrawingContext& context, const std::vector<Element>& elements, double top);
    void DrawTexts(DrawingContext& context, const std::vector<TextRange>& ranges, double bottom) const;

    std::optional<std::u16string> barData;
    bool areCharacterMarkersVisible = false;
};

}  // namespace veltramond::barcodes

ENUMERATION(veltramond::barcodes::LinearBarCodeValueDisplayStyle, u"LinearBarCodeValueDisplayStyle", {u"None", 0},
            {u"Centered", 1}, {u"LeftAligned", 2}, {u"RightAligned", 3}, {u"CharactersAlignedWithBars", 4},
            {u"QuietZoneExtension", 5}, {u"QuietZoneExtensionLeft", 6})
