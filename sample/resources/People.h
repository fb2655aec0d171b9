#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "sample/resources/Canvas.h"
#include "sample/resources/Shape.h"
#include "sample/resources/SignSheet.h"

// Everybody in the game, drawn by one hand: people/parts.txt has the hats, coats and beards,
// people/people.tsv says who wears which. Animals are signs.
class People {
public:
    People(const std::filesystem::path& folder, const SignSheet& signs);

    // "character_0003_t1.png" shows somebody, "figure_0003.png" his poses in battle: four
    // in a row, in the order of make-figures.
    static bool isShownBy(const std::string& name);
    void paint(Canvas& canvas, const std::string& name) const;
    // Among other things in a drawing.
    void place(Canvas& canvas, int number, float scale, engine::Point soles) const;

private:
    enum class Limb { Head, Body, Arm, Leg, Tool, Shadow };
    struct Piece {
        Limb limb;
        bool isRight = false;
        Shape shape;
    };
    struct Person {
        std::string sign;
        Colour ground;
        std::vector<Piece> pieces;
    };
    struct Pose;
    struct View;

    void paintIcon(Canvas& canvas, const Person& person) const;
    void paintBust(Canvas& canvas, const Person& person) const;
    void paintPoses(Canvas& canvas, const Person& person) const;
    static void draw(Canvas& canvas, const Person& person, const Pose& pose, const View& view);

    const SignSheet& m_signs;
    std::map<int, Person> m_people;
};
