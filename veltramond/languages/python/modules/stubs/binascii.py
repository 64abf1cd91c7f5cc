# 2 3

class Error(ValueError): "Raised for data that cannot be decoded."


class Incomplete(Exception): "Raised for data that end too early."


def a2b_base64(data, *, strict_mode=False): "Decode Base64."; return b''
def a2b_hex(hexstr): "Return the bytes of hexadecimal digits."; return b''
def a2b_qp(data, header=False): "Decode quoted-printable text."; return b''
def a2b_uu(data): "Decode a line of uuencoded text."; return b''
def b2a_base64(data, *, newline=True): "Encode as Base64."; return b''
def b2a_hex(data, sep=None, bytes_per_sep=1): "Return hexadecimal digits."; return b''
def b2a_qp(data, quotetabs=False, istext=True, header=False): "Encode as quoted-printable text."; return b''
def b2a_uu(data, *, backtick=False): "Encode a line as uuencoded text."; return b''
def crc32(data, crc=0): "Return a checksum of 32 bits."; return 0
def crc_hqx(data, crc): "Return a checksum of 16 bits."; return 0
def hexlify(data, sep=None, bytes_per_sep=1): "Return hexadecimal digits."; return b''
def unhexlify(hexstr): "Return the bytes of hexadecimal digits."; return b''
