#pragma once

#include "app/core/known_file.h"
#include "app/core/save_note.h"
#include "veltramond/text/model/text_snapshot.h"

#include <memory>
#include <vector>

namespace veltramond::app {

/// A text on its way into a file. All of it is as it was when the user asked for it, whatever becomes of the document since.
struct FileSave {
    /// Stands for the file that the text makes; 0 when the encoding lacks a character. Not for the user-interface thread.
    int64_t CountFingerprint() const { return FingerprintOf(text->TextData(), lineTerminator, *encoding); }
    /// What is known of the file when it holds the text in this encoding.
    KnownFile WrittenIn(const base::Encoding& writtenEncoding) const;

    std::filesystem::path path;
    base::Ref<text::TextSnapshot> text;
    text::LineTerminator lineTerminator;
    const base::Encoding* encoding;
    /// What the text goes back to.
    KnownFile known;
    int64_t time = SaveNote::Now();
    /// How the file looks whose content may be lost, since it was compared. None for any: the user has agreed.
    std::optional<FileStamp> replaced;
    /// It goes on when the user has answered.
    bool isAsking = false;
};

/// The saves of all documents, also of those that were closed since: they end when the file is written or the user does not
/// agree.
class FileSaves : public base::Object {
    CLASS(FileSaves, base::Object)
public:
    /// One after the other for each file, so that the newest text is written last. It is under way until nobody holds the
    /// answer any more.
    base::Task<std::shared_ptr<const void>> TakeTurn(std::shared_ptr<FileSave> save);
    /// The file is about to hold a text with this fingerprint: see SaveNote. Does not wait for a disk that doesn't answer.
    base::Task<bool> NoteBegin(const FileSave& save, int64_t fingerprint);
    /// The later texts of the same document go back to what was written.
    void NoteEnd(const FileSave& save, const KnownFile& written);
    void SetIsAsking(FileSave& save, bool value);

    /// The files that will be written, as soon as their disks let them, without anybody's answer.
    std::vector<std::filesystem::path> ExpectedFiles() const;
    /// Ends when there are none.
    base::Task<> WhenWritten();

    /// Where the notes are.
    void SetFolder(std::filesystem::path value) { folder = std::move(value); }
    /// When the user asked for the first save that is still under way. Now if there is none.
    int64_t FirstTime() const;

private:
    struct Place {
        std::shared_ptr<FileSave> save;
        base::Task<> end;
    };

    void TellIfAllAreWritten();

    std::filesystem::path folder;
    std::vector<Place> places;
    /// Who waits for all of them.
    std::vector<base::TaskSource<>> waiting;
};

}  // namespace veltramond::app
