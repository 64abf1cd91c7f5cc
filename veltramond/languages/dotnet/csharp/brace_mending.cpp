#include "veltramond/languages/dotnet/csharp/brace_mending.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace veltramond::languages::csharp {
namespace {

/// One way to mend a text: the first places where a brace may be missing are passed over, since lines of real code do not
/// always stand where they should.
class Mender {
public:
    Mender(const std::vector<BraceLine>& lines, int32_t passedCount) : lines(lines), passedCount(passedCount) {
        for (const BraceLine& line : lines) {
            if (line.kind == BraceLine::Opening) ++missingClosing;
            if (line.kind == BraceLine::Closing) --missingClosing;
        }
        missingOpening = -missingClosing;
        Run();
    }

    /// How many braces do not stand below their partner, or have none.
    int32_t Disorder() const { return disorder + int32_t(open.size()); }
    /// Whether there are other ways.
    bool HasPassedAll() const { return passedCount == 0; }
    std::vector<MissingBrace> TakeFound() {
        std::ranges::stable_sort(found, {}, &MissingBrace::place);
        return std::move(found);
    }

private:
    struct Block {
        int32_t indentation;
        bool isOfValues;
        size_t opening;
        /// Of its first line.
        int32_t contentIndentation = -1;
    };

    void Run() {
        for (size_t i = 0; i < lines.size(); ++i) {
            const BraceLine& line = lines[i];
            if (line.indentation >= 0) {
                // Of two braces below each other, one is too many, and none is missing between them.
                bool isDoubled = line.kind == BraceLine::Opening && !open.empty() && open.back().opening + 1 == i;
                if (line.kind != BraceLine::Other && !isDoubled) CloseBlocksBefore(line);
                lineIndentation = line.indentation;
                lineStart = i;
            }
            if (line.kind == BraceLine::Opening) {
                open.push_back({lineIndentation, line.isOfValues, i});
            } else if (line.kind == BraceLine::Closing) {
                Close(i);
            }
        }
    }

    bool Pass() { return passedCount > 0 && passedCount-- > 0; }

    /// Whether lines in the innermost block stand deeper than the block. While it has none, the ones around it tell.
    bool IsInnermostIndented() const {
        for (size_t i = open.size(); i-- > 0;)
            if (open[i].contentIndentation >= 0) return open[i].contentIndentation > open[i].indentation;
        return false;
    }

    void CloseBlocksBefore(const BraceLine& line) {
        while (!open.empty() && missingClosing > 0) {
            int32_t indentation = open.back().indentation;
            bool isOutside =
                line.kind == BraceLine::Closing ? line.indentation < indentation : line.indentation <= indentation;
            bool isValue = open.back().isOfValues && line.kind == BraceLine::Statement;
            if (!isOutside || isValue || !IsInnermostIndented() || Pass()) break;
            found.push_back({line.place, false});
            --missingClosing;
            open.pop_back();
        }
        bool isContent = !open.empty() && line.kind != BraceLine::Closing && line.kind != BraceLine::Opening;
        if (isContent && open.back().contentIndentation < 0) open.back().contentIndentation = line.indentation;
    }

    void Close(size_t index) {
        int32_t indentation = open.empty() ? -1 : open.back().indentation;
        bool isFirst = lines[index].indentation >= 0;
        // Values are closed anywhere. Behind others on their line, so are blocks that begin there.
        bool isOfValues = !open.empty() && open.back().isOfValues;
        bool isOfLine = !isFirst && !open.empty() && open.back().opening >= lineStart;
        bool isTooDeep = lineIndentation > indentation && !isOfValues && !isOfLine;
        if (missingOpening > 0 && isTooDeep && !Pass()) {
            found.push_back({isFirst ? FindBlockBefore(index) : lines[lineStart].place, true});
            --missingOpening;
            return;
        }
        if (isFirst && lines[index].indentation != indentation) ++disorder;
        if (open.empty()) return;
        Block block = open.back();
        open.pop_back();
        // What stands in the inner one of two doubled braces was meant for the outer one.
        bool isDoubled = !open.empty() && open.back().indentation == block.indentation && open.back().contentIndentation < 0;
        if (isDoubled) open.back().contentIndentation = block.contentIndentation;
    }

    /// The lines that stand deeper than a closing brace are its block.
    int32_t FindBlockBefore(size_t index) const {
        size_t first = open.empty() ? 0 : open.back().opening + 1;
        int32_t place = lines[index].place;
        for (size_t i = index; i-- > first;) {
            if (lines[i].indentation < 0) continue;
            if (lines[i].indentation <= lines[index].indentation) break;
            place = lines[i].place;
        }
        return place;
    }

    const std::vector<BraceLine>& lines;
    int32_t passedCount;
    std::vector<Block> open;
    std::vector<MissingBrace> found;
    int32_t missingClosing = 0;
    int32_t missingOpening = 0;
    int32_t lineIndentation = 0;
    size_t lineStart = 0;
    int32_t disorder = 0;
};

}  // namespace

std::vector<MissingBrace> FindMissingBraces(const std::vector<BraceLine>& lines) {
    constexpr int32_t MostWays = 12;
    std::optional<Mender> best(std::in_place, lines, 0);
    for (int32_t passedCount = 1; passedCount < MostWays && best->Disorder() > 0; ++passedCount) {
        Mender other(lines, passedCount);
        if (!other.HasPassedAll()) break;
        if (other.Disorder() < best->Disorder()) best.emplace(std::move(other));
    }
    return best->TakeFound();
}

}  // namespace veltramond::languages::csharp
