# 2 3

class socket:
    "One end of a connection."
    family = proto = type = 0
    timeout = 0.0
    def __init__(self, family=-1, type=-1, proto=-1, fileno=None): pass
    def bind(self, address): "Take an address of this machine."
    def close(self): "Close it."
    def connect(self, address): "Connect to an address."
    def connect_ex(self, address): "Connect to an address, and return an error number."; return 0
    def detach(self): "Return the file descriptor, and let it go."; return 0
    def fileno(self): "Return the file descriptor."; return 0
    def getblocking(self): "Return whether operations wait."; return True
    def getpeername(self): "Return the address of the other end."; return '', 0
    def getsockname(self): "Return its own address."; return '', 0
    def getsockopt(self, level, option, buffersize=0): "Return an option."; return 0
    def gettimeout(self): "Return how long operations wait."; return 0.0
    def listen(self, backlog=None): "Let others connect."
    def recv(self, buffersize, flags=0): "Receive bytes."; return b''
    def recv_into(self, buffer, nbytes=0, flags=0): "Receive into a buffer, and return how much."; return 0
    def recvfrom(self, buffersize, flags=0): "Receive bytes, and return who sent them."; return b'', ('', 0)
    def recvfrom_into(self, buffer, nbytes=0, flags=0): "Receive into a buffer, and return who sent it."; return 0, ('', 0)
    def recvmsg(self, bufsize, ancbufsize=0, flags=0): "Receive a message."; return b'', [], 0, None
    def recvmsg_into(self, buffers, ancbufsize=0, flags=0): "Receive a message into buffers."; return 0, [], 0, None
    def send(self, data, flags=0): "Send bytes, and return how many."; return 0
    def sendall(self, data, flags=0): "Send all bytes."
    def sendmsg(self, buffers, ancdata=(), flags=0, address=None): "Send a message."; return 0
    def sendto(self, data, flags, address): "Send bytes to an address."; return 0
    def setblocking(self, flag): "Say whether operations wait."
    def setsockopt(self, level, option, value): "Set an option."
    def settimeout(self, timeout): "Say how long operations wait."
    def shutdown(self, flag): "End one direction, or both."


class error(OSError): pass


class gaierror(OSError): "Raised when a host is not known."


class herror(OSError): "Raised when an address is not known."


timeout = TimeoutError  # 3
SocketType = socket


def close(object): "Close a socket by its number."
def dup(object): "Return a copy of a socket's number."; return 0
def getaddrinfo(host, port, family=0, type=0, proto=0, flags=0): "Return the addresses of a host."; return [(0, 0, 0, '', ('', 0))]
def getdefaulttimeout(): "Return how long new sockets wait."; return 0.0
def gethostbyaddr(ip_address): "Return the names of an address."; return ('', [''], [''])
def gethostbyname(host): "Return the address of a host."; return ''
def gethostbyname_ex(host): "Return all names and addresses of a host."; return ('', [''], [''])
def gethostname(): "Return the name of this machine."; return ''
def getnameinfo(sockaddr, flags): "Return the host and the port of an address."; return ('', '')
def getprotobyname(name): "Return the number of a protocol."; return 0
def getservbyname(name, protocol=None): "Return the port of a service."; return 0
def getservbyport(port, protocol=None): "Return the service of a port."; return ''
def htonl(object): "Turn 32 bits into the order of the network."; return 0
def htons(x): "Turn 16 bits into the order of the network."; return 0
def if_indextoname(object): "Return the name of a network interface."; return ''
def if_nameindex(): "Return all network interfaces."; return [(0, '')]
def if_nametoindex(oname): "Return the number of a network interface."; return 0
def inet_aton(ip_addr): "Return the bytes of an address."; return b''
def inet_ntoa(packed_ip): "Return the text of an address."; return ''
def inet_ntop(af, packed_ip): "Return the text of an address."; return ''
def inet_pton(af, ip): "Return the bytes of an address."; return b''
def ntohl(object): "Turn 32 bits into the order of this machine."; return 0
def ntohs(x): "Turn 16 bits into the order of this machine."; return 0
def setdefaulttimeout(object): "Say how long new sockets wait."
def sethostname(name): "Set the name of this machine."
def socketpair(family=None, type=None, proto=0): "Return two sockets that are connected."; return (socket(), socket())
def CMSG_LEN(length): "Return the length of a message with so many bytes."; return 0
def CMSG_SPACE(length): "Return the room that a message needs."; return 0

