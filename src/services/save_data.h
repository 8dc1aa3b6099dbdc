// Everything that outlives the game: each record as a text under its key, all of them in one encrypted file.
#pragma once
#include <string>

/// Works with the records of records.h. The first call reads the file; from then on the texts are in memory.
class SaveData {
public:
    /// The record under a key, or `otherwise` when there is none. What an older file lacks keeps its first value.
    template <class Record>
    static Record GetClass(const std::string& key, const Record& otherwise);
    /// Only memory changes; `Save` writes.
    template <class Record>
    static void SetClass(const std::string& key, const Record& record);
    /// Writes all records beside the game, which goes on at once.
    static void Save();
    /// Waits until the file is in place; false when it couldn't be written. The old file is whole then.
    static bool SaveNow();

    /// Ends the writing and forgets the texts: the next call reads the file again.
    static void close();
    static std::string path();
    /// What the player ought to know once when the file couldn't be read.
    enum Warning { none, olderLoaded, nothingLoaded };
    static Warning takeWarning();
    /// True once when nothing can be saved any more, until it works again.
    static bool takeFailure();
};
