/*
 * Builds exceptions whose texts are held in shared, unchanging strings, and gets a text out of any
 * caught exception.
 */
#include "veltramond/base/errors.h"

#include "veltramond/base/unicode.h"

namespace veltramond::base {

// The parameter is moved from first, so the UTF-8 copy is made from the member, which is declared
// before narrowMessage.
Exception::Exception(std::u16string message, std::exception_ptr innerException)
    : message(std::make_shared<const std::u16string>(std::move(message))),
      narrowMessage(std::make_shared<const std::string>(ToUtf8(*this->message))),
      innerException(std::move(innerException)) {}

ArgumentException::ArgumentException(std::u16string_view parameterName, std::u16string message,
                                     std::exception_ptr innerException)
    : Exception(parameterName.empty() ? std::move(message) : message + u" (" + std::u16string(parameterName) + u")",
                std::move(innerException)),
      parameterName(std::make_shared<const std::u16string>(parameterName)) {}

std::u16string DescribeException(const std::exception_ptr& exception) {
    if (!exception) return {};
    try {
        // Rethrowing is how the type behind the pointer is found. Exception must be caught before
        // its base std::exception, to give its UTF-16 text directly.
        std::rethrow_exception(exception);
    } catch (const Exception& error) {
        return error.Message();
    } catch (const std::exception& error) {
        return FromUtf8(error.what());
    } catch (...) {
        return u"unknown error";
    }
}

}  // namespace veltramond::base
