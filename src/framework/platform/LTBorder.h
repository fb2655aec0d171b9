#pragma once

#include <array>
#include <string>

#include "engine/Geometry.h"
#include "engine/Texture.h"
#include "framework/platform/LTDraw.h"

namespace lussetBase {

// Fills the bars that the design space leaves on the screen with a picture each: those above and
// below, or those at the sides.
class LTBorder : public LTDraw {
public:
    using Pair = std::array<engine::Rect, 2>;

    static LTBorder* shared();

    // Takes effect with reloadTextures().
    void setImages(std::string top, std::string bottom, std::string left, std::string right);
    // After a change of images or of the screen; the next draw() lays everything out anew.
    void reloadTextures();
    void draw() override;

    // Where the pictures go, in pixels from the lower left. They touch the design space, keep their
    // shape, are never made smaller and reach over the edge of the screen.
    static Pair placeAboveAndBelow(const engine::Size& frame, const engine::Rect& viewport,
                                   float heightMargin, const engine::Size& top,
                                   const engine::Size& bottom);
    static Pair placeAtSides(const engine::Size& frame, const engine::Rect& viewport,
                             const engine::Size& left);

private:
    void layOut();

    std::array<std::string, 4> m_images;
    std::array<engine::Ref<engine::Texture>, 2> m_textures;
    Pair m_places;
    bool m_isLaidOut = false;
};

}  // namespace lussetBase
