#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "sample/resources/Canvas.h"
#include "sample/resources/SignSheet.h"

// How buttons, plates and things look: looks.tsv says it for a name or a pattern. Its columns:
//
//   picture   the name; "*" stands for anything, "?" for one character. The first row that fits
//             counts, names before patterns
//   sign      a coloured sign
//   word      what is written below the sign, or beside it where the picture is wide; what
//             pictures.tsv says if it is empty, nothing for "-"
//   colour    of the ground: a name of kColours or RRGGBB
//   form      what the ground is, one of kForms; a button where nothing is said. "steps" explain
//             something: each has a sign and a word, with spaces and "/" between them; a "badge" sits
//             in a corner of what lies below; a "drawing" is that of another picture, which the
//             word names
//   captions  what the numbers mean that the game writes there, "8,20 HP/8,40,12 MP": each has its
//             place in points from the upper left, and may have a size
class Looks {
public:
    Looks(const std::filesystem::path& table, const SignSheet& signs);

    struct Look {
        std::string sign;
        std::string word;
        Colour colour;
        std::string form;
        std::string captions;
    };
    // Nothing for pictures that the table doesn't know.
    std::optional<Look> find(const std::string& name, const std::string& words) const;
    void paint(Canvas& canvas, const Look& look) const;
    // All that the picture depends on.
    static std::string recipe(const Look& look);

private:
    void paintLow(Canvas& canvas, const Look& look) const;
    void paintBadge(Canvas& canvas, const Look& look) const;
    void paintSteps(Canvas& canvas, const Look& look) const;
    const Look* findRow(const std::string& name) const;

    const SignSheet& m_signs;
    std::map<std::string, Look> m_names;
    std::vector<std::pair<std::string, Look>> m_patterns;
};
