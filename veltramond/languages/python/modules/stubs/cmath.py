# 2 3

def acos(z): "Return the arc cosine in radians."; return 0j
def acosh(z): "Return the inverse hyperbolic cosine."; return 0j
def asin(z): "Return the arc sine in radians."; return 0j
def asinh(z): "Return the inverse hyperbolic sine."; return 0j
def atan(z): "Return the arc tangent in radians."; return 0j
def atanh(z): "Return the inverse hyperbolic tangent."; return 0j
def cos(z): "Return the cosine of an angle in radians."; return 0j
def cosh(z): "Return the hyperbolic cosine."; return 0j
def exp(z): "Return e to the power of a number."; return 0j
def isclose(a, b, *, rel_tol=1e-09, abs_tol=0.0): "Return whether two numbers are nearly equal."; return True
def isfinite(z): "Return whether a number is neither infinite nor NaN."; return True
def isinf(z): "Return whether a number is infinite."; return True
def isnan(z): "Return whether a number is NaN."; return True
def log(x, base=None): "Return the logarithm, the natural one without a base."; return 0j
def log10(z): "Return the logarithm to the base 10."; return 0j
def sin(z): "Return the sine of an angle in radians."; return 0j
def sinh(z): "Return the hyperbolic sine."; return 0j
def sqrt(z): "Return the square root."; return 0j
def tan(z): "Return the tangent of an angle in radians."; return 0j
def tanh(z): "Return the hyperbolic tangent."; return 0j
def phase(z): "Return the angle of a number."; return 0.0
def polar(z): "Return the length and the angle of a number."; return 0.0, 0.0
def rect(r, phi): "Return the number of a length and an angle."; return 0j

e = inf = nan = pi = tau = 0.0
infj = nanj = 0j
