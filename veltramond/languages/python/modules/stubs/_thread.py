# 3

class lock:
    "Only one thread has it at a time."
    def acquire(self, blocking=True, timeout=-1): "Wait for it, and take it."; return True
    def locked(self): "Return whether somebody has it."; return True
    def release(self): "Let it go."
    def __enter__(self): return True
    def __exit__(self, *args): pass


class RLock(lock):
    "A thread may have it several times."


class _ThreadHandle:
    ident = 0
    def is_done(self): "Return whether the thread has ended."; return True
    def join(self, timeout=None): "Wait for its end."


class _local:
    "Each thread has attributes of its own here."


def allocate_lock(): "Make a lock."; return lock()
def exit(): "End the thread."
def get_ident(): "Return the number of the thread."; return 0
def get_native_id(): "Return the number that the system gave the thread."; return 0
def interrupt_main(signum=2): "Interrupt the main thread."
def stack_size(size=0): "Set the size of the stack for new threads."; return 0
def start_new_thread(function, args, kwargs={}): "Call a function in a new thread."; return 0
def start_joinable_thread(function, handle=None, daemon=True): "Call a function in a new thread that somebody waits for."; return _ThreadHandle()

TIMEOUT_MAX = 0.0
LockType = lock
error = RuntimeError
