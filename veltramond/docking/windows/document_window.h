#pragma once

#include "veltramond/docking/windows/docking_window.h"

namespace veltramond::docking {

/// A document: a tab in the middle, or a window of its own there. Closed ones leave the dock site, unless it keeps them.
class DocumentWindow : public DockingWindow {
    CLASS(DocumentWindow, DockingWindow)
public:
    explicit DocumentWindow(bool isContainerForItem = false);
    /// Made and registered.
    static Ref<DocumentWindow> Create(const Ref<docking::DockSite>& dockSite,
                                      std::optional<std::u16string> serializationId = {},
                                      std::optional<std::u16string> title = {},
                                      Ref<platform::ImageSource> imageSource = nullptr, const Value& content = {});

    PROPERTY(std::optional<std::u16string>, FileName)
    PROPERTY(bool, IsReadOnly)

    /// In a group of its own at a side of another document or group.
    void Dock(const Ref<IDockTarget>& target, Side side);
    void Attach(const Ref<IDockTarget>& target);
    using DockingWindow::Float;
    void Float(std::optional<Point> location, std::optional<Size> size) override;

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnStateChanged(DockingWindowState oldValue, DockingWindowState newValue) override;
    const std::vector<ResolvedSetting>& ResolvedSettings() const override;
};

}  // namespace veltramond::docking
