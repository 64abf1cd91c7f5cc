// What all code uses, often without naming it.
namespace System {
    using System.Collections;
    using System.Collections.Generic;
    using System.Globalization;
    using System.IO;
    using System.Reflection;

    public class Object {
        public Object();
        public virtual bool Equals(object obj);
        public static bool Equals(object objA, object objB);
        protected virtual void Finalize();
        public virtual int GetHashCode();
        public Type GetType();
        protected object MemberwiseClone();
        public static bool ReferenceEquals(object objA, object objB);
        public virtual string ToString();
    }

    public abstract class ValueType {
    }

    public struct Void {
    }

    public abstract class Enum : ValueType, IComparable, IFormattable, IConvertible {
        public int CompareTo(object target);
        public static string Format(Type enumType, object value, string format);
        public static string GetName(Type enumType, object value);
        public static string[] GetNames(Type enumType);
        public static string[] GetNames<TEnum>() where TEnum : struct;
        public static Type GetUnderlyingType(Type enumType);
        public static Array GetValues(Type enumType);
        public static TEnum[] GetValues<TEnum>() where TEnum : struct;
        public bool HasFlag(Enum flag);
        public static bool IsDefined(Type enumType, object value);
        public static object Parse(Type enumType, string value);
        public static object Parse(Type enumType, string value, bool ignoreCase);
        public static TEnum Parse<TEnum>(string value) where TEnum : struct;
        public string ToString(string format);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse<TEnum>(string value, out TEnum result) where TEnum : struct;
        public static bool TryParse<TEnum>(string value, bool ignoreCase, out TEnum result) where TEnum : struct;
    }

    public struct Boolean : IComparable, IConvertible, IComparable<bool>, IEquatable<bool> {
        public static readonly string FalseString;
        public static readonly string TrueString;
        public int CompareTo(object obj);
        public int CompareTo(bool value);
        public bool Equals(bool obj);
        public static bool Parse(string value);
        public static bool TryParse(string value, out bool result);
    }

    public struct Char : IComparable, IConvertible, IComparable<char>, IEquatable<char> {
        public const char MaxValue = '\uffff';
        public const char MinValue = '\0';
        public int CompareTo(object value);
        public int CompareTo(char value);
        public bool Equals(char obj);
        public static double GetNumericValue(char c);
        public static bool IsControl(char c);
        public static bool IsDigit(char c);
        public static bool IsHighSurrogate(char c);
        public static bool IsLetter(char c);
        public static bool IsLetterOrDigit(char c);
        public static bool IsLower(char c);
        public static bool IsLowSurrogate(char c);
        public static bool IsNumber(char c);
        public static bool IsPunctuation(char c);
        public static bool IsSeparator(char c);
        public static bool IsSurrogate(char c);
        public static bool IsSymbol(char c);
        public static bool IsUpper(char c);
        public static bool IsWhiteSpace(char c);
        public static char Parse(string s);
        public static char ToLower(char c);
        public static char ToLowerInvariant(char c);
        public static char ToUpper(char c);
        public static char ToUpperInvariant(char c);
        public static bool TryParse(string s, out char result);
    }

