/*
 * Ties a manager to its view: it listens for what ends it, and Close takes it apart once.
 */
#include "veltramond/editor/view/adornments/adornment_manager.h"

#include "veltramond/editor/view/corvanta.h"

#include <utility>

namespace veltramond::editor {

AdornmentManagerBase::AdornmentManagerBase(TextView& view, const AdornmentLayerDefinition& definition, bool isForLanguage)
    : view(view), adornmentLayer(view.GetAdornmentLayer(definition)), isForLanguage(isForLanguage) {}

void AdornmentManagerBase::OnConstructed() {
    Object::OnConstructed();
    auto close = [this](auto&, auto&) { Close(); };
    subscriptions.push_back(view.Closed().Subscribe(close));
    // Other managers outlive a change of document or language.
    if (!isForLanguage) return;
    subscriptions.push_back(view.Corvanta().DocumentChanged().Subscribe(close));
    subscriptions.push_back(view.Corvanta().DocumentLanguageChanged().Subscribe(close));
}

void AdornmentManagerBase::SetIsActive(bool value) {
    if (std::exchange(isActive, value) != value) OnIsActiveChanged();
}

void AdornmentManagerBase::Close() {
    // Closing again, even from within OnClosed, does nothing.
    if (!std::exchange(isOpen, false)) return;
    // The view may drop the last other reference below, while this method still runs.
    auto self = RefTo(this);
    subscriptions.clear();
    SetIsActive(false);
    view.Properties().RemoveObject(*this);
    OnClosed();
    view.RemoveAdornmentManager(*this);
}

}  // namespace veltramond::editor
