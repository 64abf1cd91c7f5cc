#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/guid.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/docking/docking_events.h"
#include "veltramond/docking/layout/hierarchy.h"
#include "veltramond/docking/layout/layout_part.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::docking {

/// Whatever a dock site arranges: a tool window or a document. It carries its content, its looks as a tab, what may be done
/// with it, and where it stands. It never changes the layout itself: its operations hand the work to a
/// LayoutChangeProcessor of its dock site. Those that need a dock site throw an InvalidOperationException without one.
///
/// The dock site owns its windows; they refer to it and to their container weakly.
class DockingWindow : public LayoutControl<platform::ContentControl>,
                      public base::INotifyPropertyChanged,
                      public platform::IKeepsUnreadValues,
                      public virtual IDragDockTarget,
                      public virtual IHierarchyNode {
    CLASS(DockingWindow, platform::ContentControl)
public:
    ~DockingWindow() override;

    // Looks
    PROPERTY(std::optional<std::u16string>, Title)
    PROPERTY(std::optional<std::u16string>, Description)
    PROPERTY(Ref<platform::ImageSource>, ImageSource)
    /// In place of the title on a tab.
    PROPERTY(std::optional<std::u16string>, TabText)
    READ_ONLY_PROPERTY(std::optional<std::u16string>, TabTextResolved)
    PROPERTY(Value, TabToolTip)
    PROPERTY(Color, TabTintColor)
    PROPERTY(Color, TabFlashColor)
    PROPERTY(docking::TabFlashMode, TabFlashMode)
    PROPERTY(TabLayoutKind, TabbedMdiLayoutKind)
    PROPERTY(Ref<platform::DataTemplate>, TabbedMdiTabContextContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, StandardMdiTitleBarContextContentTemplate)

    // Identity
    PROPERTY(base::Guid, UniqueId)
    /// The name under which a layout remembers the window.
    PROPERTY(std::optional<std::u16string>, SerializationId)
    PROPERTY(bool, CanSerialize)
    /// Windows of one group open beside each other.
    PROPERTY(std::optional<std::u16string>, WindowGroupName)

    // What may be done with it: what is set here, else what the dock site says.
    PROPERTY(std::optional<bool>, CanAttach)
    PROPERTY(std::optional<bool>, CanClose)
    PROPERTY(std::optional<bool>, CanDock)
    PROPERTY(std::optional<bool>, CanDragTab)
    PROPERTY(std::optional<bool>, CanDragToLinkedDockSites)
    PROPERTY(std::optional<bool>, CanFloat)
    PROPERTY(std::optional<bool>, CanStandardMdiMaximize)
    PROPERTY(std::optional<bool>, CanStandardMdiMinimize)
    READ_ONLY_PROPERTY(bool, CanAttachResolved)
    READ_ONLY_PROPERTY(bool, CanBecomeDocumentResolved)
    READ_ONLY_PROPERTY(bool, CanCloseResolved)
    READ_ONLY_PROPERTY(bool, CanDockResolved)
    READ_ONLY_PROPERTY(bool, CanDragTabResolved)
    READ_ONLY_PROPERTY(bool, CanDragToLinkedDockSitesResolved)
    READ_ONLY_PROPERTY(bool, CanFloatResolved)
    READ_ONLY_PROPERTY(bool, CanStandardMdiMaximizeResolved)
    READ_ONLY_PROPERTY(bool, CanStandardMdiMinimizeResolved)
    bool CanMoveToNewHorizontalContainer() const;
    bool CanMoveToNewVerticalContainer() const { return CanMoveToNewHorizontalContainer(); }
    bool CanMoveToNextContainer() const;
    bool CanMoveToPreviousContainer() const;
    bool CanMoveToPrimaryMdiHost() const;

    // Size
    PROPERTY(Size, ContainerDockedSize)
    PROPERTY(Size, ContainerMinSize)
    PROPERTY(Size, ContainerMaxSize)
    Size ContainerDockedSizeResolved() const;
    Size ContainerMinSizeResolved() const;
    Size ContainerMaxSizeResolved() const;
    PROPERTY(docking::SizeToContentModes, SizeToContentModes)
    /// Empty as long as the window has no place among standard MDI windows.
    PROPERTY(Rect, StandardMdiBounds)
    PROPERTY(WindowState, StandardMdiWindowState)

    // Where it stands. Setting one of these moves the window.
    PROPERTY(DockingWindowState, State)
    PROPERTY(bool, IsOpen)
    PROPERTY(bool, IsActive)
    PROPERTY(bool, IsFloating)
    PROPERTY(bool, IsSelected)
    docking::DockSite* GetDockSite() const override { return dockSite.lock().get(); }
    docking::DockHost* GetDockHost() const override;
    Ref<DockingWindowContainerBase> ParentContainer() const;

    // Operations
    void Activate(bool focus = true);
    void Open();
    /// False when somebody prevented it.
    bool Close();
    bool CloseOthers(bool onlyCloseable);
    bool CloseAllInContainer(bool onlyCloseable);
    /// Closes the window without asking, forgets its places, and takes it away from the dock site.
    void Destroy();
    virtual void Float(std::optional<Point> location, std::optional<Size> size) = 0;
    void Float() { Float(std::nullopt, std::nullopt); }
    void MoveToMdi(docking::DockHost* dockHost = nullptr);
    void MoveToIndex(int index);
    void MoveToFirst() { MoveToIndex(0); }
    void MoveToLast();
    bool MoveToNextContainer();
    bool MoveToPreviousContainer();
    bool MoveToNewHorizontalContainer();
    bool MoveToNewVerticalContainer();
    void MoveToLinkedDockSite(docking::DockSite& targetDockSite);
    void DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs);
    virtual std::u16string ToString() const;

    // The same for buttons and menus
    const Ref<ui::DelegateCommand>& ActivateCommand() const { return activateCommand; }
    const Ref<ui::DelegateCommand>& CloseAllInContainerCommand() const { return closeAllInContainerCommand; }
    const Ref<ui::DelegateCommand>& CloseCommand() const { return closeCommand; }
    const Ref<ui::DelegateCommand>& CloseOthersCommand() const { return closeOthersCommand; }
    const Ref<ui::DelegateCommand>& DestroyCommand() const { return destroyCommand; }
    const Ref<ui::DelegateCommand>& FloatCommand() const { return floatCommand; }
    const Ref<ui::DelegateCommand>& MoveToMdiCommand() const { return moveToMdiCommand; }
    const Ref<ui::DelegateCommand>& MoveToNewHorizontalContainerCommand() const {
        return moveToNewHorizontalContainerCommand;
    }
    const Ref<ui::DelegateCommand>& MoveToNewVerticalContainerCommand() const { return moveToNewVerticalContainerCommand; }
    const Ref<ui::DelegateCommand>& MoveToNextContainerCommand() const { return moveToNextContainerCommand; }
    const Ref<ui::DelegateCommand>& MoveToPreviousContainerCommand() const { return moveToPreviousContainerCommand; }
    const Ref<ui::DelegateCommand>& MoveToPrimaryMdiHostCommand() const { return moveToPrimaryMdiHostCommand; }
    const Ref<ui::DelegateCommand>& OpenCommand() const { return openCommand; }
    const Ref<ui::DelegateCommand>& SetTabbedMdiLayoutKindCommand() const { return setTabbedMdiLayoutKindCommand; }

    /// The window needs a place, and nobody remembers one. Handlers may name it; the dock site's event follows.
    base::Event<DockingWindow&, DockingWindowDefaultLocationEventArgs&>& DefaultLocationRequested() {
        return defaultLocationRequested;
    }
    /// Tells of "DockSite", which is no dependency property.
    INotifyPropertyChanged::Event& PropertyChanged() override { return propertyChanged; }

    // For the rest of the library
    /// Whether it stands in a layout: its container has a dock host of the window's dock site. IsOpen follows when a change
    /// of the layout is over.
    bool IsCurrentlyOpen() const;
    PROPERTY(base::DateTime, LastActiveDateTime)
    PROPERTY(DockingWindowCloseReason, LastCloseReason)
    /// The state in which it stands, or is to open. While somebody writes State, the window has yet to get there.
    DockingWindowState CurrentState() const { return currentState; }
    bool IsContainerForItem() const { return isContainerForItem; }
    void SetIsContainerForItem(bool value) { isContainerForItem = value; }
    bool IsContainerStyleSet() const { return isContainerStyleSet; }
    void SetIsContainerStyleSet(bool value) { isContainerStyleSet = value; }
    void SetDockSite(const Ref<docking::DockSite>& value);
    Ref<IActiveContainer> ParentActiveContainer() const { return parentActiveContainer.lock(); }
    void SetParentActiveContainer(const Ref<IActiveContainer>& value);
    Ref<platform::UIElement> LastFocusedElement() const { return lastFocusedElement.lock(); }
    void SetLastFocusedElement(const Ref<platform::UIElement>& value) { lastFocusedElement = value; }
    /// As long as the result lives, setting IsOpen does not open or close the window.
    base::Temporarily<bool> IgnoreIsOpenChanges() { return {ignoresIsOpenChanges, true}; }
    /// Writes the property, and leaves the layout as it is.
    void SetIsOpenWithoutLayoutUpdate(bool value);
    void UpdateIsOpenFromIsCurrentlyOpen() { SetIsOpenWithoutLayoutUpdate(IsCurrentlyOpen()); }
    void SetStateWithoutLayoutUpdate(DockingWindowState value);
    void BringToFront();
    int GetIndexInContainer() const;
    void RaiseDefaultLocationRequestedEvent(DockingWindowDefaultLocationEventArgs& arguments);
    /// All that is resolved from other settings.
    void UpdateResolvedProperties();
    /// What follows from this setting of the window, of the place for documents or of the dock site.
    void UpdateWhatFollowsFrom(const platform::DependencyProperty& setting);
    void UpdateIsFloating();
    virtual void UpdateCommands();

    // A window is no target itself: its container is.
    DockingWindowState GetState(std::optional<Side>) const override { return currentState; }
    bool HasDockGuides() const override { return false; }
    bool SupportsAttach(const docking::DockHost*) const override { return false; }
    bool SupportsInnerSideDock(const docking::DockHost*) const override { return false; }
    bool SupportsOuterSideDock(const docking::DockHost*) const override { return false; }
    std::vector<Ref<IHierarchyNode>> ChildNodes() const override { return {}; }

