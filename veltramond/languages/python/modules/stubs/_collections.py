# 2 3

class deque:
    "A list that grows quickly at both ends."
    maxlen = 0
    def __init__(self, iterable=(), maxlen=None): pass
    def append(self, item): "Add an item to the right end."
    def appendleft(self, item): "Add an item to the left end."
    def clear(self): "Remove all items."
    def copy(self): "Return a copy."; return self
    def count(self, value): "Return how often an item occurs."; return 0
    def extend(self, iterable): "Add several items to the right end."
    def extendleft(self, iterable): "Add several items to the left end."
    def index(self, value, start=0, stop=None): "Return the first index of an item."; return 0
    def insert(self, index, value): "Put an item in front of an index."
    def pop(self): "Remove the right item, and return it."
    def popleft(self): "Remove the left item, and return it."
    def remove(self, value): "Remove the first such item."
    def reverse(self): "Turn the order around."
    def rotate(self, n=1): "Move items from the right end to the left one."
    def __getitem__(self, key): pass
    def __iter__(self): yield None
    def __len__(self): return 0


class defaultdict(dict):
    "A dictionary that makes the values of new keys."
    default_factory = None
    def __init__(self, default_factory=None, *args, **kwargs): pass
    def __missing__(self, key): "Make the value of a new key."


class OrderedDict(dict):
    "A dictionary whose order can be changed."
    def move_to_end(self, key, last=True): "Move a key to one of the ends."
    def popitem(self, last=True): "Remove a key, and return it with its value."; return None, None


class _NamedTuple(tuple):
    _field_defaults = {'': None}
    _fields = ('',)
    @classmethod
    def _make(cls, iterable): "Make one of the items."; return cls()
    def _asdict(self): "Return the names with their values."; return {'': None}
    def _replace(self, **kwargs): "Return a copy with other values."; return self
