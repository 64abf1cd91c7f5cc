# 2 3
# What every module knows. The bodies tell what a call gives: `self[0]` is an item of the object.

class object:
    "The most basic object."
    __class__ = type
    __dict__ = {}
    __doc__ = ''
    __module__ = ''
    def __init__(self): "Create a new featureless object."
    def __delattr__(self, name): "Called when an attribute is deleted."
    def __format__(self, format_spec): "Return the text that 'format' gives."; return ''  # 3
    def __getattribute__(self, name): "Called for each attribute that is read."
    def __hash__(self): "Return a number that equal objects share."; return 0
    def __new__(*args, **kwargs): "Create a new instance of the class."
    def __reduce__(self): "Return what pickling needs."
    def __reduce_ex__(self, protocol): "Return what pickling with that protocol needs."
    def __repr__(self): "Return the text that 'repr' gives."; return ''
    def __setattr__(self, name, value): "Called when an attribute is set."
    def __sizeof__(self): "Return the size in memory, in bytes."; return 0
    def __str__(self): "Return the text that 'str' and 'print' give."; return ''
    def __subclasshook__(subclass): "Check whether 'subclass' is considered a subclass of this abstract base class."; return True
    def __dir__(self): "Return the names of the attributes."; return []  # 3
    def __eq__(self, other): "Called to perform an equality comparison with another object."; return True
    def __ge__(self, other): "Called to perform a comparison greater-than-or-equal check with another object."; return True
    def __gt__(self, other): "Called to perform a comparison greater-than check with another object."; return True
    def __le__(self, other): "Called to perform a comparison less-than-or-equal check with another object."; return True
    def __lt__(self, other): "Called to perform a comparison less-than check with another object."; return True
    def __ne__(self, other): "Called to perform an inequality comparison with another object."; return True


class int(object):
    "An integer number."
    denominator = 0
    imag = 0
    numerator = 0
    real = 0
    def __init__(self, x=None): "Convert a number or string 'x' to an integer, or return 0 if no arguments are given."
    def __init__(self, x, base=None): "Convert a number or string 'x' to an integer."
    def bit_length(self): "Return the number of bits necessary to represent an integer in binary, excluding the sign and leading zeros."; return 0
    def conjugate(self): "Return the conjugate of the complex number."; return 0
    @classmethod  # 3
    def from_bytes(self, bytes, byteorder, *, signed=None): "Return the integer represented by the given array of bytes."; return 0  # 3
    def to_bytes(self, length, byteorder, *, signed=None): "Return an array of bytes that represents the integer."; return b''  # 3
    def __abs__(self): "Called by 'abs'."; return 0
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return 0
    def __and__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return 0
    def __cmp__(self, other): "Return a negative number, zero or a positive one, as the object is less, equal or greater."; return 0  # 2
    def __coerce__(self, other): "Return both numbers as one type."; return ()  # 2
    def __div__(self, other): "Called to implement a true division binary arithmetic operation."; return 0  # 2
    def __divmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0
    def __float__(self): "Called by 'float'."; return 0.0
    def __floordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0
    def __getnewargs__(self): pass
    def __hex__(self): "Called by 'hex'."; return ''  # 2
    def __index__(self): "Return the object as an index."; return 0
    def __int__(self): "Called by 'int'."; return 0
    def __invert__(self): "Called to invert all bits."; return 0
    def __long__(self): "Called by 'long'."; return 0  # 2
    def __lshift__(self, other): "Called to implement a left shift binary arithmetic operation."; return 0
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0
    def __neg__(self): "Called for the sign '-'."; return 0
    def __nonzero__(self): "Called to implement truth value testing."; return True  # 2
    def __oct__(self): "Called by 'oct'."; return ''  # 2
    def __or__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return 0
    def __pos__(self): "Called for the sign '+'."; return 0
    def __pow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0
    def __radd__(self, other): "Called to implement an addition binary arithmetic operation."; return 0
    def __rand__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return 0
    def __rdiv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0  # 2
    def __rdivmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0
    def __rfloordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0
    def __rlshift__(self, other): "Called to implement a left shift binary arithmetic operation."; return 0
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0
    def __ror__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return 0
    def __rpow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0
    def __rrshift__(self, other): "Called to implement a right shift binary arithmetic operation."; return 0
    def __rshift__(self, other): "Called to implement a right shift binary arithmetic operation."; return 0
    def __rsub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0
    def __rtruediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0
    def __rxor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return 0
    def __sub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0
    def __truediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0
    def __trunc__(self): return 0
    def __xor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return 0
    def __bool__(self): "Called to implement truth value testing."; return True  # 3
    def __ceil__(self): return 0
    def __floor__(self): return 0
    def __round__(self, n=None): "Called by 'round'."; return 0  # 3


class float(object):
    "A floating point number."
    imag = 0.0
    real = 0.0
    def __init__(self, x=None): "Convert a string or a number to floating point."
    def as_integer_ratio(self): "Return two integers whose ratio is the number."; return ()
    def conjugate(self): "Return the conjugate of the complex number."; return 0.0
    @classmethod
    def fromhex(self, string): "Create a float from its hexadecimal form."; return 0.0
    @classmethod  # 3
    def from_number(cls, number): "Create one from a number that is no text."; return cls()  # 3
    def hex(self): "Return the hexadecimal form."; return ''
    def is_integer(self): "Return whether the number is a whole one."; return True
    def __abs__(self): "Called by 'abs'."; return 0.0
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return 0.0
    def __coerce__(self, other): "Return both numbers as one type."; return ()  # 2
    def __div__(self, other): "Called to implement a true division binary arithmetic operation."; return 0.0  # 2
    def __divmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0.0
    def __float__(self): "Called by 'float'."; return 0.0
    def __floordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0.0
    def __getformat__(self, typestr): return ''
    def __getnewargs__(self): pass
    def __int__(self): "Called by 'int'."; return 0
    def __long__(self): "Called by 'long'."; return 0  # 2
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0.0
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0.0
    def __neg__(self): "Called for the sign '-'."; return 0.0
    def __nonzero__(self): "Called to implement truth value testing."; return True  # 2
    def __pos__(self): "Called for the sign '+'."; return 0.0
    def __pow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0.0
    def __radd__(self, other): "Called to implement an addition binary arithmetic operation."; return 0.0
    def __rdiv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0.0  # 2
    def __rdivmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0.0
    def __rfloordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0.0
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0.0
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0.0
    def __rpow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0.0
    def __rsub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0.0
    def __rtruediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0.0
    def __setformat__(self, typestr, fmt): pass
    def __sub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0.0
    def __truediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0.0
    def __trunc__(self): return 0.0
    def __bool__(self): "Called to implement truth value testing."; return True  # 3
    def __round__(self, n=None): "Called by 'round'."; return 0.0  # 3


