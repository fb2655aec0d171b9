#pragma once

#include <functional>
#include <tuple>
#include <type_traits>
#include <utility>

#include "framework/core/AsyncResult.h"
#include "framework/core/WeakPointer.h"

namespace engine {
class Node;
}
class RZCommunicationLayer;
class RZHttpAgent;

// What lies over the screen until the reply is there.
enum class Waiting {
    Dimmed,
    Clear,
    Unseen,  // the asker shows something himself
};

// The overlay of one question. For askServer().
class ServerQuestion {
public:
    ServerQuestion(engine::Node* asker, Waiting look);

    static RZHttpAgent& agent();
    // False when the disk failed before anything was asked. The player is told so, unless the asker
    // does that.
    bool begin(const std::function<void()>& request, bool isTold) const;
    // Takes the overlay off and goes on, unless the asker is gone. If a reply was lost that may
    // have taken or given something, the player's things are fetched first.
    void end(std::function<void()> then) const;

private:
    WeakPointer<engine::Node> m_asker;
    WeakPointer<RZCommunicationLayer> m_overlay;
};

template <class Result>
std::decay_t<Result> failureOf() {
    if constexpr (std::is_same_v<std::decay_t<Result>, ASYNC_RESULT>) {
        return ASYNC_RESULT_FAILURE;
    } else {
        return {};
    }
}

template <class Request, class... Results>
void askServerFor(engine::Node* asker, Waiting look, const Request& request,
                  std::function<void(Results...)> done) {
    static_assert((!std::is_pointer_v<Results> && ...), "what it points to may be gone by then");
    const ServerQuestion question(asker, look);
    const auto answer = [question, done = std::move(done)](RZHttpAgent&, Results... results) {
        std::tuple<std::decay_t<Results>...> kept(std::move(results)...);
        question.end([done, kept = std::move(kept)]() mutable {
            std::apply([&](auto&... values) { done(std::move(values)...); }, kept);
        });
    };
    // Only these answers say by themselves that something has failed.
    constexpr bool isTold = (std::is_same_v<std::decay_t<Results>, ASYNC_RESULT> || ...) &&
                            (std::is_default_constructible_v<std::decay_t<Results>> && ...);
    const bool hasBegun = question.begin([&] { request(ServerQuestion::agent(), answer); }, isTold);
    if constexpr (isTold) {
        if (!hasBegun) {
            answer(ServerQuestion::agent(), failureOf<Results>()...);
        }
    }
}

// How a screen, layer or popup asks the game server. Nothing can be tapped until the reply is
// there; "done" follows in every case, unless the asker is gone.
//
//     askServer(this, ColosseumTimetable::request,
//               [this](ASYNC_RESULT result, const std::vector<Event>& events) { … });
//     askServer(this, [this](RZHttpAgent& agent, auto done) { sell(m_chosen, agent, done); },
//               [this](ASYNC_RESULT result) { … });
template <class Request, class Done>
void askServer(engine::Node* asker, const Request& request, Done done,
               Waiting look = Waiting::Dimmed) {
    askServerFor(asker, look, request, std::function(std::move(done)));
}
