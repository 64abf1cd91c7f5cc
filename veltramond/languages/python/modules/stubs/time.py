# 2 3

class struct_time(tuple):
    "A time by its parts."
    tm_year = tm_mon = tm_mday = tm_hour = tm_min = tm_sec = tm_wday = tm_yday = tm_isdst = tm_gmtoff = 0
    tm_zone = ''


def asctime(t=None): "Return a time as a text."; return ''
def clock(): "Return the processor time of the process, in seconds."; return 0.0  # 2
def clock_getres(clk_id): "Return the resolution of a clock."; return 0.0
def clock_gettime(clk_id): "Return the time of a clock."; return 0.0
def clock_gettime_ns(clk_id): "Return the time of a clock in nanoseconds."; return 0
def clock_settime(clk_id, time): "Set a clock."
def ctime(seconds=None): "Return a time in seconds as a text."; return ''
def get_clock_info(name): "Return what is known of a clock."
def gmtime(seconds=None): "Return a time in seconds by its parts, in UTC."; return struct_time()
def localtime(seconds=None): "Return a time in seconds by its parts."; return struct_time()
def mktime(t): "Return the seconds since 1970 for a time in parts."; return 0.0
def monotonic(): "Return the seconds of a clock that never goes back."; return 0.0
def monotonic_ns(): "Return the nanoseconds of a clock that never goes back."; return 0
def perf_counter(): "Return the seconds of the most exact clock."; return 0.0
def perf_counter_ns(): "Return the nanoseconds of the most exact clock."; return 0
def process_time(): "Return the processor time of the process, in seconds."; return 0.0
def process_time_ns(): "Return the processor time of the process, in nanoseconds."; return 0
def pthread_getcpuclockid(thread_id): "Return the clock of a thread."; return 0
def sleep(seconds): "Wait for so many seconds."
def strftime(format, t=None): "Return a time as a text of your own form."; return ''
def strptime(string, format=None): "Read a time from a text."; return struct_time()
def thread_time(): "Return the processor time of the thread, in seconds."; return 0.0
def thread_time_ns(): "Return the processor time of the thread, in nanoseconds."; return 0
def time(): "Return the seconds since 1970."; return 0.0
def time_ns(): "Return the nanoseconds since 1970."; return 0
def tzset(): "Take the time zone of the environment."

CLOCK_BOOTTIME = CLOCK_MONOTONIC = CLOCK_MONOTONIC_RAW = CLOCK_PROCESS_CPUTIME_ID = CLOCK_REALTIME = 0
CLOCK_TAI = CLOCK_THREAD_CPUTIME_ID = altzone = daylight = timezone = 0

tzname = ('', '')
