# 2 3

def dump(value, file, version=4, *, allow_code=True): "Write a value to a file."
def dumps(value, version=4, *, allow_code=True): "Return a value as bytes."; return b''
def load(file, *, allow_code=True): "Read a value from a file."
def loads(bytes, *, allow_code=True): "Read a value from bytes."

version = 0
