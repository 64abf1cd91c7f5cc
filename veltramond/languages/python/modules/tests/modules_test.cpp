/*
 * Holds small programs against what the resolver makes of them. Most tests are tables: each row
 * becomes a ProjectText of its own, and the list at its caret must have a certain member, or be
 * exactly the given names in the given order. Others read `__all__` straight from a parsed module,
 * or watch which modules a project has while its document is renamed, changed and released.
 */
#include "veltramond/base/thread_pool.h"
#include "veltramond/languages/python/modules/tests/modules_fixture.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

// One telling member stands for the type that must be found, such as `upper` for a string. In `def
// f(x): return x` with `f('').|` the type of the argument has to go through the parameter and the
// return value to the caret. Where a value may be None, as in `if y: x = ''` behind `x = None`,
// the members of the other type are still offered.
TEST(PythonTypes, AreFoundBehindADot) {
    struct {
        std::u16string_view code;
        std::u16string_view name;
    } cases[] = {
        // Values
        {u"x = 1\nx.|", u"bit_length"},
        {u"x = 1 + 2.5\nx.|", u"is_integer"},
        {u"x = ''\nx.|", u"upper"},
        {u"x = y = b''\ny.|", u"decode"},
        {u"x, y = 1, ''\ny.|", u"upper"},
        {u"'a'.|", u"upper"},
        {u"f'a{x}'.|", u"upper"},
        {u"x = ''\nf'a{x.|}'", u"upper"},
        {u"x = None\nif y: x = ''\nx.|", u"upper"},
        {u"x = y or ''\nx.|", u"upper"},
        {u"x = ['']\nx[0].|", u"upper"},
        {u"x = ['' for y in z]\nx.pop().|", u"upper"},
        {u"x = (1, '')\nx[1].|", u"upper"},
        {u"x = ''\nx = x.strip().|", u"upper"},
        {u"x = ''\nx = x.strip()\nx.|", u"upper"},
        {u"x = b''\nx.decode().|", u"upper"},
        // Names of loops, clauses and patterns
        {u"x = {'a': 1.5}\nfor k, v in x.items():\n  v.|", u"is_integer"},
        {u"x = ['']\n[y.| for y in x]", u"upper"},
        {u"z = [y for y in [''] if y.|]", u"upper"},
        {u"for x, y in zip([''], [1]): x.|", u"upper"},
        {u"class A:\n  b = ['']\n[*A.b][0].|", u"upper"},
        {u"list(map(str, [1]))[0].|", u"upper"},
        {u"for i, x in enumerate(['']):\n  x.|", u"upper"},
        {u"with open('a') as f:\n  f.|", u"readline"},
        {u"with open('a') as f:\n  for x in f:\n    x.|", u"upper"},
        {u"try:\n  pass\nexcept (OSError, KeyError) as e:\n  e.|", u"errno"},
        {u"if (x := '') and x.|", u"upper"},
        {u"class A:\n  b: int\nmatch c:\n  case A() as d:\n    d.|", u"b"},
        {u"match c:\n  case [a, *b]:\n    b.|", u"append"},
        {u"match c:\n  case {'a': 1, **b}:\n    b.|", u"items"},
        {u"class A:\n  async def __aenter__(self): return ''\nasync with A() as b: b.|", u"upper"},
        {u"class A:\n  def __aiter__(self): return self\n  async def __anext__(self): return ''\nasync for b in A(): b.|",
         u"upper"},
        // Functions
        {u"def f(): return ''\nf().|", u"upper"},
        {u"def f(x): return x\nf('').|", u"upper"},
        {u"def f():\n  yield ''\nfor x in f(): x.|", u"upper"},
        {u"def f(x: str | None): x.|", u"upper"},
        {u"def f(x: 'list[str]'): x[0].|", u"upper"},
        {u"from typing import Optional\ndef f(x: Optional[str]): x.|", u"upper"},
        {u"def f(x=''): x.|", u"upper"},
        {u"def f(x):\n  assert isinstance(x, str)\n  x.|", u"upper"},
        {u"def f(x):\n  if isinstance(x, str) and y:\n    x.|", u"upper"},
        {u"async def f() -> str: pass\nx = await f()\nx.|", u"upper"},
        {u"class A:\n  b = 1\ndef f[T: A](x: T): x.|", u"b"},
        // Classes
        {u"class A:\n  def b(self):\n    self.c = ''\n  def d(self):\n    self.c.|", u"upper"},
        {u"class A:\n  def __init__(self):\n    self.c = None\n  def d(self):\n    self.c = ''\n    self.c.|", u"upper"},
        {u"class A:\n  def __init__(self, b: str):\n    self.b = b\nA('').b.|", u"upper"},
        {u"class A:\n  @property\n  def b(self): return ''\nA().b.|", u"upper"},
        {u"class A:\n  def b(self): return self\nclass C(A):\n  d = 1\nC().b().|", u"d"},
        {u"class A:\n  def b(self): pass\nclass C(A):\n  def b(self): super().|", u"b"},
        {u"class A:\n  @classmethod\n  def b(cls): return cls()\n  c = 1\nA.b().|", u"c"},
        {u"from enum import Enum\nfrom collections import namedtuple\nA = namedtuple('A', 'b c')\nA(1, 2).|", u"c"},
        {u"class A(dict): pass\nA().|", u"items"},
        {u"class A: pass\nA.b = ''\nA.b.|", u"upper"},
        {u"def f(): pass\ndef g(): return ''\nf.b = g\nf.b().|", u"upper"},
        {u"class A:\n  @property\n  def b(self): return 1\n  @b.|", u"setter"},
        {u"class A:\n  @property\n  def b(self): return 1\n  @b.|\n  def b(self, c): pass", u"deleter"},
        {u"def f():\n  x: A = g()\n  x.|\n  class A:\n    b = 1", u"b"},
        {u"t'{x}'.|", u"interpolations"},
        {u"{**x for x in [{'a': 1.5}]}['a'].|", u"is_integer"},
        {u"list(*x for x in [['']])[0].|", u"upper"},
        {u"def f(x: object):\n  if not isinstance(x, str):\n    return 1\n  x.|", u"upper"},
        {u"from collections import namedtuple\nA = namedtuple('A', 'b')\nA(1).|", u"_replace"},
        {u"from typing import NamedTuple\nclass A(NamedTuple):\n  b: int\nA(1)._replace(b=2).|", u"b"},
        {u"import sys\nclass A(type(sys)):\n  b = 1\nA().|", u"b"},
        {u"'a\\\nb'.|", u"upper"},
        // Half-typed code
        {u"class A:\n  def b(self\n  def c(self): self.|", u"b"},
        {u"import sys\nsys.|\n\ndef f(", u"argv"},
    };
    // Rows share no project, so nothing that one has defined can help the next. A failed row
    // prints its code and the rest still run.
    for (const auto& each : cases) {
        ProjectText text{std::u16string(each.code)};
        EXPECT_TRUE(text.Offers(each.name)) << base::ToUtf8(each.code);
    }
}

