#pragma once

#include <functional>
#include <memory>

#include "data/trail/TrailMap.h"
#include "data/trail/TrailWalk.h"
#include "net/http/RZHttpError.h"
#include "net/http/ServerCall.h"

// What the map of a trail asks the server. Nothing that costs or gives something is sent a second
// time by itself: without an answer the map is read anew, which tells how far the crew got.
namespace TrailRequests {

enum class Fault {
    None,
    Failed,
    Closed,  // by the operators, for a while
    Over,    // the event has ended
};
Fault faultOf(const RZHttpError& error);
// The lesson's battle wasn't won, which the server tells with any status.
bool isLessonLost(const RZHttpError& error);

using Begun = std::function<void(RZHttpAgent&, Fault)>;
// A new run, which costs stamina.
void begin(RZHttpAgent& agent, Begun done);

using Opened = std::function<void(RZHttpAgent&, std::shared_ptr<TrailMap>, Fault)>;
// With the run's figures. What a lost reply gave is fetched once the map tells that it did.
void fetchMap(RZHttpAgent& agent, Opened done);

struct Answer {
    bool isThere = false;
    JsonTree reply = {};
    // Set when the server has refused. Without it and without a reply nobody knows what happened.
    std::shared_ptr<RZHttpError> refusal = nullptr;
    std::vector<QuestResult::Bonus> gifts = {};  // of errands
};
using Answered = std::function<void(RZHttpAgent&, const Answer&)>;
// A step that asks the server. What its reply gives for good is the player's when this calls back.
void send(RZHttpAgent& agent, const TrailMap& map, const TrailStep& step, Answered done);

}  // namespace TrailRequests
