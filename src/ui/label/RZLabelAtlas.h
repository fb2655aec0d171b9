#pragma once

#include "engine/AtlasLabel.h"
#include "engine/Geometry.h"
#include "text/FontCodes.h"
#include "ui/label/FontTypes.h"

namespace rzlayout {
class Layout;
}

// A number in one of the game's digit pictures: font_number_14.png is FONT_TYPE_NUMBER_14. They are
// listed in ui/tables/number-fonts.tsv.
class RZLabelAtlas : public engine::AtlasLabel, public FontCodes, public FontTypes {
public:
    static constexpr engine::Color3 FONT_COLOR_WHITE{255, 255, 255};
    static constexpr engine::Color3 FONT_COLOR_GREEN{0, 255, 0};
    static constexpr engine::Color3 FONT_COLOR_PINK{255, 145, 235};

    // Shows nothing for an unknown type, and when the picture is missing.
    static RZLabelAtlas* create(const std::string& text, int fontType,
                                const engine::Color3& color = FONT_COLOR_WHITE);
    // In the place of the layout.
    static RZLabelAtlas* createWithLayout(const std::string& text, int fontType,
                                          const rzlayout::Layout& layout,
                                          const engine::Color3& color = FONT_COLOR_WHITE);
    // Empty for an unknown type.
    static std::string getTextureFileName(int fontType);

    // Aligns the label sideways, now and whenever its text changes.
    void setAlignment(const engine::Rect& rect, FONT_ALIGNMENT alignment);
    void setString(const std::string& text) override;

private:
    void updateAlignment();

    engine::Rect m_rect;
    // 0 while the label stands where it was put.
    FONT_ALIGNMENT m_alignment = {};
};
