# 2 3

class Warning(Exception): pass


class Error(Exception):
    "Raised when something with a database fails."
    sqlite_errorcode = 0
    sqlite_errorname = ''


class InterfaceError(Error): pass


class DatabaseError(Error): pass


class DataError(DatabaseError): pass


class IntegrityError(DatabaseError): pass


class InternalError(DatabaseError): pass


class NotSupportedError(DatabaseError): pass


class OperationalError(DatabaseError): pass


class ProgrammingError(DatabaseError): pass


class Row:
    "A row whose values have names."
    def keys(self): "Return the names of the columns."; return ['']
    def __getitem__(self, key): pass
    def __len__(self): return 0


class Cursor:
    "Runs statements, and has their rows."
    arraysize = lastrowid = rowcount = 0
    connection = Connection()
    description = (('',),)
    row_factory = None
    def close(self): "Close it."
    def execute(self, sql, parameters=()): "Run a statement."; return self
    def executemany(self, sql, seq_of_parameters): "Run a statement for each of several parameters."; return self
    def executescript(self, sql_script): "Run several statements."; return self
    def fetchall(self): "Return all rows that are left."; return [()]
    def fetchmany(self, size=1): "Return the next rows."; return [()]
    def fetchone(self): "Return the next row, or None."; return ()
    def __iter__(self): yield ()


class Connection:
    "An open database."
    in_transaction = True
    isolation_level = ''
    row_factory = text_factory = None
    total_changes = 0
    def backup(self, target, *, pages=-1, progress=None, name='main', sleep=0.25): "Copy the database to another."
    def close(self): "Close it."
    def commit(self): "Keep all changes."
    def create_aggregate(self, name, n_arg, aggregate_class): "Add a function over many rows."
    def create_collation(self, name, callback): "Add an order of texts."
    def create_function(self, name, narg, func, *, deterministic=False): "Add a function."
    def cursor(self, factory=None): "Return a new cursor."; return Cursor()
    def execute(self, sql, parameters=()): "Run a statement."; return Cursor()
    def executemany(self, sql, parameters): "Run a statement for each of several parameters."; return Cursor()
    def executescript(self, sql_script): "Run several statements."; return Cursor()
    def interrupt(self): "Stop what is running."
    def iterdump(self): "Return statements that make the same database."; yield ''
    def rollback(self): "Take all changes back."
    def __enter__(self): return self
    def __exit__(self, *args): pass


def adapt(obj, proto=None, alt=None): "Return what stands for an object in a database."
def complete_statement(statement): "Return whether a statement is complete."; return True
def connect(database, timeout=5.0, detect_types=0, isolation_level='', check_same_thread=True, cached_statements=128, uri=False): "Open a database."; return Connection()
def enable_callback_tracebacks(enable): "Say whether errors in your functions are shown."
def register_adapter(type, adapter): "Say how objects of a type are stored."
def register_converter(typename, converter): "Say how values of a type are read."

sqlite_version = ''
PARSE_COLNAMES = PARSE_DECLTYPES = 0
