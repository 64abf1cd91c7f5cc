# 2

class PickleError(Exception): pass


class PicklingError(PickleError): "Raised for an object that cannot be written."


class UnpicklingError(PickleError): "Raised for data that cannot be read."


class Pickler:
    def __init__(self, file, protocol=0): pass
    def dump(self, obj): "Write an object."
    def clear_memo(self): "Forget what was written."


class Unpickler:
    def __init__(self, file): pass
    def load(self): "Read an object."


def dump(obj, file, protocol=0): "Write an object to a file."
def dumps(obj, protocol=0): "Return an object as bytes."; return ''
def load(file): "Read an object from a file."
def loads(string): "Read an object from bytes."

HIGHEST_PROTOCOL = 0
compatible_formats = ['']
format_version = ''
