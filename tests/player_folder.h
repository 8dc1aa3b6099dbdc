// Where a test's game saves: a folder that nobody has used, gone when the next one begins.
#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

#include "services/save_data.h"

inline std::string freshFolder() {
    struct Folder {
        std::string path;
        void leave() {
            SaveData::close();
            if (!path.empty()) std::filesystem::remove_all(path);
        }
        ~Folder() { leave(); }
    };
    static Folder folder;
    folder.leave();
    folder.path = (std::filesystem::temp_directory_path() / "quorvane-XXXXXX").string();
    if (!mkdtemp(folder.path.data())) std::abort();
    return folder.path;
}
