#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace veltramond::barcodes {

/// Dark and light squares, light ones at first. Columns count from the left, rows from the top.
class ModuleGrid {
public:
    ModuleGrid(int columns, int rows) : columns(columns), rows(rows), modules(static_cast<size_t>(columns) * rows) {}

    int Columns() const { return columns; }
    int Rows() const { return rows; }
    bool IsDark(int x, int y) const { return modules[IndexOf(x, y)] != 0; }
    void Set(int x, int y, bool isDark) { modules[IndexOf(x, y)] = isDark; }

private:
    size_t IndexOf(int x, int y) const { return static_cast<size_t>(y) * columns + x; }

    int columns;
    int rows;
    std::vector<uint8_t> modules;
};

}  // namespace veltramond::barcodes
