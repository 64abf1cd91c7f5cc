# 2 3

class UnsupportedOperation(OSError): "Raised when a file cannot do what is asked of it."


class _IOBase:
    "What all files can do."
    closed = True
    def close(self): "Write what is left, and close the file."
    def fileno(self): "Return the file descriptor."; return 0
    def flush(self): "Write what is left."
    def isatty(self): "Return whether it is a terminal."; return True
    def readable(self): "Return whether it can be read."; return True
    def seek(self, offset, whence=0): "Go to a place, and return it."; return 0
    def seekable(self): "Return whether it has places to go to."; return True
    def tell(self): "Return the place."; return 0
    def truncate(self, size=None): "Cut the file, and return its size."; return 0
    def writable(self): "Return whether it can be written."; return True
    def writelines(self, lines): "Write several lines."
    def __enter__(self): return self
    def __exit__(self, *args): pass


class _RawIOBase(_IOBase):
    def readall(self): "Return all that is left."; return b''
    def detach(self): "Return what lies below, and let it go."
    def read(self, size=-1): "Return the next part, or all that is left."; return b''
    def readline(self, size=-1): "Return the next line."; return b''
    def readlines(self, hint=-1): "Return all lines that are left."; return [b'']
    def write(self, data): "Write, and return how much."; return 0
    def __iter__(self): yield b''
    def __next__(self): "Return the next line."; return b''


class FileIO(_RawIOBase):
    "A file without a buffer."
    closefd = True
    mode = name = ''
    def __init__(self, file, mode='r', closefd=True, opener=None): pass


class _BufferedIOBase(_IOBase):
    def detach(self): "Return what lies below, and let it go."
    def read(self, size=-1): "Return the next part, or all that is left."; return b''
    def readline(self, size=-1): "Return the next line."; return b''
    def readlines(self, hint=-1): "Return all lines that are left."; return [b'']
    def write(self, data): "Write, and return how much."; return 0
    def __iter__(self): yield b''
    def __next__(self): "Return the next line."; return b''
    def read1(self, size=-1): "Return what one read gives."; return b''
    def readinto(self, buffer): "Read into a buffer, and return how much."; return 0
    def readinto1(self, buffer): "Read into a buffer at once, and return how much."; return 0


class BufferedReader(_BufferedIOBase):
    "A file of bytes that is read."
    mode = name = ''
    raw = FileIO()
    def __init__(self, raw, buffer_size=8192): pass
    def peek(self, size=0): "Return the next bytes, and stay here."; return b''


class BufferedWriter(_BufferedIOBase):
    "A file of bytes that is written."
    mode = name = ''
    raw = FileIO()
    def __init__(self, raw, buffer_size=8192): pass


class BufferedRandom(BufferedReader): "A file of bytes that is read and written."


class BufferedRWPair(BufferedReader): "Two files of bytes: one is read, the other written."


class BytesIO(_BufferedIOBase):
    "Bytes in memory that act like a file."
    def __init__(self, initial_bytes=b''): pass
    def getbuffer(self): "Return the bytes themselves."; return memoryview(b'')
    def getvalue(self): "Return all bytes."; return b''


class _TextIOBase(_IOBase):
    encoding = errors = newlines = ''
    def detach(self): "Return what lies below, and let it go."
    def read(self, size=-1): "Return the next part, or all that is left."; return ''
    def readline(self, size=-1): "Return the next line."; return ''
    def readlines(self, hint=-1): "Return all lines that are left."; return ['']
    def write(self, data): "Write, and return how much."; return 0
    def __iter__(self): yield ''
    def __next__(self): "Return the next line."; return ''


class TextIOWrapper(_TextIOBase):
    "A file of text."
    buffer = BufferedReader()
    line_buffering = write_through = True
    mode = name = ''
    def __init__(self, buffer, encoding=None, errors=None, newline=None, line_buffering=False, write_through=False): pass
    def reconfigure(self, *, encoding=None, errors=None, newline=None, line_buffering=None, write_through=None): "Change settings."


class StringIO(_TextIOBase):
    "A text in memory that acts like a file."
    line_buffering = True
    def __init__(self, initial_value='', newline='\n'): pass
    def getvalue(self): "Return all of the text."; return ''


class IncrementalNewlineDecoder:
    newlines = ''
    def __init__(self, decoder, translate, errors='strict'): pass
    def decode(self, input, final=False): "Return the text with plain line ends."; return ''
    def getstate(self): return b'', 0
    def reset(self): pass
    def setstate(self, state): pass


BlockingIOError = BlockingIOError


def open(file, mode='r', buffering=-1, encoding=None, errors=None, newline=None, closefd=True, opener=None): "Open a file."; return TextIOWrapper() or BufferedReader()
def open_code(path): "Open a file with code."; return BufferedReader()
def text_encoding(encoding, stacklevel=2): "Return the encoding to use."; return ''

DEFAULT_BUFFER_SIZE = 0
