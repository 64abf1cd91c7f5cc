/*
 * Makes this library's classes, converters, Unit parser and texts known to the layers below.
 * RegisterTypes may be called repeatedly, but only its first completed run has an effect. A static
 * object also hands the function to the platform while the program starts.
 */
#include "veltramond/ui/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/controls/advanced_text_block.h"
#include "veltramond/ui/controls/apex_shapes.h"
#include "veltramond/ui/controls/app_bar_hint.h"
#include "veltramond/ui/controls/circular_thumb.h"
#include "veltramond/ui/controls/comparison_state_trigger.h"
#include "veltramond/ui/controls/editable_content_control.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/controls/headered_content_control.h"
#include "veltramond/ui/controls/headered_items_control.h"
#include "veltramond/ui/controls/horizontal_list_box.h"
#include "veltramond/ui/controls/oriented_container.h"
#include "veltramond/ui/controls/radial_slider.h"
#include "veltramond/ui/controls/ring_slice.h"
#include "veltramond/ui/controls/ring_spinner.h"
#include "veltramond/ui/controls/uniform_grid.h"
#include "veltramond/ui/controls/wrap_panel.h"
#include "veltramond/ui/data/data_filter.h"
#include "veltramond/ui/data/unit.h"
#include "veltramond/ui/data/value_converters.h"
#include "veltramond/ui/drawing/canvas_control.h"
#include "veltramond/ui/string_resources.h"
#include "veltramond/ui/transitions/content_transition_preview.h"

namespace veltramond::ui {
namespace {

constexpr std::u16string_view Library = u"ui";

bool RegisterAll() {
    // The platform's types go first, since controls described below, such as CanvasControl, are
    // platform elements.
    platform::RegisterTypes();
    // Nothing finds classes by itself: a new one has to be added to this list.
    base::DescribeAll<AdvancedTextBlock, ApexShape, AppBarHint, CanvasControl, CircularThumb, ComparisonStateTrigger,
                      ContentTransitionPreview, EditableContentControl, EmbeddedTextBox, HeaderedContentControl,
                      HeaderedItemsControl, HorizontalListBox, OrientedContainer, RadialSlider, RingSlice, RingSpinner,
                      SemiEllipse, ToothedEdge, Triangle, UniformGrid, Wave, WrapPanel, ZigZag, ContentTransitionBase,
                      StoryboardContentTransitionBase, TimedContentTransition, FadeContentTransition,
                      FadedZoomContentTransition, SlideContentTransition, TransitioningContentPresenter, RangeBase>(Library);
    // Lets markup nest an element directly in an OrientedContainer, without naming Child.
    platform::Markup::SetContentProperty<OrientedContainer>(u"Child");
    DescribeValueConverters();
    DescribeDataFilters();
    base::RegisterParser(base::TypeOf<Unit>(), [](std::u16string_view text) { return Value(Unit(text)); });
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("ui");
    // The value carries no meaning; it only gives the static in RegisterTypes something to be
    // initialized with.
    return true;
}

}  // namespace

void RegisterTypes() {
    // The language runs this initializer once, even when several threads arrive together; the
    // others wait. If it throws, the next call tries again. RegisterAll must not lead back here,
    // as entering the initializer again on the same thread is undefined.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Exists for its constructor alone, which receives RegisterTypes during static initialization. No
// code refers to it by name.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::ui
