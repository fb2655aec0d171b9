#pragma once

#include <functional>
#include <map>
#include <optional>

#include "data/boardgame/BoardMap.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/BoardStep.h"
#include "net/http/ServerCall.h"

// A voyage over the board, one step after the other. The server decides every move; the play is
// kept before a step is shown, so that it can be taken up again from anywhere.
class BoardGame {
public:
    using Request = std::function<void(RZHttpAgent&, AsyncCallback)>;
    // Sends a request and shows that the game talks to the server.
    using Ask = std::function<void(const Request&, std::function<void(ASYNC_RESULT)>)>;
    explicit BoardGame(Ask ask) : m_ask(std::move(ask)) {}

    // The kept play, or the area that was chosen.
    void open();

    const BoardStep& step() const { return m_step; }
    // The film or notice of this step has ended; of an earlier one that means nothing.
    void shown(int stepId);
    // The player's. One that doesn't fit the step is ignored.
    void answer(const BoardAnswer& answer);

    const BoardPlay& play() const { return m_record.play(); }
    const BoardMap& map() const { return m_map; }
    const std::optional<BoardArea>& area() const { return m_area; }
    // The crew has the stamina for a roll, or a card pays it.
    bool canRoll() const;
    bool isBeaten(const BoardSpot& spot) const;
    // Who makes bosses give more, and by how much.
    struct Boost {
        float coefficient = 1;
        std::vector<int64_t> characterIds;
    };
    Boost getBoost(int64_t bossCharacterId) const;
    // On the way, by what the master data and the laps make of him.
    int64_t getPoints(const BoardBoss& boss) const;

private:
    using Kind = BoardStep::Kind;
    using Next = std::function<void()>;

    void show(BoardStep step, Next next = {});
    void ask(const Request& request, std::function<void(ASYNC_RESULT)> done);
    // For one that moves, takes or ends something: unless its reply comes, the server is asked
    // where the play stands.
    void askUnsure(const ServerCall& call, ReplyReader read, Next next);
    void fail(ASYNC_RESULT result);
    void leave(BoardStep::Exit exit, bool isForNews = false);

    // ---- onto the board ----
    void start();
    void execute();
    void begun(bool isFresh);
    void renew();
    void renewRoll();
    void synchronise();
    void enter();
    void resume();

    // ---- a turn ----
    void beginTurn();
    void freeWheel();
    void spin();
    void roll();
    void count();
    void chooseWay();
    void askForWay(const std::vector<int>& routes);
    void selectWay(int route);
    void sail();
    void arrive();
    void doSpot();
    void endSpot(const BoardSpot& spot);
    void grow(bool isPassing, Next next);
    void fightOnTheWay(const BoardSpot& spot);
    // What is left of a move, then the next turn.
    void rest();
    void countPoints();
    void useCard(int index);
    void discard(int index);

    // ---- bosses ----
    void intruderSetsOut();
    void meetIntruder();
    void flee();
    void endIntruder();
    void doSpotOfIntruder();
    void askBoss();
    void fight();

    // ---- the end ----
    void quit();
    void finish(const char* path);
    void gone();

    BoardPlay& now() { return m_record.play(); }
    const BoardSpot* spot() const { return m_map.find(m_record.play().spot); }
    std::vector<int> getOpenRoutes() const;

    const Ask m_ask;
    BoardRecord& m_record = BoardRecord::getInstance();
    BoardMap m_map;
    std::optional<BoardArea> m_area;
    std::map<int64_t, Boost> m_boosts;  // by the boss
    BoardStep m_step;
    Next m_next;
    int m_lastId = 0;
    bool m_hasFailed = false;  // and nothing that moves has succeeded since
    std::optional<std::vector<QuestResult::Bonus>> m_gifts;  // of errands, for a card
};
