# 2 3

import math.integer as integer  # 3

def acos(x): "Return the arc cosine in radians."; return 0.0
def acosh(x): "Return the inverse hyperbolic cosine."; return 0.0
def asin(x): "Return the arc sine in radians."; return 0.0
def asinh(x): "Return the inverse hyperbolic sine."; return 0.0
def atan(x): "Return the arc tangent in radians."; return 0.0
def atanh(x): "Return the inverse hyperbolic tangent."; return 0.0
def cos(x): "Return the cosine of an angle in radians."; return 0.0
def cosh(x): "Return the hyperbolic cosine."; return 0.0
def exp(x): "Return e to the power of a number."; return 0.0
def isclose(a, b, *, rel_tol=1e-09, abs_tol=0.0): "Return whether two numbers are nearly equal."; return True
def isfinite(x): "Return whether a number is neither infinite nor NaN."; return True
def isinf(x): "Return whether a number is infinite."; return True
def isnan(x): "Return whether a number is NaN."; return True
def log(x, base=None): "Return the logarithm, the natural one without a base."; return 0.0
def log10(x): "Return the logarithm to the base 10."; return 0.0
def sin(x): "Return the sine of an angle in radians."; return 0.0
def sinh(x): "Return the hyperbolic sine."; return 0.0
def sqrt(x): "Return the square root."; return 0.0
def tan(x): "Return the tangent of an angle in radians."; return 0.0
def tanh(x): "Return the hyperbolic tangent."; return 0.0
def atan2(y, x): "Return the angle of a point in radians."; return 0.0
def cbrt(x): "Return the cube root."; return 0.0
def ceil(x): "Return the next whole number that is not smaller."; return 0
def comb(n, k): "Return how many ways there are to choose some of several things."; return 0
def copysign(x, y): "Return a number with the sign of another."; return 0.0
def degrees(x): "Turn radians into degrees."; return 0.0
def dist(p, q): "Return the distance of two points."; return 0.0
def erf(x): "Return the error function."; return 0.0
def erfc(x): "Return what the error function lacks to 1."; return 0.0
def exp2(x): "Return 2 to the power of a number."; return 0.0
def expm1(x): "Return e to the power of a number, minus 1."; return 0.0
def fabs(x): "Return the absolute value."; return 0.0
def factorial(n): "Return the product of all whole numbers up to this one."; return 0
def floor(x): "Return the next whole number that is not larger."; return 0
def fma(x, y, z): "Return x * y + z, rounded once."; return 0.0
def fmod(x, y): "Return the remainder with the sign of the first number."; return 0.0
def frexp(x): "Return a number as a fraction and a power of 2."; return 0.0, 0
def fsum(seq): "Return an exact sum."; return 0.0
def gamma(x): "Return the gamma function."; return 0.0
def gcd(*integers): "Return the greatest common divisor."; return 0
def hypot(*coordinates): "Return the distance of a point from the origin."; return 0.0
def isqrt(n): "Return the whole part of the square root."; return 0
def lcm(*integers): "Return the least common multiple."; return 0
def ldexp(x, i): "Return x times 2 to the power i."; return 0.0
def lgamma(x): "Return the logarithm of the gamma function."; return 0.0
def log1p(x): "Return the logarithm of 1 plus a number."; return 0.0
def log2(x): "Return the logarithm to the base 2."; return 0.0
def modf(x): "Return what stands behind the point, and what stands before it."; return 0.0, 0.0
def nextafter(x, y, *, steps=None): "Return the next number in the direction of another."; return 0.0
def perm(n, k=None): "Return how many ways there are to choose some of several things in order."; return 0
def pow(x, y): "Return x to the power y."; return 0.0
def prod(iterable, *, start=1): "Return the product of all items."; return 0
def radians(x): "Turn degrees into radians."; return 0.0
def remainder(x, y): "Return the nearest remainder."; return 0.0
def sumprod(p, q): "Return the sum of the products of both lists."; return 0
def trunc(x): "Return the whole part."; return 0
def ulp(x): "Return the value of the last bit."; return 0.0

e = inf = nan = pi = tau = 0.0