protected:
    // A click beside what it shows is a click on the window.
    bool HitsOwnContent(Point) const override { return true; }
    Ref<LayoutPart> Home() const override;
    bool KeepsUnreadValue(const platform::DependencyProperty& property) const override;
    /// What every new window is given, the dock site last.
    void Introduce(const Ref<docking::DockSite>& dockSite, std::optional<std::u16string> serializationId,
                   std::optional<std::u16string> title, Ref<platform::ImageSource> imageSource, const Value& content);

    explicit DockingWindow(bool isContainerForItem = false);
    void OnConstructed() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;

    virtual void OnDockSiteChanged(docking::DockSite* oldValue, docking::DockSite* newValue);
    virtual void OnIsSelectedChanged() {}
    virtual void OnStateChanged(DockingWindowState /*oldValue*/, DockingWindowState /*newValue*/) {}
    virtual void OnDefaultLocationRequested(DockingWindowDefaultLocationEventArgs&) {}

    /// What a window may do or has, unless it says otherwise itself. Of the sources, the first that is at hand and says
    /// something counts; without any, the answer is yes. They are settings of the window, of the place for documents where
    /// it stands, and of the dock site.
    struct ResolvedSetting {
        const platform::DependencyProperty& resolved;
        std::vector<const platform::DependencyProperty*> sources;
    };
    virtual const std::vector<ResolvedSetting>& ResolvedSettings() const = 0;
    void OnSettingChanged(const platform::PropertyChange& change) { UpdateWhatFollowsFrom(change.property); }
    /// Something has changed that decides which buttons work, also those of the container.
    void RefreshCommands();

    /// Throws an InvalidOperationException when there is none.
    docking::DockSite& RequiredDockSite() const;
    static const Ref<platform::DataTemplate>& EmptyTemplate();
    /// Whether State was written by somebody who has moved the window already.
    bool IgnoresStateChanges() const { return ignoresStateChanges; }