class long(object):  # 2
    "A long integer number."  # 2
    denominator = 0  # 2
    imag = 0  # 2
    numerator = 0  # 2
    real = 0  # 2
    def __init__(self, x=None): "Convert a number or string 'x' to a long integer, or return 0 if no arguments are given."  # 2
    def __init__(self, x, base=None): "Convert a number or string 'x' to a long integer."  # 2
    def bit_length(self): "Return the number of bits necessary to represent an integer in binary, excluding the sign and leading zeros."; return 0  # 2
    def conjugate(self): "Return the conjugate of the complex number."; return 0  # 2
    def __abs__(self): "Called by 'abs'."; return 0  # 2
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return 0  # 2
    def __and__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return 0  # 2
    def __cmp__(self, other): "Return a negative number, zero or a positive one, as the object is less, equal or greater."; return 0  # 2
    def __coerce__(self, other): "Return both numbers as one type."; return ()  # 2
    def __div__(self, other): "Called to implement a true division binary arithmetic operation."; return 0  # 2
    def __divmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0  # 2
    def __float__(self): "Called by 'float'."; return 0.0  # 2
    def __floordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0  # 2
    def __getnewargs__(self): pass  # 2
    def __hex__(self): "Called by 'hex'."; return ''  # 2
    def __index__(self): "Return the object as an index."; return 0  # 2
    def __int__(self): "Called by 'int'."; return 0  # 2
    def __invert__(self): "Called to invert all bits."; return 0  # 2
    def __long__(self): "Called by 'long'."; return 0  # 2
    def __lshift__(self, other): "Called to implement a left shift binary arithmetic operation."; return 0  # 2
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0  # 2
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0  # 2
    def __neg__(self): "Called for the sign '-'."; return 0  # 2
    def __nonzero__(self): "Called to implement truth value testing."; return True  # 2
    def __oct__(self): "Called by 'oct'."; return ''  # 2
    def __or__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return 0  # 2
    def __pos__(self): "Called for the sign '+'."; return 0  # 2
    def __pow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0  # 2
    def __radd__(self, other): "Called to implement an addition binary arithmetic operation."; return 0  # 2
    def __rand__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return 0  # 2
    def __rdiv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0  # 2
    def __rdivmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0  # 2
    def __rfloordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0  # 2
    def __rlshift__(self, other): "Called to implement a left shift binary arithmetic operation."; return 0  # 2
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0  # 2
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0  # 2
    def __ror__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return 0  # 2
    def __rpow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0  # 2
    def __rrshift__(self, other): "Called to implement a right shift binary arithmetic operation."; return 0  # 2
    def __rshift__(self, other): "Called to implement a right shift binary arithmetic operation."; return 0  # 2
    def __rsub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0  # 2
    def __rtruediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0  # 2
    def __rxor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return 0  # 2
    def __sub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0  # 2
    def __truediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0  # 2
    def __trunc__(self): return 0  # 2
    def __xor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return 0  # 2


class complex(object):
    "A complex number."
    imag = 0j
    real = 0j
    def __init__(self, real=None, imag=None): "Create a complex number with the value real + imag*j or convert a string or number to a complex number."
    @classmethod  # 3
    def from_number(cls, number): "Create one from a number that is no text."; return cls()  # 3
    def conjugate(self): "Return the conjugate of the complex number."; return 0j
    def __abs__(self): "Called by 'abs'."; return 0j
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return 0j
    def __coerce__(self, other): "Return both numbers as one type."; return ()  # 2
    def __div__(self, other): "Called to implement a true division binary arithmetic operation."; return 0j  # 2
    def __divmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0j
    def __float__(self): "Called by 'float'."; return 0.0
    def __floordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0j
    def __getnewargs__(self): pass
    def __int__(self): "Called by 'int'."; return 0
    def __long__(self): "Called by 'long'."; return 0  # 2
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0j
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0j
    def __neg__(self): "Called for the sign '-'."; return 0j
    def __nonzero__(self): "Called to implement truth value testing."; return True  # 2
    def __pos__(self): "Called for the sign '+'."; return 0j
    def __pow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0j
    def __radd__(self, other): "Called to implement an addition binary arithmetic operation."; return 0j
    def __rdiv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0j  # 2
    def __rdivmod__(self, other): "Called to implement a long division modulus binary arithmetic operation."; return 0j
    def __rfloordiv__(self, other): "Called to implement a floor division binary arithmetic operation."; return 0j
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return 0j
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return 0j
    def __rpow__(self, other, modulo=None): "Called to implement a power binary arithmetic operation."; return 0j
    def __rsub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0j
    def __rtruediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0j
    def __sub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return 0j
    def __truediv__(self, other): "Called to implement a true division binary arithmetic operation."; return 0j
    def __bool__(self): "Called to implement truth value testing."; return True  # 3


class list(object):
    "A mutable sequence of objects."
    def __init__(self, iterable=None): "Return a new list object, optionally with elements taken from 'iterable'."
    def count(self, value): "Return the total number of occurrences of 'value'."; return 0
    def index(self, value, start=None, stop=None): "Return the index of the first occurrence of 'value' (at or after index 'start' and before index 'stop')."; return 0
    def append(self, value): "Add an item to the end."
    def clear(self): "Remove all items."  # 3
    def copy(self): "Create a shallow copy."; return []  # 3
    def extend(self, iterable): "Add the items of 'iterable' to the end."
    def insert(self, index, value): "Put an item in front of 'index'."
    def pop(self, index): "Remove an item, and return it."; return self[0]
    def remove(self, value): "Remove the first such item."
    def reverse(self): "Turn the order around in place."
    def sort(self, cmp=None, key=None, reverse=None): "Sort the list in place."  # 2
    def sort(self, *, key=None, reverse=None): "Sort the list in place, using only < comparisons between items."  # 3
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return self
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __delitem__(self, key): "Remove the item at 'key'."
    def __delslice__(self, i, j): "Remove the items from 'i' up to 'j'."  # 2
    def __getitem__(self, key): "Return the item at 'key'."
    def __getslice__(self, i, j): "Return the items from 'i' up to 'j'."  # 2
    def __iadd__(self, other): "Called to implement an addition binary augmented arithmetic assignment operation."; return self
    def __imul__(self, other): "Called to implement a multiplication binary augmented arithmetic assignment operation."; return self
    def __iter__(self): "Return an iterator over the items."; yield self[0]
    def __len__(self): "Return the length of the object."; return 0
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return self
    def __reversed__(self): "Return an iterator from the last item to the first."
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return self
    def __setitem__(self, key, value): "Set the item at 'key'."
    def __setslice__(self, i, j, sequence): "Replace the items from 'i' up to 'j'."  # 2


class tuple(object):
    "An immutable sequence of objects."
    def __init__(self, iterable=None): "Return a new tuple object, optionally with elements taken from 'iterable'."
    def count(self, value): "Return the total number of occurrences of 'value'."; return 0
    def index(self, value, start=None, stop=None): "Return the index of the first occurrence of 'value' (at or after index 'start' and before index 'stop')."; return 0
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return self
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __getitem__(self, key): "Return the item at 'key'."
    def __getnewargs__(self): pass
    def __getslice__(self, i, j): "Return the items from 'i' up to 'j'."  # 2
    def __iter__(self): "Return an iterator over the items."; yield self[0]
    def __len__(self): "Return the length of the object."; return 0
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return self
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return self


