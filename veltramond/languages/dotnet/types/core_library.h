#pragma once

#include "veltramond/languages/dotnet/types/assembly.h"

namespace veltramond::languages::dotnet {

/// The types that code uses without naming them, and the best known others: so that `int`, a text and `foreach` have types
/// where no other assembly defines them. It is read when somebody first asks.
const base::Ref<const Assembly>& GetCoreLibrary();

}  // namespace veltramond::languages::dotnet
