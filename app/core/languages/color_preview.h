#pragma once

#include "veltramond/editor/view/adornments/decoration_adornment_manager.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/text/lexing/tagging/tagger.h"

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// Says that a text names a colour.
class ColorPreviewTag final : public base::Object {
    CLASS(ColorPreviewTag, base::Object)
public:
    explicit ColorPreviewTag(platform::Color color) : color(color) {}
    platform::Color Color() const { return color; }

private:
    platform::Color color;
};

/// Finds colours as style sheets write them: #rgb, #rrggbb, #aarrggbb, rgb(…) and rgba(…), in any letter case.
class ColorPreviewTagger : public text::TaggerBase<ColorPreviewTag> {
    CLASS(ColorPreviewTagger, text::TaggerBase<ColorPreviewTag>)
public:
    explicit ColorPreviewTagger(const base::Ref<text::CodeDocument>& document) : ColorPreviewTagger(document, true) {}

    bool GetTags(const text::TagRequest& request, const text::TagSink<ColorPreviewTag>& sink) override;

protected:
    ColorPreviewTagger(const base::Ref<text::CodeDocument>& document, bool canFindFunctions);

private:
    bool canFindFunctions;
};

/// Markup knows the colours with "#" only.
class HexOnlyColorPreviewTagger final : public ColorPreviewTagger {
    CLASS(HexOnlyColorPreviewTagger, ColorPreviewTagger)
public:
    explicit HexOnlyColorPreviewTagger(const base::Ref<text::CodeDocument>& document)
        : ColorPreviewTagger(document, false) {}
};

/// Underlines the name of each colour with a bar in that colour. It looks for them in what a frame shows, so that long lines
/// and large files cost no more than others.
class ColorPreviewAdornmentManager final : public editor::DecorationAdornmentManager {
    CLASS(ColorPreviewAdornmentManager, editor::DecorationAdornmentManager)
public:
    explicit ColorPreviewAdornmentManager(editor::TextView& view);

    /// Of an editor: whether its views show the bars.
    ATTACHED_PROPERTY(bool, IsColorPreviewEnabled)

protected:
    void OnConstructed() override;
    void OnClosed() override;

private:
    void AddAdornmentsToViewLine(editor::AdornmentChangeReason, const base::Ref<editor::TextViewLine>&) override {}
    void Draw(editor::TextViewDrawContext& context) const;

    base::Ref<editor::TextViewTagAggregator<ColorPreviewTag>> tags;
    base::Ref<editor::Adornment> bars;
    base::Subscription optionChanged;
};

/// Gives a language the bars.
template <class TaggerClass = ColorPreviewTagger>
void RegisterColorPreview(text::SyntaxLanguage& language);
extern template void RegisterColorPreview<ColorPreviewTagger>(text::SyntaxLanguage&);
extern template void RegisterColorPreview<HexOnlyColorPreviewTagger>(text::SyntaxLanguage&);

}  // namespace veltramond::app
