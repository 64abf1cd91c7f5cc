# 2 3

class error(Exception): "Raised for data that do not fit."


class Struct:
    "A format that is used more than once."
    format = ''
    size = 0
    def __init__(self, format): pass
    def iter_unpack(self, buffer): "Read values from bytes again and again."; return [()]
    def pack(self, *values): "Return values as bytes."; return b''
    def pack_into(self, buffer, offset, *values): "Write values into a buffer."
    def unpack(self, buffer): "Read values from bytes."; return ()
    def unpack_from(self, buffer, offset=0): "Read values from a place in a buffer."; return ()


def calcsize(format): "Return the size of what a format describes."; return 0
def iter_unpack(format, buffer): "Read values from bytes again and again."; return [()]
def pack(format, *values): "Return values as bytes."; return b''
def pack_into(format, buffer, offset, *values): "Write values into a buffer."
def unpack(format, buffer): "Read values from bytes."; return ()
def unpack_from(format, buffer, offset=0): "Read values from a place in a buffer."; return ()
def _clearcache(): "Forget the formats that were used."
