// Reflection, diagnostics, and how components tell each other of changes.
namespace System.ComponentModel {
    public interface INotifyPropertyChanged {
        event PropertyChangedEventHandler PropertyChanged;
    }
    public delegate void PropertyChangedEventHandler(object sender, PropertyChangedEventArgs e);
    public class PropertyChangedEventArgs : EventArgs {
        public PropertyChangedEventArgs(string propertyName);
        public virtual string PropertyName { get; }
    }
    public class CancelEventArgs : EventArgs {
        public CancelEventArgs();
        public bool Cancel { get; set; }
    }
    public class DefaultValueAttribute : Attribute {
        public DefaultValueAttribute(object value);
    }
    public class DescriptionAttribute : Attribute {
        public DescriptionAttribute(string description);
    }
    public enum EditorBrowsableState { Always, Never, Advanced }
    public sealed class EditorBrowsableAttribute : Attribute {
        public EditorBrowsableAttribute(EditorBrowsableState state);
    }
}

namespace System.Diagnostics {
    public static class Debug {
        public static void Assert(bool condition);
        public static void Assert(bool condition, string message);
        public static void Fail(string message);
        public static void Write(string message);
        public static void WriteLine(string message);
        public static void WriteLine(object value);
    }
    public sealed class ConditionalAttribute : Attribute {
        public ConditionalAttribute(string conditionString);
    }
    public class Process : IDisposable {
        public Process();
        public int ExitCode { get; }
        public int Id { get; }
        public string ProcessName { get; }
        public System.IO.StreamReader StandardError { get; }
        public System.IO.StreamWriter StandardInput { get; }
        public System.IO.StreamReader StandardOutput { get; }
        public ProcessStartInfo StartInfo { get; set; }
        public void Dispose();
        public static Process GetCurrentProcess();
        public void Kill();
        public bool Start();
        public static Process Start(string fileName);
        public static Process Start(string fileName, string arguments);
        public void WaitForExit();
    }
    public sealed class ProcessStartInfo {
        public ProcessStartInfo();
        public ProcessStartInfo(string fileName);
        public ProcessStartInfo(string fileName, string arguments);
        public string Arguments { get; set; }
        public bool CreateNoWindow { get; set; }
        public string FileName { get; set; }
        public bool RedirectStandardError { get; set; }
        public bool RedirectStandardInput { get; set; }
        public bool RedirectStandardOutput { get; set; }
        public bool UseShellExecute { get; set; }
        public string WorkingDirectory { get; set; }
    }
    public class Stopwatch {
        public static readonly long Frequency;
        public Stopwatch();
        public TimeSpan Elapsed { get; }
        public long ElapsedMilliseconds { get; }
        public long ElapsedTicks { get; }
        public bool IsRunning { get; }
        public static long GetTimestamp();
        public void Reset();
        public void Restart();
        public void Start();
        public static Stopwatch StartNew();
        public void Stop();
    }
}

namespace System.Reflection {
    public enum BindingFlags {
        Default, IgnoreCase, DeclaredOnly, Instance, Static, Public, NonPublic, FlattenHierarchy, InvokeMethod, CreateInstance,
        GetField, SetField, GetProperty, SetProperty
    }
    public class TargetInvocationException : Exception {
        public TargetInvocationException(string message, Exception inner);
    }
    public abstract class Assembly {
        public virtual string FullName { get; }
        public virtual string Location { get; }
        public static Assembly GetEntryAssembly();
        public static Assembly GetExecutingAssembly();
        public virtual System.IO.Stream GetManifestResourceStream(string name);
        public virtual Type GetType(string name);
        public virtual Type[] GetTypes();
        public static Assembly Load(string assemblyString);
    }
    public abstract class MemberInfo {
        public abstract Type DeclaringType { get; }
        public abstract string Name { get; }
        public abstract object[] GetCustomAttributes(bool inherit);
        public abstract bool IsDefined(Type attributeType, bool inherit);
    }
    public abstract class MethodBase : MemberInfo {
        public bool IsPublic { get; }
        public bool IsStatic { get; }
        public abstract ParameterInfo[] GetParameters();
        public object Invoke(object obj, object[] parameters);
    }
    public abstract class ConstructorInfo : MethodBase {
    }
    public abstract class MethodInfo : MethodBase {
        public virtual Type ReturnType { get; }
    }
    public abstract class FieldInfo : MemberInfo {
        public abstract Type FieldType { get; }
        public abstract object GetValue(object obj);
        public void SetValue(object obj, object value);
    }
    public abstract class PropertyInfo : MemberInfo {
        public virtual MethodInfo GetMethod { get; }
        public virtual MethodInfo SetMethod { get; }
        public abstract bool CanRead { get; }
        public abstract bool CanWrite { get; }
        public abstract Type PropertyType { get; }
        public virtual object GetValue(object obj);
        public virtual void SetValue(object obj, object value);
    }
    public class ParameterInfo {
        public virtual string Name { get; }
        public virtual Type ParameterType { get; }
    }
}
