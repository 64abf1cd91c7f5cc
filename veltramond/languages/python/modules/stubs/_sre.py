# 2 3

class Match:
    "What a pattern has found."
    pos = endpos = lastindex = 0
    lastgroup = string = ''
    re = Pattern()
    regs = ((0, 0),)
    def end(self, group=0): "Return where a group ends."; return 0
    def expand(self, template): "Return a template with the groups in it."; return ''
    def group(self, *groups): "Return what a group has found."; return ''
    def groupdict(self, default=None): "Return all groups with names."; return {'': ''}
    def groups(self, default=None): "Return all groups."; return ('',)
    def span(self, group=0): "Return where a group begins and ends."; return 0, 0
    def start(self, group=0): "Return where a group begins."; return 0
    def __getitem__(self, key): return ''


class Pattern:
    "A regular expression."
    flags = groups = 0
    groupindex = {'': 0}
    pattern = ''
    def findall(self, string, pos=0, endpos=None): "Return all that fits."; return ['']
    def finditer(self, string, pos=0, endpos=None): "Return a match for all that fits."; yield Match()
    def fullmatch(self, string, pos=0, endpos=None): "Return a match if all of the text fits."; return Match()
    def match(self, string, pos=0, endpos=None): "Return a match if the text begins with something that fits."; return Match()
    def scanner(self, string, pos=0, endpos=None): "Return an object that finds one match after the other."
    def search(self, string, pos=0, endpos=None): "Return a match for the first that fits."; return Match()
    def split(self, string, maxsplit=0): "Return what stands between all that fits."; return ['']
    def sub(self, repl, string, count=0): "Return a copy with something else in place of all that fits."; return ''
    def subn(self, repl, string, count=0): "Return such a copy, and the number of replacements."; return '', 0


def compile(pattern, flags, code, groups, groupindex, indexgroup): "Make a pattern."; return Pattern()
def template(pattern, template): "Make a template."
def getcodesize(): "Return the size of a code."; return 0

CODESIZE = MAGIC = MAXGROUPS = MAXREPEAT = 0
