# 3

import multiprocessing.connection as connection
import multiprocessing.context as context
import multiprocessing.managers as managers
import multiprocessing.pool as pool
import multiprocessing.process as process
import multiprocessing.queues as queues
import multiprocessing.reduction as reducer
import multiprocessing.shared_memory as shared_memory
import multiprocessing.sharedctypes as sharedctypes
import multiprocessing.synchronize as synchronize
from multiprocessing.context import AuthenticationError, BufferTooShort, Process, ProcessError, TimeoutError
from multiprocessing.process import active_children, current_process, parent_process

SUBDEBUG = SUBWARNING = 0

def Array(typecode_or_type, size_or_initializer, *, lock=True): "Return an array that processes share."; return sharedctypes.SynchronizedArray()
def Barrier(parties, action=None, timeout=None): "Return a barrier, where processes wait for each other."; return synchronize.Barrier()
def BoundedSemaphore(value=1): "Return a semaphore that is never released too often."; return synchronize.BoundedSemaphore()
def Condition(lock=None): "Return a condition, which processes wait for."; return synchronize.Condition()
def Event(): "Return an event, which processes wait for."; return synchronize.Event()
def JoinableQueue(maxsize=0): "Return a queue that knows when all is done."; return queues.JoinableQueue()
def Lock(): "Return a lock."; return synchronize.Lock()
def Manager(): "Return a manager, whose process keeps objects for others."; return managers.SyncManager()
def Pipe(duplex=True): "Return the two ends of a pipe."; return connection.Connection(), connection.Connection()
def Pool(processes=None, initializer=None, initargs=(), maxtasksperchild=None): "Return a pool of processes that do work for this one."; return pool.Pool()
def Queue(maxsize=0): "Return a queue between processes."; return queues.Queue()
def RLock(): "Return a lock that its owner can take again."; return synchronize.RLock()
def RawArray(typecode_or_type, size_or_initializer): "Return an array that processes share without a lock."; return [0]
def RawValue(typecode_or_type, *args): "Return a value that processes share without a lock."
def Semaphore(value=1): "Return a semaphore."; return synchronize.Semaphore()
def SimpleQueue(): "Return a queue that is little more than a pipe."; return queues.SimpleQueue()
def Value(typecode_or_type, *args, lock=True): "Return a value that processes share."; return sharedctypes.Synchronized()
def allow_connection_pickling(): "Let connections and sockets be sent to other processes."
def cpu_count(): "Return how many processors there are."; return 0
def freeze_support(): "Let a program that was made one file start processes."
def get_all_start_methods(): "Return the ways to start a process, the usual one first."; return ['']
def get_context(method=None): "Return these functions for one way to start a process."; return context.BaseContext()
def get_logger(): "Return the logger of this package."; import logging; return logging.getLogger()
def get_start_method(allow_none=False): "Return the way in which processes are started."; return ''
def log_to_stderr(level=None): "Log to the standard error stream."; import logging; return logging.getLogger()
def set_executable(executable): "Set the interpreter that processes start."
def set_forkserver_preload(module_names): "Set the modules that the server of processes imports first."
def set_start_method(method, force=False): "Set the way in which processes are started."
