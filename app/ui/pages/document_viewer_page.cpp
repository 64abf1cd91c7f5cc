/*
 * Turns navigation targets into a source of the form file#place and shows it. The view model
 * completes the target and raises PropertyChanged; the page then loads the file if it is another
 * one, lays it out and scrolls to the place. ShowSource also runs after the template is applied
 * and at the first real size, because a source may be set before there is anything to show it in.
 */
#include "app/ui/pages/document_viewer_page.h"

#include "app/core/application_view_model.h"
#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/window.h"

namespace veltramond::app {

using base::Make;

DocumentViewerPageViewModel::DocumentViewerPageViewModel(ApplicationViewModel& application)
    : NavigateCommand(Make<ui::DelegateCommand>([this](const base::Value& parameter) {
          // A parameter that is no string counts as empty, which leads to the start document.
          const auto* target = parameter.TryGet<std::u16string>();
          Navigate(target ? *target : u"");
      })),
      application(application) {}

void DocumentViewerPageViewModel::Navigate(std::u16string target) {
    // Anything with a colon goes to the navigation service and leaves the source as it is, so
    // names of files and places must not contain one.
    if (target.find(u':') != target.npos) {
        application.Navigation().NavigateToUri(target);
        return;
    }
    if (target.empty()) target = NavigationService::StartDocument;
    if (target.starts_with(u'#')) {
        auto shown = source.empty() ? std::u16string(NavigationService::StartDocument) : source;
        // With "Documentation.html#search" shown, "#keys" becomes "Documentation.html#keys". The
        // old place is cut off first.
        target = shown.substr(0, shown.find(u'#')) + target;
    }
    source = std::move(target);
    // Raised even if the source is the same as before, so that a second click on a link scrolls
    // back to its place.
    OnPropertyChanged(u"Source");
}

DocumentViewerPage::DocumentViewerPage(base::Ref<DocumentViewerPageViewModel> viewModel) : viewModel(std::move(viewModel)) {}

DocumentViewerPage::~DocumentViewerPage() = default;

void DocumentViewerPage::OnConstructed() {
    Control::OnConstructed();
    subscriptions.push_back(SizeChanged().Subscribe([this](auto&, const platform::SizeChangedEventArgs& arguments) {
        UpdateWidthState();
        if (arguments.previousSize == platform::Size()) ShowSource();  // only now is it known where its chapters stand
    }));
    if (!viewModel) return;
    SetDataContext(viewModel);
    subscriptions.push_back(viewModel->PropertyChanged().Subscribe([this](auto&, auto&) { ShowSource(); }));
}

void DocumentViewerPage::OnApplyTemplate() {
    Control::OnApplyTemplate();
    text = GetTemplateChild<platform::ScrollViewer>(u"PART_Text");
    contents = GetTemplateChild<platform::ScrollViewer>(u"PART_Contents");
    UpdateWidthState();
    ShowSource();
}

void DocumentViewerPage::UpdateWidthState() {
    constexpr double WidthForContents = 720;
    platform::VisualStateManager::GoToState(*this, ActualWidth() >= WidthForContents ? u"Wide" : u"Narrow", false);
}

void DocumentViewerPage::ShowSource() {
    // Until the template has supplied the text part there is nowhere to show the source;
    // OnApplyTemplate calls again.
    if (!text || !viewModel || viewModel->Source().empty()) return;
    const auto& source = viewModel->Source();
    auto file = source.substr(0, source.find(u'#'));
    if (file != shownFile) {
        auto html = base::Resource("app", "help/" + base::ToUtf8(file));
        if (!html) html = base::Resource("app", "help/" + base::ToUtf8(NavigationService::StartDocument));
        // Keeps the old document, and the markup it owns, until both viewers have let go of its
        // elements at the end of this block.
        auto former = std::move(document);
        document = std::make_unique<HelpDocument>(*html, file);
        text->SetContent(document->Content());
        // The name asked for is noted even when the start document stands in for it, so the same
        // name is not looked up again on the next call.
        shownFile = file;
        if (contents) contents->SetContent(document->Contents());
    }
    // Headings of a document just set have no position before a layout, and ScrollTo reads their
    // positions.
    UpdateLayout();
    ScrollTo(file.size() < source.size() ? std::u16string_view(source).substr(file.size() + 1) : u"");
    text->Focus(platform::FocusState::Programmatic);  // whose keys scroll
    navigationCompleted.Raise(*this, nullptr);
}

void DocumentViewerPage::ScrollTo(std::u16string_view id) {
    double offset = 0;
    // An unknown or empty id leaves the offset at 0, the top. If two headings share an id, the
    // later one wins.
    for (const auto& heading : document->Headings()) {
        if (!id.empty() && heading.id == id) {
            // Measured against the document's own root, so the present scroll position does not
            // enter into it.
            offset = heading.element->TransformToVisual(document->Content().get()).Transform({}).y;
        }
    }
    text->ChangeView(std::nullopt, offset);
}

void DocumentViewerPage::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    if (arguments.Handled() || arguments.Key() != platform::VirtualKey::Escape) return;
    arguments.SetHandled(true);
    platform::Window::Current()->Close();
}

}  // namespace veltramond::app
