// The types behind the words for numbers.
namespace System {
    using System.Globalization;

    public struct SByte : IComparable, IFormattable, IConvertible, IComparable<sbyte>, IEquatable<sbyte> {
        public const sbyte MaxValue = 127;
        public const sbyte MinValue = -128;
        public int CompareTo(object value);
        public int CompareTo(sbyte value);
        public bool Equals(sbyte obj);
        public static sbyte Parse(string s);
        public static sbyte Parse(string s, IFormatProvider provider);
        public static sbyte Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out sbyte result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out sbyte result);
    }

    public struct Byte : IComparable, IFormattable, IConvertible, IComparable<byte>, IEquatable<byte> {
        public const byte MaxValue = 255;
        public const byte MinValue = 0;
        public int CompareTo(object value);
        public int CompareTo(byte value);
        public bool Equals(byte obj);
        public static byte Parse(string s);
        public static byte Parse(string s, IFormatProvider provider);
        public static byte Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out byte result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out byte result);
    }

    public struct Int16 : IComparable, IFormattable, IConvertible, IComparable<short>, IEquatable<short> {
        public const short MaxValue = 32767;
        public const short MinValue = -32768;
        public int CompareTo(object value);
        public int CompareTo(short value);
        public bool Equals(short obj);
        public static short Parse(string s);
        public static short Parse(string s, IFormatProvider provider);
        public static short Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out short result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out short result);
    }

    public struct UInt16 : IComparable, IFormattable, IConvertible, IComparable<ushort>, IEquatable<ushort> {
        public const ushort MaxValue = 65535;
        public const ushort MinValue = 0;
        public int CompareTo(object value);
        public int CompareTo(ushort value);
        public bool Equals(ushort obj);
        public static ushort Parse(string s);
        public static ushort Parse(string s, IFormatProvider provider);
        public static ushort Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out ushort result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out ushort result);
    }

    public struct Int32 : IComparable, IFormattable, IConvertible, IComparable<int>, IEquatable<int> {
        public const int MaxValue = 2147483647;
        public const int MinValue = -2147483648;
        public int CompareTo(object value);
        public int CompareTo(int value);
        public bool Equals(int obj);
        public static int Parse(string s);
        public static int Parse(string s, IFormatProvider provider);
        public static int Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out int result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out int result);
    }

    public struct UInt32 : IComparable, IFormattable, IConvertible, IComparable<uint>, IEquatable<uint> {
        public const uint MaxValue = 4294967295;
        public const uint MinValue = 0;
        public int CompareTo(object value);
        public int CompareTo(uint value);
        public bool Equals(uint obj);
        public static uint Parse(string s);
        public static uint Parse(string s, IFormatProvider provider);
        public static uint Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out uint result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out uint result);
    }

    public struct Int64 : IComparable, IFormattable, IConvertible, IComparable<long>, IEquatable<long> {
        public const long MaxValue = 9223372036854775807;
        public const long MinValue = -9223372036854775808;
        public int CompareTo(object value);
        public int CompareTo(long value);
        public bool Equals(long obj);
        public static long Parse(string s);
        public static long Parse(string s, IFormatProvider provider);
        public static long Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out long result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out long result);
    }

    public struct UInt64 : IComparable, IFormattable, IConvertible, IComparable<ulong>, IEquatable<ulong> {
        public const ulong MaxValue = 18446744073709551615;
        public const ulong MinValue = 0;
        public int CompareTo(object value);
        public int CompareTo(ulong value);
        public bool Equals(ulong obj);
        public static ulong Parse(string s);
        public static ulong Parse(string s, IFormatProvider provider);
        public static ulong Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out ulong result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out ulong result);
    }

    public struct Single : IComparable, IFormattable, IConvertible, IComparable<float>, IEquatable<float> {
        public const float MaxValue = 3.40282347E+38F;
        public const float MinValue = -3.40282347E+38F;
        public const float Epsilon = 1.4E-45F;
        public const float NaN = 0F / 0F;
        public const float NegativeInfinity = -1F / 0F;
        public const float PositiveInfinity = 1F / 0F;
        public static bool IsFinite(float value);
        public static bool IsInfinity(float value);
        public static bool IsNaN(float value);
        public int CompareTo(object value);
        public int CompareTo(float value);
        public bool Equals(float obj);
        public static float Parse(string s);
        public static float Parse(string s, IFormatProvider provider);
        public static float Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out float result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out float result);
    }

    public struct Double : IComparable, IFormattable, IConvertible, IComparable<double>, IEquatable<double> {
        public const double MaxValue = 1.7976931348623157E+308;
        public const double MinValue = -1.7976931348623157E+308;
        public const double Epsilon = 4.9E-324;
        public const double NaN = 0.0 / 0.0;
        public const double NegativeInfinity = -1.0 / 0.0;
        public const double PositiveInfinity = 1.0 / 0.0;
        public static bool IsFinite(double value);
        public static bool IsInfinity(double value);
        public static bool IsNaN(double value);
        public int CompareTo(object value);
        public int CompareTo(double value);
        public bool Equals(double obj);
        public static double Parse(string s);
        public static double Parse(string s, IFormatProvider provider);
        public static double Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out double result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out double result);
    }

    public struct Decimal : IComparable, IFormattable, IConvertible, IComparable<decimal>, IEquatable<decimal> {
        public const decimal MaxValue = 79228162514264337593543950335M;
        public const decimal MinValue = -79228162514264337593543950335M;
        public const decimal MinusOne = -1;
        public const decimal One = 1;
        public const decimal Zero = 0;
        public Decimal(int value);
        public Decimal(double value);
        public static decimal Ceiling(decimal value);
        public static decimal Floor(decimal value);
        public static decimal Round(decimal value);
        public static decimal Round(decimal value, int decimals);
        public static decimal Round(decimal value, int decimals, MidpointRounding mode);
        public static decimal Truncate(decimal value);
        public int CompareTo(object value);
        public int CompareTo(decimal value);
        public bool Equals(decimal obj);
        public static decimal Parse(string s);
        public static decimal Parse(string s, IFormatProvider provider);
        public static decimal Parse(string s, NumberStyles style, IFormatProvider provider);
        public string ToString(string format);
        public string ToString(IFormatProvider provider);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string s, out decimal result);
        public static bool TryParse(string s, NumberStyles style, IFormatProvider provider, out decimal result);
    }

    public struct IntPtr {
        public static readonly nint Zero;
        public IntPtr(int value);
        public IntPtr(long value);
        public static int Size { get; }
        public int ToInt32();
        public long ToInt64();
    }

    public struct UIntPtr {
        public static readonly nuint Zero;
        public UIntPtr(uint value);
        public static int Size { get; }
        public uint ToUInt32();
        public ulong ToUInt64();
    }
}
