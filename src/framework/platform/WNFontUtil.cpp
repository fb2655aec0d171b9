/*
 * Lets Java measure a text in pixels and gives the game the size in points. The C function asks
 * Java and the class wraps it: it screens the input, scales it up on the way in and scales the
 * result down on the way out.
 */
#include "framework/platform/WNFontUtil.h"

#include <cmath>

#include "engine/Director.h"
#include "engine/JavaClass.h"
#include "framework/core/LTFontLoader.h"

namespace {

const engine::JavaClass g_fontUtil(JAVA_PACKAGE "LTFontUtil");

}  // namespace

bool getDrawSize(float& width, float& height, unsigned& lines, const char* text, const char* font,
                 float fontSize, float maxWidth) {
    const std::string file = lussetBase::LTFontLoader::getImp()->getTypeface(font);
    const auto measured =
        g_fontUtil.getObject("getDrawSize", JAVA_PACKAGE "LTFontUtil$TextProperty", text,
                             file.empty() ? font : file.c_str(), fontSize, maxWidth);
    if (!measured) {
        return false;
    }
    width = static_cast<float>(measured->getInt("m_width"));
    height = static_cast<float>(measured->getInt("m_height"));
    lines = static_cast<unsigned>(measured->getInt("m_stringLength"));
    return true;
}

bool lussetApp::util::WNFontUtil::getDrawSize(engine::Size& size, unsigned& lines, const char* text,
                                              const char* fontName, float fontSize,
                                              float maxWidth) {
    size = {};
    lines = 0;
    const float scale = engine::Director::instance().getContentScaleFactor();
    float width = 0;
    float height = 0;
    // The leading :: picks the C function; without it the name would mean this method.
    if (!text || !fontName || fontSize <= 0 ||
        !::getDrawSize(width, height, lines, text, fontName, fontSize * scale, maxWidth * scale)) {
        return false;
    }
    // With a scale of 2, a 12 point font is measured at 24 pixels, and a width of 101 pixels comes
    // back as 50.5 points.
    size = engine::Size{std::trunc(width), std::trunc(height)} / scale;
    return true;
}
