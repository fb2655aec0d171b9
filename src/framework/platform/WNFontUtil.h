#pragma once

#include "engine/Geometry.h"

extern "C" {
// Measures a text in pixels as the phone draws it, wrapped at the width. The font is a registered
// face or a name that the phone knows. False, with nothing changed, when it can't be measured.
bool getDrawSize(float& width, float& height, unsigned& lines, const char* text, const char* font,
                 float fontSize, float maxWidth);
}

namespace lussetApp::util {

class WNFontUtil {
public:
    // The same in points. Without a text, a font or a size there is nothing: false, and all is 0.
    static bool getDrawSize(engine::Size& size, unsigned& lines, const char* text,
                            const char* fontName, float fontSize, float maxWidth);
};

}  // namespace lussetApp::util
