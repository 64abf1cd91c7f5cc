#pragma once

#include "veltramond/editor/popups/code_snippet.h"
#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/editor/popups/image_source_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

#include <deque>
#include <optional>
#include <string>

namespace veltramond::editor {
class EditorView;
class HighlightingStyleRegistry;
}  // namespace veltramond::editor

namespace veltramond::languages::dotnet {

/// The picture of what a name stands for. None where nobody knows what it is.
std::optional<editor::CommonImageKind> ImageOf(const ResolverResult& result);

/// What a place has turned out to mean, for all the lists and tips that describe it.
class ResolvedPlace final : public base::Object {
public:
    ResolvedPlace(editor::EditorView& view, const CompletionTable& table, DotNetContext context);

    const DotNetContext& Context() const { return context; }
    const std::vector<ResolverResult>& Results() const { return set->Results(); }
    /// The type that a word of the language stands for; null where the word stands for none.
    const ResolverResult* FindNativeType(std::u16string_view keyword);

private:
    friend class ResultContent;

    const CompletionTable& table;
    DotNetContext context;
    base::Ref<const ProjectModel> model;
    base::Ref<const ResolverResultSet> set;
    editor::TipMarkup markup;
    std::deque<ResolverResult> nativeTypes;
};

/// Describes what a name stands for, in a tip or beside a list.
class ResultContent final : public base::Object,
                            public editor::IContentProvider,
                            public editor::IParameterizedContentProvider {
    CLASS(ResultContent, base::Object)
public:
    /// The result is one of that place.
    ResultContent(base::Ref<const ResolvedPlace> place, const ResolverResult& result, bool hasPicture = true)
        : place(std::move(place)), result(result), hasPicture(hasPicture) {}

    std::optional<int> ParameterIndex() const override { return parameterIndex; }
    void SetParameterIndex(std::optional<int> value) override { parameterIndex = value; }
    /// The one that the argument at the caret is for.
    std::optional<int> FindParameter(const DotNetContext& call) const;

    base::Ref<platform::FrameworkElement> GetContent() override;
    std::u16string Markup() const;

private:
    base::Ref<const ResolvedPlace> place;
    const ResolverResult& result;
    bool hasPicture;
    std::optional<int> parameterIndex;
};

/// Describes a snippet beside a list.
class SnippetContent final : public base::Object, public editor::IContentProvider {
    CLASS(SnippetContent, base::Object)
public:
    SnippetContent(base::Ref<editor::CodeSnippetMetadata> snippet, base::Ref<editor::HighlightingStyleRegistry> registry)
        : snippet(std::move(snippet)), registry(std::move(registry)) {}

    base::Ref<platform::FrameworkElement> GetContent() override;
    std::u16string Markup() const;

private:
    base::Ref<editor::CodeSnippetMetadata> snippet;
    base::Ref<editor::HighlightingStyleRegistry> registry;
};

}  // namespace veltramond::languages::dotnet
