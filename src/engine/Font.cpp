/*
 * Breaks UTF-8 text into lines, measures them, and rasterises them with FreeType into a picture of
 * one coverage byte per pixel. Measuring and drawing take the same path: a sized font comes from a
 * shared cache, the line breaker adds up glyph advances, and drawing then pastes the same cached
 * glyphs. Glyphs are rendered on first use and kept until the fonts are purged. The cache and the
 * built-in face have no lock, so calls from several threads must not overlap.
 */
#include "engine/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <unordered_map>

#include "engine/Image.h"
#include "framework/core/CharacterRange.h"
#include "framework/core/LTFontLoader.h"
#include "framework/core/Utf8.h"

namespace engine {
namespace {

// Fonts with Japanese glyphs that phones and desktops have.
constexpr const char* kBuiltInFonts[] = {
    "/system/fonts/NotoSansCJK-Regular.ttc",
    "/system/fonts/DroidSansFallback.ttf",
    "/usr/share/fonts/opentype/ipafont-gothic/ipagp.ttf",
    "/usr/share/fonts/truetype/fonts-japanese-gothic.ttf",
};

struct Glyph {
    int advance = 0;
    // Of the bitmap, from the pen on the base line.
    int left = 0;
    // Rows from the base line up to the bitmap's top edge, so height - top is what hangs below: 12
    // rows with a top of 8 reach 4 below.
    int top = 0;
    int width = 0;
    int height = 0;
    std::vector<uint8_t> coverage;
};

using FaceHandle = std::unique_ptr<FT_FaceRec, decltype(&FT_Done_Face)>;

FaceHandle openFace(const std::string& path) {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    FT_Face face = nullptr;
    if (!path.empty()) {
        FT_New_Face(library, path.c_str(), 0, &face);
    }
    return {face, FT_Done_Face};
}

// The first font of the list that opens stays open for the rest of the process; null if none does.
// Fonts of different sizes borrow it, so they must not free it.
FT_Face builtInFace() {
    static const FaceHandle face = [] {
        FaceHandle found{nullptr, FT_Done_Face};
        for (const char* path : kBuiltInFonts) {
            if (!found) {
                found = openFace(path);
            }
        }
        return found;
    }();
    return face.get();
}

// A face in one size, with the glyphs it has drawn.
class SizedFont {
public:
    // FreeType counts sizes in 1/64 pixel: 12.5 becomes 800. At 72 dpi a point is a pixel. The
    // body asks glyph() for samples, which needs m_size and m_face to be set by then. Without any
    // face both heights stay 0.
    SizedFont(const std::string& path, float size)
        : m_size(std::lround(std::clamp(size, 1.0f, 1000.0f) * 64)), m_own(openFace(path)) {
        m_face = m_own ? m_own.get() : builtInFace();
        if (m_face) {
            FT_Set_Char_Size(m_face, 0, m_size, 72, 72);
            const FT_Size_Metrics& metrics = m_face->size->metrics;
            // A Latin font's lines are too low for the kanji that another one lends it.
            m_ascent =
                std::max(static_cast<int>(std::ceil(metrics.ascender / 64.0)), glyph(U'驚').top);
            int descent = static_cast<int>(std::ceil(-metrics.descender / 64.0));
            // Fonts for square characters leave too little room below the line for others.
            for (const char32_t letter : {U'g', U'j'}) {
                descent = std::max(descent, glyph(letter).height - glyph(letter).top);
            }
            m_lineHeight = m_ascent + descent;
        }
    }

    int ascent() const { return m_ascent; }
    int lineHeight() const { return m_lineHeight; }

