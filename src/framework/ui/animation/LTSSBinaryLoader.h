#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/ui/animation/LTSSData.h"

// Reads animation files (".ssd"). Whatever they hold, every index of the result is valid.
class LTSSBinaryLoader {
public:
    // Null when the file is missing or damaged. All who use a file at the same time share it. Main
    // thread only.
    static std::shared_ptr<const LTSSBinaryLoader> loadFromFile(const std::string& name);
    static std::unique_ptr<const LTSSBinaryLoader> loadFromBinary(std::string_view bytes);
    // For a file that may change: the next who asks reads it anew.
    static void forget(const std::string& name);

    const LTSSData* getSSData() const { return &m_data; }
    // Only those that a part uses.
    const std::vector<std::string>& getImageFiles() const { return m_images; }

private:
    bool load(std::string_view bytes);
    void dropUnusedImages();

    LTSSData m_data;
    std::vector<std::string> m_images;
};
