#pragma once

#include <string>

#include "engine/Color.h"
#include "engine/Node.h"
#include "engine/gl/Quad.h"

namespace engine {

class Texture;

// Writes with the cells of a picture that hold the characters in code order, row by row.
class AtlasLabel : public Node, public Tintable {
public:
    // The cells are measured in points. Without its picture the label shows nothing.
    static AtlasLabel* create(const std::string& text, const std::string& fileName, float cellWidth,
                              float cellHeight, char32_t firstCharacter);

    AtlasLabel();
    ~AtlasLabel() override;
    using Node::init;
    virtual bool initWithText(const std::string& text, const std::string& fileName, float cellWidth,
                              float cellHeight, char32_t firstCharacter);

    const std::string& getString() const { return m_text; }
    virtual void setString(const std::string& text);

    Color3 getColor() const override { return m_color; }
    void setColor(const Color3& color) override;
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override;

    void draw() override;

protected:
    // Fills the quads from the text and sets the content size; subclasses place characters anew.
    virtual void updateAtlasValues();

    Texture* getTexture() const;
    const Size& getCellSize() const { return m_cellSize; }
    int getCellsPerRow() const { return m_cellsPerRow; }
    char32_t getFirstCharacter() const { return m_firstCharacter; }
    QuadBuffer& getQuads() { return m_quads; }
    // The cell of a character at a place; a character outside the sheet gives an empty quad.
    Quad makeQuad(char32_t character, const Point& bottomLeft) const;

private:
    void recolor();

    std::string m_text;
    Ref<Texture> m_texture;
    Size m_cellSize;
    int m_cellsPerRow = 0;
    int m_rows = 0;
    char32_t m_firstCharacter = 0;
    Color3 m_color;
    uint8_t m_opacity = 255;
    QuadBuffer m_quads;
};

}  // namespace engine
