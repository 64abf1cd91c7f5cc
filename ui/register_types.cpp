#include "ui/register_types.h"

#include "base/description.h"
#include "platform/markup/theme.h"
#include "platform/register_types.h"
#include "ui/shared/data/data_filter.h"
#include "ui/shared/data/value_converters.h"
#include "ui/shared/rendering/canvas_control.h"
#include "ui/shared/unit.h"

namespace veltramond::ui {
namespace {

constexpr std::u16string_view Library = u"ui";

template <class... Classes>
void DescribeAll() {
    (base::Describe<Classes>(Library).Maker(), ...);
}

bool RegisterAll() {
    platform::RegisterTypes();
    DescribeAll<CanvasControl>();
    DescribeValueConverters();
    DescribeDataFilters();
    base::RegisterParser(base::TypeOf<Unit>(), [](std::u16string_view text) { return Value(Unit(text)); });
    platform::Theme::AddLibrary("ui");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::ui
