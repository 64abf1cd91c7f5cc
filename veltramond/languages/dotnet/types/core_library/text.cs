// Texts, and patterns that find something in them.
namespace System.Text {
    public sealed class StringBuilder {
        public StringBuilder();
        public StringBuilder(int capacity);
        public StringBuilder(string value);
        public char this[int index] { get; set; }
        public int Capacity { get; set; }
        public int Length { get; set; }
        public StringBuilder Append(string value);
        public StringBuilder Append(object value);
        public StringBuilder Append(char value);
        public StringBuilder Append(char value, int repeatCount);
        public StringBuilder AppendFormat(string format, params object[] args);
        public StringBuilder AppendFormat(IFormatProvider provider, string format, params object[] args);
        public StringBuilder AppendLine();
        public StringBuilder AppendLine(string value);
        public StringBuilder Clear();
        public StringBuilder Insert(int index, string value);
        public StringBuilder Remove(int startIndex, int length);
        public StringBuilder Replace(char oldChar, char newChar);
        public StringBuilder Replace(string oldValue, string newValue);
        public string ToString(int startIndex, int length);
    }
    public abstract class Encoding {
        public static Encoding ASCII { get; }
        public static Encoding Default { get; }
        public virtual string EncodingName { get; }
        public static Encoding Unicode { get; }
        public static Encoding UTF8 { get; }
        public virtual int GetByteCount(string s);
        public virtual byte[] GetBytes(string s);
        public static Encoding GetEncoding(string name);
        public static Encoding GetEncoding(int codepage);
        public virtual string GetString(byte[] bytes);
        public virtual string GetString(byte[] bytes, int index, int count);
    }
    public class UTF8Encoding : Encoding {
        public UTF8Encoding();
        public UTF8Encoding(bool encoderShouldEmitUTF8Identifier);
    }
}

namespace System.Text.RegularExpressions {
    using System.Collections;
    using System.Collections.Generic;

    public enum RegexOptions { None, IgnoreCase, Multiline, ExplicitCapture, Compiled, Singleline, IgnorePatternWhitespace }
    public delegate string MatchEvaluator(Match match);
    public class Regex {
        public Regex(string pattern);
        public Regex(string pattern, RegexOptions options);
        public static string Escape(string str);
        public bool IsMatch(string input);
        public static bool IsMatch(string input, string pattern);
        public Match Match(string input);
        public static Match Match(string input, string pattern);
        public MatchCollection Matches(string input);
        public static MatchCollection Matches(string input, string pattern);
        public string Replace(string input, string replacement);
        public string Replace(string input, MatchEvaluator evaluator);
        public static string Replace(string input, string pattern, string replacement);
        public string[] Split(string input);
        public static string[] Split(string input, string pattern);
    }
    public class Capture {
        public int Index { get; }
        public int Length { get; }
        public string Value { get; }
    }
    public class Group : Capture {
        public bool Success { get; }
    }
    public class Match : Group {
        public virtual GroupCollection Groups { get; }
        public Match NextMatch();
    }
    public class GroupCollection : IEnumerable<Group>, ICollection {
        public Group this[int groupnum] { get; }
        public Group this[string groupname] { get; }
        public int Count { get; }
    }
    public class MatchCollection : IEnumerable<Match>, ICollection {
        public virtual Match this[int i] { get; }
        public int Count { get; }
    }
}
