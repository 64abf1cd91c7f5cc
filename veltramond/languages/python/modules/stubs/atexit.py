# 3

def register(func, *args, **kwargs): "Have a function called when the program ends."; return func
def unregister(func): "Do not call a function any more."
