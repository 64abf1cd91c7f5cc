#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/text/model/ordering.h"

#include <string_view>

namespace veltramond::platform {
class UIElement;
}

namespace veltramond::editor {

class EditorView;

/// How many panes with one key may be open.
enum class OverlayPaneInstanceKind { Single = 0, SinglePerView = 1 };

/// A small panel over the upper right corner of a view's text, such as a search box. The view owns it while it is open.
class IOverlayPane : public text::IKeyedObject {
    INTERFACE(IOverlayPane)
public:
    using ClosedEvent = Event<Object&, std::nullptr_t>;

    virtual void Close() = 0;
    virtual Ref<platform::ICommand> CloseCommand() const = 0;
    /// The pane has closed itself.
    virtual ClosedEvent& Closed() = 0;
    /// While the Control key is held, the user wants to see the text below.
    virtual double ControlKeyDownOpacity() const = 0;
    virtual OverlayPaneInstanceKind InstanceKind() const = 0;
    /// May be null.
    virtual Ref<platform::UIElement> VisualElement() = 0;
};

namespace OverlayPaneKeys {
inline constexpr std::u16string_view Search = u"Search";
}

struct OverlayPaneEventArgs {
    EditorView& view;
    IOverlayPane& pane;
};

}  // namespace veltramond::editor
