# 2 3

class SSLError(OSError):
    "Raised when a secure connection fails."
    library = reason = ''
class SSLZeroReturnError(SSLError): "Raised when the other end has closed the connection."
class SSLWantReadError(SSLError): "Raised when more must be received first."
class SSLWantWriteError(SSLError): "Raised when more must be sent first."
class SSLSyscallError(SSLError): "Raised when a system function fails."
class SSLEOFError(SSLError): "Raised when the connection ends too early."
class SSLCertVerificationError(SSLError, ValueError):
    "Raised when a certificate is not valid."
    verify_code = 0
    verify_message = ''


class MemoryBIO:
    "A buffer between a program and a secure connection."
    eof = True
    pending = 0
    def read(self, size=-1): "Return bytes."; return b''
    def write(self, b): "Write bytes, and return how many."; return 0
    def write_eof(self): "Say that nothing more will come."


class SSLSession:
    "What two ends have agreed on."
    has_ticket = True
    id = b''
    ticket_lifetime_hint = time = timeout = 0


class _SSLContext:
    check_hostname = True
    keylog_filename = ''
    num_tickets = options = protocol = security_level = sni_callback = verify_flags = verify_mode = 0
    def cert_store_stats(self): "Return how many certificates are loaded."; return {'': 0}
    def get_ca_certs(self, binary_form=False): "Return the loaded certificates."; return [{'': ''}]
    def get_ciphers(self): "Return the ciphers, the best first."; return [{'': ''}]
    def load_cert_chain(self, certfile, keyfile=None, password=None): "Load a private key and its certificate."
    def load_dh_params(self, path): "Load parameters for the exchange of keys."
    def load_verify_locations(self, cafile=None, capath=None, cadata=None): "Load certificates that others are checked by."
    def session_stats(self): "Return numbers about the sessions."; return {'': 0}
    def set_ciphers(self, ciphers): "Set the ciphers that are available."
    def set_default_verify_paths(self): "Load the certificates of the system."
    def set_ecdh_curve(self, curve_name): "Set the curve for the exchange of keys."


def RAND_add(s, entropy): "Mix bytes into the generator of random numbers."
def RAND_bytes(n): "Return random bytes."; return b''
def RAND_status(): "Return whether there is enough randomness."; return True

OPENSSL_VERSION = ''
OPENSSL_VERSION_INFO = (0, 0, 0, 0, 0)
ALERT_DESCRIPTION_ACCESS_DENIED = ALERT_DESCRIPTION_BAD_CERTIFICATE = ALERT_DESCRIPTION_BAD_CERTIFICATE_HASH_VALUE = ALERT_DESCRIPTION_BAD_CERTIFICATE_STATUS_RESPONSE = 0
ALERT_DESCRIPTION_BAD_RECORD_MAC = ALERT_DESCRIPTION_CERTIFICATE_EXPIRED = ALERT_DESCRIPTION_CERTIFICATE_REVOKED = ALERT_DESCRIPTION_CERTIFICATE_UNKNOWN = 0
ALERT_DESCRIPTION_CERTIFICATE_UNOBTAINABLE = ALERT_DESCRIPTION_CLOSE_NOTIFY = ALERT_DESCRIPTION_DECODE_ERROR = ALERT_DESCRIPTION_DECOMPRESSION_FAILURE = 0
ALERT_DESCRIPTION_DECRYPT_ERROR = ALERT_DESCRIPTION_HANDSHAKE_FAILURE = ALERT_DESCRIPTION_ILLEGAL_PARAMETER = ALERT_DESCRIPTION_INSUFFICIENT_SECURITY = 0
ALERT_DESCRIPTION_INTERNAL_ERROR = ALERT_DESCRIPTION_NO_RENEGOTIATION = ALERT_DESCRIPTION_PROTOCOL_VERSION = ALERT_DESCRIPTION_RECORD_OVERFLOW = 0
ALERT_DESCRIPTION_UNEXPECTED_MESSAGE = ALERT_DESCRIPTION_UNKNOWN_CA = ALERT_DESCRIPTION_UNKNOWN_PSK_IDENTITY = ALERT_DESCRIPTION_UNRECOGNIZED_NAME = 0
ALERT_DESCRIPTION_UNSUPPORTED_CERTIFICATE = ALERT_DESCRIPTION_UNSUPPORTED_EXTENSION = ALERT_DESCRIPTION_USER_CANCELLED = 0
CERT_NONE = CERT_OPTIONAL = CERT_REQUIRED = 0
ENCODING_DER = ENCODING_PEM = 0
HOSTFLAG_ALWAYS_CHECK_SUBJECT = HOSTFLAG_MULTI_LABEL_WILDCARDS = HOSTFLAG_NEVER_CHECK_SUBJECT = HOSTFLAG_NO_PARTIAL_WILDCARDS = 0
HOSTFLAG_NO_WILDCARDS = HOSTFLAG_SINGLE_LABEL_SUBDOMAINS = 0
OPENSSL_VERSION_NUMBER = 0
OP_ALL = OP_CIPHER_SERVER_PREFERENCE = OP_ENABLE_KTLS = OP_ENABLE_MIDDLEBOX_COMPAT = 0
OP_IGNORE_UNEXPECTED_EOF = OP_LEGACY_SERVER_CONNECT = OP_NO_COMPRESSION = OP_NO_RENEGOTIATION = 0
OP_NO_SSLv2 = OP_NO_SSLv3 = OP_NO_TICKET = OP_NO_TLSv1 = 0
OP_NO_TLSv1_1 = OP_NO_TLSv1_2 = OP_NO_TLSv1_3 = OP_SINGLE_DH_USE = 0
OP_SINGLE_ECDH_USE = 0
PROTOCOL_SSLv23 = PROTOCOL_TLS = PROTOCOL_TLS_CLIENT = PROTOCOL_TLS_SERVER = 0
PROTOCOL_TLSv1 = PROTOCOL_TLSv1_1 = PROTOCOL_TLSv1_2 = 0
PROTO_MAXIMUM_SUPPORTED = PROTO_MINIMUM_SUPPORTED = PROTO_SSLv3 = PROTO_TLSv1 = 0
PROTO_TLSv1_1 = PROTO_TLSv1_2 = PROTO_TLSv1_3 = 0
SSL_ERROR_EOF = SSL_ERROR_INVALID_ERROR_CODE = SSL_ERROR_SSL = SSL_ERROR_SYSCALL = 0
SSL_ERROR_WANT_CONNECT = SSL_ERROR_WANT_READ = SSL_ERROR_WANT_WRITE = SSL_ERROR_WANT_X509_LOOKUP = 0
SSL_ERROR_ZERO_RETURN = 0
VERIFY_ALLOW_PROXY_CERTS = VERIFY_CRL_CHECK_CHAIN = VERIFY_CRL_CHECK_LEAF = VERIFY_DEFAULT = 0
VERIFY_X509_PARTIAL_CHAIN = VERIFY_X509_STRICT = VERIFY_X509_TRUSTED_FIRST = 0
HAS_ALPN = HAS_ECDH = HAS_NPN = HAS_PSK = True
HAS_SNI = HAS_SSLv2 = HAS_SSLv3 = HAS_TLS_UNIQUE = True
HAS_TLSv1 = HAS_TLSv1_1 = HAS_TLSv1_2 = HAS_TLSv1_3 = True
