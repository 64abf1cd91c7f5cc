/*
 * Fills a property grid with one row per known file type, lets the user search the rows and edits
 * the extensions beneath them. ShowOptions starts it all: it finds the grid in the template, has
 * ShowFileTypes add the rows and ListenToGrid subscribe to edits, selection and new children, and
 * last ties the search box to a filter. The handlers work on the grid and the application kept in
 * the view, so their subscriptions are kept there too and are cleared first when ShowOptions runs
 * again.
 */
#include "app/ui/side_bars/side_bar_settings_file_types_pane_view.h"

#include "app/core/application_view_model.h"
#include "veltramond/grids/properties/property_attributes.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/properties/property_grid_item.h"
#include "veltramond/grids/properties/property_model_filters.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::app {

using base::Make;

// The handlers know the list of extensions by the name of its row, so this has to equal the name
// under which the grid shows that property.
static constexpr std::u16string_view ExtensionsName = u"CustomFileExtensions";

void SideBarSettingsFileTypesPaneView::ShowOptions(ApplicationViewModel& newApplication) {
    // Without this, a second call would add its handlers to those of the first.
    subscriptions.clear();
    application = &newApplication;
    grid = GetTemplateChild<grids::PropertyGrid>(u"PART_Grid");
    if (!grid) return;
    ShowFileTypes();
    ListenToGrid();
    auto search = GetTemplateChild<platform::TextBox>(u"PART_SearchBox");
    if (!search) return;
    auto filter = Make<grids::PropertyModelStringFilter>();
    // Typing xml finds XML as well.
    filter->SetStringComparison(base::StringComparison::CurrentCultureIgnoreCase);
    filter->SetIncludedFilterResult(ui::DataFilterResult::IncludedWithDescendants);  // the extensions of a found type
    grid->SetDataFilter(filter);
    // The handler shares the filter but holds the box as a plain pointer, because a reference kept
    // by a handler of the box's own event could keep the box alive.
    subscriptions.push_back(search->TextChanged().Subscribe([this, filter, search = search.get()](auto&, auto) {
        filter->SetValue(search->Text());
        // With an empty text the filter is switched off, so all types are back whatever it would
        // make of an empty value.
        grid->SetIsFilterActive(!search->Text().empty());
    }));
}

void SideBarSettingsFileTypesPaneView::ShowFileTypes() {
    // Of a type, only what is meant for editing.
    grid->SetBrowsableAttributes({grids::EditableAttribute{}});
    grid->SetPropertyExpandability(grids::PropertyExpandability::ForceSimple);
    grid->SetCollectionPropertyDisplayMode(grids::CollectionPropertyDisplayMode::EditableInline);
    grid->Columns()[1]->SetWidth(platform::GridLength(96));  // the names are longer than the extensions
    // Editors are matched by the type of a property: this one serves the rows of the file types,
    // the next one the extensions under them.
    auto editor = Make<grids::PropertyEditor>(grids::PropertyMatch{.propertyType = &base::TypeOf<FileType>()});
    editor->SetValueTemplateKey(std::u16string(u"FileTypeIsEnabledTemplate"));
    grid->PropertyEditors().Add(editor);
    // The only texts here are extensions, which the grid would call by their numbers.
    auto extension = Make<grids::PropertyEditor>(grids::PropertyMatch{.propertyType = &base::TypeOf<std::u16string>()});
    extension->SetNameTemplateKey(std::u16string(u"ExtensionNameTemplate"));
    grid->PropertyEditors().Add(extension);
    for (const auto& type : application->KnownFileTypes().All()) {
        auto row = Make<grids::PropertyModel>(type->Name(), type, base::TypeOf<FileType>());
        row->SetDescription(u"Files that end so open as " + type->Name() + u": " + type->FileExtensionsString());
        // The type in a row cannot be exchanged for another; what can be edited are the properties
        // beneath it.
        row->SetIsValueReadOnly(true);
        grid->Properties().Add(row);
    }
}

void SideBarSettingsFileTypesPaneView::ListenToGrid() {
    // Comes before the value is stored, so a cancelled change leaves the old extension in place.
    // Changes outside the list of extensions pass unchecked.
    subscriptions.push_back(grid->PropertyValueChanging().Subscribe([this](auto&, auto& arguments) {
        auto list = arguments.propertyModel->Parent();
        if (!list || list->Name() != ExtensionsName) return;
        // Null when the value is no text, which is then refused like a malformed extension.
        const auto* extension = arguments.value.template TryGet<std::u16string>();
        if (extension && KnownFileTypeService::IsValidExtension(*extension)) return;
        // Has to be set before the handler returns. The message is asynchronous and nobody waits
        // for it, so its outcome could not decide this any more.
        arguments.cancel = true;
        application->Dialog()
            .OpenMessageAsync(u"Invalid File Extension",
                              u"Please enter a valid file extension, starting with a dot (e.g. .extension).  Only "
                              u"alpha-numeric and underscore characters may be used.")
            .Forget();
    }));
    auto summary = ui::UIElementExtensions::FindResource(*this, std::u16string(u"ExtensionSummaryTemplate"));
    // Only a selected extension gets a summary of its own; with another row, or none, the template
    // is null.
    subscriptions.push_back(grid->SelectionChanged().Subscribe([this, summary](auto&, const auto&) {
        auto row = base::As<grids::DataModelBase>(grid->SelectedItem().Object());
        bool isExtension = row && row->Parent() && row->Parent()->Name() == ExtensionsName;
        grid->SetSummaryTemplate(isExtension ? base::As<platform::DataTemplate>(summary.Object()) : nullptr);
    }));
    subscriptions.push_back(grid->ChildPropertyAdding().Subscribe([this](auto&, auto& arguments) {
        if (arguments.parentPropertyModel->Name() != ExtensionsName) return;
        // The new child starts with an extension that is not used yet, so that it does not repeat
        // one that is there.
        arguments.childValue = application->KnownFileTypes().GetNextUnusedExtension();
        arguments.parentPropertyModel->SetIsExpanded(true);
    }));
    subscriptions.push_back(grid->ChildPropertyAdded().Subscribe([this](auto&, auto& arguments) {
        // The extension that it has got is only there to be typed over.
        const auto& extensions = *arguments.parentPropertyModel->Children();
        // An empty list has no last child, and the index below would fall outside it.
        if (extensions.Count() == 0) return;
        auto added = extensions[extensions.Count() - 1];
        grid->FocusItem(added);
        // The container of a row just added may not exist before a layout pass, and without it the
        // focus could not go into the value.
        grid->UpdateLayout();
        if (auto row = base::As<grids::PropertyGridItem>(grid->ContainerFromItem(added))) row->TryMoveFocusIntoValue();
    }));
}

}  // namespace veltramond::app
