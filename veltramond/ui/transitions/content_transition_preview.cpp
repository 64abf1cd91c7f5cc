/*
 * Alternates two cards in a presenter so that its transition plays over and over. A timer tick
 * stops the timer and hands over the other card, and the presenter's completion event starts the
 * timer again, so the pause counts from the end of a transition, not from its start. Loading,
 * unloading and enabling lead to the same check, which halts the timer while the control is
 * unloaded or disabled.
 */
#include "veltramond/ui/transitions/content_transition_preview.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/viewbox.h"

namespace veltramond::ui {

using platform::SolidColorBrush;

// For a transition that takes the default duration, a card changes about every 2100 ms: 1500 ms of
// timer, then 600 ms of movement.
DEFINE_PROPERTY(ContentTransitionPreview, Transition, nullptr)
DEFINE_PROPERTY(ContentTransitionPreview, DefaultDuration, std::chrono::milliseconds(600))
DEFINE_PROPERTY(ContentTransitionPreview, DefaultDirection, ContentTransitionDirection::Forward)

static Ref<platform::UIElement> MakeCard(std::u16string text, Color textColor, Color from, Color to, Point end) {
    auto letter = Make<platform::TextBlock>(std::move(text));
    letter->SetForeground(Make<SolidColorBrush>(textColor));
    auto box = Make<platform::Viewbox>();
    box->SetChild(letter);
    auto frame = Make<platform::Border>();
    // An alpha of 0x40 is about a quarter of 0xFF, so the gradient shows through the frame.
    frame->SetBorderBrush(Make<SolidColorBrush>(Color::FromArgb(0x40FFFFFF)));
    frame->SetBorderThickness(platform::Thickness(5));
    frame->SetChild(box);
    auto background = Make<platform::LinearGradientBrush>();
    background->SetStartPoint({0, 0});
    background->SetEndPoint(end);
    background->GradientStops().Add(Make<platform::GradientStop>(from, 0));
    background->GradientStops().Add(Make<platform::GradientStop>(to, 1));
    auto card = Make<platform::Border>();
    card->SetBackground(background);
    card->SetChild(frame);
    return card;
}

void ContentTransitionPreview::OnConstructed() {
    Control::OnConstructed();
    cards = {MakeCard(u"A", Color::FromArgb(0xFFD1EAFF), Color::FromArgb(0xFF75C0FF), Color::FromArgb(0xFF1964A3), {0, 1}),
             MakeCard(u"b", Color::FromArgb(0xFFF8F6CC), Color::FromArgb(0xFFE6E04B), Color::FromArgb(0xFF838839), {1, 0})};
    subscriptions.push_back(timer.Tick().Subscribe([this](auto&, auto) { ShowOtherCard(); }));
    subscriptions.push_back(Loaded().Subscribe([this](auto&, auto) { UpdateTimer(); }));
    subscriptions.push_back(Unloaded().Subscribe([this](auto&, auto) { UpdateTimer(); }));
}

void ContentTransitionPreview::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    if (change.property == IsEnabledProperty()) UpdateTimer();
}

void ContentTransitionPreview::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // Drops the former presenter first, so that it can't restart the timer even if the new
    // template lacks the part.
    transitionCompleted = {};
    presenter = GetTemplateChild<TransitioningContentPresenter>(u"PART_Presenter");
    if (!presenter) return;
    presenter->SetContent(cards[shownCard]);
    transitionCompleted = presenter->TransitionCompleted().Subscribe([this](auto&, const auto&) { UpdateTimer(); });
}

void ContentTransitionPreview::UpdateTimer() {
    if (!IsLoaded() || !IsEnabled()) {
        timer.Stop();
    } else if (!timer.IsEnabled()) {
        timer.Start();
    }
}

void ContentTransitionPreview::ShowOtherCard() {
    // Must come before SetContent: a change without animation completes inside that call and
    // starts the timer again, and stopping it afterwards would end the cycle.
    timer.Stop();
    if (!presenter) return;
    shownCard = 1 - shownCard;
    presenter->SetContent(cards[shownCard]);
}

}  // namespace veltramond::ui