AF_ALG = AF_APPLETALK = AF_ASH = AF_ATMPVC = AF_ATMSVC = AF_AX25 = AF_BRIDGE = AF_CAN = AF_DECnet = 0
AF_ECONET = AF_INET = AF_INET6 = AF_IPX = AF_IRDA = AF_KEY = AF_LLC = AF_NETBEUI = AF_NETLINK = AF_NETROM = 0
AF_PACKET = AF_PPPOX = AF_QIPCRTR = AF_RDS = AF_ROSE = AF_ROUTE = AF_SECURITY = AF_SNA = AF_TIPC = AF_UNIX = 0
AF_UNSPEC = AF_VSOCK = AF_WANPIPE = AF_X25 = AI_ADDRCONFIG = AI_ALL = AI_CANONNAME = AI_NUMERICHOST = 0
AI_NUMERICSERV = AI_PASSIVE = AI_V4MAPPED = ALG_OP_DECRYPT = ALG_OP_ENCRYPT = ALG_OP_SIGN = ALG_OP_VERIFY = 0
ALG_SET_AEAD_ASSOCLEN = ALG_SET_AEAD_AUTHSIZE = ALG_SET_IV = ALG_SET_KEY = ALG_SET_OP = ALG_SET_PUBKEY = 0
CAN_BCM = CAN_BCM_CAN_FD_FRAME = CAN_BCM_RX_ANNOUNCE_RESUME = CAN_BCM_RX_CHANGED = CAN_BCM_RX_CHECK_DLC = 0
CAN_BCM_RX_DELETE = CAN_BCM_RX_FILTER_ID = CAN_BCM_RX_NO_AUTOTIMER = CAN_BCM_RX_READ = 0
CAN_BCM_RX_RTR_FRAME = CAN_BCM_RX_SETUP = CAN_BCM_RX_STATUS = CAN_BCM_RX_TIMEOUT = CAN_BCM_SETTIMER = 0
CAN_BCM_STARTTIMER = CAN_BCM_TX_ANNOUNCE = CAN_BCM_TX_COUNTEVT = CAN_BCM_TX_CP_CAN_ID = CAN_BCM_TX_DELETE = 0
CAN_BCM_TX_EXPIRED = CAN_BCM_TX_READ = CAN_BCM_TX_RESET_MULTI_IDX = CAN_BCM_TX_SEND = CAN_BCM_TX_SETUP = 0
CAN_BCM_TX_STATUS = CAN_EFF_FLAG = CAN_EFF_MASK = CAN_ERR_FLAG = CAN_ERR_MASK = CAN_ISOTP = CAN_J1939 = 0
CAN_RAW = CAN_RAW_FD_FRAMES = CAN_RAW_FILTER = CAN_RAW_JOIN_FILTERS = CAN_RAW_LOOPBACK = 0
CAN_RAW_RECV_OWN_MSGS = CAN_RTR_FLAG = CAN_SFF_MASK = EAI_ADDRFAMILY = EAI_AGAIN = EAI_BADFLAGS = EAI_FAIL = 0
EAI_FAMILY = EAI_MEMORY = EAI_NODATA = EAI_NONAME = EAI_OVERFLOW = EAI_SERVICE = EAI_SOCKTYPE = EAI_SYSTEM = 0
ETHERTYPE_ARP = ETHERTYPE_IP = ETHERTYPE_IPV6 = ETHERTYPE_VLAN = ETH_P_ALL = INADDR_ALLHOSTS_GROUP = 0
INADDR_ANY = INADDR_BROADCAST = INADDR_LOOPBACK = INADDR_MAX_LOCAL_GROUP = INADDR_NONE = 0
INADDR_UNSPEC_GROUP = IOCTL_VM_SOCKETS_GET_LOCAL_CID = IPPORT_RESERVED = IPPORT_USERRESERVED = IPPROTO_AH = 0
IPPROTO_DSTOPTS = IPPROTO_EGP = IPPROTO_ESP = IPPROTO_FRAGMENT = IPPROTO_GRE = IPPROTO_HOPOPTS = 0
IPPROTO_ICMP = IPPROTO_ICMPV6 = IPPROTO_IDP = IPPROTO_IGMP = IPPROTO_IP = IPPROTO_IPIP = IPPROTO_IPV6 = 0
IPPROTO_MPTCP = IPPROTO_NONE = IPPROTO_PIM = IPPROTO_PUP = IPPROTO_RAW = IPPROTO_ROUTING = IPPROTO_RSVP = 0
IPPROTO_SCTP = IPPROTO_TCP = IPPROTO_TP = IPPROTO_UDP = IPPROTO_UDPLITE = IPV6_CHECKSUM = IPV6_DONTFRAG = 0
IPV6_DSTOPTS = IPV6_HOPLIMIT = IPV6_HOPOPTS = IPV6_JOIN_GROUP = IPV6_LEAVE_GROUP = IPV6_MULTICAST_HOPS = 0
IPV6_MULTICAST_IF = IPV6_MULTICAST_LOOP = IPV6_NEXTHOP = IPV6_PATHMTU = IPV6_PKTINFO = IPV6_RECVDSTOPTS = 0
IPV6_RECVHOPLIMIT = IPV6_RECVHOPOPTS = IPV6_RECVPATHMTU = IPV6_RECVPKTINFO = IPV6_RECVRTHDR = 0
IPV6_RECVTCLASS = IPV6_RTHDR = IPV6_RTHDRDSTOPTS = IPV6_RTHDR_TYPE_0 = IPV6_TCLASS = IPV6_UNICAST_HOPS = 0
IPV6_V6ONLY = IP_ADD_MEMBERSHIP = IP_ADD_SOURCE_MEMBERSHIP = IP_BIND_ADDRESS_NO_PORT = IP_BLOCK_SOURCE = 0
IP_DEFAULT_MULTICAST_LOOP = IP_DEFAULT_MULTICAST_TTL = IP_DROP_MEMBERSHIP = IP_DROP_SOURCE_MEMBERSHIP = 0
IP_HDRINCL = IP_MAX_MEMBERSHIPS = IP_MULTICAST_IF = IP_MULTICAST_LOOP = IP_MULTICAST_TTL = IP_OPTIONS = 0
IP_PKTINFO = IP_RECVOPTS = IP_RECVRETOPTS = IP_RECVTOS = IP_RETOPTS = IP_TOS = IP_TRANSPARENT = IP_TTL = 0
IP_UNBLOCK_SOURCE = J1939_EE_INFO_NONE = J1939_EE_INFO_TX_ABORT = J1939_FILTER_MAX = J1939_IDLE_ADDR = 0
J1939_MAX_UNICAST_ADDR = J1939_NLA_BYTES_ACKED = J1939_NLA_PAD = J1939_NO_ADDR = J1939_NO_NAME = 0
J1939_NO_PGN = J1939_PGN_ADDRESS_CLAIMED = J1939_PGN_ADDRESS_COMMANDED = J1939_PGN_MAX = 0
J1939_PGN_PDU1_MAX = J1939_PGN_REQUEST = MSG_CMSG_CLOEXEC = MSG_CONFIRM = MSG_CTRUNC = MSG_DONTROUTE = 0
MSG_DONTWAIT = MSG_EOR = MSG_ERRQUEUE = MSG_FASTOPEN = MSG_MORE = MSG_NOSIGNAL = MSG_OOB = MSG_PEEK = 0
MSG_TRUNC = MSG_WAITALL = NETLINK_CRYPTO = NETLINK_DNRTMSG = NETLINK_FIREWALL = NETLINK_IP6_FW = 0
NETLINK_NFLOG = NETLINK_ROUTE = NETLINK_USERSOCK = NETLINK_XFRM = NI_DGRAM = NI_IDN = NI_MAXHOST = 0
NI_MAXSERV = NI_NAMEREQD = NI_NOFQDN = NI_NUMERICHOST = NI_NUMERICSERV = PACKET_BROADCAST = 0
PACKET_FASTROUTE = PACKET_HOST = PACKET_LOOPBACK = PACKET_MULTICAST = PACKET_OTHERHOST = PACKET_OUTGOING = 0
PF_CAN = PF_PACKET = PF_RDS = SCM_CREDENTIALS = SCM_J1939_DEST_ADDR = SCM_J1939_DEST_NAME = 0
SCM_J1939_ERRQUEUE = SCM_J1939_PRIO = SCM_RIGHTS = SHUT_RD = SHUT_RDWR = SHUT_WR = SOCK_CLOEXEC = 0
SOCK_DGRAM = SOCK_NONBLOCK = SOCK_RAW = SOCK_RDM = SOCK_SEQPACKET = SOCK_STREAM = SOL_ALG = SOL_CAN_BASE = 0
SOL_CAN_RAW = SOL_IP = SOL_RDS = SOL_SOCKET = SOL_TCP = SOL_TIPC = SOL_UDP = SOMAXCONN = SO_ACCEPTCONN = 0
SO_BINDTODEVICE = SO_BINDTOIFINDEX = SO_BROADCAST = SO_DEBUG = SO_DOMAIN = SO_DONTROUTE = SO_ERROR = 0
SO_INCOMING_CPU = SO_J1939_ERRQUEUE = SO_J1939_FILTER = SO_J1939_PROMISC = SO_J1939_SEND_PRIO = 0
SO_KEEPALIVE = SO_LINGER = SO_MARK = SO_OOBINLINE = SO_PASSCRED = SO_PASSSEC = SO_PEERCRED = SO_PEERSEC = 0
SO_PRIORITY = SO_PROTOCOL = SO_RCVBUF = SO_RCVLOWAT = SO_RCVTIMEO = SO_REUSEADDR = SO_REUSEPORT = 0
SO_SNDBUF = SO_SNDLOWAT = SO_SNDTIMEO = SO_TYPE = SO_VM_SOCKETS_BUFFER_MAX_SIZE = 0
SO_VM_SOCKETS_BUFFER_MIN_SIZE = SO_VM_SOCKETS_BUFFER_SIZE = TCP_CC_INFO = TCP_CONGESTION = TCP_CORK = 0
TCP_DEFER_ACCEPT = TCP_FASTOPEN = TCP_FASTOPEN_CONNECT = TCP_FASTOPEN_KEY = TCP_FASTOPEN_NO_COOKIE = 0
TCP_INFO = TCP_INQ = TCP_KEEPCNT = TCP_KEEPIDLE = TCP_KEEPINTVL = TCP_LINGER2 = TCP_MAXSEG = TCP_MD5SIG = 0
TCP_MD5SIG_EXT = TCP_NODELAY = TCP_NOTSENT_LOWAT = TCP_QUEUE_SEQ = TCP_QUICKACK = TCP_REPAIR = 0
TCP_REPAIR_OPTIONS = TCP_REPAIR_QUEUE = TCP_REPAIR_WINDOW = TCP_SAVED_SYN = TCP_SAVE_SYN = TCP_SYNCNT = 0
TCP_THIN_DUPACK = TCP_THIN_LINEAR_TIMEOUTS = TCP_TIMESTAMP = TCP_TX_DELAY = TCP_ULP = TCP_USER_TIMEOUT = 0
TCP_WINDOW_CLAMP = TCP_ZEROCOPY_RECEIVE = TIPC_ADDR_ID = TIPC_ADDR_NAME = TIPC_ADDR_NAMESEQ = TIPC_CFG_SRV = 0
TIPC_CLUSTER_SCOPE = TIPC_CONN_TIMEOUT = TIPC_CRITICAL_IMPORTANCE = TIPC_DEST_DROPPABLE = 0
TIPC_HIGH_IMPORTANCE = TIPC_IMPORTANCE = TIPC_LOW_IMPORTANCE = TIPC_MEDIUM_IMPORTANCE = TIPC_NODE_SCOPE = 0
TIPC_PUBLISHED = TIPC_SRC_DROPPABLE = TIPC_SUBSCR_TIMEOUT = TIPC_SUB_CANCEL = TIPC_SUB_PORTS = 0
TIPC_SUB_SERVICE = TIPC_TOP_SRV = TIPC_WAIT_FOREVER = TIPC_WITHDRAWN = TIPC_ZONE_SCOPE = 0
UDPLITE_RECV_CSCOV = UDPLITE_SEND_CSCOV = VMADDR_CID_ANY = VMADDR_CID_HOST = VMADDR_PORT_ANY = 0
VM_SOCKETS_INVALID_VERSION = 0

has_ipv6 = True
