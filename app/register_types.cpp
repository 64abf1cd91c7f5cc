/*
 * Describes the app's types to the base library, with their properties by name. RegisterTypes is
 * the way in; RegisterAll goes from the libraries below to the app's own types and adds the app to
 * the themes at the end. Properties go through Describe where a member can be named directly;
 * commands and a brush made on demand have getters of their own, registered one by one.
 */
#include "app/register_types.h"

#include "app/ui/controls/describe_controls.h"
#include "app/ui/controls/title_panel.h"
#include "app/ui/custom_title_bar.h"
#include "app/ui/editor_page.h"
#include "app/ui/pages/document_viewer_page.h"
#include "app/ui/pages/responsive_stack_panel.h"
#include "app/ui/pages/splash_page.h"
#include "app/ui/print_dialog.h"
#include "app/ui/side_bars/side_bar_button.h"
#include "app/ui/side_bars/side_bar_windows.h"
#include "app/ui/tutorials/tutorial.h"
#include "veltramond/base/description.h"
#include "veltramond/docking/register_types.h"
#include "veltramond/editboxes/register_types.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/grids/properties/property_attributes.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/theme.h"

namespace veltramond::app {
namespace {

// Also handed to the functions of other headers, so that they get the same name. Theme::AddLibrary
// is given the name as a narrow text, which does not follow a change made here.
constexpr std::u16string_view Library = u"app";

/// Commands are members that never change.
void DescribeCommand(std::u16string name, const EditorPageViewModel::Command& (*get)(const EditorPageViewModel&)) {
    // The property gets no setter. The lambda holds a copy of the function pointer, so it stays
    // usable after this function returns. An object of another type makes the cast to a reference
    // throw std::bad_cast.
    base::RegisterProperty(
        base::TypeOf<EditorPageViewModel>(),
        {.name = std::move(name), .type = &base::TypeOf<ui::DelegateCommand>(), .get = [get](const base::Object& object) {
             return base::Value(get(dynamic_cast<const EditorPageViewModel&>(object)));
         }});
}

void DescribeEditorPage() {
    using Page = EditorPageViewModel;
    // The braces matter: with parentheses, this statement would declare a variable called Library,
    // which hides the constant, instead of passing it on. The next statement can have them because
    // a member call follows.
    base::Describe<EditorPage>{Library};
    base::Describe<Page>(Library)
        .Property(u"StatusText", &Page::StatusText)
        .Property(u"ReadyMessage", &Page::ReadyMessage)
        .Property(u"CaretText", &Page::CaretText)
        .Property(u"CharacterEncodingText", &Page::CharacterEncodingText)
        .Property(u"LineEndText", &Page::LineEndText)
        .Property(u"FileTypeText", &Page::FileTypeText)
        .Property(u"DocumentName", &Page::DocumentName)
        .Property(u"IsModified", &Page::IsModified)
        .Property(u"FolderName", &Page::FolderName)
        .Property(u"IsOutliningMarginVisible", &Page::IsOutliningMarginVisible)
        .Property(u"StatisticTotalLineCount", &Page::StatisticTotalLineCount)
        .Property(u"StatisticTotalWordCount", &Page::StatisticTotalWordCount)
        .Property(u"StatisticTotalCharacterCount", &Page::StatisticTotalCharacterCount);
    using Get = const Page&;
    // These lambdas capture nothing and so convert to the plain function pointer that
    // DescribeCommand takes. The return type has to be written out: without it they would return a
    // Command by value, and the pointer type would not fit.
    DescribeCommand(u"UndoCommand", [](Get page) -> const Page::Command& { return page.UndoCommand; });
    DescribeCommand(u"RedoCommand", [](Get page) -> const Page::Command& { return page.RedoCommand; });
    DescribeCommand(u"NoOpCommand", [](Get page) -> const Page::Command& { return page.NoOpCommand; });
    DescribeCommand(u"PrintCommand", [](Get page) -> const Page::Command& { return page.PrintCommand; });
    DescribeCommand(u"ShareCommand", [](Get page) -> const Page::Command& { return page.ShareCommand; });
    DescribeCommand(u"OpenGoToLineFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenGoToLineFlyoutCommand; });
    DescribeCommand(u"OpenCharacterEncodingFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenCharacterEncodingFlyoutCommand; });
    DescribeCommand(u"OpenLineEndFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenLineEndFlyoutCommand; });
    DescribeCommand(u"OpenFileTypeFlyoutCommand",
                    [](Get page) -> const Page::Command& { return page.OpenFileTypeFlyoutCommand; });
}

void DescribeFileType() {
    base::Describe<FileType>(Library)
        .Property(u"Name", &FileType::Name)
        .Property(u"Abbreviation", &FileType::Abbreviation)
        .Property(u"IsEnabled", &FileType::IsEnabled, &FileType::SetIsEnabled)
        .Property(u"CustomFileExtensions", &FileType::CustomFileExtensions)
        .Attribute(
            grids::DisplayAttribute{.name = u"Own extensions", .description = u"Files that end so open as this type, too."})
        .Attribute(grids::EditableAttribute{});
    // The brush is made from the colour when the property is read. Two reads give two objects, so
    // brushes are not to be compared by identity.
    base::RegisterProperty(
        base::TypeOf<FileType>(),
        {.name = u"PrimaryBrush", .type = &base::TypeOf<platform::Brush>(), .get = [](const base::Object& object) {
             auto color = dynamic_cast<const FileType&>(object).PrimaryColor();
             return base::Value(base::Make<platform::SolidColorBrush>(color));
         }});
}

bool RegisterAll() {
    docking::RegisterTypes();
    editor::RegisterTypes();
    editboxes::RegisterTypes();
    grids::RegisterTypes();
    base::DescribeAll<EditorOptions, GeneralOptions, UsageData>(Library);
    base::DescribeAll<CustomTitleBar, TitlePanel>(Library);
    base::DescribeAll<SideBarButton>(Library);
    DescribeDockSite(Library);
    DescribeSideBars(Library);
    DescribeControls(Library);
    base::Describe<Document>(Library)
        .Property(u"Name", &Document::Name)
        .Property(u"Path", &Document::Path)
        .Property(u"IsModified", &Document::IsModified);
    base::DescribeAll<DocumentViewerPage, PrintDialog, ResponsiveStackPanel, SplashControl, SplashLogo, SplashPage>(Library);
    base::DescribeAll<TutorialAdornment, TextTutorialAdornment, TutorialLabel, TutorialPage, Tutorial>(Library);
    base::Describe<DocumentViewerPageViewModel>(Library).Property(u"Source", &DocumentViewerPageViewModel::Source);
    // Registered by hand, as DescribeCommand is bound to EditorPageViewModel.
    base::RegisterProperty(
        base::TypeOf<DocumentViewerPageViewModel>(),
        {.name = u"NavigateCommand", .type = &base::TypeOf<ui::DelegateCommand>(), .get = [](const base::Object& object) {
             return base::Value(dynamic_cast<const DocumentViewerPageViewModel&>(object).NavigateCommand);
         }});
    DescribeFileType();
    DescribeEditorPage();
    platform::Theme::AddLibrary("app");
    // The value tells nothing of success; it gives RegisterTypes something to initialise its
    // static with.
    return true;
}

}  // namespace

void RegisterTypes() {
    // A static in a function is initialised once, and other threads that come meanwhile wait. If
    // RegisterAll throws, the next call starts it again from the beginning. Nothing that
    // RegisterAll calls may call RegisterTypes, since entering the same initialisation again is
    // undefined.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

}  // namespace veltramond::app
