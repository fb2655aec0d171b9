/*
 * Draws text from a sheet of equally large cells, in which the characters follow each other by
 * code from a first one on. setString() turns the text into one quad for each character, and
 * draw() hands these to the renderer with the sheet's texture. Changes of colour or opacity only
 * recolour the existing quads.
 */
#include "engine/AtlasLabel.h"

#include "engine/Director.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "engine/gl/ProgramCache.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Utf8.h"

namespace engine {

AtlasLabel* AtlasLabel::create(const std::string& text, const std::string& fileName,
                               float cellWidth, float cellHeight, char32_t firstCharacter) {
    return makeBy<AtlasLabel>(&AtlasLabel::initWithText, text, fileName, cellWidth, cellHeight,
                              firstCharacter);
}

AtlasLabel::AtlasLabel() = default;
AtlasLabel::~AtlasLabel() = default;

// Answers true even if the sheet can't be loaded; draw() then shows nothing. The text comes last
// because its quads are built from the cell sizes and counts set before.
bool AtlasLabel::initWithText(const std::string& text, const std::string& fileName, float cellWidth,
                              float cellHeight, char32_t firstCharacter) {
    m_texture = TextureCache::instance().add(fileName);
    if (m_texture && cellWidth > 0 && cellHeight > 0) {
        const Size sheet = m_texture->getContentSize();
        m_cellSize = {cellWidth, cellHeight};
        // The cast drops a partial cell at the edge: a sheet 165 wide with cells of 16 has 10 in a
        // row.
        m_cellsPerRow = static_cast<int>(sheet.width / cellWidth);
        m_rows = static_cast<int>(sheet.height / cellHeight);
        m_firstCharacter = firstCharacter;
    }
    setString(text);
    return true;
}

Texture* AtlasLabel::getTexture() const {
    return m_texture;
}

// An unchanged text returns early without rebuilding the quads. An empty one always goes through,
// so that a new label, whose text is empty as well, still gets its content size.
void AtlasLabel::setString(const std::string& text) {
    // Gauges write the same text in every frame.
    if (!text.empty() && text == m_text) {
        return;
    }
    m_text = text;
    updateAtlasValues();
}

void AtlasLabel::setColor(const Color3& color) {
    m_color = color;
    recolor();
}

void AtlasLabel::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    recolor();
}

void AtlasLabel::recolor() {
    for (Quad& quad : m_quads.edit()) {
        // The namespace is needed because the member setColor() would otherwise hide the function
        // for quads.
        engine::setColor(quad, vertexColor(m_color, m_opacity, true));
    }
}

// Counts characters rather than bytes, so a character of several bytes in UTF-8 takes one quad and
// one cell of width. With cells 20 wide the third character starts at 40.
void AtlasLabel::updateAtlasValues() {
    m_quads.resize(utf8Length(m_text));
    const std::span<Quad> quads = m_quads.edit();
    Utf8Stepper step(m_text);
    for (size_t i = 0; i < quads.size() && step.next(); ++i) {
        quads[i] = makeQuad(step.character(), {i * m_cellSize.width, 0});
    }
    setContentSize({quads.size() * m_cellSize.width, m_cellSize.height});
}

Quad AtlasLabel::makeQuad(char32_t character, const Point& bottomLeft) const {
    Quad quad;
    // Subtracts in signed 64 bits, since char32_t is unsigned and would wrap around: with '0' as
    // the first character, '/' gives -1.
    const int64_t cell = int64_t{character} - int64_t{m_firstCharacter};
    if (cell < 0 || cell >= int64_t{m_cellsPerRow} * m_rows) {
        // A character that the sheet lacks keeps its place in the line but gets no picture.
        return quad;
    }
    const Size sheet = m_texture->getContentSize();
    // Cells are counted along the rows from the top left. With '0' first and 10 cells in a row,
    // 'A' is cell 65 - 48 = 17, so column 7 of row 1; cells of 16 by 20 put it at left 112, top
    // 20.
    const float left = static_cast<float>(cell % m_cellsPerRow) * m_cellSize.width;
    const float top = static_cast<float>(cell / m_cellsPerRow) * m_cellSize.height;
    setPositions(quad, Rect(bottomLeft, m_cellSize));
    // Divides by the sheet's size to get texture coordinates as fractions from 0 to 1.
    setTexCoords(quad, left / sheet.width, top / sheet.height,
                 (left + m_cellSize.width) / sheet.width, (top + m_cellSize.height) / sheet.height);
    engine::setColor(quad, vertexColor(m_color, m_opacity, true));
    return quad;
}

void AtlasLabel::draw() {
    // A label without a texture, fully transparent or without characters costs no draw call.
    if (m_texture && m_opacity > 0 && m_quads.size() > 0) {
        Renderer::instance().draw(
            m_quads.place(getWorldMatrix(), getWorldRevision()),
            {m_texture, ProgramCache::instance().forTextures(m_texture->getFormat()),
             Blending::kPremultiplied});
    }
}

}  // namespace engine
