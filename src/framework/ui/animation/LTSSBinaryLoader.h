#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/ui/animation/LTSSData.h"

// Reads animation files (".ssd"). Whatever they hold, every index of the result is valid.
class LTSSBinaryLoader {
public:
    // Null when the file is missing or damaged.
    static std::unique_ptr<LTSSBinaryLoader> loadFromFile(const std::string& name);
    static std::unique_ptr<LTSSBinaryLoader> loadFromBinary(std::string_view bytes);

    // All images that a file names, without reading the rest of it.
    static std::vector<std::string> readImageFiles(std::string_view bytes);

    LTSSData* getSSData() { return &m_data; }
    // Only those that a part uses.
    const std::vector<std::string>& getImageFiles() const { return m_images; }

private:
    bool load(std::string_view bytes);
    void dropUnusedImages();

    LTSSData m_data;
    std::vector<std::string> m_images;
};
