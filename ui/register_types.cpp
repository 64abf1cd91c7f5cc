#include "ui/register_types.h"

#include "base/description.h"
#include "platform/markup/markup.h"
#include "platform/markup/theme.h"
#include "platform/register_types.h"
#include "ui/shared/controls/advanced_text_block.h"
#include "ui/shared/controls/apex_shapes.h"
#include "ui/shared/controls/app_bar_hint.h"
#include "ui/shared/controls/circular_thumb.h"
#include "ui/shared/controls/comparison_state_trigger.h"
#include "ui/shared/controls/editable_content_control.h"
#include "ui/shared/controls/embedded_text_box.h"
#include "ui/shared/controls/headered_content_control.h"
#include "ui/shared/controls/headered_items_control.h"
#include "ui/shared/controls/horizontal_list_box.h"
#include "ui/shared/controls/oriented_container.h"
#include "ui/shared/controls/radial_slider.h"
#include "ui/shared/controls/ring_slice.h"
#include "ui/shared/controls/ring_spinner.h"
#include "ui/shared/controls/uniform_grid.h"
#include "ui/shared/controls/wrap_panel.h"
#include "ui/shared/data/data_filter.h"
#include "ui/shared/data/value_converters.h"
#include "ui/shared/rendering/canvas_control.h"
#include "ui/shared/string_resources.h"
#include "ui/shared/task_board/task_board.h"
#include "ui/shared/task_board/task_card.h"
#include "ui/shared/task_board/task_card_panel.h"
#include "ui/shared/task_board/task_column.h"
#include "ui/shared/task_board/task_column_panel.h"
#include "ui/shared/transitions/content_transition_preview.h"
#include "ui/shared/unit.h"

namespace veltramond::ui {
namespace {

constexpr std::u16string_view Library = u"ui";

bool RegisterAll() {
    platform::RegisterTypes();
    base::DescribeAll<AdvancedTextBlock, ApexShape, AppBarHint, CanvasControl, CircularThumb, ComparisonStateTrigger,
                      ContentTransitionPreview, EditableContentControl, EmbeddedTextBox, HeaderedContentControl,
                      HeaderedItemsControl, HorizontalListBox, OrientedContainer, RadialSlider, RingSlice, RingSpinner,
                      SemiEllipse, ToothedEdge, Triangle, UniformGrid, Wave, WrapPanel, ZigZag, ContentTransitionBase,
                      StoryboardContentTransitionBase, TimedContentTransition, FadeContentTransition,
                      FadedZoomContentTransition, SlideContentTransition, TransitioningContentPresenter, RangeBase,
                      TaskBoard, TaskBoardPanel, TaskCard, TaskCardPanel, TaskColumn, TaskColumnPanel>(Library);
    platform::Markup::SetContentProperty<OrientedContainer>(u"Child");
    DescribeValueConverters();
    DescribeDataFilters();
    base::RegisterParser(base::TypeOf<Unit>(), [](std::u16string_view text) { return Value(Unit(text)); });
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("ui");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::ui
