# 2

def abs(a): "Return the absolute value."; return a
def add(a, b): "Return a + b."; return a
def and_(a, b): "Return a & b."; return a
def concat(a, b): "Return one sequence after the other."; return a
def contains(a, b): "Return whether b is in a."; return True
def countOf(a, b): "Return how often b occurs in a."; return 0
def delitem(a, b): "Remove an item."
def div(a, b): "Return a / b."; return a
def eq(a, b): "Return a == b."; return True
def floordiv(a, b): "Return a // b."; return a
def ge(a, b): "Return a >= b."; return True
def getitem(a, b): "Return an item."; return a[b]
def gt(a, b): "Return a > b."; return True
def iadd(a, b): "Do a += b."; return a
def index(a): "Return a number as an index."; return 0
def indexOf(a, b): "Return the first index of b."; return 0
def inv(a): "Return ~a."; return a
def invert(a): "Return ~a."; return a
def isub(a, b): "Do a -= b."; return a
def is_(a, b): "Return a is b."; return True
def is_not(a, b): "Return a is not b."; return True
def le(a, b): "Return a <= b."; return True
def lshift(a, b): "Return a << b."; return a
def lt(a, b): "Return a < b."; return True
def mod(a, b): "Return a % b."; return a
def mul(a, b): "Return a * b."; return a
def ne(a, b): "Return a != b."; return True
def neg(a): "Return -a."; return a
def not_(a): "Return not a."; return True
def or_(a, b): "Return the bits that one of them has."; return a
def pos(a): "Return +a."; return a
def pow(a, b): "Return a to the power b."; return a
def rshift(a, b): "Return a >> b."; return a
def setitem(a, b, c): "Set an item."
def sub(a, b): "Return a - b."; return a
def truediv(a, b): "Return a / b."; return 0.0
def truth(a): "Return whether a is true."; return True
def xor(a, b): "Return a ^ b."; return a
def attrgetter(attr, *args): "Return a function that gets attributes."
def itemgetter(item, *args): "Return a function that gets items."
def methodcaller(name, *args): "Return a function that calls a method."
