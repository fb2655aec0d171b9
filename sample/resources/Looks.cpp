/*
 * Reads from a table how pictures look and paints them. The constructor turns rows into Looks,
 * find picks the one for a picture's name and fills in its word, and paint lays the ground, writes
 * the captions and puts sign and word into the room that is left. The table of forms ties a form's
 * name to the function for its ground and to limits for the letters; the forms low, steps and
 * badge branch off to methods of their own. The rows don't change after construction, so painting
 * depends on nothing but the Look, the canvas and the signs.
 */
#include "sample/resources/Looks.h"

#include <fnmatch.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>
#include <stdexcept>

#include "framework/core/TextFormat.h"
#include "sample/resources/Shape.h"
#include "sample/resources/TableFile.h"

namespace {

// Names that the table may use in place of RRGGBB, with parts from 0 to 255. The constructor falls
// back on "wood", so that entry has to stay.
const Palette kColours{
    {"red", {196, 84, 60}},     {"orange", {214, 140, 50}}, {"gold", {222, 176, 64}},
    {"green", {88, 142, 76}},   {"teal", {44, 124, 132}},   {"blue", {66, 104, 176}},
    {"purple", {122, 86, 160}}, {"pink", {190, 84, 126}},   {"grey", {110, 110, 118}},
    {"wood", {122, 82, 48}},    {"dark", {62, 44, 32}},     {"parchment", {240, 226, 196}},
    {"sea", {30, 62, 92}},      {"white", {255, 255, 255}}, {"black", {0, 0, 0}},
};

struct Size {
    float side;
    float radius;
};

// Corners follow the shorter side: 200 by 60 gives a side of 60 and a radius of 13.2.
Size sizeOf(const Canvas& canvas) {
    const auto side = static_cast<float>(std::min(canvas.width(), canvas.height()));
    return {side, side * 0.22f};
}

// ---- grounds ----

void paintButton(Canvas& canvas, Colour colour) {
    const float radius = sizeOf(canvas).radius;
    canvas.panel(0, radius, kInk, kInk);
    // The radius shrinks with the inset so that the curves stay parallel. An ink edge of 3 pixels
    // and a bevel of 2 remain visible around the face.
    canvas.panel(3, radius - 3, mix(colour, kWhite, 0.55f), mix(colour, kInk, 0.3f));
    canvas.panel(5, radius - 5, mix(colour, kWhite, 0.25f), colour);
}

// Texts of the game stand on it.
void paintPlate(Canvas& canvas, Colour colour) {
    // The cap takes hold once the shorter side passes 54 pixels, so large plates keep small
    // corners.
    const float radius = std::min(sizeOf(canvas).radius, 12.0f);
    canvas.panel(0, radius, kInk, kInk);
    canvas.panel(2, radius - 2, mix(colour, kWhite, 0.3f), mix(colour, kInk, 0.2f));
    canvas.panel(4, radius - 4, mix(colour, kWhite, 0.06f), mix(colour, kInk, 0.3f));
}

void paintFlat(Canvas& canvas, Colour colour) {
    canvas.panel(0, 0, mix(colour, kWhite, 0.08f), colour);
}

void paintPill(Canvas& canvas, Colour colour) {
    canvas.panel(0, sizeOf(canvas).side, kInk, kInk);
    canvas.panel(2, sizeOf(canvas).side, mix(colour, kWhite, 0.35f), colour);
}

// Lies in the middle with the shorter side as its diameter. The circle is a polygon of 48 corners,
// 7.5 degrees apart.
void paintDisc(Canvas& canvas, Colour colour) {
    const float radius = sizeOf(canvas).side / 2;
    const auto disc = [&](float inset, Colour top, Colour bottom) {
        constexpr int kCorners = 48;
        std::vector<engine::Point> corners;
        for (int i = 0; i < kCorners; ++i) {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kCorners;
            corners.emplace_back(
                static_cast<float>(canvas.width()) / 2 + (radius - inset) * std::cos(angle),
                static_cast<float>(canvas.height()) / 2 + (radius - inset) * std::sin(angle));
        }
        canvas.polygon(corners, top, bottom);
    };
    disc(0, kInk, kInk);
    disc(3, mix(colour, kWhite, 0.55f), mix(colour, kInk, 0.3f));
    disc(5, mix(colour, kWhite, 0.25f), colour);
}

void paintShade(Canvas& canvas, Colour colour) {
    canvas.panel(0, sizeOf(canvas).side * 0.1f, colour, colour, 0.55f);
}

// Its ends are cut out.
void paintRibbon(Canvas& canvas, Colour colour) {
    const auto w = static_cast<float>(canvas.width());
    const auto h = static_cast<float>(canvas.height());
    // The two corners at half height lie further in and make the notches. With a height of 40 the
    // left one is at x = 12; an inset of 3 moves it to 15 and the outer corners to 6.
    const auto band = [&](float inset, Colour top, Colour bottom) {
        canvas.polygon({{inset * 2, inset},
                        {w - inset * 2, inset},
                        {w - h * 0.3f - inset, h / 2},
                        {w - inset * 2, h - inset},
                        {inset * 2, h - inset},
                        {h * 0.3f + inset, h / 2}},
                       top, bottom);
    };
    band(0, kInk, kInk);
    band(3, mix(colour, kWhite, 0.3f), colour);
}

// Its lower end is clear: some screens put buttons there.
void paintHeading(Canvas& canvas, Colour colour) {
    const auto w = static_cast<float>(canvas.width());
    const float h = static_cast<float>(canvas.height()) * 0.78f;
    canvas.polygon({{0, 0}, {w, 0}, {w, h}, {0, h}}, kInk, kInk);
    // Begins at x = 0 like the ink below it, so the dark edge shows above, on the right and below,
    // but not on the left.
    canvas.polygon({{0, 2}, {w - 2, 2}, {w - 2, h - 2}, {0, h - 2}}, mix(colour, kWhite, 0.1f),
                   mix(colour, kInk, 0.2f));
}

// Also serves as a mark: write and paint compare a form's function with this one to learn whether
// the form has a ground.
void paintNothing(Canvas&, Colour) {}

// ---- what stands on them ----

struct Form {
    const char* name;
    void (*paintGround)(Canvas& canvas, Colour colour);
    Lettering letters;
    // The share of the height that can be seen.
    float shown = 1;
    float largestLetters = 40;
    // The share of the width that is free for words.
    float free = 1;
};

// The values follow the order of the members in Form. Forms that are painted by a method of their
// own need a row here too, since formOf refuses names it doesn't find.
const Form kForms[] = {
    {"button", paintButton, {}, 1, 40, 0.88f},
    // Its lower end lies below the screen.
    {"footer", paintButton, {}, 0.86f},
    {"plate", paintPlate, {}},
    {"heading", paintHeading, {}},
    {"flat", paintFlat, {}},
    {"pill", paintPill, {}},
    // The game writes a number on its lower end.
    {"counter", paintButton, {}, 0.8f, 40, 0.88f},
    // The game puts a plate of its own there.
    {"signed", paintButton, {}, 0.72f, 40, 0.88f},
    {"disc", paintDisc, {}, 0.9f, 40, 0.7f},
    {"shade", paintShade, {}},
    {"ribbon", paintRibbon, {}},
    {"clear", paintNothing, {}},
    {"letters", paintNothing, kGolden, 1, 200},
    // A button whose upper end lies under something else.
    {"low", paintNothing, {}},
    {"steps", paintFlat, {}, 1, 30},
    {"badge", paintNothing, {}},
    // Painted elsewhere.
    {"drawing", paintNothing, {}},
};

// An empty name means a button. The answer refers to the table above and stays valid.
const Form& formOf(const std::string& name) {
    const auto* const form =
        std::ranges::find(kForms, name.empty() ? "button" : name,
                          [](const Form& form) { return std::string(form.name); });
    if (form == std::end(kForms)) {
        throw std::runtime_error("looks.tsv: no form " + name);
    }
    return *form;
}

// White letters vanish on light grounds.
bool isLight(Colour ground) {
    constexpr float kLight = 200;
    // The weights add up to 1, so the limit is on the same scale as the colours: parchment comes
    // to 227 and is light, gold to 179 and is not.
    return 0.3f * ground.r + 0.6f * ground.g + 0.1f * ground.b > kLight;
}

// Finds the largest size that fits the cell, up to the form's limit, and leaves the word out if
// there is none.
void write(Canvas& canvas, const std::string& word, const Cell& cell, const Form& form,
           Colour ground) {
    const float size = fittingSize(word, cell.width, cell.height, form.largestLetters);
    if (size > 0) {
        Lettering letters = form.letters;
        if (form.paintGround != paintNothing && isLight(ground)) {
            letters = {kInk, kInk, mix(ground, kWhite, 0.4f), 2};
        }
        // Thick small letters run together.
        letters.edgeWidth = std::min(letters.edgeWidth, static_cast<int>(size / 9) + 1);
        letters.weight = std::min(letters.weight, static_cast<int>(size / 26));
        canvas.letters(word, size, cell, letters);
    }
}

// "8,20 HP/8,40,12 MP": where each begins, with the middle of its line and its size, in points.
void writeCaptions(Canvas& canvas, const std::string& captions) {
    // Turns points into pixels: "8,40,12 MP" is written at 16,80 in size 24, and without a size it
    // would be 18.
    constexpr float kPixels = 2;
    constexpr float kUsualSize = 9;
    std::istringstream list(captions);
    for (std::string caption; std::getline(list, caption, '/');) {
        std::istringstream words(caption);
        float x = 0;
        float y = 0;
        float size = kUsualSize;
        char comma = 0;
        words >> x >> comma >> y;
        // A comma directly after the second number announces a size; otherwise the text follows.
        if (words.peek() == ',') {
            words >> comma >> size;
        }
        std::string text;
        std::getline(words >> std::ws, text);
        canvas.caption(text, size * kPixels, static_cast<int>(x * kPixels),
                       static_cast<int>(y * kPixels));
    }
}

}  // namespace

