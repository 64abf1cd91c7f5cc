# 2

class error(Exception): "Raised for pictures that cannot be read."


def crop(image, psize, width, height, x0, y0, x1, y1): "Return a part of a picture."; return ''
def scale(image, psize, width, height, newwidth, newheight): "Return a picture of another size."; return ''
