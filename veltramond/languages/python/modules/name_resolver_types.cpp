/*
 * Evaluates type texts, short expressions that say what a value is made from, into lists of
 * classes, objects, functions and modules. Evaluate lets a TypeTextReader go through the text
 * once; the reader asks the resolver for names, members, calls and items. These evaluate the texts
 * of the definitions that they find, so both sides call each other until the text ends or the
 * steps run out. An empty list means that nothing is known. For variables and function results,
 * AskForType is the last resort.
 */
#include "veltramond/base/temporarily.h"
#include "veltramond/languages/python/modules/name_resolver.h"
#include "veltramond/languages/python/modules/text_names.h"
#include "veltramond/languages/python/syntax/scanner.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

/// More would say nothing any more.
constexpr size_t MostValues = 12;
/// Code that somebody writes nests less. A text may lead to others that nest again.
constexpr int DeepestNesting = 50;

/// What much-used functions of the standard library give. Their code makes it in ways that only a running program sees.
struct HiddenResult {
    // The file is the end of a module's path, and the type is empty for a function outside a
    // class. An answer with a dot is imported; one without is looked up in the module itself.
    std::u16string_view file, type, name, answer;
};
constexpr HiddenResult HiddenResults[] = {
    {u"/os.py", u"_Environ", u"__getitem__", u"str"},
    {u"/argparse.py", u"ArgumentParser", u"add_subparsers", u"_SubParsersAction"},
    {u"/asyncio/events.py", u"AbstractEventLoop", u"create_task", u"asyncio.tasks.Task"},
    {u"/asyncio/events.py", u"", u"get_event_loop", u"AbstractEventLoop"},
    {u"/asyncio/events.py", u"", u"get_running_loop", u"AbstractEventLoop"},
    {u"/urllib/parse.py", u"", u"urlparse", u"ParseResult"},
    {u"/urllib/parse.py", u"", u"urlsplit", u"SplitResult"},
    {u"/urllib/request.py", u"", u"urlopen", u"http.client.HTTPResponse"},
    {u"/xml/etree/ElementTree.py", u"ElementTree", u"getroot", u"Element"},
};

void Append(Values& values, const Values& more) {
    for (const auto& value : more) {
        // Values that are already there keep their places, so the earliest alternatives survive
        // the limit of twelve.
        if (values.size() >= MostValues) return;
        if (std::ranges::find(values, value) == values.end()) values.push_back(value);
    }
}

/// Objects of the types.
Values InstancesOf(Values types) {
    // Functions and modules stay as they are. The items stay too, so the class `list[int]` becomes
    // a list of int objects.
    for (auto& value : types)
        if (value.kind == Value::Kind::Type) value.kind = Value::Kind::Instance;
    return types;
}

/// Reads a type text from its first sign to its last.
class TypeTextReader {
public:
    // Keeps references to the scope and the text, so a reader must not outlive the call that made
    // it.
    TypeTextReader(NameResolver& resolver, std::u16string_view text, const Scope& scope)
        : resolver(resolver), text(text), scope(scope) {}

    // Whatever stands behind the first complete expression is ignored.
    Values ReadAll() { return ReadAlternatives(); }

private:
    // Moves past blanks first, so after a sign other than zero, text[place] is that sign. Zero
    // stands for the end, which spares the callers a check of their own.
    char16_t Peek() {
        while (place < text.size() && (text[place] == u' ' || text[place] == u'\n')) ++place;
        return place < text.size() ? text[place] : u'\0';
    }
    bool Skip(char16_t sign) {
        bool isThere = Peek() == sign;
        if (isThere) ++place;
        return isThere;
    }
    std::u16string_view ReadWhile(bool (*isPart)(char16_t)) {
        // Called only to pass the blanks before the word.
        Peek();
        size_t start = place;
        while (place < text.size() && isPart(text[place])) ++place;
        return text.substr(start, place - start);
    }

