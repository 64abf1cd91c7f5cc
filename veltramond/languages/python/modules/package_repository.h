#pragma once

#include "veltramond/base/task.h"
#include "veltramond/base/type.h"
#include "veltramond/languages/python/modules/definitions.h"

#include <string_view>

namespace veltramond::languages::python {

/// Has the definitions of packages ready, so that nobody waits for a parser.
class IPackageRepository {
    INTERFACE(IPackageRepository)
public:
    virtual ~IPackageRepository() = default;
    /// Null for a folder of which nothing is known yet.
    virtual base::Ref<const PackageDefinition> GetPackageDefinition(PythonVersion version, std::u16string_view path) = 0;
    /// Has the folder read in the background if it has changed, with all packages below it if that is wanted. One that is no
    /// package is read only as the root of others.
    virtual void QueuePackageCacheUpdate(PythonVersion version, std::u16string_view path, bool isRootPath, bool recurse) = 0;
    /// Comes when the definition of a folder is there. One that somebody waits for is read before others.
    virtual base::Task<> WhenRead(PythonVersion version, std::u16string_view path) = 0;
};

/// Where everybody finds the repository of the process. Without one, only open documents and built-in modules are known.
class AmbientPackageRepositoryProvider {
public:
    static base::Ref<IPackageRepository> Repository();
    static void SetRepository(base::Ref<IPackageRepository> value);
};

}  // namespace veltramond::languages::python
