#pragma once

#include "veltramond/languages/python/modules/name_resolver.h"
#include "veltramond/languages/python/modules/python_context.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace veltramond::languages::python {

/// What a place in a text can refer to. The results live as long as this does.
class ResolverResultSet final : public base::Object {
    CLASS(ResolverResultSet, base::Object)
public:
    ResolverResultSet(base::Ref<const Project> project, std::u16string path, base::Ref<text::parsing::IParseData> parseData)
        : project(std::move(project)), parseData(std::move(parseData)), resolver(*this->project, std::move(path)) {}

    const std::vector<ResolverResult>& Results() const { return results; }
    /// The folders that have not been read yet. Who waits for them may find more.
    std::span<const std::u16string> MissingPackages() { return resolver.Modules().MissingPackages(); }

private:
    friend base::Ref<ResolverResultSet> Resolve(const PythonContext&, const base::Ref<const Project>&);

    base::Ref<const Project> project;
    base::Ref<text::parsing::IParseData> parseData;
    NameResolver resolver;
    std::vector<ResolverResult> results;
};

/// Of a name, what it stands for; behind a dot or where a new name begins, all that is known there; of a call, each way to
/// call the function. The nearest comes first.
base::Ref<ResolverResultSet> Resolve(const PythonContext& context, const base::Ref<const Project>& project);

}  // namespace veltramond::languages::python
