#pragma once

#include "veltramond/editor/popups/code_snippet.h"
#include "veltramond/editor/popups/quick_info_provider.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"

namespace veltramond::editor {

/// A field of a snippet that somebody is filling in.
class CodeSnippetFieldTag final : public text::ClassificationTag {
    CLASS(CodeSnippetFieldTag, text::ClassificationTag)
public:
    CodeSnippetFieldTag(CodeSnippetDeclaration declaration, bool isDependent)
        : declaration(std::move(declaration)), isDependent(isDependent) {
        SetIsActive(false);
    }

    const CodeSnippetDeclaration& Declaration() const { return declaration; }
    /// Whether it repeats a field further up. It is marked only while that one is active.
    bool IsDependent() const { return isDependent; }
    bool IsActive() const { return isActive; }
    void SetIsActive(bool value);

private:
    CodeSnippetDeclaration declaration;
    bool isDependent;
    bool isActive = false;
};

/// Marks the fields of snippets in one view. Kept among the view's properties.
class CodeSnippetFieldTagger final : public text::CollectionTagger<CodeSnippetFieldTag>,
                                     public text::ITagger<text::IClassificationTag> {
    CLASS(CodeSnippetFieldTagger, text::CollectionTagger<CodeSnippetFieldTag>)
public:
    using TagTypes = text::TagTypeList<CodeSnippetFieldTag, text::IClassificationTag>;

    /// The view's own, made on first request.
    static Ref<CodeSnippetFieldTagger> Of(EditorView& view);
    static void Remove(EditorView& view);

    explicit CodeSnippetFieldTagger(EditorView& view);

    using CollectionTagger::GetTags;
    bool GetTags(const text::TagRequest& request, const text::TagSink<text::IClassificationTag>& sink) override;
    /// Fields have become active, or no longer are.
    void RaiseTagsChanged(const text::TextSnapshotRange& snapshotRange) { OnTagsChanged({snapshotRange}); }

private:
    Subscription documentChanged;
};

struct CodeSnippetFieldTagContext {
    text::TagSnapshotRange<CodeSnippetFieldTag> tagRange;
    bool operator==(const CodeSnippetFieldTagContext&) const = default;
};

/// Says what belongs into a field.
class CodeSnippetFieldQuickInfoProvider final : public QuickInfoProvider<CodeSnippetFieldTagContext> {
    CLASS(CodeSnippetFieldQuickInfoProvider, QuickInfoProvider<CodeSnippetFieldTagContext>)
public:
    CodeSnippetFieldQuickInfoProvider() : QuickInfoProvider(u"CodeSnippetField") {}

    using QuickInfoProviderBase::GetContext;
    Value GetContext(EditorView& view, int32_t offset) override;

protected:
    bool Open(EditorView& view, const CodeSnippetFieldTagContext& context) override;
};

}  // namespace veltramond::editor

VALUE_TYPE(veltramond::editor::CodeSnippetFieldTagContext, u"CodeSnippetFieldTagContext")
