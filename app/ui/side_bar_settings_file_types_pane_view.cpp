/*
 * Fills a property grid with one row for each known file type, checks the extensions typed into it
 * and filters it by a search text. The services come through Show and the grid through the
 * template, in either order. Both paths call ShowFileTypes, which does nothing until the grid and
 * the service are there.
 */
#include "app/ui/side_bar_settings_file_types_pane_view.h"

#include "grids/properties/property_attributes.h"
#include "grids/properties/property_grid.h"
#include "grids/properties/property_model_filters.h"
#include "platform/controls/text_box.h"

namespace veltramond::app {

using base::Make;

// Both grid handlers recognise the list of extensions by this name and let other properties pass,
// so it has to match the name the grid gives that property.
static constexpr std::u16string_view ExtensionsName = u"CustomFileExtensions";

void SideBarSettingsFileTypesPaneView::Show(KnownFileTypeService& newFileTypes, DialogService& newDialog) {
    fileTypes = &newFileTypes;
    dialog = &newDialog;
    ShowFileTypes();
}

void SideBarSettingsFileTypesPaneView::OnApplyTemplate() {
    Control::OnApplyTemplate();
    subscriptions.clear();
    grid = GetTemplateChild<grids::PropertyGrid>(u"PART_Grid");
    ShowFileTypes();
    if (!grid) return;
    // Connected before the search box is looked up, so a template without one still gets its
    // extensions checked.
    ListenToGrid();
    auto search = GetTemplateChild<platform::TextBox>(u"PART_SearchBox");
    if (!search) return;
    auto filter = Make<grids::PropertyModelStringFilter>();
    filter->SetStringComparison(base::StringComparison::CurrentCultureIgnoreCase);
    grid->SetDataFilter(filter);
    // The handler shares ownership of the filter but holds the box as a plain pointer, so it does
    // not become an owner of the control it listens to.
    subscriptions.push_back(search->TextChanged().Subscribe([this, filter, search = search.get()](auto&, auto) {
        filter->SetValue(search->Text());
        // An empty text switches the filter off, which brings back the full list.
        grid->SetIsFilterActive(!search->Text().empty());
    }));
}

void SideBarSettingsFileTypesPaneView::ShowFileTypes() {
    if (!grid || !fileTypes) return;
    // Of a type, only what is meant for editing.
    grid->SetBrowsableAttributes({grids::EditableAttribute{}});
    grid->SetPropertyExpandability(grids::PropertyExpandability::ForceSimple);
    grid->SetCollectionPropertyDisplayMode(grids::CollectionPropertyDisplayMode::EditableInline);
    // Matches by value type, so it applies to the rows added below, which are created with the
    // type FileType.
    auto editor = Make<grids::PropertyEditor>(grids::PropertyMatch{.propertyType = &base::TypeOf<FileType>()});
    editor->SetValueTemplateKey(std::u16string(u"FileTypeIsEnabledTemplate"));
    grid->PropertyEditors().Add(editor);
    for (const auto& type : fileTypes->All()) {
        auto row = Make<grids::PropertyModel>(type->Name(), type, base::TypeOf<FileType>());
        row->SetDescription(u"Files that end so open as " + type->Name() + u": " + type->FileExtensionsString());
        row->SetIsValueReadOnly(true);
        grid->Properties().Add(row);
    }
}

void SideBarSettingsFileTypesPaneView::ListenToGrid() {
    // The edited model is one item, and its parent is the list it belongs to. A value that is not
    // a string is refused like a malformed extension, because TryGet then gives null.
    subscriptions.push_back(grid->PropertyValueChanging().Subscribe([this](auto&, auto& arguments) {
        auto list = arguments.propertyModel->Parent();
        if (!list || list->Name() != ExtensionsName) return;
        const auto* extension = arguments.value.template TryGet<std::u16string>();
        if (extension && KnownFileTypeService::IsValidExtension(*extension)) return;
        arguments.cancel = true;
        dialog
            ->OpenMessageAsync(u"Invalid File Extension",
                               u"Please enter a valid file extension, starting with a dot (e.g. .extension).  Only "
                               u"alpha-numeric and underscore characters may be used.")
            .Forget();
    }));
    subscriptions.push_back(grid->ChildPropertyAdding().Subscribe([this](auto&, auto& arguments) {
        if (!fileTypes || arguments.parentPropertyModel->Name() != ExtensionsName) return;
        // The new item starts with an unused extension from the service, and the list is opened so
        // that the item can be seen.
        arguments.childValue = fileTypes->GetNextUnusedExtension();
        arguments.parentPropertyModel->SetIsExpanded(true);
    }));
}

}  // namespace veltramond::app
