/*
 * Copies search options and guards the two settings that do not accept every value.
 */
#include "veltramond/editor/search/editor_search_options.h"

#include "veltramond/base/errors.h"

namespace veltramond::editor {

EditorSearchOptions::EditorSearchOptions(const EditorSearchOptions& other) : ObservableObject(), values(other.values) {}

void EditorSearchOptions::SetMaximumResultCount(int32_t value) {
    // Checked before anything is stored, so after a 0 the old limit still holds and no listener is
    // called.
    if (value < 1) throw base::ArgumentOutOfRangeException(u"value");
    SetProperty(values.maximumResultCount, value, u"MaximumResultCount");
}

void EditorSearchOptions::SetPatternProvider(Ref<text::ISearchPatternProvider> value) {
    // Null stands for the normal provider.
    if (!value) value = text::SearchPatternProviders::Normal();
    SetProperty(values.patternProvider, std::move(value), u"PatternProvider");
}

}  // namespace veltramond::editor