    public sealed class String : IComparable, ICloneable, IConvertible, IEnumerable<char>, IEnumerable, IComparable<string>,
                                 IEquatable<string> {
        public static readonly string Empty;
        public String(char c, int count);
        public String(char[] value);
        public String(char[] value, int startIndex, int length);
        public char this[int index] { get; }
        public int Length { get; }
        public object Clone();
        public static int Compare(string strA, string strB);
        public static int Compare(string strA, string strB, bool ignoreCase);
        public static int Compare(string strA, string strB, StringComparison comparisonType);
        public static int CompareOrdinal(string strA, string strB);
        public int CompareTo(object value);
        public int CompareTo(string strB);
        public static string Concat(params object[] args);
        public static string Concat(params string[] values);
        public static string Concat<T>(IEnumerable<T> values);
        public bool Contains(string value);
        public bool Contains(char value);
        public bool Contains(string value, StringComparison comparisonType);
        public void CopyTo(int sourceIndex, char[] destination, int destinationIndex, int count);
        public bool EndsWith(string value);
        public bool EndsWith(char value);
        public bool EndsWith(string value, StringComparison comparisonType);
        public bool Equals(string value);
        public bool Equals(string value, StringComparison comparisonType);
        public static bool Equals(string a, string b);
        public static bool Equals(string a, string b, StringComparison comparisonType);
        public static string Format(string format, params object[] args);
        public static string Format(IFormatProvider provider, string format, params object[] args);
        public CharEnumerator GetEnumerator();
        public int IndexOf(char value);
        public int IndexOf(char value, int startIndex);
        public int IndexOf(string value);
        public int IndexOf(string value, int startIndex);
        public int IndexOf(string value, StringComparison comparisonType);
        public int IndexOfAny(char[] anyOf);
        public string Insert(int startIndex, string value);
        public static bool IsNullOrEmpty(string value);
        public static bool IsNullOrWhiteSpace(string value);
        public static string Join(string separator, params string[] value);
        public static string Join(string separator, params object[] values);
        public static string Join<T>(string separator, IEnumerable<T> values);
        public int LastIndexOf(char value);
        public int LastIndexOf(string value);
        public int LastIndexOf(string value, StringComparison comparisonType);
        public string PadLeft(int totalWidth);
        public string PadLeft(int totalWidth, char paddingChar);
        public string PadRight(int totalWidth);
        public string PadRight(int totalWidth, char paddingChar);
        public string Remove(int startIndex);
        public string Remove(int startIndex, int count);
        public string Replace(char oldChar, char newChar);
        public string Replace(string oldValue, string newValue);
        public string[] Split(params char[] separator);
        public string[] Split(char separator, StringSplitOptions options = StringSplitOptions.None);
        public string[] Split(string separator, StringSplitOptions options = StringSplitOptions.None);
        public string[] Split(char[] separator, int count);
        public string[] Split(char[] separator, StringSplitOptions options);
        public string[] Split(string[] separator, StringSplitOptions options);
        public bool StartsWith(string value);
        public bool StartsWith(char value);
        public bool StartsWith(string value, StringComparison comparisonType);
        public string Substring(int startIndex);
        public string Substring(int startIndex, int length);
        public char[] ToCharArray();
        public string ToLower();
        public string ToLower(CultureInfo culture);
        public string ToLowerInvariant();
        public string ToUpper();
        public string ToUpper(CultureInfo culture);
        public string ToUpperInvariant();
        public string Trim();
        public string Trim(params char[] trimChars);
        public string TrimEnd(params char[] trimChars);
        public string TrimStart(params char[] trimChars);
    }

    public sealed class CharEnumerator : IEnumerator<char> {
        public char Current { get; }
        public bool MoveNext();
        public void Reset();
    }

    public enum StringComparison {
        CurrentCulture, CurrentCultureIgnoreCase, InvariantCulture, InvariantCultureIgnoreCase, Ordinal, OrdinalIgnoreCase
    }
    public enum StringSplitOptions { None, RemoveEmptyEntries, TrimEntries }

    public abstract class StringComparer : IComparer<string>, IEqualityComparer<string> {
        public static StringComparer CurrentCulture { get; }
        public static StringComparer CurrentCultureIgnoreCase { get; }
        public static StringComparer InvariantCulture { get; }
        public static StringComparer InvariantCultureIgnoreCase { get; }
        public static StringComparer Ordinal { get; }
        public static StringComparer OrdinalIgnoreCase { get; }
        public abstract int Compare(string x, string y);
        public abstract bool Equals(string x, string y);
        public abstract int GetHashCode(string obj);
    }

    public static class Nullable {
        public static Type GetUnderlyingType(Type nullableType);
    }

    public struct Nullable<T> where T : struct {
        public Nullable(T value);
        public bool HasValue { get; }
        public T Value { get; }
        public T GetValueOrDefault();
        public T GetValueOrDefault(T defaultValue);
    }

