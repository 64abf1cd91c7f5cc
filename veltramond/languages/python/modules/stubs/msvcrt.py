# 2 3

def get_osfhandle(fd): "Return the handle of a file descriptor."; return 0
def getch(): "Read a key, and show nothing."; return b''
def getche(): "Read a key, and show it."; return b''
def getwch(): "Read a character, and show nothing."; return ''
def getwche(): "Read a character, and show it."; return ''
def heapmin(): "Give free memory back."
def kbhit(): "Return whether a key waits to be read."; return True
def locking(fd, mode, nbytes): "Lock a part of a file."
def open_osfhandle(handle, flags): "Return a file descriptor for a handle."; return 0
def putch(char): "Show a byte."
def putwch(unicode_char): "Show a character."
def setmode(fd, mode): "Say whether line ends are changed."; return 0
def ungetch(char): "Have a byte read again."
def ungetwch(unicode_char): "Have a character read again."

LK_LOCK = LK_NBLCK = LK_NBRLCK = LK_RLCK = LK_UNLCK = 0
