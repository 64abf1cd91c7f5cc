# 2 3

class stat_result(tuple):
    "What is known of a file."
    st_mode = st_ino = st_dev = st_nlink = st_uid = st_gid = st_size = st_blksize = st_blocks = st_rdev = 0
    st_atime = st_mtime = st_ctime = 0.0
    st_atime_ns = st_mtime_ns = st_ctime_ns = 0


class statvfs_result(tuple):
    "What is known of a file system."
    f_bsize = f_frsize = f_blocks = f_bfree = f_bavail = f_files = f_ffree = f_favail = f_flag = f_namemax = f_fsid = 0


class terminal_size(tuple):
    columns = lines = 0


class times_result(tuple):
    user = system = children_user = children_system = elapsed = 0.0


class uname_result(tuple):
    sysname = nodename = release = version = machine = ''


class waitid_result(tuple):
    si_pid = si_uid = si_signo = si_status = si_code = 0


class sched_param(tuple):
    sched_priority = 0


class DirEntry:
    "Something in a folder."
    name = path = ''
    def inode(self): "Return its number."; return 0
    def is_dir(self, *, follow_symlinks=True): "Return whether it is a folder."; return True
    def is_file(self, *, follow_symlinks=True): "Return whether it is a file."; return True
    def is_junction(self): "Return whether it is a junction."; return True
    def is_symlink(self): "Return whether it is a link."; return True
    def stat(self, *, follow_symlinks=True): "Return what is known of it."; return stat_result()


class ScandirIterator:
    def close(self): "End early."
    def __enter__(self): return self
    def __exit__(self, *args): pass
    def __iter__(self): yield DirEntry()
    def __next__(self): return DirEntry()