    public abstract class Array : ICloneable, IList, ICollection, IEnumerable {
        public bool IsFixedSize { get; }
        public bool IsReadOnly { get; }
        public int Length { get; }
        public long LongLength { get; }
        public int Rank { get; }
        public static int BinarySearch<T>(T[] array, T value);
        public static void Clear(Array array, int index, int length);
        public object Clone();
        public static TOutput[] ConvertAll<TInput, TOutput>(TInput[] array, Converter<TInput, TOutput> converter);
        public static void Copy(Array sourceArray, Array destinationArray, int length);
        public static void Copy(Array sourceArray, int sourceIndex, Array destinationArray, int destinationIndex,
            int length);
        public void CopyTo(Array array, int index);
        public static Array CreateInstance(Type elementType, int length);
        public static T[] Empty<T>();
        public static bool Exists<T>(T[] array, Predicate<T> match);
        public static void Fill<T>(T[] array, T value);
        public static T Find<T>(T[] array, Predicate<T> match);
        public static T[] FindAll<T>(T[] array, Predicate<T> match);
        public static int FindIndex<T>(T[] array, Predicate<T> match);
        public static void ForEach<T>(T[] array, Action<T> action);
        public IEnumerator GetEnumerator();
        public int GetLength(int dimension);
        public int GetLowerBound(int dimension);
        public int GetUpperBound(int dimension);
        public object GetValue(int index);
        public static int IndexOf<T>(T[] array, T value);
        public static void Resize<T>(ref T[] array, int newSize);
        public static void Reverse<T>(T[] array);
        public void SetValue(object value, int index);
        public static void Sort<T>(T[] array);
        public static void Sort<T>(T[] array, Comparison<T> comparison);
        public static void Sort<T>(T[] array, IComparer<T> comparer);
    }

    public abstract class Delegate : ICloneable {
        public MethodInfo Method { get; }
        public object Target { get; }
        public object Clone();
        public static Delegate Combine(Delegate a, Delegate b);
        public object DynamicInvoke(params object[] args);
        public virtual Delegate[] GetInvocationList();
        public static Delegate Remove(Delegate source, Delegate value);
    }
    public abstract class MulticastDelegate : Delegate {
    }

    public abstract class Type : MemberInfo {
        public abstract Assembly Assembly { get; }
        public abstract string AssemblyQualifiedName { get; }
        public abstract Type BaseType { get; }
        public abstract string FullName { get; }
        public bool IsAbstract { get; }
        public bool IsArray { get; }
        public bool IsClass { get; }
        public bool IsEnum { get; }
        public bool IsGenericType { get; }
        public bool IsInterface { get; }
        public bool IsPublic { get; }
        public bool IsSealed { get; }
        public bool IsValueType { get; }
        public abstract string Namespace { get; }
        public ConstructorInfo GetConstructor(Type[] types);
        public virtual Type GetElementType();
        public FieldInfo GetField(string name);
        public FieldInfo GetField(string name, BindingFlags bindingAttr);
        public FieldInfo[] GetFields();
        public virtual Type[] GetGenericArguments();
        public virtual Type GetGenericTypeDefinition();
        public abstract Type[] GetInterfaces();
        public MethodInfo GetMethod(string name);
        public MethodInfo GetMethod(string name, BindingFlags bindingAttr);
        public MethodInfo[] GetMethods();
        public PropertyInfo[] GetProperties();
        public PropertyInfo GetProperty(string name);
        public PropertyInfo GetProperty(string name, BindingFlags bindingAttr);
        public static Type GetType(string typeName);
        public virtual bool IsAssignableFrom(Type c);
        public virtual bool IsInstanceOfType(object o);
        public virtual bool IsSubclassOf(Type c);
        public virtual Type MakeGenericType(params Type[] typeArguments);
    }

    public interface IAsyncResult {
        object AsyncState { get; }
        bool CompletedSynchronously { get; }
        bool IsCompleted { get; }
    }
    public interface ICloneable {
        object Clone();
    }
    public interface IComparable {
        int CompareTo(object obj);
    }
    public interface IComparable<in T> {
        int CompareTo(T other);
    }
    public interface IConvertible {
    }
    public interface IDisposable {
        void Dispose();
    }
    public interface IAsyncDisposable {
        System.Threading.Tasks.ValueTask DisposeAsync();
    }
    public interface IEquatable<T> {
        bool Equals(T other);
    }
    public interface IFormatProvider {
        object GetFormat(Type formatType);
    }
    public interface IFormattable {
        string ToString(string format, IFormatProvider formatProvider);
    }
    public interface IObservable<out T> {
        IDisposable Subscribe(IObserver<T> observer);
    }
    public interface IObserver<in T> {
        void OnCompleted();
        void OnError(Exception error);
        void OnNext(T value);
    }
    public interface IProgress<in T> {
        void Report(T value);
    }

