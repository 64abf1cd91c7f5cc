# 3

class HKEYType:
    "An open key."
    handle = 0
    def Close(self): "Close it."
    def Detach(self): "Return the handle, and let it go."; return 0
    def __enter__(self): return self
    def __exit__(self, *args): pass


error = OSError


def CloseKey(hkey): "Close a key."
def ConnectRegistry(computer_name, key): "Open the registry of another computer."; return HKEYType()
def CreateKey(key, sub_key): "Make a key, or open it."; return HKEYType()
def CreateKeyEx(key, sub_key, reserved=0, access=0): "Make a key, or open it."; return HKEYType()
def DeleteKey(key, sub_key): "Delete a key."
def DeleteKeyEx(key, sub_key, access=0, reserved=0): "Delete a key."
def DeleteValue(key, value): "Delete a value."
def DisableReflectionKey(key): "Show a key as it is."
def EnableReflectionKey(key): "Show a key as other programs see it."
def EnumKey(key, index): "Return the name of a key in another."; return ''
def EnumValue(key, index): "Return a value by its number."; return ('', None, 0)
def ExpandEnvironmentStrings(string): "Replace variables of the environment."; return ''
def FlushKey(key): "Write a key to disk."
def LoadKey(key, sub_key, file_name): "Read keys from a file."
def OpenKey(key, sub_key, reserved=0, access=0): "Open a key."; return HKEYType()
def OpenKeyEx(key, sub_key, reserved=0, access=0): "Open a key."; return HKEYType()
def QueryInfoKey(key): "Return how much is in a key."; return (0, 0, 0)
def QueryReflectionKey(key): "Return whether a key is shown as it is."; return True
def QueryValue(key, sub_key): "Return the value of a key."; return ''
def QueryValueEx(key, value_name): "Return a value with its type."; return (None, 0)
def SaveKey(key, file_name): "Write a key to a file."
def SetValue(key, sub_key, type, value): "Set the value of a key."
def SetValueEx(key, value_name, reserved, type, value): "Set a value."

HKEY_CLASSES_ROOT = HKEY_CURRENT_CONFIG = HKEY_CURRENT_USER = HKEY_DYN_DATA = HKEY_LOCAL_MACHINE = HKEY_USERS = 0
KEY_ALL_ACCESS = KEY_CREATE_LINK = KEY_CREATE_SUB_KEY = KEY_ENUMERATE_SUB_KEYS = KEY_EXECUTE = KEY_NOTIFY = 0
KEY_QUERY_VALUE = KEY_READ = KEY_SET_VALUE = KEY_WOW64_32KEY = KEY_WOW64_64KEY = KEY_WRITE = 0
REG_BINARY = REG_DWORD = REG_EXPAND_SZ = REG_LINK = REG_MULTI_SZ = REG_NONE = REG_QWORD = REG_SZ = 0
