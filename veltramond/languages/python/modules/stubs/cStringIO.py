# 2

class OutputType:
    "A text in memory that acts like a file."
    closed = True
    softspace = 0
    def close(self): "Close it."
    def flush(self): "Write what is left."
    def getvalue(self, use_pos=None): "Return all of the text."; return ''
    def isatty(self): return True
    def next(self): "Return the next line."; return ''
    def read(self, s=None): "Return the next part."; return ''
    def readline(self): "Return the next line."; return ''
    def readlines(self): "Return all lines that are left."; return ['']
    def reset(self): "Go to the start."
    def seek(self, position, mode=0): "Go to a place."
    def tell(self): "Return the place."; return 0
    def truncate(self, size=None): "Cut the text."
    def write(self, s): "Write a text."
    def writelines(self, lines): "Write several lines."


InputType = OutputType


def StringIO(s=None): "Return a text that acts like a file."; return OutputType()


