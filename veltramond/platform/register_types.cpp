/*
 * Registers the types of the platform library with their properties, collections and content
 * properties, so that they can be found by name. RegisterTypes runs the five steps and adds the
 * theme library once for the whole process. LinkedLibrary::RegisterAll does the same and then
 * works off the list of libraries that announced themselves by constructing a LinkedLibrary. Two
 * small adapters, PanelChildren and PlainInlines, give the children of a panel and the inlines of
 * a text block the IItemCollection interface that markup fills.
 */
#include "veltramond/platform/register_types.h"

#include "veltramond/base/guid.h"
#include "veltramond/platform/animation/key_frames.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/content_dialog.h"
#include "veltramond/platform/controls/file_dialog.h"
#include "veltramond/platform/controls/flyout.h"
#include "veltramond/platform/controls/hyperlink_button.h"
#include "veltramond/platform/controls/items_presenter.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/message_dialog.h"
#include "veltramond/platform/controls/page.h"
#include "veltramond/platform/controls/popup_frame.h"
#include "veltramond/platform/controls/radio_button.h"
#include "veltramond/platform/controls/repeat_button.h"
#include "veltramond/platform/controls/rows_panel.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/scroll_content_presenter.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/text_box_view.h"
#include "veltramond/platform/controls/thumb.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/controls/tool_tip.h"
#include "veltramond/platform/controls/virtualizing_panel.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/image.h"
#include "veltramond/platform/elements/rich_text_block.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/elements/viewbox.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/state_trigger.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/markup/value_parsers.h"
#include "veltramond/platform/properties/weak_reference.h"
#include "veltramond/platform/windows/popup.h"

#include <algorithm>

namespace veltramond::platform {
namespace {

using base::DescribeAll;

// The basic value types go under "markup" instead. RegisterAll repeats this name as a narrow
// literal for the theme.
constexpr std::u16string_view Library = u"platform";

/// The children of a panel as markup fills them.
class PanelChildren : public Object, public IItemCollection {
    CLASS(PanelChildren, Object)
public:
    explicit PanelChildren(Panel& panel) : children(panel.Children()) {}

    int Count() const override { return children.Count(); }
    Value ItemAt(int index) const override { return children[index]; }
    // The item arrives as a plain Value and is taken out as an element, the only kind a panel
    // holds.
    void AddItem(const Value& item) override { children.Add(item.As<Ref<UIElement>>()); }

private:
    UIElementCollection children;
};

/// The inlines of a text block as markup fills them.
class PlainInlines : public Object, public IItemCollection {
    CLASS(PlainInlines, Object)
public:
    // Shares ownership of the text block, so the block lives at least as long as this adapter.
    explicit PlainInlines(Ref<TextBlock> text) : text(std::move(text)) {}

    int Count() const override { return text->Inlines().Count(); }
    Value ItemAt(int index) const override { return text->Inlines()[index]; }
    void AddItem(const Value& item) override {
        auto part = item.As<Ref<Inline>>();
        // Checked before the part is added, so a refused part leaves the text as it was.
        if (HasElement(part)) throw base::InvalidOperationException(u"Only a RichTextBlock shows elements in its text.");
        text->Inlines().Add(std::move(part));
    }

private:
    // Looks through nested spans to any depth: a Bold in a Span that holds an InlineUIContainer
    // counts as having an element. A span without inlines does not.
    static bool HasElement(const Ref<Inline>& part) {
        if (As<InlineUIContainer>(part)) return true;
        auto span = As<Span>(part);
        return span && std::ranges::any_of(span->Inlines(), HasElement);
    }

