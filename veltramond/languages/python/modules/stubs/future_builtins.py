# 2

def ascii(object): "Return the text of an object, with escapes for all but ASCII characters."; return ''
def filter(function, iterable): "Return the items for which a function is true, one by one."; return [*iterable]
def hex(x): "Return the hexadecimal form of a number."; return ''
def map(function, *iterables): "Return what a function makes of each item, one by one."
def oct(x): "Return the octal form of a number."; return ''
def zip(*iterables): "Return tuples with the first items, the second items, and so on, one by one."; return [(*iterables[0], *iterables[1])]