    public abstract class Attribute {
        protected Attribute();
        public static Attribute GetCustomAttribute(MemberInfo element, Type attributeType);
    }
    public enum AttributeTargets {
        Assembly, Module, Class, Struct, Enum, Constructor, Method, Property, Field, Event, Interface, Parameter, Delegate,
        ReturnValue, GenericParameter, All
    }
    public sealed class AttributeUsageAttribute : Attribute {
        public AttributeUsageAttribute(AttributeTargets validOn);
        public bool AllowMultiple { get; set; }
        public bool Inherited { get; set; }
    }
    public sealed class FlagsAttribute : Attribute {
    }
    public sealed class ObsoleteAttribute : Attribute {
        public ObsoleteAttribute();
        public ObsoleteAttribute(string message);
        public ObsoleteAttribute(string message, bool error);
    }
    public sealed class SerializableAttribute : Attribute {
    }
    public sealed class NonSerializedAttribute : Attribute {
    }
    public sealed class ThreadStaticAttribute : Attribute {
    }

    public class EventArgs {
        public static readonly EventArgs Empty;
        public EventArgs();
    }
    public sealed class Lazy<T> {
        public Lazy();
        public Lazy(Func<T> valueFactory);
        public bool IsValueCreated { get; }
        public T Value { get; }
    }
    public class Progress<T> : IProgress<T> {
        public Progress(Action<T> handler);
        protected virtual void OnReport(T value);
    }
    public class WeakReference {
        public WeakReference(object target);
        public virtual bool IsAlive { get; }
        public virtual object Target { get; set; }
    }
    public sealed class WeakReference<T> where T : class {
        public WeakReference(T target);
        public void SetTarget(T target);
        public bool TryGetTarget(out T target);
    }

    public static class Console {
        public static ConsoleColor BackgroundColor { get; set; }
        public static TextWriter Error { get; }
        public static ConsoleColor ForegroundColor { get; set; }
        public static TextReader In { get; }
        public static TextWriter Out { get; }
        public static string Title { get; set; }
        public static void Beep();
        public static void Clear();
        public static int Read();
        public static ConsoleKeyInfo ReadKey();
        public static ConsoleKeyInfo ReadKey(bool intercept);
        public static string ReadLine();
        public static void ResetColor();
        public static void Write(object value);
        public static void Write(string value);
        public static void Write(string format, params object[] arg);
        public static void WriteLine();
        public static void WriteLine(object value);
        public static void WriteLine(string value);
        public static void WriteLine(string format, params object[] arg);
    }
    public enum ConsoleColor {
        Black, DarkBlue, DarkGreen, DarkCyan, DarkRed, DarkMagenta, DarkYellow, Gray, DarkGray, Blue, Green, Cyan, Red,
            Magenta,
        Yellow, White
    }
    public struct ConsoleKeyInfo {
        public char KeyChar { get; }
    }

    public static class Convert {
        public static object ChangeType(object value, Type conversionType);
        public static byte[] FromBase64String(string s);
        public static string ToBase64String(byte[] inArray);
        public static bool ToBoolean(object value);
        public static byte ToByte(object value);
        public static char ToChar(object value);
        public static DateTime ToDateTime(object value);
        public static decimal ToDecimal(object value);
        public static double ToDouble(object value);
        public static double ToDouble(string value, IFormatProvider provider);
        public static short ToInt16(object value);
        public static int ToInt32(object value);
        public static int ToInt32(string value, int fromBase);
        public static int ToInt32(string value, IFormatProvider provider);
        public static long ToInt64(object value);
        public static float ToSingle(object value);
        public static string ToString(object value);
        public static string ToString(object value, IFormatProvider provider);
    }