    // The three signs have the same rank and are taken from left to right. With `|` both sides
    // remain possible; the others lead to one result.
    Values ReadAlternatives() {
        Values values = ReadChain();
        while (Peek() == u'|' || Peek() == u'+' || Peek() == u'-') {
            char16_t sign = text[place++];
            Values right = ReadChain();
            sign == u'|' ? Append(values, right) : Combine(values, std::move(right), sign);
        }
        return values;
    }
    /// What arithmetic makes of two values: of numbers, the wider one.
    void Combine(Values& left, Values right, char16_t sign) {
        // The place in the list is the width, and -1 means no number. Only the first value of each
        // side counts.
        auto widthOf = [&](const Values& values) {
            constexpr std::u16string_view Numbers[] = {u"bool", u"int", u"long", u"float", u"complex"};
            if (values.empty() || !resolver.IsBuiltIn(values[0].type)) return std::ptrdiff_t(-1);
            auto number = std::ranges::find(Numbers, values[0].type->name);
            return number == std::end(Numbers) ? std::ptrdiff_t(-1) : number - Numbers;
        };
        // For `1 + 2.0` the widths are 1 and 3, so the result is float; `2.0 + 1` keeps its left
        // side. An unknown left side gives way to the right one. Other types keep the left side
        // too, unless a minus finds a `__sub__`.
        if (left.empty() || (widthOf(left) >= 0 && widthOf(right) > widthOf(left))) {
            left = std::move(right);
        } else if (sign == u'-' && widthOf(left) < 0) {
            // Two days make a time.
            Values difference = resolver.Call(resolver.MembersOf(left, u"__sub__"), {right});
            // Without an answer from `__sub__`, the left side stands.
            if (!difference.empty()) left = std::move(difference);
        }
    }

    Values ReadChain() {
        Values values = ReadPrimary();
        while (true) {
            if (Skip(u'.')) {
                // Remembered for ReadIndex, which must recognize `typing.Optional[int]` by its
                // last name alone.
                lastName = ReadWhile(IsIdentifierPartCharacter);
                values = resolver.MembersOf(values, lastName);
            } else if (Skip(u'(')) {
                values = resolver.Call(values, ReadList(u')'));
            } else if (Skip(u'[')) {
                values = ReadIndex(std::move(values));
            } else {
                return values;
            }
        }
    }

    std::vector<Values> ReadList(char16_t closing) {
        std::vector<Values> items;
        while (Peek() != closing && Peek() != u'\0') {
            // An item left out becomes an empty entry, so that the others keep their positions:
            // `(,int)` has two items, the first unknown.
            items.push_back(Peek() == u',' ? Values() : ReadAlternatives());
            if (!Skip(u',') && Peek() != closing) ++place;  // whatever stands in an annotation by mistake
        }
        Skip(closing);
        return items;
    }

    /// An item, or a type with arguments.
    Values ReadIndex(Values values) {
        // Taken before ReadList, which overwrites lastName while it reads the arguments.
        std::u16string_view form = std::exchange(lastName, {});
        // Anything that does not begin with a digit, such as `[i]` or `[-1]`, counts as an unknown
        // index. ItemAt then gives all items of a tuple.
        bool isNumber = Peek() >= u'0' && Peek() <= u'9';
        int index = isNumber ? text[place] - u'0' : -1;
        std::vector<Values> arguments = ReadList(u']');
        constexpr std::u16string_view Transparent[] = {u"Optional", u"Union",    u"ClassVar",    u"Final",
                                                       u"Required", u"ReadOnly", u"NotRequired", u"InitVar"};
        // These forms stand for their arguments: `Union[int, str]` gives both classes,
        // `Optional[int]` just int. Of `Annotated`, only the first argument is a type; the rest is
        // left out.
        bool isTransparent = std::ranges::find(Transparent, form) != std::end(Transparent);
        if (isTransparent || form == u"Annotated") {
            Values types;
            for (size_t i = 0; i < (isTransparent ? arguments.size() : std::min<size_t>(1, arguments.size())); ++i)
                Append(types, arguments[i]);
            return types;
        }
        constexpr std::u16string_view Containers[][2] = {
            {u"List", u"list"},           {u"Dict", u"dict"},          {u"Set", u"set"},
            {u"FrozenSet", u"frozenset"}, {u"Tuple", u"tuple"},        {u"Type", u"type"},
            {u"Iterator", u"generator"},  {u"Generator", u"generator"}};
        auto isNamed = [&](const auto& each) { return each[0] == form; };
        auto container = std::ranges::find_if(Containers, isNamed);
        if (container != std::end(Containers)) {
            // MakeInstance finds the built-in type and gives an object. Turned back into a class,
            // it gets its arguments below like `list[int]` would.
            values = {resolver.MakeInstance((*container)[1])};
            values[0].kind = Value::Kind::Type;
        }
        // What `typing` names is declared elsewhere.
        bool isType = std::ranges::any_of(values, [](const Value& each) { return each.kind == Value::Kind::Type; });
        // For `Iterable[int]`, a name that gives no class is tried in `_collections_abc`. The
        // condition also holds when the name was not found at all, as all_of is true for an empty
        // list.
        if (!isType && !form.empty() && std::ranges::all_of(values, [&](const Value& each) { return IsTypingForm(each); }))
            values = resolver.Import(u"_collections_abc", form, scope);
        Values result;
        for (auto& value : values) {
            // Brackets behind anything but a class take an item out of it.
            if (value.kind != Value::Kind::Type) {
                Append(result, resolver.ItemAt({value}, index));
                continue;
            }
            // `list[int]` holds int objects, so the arguments become instances. `type[A]` holds
            // the class itself, so there they stay classes.
            for (auto& argument : arguments)
                if (!resolver.IsBuiltIn(value.type, u"type")) argument = InstancesOf(std::move(argument));
            // One entry for each argument, in order. ItemsOf and ItemAt rely on it: `dict[str,
            // int]` has the key in front and the value at the back.
            value.items = std::make_shared<const std::vector<Values>>(arguments);
            Append(result, {value});
        }
        return result;
    }
    static bool IsTypingForm(const Value& value) {
        return value.type && value.type->declaringModule && value.type->declaringModule->Name() == u"typing";
    }

