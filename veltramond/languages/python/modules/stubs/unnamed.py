# Types that no name leads to. Nobody can import them.

class function:
    "What 'def' makes."
    __closure__ = __defaults__ = ()
    __code__ = None
    __doc__ = __module__ = __name__ = __qualname__ = ''
    __annotations__ = __dict__ = __globals__ = __kwdefaults__ = {'': None}
    __func__ = __self__ = __wrapped__ = None
    def __call__(self, *args, **kwargs): "Call the function."
    def __get__(self, instance, owner=None): "Return the method of an object."


class generator:
    "What a function with 'yield' gives."
    gi_code = gi_frame = gi_yieldfrom = None
    gi_running = gi_suspended = True
    def close(self): "End it."
    def next(self): "Return the next item."; return self[0]  # 2
    def send(self, value): "Go on with a value, and return the next item."; return self[0]
    def throw(self, value): "Go on with an exception."; return self[0]
    def __enter__(self): "What a context manager makes of it."; return self[0]
    def __iter__(self): return self
    def __next__(self): "Return the next item."; return self[0]  # 3


class module:
    "What 'import' gives."
    __doc__ = __file__ = __name__ = __package__ = ''
    __dict__ = {'': None}
    __loader__ = __spec__ = None
    __path__ = ['']
