# 2 3

class ItimerError(OSError): "Raised when a timer fails."


class struct_siginfo(tuple):
    si_signo = si_code = si_errno = si_pid = si_uid = si_status = si_band = 0


def alarm(seconds): "Have a signal sent after some seconds."; return 0
def default_int_handler(signalnum, frame): "Raise KeyboardInterrupt."
def getitimer(which): "Return what is left of a timer."; return 0.0, 0.0
def getsignal(signalnum): "Return what handles a signal."
def pause(): "Wait for a signal."
def pthread_kill(thread_id, signalnum): "Send a signal to a thread."
def pthread_sigmask(how, mask): "Say which signals wait."; return {0}
def raise_signal(signalnum): "Send a signal to this process."
def set_wakeup_fd(fd, *, warn_on_full_buffer=True): "Have a byte written for each signal."; return 0
def setitimer(which, seconds, interval=0.0): "Start a timer that sends signals."; return 0.0, 0.0
def siginterrupt(signalnum, flag): "Say whether a signal interrupts system calls."
def signal(signalnum, handler): "Say what handles a signal."
def sigpending(): "Return the signals that wait."; return {0}
def sigtimedwait(sigset, timeout): "Wait for a signal for some time."; return struct_siginfo()
def sigwait(sigset): "Wait for a signal."; return 0
def sigwaitinfo(sigset): "Wait for a signal, and return what is known of it."; return struct_siginfo()
def strsignal(signalnum): "Return the description of a signal."; return ''
def valid_signals(): "Return all signals."; return {0}

ITIMER_PROF = ITIMER_REAL = ITIMER_VIRTUAL = NSIG = SIGABRT = SIGALRM = SIGBUS = SIGCHLD = SIGCLD = 0
SIGCONT = SIGFPE = SIGHUP = SIGILL = SIGINT = SIGIO = SIGIOT = SIGKILL = SIGPIPE = SIGPOLL = SIGPROF = 0
SIGPWR = SIGQUIT = SIGRTMAX = SIGRTMIN = SIGSEGV = SIGSTKFLT = SIGSTOP = SIGSYS = SIGTERM = SIGTRAP = 0
SIGTSTP = SIGTTIN = SIGTTOU = SIGURG = SIGUSR1 = SIGUSR2 = SIGVTALRM = SIGWINCH = SIGXCPU = SIGXFSZ = 0
SIG_BLOCK = SIG_DFL = SIG_IGN = SIG_SETMASK = SIG_UNBLOCK = 0

from enum import IntEnum  # 3
class Signals(IntEnum): pass  # 3
class Handlers(IntEnum): pass  # 3
class Sigmasks(IntEnum): pass  # 3
