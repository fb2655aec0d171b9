#pragma once

#include "battle/signs/HelpWindow.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;
class HelpColumn;

// Who a character is, how strong it is now, and what it can do besides its skill. Of a raid's boss
// only who it is.
class CharacterPanel : public HelpWindow {
public:
    CharacterPanel(BattleRun& run, const Actor& actor, bool isBrief);

private:
    void addStrength(HelpColumn& column, const Actor& actor) const;
};

// Opens the panel of the character on which a finger rests.
class CharacterHold : public BaseScreenElement {
public:
    explicit CharacterHold(BattleRun& run) : BaseScreenElement(run) {}

    void tick() override;
    bool message(const Message& message) override;

private:
    static constexpr int NO_FINGER = -1;

    Actor* at(const engine::Point& position) const;
    bool mayBeSeen(const Actor& actor) const;
    bool isRaidBoss(const Actor& actor) const;
    void close();

    int m_finger = NO_FINGER;
    int m_ticks = 0;
    WeakPointer<Actor> m_held;
    WeakPointer<CharacterPanel> m_panel;
};

}  // namespace Quest
