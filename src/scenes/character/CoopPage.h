#pragma once

#include <array>

#include "data/character/ShownCharacter.h"
#include "ui/character/DetailBoard.h"

class RZSSPlayer;

// The page of a character with what he can do for two players, or with how he learns it.
class CoopPage : public DetailBoard {
public:
    // The middle of the lower edge of the button that releases his abilities.
    static constexpr engine::Point RELEASE_BUTTON{160, 83};

    enum class Skill { Captain, Special, Action };
    struct Actions {
        std::function<void(Skill)> explain;
        std::function<void()> changeForm;
        std::function<void()> showHelp;
        std::function<void()> showItems;
        // These two are left out where the character is only looked at.
        std::function<void()> release;
        std::function<void()> raise;
    };
    static CoopPage* create(const ShownCharacter& character, const Actions& actions);
    bool init(const ShownCharacter& character, const Actions& actions);
    using DetailBoard::init;

    // Shows how the lock that kept his abilities back bursts.
    void burstLock(bool isLevelLock, std::function<void()> then);

private:
    void addFigure(const CharacterDataDetail& character);
    void addHead(const ShownCharacter& character, const Actions& actions);
    void addValues(const ShownCharacter& character);
    void addSkills(const ShownCharacter& character, const Actions& actions);
    void addConditions(const ShownCharacter& character, const Actions& actions);
    void addLine(const std::string& text, const engine::Point& corner, int width,
                 FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12);
    void addRows(const std::string& text, const engine::Rect& area,
                 FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10);
    void addButton(const std::string& picture, const engine::Point& place,
                   const engine::Point& anchor, const std::function<void()>& action);

    // Children, until his abilities are released: the lock for his level, and the one for a book.
    std::array<engine::Sprite*, 2> m_locks{};
};
