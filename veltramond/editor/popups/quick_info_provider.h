#pragma once

#include "veltramond/editor/popups/popup_providers.h"
#include "veltramond/editor/view/editor_event_sinks.h"

namespace veltramond::editor {

/// The base of those who explain text in tips. When the pointer rests on something that has a context, the tip opens; it
/// stays as long as the pointer is on the same thing. Subclasses say what there is, and open the tip:
///
///     Value GetContext(EditorView& view, int32_t offset) override;
///     bool RequestSession(EditorView& view, const Value& context) override;
class QuickInfoProviderBase : public PopupProviderBase<IQuickInfoProvider>, public IEditorViewPointerInputEventSink {
    CLASS(QuickInfoProviderBase, PopupProviderBase<IQuickInfoProvider>)
public:
    /// That of the character below the pointer.
    Value GetContext(const HitTestResult& hitTestResult) override;
    Value GetContext(EditorView& view, int32_t offset) override = 0;
    bool RequestSession(EditorView& view, const Value& context, bool canTrackPointer) final;

    void NotifyPointerHovered(EditorView& view, const ui::InputPointerEventArgs& arguments) override;
    void NotifyPointerMoved(EditorView& view, const ui::InputPointerEventArgs& arguments) override;
    void NotifyPointerExited(EditorView& view, const ui::InputPointerEventArgs& arguments) override;

protected:
    using PopupProviderBase::PopupProviderBase;

    /// A context of another provider opens nothing.
    virtual bool RequestSession(EditorView& view, const Value& context) = 0;
    /// Whether a context is one of this provider's: only tips on those are closed again.
    virtual bool IsOwnContext(const Value& context) const = 0;

private:
    /// The context of the tip that is open; null for none.
    Value FindOpenContext(EditorView& view);
    void CloseSession(EditorView& view, const Value& context);

    bool canTrackPointerInput = true;
};

/// The base of those whose contexts all are of one type. It needs a VALUE_TYPE, and equality.
template <class Context>
class QuickInfoProvider : public QuickInfoProviderBase {
    CLASS(QuickInfoProvider, QuickInfoProviderBase)
protected:
    using QuickInfoProviderBase::QuickInfoProviderBase;

    bool RequestSession(EditorView& view, const Value& context) final {
        const auto* own = context.TryGet<Context>();
        return own && Open(view, *own);
    }
    bool IsOwnContext(const Value& context) const final { return context.TryGet<Context>() != nullptr; }
    /// Opens a tip, and answers whether it did. The session gets the context.
    virtual bool Open(EditorView& view, const Context& context) = 0;
};

}  // namespace veltramond::editor