    Values ReadPrimary() {
        // Jumping to the end lets all open calls finish, as each of them sees no more signs. This
        // counts nesting within one text, while depth counts across texts.
        if (nesting >= DeepestNesting) place = text.size();
        base::Temporarily step(nesting, nesting + 1);
        // A literal or a bracket has no name, so an older one must not pass for the form of a
        // following index.
        lastName = {};
        char16_t sign = Peek();
        if (sign == u'\'' || sign == u'"') {
            // Only the type matters, so the content is skipped up to the next quote of the same
            // kind. A text without one is used up to its end.
            size_t end = text.find(sign, place + 1);
            place = end == text.npos ? text.size() : end + 1;
            return {resolver.MakeInstance(u"str")};
        }
        if (sign >= u'0' && sign <= u'9') return ReadNumber();
        if (IsIdentifierStartCharacter(sign)) return ReadName();
        if (sign == u'\0') return {};
        // Passes the sign, so each case reads on behind it. An unknown sign is used up as well and
        // gives nothing.
        ++place;
        // Some notations are not Python's: `<1>` is a generator of int, `$x` a name of the
        // function being called, and `@os.path:join` a name from a module.
        switch (sign) {
            case u'*':
                return resolver.ItemsOf(ReadChain());
            case u'(':
                return ReadParentheses();
            case u'[':
                return ReadContainer(u"list", u']');
            case u'<':
                return ReadContainer(u"generator", u'>');
            case u'{':
                return ReadBraces();
            case u'$': {
                std::u16string_view name = ReadWhile(IsIdentifierPartCharacter);
                // For a function whose return text is `$x`, the call `f(1)` gives int: the name
                // leads to the parameter `x`, and that to the argument. Outside a function there
                // is nothing to look up.
                return scope.function ? FindName(name) : Values();
            }
            case u'@': {
                std::u16string_view module = ReadWhile([](char16_t each) { return each != u':'; });
                Skip(u':');
                // With no name behind the colon, Import gives the module itself.
                return resolver.Import(module, ReadWhile(IsIdentifierPartCharacter), scope);
            }
            default:
                return {};
        }
    }

    Values ReadNumber() {
        ReadWhile([](char16_t each) { return each >= u'0' && each <= u'9'; });
        if (Skip(u'j')) return {resolver.MakeInstance(u"complex")};
        // A dot makes a number real unless a name follows it: `1.` is a float, while `1.real` is a
        // member of an int.
        bool isReal = Peek() == u'.' && (place + 1 == text.size() || !IsIdentifierStartCharacter(text[place + 1]));
        if (isReal) ++place;
        return {resolver.MakeInstance(isReal ? u"float" : u"int")};
    }