// Keeps a reference to the signs, which must therefore outlive this object.
Looks::Looks(const std::filesystem::path& table, const SignSheet& signs) : m_signs(signs) {
    for (const TableFile::Row& row : TableFile::read(table)) {
        const std::string name = row.text("picture");
        const std::string colour = row.text("colour");
        const Look look{row.text("sign"), row.text("word"),
                        readColour(colour.empty() ? "wood" : colour, kColours), row.text("form"),
                        row.text("captions")};
        // Called for its exception alone: an unknown form stops the loading here, not the painting
        // later.
        formOf(look.form);
        if (name.find_first_of("*?") == std::string::npos) {
            m_names.emplace(name, look);
        } else if (findRow(name)) {
            // The pattern itself is looked up like a name. After "icon_*", a row "icon_1*" would
            // not be reached, as the first fitting pattern counts.
            throw std::runtime_error(name + " comes after a pattern that takes its pictures");
        } else {
            m_patterns.emplace_back(name, look);
        }
    }
}

// Answers a copy, so filling in the word leaves the row untouched. The test for "-" comes after
// that and holds for the caller's words too.
std::optional<Looks::Look> Looks::find(const std::string& name, const std::string& words) const {
    const Look* const row = findRow(name);
    if (!row) {
        return std::nullopt;
    }
    Look look = *row;
    if (look.word.empty()) {
        look.word = words;
    }
    if (look.word == "-" || look.word == " ") {
        look.word.clear();
    }
    return look;
}

