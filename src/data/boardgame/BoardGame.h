#pragma once

#include "data/boardgame/BoardEntrance.h"
#include "data/boardgame/IntruderTurn.h"

// A voyage over the board, one step after the other. The server decides every move; the play is
// kept before a step is shown, so that it can be taken up again from anywhere.
class BoardGame {
public:
    explicit BoardGame(BoardTable::Ask ask);
    BoardGame(const BoardGame&) = delete;

    // The kept play, or the area that was chosen.
    void open() { m_entrance.open(); }

    const BoardStep& step() const { return m_table.step(); }
    // The film or notice of this step has ended; of an earlier one that means nothing.
    void shown(int stepId) { m_table.shown(stepId); }
    // The player's answer. One that doesn't fit the step is ignored.
    void answer(const BoardAnswer& answer);

    const BoardPlay& play() const { return m_table.play(); }
    const BoardMap& map() const { return m_table.map; }
    const std::optional<BoardArea>& area() const { return m_table.area; }
    // The crew has the stamina for a roll, or a card pays it.
    bool canRoll() const;
    bool hasBoss(const BoardSpot& spot) const { return m_table.hasBoss(spot); }
    BoardTable::Boost getBoost(int64_t bossCharacterId) const {
        return m_table.getBoost(bossCharacterId);
    }

private:
    using Kind = BoardStep::Kind;
    using Next = BoardTable::Next;

    void resume();

    // ---- a turn ----
    void beginTurn();
    void freeWheel();
    void spin();
    void roll();
    void count();
    void chooseWay();
    void selectWay(int route);
    void sail();
    void arrive();
    void doSpot();
    void endSpot(const BoardSpot& spot);
    void grow(bool isPassing, Next next);
    void fightOnTheWay(const BoardSpot& spot);
    // Shows what is left of a move, one after the other, then begins the next turn.
    void finishMove();
    void showPoints();
    void useCard(int index);
    void discard(int index);

    void askBoss();
    void fight();

    // ---- the end ----
    void quit();
    void finish(const char* path);

    std::vector<int> getOpenRoutes() const;

    BoardTable m_table;
    BoardEntrance m_entrance;
    IntruderTurn m_intruder;
    std::optional<std::vector<QuestResult::Bonus>> m_gifts;  // that a used card brought for errands
};
