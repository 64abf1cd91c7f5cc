#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/platform/markup/resource_dictionary.h"

namespace veltramond::grids {

/// The templates that property grids show values with, under their names ("PropertyBooleanTemplate"): for programs that want
/// them in resources of their own, to use or to change.
class GridsCellTemplates : public platform::ResourceDictionary {
    CLASS(GridsCellTemplates, platform::ResourceDictionary)
protected:
    void OnConstructed() override;
};

}  // namespace veltramond::grids
