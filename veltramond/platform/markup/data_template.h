#pragma once

#include "veltramond/platform/properties/property_metadata.h"

#include <functional>

namespace veltramond::platform {

class DependencyObject;
class Panel;
class UIElement;

/// Builds an element for a piece of data, which becomes its data context. An empty template shows nothing.
class DataTemplate : public Object {
    CLASS(DataTemplate, Object)
public:
    using Function = std::function<Ref<UIElement>()>;
    explicit DataTemplate(Function build = nullptr) : build(std::move(build)) {}

    Ref<UIElement> Build() const { return build ? build() : nullptr; }

private:
    Function build;
};

/// Chooses a template for each piece of data.
class DataTemplateSelector : public Object {
    CLASS(DataTemplateSelector, Object)
public:
    /// Null for none.
    virtual Ref<DataTemplate> SelectTemplate(const Value& item, DependencyObject& container) = 0;
};

/// Builds the panel that a list puts its items into.
class ItemsPanelTemplate : public Object {
    CLASS(ItemsPanelTemplate, Object)
public:
    using Function = std::function<Ref<Panel>()>;
    explicit ItemsPanelTemplate(Function build) : build(std::move(build)) {}

    Ref<Panel> Build() const { return build(); }

private:
    Function build;
};

}  // namespace veltramond::platform
