# 2 3

class Frame:
    f_back = Frame()
    f_builtins = f_globals = f_locals = {'': None}
    f_code = None
    f_lasti = f_lineno = 0
    def clear(self): "Forget all local variables."


class Flags(tuple):
    debug = inspect = interactive = optimize = dont_write_bytecode = no_user_site = no_site = ignore_environment = 0
    verbose = bytes_warning = quiet = hash_randomization = isolated = dev_mode = utf8_mode = safe_path = 0
    warn_default_encoding = int_max_str_digits = 0


class FloatInfo(tuple):
    max = min = epsilon = 0.0
    max_exp = max_10_exp = min_exp = min_10_exp = dig = mant_dig = radix = rounds = 0


class HashInfo(tuple):
    width = modulus = inf = nan = imag = hash_bits = seed_bits = cutoff = 0
    algorithm = ''


class IntInfo(tuple):
    bits_per_digit = sizeof_digit = default_max_str_digits = str_digits_check_threshold = 0


class ThreadInfo(tuple):
    name = lock = version = ''


class VersionInfo(tuple):
    major = minor = micro = serial = 0
    releaselevel = ''


class Implementation:
    name = cache_tag = _multiarch = ''
    version = VersionInfo()
    hexversion = 0


def addaudithook(hook): "Have a function called for each event that is audited."
def audit(event, *args): "Tell of an event."
def breakpointhook(*args, **kwargs): "Called by 'breakpoint'."
def call_tracing(func, args): "Call a function while tracing is on."; return func()
def displayhook(object): "Called for each value that somebody types in."
def exc_info(): "Return the exception that is being handled."; return (BaseException, BaseException(), None)
def exc_clear(): "Forget the exception that is being handled."  # 2
def excepthook(exctype, value, traceback): "Called for each exception that nobody handles."
def exception(): "Return the exception that is being handled."; return BaseException()
def exit(status=None): "End the program."
def getallocatedblocks(): "Return how many blocks of memory are in use."; return 0
def getdefaultencoding(): "Return the encoding of texts."; return ''
def getdlopenflags(): "Return how extensions are loaded."; return 0
def getfilesystemencodeerrors(): "Return what happens to file names that cannot be encoded."; return ''
def getfilesystemencoding(): "Return the encoding of file names."; return ''
def getprofile(): "Return the profiling function."
def getrecursionlimit(): "Return how deep calls may nest."; return 0
def getrefcount(object): "Return how many references an object has."; return 0
def getsizeof(object, default=None): "Return the size of an object in memory, in bytes."; return 0
def getswitchinterval(): "Return how long a thread runs until another may."; return 0.0
def gettrace(): "Return the tracing function."
def getcheckinterval(): "Return how often the interpreter looks for signals."; return 0  # 2
def intern(string): "Return the one copy of a text."; return string
def is_finalizing(): "Return whether the interpreter is ending."; return True
def setdlopenflags(flags): "Say how extensions are loaded."
def setprofile(function): "Set a function that measures the program."
def setrecursionlimit(limit): "Say how deep calls may nest."
def setswitchinterval(interval): "Say how long a thread runs until another may."
def settrace(function): "Set a function that follows the program."
def setcheckinterval(interval): "Say how often the interpreter looks for signals."  # 2
def unraisablehook(unraisable): "Called for each exception that cannot be raised."
def get_asyncgen_hooks(): "Return what is called for asynchronous generators."; return (None, None)
def set_asyncgen_hooks(firstiter=None, finalizer=None): "Say what is called for asynchronous generators."
def get_int_max_str_digits(): "Return how long a number in a text may be."; return 0
def set_int_max_str_digits(maxdigits): "Say how long a number in a text may be."
def get_coroutine_origin_tracking_depth(): "Return how much is remembered of where coroutines come from."; return 0
def set_coroutine_origin_tracking_depth(depth): "Say how much is remembered of where coroutines come from."
def _getframe(depth=0): "Return a frame of the stack."; return Frame()
def _current_frames(): "Return the frame of each thread."; return {0: Frame()}
def getwindowsversion(): "Return the version of Windows, where there is one."; return VersionInfo()
def getandroidapilevel(): "Return the version of Android, where there is one."; return 0

api_version = hexversion = maxsize = maxunicode = 0

argv = orig_argv = path = warnoptions = ['']
meta_path = path_hooks = []
from types import ModuleType
modules = {'': ModuleType('')}
path_importer_cache = {'': None}
abiflags = base_exec_prefix = base_prefix = byteorder = copyright = exec_prefix = executable = float_repr_style = ''
platform = platlibdir = prefix = pycache_prefix = version = ps1 = ps2 = ''
builtin_module_names = ('',)
stdlib_module_names = frozenset([''])
dont_write_bytecode = True
flags = Flags()
float_info = FloatInfo()
hash_info = HashInfo()
int_info = IntInfo()
implementation = Implementation()
thread_info = ThreadInfo()
version_info = VersionInfo()
last_exc = last_value = BaseException()
last_traceback = last_type = tracebacklimit = None
from _io import TextIOWrapper
stdin = stdout = stderr = __stdin__ = __stdout__ = __stderr__ = TextIOWrapper()
maxint = 0  # 2
py3kwarning = True  # 2
