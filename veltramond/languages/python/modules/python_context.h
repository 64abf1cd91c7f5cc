#pragma once

#include "veltramond/base/type.h"
#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <cstdint>
#include <optional>
#include <string>

namespace veltramond::languages::python {

/// What somebody wants to know of a place.
enum class PythonContextKind : uint8_t {
    /// What the name there stands for.
    Self,
    /// What could stand there.
    SelfAndSiblings,
    /// Which function is being called.
    ContainingInvocation,
};

/// Where a place is, as far as that decides about names.
enum class PythonContextLocation : uint8_t {
    Code,
    Comment,
    /// In a text, but not in its code; for lists, also in a number.
    LiteralString,
    /// A new name is being made up.
    BoundName,
    /// `import` and `from`: a module.
    ImportName,
    /// `from module import`: a name of the module.
    FromImportIdentifier,
};

/// What stands at a place of a text, for completion and tips.
struct PythonContext {
    text::TextSnapshotOffset snapshotOffset;
    PythonContextKind kind = PythonContextKind::Self;
    PythonContextLocation location = PythonContextLocation::Code;
    /// The word at the place, or just the place; of a call, the name of the function.
    text::TextSnapshotRange initializationRange;
    /// The word, up to its end.
    std::u16string word;
    /// The expression in front of the dot, if there is one; of a call, the function. In an import, the module.
    std::u16string target;
    /// Of a call: the argument at the place, by its number and by its name if it has one.
    std::optional<int> argumentIndex;
    std::u16string argumentName;
    /// Behind the parenthesis, and behind the comma before that argument.
    std::optional<text::TextSnapshotOffset> argumentListSnapshotOffset;
    std::optional<text::TextSnapshotOffset> argumentSnapshotOffset;

    /// Contexts of one word are one thing.
    friend bool operator==(const PythonContext& a, const PythonContext& b) {
        return a.initializationRange == b.initializationRange;
    }
};

/// Nothing where there is no call.
std::optional<PythonContext> CreateContext(const text::TextSnapshotOffset& snapshotOffset, PythonContextKind kind);

}  // namespace veltramond::languages::python

VALUE_TYPE(veltramond::languages::python::PythonContext, u"PythonContext")