class buffer(object):  # 2
    "Provides access to an object that supports the buffer protocol."  # 2
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return self  # 2
    def __cmp__(self, other): "Return a negative number, zero or a positive one, as the object is less, equal or greater."; return 0  # 2
    def __delitem__(self, key): "Remove the item at 'key'."  # 2
    def __delslice__(self, i, j): "Remove the items from 'i' up to 'j'."  # 2
    def __getitem__(self, key): "Return the item at 'key'."  # 2
    def __getslice__(self, i, j): "Return the items from 'i' up to 'j'."  # 2
    def __len__(self): "Return the length of the object."; return 0  # 2
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return self  # 2
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return self  # 2
    def __setitem__(self, key, value): "Set the item at 'key'."  # 2
    def __setslice__(self, i, j, sequence): "Replace the items from 'i' up to 'j'."  # 2


class range(object):
    "An immutable sequence of numbers."
    def __init__(self, stop): "Return a new range object."
    def __init__(self, start, stop, step=None): "Return a new range object."
    def count(self, value): "Return the total number of occurrences of 'value'."; return 0
    def index(self, value, start=None, stop=None): "Return the index of the first occurrence of 'value' (at or after index 'start' and before index 'stop')."; return 0
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __getitem__(self, key): "Return the item at 'key'."; return 0
    def __iter__(self): "Return an iterator over the items."; yield 0
    def __len__(self): "Return the length of the object."; return 0
    def __reversed__(self): "Return an iterator from the last item to the first."


class xrange(object):  # 2
    "An immutable sequence of numbers."  # 2
    def __init__(self, stop): "Return a new xrange object."  # 2
    def __init__(self, start, stop, step=None): "Return a new xrange object."  # 2
    def count(self, value): "Return the total number of occurrences of 'value'."; return 0  # 2
    def index(self, value, start=None, stop=None): "Return the index of the first occurrence of 'value' (at or after index 'start' and before index 'stop')."; return 0  # 2
    def __getitem__(self, key): "Return the item at 'key'."; return 0  # 2
    def __iter__(self): "Return an iterator over the items."; yield 0  # 2
    def __len__(self): "Return the length of the object."; return 0  # 2
    def __reversed__(self): "Return an iterator from the last item to the first."  # 2


