#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"

#include <cstdint>
#include <vector>

namespace veltramond::languages::dotnet {

/// Where a token belongs, as its language sees it.
struct TokenLayout {
    enum class Start : uint8_t {
        /// It goes on with the statement before it. On a line of its own it moves with that.
        None,
        /// A statement, a declaration or an item of a list: it stands where all in its block do.
        Item,
        /// It stands below the beginning of the last block that it ends.
        BlockEnd,
    };
    enum class Line : uint8_t {
        AsTyped,
        /// It begins a line.
        Own,
        /// The same, without empty lines before it.
        Next,
        /// It stands behind the token before it, whatever the lines between them.
        Shared,
    };
    /// What belongs between the token and the one before it, on one line.
    enum class Gap : uint8_t { Unchanged, Nothing, Blank };
    enum class Opens : uint8_t {
        Nothing,
        /// A block that belongs to the statement.
        Block,
        /// A single statement that depends on this one.
        Statement,
        /// One that belongs to the line, such as a function among arguments.
        InnerBlock,
    };

    Start start = Start::None;
    Line line = Line::AsTyped;
    Gap gap = Gap::Unchanged;
    Opens opens = Opens::Nothing;
    /// Whether what stands in the block that it opens stands further right.
    bool isIndented = true;
    /// How many blocks end before it.
    int32_t endedBlocks = 0;
    /// The last token of a text with code in it, in which nothing moves. Otherwise its own place.
    int32_t lastPlace = 0;
};

/// Whether an id stands for no token of the language: at the ends of a text, and for characters that begin none.
constexpr bool IsNoToken(int32_t id) {
    return id <= 0;
}

/// The tokens of a text with the lines that they begin and end on.
struct TokenLines {
    const DotNetTokenReader& reader;
    struct Lines {
        int32_t first, last;
    };
    /// By place.
    std::vector<Lines> lines;

    int32_t IdAt(int32_t place) const { return reader.IdAt(place); }
    /// Whether nothing stands between a token and the next one.
    bool TouchesNext(int32_t place) const { return reader.EndOffsetAt(place) == reader.StartOffsetAt(place + 1); }
};

}  // namespace veltramond::languages::dotnet
