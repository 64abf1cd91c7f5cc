/*
 * Fills the dictionary as it is constructed, by reading a markup resource of the grids module
 * straight into the dictionary itself.
 */
#include "veltramond/grids/properties/grids_cell_templates.h"

#include "veltramond/base/resource.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::grids {

void GridsCellTemplates::OnConstructed() {
    ResourceDictionary::OnConstructed();
    constexpr std::string_view File = "themes/cell_templates.xaml";
    platform::Markup::ReadResources(*base::Resource("grids", File), u"themes/cell_templates.xaml", *this);
}

}  // namespace veltramond::grids