    Ref<TextBlock> text;
};

// The fold over the comma operator registers the types one after another, in the order they are
// written. They get a name but no properties here.
template <class... Types>
void RegisterAs(std::u16string_view library) {
    (base::RegisterType(library, base::TypeOf<Types>()), ...);
}

void RegisterValues() {
    RegisterParsers();
    RegisterAs<bool, int32_t, int64_t, float, double, char16_t, std::u16string, base::DateTime, base::Guid, TimeSpan>(
        u"markup");
    RegisterAs<Color, Thickness, CornerRadius, FontFamily, Point, Size, Rect, GridLength, Duration>(Library);
    // Described with a getter alone. This is what lets a path such as "Target.Title" step through
    // the link to the object behind it.
    base::Describe<WeakReference>(Library).Property(u"Target", &WeakReference::Target);
}

void RegisterDrawing() {
    DescribeAll<DependencyObject, OwnedPart, DrawnResource, Brush, GradientBrush, ImageBrush, ImageSource, BitmapImage,
                Transform, Geometry, GeometryGroup, PathGeometry>(Library);
    DescribeAll<SolidColorBrush, GradientStop, LinearGradientBrush, RotateTransform, ScaleTransform, TranslateTransform,
                TransformGroup, RectangleGeometry, EllipseGeometry>(Library);
    // The cast picks the overload that is not const. Without it the compiler could not tell which
    // GradientStops is meant; collections with a single accessor, such as Storyboard::Children,
    // need no cast.
    DescribeCollection(u"GradientStops",
                       static_cast<GradientStopCollection& (GradientBrush::*)()>(&GradientBrush::GradientStops));
    DescribeCollection(u"Children",
                       static_cast<OwnedCollection<Transform>& (TransformGroup::*)()>(&TransformGroup::Children));
    // Elements written directly inside the tag go to the content property, so markup can list
    // gradient stops without naming GradientStops.
    Markup::SetContentProperty<GradientBrush>(u"GradientStops");
    Markup::SetContentProperty<TransformGroup>(u"Children");
}

void RegisterAnimations() {
    DescribeAll<Timeline, Animation, EasingFunctionBase, StateTriggerBase, Storyboard, DoubleAnimation, ColorAnimation,
                KeyFrameAnimation, KeyFrame, QuadraticEase, BackEase>(Library);
    // These two must be described under the same names that the content properties below refer to.
    DescribeCollection(u"Children", &Storyboard::Children);
    DescribeCollection(u"KeyFrames", &KeyFrameAnimation::KeyFrames);
    Markup::SetContentProperty<Storyboard>(u"Children");
    Markup::SetContentProperty<KeyFrameAnimation>(u"KeyFrames");
}

void RegisterElements() {
    DescribeAll<UIElement, FrameworkElement, Panel, Shape, Inline, CanvasControl, Canvas, Grid, StackPanel, RowDefinition,
                ColumnDefinition, Border, Viewbox, AppBar, Page, UserControl, Popup, Image, Line, Polyline, Polygon,
                Rectangle, Ellipse, Path, Control, ContentControl, ContentPresenter>(Library);
    DescribeAll<TextBlock, RichTextBlock, Paragraph, Run, Span, Bold, Italic, Underline, Hyperlink, LineBreak,
                InlineUIContainer>(Library);
    // Registered by hand, as the value is not the panel's own collection but an adapter around it.
    // Each read makes a new PanelChildren, so two reads give two objects that stand for the same
    // children.
    base::RegisterProperty(Panel::StaticType(),
                           {u"Children", &PanelChildren::StaticType(),
                            [](const Object& panel) {
                                // A getter is handed a const object, yet the adapter has to add to
                                // the panel, hence the const_cast. The dynamic_cast to a reference
                                // throws std::bad_cast for an object that is no Panel.
                                return Value(Make<PanelChildren>(const_cast<Panel&>(dynamic_cast<const Panel&>(panel))));
                            },
                            nullptr});
    // A single child has a getter and a setter, so it is replaced as a whole and not added to.
    base::Describe<Border>(Library).Property(u"Child", &Border::Child, &Border::SetChild);
    base::Describe<Popup>(Library).Property(u"Child", &Popup::Child, &Popup::SetChild);
    DescribeCollection(u"RowDefinitions", &Grid::RowDefinitions);
    DescribeCollection(u"ColumnDefinitions", &Grid::ColumnDefinitions);
    base::RegisterProperty(TextBlock::StaticType(), {u"Inlines", &PlainInlines::StaticType(),
                                                     [](const Object& text) {
                                                         // PlainInlines wants shared ownership, where
                                                         // PanelChildren takes a reference. The text block
                                                         // must therefore already be held by a Ref:
                                                         // shared_from_this throws std::bad_weak_ptr
                                                         // otherwise. From a const object it gives a pointer
                                                         // to const, which the cast undoes.
                                                         auto shared =
                                                             std::const_pointer_cast<Object>(text.shared_from_this());
                                                         return Value(Make<PlainInlines>(As<TextBlock>(shared)));
                                                     },
                                                     nullptr});
    // Span and Paragraph each have their own Inlines, so each is described for its own class.
    DescribeCollection(u"Inlines", static_cast<InlineCollection& (Span::*)()>(&Span::Inlines));
    DescribeCollection(u"Inlines", static_cast<InlineCollection& (Paragraph::*)()>(&Paragraph::Inlines));
    DescribeCollection(u"Blocks", &RichTextBlock::Blocks);
    Markup::SetContentProperty<Panel>(u"Children");
    Markup::SetContentProperty<Border>(u"Child");
    Markup::SetContentProperty<Viewbox>(u"Child");
    Markup::SetContentProperty<Popup>(u"Child");
    Markup::SetContentProperty<TextBlock>(u"Inlines");
    Markup::SetContentProperty<Span>(u"Inlines");
    Markup::SetContentProperty<InlineUIContainer>(u"Child");
    Markup::SetContentProperty<Paragraph>(u"Inlines");
    Markup::SetContentProperty<RichTextBlock>(u"Blocks");
    Markup::SetContentProperty<ContentControl>(u"Content");
}

void RegisterControls() {
    DescribeAll<ButtonBase, Selector, SelectorItem, VirtualizingPanel, FlyoutBase, MenuFlyoutItemBase, ModalDialog, Button,
                RepeatButton, ToggleButton, CheckBox, Thumb, ScrollTrack, ScrollBar, ScrollContentPresenter, ScrollViewer,
                ItemsControl, ItemsPresenter, RowsPanel, ListBox, ListBoxItem, ComboBox, ComboBoxItem, PopupFrame, TextBox,
                TextBoxView, MenuFlyout, MenuFlyoutPresenter, MenuFlyoutItem, ToggleMenuFlyoutItem, MenuFlyoutSeparator,
                ToolTip, MessageDialog, ContentDialog, FileDialog, Flyout, FlyoutPresenter, HyperlinkButton, RadioButton>(
        Library);
    DescribeCollection(u"Items", &MenuFlyout::Items);
    Markup::SetContentProperty<MenuFlyout>(u"Items");
    Markup::SetContentProperty<Flyout>(u"Content");
    // Items is overloaded in ItemsControl, so the cast chooses; MenuFlyout::Items above goes
    // without one.
    DescribeCollection(u"Items", static_cast<ItemCollection& (ItemsControl::*)()>(&ItemsControl::Items));
    Markup::SetContentProperty<ItemsControl>(u"Items");
}

// Returns a value only so that a static variable can be initialised with it.
bool RegisterAll() {
    RegisterValues();
    RegisterDrawing();
    RegisterAnimations();
    RegisterElements();
    RegisterControls();
    // Added last, when the types of all five steps are registered.
    Theme::AddLibrary("platform");
    return true;
}

}  // namespace

void RegisterTypes() {
    // The language runs this initialiser once, even when several threads arrive together; later
    // calls pass by. Nothing in RegisterAll may call RegisterTypes on the same thread, since
    // entering the initialisation again is undefined.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

void LinkedLibrary::RegisterAll() {
    // The platform's own types come before those of the libraries built on it.
    RegisterTypes();
    while (const auto* library = first) {
        // Each entry leaves the list before its function is called, so it runs once even if that
        // function comes back here. Constructors put themselves in front: of A and then B, B is
        // called first. Afterwards the list is empty, and a LinkedLibrary constructed later is
        // picked up by the next call.
        first = library->next;
        library->registerTypes();
    }
}

}  // namespace veltramond::platform
