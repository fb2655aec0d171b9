/*
 * Draws a picture from nothing but its file name, its words and its size. paint has kindOf sort
 * the lower-case name into a Kind, then draws that kind in layers on a Canvas, later ones over
 * earlier ones. writesFileName asks the same kindOf, so both agree on what a picture is.
 * paintNumbers goes another way: it fills a grid of cells with the characters up to 'z', and
 * glyphOf swaps a few of them by the sheet's name.
 */
#include "sample/resources/PicturePainter.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <map>
#include <numbers>
#include <string_view>
#include <vector>

#include "engine/Font.h"
#include "sample/resources/Canvas.h"

namespace {

constexpr Colour kParchment{243, 230, 203};
constexpr Colour kWood{128, 88, 52};
constexpr Colour kSea{30, 62, 92};
// Buttons and icons take one of these by their name.
constexpr std::array<Colour, 8> kAccents{{{196, 84, 60},
                                          {214, 150, 50},
                                          {88, 142, 76},
                                          {52, 132, 140},
                                          {66, 104, 176},
                                          {122, 86, 160},
                                          {178, 78, 118},
                                          {110, 110, 118}}};

// The same in every run and build, unlike std::hash.
uint32_t hashOf(const std::string& text) {
    // FNV-1a in 32 bits: the xor comes before the multiplication, and the unsigned product wraps
    // round by design. Other constants would recolour the pictures whose names hold no colour
    // word.
    uint32_t hash = 2166136261u;
    for (const unsigned char c : text) {
        hash = (hash ^ c) * 16777619u;
    }
    return hash;
}

// "teamskill_level_07.png" is a 7.
std::string numberAtEnd(const std::string& name) {
    const std::string stem = name.substr(0, name.find('.'));
    // A stem of digits alone gives npos, and adding 1 turns that into 0, so all of it is the
    // number. Without a digit at the end, first equals the size and the result is empty. Going
    // through a number drops leading zeros: "07" becomes "7", "000" becomes "0".
    const size_t first = stem.find_last_not_of("0123456789") + 1;
    return first == stem.size() ? "" : std::to_string(std::atoll(stem.c_str() + first));
}

// "common_button_red_large.png" reads "button red large".
std::string shortName(const std::string& name) {
    std::string text = name.substr(0, name.find('.'));
    if (const size_t first = text.find('_'); first != std::string::npos && text.size() > 14) {
        text.erase(0, first + 1);
    }
    std::replace(text.begin(), text.end(), '_', ' ');
    return text;
}

void label(Canvas& canvas, const std::string& text, int width, int height, Colour colour,
           float largest, float alpha = 1) {
    // A tenth of the shorter side, but at least 3: a picture of 100 by 40 leaves 92 by 32 for the
    // text. At a height of 13 only 7 would be left, so nothing is written.
    const int margin = std::max(3, std::min(width, height) / 10);
    const int innerWidth = width - 2 * margin;
    const int innerHeight = height - 2 * margin;
    if (innerWidth < 8 || innerHeight < 8) {
        return;
    }
    if (const float size = fittingSize(text, innerWidth, innerHeight, largest); size > 0) {
        canvas.text(text, size, margin, margin, innerWidth, innerHeight, colour, alpha);
    }
}

// Finds the words anywhere in the name, minding upper and lower case. An empty list gives false,
// which kindOf needs for its row without parts.
bool hasAny(const std::string& name, std::initializer_list<const char*> words) {
    return std::any_of(words.begin(), words.end(),
                       [&](const char* word) { return name.find(word) != std::string::npos; });
}

Colour accentOf(const std::string& name) {
    if (name.find("brown") != std::string::npos) {
        return kWood;
    }
    const std::pair<const char*, size_t> named[] = {
        {"red", 0},    {"orange", 1},  {"yellow", 1}, {"gold", 1}, {"green", 2},
        {"blue", 4},   {"purple", 5},  {"pink", 6},   {"gray", 7}, {"grey", 7},
        {"silver", 7}, {"disable", 7}, {"_off", 7}};
    // The order decides when a name has two of the words: "button_red_off" turns red, for "red" is
    // asked before "_off".
    for (const auto& [word, accent] : named) {
        if (name.find(word) != std::string::npos) {
            return kAccents[accent];
        }
    }
    return kAccents[hashOf(name) % kAccents.size()];
}

// Lies over a character's icon: a bright rim, or a badge in one of its corners.
void paintIconCover(Canvas& canvas, const std::string& name, int width, int height) {
    const Colour accent = accentOf(name);
    // "num" makes it a badge even beside "glow". On an icon of 100 by 100 the badge spans 72 to
    // 100 across, and downwards 0 to 28 with "num" or 72 to 100 without.
    if (!hasAny(name, {"glow"}) || hasAny(name, {"num"})) {
        const auto w = static_cast<float>(width);
        const auto h = static_cast<float>(height);
        const float top = hasAny(name, {"num"}) ? 0 : 0.72f * h;
        const float bottom = top + 0.28f * h;
        canvas.polygon({{0.72f * w, top}, {w, top}, {w, bottom}, {0.72f * w, bottom}},
                       mix(accent, kWhite, 0.4f), accent);
        return;
    }
    // As round as the icon.
    const auto side = static_cast<float>(std::min(width, height));
    canvas.frame(0.07f * side, 0.16f * side, mix(accent, kWhite, 0.2f));
}

void outlined(Canvas& canvas, const std::string& text, float size, const Cell& cell,
              Colour colour) {
    // The ink copies, one pixel off to each side, must come before the coloured text, or they
    // would cover it.
    for (const auto& [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) {
        canvas.text(text, size, cell.x + dx, cell.y + dy, cell.width, cell.height, kInk);
    }
    canvas.text(text, size, cell.x, cell.y, cell.width, cell.height, colour);
}

Colour colourOfAttribute(char digit) {
    constexpr std::array<Colour, 7> kColours{{kWhite,
                                              {240, 90, 70},
                                              {110, 210, 90},
                                              {90, 160, 250},
                                              {250, 210, 70},
                                              {200, 120, 240},
                                              {255, 160, 60}}};
    // A character below '0' becomes a huge number when made unsigned, so one comparison catches
    // both ends of the range: '/' falls to white just as '7' does.
    const auto attribute = static_cast<size_t>(digit - '0');
    return attribute < kColours.size() ? kColours[attribute] : kWhite;
}

// Damage has the colour of the attribute that has done it: "quest_damage_m3_07".
Colour colourOfDigit(const std::string& name) {
    constexpr std::string_view kDamage = "quest_damage_";
    // The prefix has 13 characters, so index 14 is the one behind the letter: the '3' of
    // "quest_damage_m3_07", which gives {90, 160, 250}.
    return name.starts_with(kDamage) ? colourOfAttribute(name[kDamage.size() + 1]) : kWhite;
}

// Of an enemy's health: a slice that is stretched, what lies under it, or the head before it.
void paintGauge(Canvas& canvas, const std::string& name, float side) {
    // A digit before the last dot picks the attribute's colour, anything else makes this the dark
    // base. The name must have a dot with a character before it.
    const char last = name[name.rfind('.') - 1];
    const bool isBase = !std::isdigit(static_cast<unsigned char>(last));
    const float radius = hasAny(name, {"head"}) ? side * 0.4f : 0;
    const Colour colour = isBase ? mix(kInk, kWood, 0.3f) : colourOfAttribute(last);
    canvas.panel(0, radius, kInk, kInk);
    canvas.panel(hasAny(name, {"head"}) ? 2 : 0, radius, mix(colour, kWhite, isBase ? 0 : 0.4f),
                 colour);
}

// A new kind needs a case in paint and, unless the words decide it as with Digit, a row in kParts.
// The order here means nothing; that of the rows does.
enum class Kind {
    Empty,  // stands for a digit or sign that isn't there
    Digit,
    Gauge,
    IconCover,
    ButtonShade,
    Ornament,
    Check,
    GaugeGround,
    Filler,  // beside the game's own picture
    Button,
    ChipMask,
    Mask,
    Background,
    Icon,
    Shadow,
    Bar,
    Panel,
    Title,
    Other,
};

Kind kindOf(const std::string& lower, const std::string& words, int width, int height) {
    if (words == "-") {
        return Kind::Empty;
    }
    // The list holds the word itself here, so this asks whether that one character is a digit or a
    // dot. If the name has none of the parts below, the table decides after all.
    if (words.size() == 1 && hasAny("0123456789.", {words.c_str()}) &&
        hasAny(lower, {"_num_", "_rate.", "rate_", "_combo", "_damage_"})) {
        return Kind::Digit;
    }
    // The first that has a part of the name.
    static const struct {
        // Rows with a narrower part stand before those that would catch it too: "checkbox_check"
        // would otherwise be a Panel for its "box", "gauge_base" a Bar and "common_button_bk" a
        // plain Button.
        Kind kind;
        std::initializer_list<const char*> parts;
    } kParts[] = {
        {Kind::Empty, {"_num_null.", "combo_null.", "dummy"}},
        {Kind::Gauge, {"hpgauge"}},
        {Kind::IconCover, {"character_t_cover_"}},
        {Kind::ButtonShade, {"common_button_bk"}},
        {Kind::Ornament, {"ornament"}},
        {Kind::Check, {"checkbox_check", "check_on"}},
        {Kind::GaugeGround, {"gauge_base", "gauge_bg"}},
        {Kind::Filler, {"common_ip", "common_side_"}},
        {Kind::Button, {"btn", "button", "_tab"}},
        {Kind::ChipMask, {"mask_auto"}},
        {Kind::Mask, {"mask"}},
        {Kind::Background, {}},
        {Kind::Icon, {"icon", "icn", "thumb", "mark", "badge"}},
        {Kind::Shadow, {"shadow", "black", "cover", "dark", "ribon_s_off"}},
        {Kind::Bar, {"gauge", "_bar", "line", "separator"}},
        {Kind::Panel,
         {"frame", "box", "_bg", "bg_", "window", "popup", "pop_", "balloon", "base", "list",
          "panel"}},
        {Kind::Title, {"title", "logo", "text", "header", "name"}},
    };
    for (const auto& [kind, parts] : kParts) {
        // Size alone picks this row. As it stands behind Mask, a mask of 640 by 960 is still a
        // mask, but a title of that size becomes a background.
        const bool isLarge = kind == Kind::Background && width >= 560 && height >= 400;
        if (isLarge || hasAny(lower, parts)) {
            return kind;
        }
    }
    return Kind::Other;
}

std::string lowerCase(std::string text) {
    std::ranges::transform(text, text.begin(), ::tolower);
    return text;
}

}  // namespace

bool PicturePainter::writesFileName(const std::string& name, const std::string& words, int width,
                                    int height) {
    if (!words.empty() || !numberAtEnd(name).empty()) {
        return false;
    }
    // Small signs do without letters.
    constexpr int kSmall = 96;
    const std::string lower = lowerCase(name);
    const Kind kind = kindOf(lower, words, width, height);
    // A title counts at any size, an icon or other picture only from a width of 97 on. Words are
    // empty by now, so kindOf has judged by name and size alone.
    return kind == Kind::Title || (kind == Kind::Button && !hasAny(lower, {"common_button_"})) ||
           ((kind == Kind::Icon || kind == Kind::Other) && width > kSmall);
}

engine::Image* PicturePainter::paint(const std::string& name, const std::string& words, int width,
                                     int height) {
    Canvas canvas(width, height);
    const float side = std::min(width, height);
    // The words given win, then the readable name, then the number at its end, which may be empty.
    // Without words "quest_title.png" reads "quest title" and "teamskill_level_07.png" reads "7".
    const std::string text = !words.empty()                               ? words
                             : writesFileName(name, words, width, height) ? shortName(name)
                                                                          : numberAtEnd(name);
    const std::string lower = lowerCase(name);
    const Colour accent = accentOf(lower);
    switch (kindOf(lower, words, width, height)) {
    case Kind::Empty: break;
    case Kind::Digit:
        outlined(canvas, words, side * 1.5f, {0, 0, width, height}, colourOfDigit(lower));
        break;
    case Kind::Gauge: paintGauge(canvas, lower, side); break;
    case Kind::IconCover: paintIconCover(canvas, lower, width, height); break;
    case Kind::ButtonShade: canvas.panel(0, side * 0.25f, {0, 0, 0}, {0, 0, 0}, 0.5f); break;
    case Kind::Ornament:
        canvas.panel(0, side * 0.5f, kInk, kInk);
        canvas.panel(2, side * 0.5f, mix(kAccents[1], kWhite, 0.5f), kAccents[1]);
        break;
    case Kind::Check: {
        // Corners are shares of the width and height, so the tick stretches with the picture: at
        // 50 by 50 the first one lies at 6, 26.
        const auto at = [&](float x, float y) { return engine::Point{x * width, y * height}; };
        canvas.polygon({at(0.12f, 0.52f), at(0.24f, 0.42f), at(0.42f, 0.62f), at(0.78f, 0.14f),
                        at(0.9f, 0.24f), at(0.43f, 0.84f)},
                       kAccents[0], kAccents[0]);
        break;
    }
    case Kind::GaugeGround:
        canvas.panel(0, side * 0.5f, kParchment, kParchment);
        canvas.panel(2, side * 0.5f, kInk, kInk);
        break;
    case Kind::Filler: canvas.panel(0, 0, kInk, mix(kInk, kWood, 0.4f)); break;
    case Kind::Button: {
        const float radius = side * 0.25f;
        canvas.panel(0, radius, kInk, kInk);
        canvas.panel(2, radius, mix(accent, kWhite, 0.3f), accent);
        // The game writes on the common ones.
        label(canvas, hasAny(lower, {"common_button_"}) ? words : text, width, height, kWhite, 24);
        break;
    }
    case Kind::ChipMask: {
        // Over the chips, which stay to be seen.
        const engine::Point end(static_cast<float>(width), static_cast<float>(height));
        canvas.polygon({{0, end.y * 0.57f}, {end.x, end.y * 0.57f}, end, {0, end.y}}, kInk, kInk);
        break;
    }
    case Kind::Mask: canvas.panel(0, 0, kWhite, kWhite); break;
    case Kind::Background:
        // Without a name, for screens write on it.
        canvas.panel(0, 0, mix(kSea, kWhite, 0.12f), kSea);
        label(canvas, words, width, height, kWhite, 28, 0.15f);
        break;
    case Kind::Icon: {
        canvas.panel(0, side * 0.2f, mix(accent, kInk, 0.5f), mix(accent, kInk, 0.5f));
        canvas.panel(2, side * 0.2f, mix(accent, kWhite, 0.35f), accent);
        // Only the last word goes on an icon: "menu icon fire" writes "fire". A text without a
        // space, such as a number, stays whole.
        const size_t last = text.find_last_of(' ');
        label(canvas, last == std::string::npos ? text : text.substr(last + 1), width, height,
              kWhite, side * 0.6f);
        break;
    }
    case Kind::Shadow: canvas.panel(0, side * 0.1f, {0, 0, 0}, {0, 0, 0}, 0.5f); break;
    case Kind::Bar: canvas.panel(0, side * 0.5f, mix(accent, kWhite, 0.3f), accent); break;
    case Kind::Panel: {
        // Texts stand on these, and most are white: no name.
        const float radius = std::min(side * 0.12f, 14.0f);
        canvas.panel(0, radius, kInk, kInk);
        canvas.panel(2, radius, mix(kWood, kWhite, 0.2f), kWood);
        canvas.panel(4, radius, mix(kWood, kInk, 0.45f), mix(kWood, kInk, 0.7f));
        label(canvas, words, width, height, kParchment, 22);
        break;
    }
    case Kind::Title:
        canvas.panel(0, side * 0.2f, kSea, kSea, 0.85f);
        label(canvas, text, width, height, {255, 226, 150}, 26);
        break;
    case Kind::Other: {
        const Colour pale = mix(accent, kParchment, 0.45f);
        canvas.panel(0, side * 0.08f, mix(pale, kInk, 0.4f), mix(pale, kInk, 0.4f));
        canvas.panel(1, side * 0.08f, mix(pale, kWhite, 0.2f), pale);
        label(canvas, text, width, height, kInk, 22);
        break;
    }
    }
    return canvas.image();
}

// Some characters have another look among digits.
static std::string glyphOf(const std::string& name, char character) {
    static const std::map<char, std::string> words{
        {'*', ""}, {'-', "回"}, {',', "回"}, {'.', "個"}, {';', "va"}, {'<', "zi"}, {'=', "極"}};
    const auto word = words.find(character);
    // The table counts only for sheets whose names begin like this, and it must be asked before
    // the last line, which has its own answer for '*'.
    if (name.starts_with("font_gasha_") && word != words.end()) {
        return word->second;
    }
    if (character == '-' && name == "font_pirates_alliance_bounty_total.png") {
        return "賞";
    }
    if (character == '-' && name == "font_header_number.png") {
        return "個";
    }
    if (character == '/' && name.starts_with("font_number_assault_rumble_")) {
        return ",";
    }
    const bool isShare = character == '/' && name == "font_number_22_yellow.png";
    return character == '*' ? "×" : isShare ? "%" : std::string(1, character);
}

engine::Image* PicturePainter::paintNumbers(const std::string& name, int cellWidth, int cellHeight,
                                            char first) {
    constexpr int kCharactersInRow = 16;
    // The sheet ends with 'z', so first must not lie behind it. From '0' on that makes 75
    // characters, and rounding up gives 5 rows, the last with 11 cells in use.
    const int count = 'z' + 1 - first;
    const int rows = (count + kCharactersInRow - 1) / kCharactersInRow;
    Canvas canvas(cellWidth * kCharactersInRow, cellHeight * rows);
    // The list keeps names without a colour word white; accentOf alone would give them one by
    // their hash.
    const Colour colour =
        hasAny(name, {"red", "yellow", "orange", "gold", "green", "blue", "pink", "purple"})
            ? mix(accentOf(name), kWhite, 0.3f)
            : kWhite;
    // Narrow cells limit the size by their width: 20 by 30 gives 28.5, but 12 by 30 gives 20.4.
    const float size = std::min(cellHeight * 0.95f, cellWidth * 1.7f);
    for (int i = 0; i < count; ++i) {
        const int x = i % kCharactersInRow * cellWidth;
        const int y = i / kCharactersInRow * cellHeight;
        // A sheet that begins with a closing bracket has none to close: it hides a digit.
        const std::string glyph =
            i == 0 && first == ')' ? "?" : glyphOf(name, static_cast<char>(first + i));
        // A word's letter is as wide as it is high; with room beside it, so that its line won't
        // break.
        const bool isWord = glyph.size() > 1;
        // Half a cell is added on either side, which keeps the middle where it was: a cell of 20
        // at x 40 becomes one of 40 at x 30, both centred on 50.
        const int room = isWord ? cellWidth : 0;
        outlined(canvas, glyph, isWord ? std::min<float>(size, cellWidth) : size,
                 {x - room / 2, y, cellWidth + room, cellHeight}, colour);
    }
    return canvas.image();
}