// A parameter without annotation or default has no known type, and the string on the right of `/`
// must not lend it one. Compare `x = y or ''` above, where the string itself may be the result.
TEST(PythonTypes, AreNotGuessed) {
    EXPECT_TRUE(ProjectText(u"def f(folder): (folder / 'a').|").Resolve()->Results().empty());
}

TEST(PythonTypes, AreThoseOfTheVersion) {
    // The version belongs to the project, so the texts set below are still Python 2. There a plain
    // string has `decode` and no `casefold`, `1L` is a number, and `unicode` and `file` are built
    // in.
    ProjectText text(u"''.|", PythonVersion::Version2);
    EXPECT_TRUE(text.Offers(u"decode"));
    EXPECT_FALSE(text.Offers(u"casefold"));
    text.SetText(u"x = 1L\nx.|");
    EXPECT_TRUE(text.Offers(u"bit_length"));
    text.SetText(u"|");
    EXPECT_TRUE(text.Offers(u"unicode"));
    EXPECT_TRUE(text.Offers(u"file"));
    EXPECT_FALSE(text.Offers(u"ConnectionError"));
    // A ProjectText without a version is Python 3, which has no `unicode`.
    EXPECT_FALSE(ProjectText(u"|").Offers(u"unicode"));
}

// The name `make` is defined nowhere, so the return type of `find` stays unknown until the host is
// asked.
TEST(PythonTypes, MayBeKnownToTheHost) {
    ProjectText text(u"def find(): return make()\nfind().|");
    EXPECT_TRUE(text.Resolve()->Results().empty());
    text.project->SetUnknownType(
        [](const auto&, const auto*, std::u16string_view name) { return std::u16string(name == u"find" ? u"str" : u""); });
    // Neither text nor caret has changed since the empty list above. The answer of the host must
    // count at once, and the name of a type that it gives is resolved like one in code: `str`
    // leads to `upper`.
    EXPECT_TRUE(text.Offers(u"upper"));
}

