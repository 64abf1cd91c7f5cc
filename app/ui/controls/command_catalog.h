#pragma once

#include "veltramond/ui/input/delegate_command.h"

#include <string_view>
#include <vector>

namespace veltramond::app {

class EditorPageViewModel;

/// A command that the user finds by its name.
struct CatalogEntry {
    std::u16string_view name;
    /// For the eye; the page and the editor know which keys do what.
    std::u16string_view keys;
    base::Ref<ui::DelegateCommand> command;
};

/// Everything that can be done on the page, by name.
std::vector<CatalogEntry> MakeCommandCatalog(EditorPageViewModel& page);

}  // namespace veltramond::app
