# 3

def decode(obj, encoding='utf-8', errors='strict'): "Return the text of bytes."; return ''
def encode(obj, encoding='utf-8', errors='strict'): "Return the bytes of a text."; return b''
def lookup(encoding): "Return an encoding by its name."; return CodecInfo()
def lookup_error(name): "Return what handles a kind of error."
def register(search_function): "Have a function asked for encodings."
def register_error(errors, handler): "Have a function handle a kind of error."
def unregister(search_function): "Do not ask a function any more."
def utf_8_decode(data, errors=None, final=False): "Decode UTF-8."; return '', 0
def utf_8_encode(str, errors=None): "Encode as UTF-8."; return b'', 0
def latin_1_decode(data, errors=None): "Decode Latin-1."; return '', 0
def latin_1_encode(str, errors=None): "Encode as Latin-1."; return b'', 0
def ascii_decode(data, errors=None): "Decode ASCII."; return '', 0
def ascii_encode(str, errors=None): "Encode as ASCII."; return b'', 0
def charmap_build(map): "Make a table for an encoding."
def charmap_decode(data, errors=None, mapping=None): "Decode with a table."; return '', 0
def charmap_encode(str, errors=None, mapping=None): "Encode with a table."; return b'', 0
def utf_16_decode(data, errors=None, final=False): "Decode UTF-16."; return '', 0
def utf_16_encode(str, errors=None, byteorder=0): "Encode as UTF-16."; return b'', 0
def utf_32_decode(data, errors=None, final=False): "Decode UTF-32."; return '', 0
def utf_32_encode(str, errors=None, byteorder=0): "Encode as UTF-32."; return b'', 0
def unicode_escape_decode(data, errors=None, final=True): "Replace escapes by characters."; return '', 0
def unicode_escape_encode(str, errors=None): "Replace characters by escapes."; return b'', 0
def raw_unicode_escape_decode(data, errors=None, final=True): "Replace the escapes of raw texts by characters."; return '', 0
def raw_unicode_escape_encode(str, errors=None): "Replace characters by the escapes of raw texts."; return b'', 0
def escape_decode(data, errors=None): "Replace escapes by bytes."; return b'', 0
def escape_encode(data, errors=None): "Replace bytes by escapes."; return b'', 0
def readbuffer_encode(data, errors=None): "Return the bytes of a buffer."; return b'', 0
def utf_7_decode(data, errors=None, final=False): "Decode UTF-7."; return '', 0
def utf_7_encode(str, errors=None): "Encode as UTF-7."; return b'', 0
def utf_16_be_decode(data, errors=None, final=False): "Decode UTF-16 with the high byte first."; return '', 0
def utf_16_be_encode(str, errors=None): "Encode as UTF-16 with the high byte first."; return b'', 0
def utf_16_le_decode(data, errors=None, final=False): "Decode UTF-16 with the low byte first."; return '', 0
def utf_16_le_encode(str, errors=None): "Encode as UTF-16 with the low byte first."; return b'', 0
def utf_16_ex_decode(data, errors=None, byteorder=0, final=False): "Decode UTF-16, and return the order of the bytes."; return '', 0, 0
def utf_32_be_decode(data, errors=None, final=False): "Decode UTF-32 with the high byte first."; return '', 0
def utf_32_be_encode(str, errors=None): "Encode as UTF-32 with the high byte first."; return b'', 0
def utf_32_le_decode(data, errors=None, final=False): "Decode UTF-32 with the low byte first."; return '', 0
def utf_32_le_encode(str, errors=None): "Encode as UTF-32 with the low byte first."; return b'', 0
def utf_32_ex_decode(data, errors=None, byteorder=0, final=False): "Decode UTF-32, and return the order of the bytes."; return '', 0, 0

from codecs import CodecInfo