def abort(): "End the process at once."
def access(path, mode, *, dir_fd=None, effective_ids=False, follow_symlinks=True): "Return whether the process may do that with a file."; return True
def chdir(path): "Change the folder that the process works in."
def chmod(path, mode, *, dir_fd=None, follow_symlinks=True): "Change the rights of a file."
def chown(path, uid, gid, *, dir_fd=None, follow_symlinks=True): "Change the owner and the group of a file."
def close(fd): "Close a file descriptor."
def closerange(fd_low, fd_high): "Close several file descriptors."
def cpu_count(): "Return the number of processors."; return 0
def ctermid(): "Return the name of the terminal."; return ''
def device_encoding(fd): "Return the encoding of a terminal."; return ''
def dup(fd): "Return a copy of a file descriptor."; return 0
def dup2(fd, fd2, inheritable=True): "Copy a file descriptor to another."; return 0
def execv(path, argv): "Put another program in the place of this one."
def execve(path, argv, env): "Put another program in the place of this one, with its own environment."
def _exit(status): "End the process without any cleaning up."
def fchdir(fd): "Change the folder that the process works in."
def fchmod(fd, mode): "Change the rights of an open file."
def fchown(fd, uid, gid): "Change the owner and the group of an open file."
def fdatasync(fd): "Write an open file to disk, without what is only known of it."
def fork(): "Make a second process. It gets 0, and this one its id."; return 0
def forkpty(): "Make a second process with a terminal of its own."; return 0, 0
def fspath(path): "Return the text of a path."; return ''
def fstat(fd): "Return what is known of an open file."; return stat_result()
def fsync(fd): "Write an open file to disk."
def ftruncate(fd, length): "Cut an open file."
def get_blocking(fd): "Return whether operations on a file descriptor wait."; return True
def get_inheritable(fd): "Return whether child processes get a file descriptor."; return True
def get_terminal_size(fd=1): "Return the size of the terminal."; return terminal_size()
def getcwd(): "Return the folder that the process works in."; return ''
def getcwdb(): "Return the folder that the process works in, as bytes."; return b''
def getegid(): "Return the group that the process acts for."; return 0
def geteuid(): "Return the user that the process acts for."; return 0
def getgid(): "Return the group of the process."; return 0
def getgroups(): "Return all groups of the process."; return [0]
def getloadavg(): "Return how busy the machine was in the last 1, 5 and 15 minutes."; return 0.0, 0.0, 0.0
def getlogin(): "Return the name of the user who has logged in."; return ''
def getpgid(pid): "Return the group of a process."; return 0
def getpgrp(): "Return the group of this process."; return 0
def getpid(): "Return the id of the process."; return 0
def getppid(): "Return the id of the parent process."; return 0
def getpriority(which, who): "Return how important a process is."; return 0
def getrandom(size, flags=0): "Return random bytes."; return b''
def getsid(pid): "Return the session of a process."; return 0
def getuid(): "Return the user of the process."; return 0
def getxattr(path, attribute, *, follow_symlinks=True): "Return an attribute of a file."; return b''
def isatty(fd): "Return whether a file descriptor is a terminal."; return True
def kill(pid, signal): "Send a signal to a process."
def killpg(pgid, signal): "Send a signal to a group of processes."
def lchown(path, uid, gid): "Change the owner and the group of a link itself."
def link(src, dst, *, src_dir_fd=None, dst_dir_fd=None, follow_symlinks=True): "Give a file another name."
def listdir(path=None): "Return the names in a folder."; return ['']
def listxattr(path=None, *, follow_symlinks=True): "Return the names of a file's attributes."; return ['']
def lockf(fd, command, length): "Lock a part of an open file."
def lseek(fd, position, whence): "Go to a place in an open file."; return 0
def lstat(path, *, dir_fd=None): "Return what is known of a file, or of a link itself."; return stat_result()
def major(device): "Return the major part of a device number."; return 0
def makedev(major, minor): "Return a device number."; return 0
def minor(device): "Return the minor part of a device number."; return 0
def mkdir(path, mode=511, *, dir_fd=None): "Make a folder."
def mkfifo(path, mode=438, *, dir_fd=None): "Make a pipe with a name."
def mknod(path, mode=384, device=0, *, dir_fd=None): "Make a file of any kind."
def nice(increment): "Make the process less important."; return 0
def open(path, flags, mode=511, *, dir_fd=None): "Open a file, and return its descriptor."; return 0
def openpty(): "Open a new terminal."; return 0, 0
def pipe(): "Make a pipe, and return both ends."; return 0, 0
def pipe2(flags): "Make a pipe, and return both ends."; return 0, 0
def posix_spawn(path, argv, env, **kwargs): "Start a program."; return 0
def posix_spawnp(path, argv, env, **kwargs): "Start a program, wherever it is found."; return 0
def pread(fd, length, offset): "Read from a place in a file."; return b''
def putenv(name, value): "Set a variable of the environment."
def pwrite(fd, buffer, offset): "Write to a place in a file."; return 0
def read(fd, length): "Read from a file descriptor."; return b''
def readlink(path, *, dir_fd=None): "Return what a link leads to."; return ''
def register_at_fork(*, before=None, after_in_child=None, after_in_parent=None): "Have functions called when the process forks."
def remove(path, *, dir_fd=None): "Delete a file."
def removexattr(path, attribute, *, follow_symlinks=True): "Remove an attribute of a file."
def rename(src, dst, *, src_dir_fd=None, dst_dir_fd=None): "Give a file or a folder another name."
def replace(src, dst, *, src_dir_fd=None, dst_dir_fd=None): "Give a file another name, in the place of what had it."
def rmdir(path, *, dir_fd=None): "Delete an empty folder."
def scandir(path=None): "Return what is in a folder."; return ScandirIterator()
def sched_getaffinity(pid): "Return the processors that a process may use."; return {0}
def sched_setaffinity(pid, mask): "Say which processors a process may use."
def sched_yield(): "Let others have the processor."
def sendfile(out_fd, in_fd, offset, count): "Copy from one file descriptor to another."; return 0
def set_blocking(fd, blocking): "Say whether operations on a file descriptor wait."
def set_inheritable(fd, inheritable): "Say whether child processes get a file descriptor."
def setegid(egid): "Set the group that the process acts for."
def seteuid(euid): "Set the user that the process acts for."
def setgid(gid): "Set the group of the process."
def setgroups(groups): "Set all groups of the process."
def setpgid(pid, pgrp): "Set the group of a process."
def setpriority(which, who, priority): "Say how important a process is."
def setsid(): "Begin a new session."
def setuid(uid): "Set the user of the process."
def setxattr(path, attribute, value, flags=0, *, follow_symlinks=True): "Set an attribute of a file."
def stat(path, *, dir_fd=None, follow_symlinks=True): "Return what is known of a file."; return stat_result()
def statvfs(path): "Return what is known of a file system."; return statvfs_result()
def strerror(code): "Return the message for an error number."; return ''
def symlink(src, dst, target_is_directory=False, *, dir_fd=None): "Make a link."
def sync(): "Write everything to disk."
def sysconf(name): "Return a setting of the system."; return 0
def system(command): "Run a command in the shell."; return 0
def tcgetpgrp(fd): "Return the processes in front of a terminal."; return 0
def tcsetpgrp(fd, pgid): "Put processes in front of a terminal."
def times(): "Return the processor time that was used."; return times_result()
def truncate(path, length): "Cut a file."
def ttyname(fd): "Return the name of a terminal."; return ''
def umask(mask): "Set the rights that new files do not get."; return 0
def uname(): "Return what system this is."; return uname_result()
def unlink(path, *, dir_fd=None): "Delete a file."
def unsetenv(name): "Remove a variable from the environment."
def urandom(size): "Return random bytes that nobody can guess."; return b''
def utime(path, times=None, *, ns=None, dir_fd=None, follow_symlinks=True): "Set the times of a file."
def wait(): "Wait for any child process."; return 0, 0
def wait3(options): "Wait for any child process, and see what it has used."; return 0, 0, None
def wait4(pid, options): "Wait for a child process, and see what it has used."; return 0, 0, None
def waitpid(pid, options): "Wait for a child process."; return 0, 0
def waitstatus_to_exitcode(status): "Return the exit code from what waiting gave."; return 0
def write(fd, data): "Write to a file descriptor."; return 0
def WCOREDUMP(status): "Return whether the process left a dump."; return True
def WEXITSTATUS(status): "Return the exit code."; return 0
def WIFCONTINUED(status): "Return whether the process goes on."; return True
def WIFEXITED(status): "Return whether the process ended by itself."; return True
def WIFSIGNALED(status): "Return whether a signal ended the process."; return True
def WIFSTOPPED(status): "Return whether the process has stopped."; return True
def WSTOPSIG(status): "Return the signal that stopped the process."; return 0
def WTERMSIG(status): "Return the signal that ended the process."; return 0
def chroot(path): "Change the root of all paths."
def confstr(name): "Return a text setting of the system."; return ''
def copy_file_range(src, dst, count, offset_src=None, offset_dst=None): "Copy a part of a file to another."; return 0
def fpathconf(fd, name): "Return a limit of an open file."; return 0
def fstatvfs(fd): "Return what is known of an open file's system."; return statvfs_result()
def getgrouplist(user, group): "Return all groups of a user."; return [0]
def getresgid(): "Return all three groups of the process."; return 0, 0, 0
def getresuid(): "Return all three users of the process."; return 0, 0, 0
def initgroups(username, gid): "Take all groups of a user."
def memfd_create(name, flags=1): "Make a file in memory."; return 0
def pathconf(path, name): "Return a limit of a file."; return 0
def pidfd_open(pid, flags=0): "Return a descriptor for a process."; return 0
def posix_fadvise(fd, offset, length, advice): "Say how a file will be read."
def posix_fallocate(fd, offset, length): "Reserve room for a file."
def preadv(fd, buffers, offset, flags=0): "Read from a place in a file into several buffers."; return 0
def pwritev(fd, buffers, offset, flags=0): "Write several buffers to a place in a file."; return 0
def readv(fd, buffers): "Read into several buffers."; return 0
def sched_get_priority_max(policy): "Return the highest priority."; return 0
def sched_get_priority_min(policy): "Return the lowest priority."; return 0
def setpgrp(): "Begin a new group of processes."
def setregid(rgid, egid): "Set both groups of the process."
def setresgid(rgid, egid, sgid): "Set all three groups of the process."
def setresuid(ruid, euid, suid): "Set all three users of the process."
def setreuid(ruid, euid): "Set both users of the process."
def waitid(idtype, id, options): "Wait for a child process."; return waitid_result()
def writev(fd, buffers): "Write several buffers."; return 0