// What is offered does not matter here, only that Resolve comes back with a set. A class that is
// its own base, directly or through another, or a function that returns its own call would
// otherwise be followed without end.
TEST(PythonTypes, ThatReferToThemselvesEnd) {
    for (std::u16string_view code :
         {u"class A(A): pass\nA().|", u"class A(B): pass\nclass B(A): pass\nA().|", u"def f(): return f()\nf().|",
          u"x = x.x\nx.|", u"def f(a): return f(f(a))\nf(f).|", u"for x in x: x.|", u"from . import a\na.|"}) {
        EXPECT_TRUE(ProjectText(std::u16string(code)).Resolve()) << base::ToUtf8(code);
    }
    // Each annotation nests, and so do the names in them.
    std::u16string code = u"a = ''\n";
    // Each round declares a name one letter longer, annotated with the one before. The first line
    // is `aa: '`, 279 open parentheses and `a'`; the last declares the name of 40 letters with 241
    // of them. That makes 39 lines, each with an annotation of 280 characters. Whoever follows the
    // chain from the last name down to `a = ''` passes 10140 parentheses, so it is the sum of the
    // nesting that matters, not that of a single annotation.
    for (std::u16string name = u"a"; name.size() < 40; name += u"a")
        code.append(name).append(u"a: '").append(280 - name.size(), u'(').append(name).append(u"'\n");
    EXPECT_TRUE(ProjectText(code + std::u16string(40, u'a') + u".|").Resolve());
}

// Names come from the inner scope outwards, and within a block the latest is first, while
// parameters keep their order behind the locals. At module level what stands below the caret is
// not offered: `c = 3` is missing from `b a`. Inside a function `d = 2` below it is, as the body
// may run later. A method does not see the names of its class, so `b` is absent there, but present
// directly in the class body.
TEST(PythonNames, AreThoseInScope) {
    struct {
        std::u16string_view code, names;
    } cases[] = {
        {u"a = 1\nb = 2\n|\nc = 3", u"b a "},
        {u"def f(a, *b):\n  c = 1\n  |\nd = 2", u"c a b f d "},
        {u"def f(a):\n  b = 1\n  return |", u"b a f "},
        {u"def f(a):\n  b = 1\n  c = b and |\n\n\nd = 2", u"c b a f d "},
        {u"lambda a, b=1: |", u"a b "},
        {u"def f(): pass\nf.a = 1\n|", u"f "},
        {u"class A:\n  b = 1\n  def c(self):\n    |", u"self A "},
        {u"class A:\n  b = 1\n  |", u"b A "},
        {u"import os.path as p, sys\nfrom a import b as c, d\n|", u"d c sys p "},
        {u"for a, (b, *c) in d:\n  |", u"c b a "},
        {u"lambda a, b=1: c|", u"a b "},
        {u"if a:\n  def b(): pass\nelse:\n  class C: pass\n|", u"C b "},
        {u"match a:\n  case A(x=b, y=[c, _]) | {'d': e}:\n    |", u"e c b "},
        // A line that the tree does not know yet belongs to the block that its indentation says.
        {u"def f(a):\n  b = 1\n\n\n  |", u"b a f "},
        {u"def f(a):\n  b = 1\n\n\n|", u"f "},
        {u"def f(a):  # c\n  |", u"a f "},
        {u"def f(a):\n  b = 1\n  # c\n  |\n\nd = 2", u"b a f d "},
        {u"def f(a):\n  return a and \\\n    |\n\nd = 2", u"a f d "},
        {u"def f(\n    a,\n    b):\n  |", u"a b f "},
    };
    for (const auto& each : cases) {
        // Compares the whole string, so order matters too, and each name has a blank behind it,
        // also the last.
        EXPECT_EQ(ProjectText(std::u16string(each.code)).Offered(), base::ToUtf8(each.names)) << base::ToUtf8(each.code);
    }
}

