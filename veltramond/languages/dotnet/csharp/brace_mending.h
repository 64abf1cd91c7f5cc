#pragma once

#include <cstdint>
#include <vector>

namespace veltramond::languages::csharp {

/// Where a brace is missing: it belongs in front of the token at the place.
struct MissingBrace {
    int32_t place;
    bool isOpening;
};

/// The braces of a text, and the lines between them.
struct BraceLine {
    /// Labels stand where they like, and so do lines that go on with a statement.
    enum Kind : uint8_t { Opening, Closing, Declaration, Statement, Other };

    int32_t place;
    Kind kind;
    /// Whether an opening brace holds values, which stand where they like, too.
    bool isOfValues;
    /// In columns, when the token is the first of its line. Otherwise -1: the line began with another.
    int32_t indentation;
};

/// Finds braces that somebody has not typed yet, by the indentation of the lines: else one of them would cost all members
/// behind it. Gets all braces, and all tokens that begin a line. Answers in the order of the places.
std::vector<MissingBrace> FindMissingBraces(const std::vector<BraceLine>& lines);

}  // namespace veltramond::languages::csharp
