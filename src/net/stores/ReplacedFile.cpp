#include "net/stores/ReplacedFile.h"

#include <filesystem>

bool keepReplacedFile(const std::string& path) {
    namespace fs = std::filesystem;
    std::error_code error;
    std::string kept;
    for (int i = 1; kept.empty() || fs::exists(kept, error); ++i) {
        kept = path + ".replaced-" + std::to_string(i);
    }
    // A journal that stayed behind would be played into the new database.
    fs::rename(path + "-journal", kept + "-journal", error);
    fs::rename(path, kept, error);
    return !fs::exists(path, error) && !fs::exists(path + "-journal", error);
}
