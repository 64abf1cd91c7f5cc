# 2 3

class Hash:
    "Makes a short fingerprint of bytes."
    block_size = digest_size = 0
    name = ''
    def copy(self): "Return a copy that goes on alone."; return self
    def digest(self): "Return the fingerprint."; return b''
    def hexdigest(self): "Return the fingerprint in hexadecimal digits."; return ''
    def update(self, data): "Add bytes."


def md5(data=b'', *, usedforsecurity=True): "Make a fingerprint with MD5."; return Hash()
def sha1(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA1."; return Hash()
def sha224(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA224."; return Hash()
def sha256(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA256."; return Hash()
def sha384(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA384."; return Hash()
def sha512(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA512."; return Hash()
def sha3_224(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA3-224."; return Hash()  # 3
def sha3_256(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA3-256."; return Hash()  # 3
def sha3_384(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA3-384."; return Hash()  # 3
def sha3_512(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHA3-512."; return Hash()  # 3
def shake_128(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHAKE-128."; return Hash()  # 3
def shake_256(data=b'', *, usedforsecurity=True): "Make a fingerprint with SHAKE-256."; return Hash()  # 3
def blake2b(data=b'', *, usedforsecurity=True): "Make a fingerprint with BLAKE2B."; return Hash()  # 3
def blake2s(data=b'', *, usedforsecurity=True): "Make a fingerprint with BLAKE2S."; return Hash()  # 3
def file_digest(fileobj, digest): "Make a fingerprint of a file."; return Hash()  # 3
def new(name, data=b''): "Make a fingerprint in a way that has a name."; return Hash()
def pbkdf2_hmac(hash_name, password, salt, iterations, dklen=None): "Make a key of a password."; return b''
def scrypt(password, *, salt, n, r, p, maxmem=0, dklen=64): "Make a key of a password that takes much memory to guess."; return b''  # 3

algorithms_available = algorithms_guaranteed = {''}
