# 3

def cancel_dump_traceback_later(): "Forget about the later one."
def disable(): "Do nothing when the program crashes."
def dump_traceback(file=None, all_threads=True): "Write down where all threads are."
def dump_traceback_later(timeout, repeat=False, file=None, exit=False): "Do so after some seconds."
def enable(file=None, all_threads=True): "Write down where the program was when it crashes."
def is_enabled(): "Return whether crashes are reported."; return True
def register(signum, file=None, all_threads=True, chain=False): "Write down where the program is for each such signal."
def unregister(signum): "Do nothing for a signal any more."; return True
