# 2 3

def bidirectional(chr): "Return in which direction a character is written."; return ''
def category(chr): "Return what kind of character it is."; return ''
def combining(chr): "Return how a character joins the one before."; return 0
def decimal(chr, default=None): "Return the value of a decimal digit."; return 0
def decomposition(chr): "Return the characters that make up one."; return ''
def digit(chr, default=None): "Return the value of a digit."; return 0
def east_asian_width(chr): "Return how wide a character is."; return ''
def is_normalized(form, unistr): "Return whether a text has a normal form already."; return True
def lookup(name): "Return a character by its name."; return ''
def mirrored(chr): "Return whether a character is mirrored."; return 0
def name(chr, default=None): "Return the name of a character."; return ''
def normalize(form, unistr): "Return the normal form of a text."; return ''
def numeric(chr, default=None): "Return the value of a character that stands for a number."; return 0.0

unidata_version = ''
import unicodedata as ucd_3_2_0