// Points into the object's own containers, or is null if neither a name nor a pattern fits.
const Looks::Look* Looks::findRow(const std::string& name) const {
    if (const auto known = m_names.find(name); known != m_names.end()) {
        return &known->second;
    }
    const auto pattern = std::ranges::find_if(m_patterns, [&](const auto& row) {
        return ::fnmatch(row.first.c_str(), name.c_str(), FNM_NOESCAPE) == 0;
    });
    return pattern == m_patterns.end() ? nullptr : &pattern->second;
}

// A low picture goes first because it paints its ground on a canvas of its own; the other forms
// share the steps below.
void Looks::paint(Canvas& canvas, const Look& look) const {
    if (look.form == "low") {
        paintLow(canvas, look);
        return;
    }
    const Form& form = formOf(look.form);
    form.paintGround(canvas, look.colour);
    writeCaptions(canvas, look.captions);
    const int margin = std::max(form.paintGround == paintNothing ? 0 : 4,
                                std::min(canvas.width(), canvas.height()) / 12);
    const int width = static_cast<int>(static_cast<float>(canvas.width()) * form.free) - 2 * margin;
    // A button of 120 by 60 has a margin of 5 and a room of 95 by 50 at 12,5. Smaller values of
    // shown take from the lower end, while free takes from both sides.
    const Cell room{
        (canvas.width() - width) / 2, margin, width,
        static_cast<int>(static_cast<float>(canvas.height()) * form.shown) - 2 * margin};
    if (room.width <= 0 || room.height <= 0) {
        return;
    }
    if (look.form == "steps") {
        paintSteps(canvas, look);
        return;
    }
    if (look.form == "badge") {
        paintBadge(canvas, look);
        return;
    }
    // At most one of the two has something to show, so both may be given the whole room.
    if (look.sign.empty() || look.word.empty()) {
        m_signs.draw(canvas, look.sign, room);
        write(canvas, look.word, room, form, look.colour);
        return;
    }
    // In a room of 166 by 50 the sign takes a square of 50 and the word the 112 pixels after a gap
    // of 4.
    if (room.width > room.height * 2) {
        const int side = room.height;
        m_signs.draw(canvas, look.sign, {room.x, room.y, side, side});
        write(canvas, look.word, {room.x + side + 4, room.y, room.width - side - 4, side}, form,
              look.colour);
        return;
    }
    // The word gets three tenths of the height within limits: 20 pixels of 50, 30 of 100, 48 of
    // 200.
    const int line = std::clamp(room.height * 3 / 10, 20, 48);
    m_signs.draw(canvas, look.sign, {room.x, room.y, room.width, room.height - line});
    write(canvas, look.word, {room.x, room.y + room.height - line, room.width, line}, form,
          look.colour);
}

