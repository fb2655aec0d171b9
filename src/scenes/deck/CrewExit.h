#pragma once

#include <functional>

class CrewSaving;
class RZNormalScene;
class RZSceneBase;
struct CrewVisit;

// The way out of an editor, and of the screens that belong to it: what keeps the player there, then
// the save. Whatever goes wrong, his changes stay.
struct CrewExit {
    RZNormalScene& screen;
    const CrewVisit& visit;
    CrewSaving& saving;
    size_t page = 0;
    // Turns to the page whose crew keeps the player there.
    std::function<void(size_t page)> show = {};
    // On a screen beside the editor: leads back there, once he has read which crew keeps him.
    std::function<void()> backToCrews = {};

    void leave(std::function<void()> go) const { leave(std::move(go), false); }
    // For the footer, which hands over the next screen.
    void leaveFor(RZSceneBase* next) const;

private:
    void leave(std::function<void()> go, bool isConfirmed) const;
};
