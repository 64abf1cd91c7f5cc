#pragma once

#include "app/core/commands/document_commands.h"
#include "app/ui/explorer/explorer_tree_node_providers.h"
#include "veltramond/base/notify.h"
#include "veltramond/docking/docking_types.h"

#include <string>

namespace veltramond::platform {
class MenuFlyout;
}

namespace veltramond::app {

class ApplicationViewModel;
class EditorPageViewModel;
class FileType;

enum class SideBarKind { None = 0, Explorer = 1, Search = 2, Settings = 4, Help = 8 };

/// One side bar without its looks. The dock site makes a tool window for it, and both follow each other: setting IsActive
/// brings the window forward. Its view gets it as data context.
class SideBarViewModelBase : public base::ObservableObject {
    CLASS(SideBarViewModelBase, base::ObservableObject)
public:
    SideBarKind Kind() const { return kind; }
    /// The page owns its side bars.
    EditorPageViewModel& Page() const { return page; }
    ApplicationViewModel& Application() const;

    const std::u16string& Title() const { return title; }
    void SetTitle(std::u16string value) { SetProperty(title, std::move(value), u"Title"); }
    const std::u16string& ToolTipText() const { return toolTipText; }
    void SetToolTipText(std::u16string value) { SetProperty(toolTipText, std::move(value), u"ToolTipText"); }
    /// Shown behind the tool tip; empty for none.
    const std::u16string& KeyboardShortcut() const { return keyboardShortcut; }
    void SetKeyboardShortcut(std::u16string value) { SetProperty(keyboardShortcut, std::move(value), u"KeyboardShortcut"); }
    /// The outline of its icon, 16 by 16.
    const std::u16string& Icon() const { return icon; }
    void SetIcon(std::u16string value) { SetProperty(icon, std::move(value), u"Icon"); }

    bool IsOpen() const { return isOpen; }
    void SetIsOpen(bool value) { SetProperty(isOpen, value, u"IsOpen"); }
    /// Whether the keys go there.
    bool IsActive() const { return isActive; }
    void SetIsActive(bool value) { SetProperty(isActive, value, u"IsActive"); }
    /// Whether it is the one of its tabs that is chosen.
    bool IsSelected() const { return isSelected; }
    void SetIsSelected(bool value) { SetProperty(isSelected, value, u"IsSelected"); }
    /// Whether its tab stands at the lower end of the strip.
    bool IsSecondary() const { return isSecondary; }
    void SetIsSecondary(bool value) { SetProperty(isSecondary, value, u"IsSecondary"); }
    docking::DockingWindowState State() const { return state; }
    void SetState(docking::DockingWindowState value) { SetProperty(state, value, u"State"); }

protected:
    struct Looks {
        std::u16string title;
        std::u16string toolTipText;
        std::u16string keyboardShortcut;
        std::u16string icon;
        bool isSecondary = false;
    };
    SideBarViewModelBase(SideBarKind kind, EditorPageViewModel& page, Looks looks);

private:
    SideBarKind kind;
    EditorPageViewModel& page;
    std::u16string title;
    std::u16string toolTipText;
    std::u16string keyboardShortcut;
    std::u16string icon;
    bool isOpen = true;
    bool isActive = false;
    bool isSelected = false;
    bool isSecondary;
    docking::DockingWindowState state = docking::DockingWindowState::Docked;
};

/// The open documents, and how to come to more.
class SideBarExplorerViewModel : public SideBarViewModelBase {
    CLASS(SideBarExplorerViewModel, SideBarViewModelBase)
public:
    explicit SideBarExplorerViewModel(EditorPageViewModel& page);

    /// What the tree shows.
    const base::Ref<CategoryTreeNode>& RootTreeNode() const { return treeNodes.RootTreeNode(); }
    const DocumentCommands::Command& NewDocumentCommand() const;
    const DocumentCommands::Command& BrowseToOpenCommand() const;
    /// Null when there is none yet.
    base::Ref<FileType> LastNewDocumentFileType() const;
    /// Made anew each time, the latest document first.
    base::Ref<platform::MenuFlyout> GetRecentDocumentsMenu() const;

protected:
    void OnConstructed() override;

private:
    RootExplorerTreeNodeProvider treeNodes;
};

/// Find and replace, with the search options that all documents share.
class SideBarSearchViewModel : public SideBarViewModelBase {
    CLASS(SideBarSearchViewModel, SideBarViewModelBase)
public:
    explicit SideBarSearchViewModel(EditorPageViewModel& page);

    // Those of the page.
    const DocumentCommands::Command& FindNextCommand() const;
    const DocumentCommands::Command& FindPreviousCommand() const;
    const DocumentCommands::Command& ReplaceNextCommand() const;
    const DocumentCommands::Command& ReplaceAllCommand() const;

    /// Whether the part for replacing is shown.
    bool IsExpanded() const { return isExpanded; }
    void SetIsExpanded(bool value) { SetProperty(isExpanded, value, u"IsExpanded"); }
    /// Which options are on, in words; mostly empty.
    const std::u16string& SearchOptionsDescription() const { return searchOptionsDescription; }
    bool AreAdvancedSearchOptionsSet() const { return areAdvancedSearchOptionsSet; }
    void UpdateSearchOptionsDescription();
    bool IsRegexSearchPatternProviderActive() const;
    void SetIsRegexSearchPatternProviderActive(bool value);

private:
    bool isExpanded = false;
    std::u16string searchOptionsDescription;
    bool areAdvancedSearchOptionsSet = false;
};

/// The options have bindings of their own; these two also concern the open documents.
class SideBarSettingsViewModel : public SideBarViewModelBase {
    CLASS(SideBarSettingsViewModel, SideBarViewModelBase)
public:
    explicit SideBarSettingsViewModel(EditorPageViewModel& page);

    int TabSize() const;
    void SetTabSize(int value);
    bool AutoConvertTabsToSpaces() const;
    void SetAutoConvertTabsToSpaces(bool value);
};

/// Where to read more.
class SideBarHelpViewModel : public SideBarViewModelBase {
    CLASS(SideBarHelpViewModel, SideBarViewModelBase)
public:
    explicit SideBarHelpViewModel(EditorPageViewModel& page);

    std::u16string SubmitFeedbackText() const { return u"Product Support (on-line)"; }
    std::u16string Version() const;
    std::u16string Build() const;
};

/// So that markup and bindings know them.
void DescribeSideBars(std::u16string_view library);

}  // namespace veltramond::app
