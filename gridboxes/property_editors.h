#pragma once

#include "grids/properties/property_editor.h"

namespace veltramond::gridboxes {

/// Lets a property grid show edit boxes for numbers, dates, colours and the like, in place of plain text:
///
///     AddEditBoxes(grid->PropertyEditors());
///
/// Added to the default editors, they serve all grids. An editor that is added later, or fits a property better, comes
/// first.
void AddEditBoxes(grids::PropertyEditorCollection& editors);

}  // namespace veltramond::gridboxes