CLD_CONTINUED = CLD_DUMPED = CLD_EXITED = CLD_KILLED = CLD_STOPPED = CLD_TRAPPED = CLONE_FILES = CLONE_FS = 0
CLONE_NEWCGROUP = CLONE_NEWIPC = CLONE_NEWNET = CLONE_NEWNS = CLONE_NEWPID = CLONE_NEWTIME = CLONE_NEWUSER = 0
CLONE_NEWUTS = CLONE_SIGHAND = CLONE_SYSVSEM = CLONE_THREAD = CLONE_VM = EFD_CLOEXEC = EFD_NONBLOCK = 0
EFD_SEMAPHORE = EX_CANTCREAT = EX_CONFIG = EX_DATAERR = EX_IOERR = EX_NOHOST = EX_NOINPUT = EX_NOPERM = 0
EX_NOUSER = EX_OK = EX_OSERR = EX_OSFILE = EX_PROTOCOL = EX_SOFTWARE = EX_TEMPFAIL = EX_UNAVAILABLE = 0
EX_USAGE = F_LOCK = F_OK = F_TEST = F_TLOCK = F_ULOCK = GRND_NONBLOCK = GRND_RANDOM = MFD_ALLOW_SEALING = 0
MFD_CLOEXEC = MFD_HUGETLB = MFD_HUGE_16GB = MFD_HUGE_16MB = MFD_HUGE_1GB = MFD_HUGE_1MB = MFD_HUGE_256MB = 0
MFD_HUGE_2GB = MFD_HUGE_2MB = MFD_HUGE_32MB = MFD_HUGE_512KB = MFD_HUGE_512MB = MFD_HUGE_64KB = 0
MFD_HUGE_8MB = MFD_HUGE_MASK = MFD_HUGE_SHIFT = NGROUPS_MAX = O_ACCMODE = O_APPEND = O_ASYNC = O_CLOEXEC = 0
O_CREAT = O_DIRECT = O_DIRECTORY = O_DSYNC = O_EXCL = O_FSYNC = O_LARGEFILE = O_NDELAY = O_NOATIME = 0
O_NOCTTY = O_NOFOLLOW = O_NONBLOCK = O_PATH = O_RDONLY = O_RDWR = O_RSYNC = O_SYNC = O_TMPFILE = O_TRUNC = 0
O_WRONLY = POSIX_FADV_DONTNEED = POSIX_FADV_NOREUSE = POSIX_FADV_NORMAL = POSIX_FADV_RANDOM = 0
POSIX_FADV_SEQUENTIAL = POSIX_FADV_WILLNEED = POSIX_SPAWN_CLOSE = POSIX_SPAWN_CLOSEFROM = POSIX_SPAWN_DUP2 = 0
POSIX_SPAWN_OPEN = PRIO_PGRP = PRIO_PROCESS = PRIO_USER = P_ALL = P_PGID = P_PID = P_PIDFD = RTLD_DEEPBIND = 0
RTLD_GLOBAL = RTLD_LAZY = RTLD_LOCAL = RTLD_NODELETE = RTLD_NOLOAD = RTLD_NOW = RWF_APPEND = RWF_DSYNC = 0
RWF_HIPRI = RWF_NOWAIT = RWF_SYNC = R_OK = SCHED_BATCH = SCHED_FIFO = SCHED_IDLE = SCHED_OTHER = 0
SCHED_RESET_ON_FORK = SCHED_RR = SEEK_DATA = SEEK_HOLE = SPLICE_F_MORE = SPLICE_F_MOVE = SPLICE_F_NONBLOCK = 0
ST_APPEND = ST_MANDLOCK = ST_NOATIME = ST_NODEV = ST_NODIRATIME = ST_NOEXEC = ST_NOSUID = ST_RDONLY = 0
ST_RELATIME = ST_SYNCHRONOUS = ST_WRITE = TFD_CLOEXEC = TFD_NONBLOCK = TFD_TIMER_ABSTIME = 0
TFD_TIMER_CANCEL_ON_SET = TMP_MAX = WCONTINUED = WEXITED = WNOHANG = WNOWAIT = WSTOPPED = WUNTRACED = W_OK = 0
XATTR_CREATE = XATTR_REPLACE = XATTR_SIZE_MAX = X_OK = 0

environ = {b'': b''}
confstr_names = pathconf_names = sysconf_names = {'': 0}
error = OSError
