# 2

from builtins import *
