#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/elements/content_control.h"

#include <string>

namespace veltramond::platform {
class Canvas;
}

namespace veltramond::app {

/// Something that a page of a tutorial draws over the window.
class TutorialAdornment : public platform::DependencyObject {
    CLASS(TutorialAdornment, platform::DependencyObject)
public:
    virtual void Render(platform::Canvas& canvas) = 0;
};

/// A few words at a place that counts from an edge of the tutorial or from its middle.
class TextTutorialAdornment : public TutorialAdornment {
    CLASS(TextTutorialAdornment, TutorialAdornment)
public:
    PROPERTY(platform::HorizontalAlignment, HorizontalAlignment)
    PROPERTY(double, HorizontalOffset)
    PROPERTY(double, MaxWidth)
    PROPERTY(std::u16string, Text)
    PROPERTY(platform::VerticalAlignment, VerticalAlignment)
    PROPERTY(double, VerticalOffset)

    void Render(platform::Canvas& canvas) override;
};

/// How those words look.
class TutorialLabel : public platform::ContentControl {
    CLASS(TutorialLabel, platform::ContentControl)
};

class TutorialPage : public platform::DependencyObject {
    CLASS(TutorialPage, platform::DependencyObject)
public:
    base::ObservableCollection<base::Ref<TutorialAdornment>>& Adornments() { return adornments; }

private:
    base::ObservableCollection<base::Ref<TutorialAdornment>> adornments;
};

/// Explains what lies beneath it, page by page. Any key and any press of a button leads on; the key also reaches what has
/// the focus, so that nobody types in vain. Template part: "PART_Presenter" Canvas.
class Tutorial : public platform::Control {
    CLASS(Tutorial, platform::Control)
public:
    /// Only then is there anything to see.
    PROPERTY(bool, IsActive)
    PROPERTY(int, SelectedIndex)
    base::ObservableCollection<base::Ref<TutorialPage>>& Pages() { return pages; }

    void GoToNextPage();
    /// Whether the window has room for one.
    static bool IsSupportedInCurrentView();

    /// The user has seen the last page.
    base::Event<Tutorial&, std::nullptr_t>& Completed() { return completed; }
    base::Event<Tutorial&, std::nullptr_t>& IsActiveChanged() { return isActiveChanged; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    void OnIsActiveChanged();
    void Render();

    base::ObservableCollection<base::Ref<TutorialPage>> pages;
    base::Ref<platform::Canvas> presenter;
    std::vector<base::Subscription> subscriptions;
    base::Subscription keyPressed;
    base::Event<Tutorial&, std::nullptr_t> completed;
    base::Event<Tutorial&, std::nullptr_t> isActiveChanged;
};

/// What a new user sees first: what the parts of the editor's page are for.
base::Ref<Tutorial> MakeIntroTutorial();

}  // namespace veltramond::app
