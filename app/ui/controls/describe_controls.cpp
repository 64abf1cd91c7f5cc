/*
 * Describes the app's controls, views and item types to the base library, all under the library
 * name that the caller passes in. Controls and views are listed by type alone, in groups. The
 * items of the command box, the nodes of the tree and the selectors for their looks are described
 * property by property, where a text name is paired with a getter and, if the value may be
 * changed, with a setter. Nothing is kept here: a single call does all of it.
 */
#include "app/ui/controls/describe_controls.h"

#include "app/ui/controls/code_editor.h"
#include "app/ui/controls/command_auto_complete_box.h"
#include "app/ui/controls/extended_text_box.h"
#include "app/ui/controls/file_type_items_control.h"
#include "app/ui/controls/modified_indicator.h"
#include "app/ui/controls/option_combo_boxes.h"
#include "app/ui/controls/page_buttons.h"
#include "app/ui/controls/status_presenter.h"
#include "app/ui/explorer/explorer_tree.h"
#include "app/ui/flyouts/flyout_commands_view.h"
#include "app/ui/flyouts/flyout_new_document_view.h"
#include "app/ui/flyouts/menu_flyout_items.h"
#include "app/ui/flyouts/vertical_flyout.h"
#include "app/ui/side_bars/side_bar_explorer_view.h"
#include "app/ui/side_bars/side_bar_help_view.h"
#include "app/ui/side_bars/side_bar_search_view.h"
#include "app/ui/side_bars/side_bar_settings_file_types_pane_view.h"
#include "app/ui/side_bars/side_bar_settings_view.h"
#include "veltramond/base/description.h"

namespace veltramond::app {

void DescribeControls(std::u16string_view library) {
    using base::Describe;
    // These lists name types only. A new control has to be added to one of them, or be described
    // on its own below, to be known like the rest.
    base::DescribeAll<CodeEditor, StatusPresenter, ModifiedIndicator, StatusBarButton, TitleBarButton, ExtendedTextBox,
                      FileTypeItemsControl, ViewUserControl, OptionComboBox, CharacterEncodingComboBox, FontFamilyComboBox,
                      LineEndComboBox, ThemeComboBox, CommandAutoCompleteBox>(library);
    base::DescribeAll<VerticalFlyout, VerticalFlyoutPresenter, FlyoutCommandsView, FlyoutNewDocumentView>(library);
    base::DescribeAll<TitleMenuFlyoutItem, ExtendedMenuFlyoutItem, TwoColumnMenuFlyoutItem, AccessMenuFlyoutItem,
                      KeyBindingMenuFlyoutItem, GalleryFlyoutItem, GalleryFlyoutPresenterPanel>(library);
    base::DescribeAll<ExplorerTree, TreeNodeCloseButton, SideBarExplorerView, SideBarSearchView, SideBarSettingsView,
                      SideBarSettingsEditorPaneView, SideBarSettingsFileTypesPaneView, SideBarSettingsGeneralPaneView,
                      SideBarHelpView>(library);

    // Without setters these values can be read by name but not set. The names are plain texts, so
    // renaming a getter in C++ leaves the name of the property as it was.
    Describe<CommandViewModel>(library)
        .Property(u"Name", &CommandViewModel::Name)
        .Property(u"Description", &CommandViewModel::Description)
        .Property(u"DescriptionAlignment", &CommandViewModel::DescriptionAlignment);
    Describe<FileReferenceViewModel>(library)
        .Property(u"Name", &FileReferenceViewModel::Name)
        .Property(u"SourceDescription", &FileReferenceViewModel::SourceDescription);
    Describe<CategoryViewModel>(library).Property(u"Name", &CategoryViewModel::Name);
    using Styles = AutoCompleteItemStyleSelector;
    // Unlike the items above, the selectors have a Maker, and each of their properties has a
    // setter, so that the styles can be supplied by name.
    Describe<Styles>(library)
        .Maker()
        .Property(u"ItemStyle", &Styles::ItemStyle, &Styles::SetItemStyle)
        .Property(u"DisabledItemStyle", &Styles::DisabledItemStyle, &Styles::SetDisabledItemStyle)
        .Property(u"HeadingStyle", &Styles::HeadingStyle, &Styles::SetHeadingStyle);
    using Templates = AutoCompleteItemTemplateSelector;
    Describe<Templates>(library)
        .Maker()
        .Property(u"CommandTemplate", &Templates::CommandTemplate, &Templates::SetCommandTemplate)
        .Property(u"RecentDocumentTemplate", &Templates::RecentDocumentTemplate, &Templates::SetRecentDocumentTemplate);

    // IsExpanded is the only property of a node that can be set by name; the others are for
    // reading.
    Describe<TreeNode>(library)
        .Property(u"Name", &TreeNode::Name)
        .Property(u"Description", &TreeNode::Description)
        .Property(u"SpokenName", &TreeNode::SpokenName)
        .Property(u"Tag", &TreeNode::Tag)
        .Property(u"Children", &TreeNode::Children)
        .Property(u"IsExpanded", &TreeNode::IsExpanded, &TreeNode::SetIsExpanded);
    using Rows = TreeNodeStyleSelector;
    // The name, the getter and the setter in a line have to mean the same style. The compiler does
    // not compare the name with the functions, so a mistake in it shows only when the program
    // runs.
    Describe<Rows>(library)
        .Maker()
        .Property(u"CategoryStyle", &Rows::CategoryStyle, &Rows::SetCategoryStyle)
        .Property(u"FolderStyle", &Rows::FolderStyle, &Rows::SetFolderStyle)
        .Property(u"FileStyle", &Rows::FileStyle, &Rows::SetFileStyle)
        .Property(u"InfoStyle", &Rows::InfoStyle, &Rows::SetInfoStyle)
        .Property(u"OpenDocumentStyle", &Rows::OpenDocumentStyle, &Rows::SetOpenDocumentStyle)
        .Property(u"DefaultStyle", &Rows::DefaultStyle, &Rows::SetDefaultStyle);
}

}  // namespace veltramond::app
