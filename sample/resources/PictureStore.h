#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "engine/Image.h"

// The pictures of earlier runs, so that a changed table paints only what it touches.
class PictureStore {
public:
    // Whatever all pictures depend on, such as the painter's own code.
    PictureStore(std::filesystem::path folder, std::string_view base);
    // Removes what nobody has asked for.
    ~PictureStore();
    PictureStore(const PictureStore&) = delete;
    PictureStore& operator=(const PictureStore&) = delete;

    // The file's contents. The recipe says all that the picture is made from.
    std::string get(std::string_view recipe, const std::function<engine::Image*()>& paint);

private:
    std::filesystem::path m_folder;
    uint64_t m_base;
    std::set<std::string> m_used;
};
