#pragma once

#include "veltramond/editor/popups/navigable_symbol.h"

namespace veltramond::languages::python {

/// Lists the classes and functions of a document, each with those in it.
class PythonNavigableSymbolProvider final : public base::Object, public editor::INavigableSymbolProvider {
    CLASS(PythonNavigableSymbolProvider, base::Object)
public:
    editor::NavigableSymbolSet GetSymbols(const editor::NavigableRequestContext& context,
                                          const text::TextSnapshotOffset& snapshotOffset,
                                          const base::Ref<editor::NavigableSymbol>& parentSymbol) override;
};

}  // namespace veltramond::languages::python