    Values ReadParentheses() {
        if (Peek() == u')') {
            ++place;
            return {resolver.MakeInstance(u"tuple")};
        }
        Values first = Peek() == u',' ? Values() : ReadAlternatives();
        // `(a)` is just `a`, and only a comma makes a tuple. In `(a,)`, ReadList finds nothing
        // more, and the tuple has one item.
        if (Skip(u')') || Peek() != u',') return first;
        ++place;
        std::vector<Values> items = ReadList(u')');
        items.insert(items.begin(), std::move(first));
        return {resolver.MakeInstance(u"tuple", std::move(items))};
    }

    Values ReadContainer(std::u16string_view type, char16_t closing) {
        // All items go into a single entry, since a list or a generator does not keep a type for
        // each position. `[1, 'a']` has one entry with int and str, `[]` one that is empty.
        Values items;
        for (const auto& each : ReadList(closing)) Append(items, each);
        return {resolver.MakeInstance(type, {std::move(items)})};
    }

    Values ReadBraces() {
        // Either side of the colon may be missing: `{:}` is a dict with unknown keys and values.
        // Without a colon it is a set.
        Values key = Peek() == u':' ? Values() : ReadAlternatives();
        if (!Skip(u':')) {
            Skip(u'}');
            return {resolver.MakeInstance(u"set", {std::move(key)})};
        }
        Values value = Peek() == u'}' ? Values() : ReadAlternatives();
        Skip(u'}');
        return {resolver.MakeInstance(u"dict", {std::move(key), std::move(value)})};
    }

    Values ReadName() {
        std::u16string_view name = ReadWhile(IsIdentifierPartCharacter);
        // A word right before a quote is a prefix: `b'x'` and `rb'x'` are bytes, `f'x'` is str.
        // The literal is read either way, so that the place moves past it.
        if (Peek() == u'\'' || Peek() == u'"') {
            Values literal = ReadPrimary();
            return name.find_first_of(u"bB") == name.npos ? literal : Values{resolver.MakeInstance(u"bytes")};
        }
        lastName = name;
        if (name == u"True") return {resolver.MakeInstance(u"bool")};
        // Without a known object, `self` is looked up like any other name.
        if (name == u"self" && scope.self) return {*scope.self};
        if (name == u"super" && Peek() == u'(') {
            ++place;
            // The arguments of `super` are read only to get past them; BasesOf takes everything
            // from the scope.
            ReadList(u')');
            return resolver.BasesOf(scope);
        }
        if (name == u"Self") {
            auto self = resolver.FindSelf(scope);
            if (!self) return {};
            // FindSelf may give an object or a class, but `Self` names the class. The copy leaves
            // the shared value unchanged.
            Value type = *self;
            type.kind = Value::Kind::Type;
            return {type};
        }
        return FindName(name);
    }
    Values FindName(std::u16string_view name) {
        ResultList list(name);
        resolver.CollectNames(scope, list);
        // The first result is the nearest, as CollectNames goes from the inside out.
        return list.Results().empty() ? Values() : resolver.ValuesOf(list.Results().front());
    }

    NameResolver& resolver;
    std::u16string_view text;
    const Scope& scope;
    size_t place = 0;
    int nesting = 0;
    /// The name that was read last, for the forms that only `typing` knows.
    std::u16string_view lastName;
};

}  // namespace

Values NameResolver::Evaluate(std::u16string_view typeText, const Scope& scope) {
    // Nobody writes longer ones. A cache file may have anything.
    constexpr size_t LongestText = 1000;
    // Each text that is evaluated takes a step and a level, which ends texts that refer to each
    // other, such as those from `a = b` and `b = a`.
    if (typeText.empty() || typeText.size() > LongestText || !CanGoOn()) return {};
    base::Temporarily step(depth, depth + 1);
    return TypeTextReader(*this, typeText, scope).ReadAll();
}

Value NameResolver::MakeInstance(std::u16string_view builtInType, std::vector<Values> items) {
    // Version 2 has other names for some.
    const auto* type = FindBuiltInType(builtInType);
    if (!type && builtInType == u"bytes") type = FindBuiltInType(u"str");
    // The type may be null when neither source of built-in types has it. Code that uses the value
    // has to allow for that, as IsBuiltIn does.
    Value value{.kind = Value::Kind::Instance, .type = type};
    if (!items.empty()) value.items = std::make_shared<const std::vector<Values>>(std::move(items));
    return value;
}