// Paints a button on a smaller canvas and copies it to the lower five sixths, so that margins and
// corners suit the smaller size.
void Looks::paintLow(Canvas& canvas, const Look& look) const {
    const Cell lower{0, canvas.height() / 6, canvas.width(), canvas.height() * 5 / 6};
    Canvas button(lower.width, lower.height);
    Look plain = look;
    // Without the change of form paint would come back here endlessly.
    plain.form = "button";
    paint(button, plain);
    const engine::Ref<engine::Image> picture = button.image();
    canvas.picture(*picture, {0, 0, lower.width, lower.height}, lower);
}

// Leaves the canvas as it is except for the lower right corner. A shorter side of 160 gives a disc
// of 60 and a room of 36 in it.
void Looks::paintBadge(Canvas& canvas, const Look& look) const {
    const int side = std::min(canvas.width(), canvas.height()) * 3 / 8;
    const Cell corner{canvas.width() - side, canvas.height() - side, side, side};
    Canvas badge(side, side);
    paintDisc(badge, look.colour);
    const engine::Ref<engine::Image> ground = badge.image();
    canvas.picture(*ground, {0, 0, side, side}, corner);
    const int margin = side / 5;
    const Cell room{corner.x + margin, corner.y + margin, side - 2 * margin, side - 2 * margin};
    m_signs.draw(canvas, look.sign, room);
    write(canvas, look.word, room, formOf(look.form), look.colour);
}

void Looks::paintSteps(Canvas& canvas, const Look& look) const {
    constexpr int kMargin = 16;
    std::istringstream signs(look.sign);
    std::istringstream words(look.word);
    // One more than the slashes, hence at least 1, and the division below is defined.
    const auto count = 1 + static_cast<int>(std::ranges::count(look.word, '/'));
    const int height = (canvas.height() - 2 * kMargin) / count;
    const int side = std::min(height, canvas.width() / 3) - kMargin;
    std::string sign;
    std::string word;
    // Signs and words advance together, and the list ends with the shorter of them. Row heights
    // come from the number of words.
    for (int y = kMargin; signs >> sign && std::getline(words, word, '/'); y += height) {
        m_signs.draw(canvas, sign, {kMargin, y + (height - side) / 2, side, side});
        const int x = 2 * kMargin + side;
        write(canvas, word, {x, y, canvas.width() - x - kMargin, height}, formOf(look.form),
              look.colour);
    }
}

// Tabs keep neighbouring fields apart. A new field of Look that alters the picture has to be added
// here, or two different looks would give the same text.
std::string Looks::recipe(const Look& look) {
    return formatText("%s\t%s\t%s\t%f,%f,%f\t%s", look.sign.c_str(), look.word.c_str(),
                      look.form.c_str(), look.colour.r, look.colour.g, look.colour.b,
                      look.captions.c_str());
}
