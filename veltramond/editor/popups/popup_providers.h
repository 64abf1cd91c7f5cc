#pragma once

#include "veltramond/base/guid.h"
#include "veltramond/editor/names.h"
#include "veltramond/text/model/ordering.h"

#include <string>
#include <vector>

namespace veltramond::editor {

class EditorView;
class HitTestResult;

// What languages register to help their users: `language->RegisterService<ICompletionProvider>(provider)`. Of several
// providers, the first that opens something ends the search.

class ICompletionProvider {
    INTERFACE(ICompletionProvider)
public:
    virtual ~ICompletionProvider() = default;
    /// Opens a list of what can stand at the caret, and answers whether it did. Where only one thing fits, it may be
    /// inserted without a list.
    virtual bool RequestSession(EditorView& view, bool canCommitWithoutPopup) = 0;
};

class IParameterInfoProvider {
    INTERFACE(IParameterInfoProvider)
public:
    virtual ~IParameterInfoProvider() = default;
    /// Opens a tip on the call that the caret is in, and answers whether it did.
    virtual bool RequestSession(EditorView& view) = 0;
};

class IQuickInfoProvider {
    INTERFACE(IQuickInfoProvider)
public:
    virtual ~IQuickInfoProvider() = default;
    /// What there is to explain at a place; null for nothing. Equal contexts are one thing, and share one tip.
    virtual Value GetContext(const HitTestResult& hitTestResult) = 0;
    virtual Value GetContext(EditorView& view, int32_t offset) = 0;
    /// Opens a tip on one of its own contexts, and answers whether it did. One that is asked for by key does not care where
    /// the pointer is.
    virtual bool RequestSession(EditorView& view, const Value& context, bool canTrackPointer) = 0;
};

/// A provider with a name, and with a place among others. Without a name it gets one that nobody else has.
template <class Interface>
class PopupProviderBase : public Object, public Interface, public text::IKeyedObject, public text::IOrderable {
    CLASS(PopupProviderBase, Object)
public:
    const std::u16string& Key() const override { return key; }
    const std::vector<text::Ordering>& Orderings() const override { return orderings; }

protected:
    explicit PopupProviderBase(std::u16string key = base::Guid::NewGuid().ToString(),
                               std::vector<text::Ordering> orderings = {})
        : key(std::move(key)), orderings(std::move(orderings)) {}

private:
    std::u16string key;
    std::vector<text::Ordering> orderings;
};

using CompletionProviderBase = PopupProviderBase<ICompletionProvider>;
using ParameterInfoProviderBase = PopupProviderBase<IParameterInfoProvider>;

}  // namespace veltramond::editor
