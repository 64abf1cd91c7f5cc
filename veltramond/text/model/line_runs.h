#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace veltramond::text {

/// One value per line of a text, for texts of millions of lines where neighbours often share a value and lines come and go
/// in the middle. It stores runs of equal lines, in blocks of bounded size: each operation costs a pass over the blocks from
/// the last change to its own place, and one over a block. Lines that were never set have the default value.
template <class T>
class LineRuns {
public:
    struct Run {
        int32_t count;
        T value;
    };

    /// The values of a range of lines.
    std::vector<Run> Get(int32_t firstLine, int32_t lineCount) const {
        std::vector<Run> result;
        int32_t remaining = lineCount;
        auto [block, run, skipped] = Find(firstLine);
        for (; remaining > 0 && block < blocks.size(); ++block, run = 0) {
            const auto& runs = blocks[block].runs;
            for (; remaining > 0 && run < runs.size(); ++run, skipped = 0) {
                int32_t count = std::min(runs[run].count - skipped, remaining);
                result.push_back({count, runs[run].value});
                remaining -= count;
            }
        }
        if (remaining > 0) result.push_back({remaining, T()});
        return result;
    }

    /// Puts other lines, maybe more or fewer, in the place of a range of lines.
    void Replace(int32_t firstLine, int32_t lineCount, const std::vector<Run>& lines) {
        if (firstLine > count) Insert(count, {{firstLine - count, T()}});
        Remove(firstLine, std::min(lineCount, count - firstLine));
        Insert(firstLine, lines);
    }

    template <class Change>
    void ChangeEach(Change change) {
        for (Block& block : blocks) {
            for (Run& run : block.runs) run.value = change(run.value);
        }
    }

private:
    static constexpr size_t MaxRunsPerBlock = 512;
    struct Block {
        std::vector<Run> runs;
        int32_t count = 0;
    };
    struct Place {
        size_t block;
        size_t run;
        /// How many lines of the run lie before the place.
        int32_t skipped;
    };

    struct BlockPlace {
        size_t block = 0;
        int32_t firstLine = 0;
    };

    /// The block that holds a line, or the last one. A change of many lines goes from one to the next, so that the walk from
    /// the last changed block is short.
    BlockPlace FindBlock(int32_t line) const {
        auto [block, firstLine] = lastChanged;
        while (block > 0 && line < firstLine) firstLine -= blocks[--block].count;
        while (block + 1 < blocks.size() && line >= firstLine + blocks[block].count) firstLine += blocks[block++].count;
        return {block, firstLine};
    }

    Place Find(int32_t line) const {
        auto [block, firstLine] = FindBlock(line);
        line -= firstLine;
        if (block == blocks.size()) return {block, 0, line};
        if (line >= blocks[block].count) return {block + 1, 0, line - blocks[block].count};
        size_t run = 0;
        while (line >= blocks[block].runs[run].count) line -= blocks[block].runs[run++].count;
        return {block, run, line};
    }

    /// The place of a line, made the start of a run.
    Place Split(int32_t line) {
        lastChanged = FindBlock(line);
        Place place = Find(line);
        if (place.block == blocks.size() || place.skipped == 0) return place;
        auto& runs = blocks[place.block].runs;
        Run& divided = runs[place.run];
        Run rest{divided.count - place.skipped, divided.value};
        divided.count = place.skipped;
        runs.insert(runs.begin() + place.run + 1, rest);
        return {place.block, place.run + 1, 0};
    }

    void Remove(int32_t line, int32_t lineCount) {
        if (lineCount <= 0) return;
        count -= lineCount;
        Place place = Split(line);
        while (lineCount > 0) {
            Block& block = blocks[place.block];
            auto first = block.runs.begin() + place.run;
            auto last = first;
            for (; last != block.runs.end() && last->count <= lineCount; ++last) {
                lineCount -= last->count;
                block.count -= last->count;
            }
            if (last != block.runs.end()) {
                last->count -= lineCount;
                block.count -= lineCount;
                lineCount = 0;
            }
            block.runs.erase(first, last);
            if (block.runs.empty()) {
                blocks.erase(blocks.begin() + place.block);
                if (lastChanged.block == blocks.size()) lastChanged = {};
            } else {
                ++place.block;
            }
            place.run = 0;
        }
    }

    void Insert(int32_t line, const std::vector<Run>& lines) {
        if (blocks.empty()) blocks.emplace_back();
        Place place = Split(line);
        if (place.block == blocks.size()) place = {blocks.size() - 1, blocks.back().runs.size(), 0};
        Block& block = blocks[place.block];
        for (const Run& run : lines) {
            block.count += run.count;
            count += run.count;
        }
        bool continuesRun = lines.size() == 1 && place.run > 0 && block.runs[place.run - 1].value == lines.front().value;
        if (continuesRun) {
            block.runs[place.run - 1].count += lines.front().count;
            return;
        }
        block.runs.insert(block.runs.begin() + place.run, lines.begin(), lines.end());
        if (block.runs.size() > MaxRunsPerBlock) Divide(place.block);
    }

    /// Halves are half full, so that a block is not divided again soon.
    void Divide(size_t index) {
        std::vector<Run> runs = std::move(blocks[index].runs);
        std::vector<Block> parts;
        for (size_t start = 0; start < runs.size(); start += MaxRunsPerBlock / 2) {
            size_t end = std::min(runs.size(), start + MaxRunsPerBlock / 2);
            Block& part = parts.emplace_back();
            part.runs.assign(runs.begin() + start, runs.begin() + end);
            for (const Run& run : part.runs) part.count += run.count;
        }
        blocks.erase(blocks.begin() + index);
        blocks.insert(blocks.begin() + index, parts.begin(), parts.end());
    }

    std::vector<Block> blocks;
    int32_t count = 0;
    BlockPlace lastChanged;
};

}  // namespace veltramond::text
