# 3

class ReferenceType:
    "Refers to an object without keeping it."
    __callback__ = None
    def __init__(self, object, callback=None): pass
    def __call__(self): "Return the object, or None when it is gone."


ref = ReferenceType


class ProxyType: pass


class CallableProxyType: pass


def getweakrefcount(object): "Return how many weak references an object has."; return 0
def getweakrefs(object): "Return the weak references to an object."; return [ref()]
def proxy(object, callback=None): "Return something that acts like an object without keeping it."; return object
