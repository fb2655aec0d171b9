#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/Image.h"
#include "sample/resources/Canvas.h"

// The coloured signs of a font, which make-signs has laid side by side.
class SignSheet {
public:
    // The picture, and beside it a text with the signs in their order.
    explicit SignSheet(const std::filesystem::path& picture);

    // In the middle of the cell, as large as fits; nothing when the sheet lacks it.
    void draw(Canvas& canvas, const std::string& sign, const Cell& cell,
              bool isMirrored = false) const;

private:
    engine::Ref<engine::Image> m_picture;
    std::map<std::string, Cell> m_cells;
};
