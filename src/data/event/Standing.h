#pragma once

#include <cstdint>
#include <string>

class ServerObject;

// A place in a ranking, as the server tells it. Who has none has no number.
struct Standing {
    enum class State { None, NotTakenPart, OutOfRange, Placed };

    State state = State::None;
    int64_t place = 0;
    // "0.5": among the best so many percent. The server also tells it of some without a place.
    std::string rate;

    // 0 for who hasn't taken part, -1 for who is out of range.
    static Standing of(int64_t rank, const std::string& rate = {});
    // The board game counts otherwise: -1 without a league, -2 out of range.
    static Standing ofBoardGame(int64_t rank, const std::string& rate = {});

    // From an object with "rank" and "rank_rate".
    static Standing read(const ServerObject& object);

    bool isPlaced() const { return state == State::Placed; }
    // A last place of 0 is open.
    bool isWithin(int64_t first, int64_t last) const {
        return isPlaced() && first <= place && (place <= last || last == 0);
    }
    // "12位", or why there is no number.
    std::string getText() const;
};
