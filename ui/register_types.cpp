/*
 * Makes the types, value converters, data filters, strings and theme of the ui library known to
 * the platform. RegisterAll does the work in one sequence, and RegisterTypes wraps it so that
 * repeated calls do it once. A static object also receives RegisterTypes during start-up, and
 * tests call it directly.
 */
#include "ui/register_types.h"

#include "base/description.h"
#include "platform/markup/markup.h"
#include "platform/markup/theme.h"
#include "platform/register_types.h"
#include "ui/controls/advanced_text_block.h"
#include "ui/controls/apex_shapes.h"
#include "ui/controls/app_bar_hint.h"
#include "ui/controls/circular_thumb.h"
#include "ui/controls/comparison_state_trigger.h"
#include "ui/controls/editable_content_control.h"
#include "ui/controls/embedded_text_box.h"
#include "ui/controls/headered_content_control.h"
#include "ui/controls/headered_items_control.h"
#include "ui/controls/horizontal_list_box.h"
#include "ui/controls/oriented_container.h"
#include "ui/controls/radial_slider.h"
#include "ui/controls/ring_slice.h"
#include "ui/controls/ring_spinner.h"
#include "ui/controls/uniform_grid.h"
#include "ui/controls/wrap_panel.h"
#include "ui/data/data_filter.h"
#include "ui/data/unit.h"
#include "ui/data/value_converters.h"
#include "ui/drawing/canvas_control.h"
#include "ui/string_resources.h"
#include "ui/transitions/content_transition_preview.h"

namespace veltramond::ui {
namespace {

constexpr std::u16string_view Library = u"ui";

bool RegisterAll() {
    // The platform's own types come first, because the registrations below build on that layer.
    platform::RegisterTypes();
    base::DescribeAll<AdvancedTextBlock, ApexShape, AppBarHint, CanvasControl, CircularThumb, ComparisonStateTrigger,
                      ContentTransitionPreview, EditableContentControl, EmbeddedTextBox, HeaderedContentControl,
                      HeaderedItemsControl, HorizontalListBox, OrientedContainer, RadialSlider, RingSlice, RingSpinner,
                      SemiEllipse, ToothedEdge, Triangle, UniformGrid, Wave, WrapPanel, ZigZag, ContentTransitionBase,
                      StoryboardContentTransitionBase, TimedContentTransition, FadeContentTransition,
                      FadedZoomContentTransition, SlideContentTransition, TransitioningContentPresenter, RangeBase>(Library);
    // An element nested in an OrientedContainer in markup becomes its Child without naming the
    // property.
    platform::Markup::SetContentProperty<OrientedContainer>(u"Child");
    DescribeValueConverters();
    DescribeDataFilters();
    // Lets a text be turned into a Unit where a value of that type is wanted.
    base::RegisterParser(base::TypeOf<Unit>(), [](std::u16string_view text) { return Value(Unit(text)); });
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("ui");
    // The result carries no news: it gives RegisterTypes something to initialise its static with.
    return true;
}

}  // namespace

void RegisterTypes() {
    // The language runs the initialiser of a local static once, even when several threads arrive
    // together. If it throws, the next call tries again.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::ui
