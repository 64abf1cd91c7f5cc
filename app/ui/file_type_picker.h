#pragma once

#include "app/core/models/file_type.h"
#include "platform/controls/list_box.h"

namespace veltramond::app {

/// The file types as tiles, to choose the one of a new document.
class FileTypePicker : public platform::ListBox {
    CLASS(FileTypePicker, platform::ListBox)
public:
    static constexpr int ColumnCount = 5;

    /// Gives the keys to the selected tile.
    void FocusSelectedItem();
    base::Event<FileTypePicker&, const base::Ref<FileType>&>& Chosen() { return chosen; }

protected:
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    void Choose();

    base::Event<FileTypePicker&, const base::Ref<FileType>&> chosen;
};

}  // namespace veltramond::app
