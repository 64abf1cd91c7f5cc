# 2

def acquire_lock(): "Let no other thread import anything."
def find_module(name, path=None): "Find a module."; return (file(), '', ('', '', 0))
def get_magic(): "Return what compiled files begin with."; return ''
def get_suffixes(): "Return the endings of module files."; return [('', '', 0)]
def init_builtin(name): "Import a module that is built in."
def is_builtin(name): "Return whether a module is built in."; return 0
def is_frozen(name): "Return whether a module is a part of the program."; return True
def load_compiled(name, pathname, file=None): "Import a compiled module."
def load_dynamic(name, pathname, file=None): "Import an extension."
def load_module(name, file, pathname, description): "Import what was found."
def load_source(name, pathname, file=None): "Import a module from its text."
def lock_held(): "Return whether a thread imports something alone."; return True
def new_module(name): "Make an empty module."
def release_lock(): "Let other threads import again."
def reload(module): "Load a module again."

C_BUILTIN = C_EXTENSION = IMP_HOOK = PKG_DIRECTORY = PY_CODERESOURCE = PY_COMPILED = PY_FROZEN = PY_RESOURCE = PY_SOURCE = 0
