// Everything that is kept between games. Each record is stored as a text with a key, all of them in one encrypted file.
#pragma once
#include <string>

/// Reads and writes the records of records.h. The first call reads the file. After that the texts are in memory.
class SaveData {
public:
    /// The record stored for a key, or `otherwise` when there is none. A field that an older file lacks has its default
    /// value.
    template <class Record>
    static Record GetClass(const std::string& key, const Record& otherwise);
    /// Changes the record in memory only. `Save` writes the file.
    template <class Record>
    static void SetClass(const std::string& key, const Record& record);
    /// Writes all records in the background.
    static void Save();
    /// Writes all records and waits for it. False when that failed; the old file is undamaged then.
    static bool SaveNow();

    /// Waits for the last write and forgets all records. The next call reads the file again.
    static void close();
    static std::string path();
    /// What to tell the player, once, when the file couldn't be read.
    enum Warning { none, olderLoaded, nothingLoaded };
    static Warning takeWarning();
    /// True when saving has failed. It's true only once, until saving works again.
    static bool takeFailure();
};
