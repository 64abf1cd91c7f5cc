#pragma once

#include "veltramond/base/type.h"

#include <tuple>

namespace veltramond::barcodes {

/// Values that count as one: equal when all of them are, and ordered by the first that differs.
template <class... Items>
using ValueSet = std::tuple<Items...>;

/// The size of a symbol: version 1 has 21 modules a side, each further one 4 more.
enum class QrVersion {
    Version1,
    Version2,
    Version3,
    Version4,
    Version5,
    Version6,
    Version7,
    Version8,
    Version9,
    Version10,
    Version11,
    Version12,
    Version13,
    Version14,
    Version15,
    Version16,
    Version17,
    Version18,
    Version19,
    Version20,
    Version21,
    Version22,
    Version23,
    Version24,
    Version25,
    Version26,
    Version27,
    Version28,
    Version29,
    Version30,
    Version31,
    Version32,
    Version33,
    Version34,
    Version35,
    Version36,
    Version37,
    Version38,
    Version39,
    Version40
};

/// How much of a symbol may be damaged: 7, 15, 25 or 30 %.
enum class QrErrorCorrectionLevel { L = 0, M = 1, Q = 2, H = 3 };

/// What a symbol is written in. Each one holds less than the one before.
enum class QrEncodingMode { Numeric = 0, Alphanumeric = 1, Binary = 2, Kanji = 3 };

}  // namespace veltramond::barcodes

ENUMERATION(veltramond::barcodes::QrVersion, u"QrVersion", {u"Version1", 0}, {u"Version2", 1}, {u"Version3", 2},
            {u"Version4", 3}, {u"Version5", 4}, {u"Version6", 5}, {u"Version7", 6}, {u"Version8", 7}, {u"Version9", 8},
            {u"Version10", 9}, {u"Version11", 10}, {u"Version12", 11}, {u"Version13", 12}, {u"Version14", 13},
            {u"Version15", 14}, {u"Version16", 15}, {u"Version17", 16}, {u"Version18", 17}, {u"Version19", 18},
            {u"Version20", 19}, {u"Version21", 20}, {u"Version22", 21}, {u"Version23", 22}, {u"Version24", 23},
            {u"Version25", 24}, {u"Version26", 25}, {u"Version27", 26}, {u"Version28", 27}, {u"Version29", 28},
            {u"Version30", 29}, {u"Version31", 30}, {u"Version32", 31}, {u"Version33", 32}, {u"Version34", 33},
            {u"Version35", 34}, {u"Version36", 35}, {u"Version37", 36}, {u"Version38", 37}, {u"Version39", 38},
            {u"Version40", 39})
ENUMERATION(veltramond::barcodes::QrErrorCorrectionLevel, u"QrErrorCorrectionLevel", {u"L", 0}, {u"M", 1}, {u"Q", 2},
            {u"H", 3})
ENUMERATION(veltramond::barcodes::QrEncodingMode, u"QrEncodingMode", {u"Numeric", 0}, {u"Alphanumeric", 1}, {u"Binary", 2},
            {u"Kanji", 3})
