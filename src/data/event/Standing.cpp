/*
 * Turns the server's rank numbers into a state and a place, and these into text. The two ways of
 * counting share make() and differ only in the states they pass for numbers without a place.
 */
#include "data/event/Standing.h"

#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/mapgame_ranking.h"
#include "text/vinclabattle_ranking.h"

namespace {

Standing make(int64_t rank, const std::string& rate, Standing::State zero, Standing::State minusOne,
              Standing::State others) {
    // Only a positive rank is a place. For the rest the number is dropped and the rate kept, since
    // it may come without a place.
    if (rank > 0) {
        return {Standing::State::Placed, rank, rate};
    }
    return {rank == 0 ? zero : rank == -1 ? minusOne : others, 0, rate};
}

}  // namespace

Standing Standing::of(int64_t rank, const std::string& rate) {
    return make(rank, rate, State::NotTakenPart, State::OutOfRange, State::None);
}

Standing Standing::ofBoardGame(int64_t rank, const std::string& rate) {
    // The same number means different things here: -1 is None and -2 OutOfRange, while of() takes
    // -1 as OutOfRange and -2 as None.
    return make(rank, rate, State::None, State::None, State::OutOfRange);
}

Standing Standing::read(const ServerObject& object) {
    // Some events tell the rate as a number.
    const yajl_val rate = object.member("rank_rate");
    // A rate told as a number gets two decimals, so 0.5 becomes "0.50"; a text is taken as it
    // came.
    return of(object.integer("rank"), YAJL_IS_NUMBER(rate)
                                          ? formatText("%.2f", YAJL_GET_DOUBLE(rate))
                                          : object.text("rank_rate"));
}

std::string Standing::getText() const {
    using namespace rzresource::vinclabattle_ranking;
    switch (state) {
    case State::Placed: return formatText(RANK_FORMAT.get(), place);
    case State::OutOfRange: return RANKING_OUT_OF_RANGE.get();
    case State::NotTakenPart: return RANKING_NOT_PARTICIPATED.get();
    case State::None: break;
    }
    // Reached for State::None, whose break leaves the switch.
    return rzresource::mapgame_ranking::RANKING_ILLEGAL_RANK.get();
}
