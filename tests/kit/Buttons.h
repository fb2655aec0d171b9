#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/Geometry.h"
#include "engine/MenuItem.h"

class Phone;

// The running screen as its player meets it: by what he can tap.

struct Button {
    // Its texts or its size, and its place unless it moves with a list.
    std::string name;
    engine::Point place;
    // Null for a picture on a layer that hears touches; whether it does anything is seen by a tap.
    engine::Ref<engine::MenuItem> item;
    // In one of the footer's menus, which are the same on all screens.
    bool isInFooterMenu = false;
    // For a list that goes on: how far the finger moves to see the rest.
    std::optional<engine::Point> drag = {};
};

// From the back to the front. What lies under a popup is left out.
std::vector<Button> findButtons();
// Those that lie under it.
std::vector<Button> findCoveredButtons();

// The screen's class, and the buttons that it has now: popups and tabs make a difference, the
// entries of a list don't.
struct ScreenState {
    static ScreenState now();
    // One more or less doesn't matter: balloons come and go.
    bool isLike(const ScreenState& other) const;
    std::string toText() const;
    bool operator==(const ScreenState&) const = default;

    std::string screen;
    std::set<std::string> buttons;
};

// Changes with every text, picture and place on the screen, but not with its animations.
size_t lookOfScreen();
// The numbers in its header.
std::set<std::string> findFigures();
// Whether it has nothing besides its background and the frame that all screens share.
bool isEmpty();
// Whether all that a list has lies outside of its window.
bool hasBlindList();
// Whether the player is to write something.
bool hasTextField();
// Whether a change of screen or a question to the server is under way.
bool isUnderWay();
