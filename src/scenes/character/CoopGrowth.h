#pragma once

#include <functional>
#include <optional>

#include "net/http/ServerCall.h"
#include "scenes/character/CoopPage.h"

class RZNormalScene;

// What the player can do for a character on his co-op page: popups over the screen that shows it.
class CoopGrowth {
public:
    CoopGrowth(RZNormalScene& screen, std::function<ShownCharacter()> character,
               std::function<void()> changed)
        : m_screen(screen), m_character(std::move(character)), m_changed(std::move(changed)) {}

    // In a lesson the release costs nothing and can't be declined; the lesson's own request takes
    // the place of the usual one. "released" shows the result.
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
    // The character as he is by now.
    std::function<ShownCharacter()> m_character;
    // Called after a request: the character and what the player has may have changed.
    std::function<void()> m_changed;
};
