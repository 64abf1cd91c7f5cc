#pragma once

#include "veltramond/base/guid.h"
#include "veltramond/editor/view/editor_settings.h"
#include "veltramond/editor/view/lines/text_view_line_collection.h"
#include "veltramond/editor/view/text_view_scroll_state.h"
#include "veltramond/editor/view/text_view_tagging.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/text/model/property_dictionary.h"

#include <memory>
#include <optional>

namespace veltramond::editor {

class AdornmentLayer;
class AdornmentLayerDefinition;
class AdornmentManagerBase;
class CollapsedRegionManager;
class Corvanta;
class HighlightingStyle;
class HighlightingStyleRegistry;
class LineShapes;
class TextAreaLayerStack;
class TextViewCanvasControl;
class TextViewLineManager;
struct TextViewEventArgs;

/// Shows the text of a control's document: what views on the screen and on paper have in common. It owns its lines, its
/// layers and its canvas, and whatever is in its properties. The control owns its views and outlives their use: whoever
/// keeps a view for later work keeps the control as well.
class TextView : public platform::ContentControl {
    CLASS(TextView, platform::ContentControl)
public:
    using PlainEvent = Event<TextView&, const base::EventArgs&>;
    using TextAreaLayoutEvent = Event<TextView&, const TextViewTextAreaLayoutEventArgs&>;

    ~TextView() override;

    editor::Corvanta& Corvanta() const { return corvanta; }
    const base::Guid& UniqueId() const { return uniqueId; }
    text::PropertyDictionary& Properties() { return properties; }

    // The text as the view shows it
    const Ref<text::TextSnapshot>& CurrentSnapshot() const;
    /// Offsets outside the text are clamped, positions beyond its end are its end. The empty position is -1.
    text::TextPosition OffsetToPosition(int32_t offset) const;
    int32_t PositionToOffset(const text::TextPosition& position) const;

    // Lines. Whoever asks for one gets it laid out.
    /// Those in view.
    TextViewLineCollection VisibleViewLines();
    /// The line that shows an offset, in view or not. At a soft line break, far affinity means the lower line.
    Ref<ITextViewLine> GetViewLine(int32_t offset, bool hasFarAffinity = true);
    Ref<ITextViewLine> GetViewLine(const text::TextPosition& position);
    /// So many lines further down, or up for a negative number; at the ends of the document the last one there is. With
    /// virtual space, there are lines below the end.
    Ref<ITextViewLine> GetViewLine(const ITextViewLine& line, int lineDelta, bool forceVirtualSpace = false);
    TextAreaLayoutEvent& TextAreaLayout() { return textAreaLayout; }
    /// For whoever shows scroll bars: another part of the text may be in view now. Comes before TextAreaLayout.
    PlainEvent& ScrollBarUpdateRequested() { return scrollBarUpdateRequested; }
    TextViewLineManager& ViewLineManager() { return *viewLineManager; }

    // What is in view
    const TextViewScrollState& ScrollState() const { return scrollState; }
    /// Takes effect with the next layout, which may correct it.
    void SetScrollState(const TextViewScrollState& value);
    READ_ONLY_PROPERTY(double, ZoomLevel)
    /// In unzoomed units, with the padding.
    virtual Size TextAreaSize() const = 0;
    /// Where the text area lies in the view.
    virtual Rect TextAreaViewportBounds() const = 0;
    /// Where everything lies that is zoomed with the text.
    virtual Rect ScrollableContentHostBounds() const = 0;
    virtual platform::Thickness TextAreaPadding() const { return {}; }

    // What plain text looks like, from the styles and the control's own settings
    const platform::Font& DefaultFont() { return GetPlainText().font; }
    Color DefaultForegroundColor() { return GetPlainText().foreground; }
    Color DefaultBackgroundColor() { return GetPlainText().background; }
    bool IsDefaultBackgroundColorLight();
    /// A style's colour, as it can be read on the view's background.
    Color ReadableForeground(Color foreground);
    /// The styles with such colours, for what tips and lists say about the code.
    Ref<editor::HighlightingStyleRegistry> ReadableStyles();
    double DefaultLineHeight() { return GetPlainText().lineHeight; }
    double DefaultCharacterWidth() { return GetPlainText().characterWidth; }
    double DefaultSpaceWidth() { return GetPlainText().spaceWidth; }
    void InvalidateDefaultFontProperties();
    /// For lines that nobody sees.
    editor::LineShapes& LineShapes();
    /// The colour of a brush that has one.
    static std::optional<Color> GetColor(const Ref<platform::Brush>& brush);
    /// A setting of the control that was set or bound on the control itself: it wins over styles. Null when it was not, and
    /// when the view does not care for such settings.
    Value GetOwnSetting(const platform::DependencyProperty& property) const;

