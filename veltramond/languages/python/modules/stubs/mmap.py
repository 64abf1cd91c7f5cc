# 2 3

class mmap:
    "A file as if it were memory."
    closed = True
    def __init__(self, fileno, length, flags=None, prot=None, access=None, offset=0): pass
    def close(self): "Close it."
    def find(self, sub, start=0, end=None): "Return the first index, or -1."; return 0
    def flush(self, offset=0, size=None): "Write changes to the file."
    def madvise(self, option, start=0, length=None): "Say how it will be read."  # 3
    def move(self, dest, src, count): "Copy a part to another place."
    def read(self, n=None): "Return the next bytes."; return b''
    def read_byte(self): "Return the next byte."; return 0
    def readline(self): "Return the next line."; return b''
    def resize(self, newsize): "Change the size."
    def rfind(self, sub, start=0, end=None): "Return the last index, or -1."; return 0
    def seek(self, pos, whence=0): "Go to a place."
    def seekable(self): return True  # 3
    def size(self): "Return the size of the file."; return 0
    def tell(self): "Return the place."; return 0
    def write(self, bytes): "Write bytes, and return how many."; return 0
    def write_byte(self, byte): "Write a byte."
    def __enter__(self): return self
    def __exit__(self, *args): pass
    def __getitem__(self, key): return 0
    def __len__(self): return 0


error = OSError


ACCESS_COPY = ACCESS_DEFAULT = ACCESS_READ = ACCESS_WRITE = ALLOCATIONGRANULARITY = MADV_DODUMP = 0
MADV_DOFORK = MADV_DONTDUMP = MADV_DONTFORK = MADV_DONTNEED = MADV_FREE = MADV_HUGEPAGE = MADV_HWPOISON = 0
MADV_MERGEABLE = MADV_NOHUGEPAGE = MADV_NORMAL = MADV_RANDOM = MADV_REMOVE = MADV_SEQUENTIAL = 0
MADV_UNMERGEABLE = MADV_WILLNEED = MAP_32BIT = MAP_ANON = MAP_ANONYMOUS = MAP_DENYWRITE = MAP_EXECUTABLE = 0
MAP_NORESERVE = MAP_POPULATE = MAP_PRIVATE = MAP_SHARED = MAP_STACK = PAGESIZE = PROT_EXEC = PROT_READ = 0
PROT_WRITE = 0