    public static class Environment {
        public enum SpecialFolder {
            ApplicationData, CommonApplicationData, Desktop, LocalApplicationData, MyDocuments, MyMusic, MyPictures, Personal,
            ProgramFiles, System, UserProfile
        }
        public static string CurrentDirectory { get; set; }
        public static int ExitCode { get; set; }
        public static string MachineName { get; }
        public static string NewLine { get; }
        public static int ProcessorCount { get; }
        public static int TickCount { get; }
        public static string UserName { get; }
        public static Version Version { get; }
        public static void Exit(int exitCode);
        public static string[] GetCommandLineArgs();
        public static string GetEnvironmentVariable(string variable);
        public static string GetFolderPath(SpecialFolder folder);
        public static void SetEnvironmentVariable(string variable, string value);
    }

    public static class GC {
        public static void Collect();
        public static long GetTotalMemory(bool forceFullCollection);
        public static void KeepAlive(object obj);
        public static void SuppressFinalize(object obj);
    }

    public static class Math {
        public const double E = 2.7182818284590451;
        public const double PI = 3.1415926535897931;
        public static int Abs(int value);
        public static long Abs(long value);
        public static float Abs(float value);
        public static double Abs(double value);
        public static decimal Abs(decimal value);
        public static double Acos(double d);
        public static double Asin(double d);
        public static double Atan(double d);
        public static double Atan2(double y, double x);
        public static double Ceiling(double value);
        public static decimal Ceiling(decimal value);
        public static int Clamp(int value, int min, int max);
        public static long Clamp(long value, long min, long max);
        public static double Clamp(double value, double min, double max);
        public static decimal Clamp(decimal value, decimal min, decimal max);
        public static double Cos(double d);
        public static double Cosh(double d);
        public static double Exp(double d);
        public static double Floor(double value);
        public static decimal Floor(decimal value);
        public static double Log(double d);
        public static double Log(double a, double newBase);
        public static double Log10(double d);
        public static int Max(int val1, int val2);
        public static long Max(long val1, long val2);
        public static float Max(float val1, float val2);
        public static double Max(double val1, double val2);
        public static decimal Max(decimal val1, decimal val2);
        public static int Min(int val1, int val2);
        public static long Min(long val1, long val2);
        public static float Min(float val1, float val2);
        public static double Min(double val1, double val2);
        public static decimal Min(decimal val1, decimal val2);
        public static double Pow(double x, double y);
        public static double Round(double value);
        public static double Round(double value, int digits);
        public static double Round(double value, int digits, MidpointRounding mode);
        public static decimal Round(decimal value);
        public static decimal Round(decimal value, int digits);
        public static decimal Round(decimal value, int digits, MidpointRounding mode);
        public static int Sign(double value);
        public static double Sin(double d);
        public static double Sinh(double d);
        public static double Sqrt(double d);
        public static double Tan(double d);
        public static double Tanh(double d);
        public static double Truncate(double value);
        public static decimal Truncate(decimal value);
    }
    public enum MidpointRounding { ToEven, AwayFromZero }

    public static class Activator {
        public static object CreateInstance(Type type);
        public static object CreateInstance(Type type, params object[] args);
        public static T CreateInstance<T>();
    }

    public static class BitConverter {
        public static readonly bool IsLittleEndian;
        public static long DoubleToInt64Bits(double value);
        public static byte[] GetBytes(bool value);
        public static byte[] GetBytes(short value);
        public static byte[] GetBytes(int value);
        public static byte[] GetBytes(long value);
        public static byte[] GetBytes(double value);
        public static double Int64BitsToDouble(long value);
        public static short ToInt16(byte[] value, int startIndex);
        public static int ToInt32(byte[] value, int startIndex);
        public static long ToInt64(byte[] value, int startIndex);
        public static double ToDouble(byte[] value, int startIndex);
        public static string ToString(byte[] value);
    }

    public class Random {
        public Random();
        public Random(int seed);
        public virtual int Next();
        public virtual int Next(int maxValue);
        public virtual int Next(int minValue, int maxValue);
        public virtual void NextBytes(byte[] buffer);
        public virtual double NextDouble();
    }

