#pragma once

#include "editor/view/corvanta.h"

namespace veltramond::app {

/// The page's editor. It leaves the keys for find and replace to the page, which has a side bar for them.
class CodeEditor : public editor::Corvanta {
    CLASS(CodeEditor, editor::Corvanta)
public:
    base::Event<CodeEditor&, std::nullptr_t>& ZoomLevelChanged() { return zoomLevelChanged; }

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    base::Event<CodeEditor&, std::nullptr_t> zoomLevelChanged;
};

}  // namespace veltramond::app
