/*
 * Loads a picture and the list of cells beside it, from which draw copies one sign at a time.
 */
#include "sample/resources/SignSheet.h"

#include <fstream>

#include "sample/resources/Containers.h"

SignSheet::SignSheet(const std::filesystem::path& picture)
    : m_picture(engine::Image::createFromMemory(readWhole(picture), "png")) {
    std::ifstream list(std::filesystem::path(picture).replace_extension("txt"));
    Cell cell;
    std::string sign;
    // The picture is tested first: without one no cell is listed, so draw finds nothing and never
    // follows the null pointer.
    while (m_picture && list >> sign >> cell.x >> cell.y >> cell.width >> cell.height) {
        m_cells[sign] = cell;
    }
}

void SignSheet::draw(Canvas& canvas, const std::string& sign, const Cell& cell,
                     bool isMirrored) const {
    if (const auto found = m_cells.find(sign); found != m_cells.end()) {
        canvas.picture(*m_picture, found->second, cell, isMirrored);
    }
}
