/*
 * Lays text callouts over the window and leads the user through them page by page. IsActive and
 * SelectedIndex hold the state. A change of either ends in Tutorial::Render, which empties the
 * presenter canvas and lets the adornments of the chosen page add their labels. Keys and pointer
 * presses both arrive in GoToNextPage, which moves the index on or ends the tutorial. A page shows
 * only once the template is applied, IsActive is true and SelectedIndex names a page.
 */
#include "app/ui/tutorials/tutorial.h"

#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>

namespace veltramond::app {

using base::Make;
using platform::HorizontalAlignment;
using platform::VerticalAlignment;

DEFINE_PROPERTY(TextTutorialAdornment, HorizontalAlignment, platform::HorizontalAlignment::Center)
DEFINE_PROPERTY(TextTutorialAdornment, HorizontalOffset, 0.0)
DEFINE_PROPERTY(TextTutorialAdornment, MaxWidth, 300.0)
DEFINE_PROPERTY(TextTutorialAdornment, Text, {})
DEFINE_PROPERTY(TextTutorialAdornment, VerticalAlignment, platform::VerticalAlignment::Center)
DEFINE_PROPERTY(TextTutorialAdornment, VerticalOffset, 0.0)

DEFINE_PROPERTY(Tutorial, IsActive, false, platform::Affects::Nothing, &Tutorial::OnIsActiveChanged)
DEFINE_PROPERTY(Tutorial, SelectedIndex, -1, platform::Affects::Nothing, &Tutorial::Render)

void TextTutorialAdornment::Render(platform::Canvas& canvas) {
    if (Text().empty()) return;
    auto text = Make<platform::TextBlock>(Text());
    // Text at either side edge is aligned left, even at the right one. Everything else, Stretch
    // included, gets centred lines.
    bool isAtSide =
        HorizontalAlignment() == HorizontalAlignment::Left || HorizontalAlignment() == HorizontalAlignment::Right;
    text->SetTextAlignment(isAtSide ? platform::TextAlignment::Left : platform::TextAlignment::Center);
    text->SetTextWrapping(platform::TextWrapping::Wrap);
    auto label = Make<TutorialLabel>();
    label->SetContent(text);
    label->SetMaxWidth(MaxWidth());
    canvas.Children().Add(label);
    // DesiredSize below is valid only after a measurement, so this does not wait for the layout
    // pass. The unlimited height lets wrapped text grow as tall as it needs.
    label->Measure({MaxWidth(), std::numeric_limits<double>::infinity()});

    // Works for one axis. The offset is added last, so a negative one moves a label inwards from
    // the right or lower edge: a label 200 wide at the right of a canvas of 1000 with offset -50
    // starts at 750.
    auto place = [](double room, double length, bool isCenter, bool isEnd, double offset) {
        return (isCenter ? (room - length) / 2 : isEnd ? room - length : 0) + offset;
    };
    auto size = label->DesiredSize();
    platform::Canvas::SetLeft(
        *label, std::round(place(canvas.ActualWidth(), size.width, HorizontalAlignment() == HorizontalAlignment::Center,
                                 HorizontalAlignment() == HorizontalAlignment::Right, HorizontalOffset())));
    platform::Canvas::SetTop(
        *label, std::round(place(canvas.ActualHeight(), size.height, VerticalAlignment() == VerticalAlignment::Center,
                                 VerticalAlignment() == VerticalAlignment::Bottom, VerticalOffset())));
}

// --- The tutorial

bool Tutorial::IsSupportedInCurrentView() {
    constexpr double NarrowestWindow = 672;
    // Without a current window the answer is no.
    auto* window = platform::Window::Current();
    return window && window->Bounds().width >= NarrowestWindow;
}

void Tutorial::OnConstructed() {
    Control::OnConstructed();
    // Matches the default of IsActive, since OnIsActiveChanged runs only once that value changes.
    SetVisibility(platform::Visibility::Collapsed);
    // Labels are placed by the canvas size of the moment, so each resize draws them anew.
    subscriptions.push_back(SizeChanged().Subscribe([this](auto&, auto&) {
        if (IsSupportedInCurrentView()) {
            Render();
        } else {
            // Ends without Completed and leaves SelectedIndex alone, so that a later activation
            // resumes on the same page.
            ChangeValue(IsActiveProperty(), false);
        }
    }));
}

void Tutorial::OnApplyTemplate() {
    Control::OnApplyTemplate();
    presenter = GetTemplateChild<platform::Canvas>(u"PART_Presenter");
    // Earlier calls of Render returned early for want of a presenter; this one catches up.
    Render();
}

void Tutorial::OnIsActiveChanged() {
    SetVisibility(IsActive() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    // Drops the former subscription first, so there is at most one, and none while the tutorial is
    // inactive.
    keyPressed = {};
    auto* window = platform::Window::Current();
    auto content = window ? window->Content() : nullptr;
    if (IsActive() && content) {
        // Listens at the root of the window's content, so the tutorial needs no focus of its own.
        keyPressed = content->PreviewKeyDown().Subscribe([this](auto&, auto& arguments) {
            // These only go on; a letter is meant for the text.
            constexpr platform::VirtualKey GoingOn[] = {platform::VirtualKey::Space, platform::VirtualKey::Enter,
                                                        platform::VirtualKey::Escape, platform::VirtualKey::Tab};
            arguments.SetHandled(std::ranges::find(GoingOn, arguments.Key()) != std::end(GoingOn));
            GoToNextPage();
        });
    }
    Render();
    // Raised last, when visibility and drawing already fit the new value.
    isActiveChanged.Raise(*this, nullptr);
}

void Tutorial::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    // A press that something inside has already dealt with does not turn the page.
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    GoToNextPage();
}

void Tutorial::GoToNextPage() {
    // Handlers of the events raised below may release the last other reference; this one keeps the
    // object alive until the method returns.
    auto keep = RefTo(this);
    // With three pages the index goes 0, 1, 2, and the next call ends the tutorial. From -1 it
    // leads to the first page.
    if (SelectedIndex() < pages.Count() - 1) return ChangeValue(SelectedIndexProperty(), SelectedIndex() + 1);
    // IsActiveChanged therefore comes before Completed, and both find the index at -1. To show a
    // page again, SelectedIndex has to be set anew.
    ChangeValue(SelectedIndexProperty(), -1);
    ChangeValue(IsActiveProperty(), false);
    completed.Raise(*this, nullptr);
}

void Tutorial::Render() {
    if (!presenter) return;
    presenter->Children().Clear();
    bool hasPage = IsActive() && SelectedIndex() >= 0 && SelectedIndex() < pages.Count();
    // A width of 0 means that there has been no layout yet; SizeChanged calls again once there is
    // a size.
    if (!hasPage || presenter->ActualWidth() == 0) return;
    for (const auto& adornment : pages[SelectedIndex()]->Adornments()) adornment->Render(*presenter);
}

// --- The introduction

base::Ref<Tutorial> MakeIntroTutorial() {
    struct Callout {
        std::u16string_view text;
        HorizontalAlignment horizontal;
        double horizontalOffset;
        VerticalAlignment vertical;
        double verticalOffset;
        double maxWidth = 300;
    };
    // Rows without a last number take the maxWidth of 300. All rows land on one page, so the first
    // key or press completes the introduction.
    static const Callout callouts[] = {
        {u"TUTORIAL - Tap anywhere to continue", HorizontalAlignment::Center, 0, VerticalAlignment::Top, 40, 200},
        {u"\u2191 Save documents", HorizontalAlignment::Left, 10, VerticalAlignment::Top, 40},
        {u"\u2191 Create/open documents in Explorer side bar", HorizontalAlignment::Right, -50, VerticalAlignment::Top, 105,
         260},
        {u"Side bars & other features \u2192", HorizontalAlignment::Right, -50, VerticalAlignment::Top, 158, 350},
        {u"Documents are opened for editing here", HorizontalAlignment::Left, 50, VerticalAlignment::Center, 0, 350},
        {u"Settings & help \u2192", HorizontalAlignment::Right, -50, VerticalAlignment::Bottom, -87},
        {u"\u2193 Status messages", HorizontalAlignment::Left, 10, VerticalAlignment::Bottom, -33},
    };
    auto page = Make<TutorialPage>();
    for (const auto& callout : callouts) {
        auto adornment = Make<TextTutorialAdornment>();
        adornment->SetText(std::u16string(callout.text));
        adornment->SetHorizontalAlignment(callout.horizontal);
        adornment->SetHorizontalOffset(callout.horizontalOffset);
        adornment->SetVerticalAlignment(callout.vertical);
        adornment->SetVerticalOffset(callout.verticalOffset);
        adornment->SetMaxWidth(callout.maxWidth);
        page->Adornments().Add(adornment);
    }
    auto tutorial = Make<Tutorial>();
    tutorial->Pages().Add(page);
    // The default of -1 would show nothing. IsActive stays false, so the caller decides when to
    // begin.
    tutorial->SetSelectedIndex(0);
    return tutorial;
}

}  // namespace veltramond::app
