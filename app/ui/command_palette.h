#pragma once

#include "app/ui/command_palette_items.h"
#include "base/task.h"
#include "platform/controls/list_box.h"

namespace veltramond::platform {
class TextBox;
}

namespace veltramond::app {

/// Shows a PaletteItem. Template parts: "PART_Name", "PART_Description". Hints and headings have common states of their own:
/// "Hint", "Heading".
class PaletteRow : public platform::ListBoxItem {
    CLASS(PaletteRow, platform::ListBoxItem)
public:
    /// For the letters that the user typed.
    PROPERTY(base::Ref<platform::Brush>, MatchBrush)

protected:
    void OnContentChanged(const base::Value& oldContent, const base::Value& newContent) override;
    void OnApplyTemplate() override;
    std::u16string CommonState() const override;

private:
    void ShowItem();
};

class PaletteList : public platform::ListBox {
    CLASS(PaletteList, platform::ListBox)
protected:
    base::Ref<platform::UIElement> GetContainerForItemOverride() const override { return base::Make<PaletteRow>(); }
};

/// One box for everything: the user types a few letters and chooses. It is there only while it is open, and the keys stay in
/// its text box. Going to a line, it also tells how long the text is. Template parts: "PART_TextBox", "PART_Items",
/// "PART_Statistics" with "PART_LineCount", "PART_WordCount" and "PART_CharacterCount".
class CommandPalette : public platform::Control {
    CLASS(CommandPalette, platform::Control)
public:
    /// The page outlives the palette, or closes it before.
    void Open(EditorPageViewModel& page, PaletteMode mode);
    /// The keys go back to the editor if they were here.
    void Close();
    bool IsOpen() const { return page != nullptr; }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPreviewKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    void SetText(std::u16string_view text);
    void Update();
    void ShowStatistics();
    /// Counting the words of a long text takes a while.
    base::Task<> CountWords(base::Ref<text::TextSnapshot> snapshot);
    void SetCount(std::u16string_view part, int64_t count);
    /// To the next item in this direction that can be chosen, as far as there is one.
    void MoveSelection(int distance);
    void Choose();
    bool HasFocusInside() const;

    EditorPageViewModel* page = nullptr;
    PaletteMode mode = PaletteMode::GoToFile;
    base::Ref<platform::TextBox> textBox;
    base::Ref<PaletteList> list;
    base::Ref<text::TextSnapshot> countedSnapshot;
    base::Subscription textChanged;
};

}  // namespace veltramond::app