    // An entry is made even if drawing fails, so a failure isn't tried again. References stay good
    // while the map grows, because unordered_map doesn't move its elements.
    const Glyph& glyph(char32_t character) {
        const auto [entry, isNew] = m_glyphs.try_emplace(character);
        if (isNew) {
            draw(character, entry->second);
        }
        return entry->second;
    }

private:
    void draw(char32_t character, Glyph& glyph) {
        FT_Face face = m_face;
        // Index 0 means that the face lacks the character. The built-in face steps in only if it
        // has it; otherwise the first face draws its own sign for a missing glyph.
        if (face && !FT_Get_Char_Index(face, character) && builtInFace() &&
            FT_Get_Char_Index(builtInFace(), character)) {
            face = builtInFace();
        }
        if (!face) {
            return;
        }
        // Fonts of other sizes share the built-in face.
        FT_Set_Char_Size(face, 0, m_size, 72, 72);
        if (FT_Load_Char(face, character, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) {
            return;
        }
        const FT_GlyphSlot slot = face->glyph;
        const FT_Bitmap& bitmap = slot->bitmap;
        // Set before the test of the format, so that a glyph whose bitmap can't be used still
        // takes up its room.
        glyph.advance = static_cast<int>(std::lround(slot->advance.x / 64.0));
        if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) {
            return;
        }
        glyph.left = slot->bitmap_left;
        glyph.top = slot->bitmap_top;
        glyph.width = static_cast<int>(bitmap.width);
        glyph.height = static_cast<int>(bitmap.rows);
        for (int row = 0; row < glyph.height; ++row) {
            const uint8_t* pixels = bitmap.buffer + row * bitmap.pitch;
            glyph.coverage.insert(glyph.coverage.end(), pixels, pixels + glyph.width);
        }
    }

    FT_F26Dot6 m_size;
    FaceHandle m_own;
    FT_Face m_face = nullptr;
    int m_ascent = 0;
    int m_lineHeight = 0;
    std::unordered_map<char32_t, Glyph> m_glyphs;
};

using Fonts = std::map<std::pair<std::string, float>, SizedFont>;

Fonts& fonts() {
    static auto& known = *new Fonts();
    return known;
}

SizedFont& fontFor(const TextStyle& style) {
    // A face may be loaded after its first text was drawn.
    const std::string path = lussetBase::LTFontLoader::getImp()->getTypeface(style.face);
    const std::string& file = path.empty() ? style.face : path;
    return fonts().try_emplace({file, style.size}, file, style.size).first->second;
}

struct Line {
    std::u32string characters;
    int width = 0;
};

// Joiners, marks of direction and of variants: fonts have them as boxes or not at all.
bool isShapeless(char32_t character) {
    constexpr CharacterRange kShapeless[] = {
        {0x00, 0x1F},     {0x7F, 0x9F},     {0xAD, 0xAD},     {0x200B, 0x200F},   {0x2028, 0x202E},
        {0x2060, 0x206F}, {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xE0000, 0xE0FFF},
    };
    return std::any_of(std::begin(kShapeless), std::end(kShapeless),
                       [=](const CharacterRange& range) {
                           return character >= range.first && character <= range.last;
                       });
}

// Scripts from the radicals on are written without spaces.
bool canBreakBeside(char32_t character) {
    return character >= 0x2E80;
}

// Greedy: characters gather in m_word, whole words move on to m_line, and full lines to m_lines. A
// width is the sum of the advances beside it and must change together with the characters. An
// object serves for one text, as its lines are moved out at the end.
class LineBreaker {
public:
    LineBreaker(SizedFont& font, float width) : m_font(font), m_width(width) {}

    // There is at least one line, even for an empty text, and "a\n" gives two, the second one
    // empty.
    std::vector<Line> breakText(std::string_view text) {
        Utf8Stepper step(text);
        while (step.next()) {
            if (step.character() == U'\n') {
                endWord();
                endLine();
            } else if (step.character() == U'\t') {
                // Tab and line feed lie in the first shapeless range, so they have to be tested
                // before it.
                add(U' ');
            } else if (!isShapeless(step.character())) {
                add(step.character());
            }
        }
        endWord();
        endLine();
        return std::move(m_lines);
    }

private:
    void add(char32_t character) {
        const int advance = m_font.glyph(character).advance;
        // Ending the word here and again below makes a space or a breakable character a word of
        // its own.
        if (canBreakBeside(character) || character == U' ') {
            endWord();
        }
        // A word that fills a whole line by itself is cut.
        if (isTooWide(m_word.width + advance)) {
            // With a limit of 10, a word of 8 and an advance of 3 make 11: the 8 go to a line and
            // the character starts the next word.
            endWord();
        }
        m_word.characters += character;
        m_word.width += advance;
        if (canBreakBeside(character) || character == U' ') {
            endWord();
        }
    }

