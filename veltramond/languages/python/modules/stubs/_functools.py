# 3

class partial:
    "A function of which some arguments are known."
    func = None
    args = ()
    keywords = {'': None}
    def __init__(self, func, *args, **keywords): pass
    def __call__(self, *args, **keywords): pass


def cmp_to_key(mycmp): "Make a key from a function that compares."
def reduce(function, iterable, initial=None): "Apply a function to the first two items, then to the result and the next item, and so on."; return [*iterable][0]
