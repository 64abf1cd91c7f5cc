#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/elements/control.h"

#include <map>
#include <vector>

namespace veltramond::docking {

/// A dock site, and each part of its layout: a part stands in another one, its holder. Theme, font, data and the like go
/// down from holder to part, whatever shows the parts at the moment. While the layout changes, a part keeps what it has:
/// what a window shows must not lose its data on the way, or an editor would forget what can be undone.
class LayoutPart {
public:
    LayoutPart(const LayoutPart&) = delete;

    /// Without a holder, the part inherits from its home; one that has none, from whoever shows it.
    void StandIn(const Ref<LayoutPart>& newHolder);
    /// The change is over: whatever has another holder now takes over what that one says.
    static void InheritFromNewHolders();

protected:
    LayoutPart() = default;
    virtual ~LayoutPart();

    virtual Ref<LayoutPart> Home() const { return nullptr; }  // of a window, its dock site
    void Hold(const Ref<Object>& element);
    /// Unless it has gone on to another holder.
    void Release(const Ref<Object>& element);

    /// Whose values count; null without a holder.
    const platform::DependencyObject* Source() const { return source ? &source->Self() : nullptr; }
    void TellHeirs(const platform::PropertyChange& change);
    /// Where another theme begins, text gets its colour, and a window its ground, unless somebody says otherwise.
    static void FollowTheme(platform::Control& control);

private:
    virtual const platform::DependencyObject& Self() const = 0;
    virtual const platform::DependencyObject* Above() const = 0;
    virtual void TellOfInherited(const platform::PropertyChange& change) = 0;

    Ref<LayoutPart> ThisPart() const;
    Ref<LayoutPart> Holder() const;
    int Depth() const;
    void InheritFromHolder();
    Value ValueAbove(const platform::DependencyProperty& property) const;
    /// Tells of the value above, but of none twice: a handler may move the part while the others hear of it.
    void Hear(const platform::DependencyProperty& property);
    /// Nothing stands above this part and those below it any more.
    void Forget();
    void SetSource(LayoutPart* value);

    WeakRef<LayoutPart> holder;
    LayoutPart* source = nullptr;  // the holder, but while the layout changes
    std::vector<LayoutPart*> heirs;
    /// What the source said last of each property. Empty without a source, or former data would live on.
    std::map<const platform::DependencyProperty*, Value> heard;
};

/// What every part does with the values that it inherits. Base is the control that it is.
template <class Base>
class LayoutControl : public Base, public LayoutPart {
protected:
    const platform::DependencyObject* InheritanceParent() const override {
        return Source() ? Source() : Base::InheritanceParent();
    }
    void PassOn(const platform::PropertyChange& change) override {
        Base::PassOn(change);
        TellHeirs(change);
    }
    void OnPropertyChanged(const platform::PropertyChange& change) override {
        Base::OnPropertyChanged(change);
        if (change.property == Base::RequestedThemeProperty() || change.property == Base::StyleProperty())
            FollowTheme(*this);
    }

private:
    const platform::DependencyObject& Self() const override { return *this; }
    const platform::DependencyObject* Above() const override { return InheritanceParent(); }
    void TellOfInherited(const platform::PropertyChange& change) override { this->OnInheritedChange(change); }
};

}  // namespace veltramond::docking
