#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"

#include <cstdint>
#include <vector>

namespace veltramond::languages::vb {

/// Finds the blocks of a text, from `Sub` to `End Sub`, and what somebody has not typed yet or has typed wrong: else a
/// missing `End If` would cost all members behind it.
class BlockFinder {
public:
    /// What has to change so that all blocks match.
    struct Correction {
        enum Kind : uint8_t {
            /// The end of a block is missing before the place.
            MissingEnd,
            /// The same where another end stands for both: `Next j, i`.
            SharedEnd,
            /// The word at the place ends another kind of block.
            WrongEnd,
            /// What begins at the place belongs to no block.
            Stray,
        };
        int32_t place;
        Kind kind;
        /// Stands behind `End`, or is `Next` or `Loop`.
        int32_t wordId;
        /// From where on somebody may have made the mistake, and whether that is about types.
        int32_t startPlace = 0;
        bool isOfTypes = false;
    };
    /// Which lines their indentation tells more of, by the place of their first token.
    enum class Indented : uint8_t { None, Declarations, All };

    /// Indentation counts where blocks do not match, and only there: nobody has to indent his code.
    explicit BlockFinder(const dotnet::DotNetTokenReader& reader, std::vector<Indented> indented = {})
        : reader(reader), indented(std::move(indented)) {}

    /// Looks at the tokens from one place to another, which are whole lines.
    void Find(int32_t start, int32_t end);

    /// The words that begin a block with an end of its own.
    const std::vector<int32_t>& Openings() const { return openings; }
    /// In the order of their places.
    const std::vector<Correction>& Corrections() const { return corrections; }
    /// The lines around the mistakes, for a second search. Empty where there are none.
    std::vector<Indented> FindIndented() const;

private:
    enum class Level : uint8_t { Statement, Lambda, Member, Type };
    struct Block {
        int32_t wordId;
        Level level;
        int32_t place;
        /// Of its first line, in columns.
        int32_t indentation;
        /// Whether its lines stand further right.
        bool isIndented;
        /// How many blocks there are around the innermost type, that included.
        size_t countThroughType;
    };

    static Level LevelOf(int32_t wordId);
    int32_t IdAt(int32_t place) const { return place < end ? reader.IdAt(place) : -1; }
    int32_t FindIndentation() const;
    bool IsDeclaration() const;

    void ReadLine();
    /// These answer the place behind the words that they have read.
    int32_t ReadStatement(int32_t start);
    int32_t ReadMember(int32_t start, int32_t place);
    int32_t ReadEnd(int32_t place);
    /// A word between two parts of a block.
    int32_t ReadMiddle(int32_t place, int32_t blockWordId);
    void ReadNext(int32_t place);
    void ReadVariables();
    void ReadAccessor(int32_t place, int32_t ownerId);
    bool HasAccessors(int32_t place) const;

    void Correct(int32_t place, Correction::Kind kind, int32_t wordId);
    void Open(int32_t place, int32_t wordId, Level level);
    void Close(int32_t place, int32_t wordId);
    /// The block that a word can end, or -1. It may begin with another word that people mix up with this one.
    ptrdiff_t FindBlock(int32_t wordId, bool canBeAlike = false) const;
    size_t CountThroughType() const { return open.empty() ? 0 : open.back().countThroughType; }
    /// Ends blocks whose end is missing before the line, until so many are open.
    void EndBlocks(size_t count);

    const dotnet::DotNetTokenReader& reader;
    const std::vector<Indented> indented;
    std::vector<int32_t> openings;
    std::vector<Correction> corrections;
    std::vector<Block> open;
    int32_t end = 0;
    /// Behind the last member that has ended.
    int32_t memberEnd = 0;

    // The line that is being read

    int32_t lineStart = 0;
    int32_t lineEnd = 0;
    /// Unknown where it is not used.
    int32_t indentation = -1;
};

/// Whether `End` stands there with the word of a block.
bool IsBlockEnd(const dotnet::DotNetTokenReader& reader, int32_t place);

/// Whether the `If` at the place has its code on the lines below it.
bool IsBlockIf(const dotnet::DotNetTokenReader& reader, int32_t place);

/// The place behind attributes and modifiers.
int32_t BehindModifiers(const dotnet::DotNetTokenReader& reader, int32_t place, int32_t end = INT32_MAX);

}  // namespace veltramond::languages::vb
