#include "veltramond/platform/markup/object_plan.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/markup/template_scope.h"

#include <utility>

namespace veltramond::platform {

BuildContext::BuildContext(TemplateScope& scope) : names(scope), scope(&scope), element(&scope.Control()) {}

void BuildContext::Finish() {
    for (const auto& step : std::exchange(last, {})) step();
}

Ref<Object> ObjectPlan::Build(BuildContext& context) const {
    auto* around = context.element;
    try {
        auto object = base::MakeObject(type);
        if (auto* element = As<FrameworkElement>(object.get())) context.element = element;
        for (const auto& step : steps) step(object, context);
        context.element = around;
        return object;
    } catch (const base::MarkupException&) {
        throw;
    } catch (const std::exception&) {
        auto reason = std::current_exception();
        file->Fail(base::DescribeException(reason), offset, reason);
    }
}

}  // namespace veltramond::platform
