#pragma once

#include <exception>
#include <memory>
#include <string>
#include <string_view>

namespace veltramond::base {

/// The root of everything that the system throws on purpose. The message is UTF-16, as all text is;
/// what() gives the same in UTF-8 for logs and test runners.
class Exception : public std::exception {
public:
    explicit Exception(std::u16string message, std::exception_ptr innerException = nullptr);

    const std::u16string& Message() const { return *message; }
    std::exception_ptr InnerException() const { return innerException; }
    const char* what() const noexcept override { return narrowMessage->c_str(); }

private:
    // Shared, so that copying a thrown exception cannot throw.
    std::shared_ptr<const std::u16string> message;
    std::shared_ptr<const std::string> narrowMessage;
    std::exception_ptr innerException;
};

/// An argument that the operation cannot take. ParameterName tells which one.
class ArgumentException : public Exception {
public:
    explicit ArgumentException(std::u16string_view parameterName, std::u16string message = u"The argument is not valid.",
                               std::exception_ptr innerException = nullptr);

    const std::u16string& ParameterName() const { return *parameterName; }

private:
    std::shared_ptr<const std::u16string> parameterName;
};

class ArgumentNullException : public ArgumentException {
public:
    explicit ArgumentNullException(std::u16string_view parameterName,
                                   std::u16string message = u"The argument may not be null.")
        : ArgumentException(parameterName, std::move(message)) {}
};

class ArgumentOutOfRangeException : public ArgumentException {
public:
    explicit ArgumentOutOfRangeException(std::u16string_view parameterName,
                                         std::u16string message = u"The argument is out of range.")
        : ArgumentException(parameterName, std::move(message)) {}
};

class InvalidOperationException : public Exception {
public:
    using Exception::Exception;
};

class NotSupportedException : public Exception {
public:
    using Exception::Exception;
};

class NotImplementedException : public Exception {
public:
    using Exception::Exception;
};

class KeyNotFoundException : public Exception {
public:
    using Exception::Exception;
};

class InvalidCastException : public Exception {
public:
    using Exception::Exception;
};

class IndexOutOfRangeException : public Exception {
public:
    using Exception::Exception;
};

class FormatException : public Exception {
public:
    using Exception::Exception;
};

/// An operation that its caller cancelled.
class OperationCanceledException : public Exception {
public:
    using Exception::Exception;
};

/// A file or another thing outside the process that could not be read or written.
class InputOutputException : public Exception {
public:
    using Exception::Exception;
};

/// The text of any exception, for messages and logs.
std::u16string DescribeException(const std::exception_ptr& exception);

}  // namespace veltramond::base