    // Parts of arrays and texts that are not copied.
    public struct Index {
        public Index(int value, bool fromEnd = false);
        public bool IsFromEnd { get; }
        public int Value { get; }
    }
    public struct Range {
        public Range(Index start, Index end);
        public Index End { get; }
        public Index Start { get; }
    }
    public struct Span<T> {
        public Span(T[] array);
        public Span(T[] array, int start, int length);
        public bool IsEmpty { get; }
        public T this[int index] { get; }
        public int Length { get; }
        public void Clear();
        public void CopyTo(Span<T> destination);
        public void Fill(T value);
        public Span<T> Slice(int start);
        public Span<T> Slice(int start, int length);
        public T[] ToArray();
        public bool TryCopyTo(Span<T> destination);
    }
    public struct ReadOnlySpan<T> {
        public ReadOnlySpan(T[] array);
        public ReadOnlySpan(T[] array, int start, int length);
        public bool IsEmpty { get; }
        public T this[int index] { get; }
        public int Length { get; }
        public void CopyTo(Span<T> destination);
        public ReadOnlySpan<T> Slice(int start);
        public ReadOnlySpan<T> Slice(int start, int length);
        public T[] ToArray();
        public bool TryCopyTo(Span<T> destination);
    }
    public struct Memory<T> {
        public Memory(T[] array);
        public bool IsEmpty { get; }
        public int Length { get; }
        public Span<T> Span { get; }
        public Memory<T> Slice(int start);
        public Memory<T> Slice(int start, int length);
        public T[] ToArray();
    }
    public struct ReadOnlyMemory<T> {
        public ReadOnlyMemory(T[] array);
        public bool IsEmpty { get; }
        public int Length { get; }
        public ReadOnlySpan<T> Span { get; }
        public ReadOnlyMemory<T> Slice(int start);
        public ReadOnlyMemory<T> Slice(int start, int length);
        public T[] ToArray();
    }
    public static class MemoryExtensions {
        public static ReadOnlyMemory<char> AsMemory(this string text);
        public static Memory<T> AsMemory<T>(this T[] array);
        public static ReadOnlySpan<char> AsSpan(this string text);
        public static ReadOnlySpan<char> AsSpan(this string text, int start);
        public static ReadOnlySpan<char> AsSpan(this string text, int start, int length);
        public static Span<T> AsSpan<T>(this T[] array);
        public static Span<T> AsSpan<T>(this T[] array, int start, int length);
        public static int IndexOf<T>(this ReadOnlySpan<T> span, T value);
        public static bool SequenceEqual<T>(this ReadOnlySpan<T> span, ReadOnlySpan<T> other);
        public static ReadOnlySpan<char> Trim(this ReadOnlySpan<char> span);
    }

    public struct Guid : IComparable, IComparable<Guid>, IEquatable<Guid>, IFormattable {
        public static readonly Guid Empty;
        public Guid(string g);
        public Guid(byte[] b);
        public int CompareTo(object value);
        public int CompareTo(Guid value);
        public bool Equals(Guid g);
        public static Guid NewGuid();
        public static Guid Parse(string input);
        public byte[] ToByteArray();
        public string ToString(string format);
        public string ToString(string format, IFormatProvider provider);
        public static bool TryParse(string input, out Guid result);
    }

    public class Uri {
        public Uri(string uriString);
        public Uri(Uri baseUri, string relativeUri);
        public string AbsolutePath { get; }
        public string AbsoluteUri { get; }
        public string Host { get; }
        public bool IsAbsoluteUri { get; }
        public bool IsFile { get; }
        public string LocalPath { get; }
        public string OriginalString { get; }
        public int Port { get; }
        public string Query { get; }
        public string Scheme { get; }
        public static string EscapeDataString(string stringToEscape);
        public static string UnescapeDataString(string stringToUnescape);
    }

    public class Version : IComparable, IComparable<Version>, IEquatable<Version> {
        public Version(string version);
        public Version(int major, int minor);
        public Version(int major, int minor, int build, int revision);
        public int Build { get; }
        public int Major { get; }
        public int Minor { get; }
        public int Revision { get; }
        public int CompareTo(object version);
        public int CompareTo(Version value);
        public bool Equals(Version obj);
        public static Version Parse(string input);
        public string ToString(int fieldCount);
    }
}
