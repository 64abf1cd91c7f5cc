#pragma once

#include "veltramond/editor/popups/quick_info_provider.h"
#include "veltramond/languages/dotnet/completion/completion_table.h"

namespace veltramond::languages::dotnet {

/// A word in a text that means something. It is the same one wherever the pointer rests on it.
struct NamedPlace {
    text::TextSnapshotRange word;
    bool operator==(const NamedPlace&) const = default;
};

}  // namespace veltramond::languages::dotnet

VALUE_TYPE(veltramond::languages::dotnet::NamedPlace, u"NamedPlace")

namespace veltramond::languages::dotnet {

/// What a place stands for: what is used there, or what is declared.
std::optional<DotNetContext> FindNamed(const text::TextSnapshotOffset& offset, const CompletionTable& table);

/// Says what the name or the number under the pointer stands for.
class DotNetQuickInfoProvider final : public editor::QuickInfoProvider<NamedPlace> {
    CLASS(DotNetQuickInfoProvider, editor::QuickInfoProvider<NamedPlace>)
public:
    explicit DotNetQuickInfoProvider(const CompletionTable& table);

    using QuickInfoProviderBase::GetContext;
    base::Value GetContext(editor::EditorView& view, int32_t offset) override;

protected:
    bool Open(editor::EditorView& view, const NamedPlace& place) override;

private:
    const CompletionTable& table;
};

}  // namespace veltramond::languages::dotnet