    void endWord() {
        // An empty line takes even a word that is too wide; breaking there would only leave a
        // blank line.
        if (isTooWide(m_line.width + m_word.width) && !m_line.characters.empty()) {
            // The space at the break would push the line out of its alignment.
            while (m_line.characters.ends_with(U' ')) {
                m_line.characters.pop_back();
                m_line.width -= m_font.glyph(U' ').advance;
            }
            endLine();
            // The space that caused the break is dropped, or the next line would start with it.
            if (m_word.characters == U" ") {
                m_word = {};
            }
        }
        m_line.characters += m_word.characters;
        m_line.width += m_word.width;
        m_word = {};
    }

    void endLine() {
        m_lines.push_back(std::move(m_line));
        m_line = {};
    }

    bool isTooWide(int width) const { return m_width > 0 && width > m_width; }

    SizedFont& m_font;
    float m_width;
    Line m_word;
    Line m_line;
    std::vector<Line> m_lines;
};

TextMeasure measureLines(const std::vector<Line>& lines, const SizedFont& font) {
    TextMeasure measure;
    measure.lines = static_cast<int>(lines.size());
    measure.height = font.lineHeight() * measure.lines;
    for (const Line& line : lines) {
        measure.width = std::max(measure.width, line.width);
    }
    return measure;
}

// The length of one side of the picture.
int sideOf(float wanted, int needed) {
    return std::min(wanted > 0 ? static_cast<int>(std::ceil(wanted)) : needed, Image::kMaxSide);
}

// Counts on both enums running 0, 1, 2 for none, half and all of the room: 30 gives 0, 15 and 30.
// Negative room, for a text larger than its picture, moves it out past the start: -10 centred
// gives -5.
int offsetOf(int alignment, int room) {
    return room * alignment / 2;
}

// The loop bounds clip the glyph to the picture: with left at -3, x starts at 3 and writes column
// 0. The larger value wins where glyphs overlap, so neither rubs out the other.
void paste(TextPicture& picture, const Glyph& glyph, int penX, int baseLine) {
    const int left = penX + glyph.left;
    const int top = baseLine - glyph.top;
    for (int y = std::max(-top, 0); y < std::min(glyph.height, picture.height - top); ++y) {
        for (int x = std::max(-left, 0); x < std::min(glyph.width, picture.width - left); ++x) {
            uint8_t& pixel = picture.coverage[size_t(top + y) * picture.width + left + x];
            pixel = std::max(pixel, glyph.coverage[size_t(y) * glyph.width + x]);
        }
    }
}

}  // namespace

TextMeasure measureText(std::string_view text, const TextStyle& style) {
    SizedFont& font = fontFor(style);
    return measureLines(LineBreaker(font, style.width).breakText(text), font);
}

TextPicture drawText(std::string_view text, const TextStyle& style) {
    SizedFont& font = fontFor(style);
    const std::vector<Line> lines = LineBreaker(font, style.width).breakText(text);
    const TextMeasure measure = measureLines(lines, font);

    TextPicture picture;
    picture.width = sideOf(style.width, measure.width);
    picture.height = sideOf(style.height, measure.height);
    picture.coverage.resize(size_t(picture.width) * picture.height);
    int baseLine = font.ascent() + offsetOf(static_cast<int>(style.verticalAlignment),
                                            picture.height - measure.height);
    for (const Line& line : lines) {
        int penX = offsetOf(static_cast<int>(style.alignment), picture.width - line.width);
        for (const char32_t character : line.characters) {
            const Glyph& glyph = font.glyph(character);
            paste(picture, glyph, penX, baseLine);
            penX += glyph.advance;
        }
        baseLine += font.lineHeight();
    }
    if (measure.width > Image::kMaxSide) {
        // Beyond the end of a picture its last column is repeated, so that has to be empty.
        for (size_t i = picture.width; i <= picture.coverage.size(); i += picture.width) {
            picture.coverage[i - 1] = 0;
        }
    }
    return picture;
}

// References from fontFor() and glyph() end here, so none may be held across this call. The
// built-in face is kept apart and stays open.
void purgeFonts() {
    fonts().clear();
}

}  // namespace engine
