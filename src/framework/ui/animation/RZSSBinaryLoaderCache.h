#pragma once

#include <string>
#include <vector>

// Animation files that screens load ahead, so that players made in a rush don't wait for the
// storage.
class RZSSBinaryLoaderCache {
public:
    // Counts one more user; false for a missing or damaged file. With its textures the file keeps
    // the pictures that it names, too.
    static bool loadFile(const std::string& name, bool withTextures);
    static void releaseFile(const std::string& name);
    static bool isLoaded(const std::string& name);

    // While it is on, files without users stay: the next screen often needs them again.
    static void setDelayReleaseMode(bool isOn);
};

// The files that one screen loaded ahead.
class MemoryRegistSSD {
public:
    MemoryRegistSSD() = default;
    ~MemoryRegistSSD() { clear(); }
    MemoryRegistSSD(const MemoryRegistSSD&) = delete;
    MemoryRegistSSD& operator=(const MemoryRegistSSD&) = delete;

    void load(const std::vector<std::string>& names, bool withTextures);
    void clear();

private:
    std::vector<std::string> m_names;
};
