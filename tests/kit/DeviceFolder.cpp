/*
 * Creates a folder of a unique name in the system's temporary directory and removes it with its
 * contents; files are read whole as bytes.
 */
#include "tests/kit/DeviceFolder.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

DeviceFolder::DeviceFolder() : m_path(std::filesystem::temp_directory_path() / "device-XXXXXX") {
    // Replaces the X's in the string itself, so m_path then holds the real name.
    if (!::mkdtemp(m_path.data())) {
        throw std::runtime_error("no temporary folder");
    }
}

DeviceFolder::~DeviceFolder() {
    // Takes the error instead of an exception, which a destructor mustn't let out.
    std::error_code ignored;
    std::filesystem::remove_all(m_path, ignored);
}

std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