private:
    static const std::vector<ResolvedSetting>& SharedResolvedSettings();
    void Resolve(const ResolvedSetting& setting);
    Ref<platform::DependencyObject> HolderOf(const platform::DependencyProperty& setting) const;

    void CreateCommands();
    std::vector<Ref<DockingWindow>> ContainerWindows() const;
    bool CloseContainerWindows(bool onlyCloseable, const DockingWindow* exception);
    bool MoveToNewContainer(Side side);
    bool CanExecuteFloat() const;
    bool CanExecuteMoveToMdi() const;

    void OnPointerPressedOver(const ui::InputPointerButtonEventArgs& arguments);
    void UpdateTabTextResolved();
    void OnCanCloseChanged(const platform::PropertyChange& change);
    void OnCanCloseResolvedChanged();
    void OnImageSourceChanged(const Ref<platform::ImageSource>& oldValue, const Ref<platform::ImageSource>& newValue);
    void OnIsActiveChanged();
    void OnIsFloatingChanged();
    void OnIsOpenChanged();
    void IsSelectedHasChanged();
    void StateHasChanged(DockingWindowState oldValue, DockingWindowState newValue);

    WeakRef<docking::DockSite> dockSite;
    WeakRef<IActiveContainer> parentActiveContainer;
    WeakRef<platform::UIElement> lastFocusedElement;
    DockingWindowState currentState = DockingWindowState::Docked;
    bool isContainerForItem;
    bool isContainerStyleSet = false;
    bool ignoresIsFloatingChanges = false;
    bool ignoresIsOpenChanges = false;
    bool ignoresStateChanges = false;
    std::unique_ptr<ui::InputAdapter> adapter;
    Subscription pointerPressed;

    Ref<ui::DelegateCommand> activateCommand;
    Ref<ui::DelegateCommand> closeAllInContainerCommand;
    Ref<ui::DelegateCommand> closeCommand;
    Ref<ui::DelegateCommand> closeOthersCommand;
    Ref<ui::DelegateCommand> destroyCommand;
    Ref<ui::DelegateCommand> floatCommand;
    Ref<ui::DelegateCommand> moveToMdiCommand;
    Ref<ui::DelegateCommand> moveToNewHorizontalContainerCommand;
    Ref<ui::DelegateCommand> moveToNewVerticalContainerCommand;
    Ref<ui::DelegateCommand> moveToNextContainerCommand;
    Ref<ui::DelegateCommand> moveToPreviousContainerCommand;
    Ref<ui::DelegateCommand> moveToPrimaryMdiHostCommand;
    Ref<ui::DelegateCommand> openCommand;
    Ref<ui::DelegateCommand> setTabbedMdiLayoutKindCommand;
    base::Event<DockingWindow&, DockingWindowDefaultLocationEventArgs&> defaultLocationRequested;
    INotifyPropertyChanged::Event propertyChanged;
};

}  // namespace veltramond::docking
