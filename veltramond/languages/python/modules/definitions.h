#pragma once

#include "veltramond/base/object.h"
#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/text/model/text_range.h"
#include "veltramond/text/parsing/ast_list.h"

#include <cstdint>
#include <string>
#include <string_view>

/// What Python code declares, as others see it. A module is constant once it is loaded, and lives in an arena with all that
/// it declares: whoever holds the Ref holds everything.
namespace veltramond::languages::python {

struct ModuleDefinition;
struct TypeDefinition;

using text::parsing::AstList;
template <class T>
using DefinitionList = AstList<const T*>;

/// Names that begin with an underscore are for those who wrote them.
inline bool IsPublicName(std::u16string_view name) {
    return !name.empty() && name[0] != u'_';
}

/// Where a value gets its type from: a type text (see type_text.h) that is looked up when somebody wants to know. So no
/// module holds another one, and each always meets the newest form of the others.
struct TypeSource {
    std::u16string_view text;
    /// The expression that it was made of.
    text::TextRange textRange = text::TextRange::Deleted;
};

enum class ParameterDefinitionKind : uint8_t {
    Normal,
    /// It has a default value.
    Optional,
    /// `*args`. Without a name, the parameters behind it are given by name only.
    Tuple,
    /// `**kwargs`
    Dictionary,
};

struct ParameterDefinition {
    std::u16string_view name;
    ParameterDefinitionKind kind = ParameterDefinitionKind::Normal;
    TypeSource type;
};

struct FunctionDefinition {
    std::u16string_view name;
    /// As it is written, with prefix and quotes.
    std::u16string_view docstring;
    text::TextRange textRange = text::TextRange::Deleted;
    const ModuleDefinition* declaringModule = nullptr;
    /// Null for one that is no method.
    const TypeDefinition* declaringType = nullptr;
    bool isClassMethod = false;
    bool isStaticMethod = false;
    DefinitionList<ParameterDefinition> parameters;
    TypeSource returnType;

    bool IsMethod() const { return declaringType != nullptr; }
    /// Whether the first parameter is the object, or the class, that the function is called on.
    bool HasReceiver() const { return IsMethod() && !isStaticMethod; }
};

/// A variable of a module or a function, or a field of a class. Properties are fields. A module also keeps what its classes
/// and functions get from outside: see NameOfGiven.
struct VariableDefinition {
    std::u16string_view name;
    const ModuleDefinition* declaringModule = nullptr;
    /// Null for one that is no field.
    const TypeDefinition* declaringType = nullptr;
    /// Whether the field belongs to the class itself, and not only to its objects.
    bool isStatic = false;
    /// That of a property, as it is written.
    std::u16string_view docstring;
    TypeSource type;
};

struct TypeDefinition {
    std::u16string_view name;
    std::u16string_view docstring;
    text::TextRange textRange = text::TextRange::Deleted;
    const ModuleDefinition* declaringModule = nullptr;
    /// The class around it, or null.
    const TypeDefinition* declaringType = nullptr;
    AstList<TypeSource> baseTypes;
    DefinitionList<FunctionDefinition> methods;
    DefinitionList<VariableDefinition> fields;
    DefinitionList<TypeDefinition> nestedTypes;
};

/// A name, and the one that it has here if that is another.
struct AliasedText {
    std::u16string_view text;
    std::u16string_view alias;

    std::u16string_view BoundName() const { return alias.empty() ? text : alias; }
};

/// `import source`, or `from source import mergedNames`. The only merged name may be "*".
struct ImportDefinition {
    AliasedText source;
    AstList<AliasedText> mergedNames;

    bool MergesAll() const { return mergedNames.size() == 1 && mergedNames.front().text == u"*"; }
};

struct ModuleDefinition {
    /// Of its file; of an open document without one, the document's id.
    std::u16string_view path;
    DefinitionList<ImportDefinition> imports;
    DefinitionList<TypeDefinition> types;
    DefinitionList<FunctionDefinition> functions;
    DefinitionList<VariableDefinition> variables;

    /// What `__all__` lists, and the modules whose own `__all__` it adds. Where a part of it is computed, "*" stands for all
    /// names that look public.
    bool hasPublicNames = false;
    AstList<std::u16string_view> publicNames;
    AstList<std::u16string_view> externalPublicNameReferences;

    /// Of the file that it was read from, in ticks of 100 ns since the year 1, and in bytes.
    int64_t fileTime = 0;
    int64_t fileSize = 0;

    /// "shapes" for "/home/ada/shapes.py".
    std::u16string_view Name() const;
};

/// A folder with its modules. Packages in it are only named: each has a definition of its own.
struct PackageDefinition {
    PythonVersion version = PythonVersion::Version3;
    std::u16string_view path;
    AstList<std::u16string_view> childPackages;
    DefinitionList<ModuleDefinition> modules;

    /// Null when there is none of that name.
    const ModuleDefinition* FindModule(std::u16string_view name) const;
};

/// The last of that name, which is the one that Python would find; null when there is none.
template <class T>
const T* FindByName(const DefinitionList<T>& definitions, std::u16string_view name) {
    for (size_t i = definitions.size(); i-- > 0;)
        if (definitions[i]->name == name) return definitions[i];
    return nullptr;
}

/// "Color.red" for what `Color.red = Color(1)` makes. As a variable of the module, nobody finds it by a plain name.
inline std::u16string NameOfGiven(std::u16string_view owner, std::u16string_view name) {
    return std::u16string(owner).append(u".").append(name);
}
inline bool IsGiven(const VariableDefinition& variable) {
    return variable.name.find(u'.') != std::u16string_view::npos;
}

/// The last part of a path, without ".py".
std::u16string_view NameOfPath(std::u16string_view path);

}  // namespace veltramond::languages::python
