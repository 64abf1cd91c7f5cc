#pragma once

#include "veltramond/base/task.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_file_format.h"

#include <filesystem>
#include <optional>

namespace veltramond::app {

/// How a file looks from outside. Two that differ are two contents. The time alone is too coarse for programs that write one
/// right after the other.
struct FileStamp {
    using Time = std::filesystem::file_time_type;

    bool operator==(const FileStamp&) const = default;
    bool Exists() const { return time != Time::min(); }
    /// One that comes from the last run has its time only.
    bool IsSame(const FileStamp& other) const;
    /// Whether both are names of one file: as long as nobody has moved it, since a new file may get the place of an old one.
    bool IsSameFile(const FileStamp& other) const;

    /// The earliest time of all where there is no file.
    Time time = Time::min();
    uint64_t disk = 0;
    uint64_t place = 0;
    uint64_t size = 0;
};

/// What the disk says about a path. Where it says nothing, each of them is false.
struct FileSight {
    /// Not for the user-interface thread.
    static FileSight Of(const std::filesystem::path& path);
    static base::Task<FileSight> OfAsync(std::filesystem::path path);
    /// Whether the first save is to make the file.
    bool IsNewFile() const { return isMissing && hasFolder; }

    FileStamp stamp;
    bool isFolder = false;
    bool isMissing = false;
    /// Whether the folder is there in which the path lies.
    bool hasFolder = false;
};

/// What a file was when a text was last read from it or written into it. Whoever keeps an unsaved text keeps this beside it:
/// by this alone one can tell later whether others have changed the file since.
struct KnownFile {
    /// Stands for what the file held then; 0 when nobody knows. Not for the user-interface thread.
    int64_t CountFingerprint() const;

    FileStamp stamp;
    text::TextFileFormat format;
    /// As long as this is 0, the text tells it.
    int64_t fingerprint = 0;
    std::optional<text::StringTree> text;
};

/// Stands for what a file holds; 0 when it cannot be read. Not for the user-interface thread.
int64_t FingerprintOf(const std::filesystem::path& path);
/// For the file that the text would make; 0 when the encoding lacks a character.
int64_t FingerprintOf(const text::StringTree& text, text::LineTerminator lineTerminator, const base::Encoding& encoding);

}  // namespace veltramond::app
