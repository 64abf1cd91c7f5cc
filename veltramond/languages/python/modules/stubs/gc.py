# 2 3

def collect(generation=2): "Free what is only held by itself, and return how much that was."; return 0
def disable(): "Stop collecting."
def enable(): "Collect now and then."
def freeze(): "Leave all present objects alone from now on."
def get_count(): "Return how much has come since the last collection."; return 0, 0, 0
def get_debug(): "Return what is reported."; return 0
def get_freeze_count(): "Return how many objects are left alone."; return 0
def get_objects(generation=None): "Return all objects that are looked after."; return [None]
def get_referents(*objs): "Return what objects refer to."; return [None]
def get_referrers(*objs): "Return what refers to objects."; return [None]
def get_stats(): "Return what collections have done."; return [{'': 0}]
def get_threshold(): "Return when it collects."; return 0, 0, 0
def is_finalized(obj): "Return whether an object has been finalized."; return True
def is_tracked(obj): "Return whether an object is looked after."; return True
def isenabled(): "Return whether it collects."; return True
def set_debug(flags): "Say what is reported."
def set_threshold(threshold0, threshold1=None, threshold2=None): "Say when it collects."
def unfreeze(): "Look after all objects again."

DEBUG_COLLECTABLE = DEBUG_LEAK = DEBUG_SAVEALL = DEBUG_STATS = DEBUG_UNCOLLECTABLE = 0

callbacks = garbage = []
