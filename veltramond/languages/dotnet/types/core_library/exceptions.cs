// What goes wrong.
namespace System {
    using System.Collections;
    using System.Collections.ObjectModel;

    public class Exception {
        public Exception();
        public Exception(string message);
        public Exception(string message, Exception innerException);
        public virtual IDictionary Data { get; }
        public int HResult { get; set; }
        public virtual string HelpLink { get; set; }
        public Exception InnerException { get; }
        public virtual string Message { get; }
        public virtual string Source { get; set; }
        public virtual string StackTrace { get; }
        public virtual Exception GetBaseException();
    }
    public class AggregateException : Exception {
        public AggregateException(params Exception[] innerExceptions);
        public ReadOnlyCollection<Exception> InnerExceptions { get; }
        public AggregateException Flatten();
        public void Handle(Func<Exception, bool> predicate);
    }
    public class ArgumentException : SystemException {
        public ArgumentException();
        public ArgumentException(string message);
        public ArgumentException(string message, string paramName);
        public virtual string ParamName { get; }
    }
    public class ArgumentNullException : ArgumentException {
        public ArgumentNullException(string paramName);
        public ArgumentNullException(string paramName, string message);
        public static void ThrowIfNull(object argument, string paramName = null);
    }
    public class ArgumentOutOfRangeException : ArgumentException {
        public ArgumentOutOfRangeException(string paramName);
        public ArgumentOutOfRangeException(string paramName, string message);
        public ArgumentOutOfRangeException(string paramName, object actualValue, string message);
        public virtual object ActualValue { get; }
    }
    public class ApplicationException : Exception {
        public ApplicationException();
        public ApplicationException(string message);
        public ApplicationException(string message, Exception innerException);
    }
    public class SystemException : Exception {
        public SystemException();
        public SystemException(string message);
        public SystemException(string message, Exception innerException);
    }
    public class AccessViolationException : SystemException {
        public AccessViolationException();
        public AccessViolationException(string message);
        public AccessViolationException(string message, Exception innerException);
    }
    public class ArithmeticException : SystemException {
        public ArithmeticException();
        public ArithmeticException(string message);
        public ArithmeticException(string message, Exception innerException);
    }
    public class DivideByZeroException : ArithmeticException {
        public DivideByZeroException();
        public DivideByZeroException(string message);
        public DivideByZeroException(string message, Exception innerException);
    }
    public class OverflowException : ArithmeticException {
        public OverflowException();
        public OverflowException(string message);
        public OverflowException(string message, Exception innerException);
    }
    public class FormatException : SystemException {
        public FormatException();
        public FormatException(string message);
        public FormatException(string message, Exception innerException);
    }
    public class IndexOutOfRangeException : SystemException {
        public IndexOutOfRangeException();
        public IndexOutOfRangeException(string message);
        public IndexOutOfRangeException(string message, Exception innerException);
    }
    public class InvalidCastException : SystemException {
        public InvalidCastException();
        public InvalidCastException(string message);
        public InvalidCastException(string message, Exception innerException);
    }
    public class InvalidOperationException : SystemException {
        public InvalidOperationException();
        public InvalidOperationException(string message);
        public InvalidOperationException(string message, Exception innerException);
    }
    public class ObjectDisposedException : InvalidOperationException {
        public ObjectDisposedException();
        public ObjectDisposedException(string message);
        public ObjectDisposedException(string message, Exception innerException);
    }
    public class NotImplementedException : SystemException {
        public NotImplementedException();
        public NotImplementedException(string message);
        public NotImplementedException(string message, Exception innerException);
    }
    public class NotSupportedException : SystemException {
        public NotSupportedException();
        public NotSupportedException(string message);
        public NotSupportedException(string message, Exception innerException);
    }
    public class NullReferenceException : SystemException {
        public NullReferenceException();
        public NullReferenceException(string message);
        public NullReferenceException(string message, Exception innerException);
    }
    public class OperationCanceledException : SystemException {
        public OperationCanceledException();
        public OperationCanceledException(string message);
        public OperationCanceledException(string message, Exception innerException);
    }
    public class OutOfMemoryException : SystemException {
        public OutOfMemoryException();
        public OutOfMemoryException(string message);
        public OutOfMemoryException(string message, Exception innerException);
    }
    public class TimeoutException : SystemException {
        public TimeoutException();
        public TimeoutException(string message);
        public TimeoutException(string message, Exception innerException);
    }
    public class UnauthorizedAccessException : SystemException {
        public UnauthorizedAccessException();
        public UnauthorizedAccessException(string message);
        public UnauthorizedAccessException(string message, Exception innerException);
    }
}
