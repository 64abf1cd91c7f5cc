#pragma once

#include "veltramond/editor/popups/navigable_symbol.h"

namespace veltramond::languages::xml {

/// Lists the elements around a place, each with its children, and the attributes of one that is chosen.
class XmlNavigableSymbolProvider final : public base::Object, public editor::INavigableSymbolProvider {
    CLASS(XmlNavigableSymbolProvider, base::Object)
public:
    editor::NavigableSymbolSet GetSymbols(const editor::NavigableRequestContext& context,
                                          const text::TextSnapshotOffset& snapshotOffset,
                                          const base::Ref<editor::NavigableSymbol>& parentSymbol) override;
};

}  // namespace veltramond::languages::xml