// A new assignment to `__all__` drops what was there, while `+=`, append and extend add to it:
// `['a']`, then `['b']`, then `+= ('c',)` leave `b c`. The list of another module is passed over
// without a trace. A comprehension cannot be evaluated and leaves a `*` among the names.
TEST(PythonModules, KnowTheirPublicNames) {
    struct {
        std::u16string_view code, names;
    } cases[] = {
        {u"__all__ = ['a', \"b\", '''c''']", u"a b c "},
        {u"__all__ = ['a']\n__all__ = ['b']\n__all__ += ('c',)", u"b c "},
        {u"__all__ = ['a'] + other.__all__\n__all__.append('b')\n__all__.extend(['c', 'd'])", u"a b c d "},
        {u"b = ('a', 'b')\n__all__ = b + ('c',)", u"a b c "},
        {u"__all__ = ['a'] + [b for b in globals()] + c.d", u"a * "},
        {u"__all__ = f()\n__all__ = ['a']", u"a "},
    };
    for (const auto& each : cases) {
        auto data = PythonParser::Parse(PythonVersion::Version3, each.code);
        // Load needs the root of the tree, hence the cast. No project takes part, so names from
        // other modules could not be looked up here.
        auto module = ModuleLoader::Load(u"m", static_cast<const CompilationUnit&>(*data->Ast()));
        std::u16string names;
        for (auto name : module->publicNames) names.append(name).append(u" ");
        EXPECT_TRUE(module->hasPublicNames);
        EXPECT_EQ(base::ToUtf8(names), base::ToUtf8(each.names)) << base::ToUtf8(each.code);
    }
}

// A document without a file name goes by its unique id. Once it has one, the module under the id
// must be gone, not stand beside the new one.
TEST(PythonProject, HasOneModuleForEachDocument) {
    ProjectText text(u"a = 1");
    // Asks the project anew at each call, so the same lambda shows the state before and after a
    // change.
    auto paths = [&] {
        std::string all;
        for (const auto& each : *text.project->ActiveModules()) all += base::ToUtf8(each->path) + " ";
        return all;
    };
    EXPECT_EQ(paths(), base::ToUtf8(text.document->UniqueId().ToString()) + " ");
    text.document->SetFileName(u"/a/b.py");
    text.document->SetText(u"b = 1");
    EXPECT_EQ(paths(), "/a/b.py ");
    // The module follows the text as well as the name: `b` has replaced `a`.
    EXPECT_EQ(text.project->ActiveModules()->front()->variables[0]->name, u"b");
    // Gives up the test's own reference. The list can become empty only if the project does not
    // keep the document alive itself.
    text.document = nullptr;
    base::WaitForThreadPool();  // whoever lexes ahead holds it for a moment
    EXPECT_EQ(paths(), "");
}

}  // namespace
}  // namespace veltramond::languages::python
