// Files and streams.
namespace System.IO {
    using System.Collections.Generic;
    using System.Text;
    using System.Threading;
    using System.Threading.Tasks;

    public class IOException : SystemException {
        public IOException();
        public IOException(string message);
        public IOException(string message, Exception innerException);
    }
    public class FileNotFoundException : IOException {
        public FileNotFoundException();
        public FileNotFoundException(string message);
        public string FileName { get; }
    }
    public class DirectoryNotFoundException : IOException {
        public DirectoryNotFoundException();
        public DirectoryNotFoundException(string message);
    }

    public enum FileMode { CreateNew, Create, Open, OpenOrCreate, Truncate, Append }
    public enum FileAccess { Read, Write, ReadWrite }
    public enum FileShare { None, Read, Write, ReadWrite, Delete }
    public enum SeekOrigin { Begin, Current, End }
    public enum SearchOption { TopDirectoryOnly, AllDirectories }

    public abstract class Stream : IDisposable {
        public abstract bool CanRead { get; }
        public abstract bool CanSeek { get; }
        public abstract bool CanWrite { get; }
        public abstract long Length { get; }
        public abstract long Position { get; set; }
        public virtual void Close();
        public void CopyTo(Stream destination);
        public Task CopyToAsync(Stream destination);
        public void Dispose();
        protected virtual void Dispose(bool disposing);
        public abstract void Flush();
        public abstract int Read(byte[] buffer, int offset, int count);
        public Task<int> ReadAsync(byte[] buffer, int offset, int count);
        public virtual int ReadByte();
        public abstract long Seek(long offset, SeekOrigin origin);
        public abstract void SetLength(long value);
        public abstract void Write(byte[] buffer, int offset, int count);
        public Task WriteAsync(byte[] buffer, int offset, int count);
        public virtual void WriteByte(byte value);
    }
    public class FileStream : Stream {
        public FileStream(string path, FileMode mode);
        public FileStream(string path, FileMode mode, FileAccess access);
        public FileStream(string path, FileMode mode, FileAccess access, FileShare share);
        public virtual string Name { get; }
    }
    public class MemoryStream : Stream {
        public MemoryStream();
        public MemoryStream(byte[] buffer);
        public virtual byte[] GetBuffer();
        public virtual byte[] ToArray();
        public virtual void WriteTo(Stream stream);
    }

    public abstract class TextReader : IDisposable {
        public virtual void Close();
        public void Dispose();
        public virtual int Peek();
        public virtual int Read();
        public virtual string ReadLine();
        public virtual Task<string> ReadLineAsync();
        public virtual string ReadToEnd();
        public virtual Task<string> ReadToEndAsync();
    }
    public class StreamReader : TextReader {
        public StreamReader(Stream stream);
        public StreamReader(Stream stream, Encoding encoding);
        public StreamReader(string path);
        public StreamReader(string path, Encoding encoding);
        public bool EndOfStream { get; }
    }
    public class StringReader : TextReader {
        public StringReader(string s);
    }
    public abstract class TextWriter : IDisposable {
        public abstract Encoding Encoding { get; }
        public virtual string NewLine { get; set; }
        public virtual void Close();
        public void Dispose();
        public virtual void Flush();
        public virtual void Write(object value);
        public virtual void Write(string value);
        public virtual void Write(string format, params object[] arg);
        public virtual void WriteLine();
        public virtual void WriteLine(object value);
        public virtual void WriteLine(string value);
        public virtual void WriteLine(string format, params object[] arg);
        public virtual Task WriteLineAsync(string value);
    }
    public class StreamWriter : TextWriter {
        public StreamWriter(Stream stream);
        public StreamWriter(string path);
        public StreamWriter(string path, bool append);
        public StreamWriter(string path, bool append, Encoding encoding);
        public virtual bool AutoFlush { get; set; }
    }
    public class StringWriter : TextWriter {
        public StringWriter();
        public StringWriter(IFormatProvider formatProvider);
    }

    public static class File {
        public static void AppendAllText(string path, string contents);
        public static void Copy(string sourceFileName, string destFileName);
        public static void Copy(string sourceFileName, string destFileName, bool overwrite);
        public static FileStream Create(string path);
        public static StreamWriter CreateText(string path);
        public static void Delete(string path);
        public static bool Exists(string path);
        public static DateTime GetLastWriteTime(string path);
        public static void Move(string sourceFileName, string destFileName);
        public static FileStream Open(string path, FileMode mode);
        public static FileStream OpenRead(string path);
        public static StreamReader OpenText(string path);
        public static FileStream OpenWrite(string path);
        public static byte[] ReadAllBytes(string path);
        public static string[] ReadAllLines(string path);
        public static string ReadAllText(string path);
        public static string ReadAllText(string path, Encoding encoding);
        public static Task<string> ReadAllTextAsync(string path, CancellationToken cancellationToken = default);
        public static IEnumerable<string> ReadLines(string path);
        public static void WriteAllBytes(string path, byte[] bytes);
        public static void WriteAllLines(string path, IEnumerable<string> contents);
        public static void WriteAllText(string path, string contents);
        public static void WriteAllText(string path, string contents, Encoding encoding);
        public static Task WriteAllTextAsync(string path, string contents, CancellationToken cancellationToken = default);
    }
    public static class Directory {
        public static DirectoryInfo CreateDirectory(string path);
        public static void Delete(string path);
        public static void Delete(string path, bool recursive);
        public static IEnumerable<string> EnumerateFiles(string path);
        public static IEnumerable<string> EnumerateFiles(string path, string searchPattern, SearchOption searchOption);
        public static bool Exists(string path);
        public static string GetCurrentDirectory();
        public static string[] GetDirectories(string path);
        public static string[] GetFiles(string path);
        public static string[] GetFiles(string path, string searchPattern);
        public static string[] GetFiles(string path, string searchPattern, SearchOption searchOption);
    }
    public static class Path {
        public static readonly char AltDirectorySeparatorChar;
        public static readonly char DirectorySeparatorChar;
        public static readonly char PathSeparator;
        public static string ChangeExtension(string path, string extension);
        public static string Combine(params string[] paths);
        public static string GetDirectoryName(string path);
        public static string GetExtension(string path);
        public static string GetFileName(string path);
        public static string GetFileNameWithoutExtension(string path);
        public static string GetFullPath(string path);
        public static string GetRandomFileName();
        public static string GetTempFileName();
        public static string GetTempPath();
        public static bool IsPathRooted(string path);
    }
    public abstract class FileSystemInfo {
        public abstract bool Exists { get; }
        public string Extension { get; }
        public virtual string FullName { get; }
        public DateTime LastWriteTime { get; set; }
        public abstract string Name { get; }
        public abstract void Delete();
    }
    public sealed class DirectoryInfo : FileSystemInfo {
        public DirectoryInfo(string path);
        public DirectoryInfo Parent { get; }
        public void Create();
        public DirectoryInfo[] GetDirectories();
        public FileInfo[] GetFiles();
        public FileInfo[] GetFiles(string searchPattern);
    }
    public sealed class FileInfo : FileSystemInfo {
        public FileInfo(string fileName);
        public DirectoryInfo Directory { get; }
        public string DirectoryName { get; }
        public long Length { get; }
        public FileStream OpenRead();
    }
}