Values NameResolver::ValuesOf(const ResolverResult& result) {
    if (!result.typeHint.empty()) {
        // A hint that gives nothing does not count, and the definition is asked as usual.
        Values hinted = Evaluate(result.typeHint, result.scope);
        if (!hinted.empty()) return hinted;
    }
    switch (result.kind) {
        case ResolverResultKind::Package:
        case ResolverResultKind::Module:
            return {{.kind = Value::Kind::Module, .module = result.module}};
        case ResolverResultKind::Type:
            return {{.kind = Value::Kind::Type, .type = result.type}};
        case ResolverResultKind::Function:
            // A bound method carries the object along. CallFunction needs it to count the
            // arguments and to give `self` a value.
            return {{.kind = Value::Kind::Function,
                     .function = result.function,
                     .receiver = result.IsBound() ? result.scope.self : nullptr}};
        case ResolverResultKind::Parameter:
            return ValuesOfParameter(result);
        case ResolverResultKind::Field:
        case ResolverResultKind::Variable:
            break;
    }
    const auto& variable = *result.variable;
    const auto& self = result.scope.self;
    // An item reached through its enumeration, such as `Color.RED`, is a Color, whatever type the
    // assigned value has. The class counts as an enumeration when something in its hierarchy is
    // named `Enum`.
    bool isEnumerationItem =
        self && self->kind == Value::Kind::Type && self->type && variable.isStatic &&
        std::ranges::any_of(HierarchyOf(*self->type), [](const auto* each) { return each->name == u"Enum"; });
    if (isEnumerationItem) return {{.kind = Value::Kind::Instance, .type = self->type}};
    Values values = Evaluate(variable.type.text, result.scope);
    return values.empty() ? AskForType(variable.declaringModule, variable.declaringType, variable.name) : values;
}

Values NameResolver::ValuesOfParameter(const ResolverResult& result) {
    const auto& scope = result.scope;
    const auto& all = result.function->parameters;
    size_t index = size_t(std::ranges::find(all, result.parameter) - all.begin());
    // The receiver is not among the arguments; it comes from the scope.
    if (index == 0 && result.function->HasReceiver() && scope.self) return {*scope.self};
    if (scope.arguments) {
        // For `def m(self, x)`, `x` has index 1. The call `a.m(1)` has its value at place 0, while
        // `A.m(a, 1)` has no bound object and has it at place 1.
        size_t place = index - (result.function->HasReceiver() && scope.self ? 1 : 0);
        // Such a parameter takes all remaining arguments: `f(1, 'a')` with `def f(*args)` makes a
        // tuple of int and str.
        if (result.parameter->kind == ParameterDefinitionKind::Tuple) {
            std::vector<Values> rest;
            for (size_t i = place; i < scope.arguments->size(); ++i) rest.push_back((*scope.arguments)[i]);
            return {MakeInstance(u"tuple", std::move(rest))};
        }
        if (place < scope.arguments->size() && !(*scope.arguments)[place].empty()) return (*scope.arguments)[place];
    }
    // The declared type is read outside the function. In `def f(list: list)`, the text would
    // otherwise find the parameter itself and go round in a circle.
    Scope around = scope;
    around.function = nullptr;
    around.arguments = nullptr;
    return Evaluate(result.parameter->type.text, around);
}

Values NameResolver::MembersOf(const Values& values, std::u16string_view name) {
    Values members;
    for (const auto& value : values) {
        if (name == u"__class__" && value.kind == Value::Kind::Instance) {
            Append(members, {{.kind = Value::Kind::Type, .type = value.type}});
            continue;
        }
        ResultList list(name);
        CollectMembers(value, list);
        // Of each value, only the nearest member counts, since it hides the others. Different
        // values may each add something.
        if (!list.Results().empty()) Append(members, ValuesOf(list.Results().front()));
    }
    // `async with` and `async for` have their own. In the tree, they look like the others.
    constexpr std::u16string_view AsyncNames[][2] = {
        {u"__enter__", u"__aenter__"}, {u"__iter__", u"__aiter__"}, {u"__next__", u"__anext__"}};
    // Tried only when the plain name gave nothing. The second call ends there, as no async name is
    // in the first column.
    for (const auto& [plain, async] : AsyncNames)
        if (members.empty() && name == plain) return MembersOf(values, async);
    return members;
}

