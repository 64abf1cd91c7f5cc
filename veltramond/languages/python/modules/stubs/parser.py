# 2 3

class ParserError(Exception): "Raised for trees that make no sense."


class STType:
    "A tree of code."
    def compile(self, filename=None): "Make code of it."
    def isexpr(self): return True
    def issuite(self): return True
    def tolist(self, line_info=False, col_info=False): return []
    def totuple(self, line_info=False, col_info=False): return ()


def compilest(st, filename=None): "Make code of a tree."
def expr(source): "Parse an expression."; return STType()
def isexpr(st): "Return whether a tree is an expression."; return True
def issuite(st): "Return whether a tree has statements."; return True
def sequence2st(sequence): "Make a tree of lists."; return STType()
def st2list(st, line_info=False, col_info=False): "Return a tree as lists."; return []
def st2tuple(st, line_info=False, col_info=False): "Return a tree as tuples."; return ()
def suite(source): "Parse statements."; return STType()
def tuple2st(sequence): "Make a tree of tuples."; return STType()
