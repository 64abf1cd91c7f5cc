# 2 3

class AST:
    "A node of the tree that Python makes of code."
    _fields = _attributes = ()
    def __init__(self, *args, **kwargs): pass


class _Placed(AST): lineno = col_offset = end_lineno = end_col_offset = 0


class boolop(AST): pass
class cmpop(AST): pass
class excepthandler(_Placed): pass
class expr(_Placed): pass
class expr_context(AST): pass
class mod(AST): pass
class operator(AST): pass
class pattern(_Placed): pass  # 3
class slice(AST): pass  # 2
class stmt(_Placed): pass
class type_ignore(AST): pass  # 3
class type_param(_Placed): pass  # 3
class unaryop(AST): pass
class Add(operator): pass
class And(boolop): pass
class AnnAssign(stmt): target = annotation = value = expr(); simple = 0  # 3
class Assert(stmt): test = msg = expr()
class Assign(stmt): targets = [expr()]; value = expr()  # 2
class Assign(stmt): targets = [expr()]; value = expr(); type_comment = ''  # 3
class AsyncFor(stmt): target = iter = expr(); body = orelse = [stmt()]; type_comment = ''  # 3
class AsyncFunctionDef(stmt): name = type_comment = ''; args = arguments(); body = [stmt()]; decorator_list = [expr()]; returns = expr(); type_params = [type_param()]  # 3
class AsyncWith(stmt): items = [withitem()]; body = [stmt()]; type_comment = ''  # 3
class Attribute(expr): value = expr(); attr = ''; ctx = expr_context()
class AugAssign(stmt): target = value = expr(); op = operator()
class AugLoad(expr_context): pass  # 2
class AugStore(expr_context): pass  # 2
class Await(expr): value = expr()  # 3
class BinOp(expr): left = right = expr(); op = operator()
class BitAnd(operator): pass
class BitOr(operator): pass
class BitXor(operator): pass
class BoolOp(expr): op = operator(); values = [expr()]  # 2
class BoolOp(expr): op = boolop(); values = [expr()]  # 3
class Break(stmt): pass
class Call(expr): func = expr(); args = arguments(); keywords = [keyword()]; starargs = kwargs = None  # 2
class Call(expr): func = expr(); args = [expr()]; keywords = [keyword()]  # 3
class ClassDef(stmt): name = ''; bases = decorator_list = [expr()]; body = [stmt()]  # 2
class ClassDef(stmt): name = ''; bases = decorator_list = [expr()]; keywords = [keyword()]; body = [stmt()]; type_params = [type_param()]  # 3
class Compare(expr): left = expr(); ops = [cmpop()]; comparators = [expr()]
class Constant(expr): value = None; kind = ''  # 3
class Continue(stmt): pass
class Del(expr_context): pass
class Delete(stmt): targets = [expr()]
class Dict(expr): keys = values = [expr()]
class DictComp(expr): key = value = expr(); generators = [comprehension()]
class Div(operator): pass
class Ellipsis(slice): pass  # 2
class Eq(cmpop): pass
class ExceptHandler(excepthandler): type = expr(); name = ''; body = [stmt()]
class Exec(stmt): body = [stmt()]; globals = locals = None  # 2
class Expr(stmt): value = expr()
class Expression(mod): body = [stmt()]  # 2
class Expression(mod): body = expr()  # 3
class ExtSlice(slice): dims = None  # 2
class FloorDiv(operator): pass
class For(stmt): target = iter = expr(); body = orelse = [stmt()]  # 2
class For(stmt): target = iter = expr(); body = orelse = [stmt()]; type_comment = ''  # 3
class FormattedValue(expr): value = format_spec = expr(); conversion = 0  # 3
class FunctionDef(stmt): name = ''; args = arguments(); body = [stmt()]; decorator_list = [expr()]  # 2
class FunctionDef(stmt): name = type_comment = ''; args = arguments(); body = [stmt()]; decorator_list = [expr()]; returns = expr(); type_params = [type_param()]  # 3
class FunctionType(mod): argtypes = [expr()]; returns = expr()  # 3
class GeneratorExp(expr): elt = expr(); generators = [comprehension()]
class Global(stmt): names = ['']
class Gt(cmpop): pass
class GtE(cmpop): pass
class If(stmt): test = expr(); body = orelse = [stmt()]
class IfExp(expr): test = expr(); body = orelse = [stmt()]  # 2
class IfExp(expr): test = body = orelse = expr()  # 3
class Import(stmt): names = ['']  # 2
class Import(stmt): names = [alias()]  # 3
class ImportFrom(stmt): module = ''; names = ['']; level = 0  # 2
class ImportFrom(stmt): module = ''; names = [alias()]; level = 0  # 3
class In(cmpop): pass
class Index(slice): value = expr()  # 2
class Interactive(mod): body = [stmt()]
class Invert(unaryop): pass
class Is(cmpop): pass
class IsNot(cmpop): pass
class JoinedStr(expr): values = [expr()]  # 3
class LShift(operator): pass
class Lambda(expr): args = arguments(); body = [stmt()]  # 2
class Lambda(expr): args = arguments(); body = expr()  # 3
class List(expr): elts = [expr()]; ctx = expr_context()
class ListComp(expr): elt = expr(); generators = [comprehension()]
class Load(expr_context): pass
class Lt(cmpop): pass
class LtE(cmpop): pass
class MatMult(operator): pass  # 3
class Match(stmt): subject = expr(); cases = [match_case()]  # 3
class MatchAs(pattern): pattern = pattern(); name = ''  # 3
class MatchClass(pattern): cls = expr(); patterns = kwd_patterns = [pattern()]; kwd_attrs = ['']  # 3
class MatchMapping(pattern): keys = [expr()]; patterns = [pattern()]; rest = ''  # 3
class MatchOr(pattern): patterns = [pattern()]  # 3
class MatchSequence(pattern): patterns = [pattern()]  # 3
class MatchSingleton(pattern): value = None  # 3
class MatchStar(pattern): name = ''  # 3
class MatchValue(pattern): value = expr()  # 3
class Mod(operator): pass
class Module(mod): body = [stmt()]  # 2
class Module(mod): body = [stmt()]; type_ignores = [type_ignore()]  # 3
class Mult(operator): pass
class Name(expr): id = ''; ctx = expr_context()
class NamedExpr(expr): target = value = expr()  # 3
class Nonlocal(stmt): names = ['']  # 3
class Not(unaryop): pass
class NotEq(cmpop): pass
class NotIn(cmpop): pass
class Num(expr): n = 0  # 2
class Or(boolop): pass
class Param(expr_context): pass  # 2
class ParamSpec(type_param): name = ''; default_value = expr()  # 3
class Pass(stmt): pass
class Pow(operator): pass
class Print(stmt): dest = nl = None; values = [expr()]  # 2
class RShift(operator): pass
class Raise(stmt): type = expr(); inst = tback = None  # 2
class Raise(stmt): exc = cause = expr()  # 3
class Repr(expr): value = expr()  # 2
class Return(stmt): value = expr()
class Set(expr): elts = [expr()]
class SetComp(expr): elt = expr(); generators = [comprehension()]
class Slice(slice): lower = upper = step = expr()  # 2
class Slice(expr): lower = upper = step = expr()  # 3
class Starred(expr): value = expr(); ctx = expr_context()  # 3
class Store(expr_context): pass
class Str(expr): s = ''  # 2
class Sub(operator): pass
class Subscript(expr): value = slice = expr(); ctx = expr_context()
class Suite(mod): body = [stmt()]  # 2
class Try(stmt): body = orelse = finalbody = [stmt()]; handlers = [excepthandler()]  # 3
class TryExcept(stmt): body = orelse = [stmt()]; handlers = [excepthandler()]  # 2
class TryFinally(stmt): body = finalbody = [stmt()]  # 2
class TryStar(stmt): body = orelse = finalbody = [stmt()]; handlers = [excepthandler()]  # 3
class Tuple(expr): elts = [expr()]; ctx = expr_context()
class TypeAlias(stmt): name = value = expr(); type_params = [type_param()]  # 3
class TypeIgnore(type_ignore): lineno = 0; tag = ''  # 3
class TypeVar(type_param): name = ''; bound = default_value = expr()  # 3
class TypeVarTuple(type_param): name = ''; default_value = expr()  # 3
class UAdd(unaryop): pass
class USub(unaryop): pass
class UnaryOp(expr): op = operator(); operand = expr()  # 2
class UnaryOp(expr): op = unaryop(); operand = expr()  # 3
class While(stmt): test = expr(); body = orelse = [stmt()]
class With(stmt): context_expr = optional_vars = expr(); body = [stmt()]  # 2
class With(stmt): items = [withitem()]; body = [stmt()]; type_comment = ''  # 3
class Yield(expr): value = expr()
class YieldFrom(expr): value = expr()  # 3
class alias(_Placed): name = asname = ''
class arg(_Placed): arg = type_comment = ''; annotation = expr()  # 3
class arguments(AST): args = arguments(); vararg = kwarg = arg(); defaults = [expr()]  # 2
class arguments(AST): posonlyargs = args = kwonlyargs = [arg()]; vararg = kwarg = arg(); kw_defaults = defaults = [expr()]  # 3
class comprehension(AST): target = iter = expr(); ifs = [expr()]  # 2
class comprehension(AST): target = iter = expr(); ifs = [expr()]; is_async = 0  # 3
class keyword(_Placed): arg = ''; value = expr()
class match_case(AST): pattern = pattern(); guard = expr(); body = [stmt()]  # 3
class withitem(AST): context_expr = optional_vars = expr()  # 3
