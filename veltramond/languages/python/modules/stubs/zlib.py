# 2 3

class error(Exception): "Raised for data that cannot be decompressed."


class Compress:
    def compress(self, data): "Return the next compressed piece."; return b''
    def copy(self): "Return a copy that goes on alone."; return self
    def flush(self, mode=None): "Return the rest."; return b''


class Decompress:
    eof = True
    unconsumed_tail = unused_data = b''
    def copy(self): "Return a copy that goes on alone."; return self
    def decompress(self, data, max_length=0): "Return the next piece."; return b''
    def flush(self, length=None): "Return the rest."; return b''


def adler32(data, value=1): "Return a quick checksum."; return 0
def compress(data, level=-1, wbits=15): "Return the data compressed."; return b''
def compressobj(level=-1, method=8, wbits=15, memLevel=8, strategy=0, zdict=None): "Return an object that compresses data piece by piece."; return Compress()
def crc32(data, value=0): "Return a checksum of 32 bits."; return 0
def decompress(data, wbits=15, bufsize=16384): "Return what the compressed data were."; return b''
def decompressobj(wbits=15, zdict=b''): "Return an object that decompresses data piece by piece."; return Decompress()

DEFLATED = DEF_BUF_SIZE = DEF_MEM_LEVEL = MAX_WBITS = Z_BEST_COMPRESSION = Z_BEST_SPEED = Z_BLOCK = 0
Z_DEFAULT_COMPRESSION = Z_DEFAULT_STRATEGY = Z_FILTERED = Z_FINISH = Z_FIXED = Z_FULL_FLUSH = 0
Z_HUFFMAN_ONLY = Z_NO_COMPRESSION = Z_NO_FLUSH = Z_PARTIAL_FLUSH = Z_RLE = Z_SYNC_FLUSH = Z_TREES = 0

ZLIB_VERSION = ZLIB_RUNTIME_VERSION = ''
