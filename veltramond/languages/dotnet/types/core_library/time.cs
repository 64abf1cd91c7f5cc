// Days, hours and cultures.
namespace System {
    public enum DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday }
    public enum DateTimeKind { Unspecified, Utc, Local }

    public struct DateTime : IComparable, IFormattable, IConvertible, IComparable<DateTime>, IEquatable<DateTime> {
        public static readonly DateTime MaxValue;
        public static readonly DateTime MinValue;
        public DateTime(long ticks);
        public DateTime(int year, int month, int day);
        public DateTime(int year, int month, int day, int hour, int minute, int second);
        public DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind);
        public DateTime Date { get; }
        public int Day { get; }
        public DayOfWeek DayOfWeek { get; }
        public int DayOfYear { get; }
        public int Hour { get; }
        public DateTimeKind Kind { get; }
        public int Millisecond { get; }
        public int Minute { get; }
        public int Month { get; }
        public static DateTime Now { get; }
        public int Second { get; }
        public long Ticks { get; }
        public TimeSpan TimeOfDay { get; }
        public static DateTime Today { get; }
        public static DateTime UtcNow { get; }
        public int Year { get; }
        public DateTime Add(TimeSpan value);
        public DateTime AddDays(double value);
        public DateTime AddHours(double value);
        public DateTime AddMilliseconds(double value);
        public DateTime AddMinutes(double value);
        public DateTime AddMonths(int months);
        public DateTime AddSeconds(double value);
        public DateTime AddTicks(long value);
        public DateTime AddYears(int value);
        public static int Compare(DateTime t1, DateTime t2);
        public int CompareTo(object value);
        public int CompareTo(DateTime value);
        public static int DaysInMonth(int year, int month);
        public bool Equals(DateTime value);
        public static bool IsLeapYear(int year);
        public static DateTime Parse(string s);
        public static DateTime Parse(string s, IFormatProvider provider);
        public static DateTime ParseExact(string s, string format, IFormatProvider provider);
        public TimeSpan Subtract(DateTime value);
        public DateTime Subtract(TimeSpan value);
        public DateTime ToLocalTime();
        public string ToLongDateString();
        public string ToLongTimeString();
        public string ToShortDateString();
        public string ToShortTimeString();
        public string ToString(string format);
        public string ToString(string format, IFormatProvider provider);
        public DateTime ToUniversalTime();
        public static bool TryParse(string s, out DateTime result);
        public static DateTime operator +(DateTime d, TimeSpan t);
        public static DateTime operator -(DateTime d, TimeSpan t);
        public static TimeSpan operator -(DateTime d1, DateTime d2);
    }

    public struct DateTimeOffset : IComparable<DateTimeOffset>, IEquatable<DateTimeOffset> {
        public DateTimeOffset(DateTime dateTime);
        public DateTimeOffset(DateTime dateTime, TimeSpan offset);
        public DateTime DateTime { get; }
        public DateTime LocalDateTime { get; }
        public static DateTimeOffset Now { get; }
        public TimeSpan Offset { get; }
        public DateTime UtcDateTime { get; }
        public static DateTimeOffset UtcNow { get; }
        public DateTimeOffset Add(TimeSpan timeSpan);
        public int CompareTo(DateTimeOffset other);
        public bool Equals(DateTimeOffset other);
        public static DateTimeOffset FromUnixTimeSeconds(long seconds);
        public static DateTimeOffset Parse(string input);
        public string ToString(string format);
        public long ToUnixTimeSeconds();
    }

    public struct TimeSpan : IComparable, IComparable<TimeSpan>, IEquatable<TimeSpan>, IFormattable {
        public static readonly TimeSpan MaxValue;
        public static readonly TimeSpan MinValue;
        public static readonly TimeSpan Zero;
        public TimeSpan(long ticks);
        public TimeSpan(int hours, int minutes, int seconds);
        public TimeSpan(int days, int hours, int minutes, int seconds);
        public int Days { get; }
        public int Hours { get; }
        public int Milliseconds { get; }
        public int Minutes { get; }
        public int Seconds { get; }
        public long Ticks { get; }
        public double TotalDays { get; }
        public double TotalHours { get; }
        public double TotalMilliseconds { get; }
        public double TotalMinutes { get; }
        public double TotalSeconds { get; }
        public TimeSpan Add(TimeSpan ts);
        public int CompareTo(object value);
        public int CompareTo(TimeSpan value);
        public TimeSpan Duration();
        public bool Equals(TimeSpan obj);
        public static TimeSpan FromDays(double value);
        public static TimeSpan FromHours(double value);
        public static TimeSpan FromMilliseconds(double value);
        public static TimeSpan FromMinutes(double value);
        public static TimeSpan FromSeconds(double value);
        public static TimeSpan FromTicks(long value);
        public static TimeSpan Parse(string s);
        public TimeSpan Subtract(TimeSpan ts);
        public string ToString(string format);
        public string ToString(string format, IFormatProvider formatProvider);
        public static TimeSpan operator +(TimeSpan t1, TimeSpan t2);
        public static TimeSpan operator -(TimeSpan t1, TimeSpan t2);
    }
}

namespace System.Globalization {
    public class CultureInfo : ICloneable, IFormatProvider {
        public CultureInfo(string name);
        public static CultureInfo CurrentCulture { get; set; }
        public static CultureInfo CurrentUICulture { get; set; }
        public virtual string DisplayName { get; }
        public static CultureInfo InvariantCulture { get; }
        public virtual string Name { get; }
        public virtual object Clone();
        public static CultureInfo GetCultureInfo(string name);
        public virtual object GetFormat(Type formatType);
    }
    public enum NumberStyles { None, AllowLeadingWhite, AllowTrailingWhite, AllowLeadingSign, Integer, HexNumber, Float,
            Any }
}