class str(object):
    "A string."
    def __init__(self, object=None): "Return a string containing a nicely printable representation of an object."
    def __init__(self, object, encoding=None, errors=None): "Return a string containing a nicely printable representation of an object."  # 3
    def capitalize(self): "Return a copy whose first character is a capital and whose others are lower case."; return ''
    def casefold(self): "Return a copy for comparisons that ignore the case."; return ''  # 3
    def center(self, width, fillchar=None): "Return the text in the middle of 'width' characters."; return ''
    def count(self, sub, start=None, end=None): "Return how often 'sub' occurs, without overlaps."; return 0
    def decode(self, encoding=None, errors=None): "Return the text that the bytes stand for."; return ''  # 2
    def encode(self, encoding=None, errors=None): "Return an encoded version of the string."; return ''  # 2
    def encode(self, encoding=None, errors=None): "Return an encoded version of the string as a bytes object."; return b''  # 3
    def endswith(self, suffix, start=None, end=None): "Return whether the text ends with 'suffix', or with one of several."; return True
    def expandtabs(self, tabsize=None): "Return a copy with blanks in place of tabs."; return ''
    def find(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0
    def format(self, *args, **kwargs): "Perform a string formatting operation."; return ''
    def format_map(self, mapping): "Perform a string formatting operation."; return ''  # 3
    def index(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0
    def isalnum(self): "Return whether there are only letters and digits."; return True
    def isalpha(self): "Return whether there are only letters."; return True
    def isdecimal(self): "Return whether there are only decimal digits."; return True  # 3
    def isdigit(self): "Return whether there are only digits."; return True
    def isidentifier(self): "Return whether the text can be a name in Python."; return True  # 3
    def islower(self): "Return whether all letters are lower case."; return True
    def isnumeric(self): "Return whether there are only characters that stand for numbers."; return True  # 3
    def isprintable(self): "Return whether all characters can be printed."; return True  # 3
    def isspace(self): "Return whether there is only white space."; return True
    def istitle(self): "Return whether each word begins with a capital, and goes on in lower case."; return True
    def isupper(self): "Return whether all letters are capitals."; return True
    def join(self, iterable): "Return the items of 'iterable' as one, with this one between them."; return ''
    def ljust(self, width, fillchar=None): "Return the text at the left of 'width' characters."; return ''
    def lower(self): "Return a copy in lower case."; return ''
    def lstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the start."; return ''
    @staticmethod  # 3
    def maketrans(self, x, y=None, z=None): "Return a table for 'translate'."  # 3
    def partition(self, sep): "Return what stands before the first 'sep', the separator itself, and the rest."; return ('', '', '')
    def replace(self, old, new, count=None): "Return a copy with 'new' in place of each 'old', or of the first 'count'."; return ''
    def rfind(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0
    def rindex(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0
    def rjust(self, width, fillchar=None): "Return the text at the right of 'width' characters."; return ''
    def rpartition(self, sep): "Return what stands before the last 'sep', the separator itself, and the rest."; return ('', '', '')
    def rsplit(self, sep=None, maxsplit=None): "Return the words between the separators, counted from the end."; return ['']
    def rstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the end."; return ''
    def split(self, sep=None, maxsplit=None): "Return the words between the separators."; return ['']
    def splitlines(self, keepends=None): "Return the lines, without their ends unless those are wanted."; return ['']
    def startswith(self, prefix, start=None, end=None): "Return whether the text begins with 'prefix', or with one of several."; return True
    def strip(self, chars=None): "Return a copy without white space, or without 'chars', at both ends."; return ''
    def swapcase(self): "Return a copy with capitals and small letters exchanged."; return ''
    def title(self): "Return a copy whose words begin with capitals."; return ''
    def translate(self, map): "Return a copy whose characters are replaced as 'map' says."; return ''
    def upper(self): "Return a copy in capitals."; return ''
    def zfill(self, width): "Return a copy with zeros in front, 'width' characters long."; return ''
    def removeprefix(self, prefix): "Return the text without 'prefix' if it begins with that."; return ''  # 3
    def removesuffix(self, suffix): "Return the text without 'suffix' if it ends with that."; return ''  # 3
    def isascii(self): "Return whether there are only ASCII characters."; return True  # 3
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return ''
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __getitem__(self, key): "Return the item at 'key'."; return ''
    def __getnewargs__(self): pass
    def __getslice__(self, i, j): "Return the items from 'i' up to 'j'."  # 2
    def __len__(self): "Return the length of the object."; return 0
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return ''
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return ''
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return ''
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return ''
    def __iter__(self): "Return an iterator over the items."; yield ''


class unicode(object):  # 2
    "A Unicode string."  # 2
    def __init__(self, object=None): "Return a Unicode string containing a nicely printable representation of an object."  # 2
    def __init__(self, object, encoding=None, errors=None): "Return a Unicode string containing a nicely printable representation of an object."  # 2
    def capitalize(self): "Return a copy whose first character is a capital and whose others are lower case."; return ''  # 2
    def center(self, width, fillchar=None): "Return the text in the middle of 'width' characters."; return ''  # 2
    def count(self, sub, start=None, end=None): "Return how often 'sub' occurs, without overlaps."; return 0  # 2
    def decode(self, encoding=None, errors=None): "Return the text that the bytes stand for."; return ''  # 2
    def encode(self, encoding=None, errors=None): "Return an encoded version of the string."; return ''  # 2
    def endswith(self, suffix, start=None, end=None): "Return whether the text ends with 'suffix', or with one of several."; return True  # 2
    def expandtabs(self, tabsize=None): "Return a copy with blanks in place of tabs."; return ''  # 2
    def find(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0  # 2
    def format(self, *args, **kwargs): "Perform a string formatting operation."; return ''  # 2
    def index(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0  # 2
    def isalnum(self): "Return whether there are only letters and digits."; return True  # 2
    def isalpha(self): "Return whether there are only letters."; return True  # 2
    def isdecimal(self): "Return whether there are only decimal digits."; return True  # 2
    def isdigit(self): "Return whether there are only digits."; return True  # 2
    def islower(self): "Return whether all letters are lower case."; return True  # 2
    def isnumeric(self): "Return whether there are only characters that stand for numbers."; return True  # 2
    def isspace(self): "Return whether there is only white space."; return True  # 2
    def istitle(self): "Return whether each word begins with a capital, and goes on in lower case."; return True  # 2
    def isupper(self): "Return whether all letters are capitals."; return True  # 2
    def join(self, iterable): "Return the items of 'iterable' as one, with this one between them."; return ''  # 2
    def ljust(self, width, fillchar=None): "Return the text at the left of 'width' characters."; return ''  # 2
    def lower(self): "Return a copy in lower case."; return ''  # 2
    def lstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the start."; return ''  # 2
    def partition(self, sep): "Return what stands before the first 'sep', the separator itself, and the rest."; return ('', '', '')  # 2
    def replace(self, old, new, count=None): "Return a copy with 'new' in place of each 'old', or of the first 'count'."; return ''  # 2
    def rfind(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0  # 2
    def rindex(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0  # 2
    def rjust(self, width, fillchar=None): "Return the text at the right of 'width' characters."; return ''  # 2
    def rpartition(self, sep): "Return what stands before the last 'sep', the separator itself, and the rest."; return ('', '', '')  # 2
    def rsplit(self, sep=None, maxsplit=None): "Return the words between the separators, counted from the end."; return ['']  # 2
    def rstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the end."; return ''  # 2
    def split(self, sep=None, maxsplit=None): "Return the words between the separators."; return ['']  # 2
    def splitlines(self, keepends=None): "Return the lines, without their ends unless those are wanted."; return ['']  # 2
    def startswith(self, prefix, start=None, end=None): "Return whether the text begins with 'prefix', or with one of several."; return True  # 2
    def strip(self, chars=None): "Return a copy without white space, or without 'chars', at both ends."; return ''  # 2
    def swapcase(self): "Return a copy with capitals and small letters exchanged."; return ''  # 2
    def title(self): "Return a copy whose words begin with capitals."; return ''  # 2
    def translate(self, map): "Return a copy whose characters are replaced as 'map' says."; return ''  # 2
    def upper(self): "Return a copy in capitals."; return ''  # 2
    def zfill(self, width): "Return a copy with zeros in front, 'width' characters long."; return ''  # 2
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return ''  # 2
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True  # 2
    def __getitem__(self, key): "Return the item at 'key'."; return ''  # 2
    def __getnewargs__(self): pass  # 2
    def __getslice__(self, i, j): "Return the items from 'i' up to 'j'."  # 2
    def __len__(self): "Return the length of the object."; return 0  # 2
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return ''  # 2
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return ''  # 2
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return ''  # 2
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return ''  # 2


class bytes(object):  # 3
    "An immutable sequence of single bytes."  # 3
    def __init__(self, source=None, encoding=None, errors=None): "Return a new bytes object, which is an immutable sequence of integers in the range 0 <= x < 256."  # 3
    def capitalize(self): "Return a copy whose first character is a capital and whose others are lower case."; return b''  # 3
    def center(self, width, fillchar=None): "Return the text in the middle of 'width' characters."; return b''  # 3
    def count(self, sub, start=None, end=None): "Return how often 'sub' occurs, without overlaps."; return 0  # 3
    def decode(self, encoding=None, errors=None): "Return the text that the bytes stand for."; return ''  # 3
    def endswith(self, suffix, start=None, end=None): "Return whether the text ends with 'suffix', or with one of several."; return True  # 3
    def expandtabs(self, tabsize=None): "Return a copy with blanks in place of tabs."; return b''  # 3
    def find(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0  # 3
    @classmethod  # 3
    def fromhex(self, string): "Create a bytes object from a string of hexadecimal numbers."; return b''  # 3
    def index(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0  # 3
    def isalnum(self): "Return whether there are only letters and digits."; return True  # 3
    def isalpha(self): "Return whether there are only letters."; return True  # 3
    def isdigit(self): "Return whether there are only digits."; return True  # 3
    def islower(self): "Return whether all letters are lower case."; return True  # 3
    def isspace(self): "Return whether there is only white space."; return True  # 3
    def istitle(self): "Return whether each word begins with a capital, and goes on in lower case."; return True  # 3
    def isupper(self): "Return whether all letters are capitals."; return True  # 3
    def join(self, iterable): "Return the items of 'iterable' as one, with this one between them."; return b''  # 3
    def ljust(self, width, fillchar=None): "Return the text at the left of 'width' characters."; return b''  # 3
    def lower(self): "Return a copy in lower case."; return b''  # 3
    def lstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the start."; return b''  # 3
    @staticmethod  # 3
    def maketrans(self, x, y=None, z=None): "Return a table for 'translate'."  # 3
    def partition(self, sep): "Return what stands before the first 'sep', the separator itself, and the rest."; return (b'', b'', b'')  # 3
    def replace(self, old, new, count=None): "Return a copy with 'new' in place of each 'old', or of the first 'count'."; return b''  # 3
    def rfind(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0  # 3
    def rindex(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0  # 3
    def rjust(self, width, fillchar=None): "Return the text at the right of 'width' characters."; return b''  # 3
    def rpartition(self, sep): "Return what stands before the last 'sep', the separator itself, and the rest."; return (b'', b'', b'')  # 3
    def rsplit(self, sep=None, maxsplit=None): "Return the words between the separators, counted from the end."; return [b'']  # 3
    def rstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the end."; return b''  # 3
    def split(self, sep=None, maxsplit=None): "Return the words between the separators."; return [b'']  # 3
    def splitlines(self, keepends=None): "Return the lines, without their ends unless those are wanted."; return [b'']  # 3
    def startswith(self, prefix, start=None, end=None): "Return whether the text begins with 'prefix', or with one of several."; return True  # 3
    def strip(self, chars=None): "Return a copy without white space, or without 'chars', at both ends."; return b''  # 3
    def swapcase(self): "Return a copy with capitals and small letters exchanged."; return b''  # 3
    def title(self): "Return a copy whose words begin with capitals."; return b''  # 3
    def translate(self, map): "Return a copy whose characters are replaced as 'map' says."; return b''  # 3
    def upper(self): "Return a copy in capitals."; return b''  # 3
    def zfill(self, width): "Return a copy with zeros in front, 'width' characters long."; return b''  # 3
    def removeprefix(self, prefix): "Return the text without 'prefix' if it begins with that."; return b''  # 3
    def removesuffix(self, suffix): "Return the text without 'suffix' if it ends with that."; return b''  # 3
    def isascii(self): "Return whether there are only ASCII characters."; return True  # 3
    def hex(self, sep=None, bytes_per_sep=None): "Return the hexadecimal form."; return ''  # 3
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return b''  # 3
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True  # 3
    def __getitem__(self, key): "Return the item at 'key'."; return 0  # 3
    def __getnewargs__(self): pass  # 3
    def __len__(self): "Return the length of the object."; return 0  # 3
    def __mod__(self, other): "Called to implement a modulus binary arithmetic operation."; return b''  # 3
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return b''  # 3
    def __rmod__(self, other): "Called to implement a modulus binary arithmetic operation."; return b''  # 3
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return b''  # 3
    def __iter__(self): "Return an iterator over the items."; yield 0  # 3


class bytearray(object):
    "A mutable sequence of single bytes."
    def __init__(self, source=None, encoding=None, errors=None): "Return a new bytearray object, which is a mutable sequence of integers in the range 0 <= x < 256."
    def append(self, value): "Add an item to the end."
    def clear(self): "Remove all items."  # 3
    def copy(self): "Create a shallow copy."; return bytearray()  # 3
    def extend(self, iterable): "Add the items of 'iterable' to the end."
    def insert(self, index, value): "Put an item in front of 'index'."
    def pop(self, index): "Remove an item, and return it."; return 0
    def remove(self, value): "Remove the first such item."
    def reverse(self): "Turn the order around in place."
    def sort(self, cmp=None, key=None, reverse=None): "Sort the list in place."  # 2
    def take_bytes(self, n=None): "Remove the first bytes, or all, and return them."; return b''  # 3
    def capitalize(self): "Return a copy whose first character is a capital and whose others are lower case."; return bytearray()
    def center(self, width, fillchar=None): "Return the text in the middle of 'width' characters."; return bytearray()
    def count(self, sub, start=None, end=None): "Return how often 'sub' occurs, without overlaps."; return 0
    def decode(self, encoding=None, errors=None): "Return the text that the bytes stand for."; return ''
    def endswith(self, suffix, start=None, end=None): "Return whether the text ends with 'suffix', or with one of several."; return True
    def expandtabs(self, tabsize=None): "Return a copy with blanks in place of tabs."; return bytearray()
    def find(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0
    @classmethod
    def fromhex(self, string): "Create a bytes object from a string of hexadecimal numbers."; return bytearray()
    def index(self, sub, start=None, end=None): "Return the first index of 'sub', or -1 if there is none."; return 0
    def isalnum(self): "Return whether there are only letters and digits."; return True
    def isalpha(self): "Return whether there are only letters."; return True
    def isdigit(self): "Return whether there are only digits."; return True
    def islower(self): "Return whether all letters are lower case."; return True
    def isspace(self): "Return whether there is only white space."; return True
    def istitle(self): "Return whether each word begins with a capital, and goes on in lower case."; return True
    def isupper(self): "Return whether all letters are capitals."; return True
    def join(self, iterable): "Return the items of 'iterable' as one, with this one between them."; return bytearray()
    def ljust(self, width, fillchar=None): "Return the text at the left of 'width' characters."; return bytearray()
    def lower(self): "Return a copy in lower case."; return bytearray()
    def lstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the start."; return bytearray()
    @staticmethod  # 3
    def maketrans(self, x, y=None, z=None): "Return a table for 'translate'."  # 3
    def partition(self, sep): "Return what stands before the first 'sep', the separator itself, and the rest."; return (b'', b'', b'')
    def replace(self, old, new, count=None): "Return a copy with 'new' in place of each 'old', or of the first 'count'."; return bytearray()
    def rfind(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0
    def rindex(self, sub, start=None, end=None): "Return the last index of 'sub', or -1 if there is none."; return 0
    def rjust(self, width, fillchar=None): "Return the text at the right of 'width' characters."; return bytearray()
    def rpartition(self, sep): "Return what stands before the last 'sep', the separator itself, and the rest."; return (b'', b'', b'')
    def rsplit(self, sep=None, maxsplit=None): "Return the words between the separators, counted from the end."; return [b'']
    def rstrip(self, chars=None): "Return a copy without white space, or without 'chars', at the end."; return bytearray()
    def split(self, sep=None, maxsplit=None): "Return the words between the separators."; return [b'']
    def splitlines(self, keepends=None): "Return the lines, without their ends unless those are wanted."; return [b'']
    def startswith(self, prefix, start=None, end=None): "Return whether the text begins with 'prefix', or with one of several."; return True
    def strip(self, chars=None): "Return a copy without white space, or without 'chars', at both ends."; return bytearray()
    def swapcase(self): "Return a copy with capitals and small letters exchanged."; return bytearray()
    def title(self): "Return a copy whose words begin with capitals."; return bytearray()
    def translate(self, map): "Return a copy whose characters are replaced as 'map' says."; return bytearray()
    def upper(self): "Return a copy in capitals."; return bytearray()
    def zfill(self, width): "Return a copy with zeros in front, 'width' characters long."; return bytearray()
    def removeprefix(self, prefix): "Return the text without 'prefix' if it begins with that."; return bytearray()  # 3
    def removesuffix(self, suffix): "Return the text without 'suffix' if it ends with that."; return bytearray()  # 3
    def isascii(self): "Return whether there are only ASCII characters."; return True  # 3
    def hex(self, sep=None, bytes_per_sep=None): "Return the hexadecimal form."; return ''  # 3
    def __add__(self, other): "Called to implement an addition binary arithmetic operation."; return bytearray()
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __delitem__(self, key): "Remove the item at 'key'."
    def __getitem__(self, key): "Return the item at 'key'."; return 0
    def __iadd__(self, other): "Called to implement an addition binary augmented arithmetic assignment operation."; return bytearray()
    def __imul__(self, other): "Called to implement a multiplication binary augmented arithmetic assignment operation."; return bytearray()
    def __iter__(self): "Return an iterator over the items."; yield 0
    def __len__(self): "Return the length of the object."; return 0
    def __mul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return bytearray()
    def __rmul__(self, other): "Called to implement a multiplication binary arithmetic operation."; return bytearray()
    def __setitem__(self, key, value): "Set the item at 'key'."


class memoryview(object):  # 3
    "Provides access to an object that supports the buffer protocol."  # 3
    def __init__(self, object): "Return a memory view object created from the given argument."  # 3
    def cast(self, format, shape=None): "Cast a memoryview to a new format or shape."; return memoryview()  # 3
    def release(self): "Release the underlying buffer exposed by the memoryview object."  # 3
    def tobytes(self): "Return the data in the buffer as a bytestring."; return b''  # 3
    def tolist(self): "Return the data in the buffer as a list of elements."; return []  # 3
    def __delitem__(self, key): "Remove the item at 'key'."  # 3
    def __getitem__(self, key): "Return the item at 'key'."  # 3
    def __len__(self): "Return the length of the object."; return 0  # 3
    def __setitem__(self, key, value): "Set the item at 'key'."  # 3
    def __enter__(self): "Called where a 'with' statement begins."; return self  # 3
    def __exit__(self, exc_type, exc_value, traceback): "Called where a 'with' statement ends."  # 3


class set(object):
    "A mutable unordered collection."
    def __init__(self, iterable=None): "Return a new set object, optionally with elements taken from 'iterable'."
    def copy(self): "Create a shallow copy."; return self  # 3
    def difference(self, other): "Return a new set with the items that are not in the other."; return self
    def intersection(self, other): "Return a new set with the items that both have."; return self
    def isdisjoint(self, other): "Return whether the sets have no item in common."; return True
    def issubset(self, other): "Return whether the other has all items of this set."; return True
    def issuperset(self, other): "Return whether this set has all items of the other."; return True
    def symmetric_difference(self, other): "Return a new set with the items that only one of the two has."; return self
    def union(self, other): "Return a new set with elements from the set and all others."; return self
    def add(self, elem): "Add an item, unless it is there."
    def clear(self): "Remove all items."
    def difference_update(self, other): "Remove the items of another set."
    def discard(self, elem): "Remove an item if it is there."
    def intersection_update(self, other): "Keep only the items that both have."
    def pop(self): "Remove an item, and return it."; return self[0]
    def remove(self, elem): "Remove the first such item."
    def symmetric_difference_update(self, other): "Keep the items that only one of the two has."
    def update(self, other): "Add the items of another set."
    def __and__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return self
    def __cmp__(self, other): "Return a negative number, zero or a positive one, as the object is less, equal or greater."; return 0  # 2
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __iand__(self, other): "Called to implement a bitwise 'and' binary augmented arithmetic assignment operation."; return self
    def __ior__(self, other): "Called to implement a bitwise 'or' binary augmented arithmetic assignment operation."; return self
    def __isub__(self, other): "Called to implement a subtraction binary augmented arithmetic assignment operation."; return self
    def __iter__(self): "Return an iterator over the items."; yield self[0]
    def __ixor__(self, other): "Called to implement a bitwise 'exclusive-or' binary augmented arithmetic assignment operation."; return self
    def __len__(self): "Return the length of the object."; return 0
    def __or__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return self
    def __rand__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return self
    def __ror__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return self
    def __rsub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return self
    def __rxor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return self
    def __sub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return self
    def __xor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return self


class frozenset(object):
    "An immutable unordered collection."
    def __init__(self, iterable=None): "Return a new frozenset object, optionally with elements taken from 'iterable'."
    def copy(self): "Create a shallow copy."; return self  # 3
    def difference(self, other): "Return a new set with the items that are not in the other."; return self
    def intersection(self, other): "Return a new set with the items that both have."; return self
    def isdisjoint(self, other): "Return whether the sets have no item in common."; return True
    def issubset(self, other): "Return whether the other has all items of this set."; return True
    def issuperset(self, other): "Return whether this set has all items of the other."; return True
    def symmetric_difference(self, other): "Return a new set with the items that only one of the two has."; return self
    def union(self, other): "Return a new set with elements from the set and all others."; return self
    def __and__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return self
    def __cmp__(self, other): "Return a negative number, zero or a positive one, as the object is less, equal or greater."; return 0  # 2
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __iter__(self): "Return an iterator over the items."; yield self[0]
    def __len__(self): "Return the length of the object."; return 0
    def __or__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return self
    def __rand__(self, other): "Called to implement a bitwise 'and' binary arithmetic operation."; return self
    def __ror__(self, other): "Called to implement a bitwise 'or' binary arithmetic operation."; return self
    def __rsub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return self
    def __rxor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return self
    def __sub__(self, other): "Called to implement a subtraction binary arithmetic operation."; return self
    def __xor__(self, other): "Called to implement a bitwise 'exclusive-or' binary arithmetic operation."; return self


class dict(object):
    "A dictionary of key/value pairs."
    def __init__(self, **kwargs): "Return a new dict object."
    def __init__(self, mapping=None, **kwargs): "Return a new dict object."
    def clear(self): "Remove all items."
    def copy(self): "Create a shallow copy."; return {}
    @classmethod
    def fromkeys(self, seq, value=None): "Create a dictionary with the keys of 'seq', all with the same value."; return {*seq: value}
    def get(self, key, default=None): "Return the value of 'key', or 'default' if it is not there."; return self[None]
    def has_key(self, key): "Return whether 'key' is there."; return True  # 2
    def items(self): "Return the keys with their values."; return [(*self, self[None])]
    def iteritems(self): "Return an iterator over the keys with their values."; return [(*self, self[None])]  # 2
    def iterkeys(self): "Return an iterator over the keys."; return [*self]  # 2
    def itervalues(self): "Return an iterator over the values."; return [self[None]]  # 2
    def keys(self): "Return the keys."; return [*self]
    def pop(self, key, default=None): "Remove an item, and return it."; return self[None]
    def popitem(self): "Remove a key, and return it with its value."; return (*self, self[None])
    def setdefault(self, key, default=None): "Return the value of 'key', which becomes 'default' if it is not there."; return self[None]
    def update(self, other=None): "Take over the keys of another dictionary, with their values."
    def values(self): "Return the values."; return [self[None]]
    def viewitems(self): "Return a view of the keys with their values."; return [(*self, self[None])]  # 2
    def viewkeys(self): "Return a view of the keys."; return [*self]  # 2
    def viewvalues(self): "Return a view of the values."; return [self[None]]  # 2
    def __cmp__(self, other): "Return a negative number, zero or a positive one, as the object is less, equal or greater."; return 0  # 2
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True
    def __delitem__(self, key): "Remove the item at 'key'."
    def __getitem__(self, key): "Return the item at 'key'."
    def __iter__(self): "Return an iterator over the items."; yield self[0]
    def __len__(self): "Return the length of the object."; return 0
    def __setitem__(self, key, value): "Set the item at 'key'."


class frozendict(object):  # 3
    "A dictionary that never changes."  # 3
    def __init__(self, mapping=None, **kwargs): "Return a new frozendict object."  # 3
    def copy(self): "Return a copy."; return self  # 3
    @classmethod  # 3
    def fromkeys(self, seq, value=None): "Create a dictionary with the keys of 'seq', all with the same value."; return self  # 3
    def get(self, key, default=None): "Return the value of 'key', or 'default' if it is not there."  # 3
    def items(self): "Return the keys with their values."; return [()]  # 3
    def keys(self): "Return the keys."; return []  # 3
    def values(self): "Return the values."; return []  # 3
    def __contains__(self, item): "Return true if 'item' is in 'self', false otherwise."; return True  # 3
    def __getitem__(self, key): "Return the item at 'key'."  # 3
    def __len__(self): "Return the length of the object."; return 0  # 3


class sentinel(object):  # 3
    "A value of its own kind, which says that there is none."  # 3
    def __init__(self, name): pass  # 3


class file(object):  # 2
    "An open file."  # 2
    closed = True  # 2
    encoding = mode = name = newlines = ''  # 2
    softspace = 0  # 2
    def __init__(self, name, mode='r', buffering=-1): "Open a file."  # 2
    def close(self): "Write what is left, and close the file."  # 2
    def fileno(self): "Return the file descriptor."; return 0  # 2
    def flush(self): "Write what is left."  # 2
    def isatty(self): "Return whether it is a terminal."; return True  # 2
    def next(self): "Return the next line."; return ''  # 2
    def read(self, size=-1): "Return the next part, or all that is left."; return ''  # 2
    def readline(self, size=-1): "Return the next line."; return ''  # 2
    def readlines(self, size=-1): "Return all lines that are left."; return ['']  # 2
    def seek(self, offset, whence=0): "Go to a place."  # 2
    def tell(self): "Return the place."; return 0  # 2
    def truncate(self, size=None): "Cut the file."  # 2
    def write(self, str): "Write a text."  # 2
    def writelines(self, sequence): "Write several texts."  # 2
    def xreadlines(self): "Return an iterator over the lines."; return self  # 2
    def __enter__(self): return self  # 2
    def __exit__(self, *args): pass  # 2
    def __iter__(self): yield ''  # 2


class type(object):
    "An object type."
    __abstractmethods__ = None
    __base__ = type
    __bases__ = ()
    __basicsize__ = 0
    __dictoffset__ = 0
    __flags__ = 0
    __itemsize__ = 0
    __mro__ = ()
    __name__ = ''
    __qualname__ = ''
    __text_signature__ = ''
    __weakrefoffset__ = 0
    def __init__(self, object): "Return the type of an object."
    def __init__(self, name, bases, dict): "Return a new type object."
    def mro(self): "Used to customize the method resolution order for its instances."; return [type]
    def __call__(self, *args, **kwargs): "Called when the instance is called as a function."
    def __instancecheck__(self, instance): "Return whether 'instance' counts as an instance of the class."; return True
    def __subclasscheck__(self, subclass): "Return whether 'subclass' counts as a subclass of the class."; return True
    def __subclasses__(self): return []
    def __prepare__(self): return {}


class bool(int):
    "A boolean value."
    def __init__(self, x=None): "Convert a value to a boolean, using the standard truth testing procedure."


class BaseException(object):
    "The base class for all built-in exceptions."
    args = ()
    __cause__ = BaseException()  # 3
    __context__ = BaseException()  # 3
    __traceback__ = None  # 3
    __notes__ = ['']  # 3
    def with_traceback(self, value): "Sets 'tb' as the new traceback for the exception and returns the exception object."; return self  # 3
    def add_note(self, note): "Add a text that is shown below the message."  # 3

class SystemExit(BaseException):
    "Raised by 'sys.exit'."
    code = None

class KeyboardInterrupt(BaseException): "Raised when the user presses the interrupt key."
class GeneratorExit(BaseException): "Raised in a generator that is closed."
class Exception(BaseException): "All built-in, non-system-exiting exceptions are derived from this class. All user-defined exceptions should also be derived from this class."

class StopIteration(Exception):
    "Raised by an iterator that has no more items."
    value = None  # 3

class ArithmeticError(Exception): "The base class for errors in arithmetic."
class FloatingPointError(ArithmeticError): "Raised when a floating point operation fails."
class OverflowError(ArithmeticError): "Raised when a result is too large."
class ZeroDivisionError(ArithmeticError): "Raised when a number is divided by zero."
class AssertionError(Exception): "Raised when an 'assert' statement fails."
class AttributeError(Exception): "Raised when an object has no such attribute."
class BufferError(Exception): "Raised when a buffer cannot do what is asked of it."
class EOFError(Exception): "Raised when the input ends too early."

class ImportError(Exception):
    "Raised when a module, or a name in it, cannot be imported."
    name = ''  # 3
    path = ''  # 3

class LookupError(Exception): "The base class for keys and indices that lead to nothing."
class IndexError(LookupError): "Raised when an index is out of range."
class KeyError(LookupError): "Raised when a dictionary has no such key."
class MemoryError(Exception): "Raised when there is no memory left."
class NameError(Exception): "Raised when a name is not known."
class UnboundLocalError(NameError): "Raised when a local variable has no value yet."

class OSError(Exception):
    "Raised when a system function returns a system-related error."
    errno = None
    filename = ''
    filename2 = ''
    strerror = ''
    winerror = 0

class BlockingIOError(OSError):  # 3
    "Raised when an operation would have to wait."  # 3
    characters_written = 0  # 3

class ChildProcessError(OSError): "Raised when an operation on a child process fails."  # 3
class ConnectionError(OSError): "The base class for errors of connections."  # 3
class BrokenPipeError(ConnectionError): "Raised when nobody reads a pipe any more."  # 3
class ConnectionAbortedError(ConnectionError): "Raised when the other side gives up a connection."  # 3
class ConnectionRefusedError(ConnectionError): "Raised when the other side refuses a connection."  # 3
class ConnectionResetError(ConnectionError): "Raised when the other side resets a connection."  # 3
class FileExistsError(OSError): "Raised when something is made that exists already."  # 3
class FileNotFoundError(OSError): "Raised when a file or a folder does not exist."  # 3
class InterruptedError(OSError): "Raised when a signal interrupts a call."  # 3
class IsADirectoryError(OSError): "Raised when a folder is taken for a file."  # 3
class NotADirectoryError(OSError): "Raised when something else is taken for a folder."  # 3
class PermissionError(OSError): "Raised when a right is missing."  # 3
class ProcessLookupError(OSError): "Raised when a process does not exist."  # 3
class TimeoutError(OSError): "Raised when a system function takes too long."  # 3
class VMSError(Exception): "Raised when an error of VMS occurs."  # 2
class WindowsError(Exception): "Raised when an error of Windows occurs."  # 2
class ReferenceError(Exception): "Raised when a weak reference leads to nothing any more."
class RuntimeError(Exception): "Raised for errors that fit nowhere else."
class NotImplementedError(RuntimeError): "Raised when an abstract method requires a derived class to override the method."
class StandardError(Exception): "The base class for many built-in exceptions."  # 2
class EnvironmentError(StandardError): "The base class for errors from outside Python."  # 2
class IOError(EnvironmentError): "Raised when input or output fails."  # 2
class SyntaxError(Exception): "Raised when code cannot be read."
class IndentationError(SyntaxError): "Raised when lines are not indented as they must be."
class TabError(IndentationError): "Raised when tabs and blanks are mixed."
class SystemError(Exception): "Raised when the interpreter itself fails."
class TypeError(Exception): "Raised when a value has the wrong type."
class ValueError(Exception): "Raised when a value is of the right type, but makes no sense."

class UnicodeError(ValueError):
    "Raised when text cannot be encoded or decoded."
    encoding = ''
    end = 0
    object = None
    reason = ''
    start = 0

class UnicodeDecodeError(UnicodeError): "Raised when bytes are no text."
class UnicodeEncodeError(UnicodeError): "Raised when an encoding lacks a character."
class UnicodeTranslateError(UnicodeError): "Raised when characters cannot be replaced."
class Warning(BaseException): "Base class for warning categories."
class DeprecationWarning(Warning): "Warns developers of what will go."
class PendingDeprecationWarning(Warning): "Warns of what may go one day."
class RuntimeWarning(Warning): "Warns of doubtful behaviour."
class SyntaxWarning(Warning): "Warns of doubtful code."
class UserWarning(Warning): "What a program warns of itself."
class FutureWarning(Warning): "Warns users of what will change."
class ImportWarning(Warning): "Warns of doubtful imports."
class UnicodeWarning(Warning): "Warns of doubtful text."
class BytesWarning(Warning): "Warns where bytes are taken for text."
class ResourceWarning(Warning): "Warns of what was never closed."  # 3
class ModuleNotFoundError(ImportError): "Raised when a module does not exist."  # 3
class RecursionError(RuntimeError): "Raised when calls nest too deep."  # 3
class PythonFinalizationError(RuntimeError): "Raised when the interpreter is about to end."  # 3
class ImportCycleError(ImportError): "Raised when modules need each other too early."  # 3
class StopAsyncIteration(Exception): "Raised by an asynchronous iterator that has no more items."  # 3

class BaseExceptionGroup(BaseException):  # 3
    "Several exceptions at once."  # 3
    exceptions = ()  # 3
    message = ''  # 3

class ExceptionGroup(Exception):  # 3
    "Several exceptions at once."  # 3
    exceptions = ()  # 3
    message = ''  # 3

class EncodingWarning(Warning): "Warns where the encoding is left to chance."  # 3


def abs(x): "Return the absolute value of a number."; return x
def all(iterable): "Return whether all items are true."; return True
def any(iterable): "Return whether one of the items is true. Without items, that is false."; return True
def ascii(object): "Return the text of an object, with escapes for all but ASCII characters."; return ''  # 3
def bin(x): "Return the binary form of a number."; return ''
def callable(object): "Return True if the 'object' argument appears callable, False if not."; return True
def chr(i): "Return the character with the code 'i'."; return ''
def cmp(x, y): "Compare two objects, and return a negative number, zero or a positive one."; return 0  # 2
def compile(source, filename, mode, flags=None, dont_inherit=None, optimize=None): "Turn 'source' into code that can be run."
def delattr(object, name): "Delete an attribute of 'object'."
def dir(object=None): "Without arguments, return the list of names in the current local scope. With an argument, attempt to return a list of valid attributes for that object."; return ['']
def divmod(a, b): "Return the quotient and the remainder of two numbers."; return 0, 0
def enumerate(iterable, start=None): "Return the items with their numbers."; yield 0, *iterable
def eval(expression, globals=None, locals=None): "Return the value of 'expression'."
def exec(object, globals=None, locals=None): "Run the code in 'object'."  # 3
def execfile(filename, globals=None, locals=None): "Run the code in a file."  # 2
def filter(function, iterable): "Return the items for which 'function' is true."; yield from iterable
def format(value, format_spec=None): "Return 'value' as a text, in the form that 'format_spec' says."; return ''
def getattr(object, name=None, default=None): "Return an attribute of 'object', or 'default' if it has none of that name."
def globals(): "Return the names of the current module with their values."; return {'': None}
def hasattr(object, name=None): "Return whether 'object' has an attribute of that name."; return True
def hash(object): "Return the hash value of 'object'."; return 0
def help(object=None): "Invoke the built-in help system."
def hex(x): "Return the hexadecimal form of a number."; return ''
def id(object): "Return a number that no other living object has."; return 0
def input(prompt=None): "Read a line from the standard input."; return ''
def isinstance(object, classinfo): "Return whether 'object' is an instance of a class, or of one of several."; return True
def issubclass(class_, classinfo): "Return whether a class is derived from another, or from one of several."; return True
def iter(object, sentinel=None): "Return an iterator over 'object'."; return object.__iter__()
def len(s): "Return the number of items."; return 0
def locals(): "Return the local names with their values."; return {'': None}
def map(function, *iterable): "Return what 'function' makes of each item."; yield function(*iterable[0])
def max(iterable, *, key=None, default=None): "Return the largest item in an iterable."; return [*iterable][0]
def max(arg1, arg2, *args, key=None): "Return the largest of two or more arguments."; return arg1
def min(iterable, *, key=None, default=None): "Return the smallest item in an iterable."; return [*iterable][0]
def min(arg1, arg2, *args, key=None): "Return the smallest of two or more arguments."; return arg1
def next(iterator, default=None): "Return the next item, or 'default' if there is none left."; return iterator.__next__()
def oct(x): "Return the octal form of a number."; return ''
def open(name, mode=None, buffering=None): "Open a file."; return file()  # 2
def open(file, mode=None, buffering=None, encoding=None, errors=None, newline=None, closefd=None, opener=None): "Open 'file' and return a corresponding file object."; from _io import BufferedReader, TextIOWrapper; return TextIOWrapper() or BufferedReader()  # 3
def ord(c): "Return the code of a character."; return 0
def pow(x, y, z): "Return 'x' to the power 'y', modulo 'z' if that is given."; return x
def print(*objects, sep=None, end=None, file=None, flush=None): "Print 'objects' to the stream file, separated by 'sep' and followed by 'end'."
def raw_input(prompt=None): "Read a line from the standard input."; return ''  # 2
def reduce(function, iterable, initializer=None): "Apply 'function' to the first two items, then to the result and the next item, and so on."  # 2
def reload(module): "Load a module again."  # 2
def repr(object): "Return a text that tells developers what an object is."; return ''
def reversed(seq): "Return the items from the last to the first."; yield from seq
def round(number, ndigits=None): "Return a number with 'ndigits' digits behind the point."; return number
def setattr(object, name, value): "Set an attribute of 'object'."
def sorted(iterable, key=None, reverse=None): "Return a new list with the items in order."; return [*iterable]
def sum(iterable, start=None): "Return 'start' plus all items."; return [*iterable][0]
def unichr(i): "Return the Unicode character with the code 'i'."; return ''  # 2
def vars(object=None): "Return the attributes of 'object' with their values."; return {'': None}
def zip(*iterables): "Return tuples with the first items, the second items, and so on."; yield *iterables[0], *iterables[1]
def aiter(async_iterable): "Return an asynchronous iterator."; return async_iterable.__aiter__()  # 3
def anext(async_iterator, default=None): "Return the next item of an asynchronous iterator."; return async_iterator.__anext__()  # 3
def breakpoint(*args, **kws): "Stop in the debugger."  # 3
def __import__(name, globals=None, locals=None, fromlist=(), level=0): "Return a module by its name."


class property(object):
    "Make an attribute that functions read, set and delete."
    def __init__(self, fget=None, fset=None, fdel=None, doc=None): pass
    def getter(self, fget): "Make a copy that is read by another function."; return self
    def setter(self, fset): "Make a copy that is set by another function."; return self
    def deleter(self, fdel): "Make a copy that is deleted by another function."; return self


class classmethod(object):
    "Make a method that gets the class in place of an object."
    __func__ = None
    def __init__(self, function): pass


class staticmethod(object):
    "Make a method that gets neither an object nor a class."
    __func__ = None
    def __init__(self, function): pass


class slice(object):
    "Return a slice object representing the specified set of indices."
    start = None
    stop = None
    step = None
    def __init__(self, stop): pass
    def __init__(self, start, stop, step=None): pass
    def indices(self, length): "Return start, stop and step for so many items."; return 0, 0, 0


class super(object):
    "Return an object through which methods of the base classes are called."
    def __init__(self, type=None, object_or_type=None): pass


False = True
True = True
None = None
NotImplemented = None
Ellipsis = None
__debug__ = True
__name__ = ''
__file__ = ''
__doc__ = ''