Values NameResolver::Call(const Values& values, const std::vector<Values>& arguments) {
    Values results;
    for (const auto& value : values) {
        switch (value.kind) {
            case Value::Kind::Type:
                Append(results, CallType(value, arguments));
                break;
            case Value::Kind::Function:
                Append(results, CallFunction(value, arguments));
                break;
            case Value::Kind::Instance:
                // What `__call__` gives may itself be an object with a `__call__`, so each round
                // costs a step.
                if (CanGoOn()) Append(results, Call(MembersOf({value}, u"__call__"), arguments));
                break;
            case Value::Kind::Module:
                break;
        }
    }
    return results;
}

Values NameResolver::CallType(const Value& value, const std::vector<Values>& arguments) {
    bool isAny = value.type && value.type->name == u"Any" && value.type->declaringModule->Name() == u"typing";
    if (isAny) return {};
    // A copy, so known items stay: calling `list[int]` gives a list of int.
    Value instance = value;
    instance.kind = Value::Kind::Instance;
    if (!IsBuiltIn(value.type)) return {instance};
    if (value.type->name == u"type") {
        // `type(value)`, or a value that is annotated with `type[A]`
        Values types =
            arguments.empty() ? (value.items && !value.items->empty() ? value.items->front() : Values()) : arguments.front();
        for (auto& type : types) {
            // The class of a function or a module is the built-in type of that name, so these are
            // replaced before the kind changes.
            if (type.kind == Value::Kind::Function) type = MakeInstance(u"function");
            if (type.kind == Value::Kind::Module) type = MakeInstance(u"module");
            type.kind = Value::Kind::Type;
        }
        return types.empty() ? Values{instance} : types;
    }
    constexpr std::u16string_view Containers[] = {u"list", u"set", u"frozenset", u"tuple"};
    bool isContainer = std::ranges::find(Containers, value.type->name) != std::end(Containers);
    if (arguments.empty() || !isContainer) return {instance};
    // The items come from what a loop over the first argument gets: `list((1, 'a'))` is a list of
    // int and str.
    return {MakeInstance(value.type->name, {ItemsOf(arguments.front())})};
}

Values NameResolver::CallFunction(const Value& value, const std::vector<Values>& arguments) {
    const auto* function = value.function;
    if (!function || !CanGoOn()) return {};
    base::Temporarily step(depth, depth + 1);
    // Of several ways to call it, the first that takes so many arguments.
    size_t receiverCount = value.receiver ? 1 : 0;
    for (const auto* each : FindOverloads(*function)) {
        auto isNeeded = [](const auto* parameter) { return parameter->kind == ParameterDefinitionKind::Normal; };
        // A method with `self`, `key` and `default`, all required, does not fit a bound call with
        // one argument: 3 is more than 1 + 1. If no overload fits and has a return type, the
        // function itself stays chosen.
        bool fits = size_t(std::ranges::count_if(each->parameters, isNeeded)) <= arguments.size() + receiverCount;
        if (!fits || each->returnType.text.empty()) continue;
        function = each;
        break;
    }
    // Here the arguments and the receiver enter the scope, where `$x` and `self` in the return
    // text find them.
    Scope scope{.module = function->declaringModule,
                .function = function,
                .arguments = std::make_shared<const std::vector<Values>>(arguments),
                .self = value.receiver};
    Values results = Evaluate(function->returnType.text, scope);
    return results.empty() ? AskForType(function->declaringModule, function->declaringType, function->name) : results;
}

Values NameResolver::ItemsOf(const Values& values) {
    Values items;
    for (const auto& value : values) {
        if (!CanGoOn()) break;
        // The cases go from what is known directly to what must be asked. A loop over a class is
        // taken as one over its own objects.
        if (value.kind == Value::Kind::Type) {
            Append(items, InstancesOf({value}));  // an enumeration
        } else if (IsBuiltIn(value.type, u"tuple") && value.items) {
            for (const auto& each : *value.items) Append(items, each);
        } else if (IsBuiltIn(value.type) && value.items && !value.items->empty()) {
            // The first entry is the item of a list and the key of a dict, which is what a loop
            // gets.
            Append(items, value.items->front());
        } else if (value.kind == Value::Kind::Instance) {
            // Follows Python's own way: `__iter__` gives an iterator, whose `__next__` gives the
            // items. A generator with known items answers at once.
            for (const auto& iterator : Call(MembersOf({value}, u"__iter__"), {})) {
                bool isGenerator = IsBuiltIn(iterator.type, u"generator");
                if (isGenerator && iterator.items) Append(items, iterator.items->front());
                if (!isGenerator) Append(items, Call(MembersOf({iterator}, u"__next__"), {}));
            }
            // If the methods tell nothing, the type argument does: an object of `Iterable[int]`
            // gives int.
            if (items.empty() && value.items && !value.items->empty()) items = value.items->front();
        }
    }
    return items;
}

