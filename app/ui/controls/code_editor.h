#pragma once

#include "app/ui/controls/file_drop.h"
#include "veltramond/editor/view/corvanta.h"

namespace veltramond::app {

/// The page's editor. It leaves the keys for find and replace to the page, which has a side bar for them, and the files that
/// are dropped on the text.
class CodeEditor : public editor::Corvanta {
    CLASS(CodeEditor, editor::Corvanta)
public:
    base::Event<CodeEditor&, std::nullptr_t>& ZoomLevelChanged() { return zoomLevelChanged; }
    base::Event<CodeEditor&, std::vector<std::filesystem::path>>& FilesDropped() { return filesDropped; }

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnDragEnter(platform::DragEventArgs& arguments) override;
    void OnDragOver(platform::DragEventArgs& arguments) override;
    void OnDrop(platform::DragEventArgs& arguments) override;

private:
    FileDrop fileDrop;
    base::Event<CodeEditor&, std::nullptr_t> zoomLevelChanged;
    base::Event<CodeEditor&, std::vector<std::filesystem::path>> filesDropped;
};

}  // namespace veltramond::app
