#pragma once

#include "app/ui/pages/help_document.h"
#include "veltramond/base/notify.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/ui/input/delegate_command.h"

#include <memory>

namespace veltramond::platform {
class ScrollViewer;
}  // namespace veltramond::platform

namespace veltramond::app {

class ApplicationViewModel;

/// Which help document is shown, and which place in it: "Documentation.html#search".
class DocumentViewerPageViewModel : public base::ObservableObject {
    CLASS(DocumentViewerPageViewModel, base::ObservableObject)
public:
    /// The application outlives this.
    explicit DocumentViewerPageViewModel(ApplicationViewModel& application);

    const std::u16string& Source() const { return source; }
    /// With a document, with a place in the one that is shown ("#search"), or with an address of the web, which opens in the
    /// browser. The document that is shown already is gone to again.
    const base::Ref<ui::DelegateCommand> NavigateCommand;

private:
    void Navigate(std::u16string target);

    ApplicationViewModel& application;
    std::u16string source;
};

/// The page of the help window: the contents beside the text. Template parts: "PART_Text" and "PART_Contents",
/// both a ScrollViewer. States: "Wide", "Narrow".
class DocumentViewerPage : public platform::Control {
    CLASS(DocumentViewerPage, platform::Control)
public:
    explicit DocumentViewerPage(base::Ref<DocumentViewerPageViewModel> viewModel = nullptr);
    ~DocumentViewerPage() override;

    const base::Ref<DocumentViewerPageViewModel>& ViewModel() const { return viewModel; }
    /// Of the document that is shown.
    std::u16string Title() const { return document ? document->Title() : u"Help"; }
    /// Null when there is none of that name.
    const HelpDocument* Document() const { return document.get(); }
    /// A document has been shown, or shown again.
    base::Event<DocumentViewerPage&, std::nullptr_t>& NavigationCompleted() { return navigationCompleted; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    void ShowSource();
    void ScrollTo(std::u16string_view id);
    void UpdateWidthState();

    base::Ref<DocumentViewerPageViewModel> viewModel;
    std::unique_ptr<HelpDocument> document;
    std::u16string shownFile;
    base::Ref<platform::ScrollViewer> text;
    base::Ref<platform::ScrollViewer> contents;
    std::vector<base::Subscription> subscriptions;
    base::Event<DocumentViewerPage&, std::nullptr_t> navigationCompleted;
};

}  // namespace veltramond::app
