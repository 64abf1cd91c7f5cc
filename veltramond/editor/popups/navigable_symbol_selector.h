#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/editor/popups/navigable_symbol.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/panel.h"

#include <vector>

namespace veltramond::editor {

class Corvanta;

using NavigableSymbolList = base::ObservableCollection<Ref<NavigableSymbol>>;

/// The bar above an editor that says what the caret is in, and leads to everything else: on the left the types of the
/// document, on the right the members of one of them. The language's INavigableSymbolProvider knows them. Visual states:
/// "SelectedRootSymbolActive", "SelectedRootSymbolInactive"; "SelectedMemberSymbolActive", "SelectedMemberSymbolInactive";
/// "RootDropDown", "MemberDropDown", "DualDropDown". Template parts, both combo boxes: "Roots", "Members".
class NavigableSymbolSelector final : public platform::Control {
    CLASS(NavigableSymbolSelector, platform::Control)
public:
    /// The editor that it belongs to.
    PROPERTY(Ref<editor::Corvanta>, Corvanta)
    PROPERTY(bool, AreRootSymbolsSupported)
    PROPERTY(bool, AreMemberSymbolsSupported)

    // Null without an editor, and for languages that know of no symbols.
    READ_ONLY_PROPERTY(Ref<NavigableSymbolList>, RootSymbols)
    READ_ONLY_PROPERTY(Ref<NavigableSymbolList>, MemberSymbols)
    // The ones that the caret is in, or is nearest to. To select another one goes there.
    PROPERTY(Ref<NavigableSymbol>, SelectedRootSymbol)
    PROPERTY(Ref<NavigableSymbol>, SelectedMemberSymbol)
    READ_ONLY_PROPERTY(bool, IsInSelectedRootSymbol)
    READ_ONLY_PROPERTY(bool, IsInSelectedMemberSymbol)

protected:
    void OnApplyTemplate() override;

private:
    enum class Invalidation { None, Selection, Full };
    using Symbols = std::vector<Ref<NavigableSymbol>>;

    void OnCorvantaChanged();
    void OnSelectedRootSymbolChanged();
    void OnSelectedMemberSymbolChanged();
    void OnUserInterfaceUpdate();
    void UpdateVisualState();

    /// Asks for all symbols anew.
    void UpdateBindings();
    void UpdateMembers();
    void Clear();
    /// Answers whether another one is selected now.
    bool FollowCaret(bool isRoot);
    /// The symbol that an offset is in, or the nearest one; and whether it is in it.
    static std::pair<Ref<NavigableSymbol>, bool> FindSymbol(const NavigableSymbolList& symbols,
                                                            const text::TextSnapshotOffset& caret);
    void GoTo(const Ref<NavigableSymbol>& symbol);
    Ref<INavigableSymbolProvider> FindProvider() const;
    text::TextSnapshotOffset CaretOffset() const;
    Ref<NavigableSymbolList> GetSymbols(const Ref<NavigableSymbol>& parent);

    bool areRootSymbolsPartial = false;
    bool isFollowing = false;  // selections come from here, not from the user
    Invalidation invalidation = Invalidation::None;
    std::vector<Subscription> editorEvents;
    std::vector<Subscription> picks;
};

/// Two drop-downs of the same width.
class NavigableSymbolSelectorPanel final : public platform::Panel {
    CLASS(NavigableSymbolSelectorPanel, platform::Panel)
public:
    /// The gap between them.
    PROPERTY(double, SplitSize)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    std::vector<Ref<platform::UIElement>> VisibleParts() const;
};

}  // namespace veltramond::editor
