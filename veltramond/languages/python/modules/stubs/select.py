# 2 3

class poll_object:
    def modify(self, fd, eventmask): "Wait for something else on a file."
    def poll(self, timeout=None): "Wait, and return what is ready."; return [(0, 0)]
    def register(self, fd, eventmask=None): "Wait for a file, too."
    def unregister(self, fd): "Do not wait for a file any more."


class epoll(poll_object):
    "Waits for many files."
    closed = True
    def __init__(self, sizehint=-1, flags=0): pass
    def close(self): "Close it."
    def fileno(self): "Return the file descriptor."; return 0
    def __enter__(self): return self


error = OSError


def poll(): "Return an object that waits for several files."; return poll_object()
def select(rlist, wlist, xlist, timeout=None): "Wait until one of several files is ready."; return ([*rlist], [*wlist], [*xlist])

EPOLLERR = EPOLLET = EPOLLEXCLUSIVE = EPOLLHUP = EPOLLIN = EPOLLMSG = EPOLLONESHOT = EPOLLOUT = EPOLLPRI = 0
EPOLLRDBAND = EPOLLRDHUP = EPOLLRDNORM = EPOLLWRBAND = EPOLLWRNORM = EPOLL_CLOEXEC = PIPE_BUF = POLLERR = 0
POLLHUP = POLLIN = POLLMSG = POLLNVAL = POLLOUT = POLLPRI = POLLRDBAND = POLLRDHUP = POLLRDNORM = 0
POLLWRBAND = POLLWRNORM = 0
