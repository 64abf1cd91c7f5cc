# 2

class lock:
    "Only one thread has it at a time."
    def acquire(self, blocking=True, timeout=-1): "Wait for it, and take it."; return True
    def locked(self): "Return whether somebody has it."; return True
    def release(self): "Let it go."
    def __enter__(self): return True
    def __exit__(self, *args): pass


class RLock(lock):
    "A thread may have it several times."


def allocate_lock(): "Make a lock."; return lock()
def exit(): "End the thread."
def get_ident(): "Return the number of the thread."; return 0
def interrupt_main(): "Interrupt the main thread."
def stack_size(size=0): "Set the size of the stack for new threads."; return 0
def start_new_thread(function, args, kwargs=None): "Call a function in a new thread."; return 0

LockType = lock
error = RuntimeError
