#pragma once

#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/text_view.h"

#include <functional>

namespace veltramond::editor {

/// Decides which adornments one view shows on one layer, and keeps them right. The view owns it until it closes: with the
/// view, or earlier when it came from a language that the document leaves.
class AdornmentManagerBase : public Object {
    CLASS(AdornmentManagerBase, Object)
public:
    TextView& View() const { return view; }
    const Ref<editor::AdornmentLayer>& AdornmentLayer() const { return adornmentLayer; }

    /// What it means is up to the manager; usually whether anything is shown.
    bool IsActive() const { return isActive; }
    void SetIsActive(bool value);

    void Close();

protected:
    AdornmentManagerBase(TextView& view, const AdornmentLayerDefinition& definition, bool isForLanguage = true);
    void OnConstructed() override;

    virtual void OnIsActiveChanged() {}
    virtual void OnClosed() {}

private:
    TextView& view;
    Ref<editor::AdornmentLayer> adornmentLayer;
    bool isForLanguage;
    bool isOpen = true;
    bool isActive = false;
    std::vector<Subscription> subscriptions;
};

/// A service through which a language adds a manager to each view of its documents.
class IAdornmentManagerProvider {
    INTERFACE(IAdornmentManagerProvider)
public:
    virtual ~IAdornmentManagerProvider() = default;
    /// Null when there is none for this view. The view keeps it.
    virtual Ref<AdornmentManagerBase> GetAdornmentManager(TextView& view) = 0;
};

/// Offers managers of one class. With a singleton key, a view has one of them until it closes.
template <class ManagerClass>
class AdornmentManagerProvider final : public Object, public IAdornmentManagerProvider {
    CLASS(AdornmentManagerProvider, Object)
public:
    using Factory = std::function<Ref<ManagerClass>(TextView&)>;

    explicit AdornmentManagerProvider(Value singletonKey = nullptr, Factory factory = MakeManager)
        : singletonKey(std::move(singletonKey)), factory(std::move(factory)) {}

    Ref<AdornmentManagerBase> GetAdornmentManager(TextView& view) override {
        if (singletonKey.IsNull()) return factory(view);
        return view.Properties().GetOrCreateSingleton(singletonKey,
                                                      [&]() -> Ref<AdornmentManagerBase> { return factory(view); });
    }

private:
    static Ref<ManagerClass> MakeManager(TextView& view) { return Make<ManagerClass>(view); }

    Value singletonKey;
    Factory factory;
};

}  // namespace veltramond::editor
