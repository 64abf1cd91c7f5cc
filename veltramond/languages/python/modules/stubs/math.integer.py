# 3

def comb(n, k): "Return in how many ways 'k' of 'n' items can be chosen."; return 0
def factorial(n): "Return the product of the numbers up to 'n'."; return 0
def gcd(*integers): "Return the greatest common divisor."; return 0
def isqrt(n): "Return the whole part of the square root."; return 0
def lcm(*integers): "Return the least common multiple."; return 0
def perm(n, k=None): "Return in how many ways 'k' of 'n' items can be lined up."; return 0
