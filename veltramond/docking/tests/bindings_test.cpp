#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::docking {
namespace {

using Window = DockingWindow;

class DockingBindings : public DockingTest {
protected:
    /// Does what people do with windows, one after another, and looks after each.
    void UseWindows(const std::function<void(const char* use)>& look) {
        auto serializer = Make<DockSiteLayoutSerializer>();
        auto layout = serializer->SaveToText(*site);
        const std::pair<const char*, std::function<void()>> uses[] = {
            {"activate", [&] { tool->Activate(); }},
            {"float", [&] { tool->Float(Point(300, 200), Size(200, 150)); }},
            {"dock", [&] { tool->Dock(site, Side::Bottom); }},
            {"hide", [&] { tool->AutoHide(); }},
            {"pop up", [&] { tool->Activate(); }},
            {"attach", [&] { tool->Attach(beside); }},
            {"select another", [&] { beside->Activate(); }},
            {"become a document", [&] { tool->MoveToMdi(); }},
            {"be pinned", [&] { tool->SetTabbedMdiLayoutKindCommand()->Execute(TabLayoutKind::Pinned); }},
            {"other frames", [&] { site->SetMdiKind(MdiKind::Standard); }},
            {"cascade", [&] { site->CascadeDocuments(); }},
            {"close", [&] { tool->Close(); }},
            {"open", [&] { tool->Open(); }},
            {"load a layout", [&] { serializer->LoadFromText(layout, *site); }},
        };
        for (const auto& [name, use] : uses) {
            use();
            host.RunUntilIdle();
            look(name);
            if (HasFailure()) return;
        }
    }

    Ref<ToolWindow> tool = DockedTool(u"tool", site, Side::Left);
    Ref<ToolWindow> beside = DockedTool(u"beside", tool, Side::Bottom);
    Ref<DocumentWindow> document = OpenDocument(u"doc");
};

/// A program shows its own data in windows. Whatever people do with them, the data can go on.
TEST_F(DockingBindings, StayWhenWindowsAreUsed) {
    // A window in no dock site only holds values.
    auto data = Make<ToolWindow>();
    const platform::DependencyProperty* bound[] = {&Window::IsOpenProperty(),
                                                   &Window::IsActiveProperty(),
                                                   &Window::IsSelectedProperty(),
                                                   &Window::IsFloatingProperty(),
                                                   &Window::StateProperty(),
                                                   &Window::ContainerDockedSizeProperty(),
                                                   &Window::StandardMdiBoundsProperty(),
                                                   &Window::StandardMdiWindowStateProperty(),
                                                   &Window::TabbedMdiLayoutKindProperty(),
                                                   &ToolWindow::ContainerAutoHideSizeProperty(),
                                                   &ToolWindow::IsAutoHidePopupOpenProperty()};
    for (const auto* property : bound) {
        data->SetValue(*property, tool->GetValue(*property));
        ui::FrameworkElementExtensions::BindToProperty(*tool, *property, data, *property);
    }
    const auto& primaryWindow = MdiHostBase::PrimaryWindowProperty();
    ui::FrameworkElementExtensions::BindToProperty(*mdiHost, primaryWindow, site, DockSite::PrimaryDocumentProperty());
    UseWindows([&](const char* use) {
        EXPECT_TRUE(mdiHost->GetBindingExpression(primaryWindow)) << use;
        for (const auto* property : bound) {
            EXPECT_TRUE(tool->GetBindingExpression(*property))
                << use << " ended the binding of " << base::ToUtf8(property->Name());
        }
    });
}

TEST_F(DockingBindings, OpenAWindowAgainThatSomebodyClosed) {
    auto data = Make<ToolWindow>();
    data->SetIsOpen(true);
    ui::FrameworkElementExtensions::BindToProperty(*tool, Window::IsOpenProperty(), data, Window::IsOpenProperty());
    const auto layout = Layout();
    tool->CloseCommand()->Execute({});
    EXPECT_FALSE(tool->IsOpen());
    data->SetIsOpen(false);
    data->SetIsOpen(true);
    EXPECT_EQ(Layout(), layout);
}

}  // namespace
}  // namespace veltramond::docking
