/*
 * Builds an object by making it and running its plan's steps in order, while the context tells
 * each step which element and plan it stands in. Steps that wait for later names stay in the
 * context until Finish runs them under the plan that asked.
 */
#include "veltramond/platform/markup/object_plan.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/template_scope.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

BuildContext::BuildContext(TemplateScope& scope) : names(scope), scope(&scope), element(&scope.Control()) {}

bool ObjectPlan::Claim(const void* member) {
    bool isNew = std::ranges::find(claimed, member) == claimed.end();
    if (isNew) claimed.push_back(member);
    return isNew;
}

template <class Work>
auto ObjectPlan::Guarded(const Work& work) const {
    try {
        return work();
    } catch (const base::MarkupException&) {
        // An inner plan has put its own place on this error, so the outer ones let it through as
        // it is.
        throw;
    } catch (const std::exception&) {
        auto reason = std::current_exception();
        file->Fail(base::DescribeException(reason), offset, reason);
    }
}

void BuildContext::Finish() {
    // The list is emptied first, so a step that adds another one does not disturb this loop.
    for (const auto& [object, step] : std::exchange(last, {})) object->Guarded(step);
}

Ref<Object> ObjectPlan::Build(BuildContext& context) const {
    return Guarded([&] {
        auto* elementAround = context.element;
        const auto* planAround = std::exchange(context.plan, this);
        auto object = base::MakeObject(type);
        if (auto* element = As<FrameworkElement>(object.get())) context.element = element;
        for (const auto& step : steps) step(object, context);
        context.element = elementAround;
        context.plan = planAround;
        return object;
    });
}

}  // namespace veltramond::platform
