#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/controls/modal_dialog.h"

namespace veltramond::platform {

/// Which button answered a question. None: the close button, or Escape.
enum class ContentDialogResult { None = 0, Primary = 1, Secondary = 2 };

/// Asks the user something, with up to three buttons: one without a text is not there. Enter presses the one that has the
/// focus at first: the primary one, unless DefaultButton names another.
class ContentDialog : public ModalDialog {
    CLASS(ContentDialog, ModalDialog)
public:
    explicit ContentDialog(std::u16string content = {}, std::u16string title = {});

    PROPERTY(std::u16string, PrimaryButtonText)
    PROPERTY(std::u16string, SecondaryButtonText)
    PROPERTY(std::u16string, CloseButtonText)
    /// By the answer that it gives.
    PROPERTY(ContentDialogResult, DefaultButton)
    /// Whether it may come while somebody types. Then no button has the focus at first, and of the keys only Escape answers.
    /// The first Tab leads to the default button.
    PROPERTY(bool, IsUnexpected)

    /// Returns at once; the task ends with the answer. A dialog that is asked for while another one is open in the window
    /// waits until that is answered. An InvalidOperationException outside any window.
    base::Task<ContentDialogResult> ShowAsync();
    /// Closes the dialog, if it is open, as if nobody wanted an answer any more: None.
    void Hide() { Answer(ContentDialogResult::None); }

protected:
    void OnApplyTemplate() override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;
    void OnAnswerKey(VirtualKey key) override;

private:
    static std::u16string_view PartOf(ContentDialogResult result);
    Subscription Connect(ContentDialogResult result);
    void UpdateButtons();
    void FocusDefaultButton();
    void OpenNow();
    void Answer(ContentDialogResult result);

    Subscription primaryClicked;
    Subscription secondaryClicked;
    Subscription closeClicked;
    base::TaskSource<ContentDialogResult> answered;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::ContentDialogResult, u"ContentDialogResult", {u"None", 0}, {u"Primary", 1},
            {u"Secondary", 2})
