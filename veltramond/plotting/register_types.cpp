/*
 * Describes the plotting types to the type system under one library name. A static object hands
 * RegisterTypes to the platform, and further calls do nothing.
 */
#include "veltramond/plotting/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/plotting/chart_canvas_base.h"
#include "veltramond/plotting/chart_marker_base.h"
#include "veltramond/plotting/fixed_geometry.h"
#include "veltramond/plotting/palette.h"
#include "veltramond/ui/data/markup_list.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::plotting {
namespace {

constexpr std::u16string_view Library = u"plotting";

bool RegisterAll() {
    // The ui types come first, so that they are described before the plotting types that use them.
    ui::RegisterTypes();
    base::DescribeAll<ChartCanvasBase, ChartMarkerBase, FixedGeometry>(Library);
    base::Describe<Palette>(Library)
        .Maker()
        .Property(u"Kind", &Palette::Kind, &Palette::SetKind)
        .Property(u"IsShadeGenerationEnabled", &Palette::IsShadeGenerationEnabled, &Palette::SetIsShadeGenerationEnabled)
        .Property(u"ColorSelectionHint", &Palette::ColorSelectionHint, &Palette::SetColorSelectionHint);
    // The list is described by its getter alone: its contents can change, but the collection
    // cannot be replaced.
    ui::DescribeList(u"BaseColors", &Palette::BaseColors);
    return true;
}

}  // namespace

void RegisterTypes() {
    // A local static is initialised once, even with calls from several threads. The bool exists
    // only to carry that initialisation.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Constructed during static initialisation, so no other code here has to start the registration.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::plotting
