#pragma once

namespace engine {
struct Size;
}

extern "C" {
// Measures a text in pixels as the phone draws it, wrapped at the width. The font is a registered
// face or a name. False, with nothing changed, when it can't be measured.
bool getDrawSize(float& width, float& height, unsigned& lines, const char* text, const char* font,
                 float fontSize, float maxWidth);
}
