# 2

class timedelta:
    "The time between two moments."
    days = seconds = microseconds = 0
    max = min = resolution = timedelta()
    def __init__(self, days=0, seconds=0, microseconds=0, milliseconds=0, minutes=0, hours=0, weeks=0): pass
    def total_seconds(self): "Return all of it in seconds."; return 0.0


class tzinfo:
    "A time zone."
    def dst(self, dt): "Return how much summer time adds."; return timedelta()
    def fromutc(self, dt): "Turn UTC into local time."; return datetime()
    def tzname(self, dt): "Return the name of the zone."; return ''
    def utcoffset(self, dt): "Return how far local time is ahead of UTC."; return timedelta()


class date:
    "A day."
    year = month = day = 0
    max = min = date()
    resolution = timedelta()
    def __init__(self, year, month, day): pass
    @classmethod
    def fromordinal(cls, ordinal): "Return a day by its number."; return cls()
    @classmethod
    def fromtimestamp(cls, timestamp): "Return the day of a time in seconds."; return cls()
    @classmethod
    def today(cls): "Return the present day."; return cls()
    def ctime(self): "Return it as a text."; return ''
    def isocalendar(self): "Return year, week and day of the week."; return 0, 0, 0
    def isoformat(self): "Return it as YYYY-MM-DD."; return ''
    def isoweekday(self): "Return the day of the week; Monday is 1."; return 0
    def replace(self, year=None, month=None, day=None): "Return a copy with other parts."; return self
    def strftime(self, format): "Return it as a text of your own form."; return ''
    def timetuple(self): "Return it by its parts."; return ()
    def toordinal(self): "Return its number."; return 0
    def weekday(self): "Return the day of the week; Monday is 0."; return 0


class time:
    "A time of day."
    hour = minute = second = microsecond = 0
    max = min = time()
    resolution = timedelta()
    tzinfo = tzinfo()
    def __init__(self, hour=0, minute=0, second=0, microsecond=0, tzinfo=None): pass
    def dst(self): "Return how much summer time adds."; return timedelta()
    def isoformat(self): "Return it as HH:MM:SS."; return ''
    def replace(self, hour=None, minute=None, second=None, microsecond=None, tzinfo=None): "Return a copy with other parts."; return self
    def strftime(self, format): "Return it as a text of your own form."; return ''
    def tzname(self): "Return the name of the time zone."; return ''
    def utcoffset(self): "Return how far it is ahead of UTC."; return timedelta()


class datetime(date):
    "A moment."
    hour = minute = second = microsecond = 0
    tzinfo = tzinfo()
    def __init__(self, year, month, day, hour=0, minute=0, second=0, microsecond=0, tzinfo=None): pass
    @classmethod
    def combine(cls, date, time): "Return a day with a time."; return cls()
    @classmethod
    def now(cls, tz=None): "Return the present moment."; return cls()
    @classmethod
    def strptime(cls, date_string, format): "Read a moment from a text."; return cls()
    @classmethod
    def utcfromtimestamp(cls, timestamp): "Return a time in seconds, in UTC."; return cls()
    @classmethod
    def utcnow(cls): "Return the present moment in UTC."; return cls()
    def astimezone(self, tz): "Return the moment in another time zone."; return self
    def date(self): "Return the day."; return date()
    def dst(self): "Return how much summer time adds."; return timedelta()
    def time(self): "Return the time of day."; return time()
    def timetz(self): "Return the time of day with its zone."; return time()
    def tzname(self): "Return the name of the time zone."; return ''
    def utcoffset(self): "Return how far it is ahead of UTC."; return timedelta()
    def utctimetuple(self): "Return it by its parts, in UTC."; return ()


MINYEAR = MAXYEAR = 0


