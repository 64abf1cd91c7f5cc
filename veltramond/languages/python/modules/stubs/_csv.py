# 3

class Error(Exception): "Raised for a file that cannot be read."


class Dialect:
    "How a file separates and quotes its fields."
    delimiter = escapechar = lineterminator = quotechar = ''
    doublequote = skipinitialspace = strict = True
    quoting = 0


class Reader:
    dialect = Dialect()
    line_num = 0
    def __iter__(self): yield ['']
    def __next__(self): "Return the next row."; return ['']


class Writer:
    dialect = Dialect()
    def writerow(self, row): "Write a row."; return 0
    def writerows(self, rows): "Write several rows."


def field_size_limit(limit=None): "Set how long a field may be."; return 0
def get_dialect(name): "Return a dialect by its name."; return Dialect()
def list_dialects(): "Return the names of all dialects."; return ['']
def reader(csvfile, dialect='excel', **fmtparams): "Return an object that reads one row after the other."; return Reader()
def register_dialect(name, dialect=None, **fmtparams): "Give a dialect a name."
def unregister_dialect(name): "Forget a dialect."
def writer(csvfile, dialect='excel', **fmtparams): "Return an object that writes rows."; return Writer()

QUOTE_ALL = QUOTE_MINIMAL = QUOTE_NONE = QUOTE_NONNUMERIC = QUOTE_NOTNULL = QUOTE_STRINGS = 0
