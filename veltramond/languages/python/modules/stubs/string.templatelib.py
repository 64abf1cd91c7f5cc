# 3

class Interpolation:
    "A value in a template."
    conversion = expression = format_spec = ''
    value = None
    def __init__(self, value, expression='', conversion=None, format_spec=''): pass


class Template:
    "A text whose values are still apart: `t''`."
    interpolations = (Interpolation(),)
    strings = ('',)
    values = ()
    def __init__(self, *args): pass
    def __add__(self, other): return self
    def __iter__(self): yield '' or Interpolation()


def convert(obj, conversion): "Convert a value as `!r`, `!s` or `!a` do."; return ''
