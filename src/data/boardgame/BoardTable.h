#pragma once

#include <functional>
#include <map>
#include <optional>

#include "data/boardgame/BoardMap.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/BoardStep.h"
#include "net/http/ServerCall.h"

// What lies before all who lead a voyage over the board: the kept play with its map, the step that
// is shown now, and the line to the server.
class BoardTable {
public:
    using Request = std::function<void(RZHttpAgent&, AsyncCallback)>;
    // Sends a request and shows that the game talks to the server.
    using Ask = std::function<void(const Request&, std::function<void(ASYNC_RESULT)>)>;
    using Next = std::function<void()>;
    explicit BoardTable(Ask ask) : m_ask(std::move(ask)) {}

    const BoardStep& step() const { return m_step; }
    void show(BoardStep step, Next next = {});
    void shown(int stepId);
    // Off the board; the play can be taken up again.
    void leave(BoardStep::Exit exit, bool isForNews = false);
    void fight(const BoardBoss& boss);

    void ask(const Request& request, std::function<void(ASYNC_RESULT)> done);
    // For one that moves, takes or ends something: unless its reply comes, the server is asked
    // where the play stands.
    void askUnsure(const ServerCall& call, ReplyReader read, Next next);
    void fail(ASYNC_RESULT result);
    // Names the play, as most requests do.
    std::string body();

    BoardPlay& play() { return record.play(); }
    const BoardPlay& play() const { return record.play(); }
    // Where the ship is.
    const BoardSpot* spot() const { return map.find(play().spot); }

    // The last one, or one on the way who isn't beaten yet: the ship stops there.
    bool hasBoss(const BoardSpot& spot) const;
    // Who makes bosses give more, and by how much.
    struct Boost {
        float coefficient = 1;
        int64_t allyId = 0;  // one of them, who is seen to win
    };
    Boost getBoost(int64_t bossCharacterId) const;
    // On the way, by what the master data and the laps make of him.
    int64_t getPoints(const BoardBoss& boss) const;

    BoardRecord& record = BoardRecord::getInstance();
    BoardMap map;
    std::optional<BoardArea> area;
    std::map<int64_t, Boost> boosts;  // by the boss
    Next renew;                       // asks where the play stands

private:
    const Ask m_ask;
    BoardStep m_step;
    Next m_next;
    int m_lastId = 0;
    bool m_hasFailed = false;  // and nothing that moves has succeeded since
};