Values NameResolver::ItemAt(const Values& values, int index) {
    Values items;
    for (const auto& value : values) {
        if (!CanGoOn()) break;
        if (!IsBuiltIn(value.type) || !value.items || value.items->empty()) {
            // Without known items, `__getitem__` is called with one argument of unknown type.
            Append(items, Call(MembersOf({value}, u"__getitem__"), {{}}));
        } else if (IsBuiltIn(value.type, u"tuple")) {
            // Only a tuple has a type for each place. An unknown index, or one beyond the end,
            // could mean any item, so all of them are given.
            if (index >= 0 && size_t(index) < value.items->size()) {
                Append(items, (*value.items)[size_t(index)]);
            } else {
                for (const auto& each : *value.items) Append(items, each);
            }
        } else {
            // For a dict, the entry at the back is the value, so `{'a': 1}['a']` is an int.
            Append(items, IsBuiltIn(value.type, u"dict") ? value.items->back() : value.items->front());
        }
    }
    return items;
}

std::shared_ptr<const Value> NameResolver::FindSelf(const Scope& scope) {
    if (scope.self || !scope.node) return scope.self;
    return TextNames::FindSelf(*this, *scope.node);
}

Values NameResolver::BasesOf(const Scope& scope) {
    // With `class C(B)` and `class B(A)`, `super()` in a method of B means A even when the object
    // is a C. Starting from C would give B, whose method would then lead back to itself.
    auto self = FindSelf(scope);
    // Of the class that the code stands in, which may be a base of the object's own.
    const auto* type = scope.function ? scope.function->declaringType : self ? self->type : nullptr;
    if (!self || !type) return {};
    Values bases;
    for (const auto& base : type->baseTypes)
        Append(bases, Evaluate(base.text, {.module = type->declaringModule, .type = type->declaringType}));
    if (bases.empty()) bases = {MakeInstance(u"object")};
    // Within an object's method the bases stand for objects, and where self is a class they stand
    // for classes.
    for (auto& base : bases) base.kind = self->kind;
    return bases;
}

Values NameResolver::Import(std::u16string_view module, std::u16string_view name, const Scope& scope) {
    // An empty target would ask for all names. For a whole module any word will do, as
    // CollectImported gives the result the same name.
    ResultList target(name.empty() ? u"module" : name);
    // Relative imports start from the module that the text belongs to, or else from the one around
    // the caret.
    CollectImported(module, name, target.Target(), scope.module ? std::u16string(scope.module->path) : path, target);
    return target.Results().empty() ? Values() : ValuesOf(target.Results().front());
}

Values NameResolver::AskForType(const ModuleDefinition* module, const TypeDefinition* type, std::u16string_view name) {
    if (!module) return {};
    const auto& ask = modules.Project().UnknownType();
    // The host's function may be unset. Its answer comes first, and the table is used only while
    // there is none.
    std::u16string answer = ask ? ask(*module, type, name) : std::u16string();
    for (const auto& result : HiddenResults) {
        bool isThis = result.name == name && result.type == (type ? type->name : std::u16string_view());
        if (answer.empty() && isThis && module->path.ends_with(result.file)) answer = result.answer;
    }
    // `asyncio.tasks.Task` splits at the last dot into the module `asyncio.tasks` and the name
    // `Task`. An empty answer has no dot, and Evaluate gives nothing for it.
    size_t dot = answer.rfind(u'.');
    if (dot == answer.npos) return InstancesOf(Evaluate(answer, {.module = module}));
    std::u16string_view names = answer;
    return InstancesOf(Import(names.substr(0, dot), names.substr(dot + 1), {.module = module}));
}

}  // namespace veltramond::languages::python
