# 2 3

class chain:
    "Return the items of one after the other."
    def __init__(self, *iterables): pass
    @classmethod
    def from_iterable(cls, iterable): "Return the items of all that the iterable has."; return [*[*iterable][0]]
    def __iter__(self): return self
    def __next__(self): pass


def accumulate(iterable, func=None, *, initial=None): "Return the sums up to each item."; return [*iterable]
def batched(iterable, n, *, strict=False): "Return the items in tuples of so many."; return [(*iterable,)]
def combinations(iterable, r): "Return all ways to choose so many items."; return [(*iterable, *iterable)]
def combinations_with_replacement(iterable, r): "Return all ways to choose so many items, each as often as one likes."; return [(*iterable, *iterable)]
def compress(data, selectors): "Return the items whose selector is true."; return [*data]
def count(start=0, step=1): "Count without end."; return [0]
def cycle(iterable): "Return the items again and again."; return [*iterable]
def dropwhile(predicate, iterable): "Return the items from the first on for which a function is false."; return [*iterable]
def filterfalse(predicate, iterable): "Return the items for which a function is false."; return [*iterable]
def groupby(iterable, key=None): "Return groups of items that follow each other and have one key."; return [(None, [*iterable])]
def ifilter(predicate, iterable): "Return the items for which a function is true."; return [*iterable]  # 2
def ifilterfalse(predicate, iterable): "Return the items for which a function is false."; return [*iterable]  # 2
def imap(function, *iterables): "Return what a function makes of each item."  # 2
def islice(iterable, stop, *args): "Return some of the items."; return [*iterable]
def izip(*iterables): "Return tuples with the first items, the second items, and so on."; return [(*iterables[0], *iterables[1])]  # 2
def izip_longest(*iterables, **kwargs): "Return tuples up to the end of the longest."; return [(*iterables[0], *iterables[1])]  # 2
def pairwise(iterable): "Return each item with the next one."; return [(*iterable, *iterable)]
def permutations(iterable, r=None): "Return the items in every order."; return [(*iterable, *iterable)]
def product(*iterables, repeat=1): "Return every item with every other."; return [(*iterables[0], *iterables[1])]
def repeat(object, times=None): "Return the same again and again."; return [object]
def starmap(function, iterable): "Return what a function makes of each tuple."
def takewhile(predicate, iterable): "Return the items as long as a function is true."; return [*iterable]
def tee(iterable, n=2): "Return several iterators over the same items."; return ([*iterable], [*iterable])
def zip_longest(*iterables, fillvalue=None): "Return tuples up to the end of the longest."; return [(*iterables[0], *iterables[1])]