    // What kinds of views decide for themselves
    virtual Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistry() const = 0;
    virtual editor::WordWrapMode WordWrapMode() const = 0;
    virtual bool IsWhitespaceVisible() const = 0;
    /// Whether the fonts and colours of the control count, beside the styles.
    virtual bool UseCorvantaDisplayItemProperties() const = 0;
    virtual bool ArePartiallyVisibleViewLinesAllowed() const { return true; }

    // Tags
    /// A new source for tags of one type.
    template <class T>
    Ref<TextViewTagAggregator<T>> CreateTagAggregator() {
        return Make<TextViewTagAggregator<T>>(*this, FollowsDocument());
    }
    // Those that lines are made of. Null once the view is closed.
    const auto& ClassificationTags() const { return classificationTags; }
    const auto& IntraTextSpacerTags() const { return intraTextSpacerTags; }
    const auto& IntraLineSpacerTags() const { return intraLineSpacerTags; }
    /// A closed view hides nothing.
    editor::CollapsedRegionManager* CollapsedRegionManager() const { return collapsedRegionManager.get(); }

    // Drawing
    const Ref<TextViewCanvasControl>& Canvas() const { return canvas; }
    /// Paints anew what is laid out: all of it, or what lies between two heights of the text area.
    void InvalidateRender();
    void InvalidateRender(double top, double bottom);
    /// Runs after each frame.
    virtual void OnRendered() {}
    const Ref<TextAreaLayerStack>& TextArea() const { return textArea; }
    /// The view's layer for a definition, made on first request.
    Ref<AdornmentLayer> GetAdornmentLayer(const AdornmentLayerDefinition& definition);
    /// Managers live until they close, and at most as long as the view.
    void AddAdornmentManager(Ref<AdornmentManagerBase> manager);
    void RemoveAdornmentManager(const AdornmentManagerBase& manager);

    // The end
    /// Ends the view's part in everything outside it. Its owner calls this before letting it go.
    virtual void Close();
    bool IsClosed() const { return classificationTags == nullptr; }
    PlainEvent& Closed() { return closed; }
    /// The margins that the view had are about to leave it.
    PlainEvent& MarginsDestroyed() { return marginsDestroyed; }

protected:
    TextView(editor::Corvanta& corvanta, Ref<text::TextSnapshot> initialSnapshot);
    void OnConstructed() override;

    virtual bool FollowsDocument() const { return true; }
    virtual void OnScrollStateChanged(const TextViewScrollState& /*oldState*/) {}
    virtual void OnZoomLevelChanged(double /*oldValue*/, double /*newValue*/) {}
    virtual void OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments);
    void OnViewChanged() override;

private:
    friend class LayoutPass;
    friend class TextViewLineManager;

    /// What plain text looks like, until a style or a setting changes.
    struct PlainText {
        platform::Font font;
        Color foreground;
        Color background;
        double lineHeight;
        double characterWidth;
        double spaceWidth;
    };
    const PlainText& GetPlainText();
    bool NeedsLighterColors();
    platform::Font ResolveFont(const HighlightingStyle& style) const;
    double ResolveFontSize(const HighlightingStyle& style) const;

    /// The state that a layout has come to.
    void CorrectScrollState(const TextViewScrollState& value) { scrollState = value; }

    editor::Corvanta& corvanta;
    const base::Guid uniqueId = base::Guid::NewGuid();
    text::PropertyDictionary properties;

    std::unique_ptr<TextViewLineManager> viewLineManager;
    TextViewScrollState scrollState;
    std::optional<PlainText> plainText;
    // Made when they are needed.
    Ref<editor::HighlightingStyleRegistry> lighterStyles;
    std::unique_ptr<editor::LineShapes> lineShapes;

    Ref<TextViewTagAggregator<text::IClassificationTag>> classificationTags;
    Ref<TextViewTagAggregator<IIntraTextSpacerTag>> intraTextSpacerTags;
    Ref<TextViewTagAggregator<IIntraLineSpacerTag>> intraLineSpacerTags;
    std::unique_ptr<editor::CollapsedRegionManager> collapsedRegionManager;

    Ref<TextAreaLayerStack> textArea;
    Ref<TextViewCanvasControl> canvas;
    std::vector<Ref<AdornmentManagerBase>> adornmentManagers;

    TextAreaLayoutEvent textAreaLayout;
    PlainEvent scrollBarUpdateRequested, marginsDestroyed, closed;
};

template <class TaggerClass>
Ref<text::Tagger> TextViewTaggerProvider<TaggerClass>::GetTagger(const Type& tagType, TextView& view) const {
    auto types = TagTypes();
    if (std::find(types.begin(), types.end(), &tagType) == types.end()) return nullptr;
    if (singletonKey.IsNull()) return factory(view);
    return view.Properties().GetOrCreateSingleton(singletonKey, [&]() -> Ref<text::Tagger> { return factory(view); });
}

}  // namespace veltramond::editor
