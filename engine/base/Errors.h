#pragma once

#include <exception>
#include <string>

// Misuse raises one of these. What the outside world does (server, store, files) is a value, not an error.
namespace dawn {

class Error : public std::exception {
public:
    explicit Error(std::string message) : message(std::move(message)) {}
    const char* what() const noexcept override { return message.c_str(); }
    const std::string& Message() const { return message; }

private:
    std::string message;
};

class InvalidCast : public Error {
    using Error::Error;
};
class InvalidOperation : public Error {
    using Error::Error;
};
class NotImplemented : public Error {
    using Error::Error;
};
class FileNotFound : public Error {
    using Error::Error;
};
class FormatError : public Error {
    using Error::Error;
};
class SerializationError : public Error {
    using Error::Error;
};
class IndexError : public Error {
    using Error::Error;
};

// The data ended before the reader was done.
class EndOfData : public Error {
    using Error::Error;
};

// The object named was already closed for good.
class Disposed : public Error {
    using Error::Error;
};

// Raised in the wait of whoever cancelled. Never logged.
class Cancelled : public Error {
public:
    Cancelled() : Error("cancelled") {}
};

class ArgumentError : public Error {
public:
    ArgumentError(std::string parameter, const std::string& message)
        : Error(message + " (" + parameter + ")"), parameter(std::move(parameter)) {}
    const std::string& Parameter() const { return parameter; }

private:
    std::string parameter;
};

class ArgumentOutOfRange : public ArgumentError {
public:
    explicit ArgumentOutOfRange(std::string parameter, const std::string& message = "out of range")
        : ArgumentError(std::move(parameter), message) {}
};

}  // namespace dawn
