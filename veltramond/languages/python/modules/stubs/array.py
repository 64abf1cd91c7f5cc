# 2 3

class array:
    "Numbers of one type, side by side in memory."
    itemsize = 0
    typecode = ''
    def __init__(self, typecode, initializer=None): pass
    def append(self, v): "Add an item to the end."
    def buffer_info(self): "Return the address and the number of items."; return 0, 0
    def byteswap(self): "Turn the bytes of each item around."
    def clear(self): "Remove all items."  # 3
    def count(self, v): "Return how often an item occurs."; return 0
    def extend(self, bb): "Add several items to the end."
    def frombytes(self, buffer): "Add items from bytes."  # 3
    def fromfile(self, f, n): "Add items from a file."
    def fromlist(self, list): "Add items from a list."
    def fromstring(self, string): "Add items from bytes."  # 2
    def fromunicode(self, ustr): "Add the characters of a text."
    def index(self, v, start=0, stop=None): "Return the first index of an item."; return 0
    def insert(self, i, v): "Put an item in front of an index."
    def pop(self, i=-1): "Remove an item, and return it."; return 0
    def remove(self, v): "Remove the first such item."
    def reverse(self): "Turn the order around."
    def tobytes(self): "Return all items as bytes."; return b''  # 3
    def tofile(self, f): "Write all items to a file."
    def tolist(self): "Return a list with the items."; return [0]
    def tostring(self): "Return all items as bytes."; return ''  # 2
    def tounicode(self): "Return the characters as a text."; return ''
    def __getitem__(self, key): return 0
    def __iter__(self): yield 0
    def __len__(self): return 0


ArrayType = array
typecodes = ''  # 3


