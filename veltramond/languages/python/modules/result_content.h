#pragma once

#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/editor/popups/image_source_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/python/modules/resolver.h"

#include <optional>
#include <string>

namespace veltramond::languages::python {

/// How much of a docstring tips show.
enum class PythonDocstringDisplayMode : uint8_t {
    /// Up to its first empty line.
    Summary,
    All,
};

editor::CommonImageKind ImageOf(const ResolverResult& result);

/// Describes what a name stands for, in a tip or beside a list.
class ResultContent final : public base::Object,
                            public editor::IContentProvider,
                            public editor::IParameterizedContentProvider {
    CLASS(ResultContent, base::Object)
public:
    ResultContent(base::Ref<const ResolverResultSet> set, const ResolverResult& result, editor::TipMarkup markup,
                  PythonDocstringDisplayMode docstrings, bool hasPicture = true)
        : set(std::move(set)), result(result), markup(std::move(markup)), docstrings(docstrings), hasPicture(hasPicture) {}

    /// Among the parameters that a call gives.
    std::optional<int> ParameterIndex() const override { return parameterIndex; }
    void SetParameterIndex(std::optional<int> value) override { parameterIndex = value; }
    /// The one that an argument is for.
    std::optional<int> FindParameter(const PythonContext& call) const;

    base::Ref<platform::FrameworkElement> GetContent() override;
    std::u16string Markup() const;

private:
    std::u16string DescribeParameters() const;
    std::u16string DescribeDocstring(std::u16string_view docstring) const;

    base::Ref<const ResolverResultSet> set;
    const ResolverResult& result;  // of the set
    editor::TipMarkup markup;
    PythonDocstringDisplayMode docstrings;
    bool hasPicture;
    std::optional<int> parameterIndex;
};

}  // namespace veltramond::languages::python
