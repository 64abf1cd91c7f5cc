# 2 3

class ZipImportError(ImportError): "Raised when an archive cannot be read."


class zipimporter:
    "Imports modules from an archive."
    archive = prefix = ''
    def __init__(self, archivepath): pass
    def find_module(self, fullname, path=None): return self  # 2
    def find_spec(self, fullname, target=None): "Return how a module is imported."  # 3
    def get_code(self, fullname): "Return the code of a module."
    def get_data(self, pathname): "Return the content of a file."; return b''
    def get_filename(self, fullname): "Return the path of a module."; return ''
    def get_source(self, fullname): "Return the text of a module."; return ''
    def is_package(self, fullname): "Return whether a module is a package."; return True
    def load_module(self, fullname): "Import a module."


