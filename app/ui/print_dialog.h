#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/controls/modal_dialog.h"
#include "veltramond/platform/printing/canvas_print_document.h"

#include <string>
#include <vector>

namespace veltramond::platform {
class Button;
class CanvasControl;
class ComboBox;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::app {

/// Something about a print that can be chosen from a list.
struct PrintOption {
    struct Item {
        std::u16string value;
        std::u16string text;
    };
    std::u16string id;
    std::u16string title;
    std::vector<Item> items;
    std::u16string value;
};

/// Shows the pages, and asks where they shall go and how they shall look. Template parts: "PART_Preview" CanvasControl,
/// "PART_PageText" TextBlock, "PART_PreviousButton", "PART_NextButton", "PART_Printer" ComboBox, "PART_Options" Panel,
/// "AcceptButton", "CancelButton".
class PrintDialog : public platform::ModalDialog {
    CLASS(PrintDialog, platform::ModalDialog)
public:
    struct Settings {
        std::u16string title;
        base::Ref<platform::CanvasPrintDocument> pages;
        platform::PrintTaskOptions paper{{}};
        std::vector<PrintOption> options;
        /// The first one is preselected. An empty name is the printer that the user has chosen for all programs.
        std::vector<std::u16string> printers;
    };
    PrintDialog();
    explicit PrintDialog(Settings settings);
    ~PrintDialog() override;

    struct Answer {
        enum Kind { Cancel, Printer, File };
        Kind kind = Cancel;
        std::u16string printer;
    };
    /// Returns at once; the task ends with the answer.
    base::Task<Answer> ShowAsync();
    /// Whoever made the pages listens, and lets them follow.
    base::Event<PrintDialog&, const PrintOption&>& OptionChanged() { return optionChanged; }

protected:
    void OnApplyTemplate() override;
    void OnAnswerKey(platform::VirtualKey key) override;

private:
    void AddOptions();
    void DrawPage(platform::DrawingSession& session);
    void ShowPage(int number);
    void UpdatePageText();
    void Accept();
    void End(Answer answer);

    Settings settings;
    int page = 1;
    base::Ref<platform::CanvasControl> preview;
    base::Ref<platform::TextBlock> pageText;
    base::Ref<platform::Button> previousButton;
    base::Ref<platform::Button> nextButton;
    base::Ref<platform::ComboBox> printerBox;
    std::vector<base::Subscription> subscriptions;
    base::TaskSource<Answer> answered;
    base::Event<PrintDialog&, const PrintOption&> optionChanged;
};

}  // namespace veltramond::app
