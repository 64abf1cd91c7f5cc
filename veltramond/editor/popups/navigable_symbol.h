#pragma once

#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::editor {

/// Something in a document that one can go to, such as a class or a function.
class NavigableSymbol : public Object {
    CLASS(NavigableSymbol, Object)
public:
    NavigableSymbol(text::TextSnapshotRange snapshotRange, Ref<IContentProvider> contentProvider, int hierarchyLevel = 0)
        : snapshotRange(std::move(snapshotRange)),
          contentProvider(std::move(contentProvider)),
          hierarchyLevel(hierarchyLevel) {}

    /// All of its text. A symbol without one cannot be selected.
    const text::TextSnapshotRange& SnapshotRange() const { return snapshotRange; }
    const Ref<IContentProvider>& ContentProvider() const { return contentProvider; }
    /// How deep it stands in others, for lists that indent.
    int HierarchyLevel() const { return hierarchyLevel; }
    /// Where the caret goes; the start of the range when the symbol does not say.
    const std::optional<text::TextSnapshotOffset>& NavigationSnapshotOffset() const { return navigationSnapshotOffset; }
    void SetNavigationSnapshotOffset(text::TextSnapshotOffset value) { navigationSnapshotOffset = std::move(value); }

    /// What the symbol shows, as plain text; none for one whose provider shows something else.
    std::optional<std::u16string> GetText() const;
    /// By their texts, whatever their case. Those without one come last.
    static void Sort(std::vector<Ref<NavigableSymbol>>& symbols);

private:
    text::TextSnapshotRange snapshotRange;
    Ref<IContentProvider> contentProvider;
    int hierarchyLevel;
    std::optional<text::TextSnapshotOffset> navigationSnapshotOffset;
};

struct NavigableSymbolSet {
    std::vector<Ref<NavigableSymbol>> symbols;
    /// Whether these are only the ones near the caret.
    bool isPartial = false;
};

/// Tells the service who asks.
class NavigableRequestContext {
public:
    constexpr explicit NavigableRequestContext(std::u16string_view key) : key(key) {}
    NavigableRequestContext(const NavigableRequestContext&) = delete;
    std::u16string_view Key() const { return key; }

private:
    std::u16string_view key;
};

class NavigableRequestContexts {
public:
    static constexpr NavigableRequestContext NavigableSymbolSelector{u"NavigableSymbolSelector"};
};

/// A service through which a language lists what is in a document.
class INavigableSymbolProvider {
    INTERFACE(INavigableSymbolProvider)
public:
    virtual ~INavigableSymbolProvider() = default;
    /// Those at the top, or the members of a symbol.
    virtual NavigableSymbolSet GetSymbols(const NavigableRequestContext& context,
                                          const text::TextSnapshotOffset& snapshotOffset,
                                          const Ref<NavigableSymbol>& parentSymbol) = 0;
};

}  // namespace veltramond::editor
