#pragma once

#include <functional>
#include <optional>

#include "net/http/ServerCall.h"
#include "scenes/character/CoopPage.h"

class RZNormalScene;

// What the player does for a character on his page for two: over the screen that shows it.
class CoopGrowth {
public:
    CoopGrowth(RZNormalScene& screen, std::function<ShownCharacter()> character,
               std::function<void()> changed)
        : m_screen(screen), m_character(std::move(character)), m_changed(std::move(changed)) {}

    // "released" shows it, once he is. In a lesson it costs nothing and nobody can say no; its own
    // request takes the place of the usual one.
    struct Lesson {
        std::function<void(RZHttpAgent& agent, AsyncCallback done)> request;
        std::function<void(ASYNC_RESULT result)> failed;
    };
    void release(std::function<void(bool isByLevel)> released,
                 const std::optional<Lesson>& lesson = {}) const;
    void raise() const;
    void explain(CoopPage::Skill skill) const;
    void showHelp() const;

private:
    RZNormalScene& m_screen;
    // As he is by now.
    std::function<ShownCharacter()> m_character;
    // Something was asked for: he may be another, and so may what the player has.
    std::function<void()> m_changed;
};
