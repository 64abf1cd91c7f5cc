#pragma once

#include "veltramond/base/xml_reader.h"
#include "veltramond/platform/markup/name_scope.h"

#include <functional>
#include <memory>
#include <vector>

namespace veltramond::platform {

class FrameworkElement;
class ObjectPlan;
class TemplateScope;

/// What the objects of one tree have in common while it is built.
class BuildContext {
public:
    explicit BuildContext(NameScope& names) : names(names) {}
    explicit BuildContext(TemplateScope& scope);
    BuildContext(const BuildContext&) = delete;

    NameScope& Names() { return names; }
    /// Null outside the template of a control.
    TemplateScope* Template() { return scope; }
    /// What is built for an item will also see the names of the page that it joins.
    bool IsForItem() const { return isForItem; }
    void SetIsForItem() { isForItem = true; }
    /// The element that is being built, or that is to hold what is being built. Null outside any.
    FrameworkElement* Element() { return element; }

    /// For what needs a name that may come further down. The object that is being built now is the one that has its errors.
    void WhenBuilt(std::function<void()> step) { last.emplace_back(plan, std::move(step)); }
    void Finish();

private:
    friend class ObjectPlan;

    NameScope& names;
    TemplateScope* scope = nullptr;
    FrameworkElement* element = nullptr;
    const ObjectPlan* plan = nullptr;
    bool isForItem = false;
    std::vector<std::pair<const ObjectPlan*, std::function<void()>>> last;
};

/// One object as markup describes it: its class, and what is done to each new one. Constant once it is read.
class ObjectPlan {
public:
    using Step = std::function<void(const Ref<Object>& object, BuildContext& context)>;

    /// The reader stands at the object's element. It is kept for messages.
    ObjectPlan(const Type& type, std::shared_ptr<const base::XmlReader> file, size_t offset)
        : type(type), file(std::move(file)), offset(offset) {}

    const Type& ObjectType() const { return type; }
    void Add(Step step) { steps.push_back(std::move(step)); }
    /// Says that markup gives a member its value. False when it has done so before.
    bool Claim(const void* member);

    /// An error on the way is a MarkupException with the place of the innermost object that had it.
    Ref<Object> Build(BuildContext& context) const;

private:
    friend class BuildContext;

    template <class Work>
    auto Guarded(const Work& work) const;

    const Type& type;
    std::shared_ptr<const base::XmlReader> file;
    size_t offset;
    std::vector<Step> steps;
    std::vector<const void*> claimed;
};

}  // namespace veltramond::platform
