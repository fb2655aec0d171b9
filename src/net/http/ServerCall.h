#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <type_traits>

#include "net/http/RZHttpAgent.h"

// How a data manager's request ends; a FastDelegate2 fits.
using AsyncCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT)>;

// A question of a data manager to the game server.
struct ServerCall {
    std::string path;
    // Makes it a POST, also when empty.
    std::optional<std::string> body = std::nullopt;
    // Makes it a DELETE.
    bool isDeletion = false;
    // A part of that batch, which has the overlay's bracket; 0 for a request of its own.
    int batchTag = 0;

    // For what costs the player something, and would again: it is sent only once. Without an answer
    // he gets a notice in place of a second try, and his figures count as unknown.
    bool isOnce = false;

    HTTPERROR_HANDLING_TYPE errorHandling = HTTPERROR_HANDLING_NOTICE;
    std::map<int, HTTPERROR_HANDLING_TYPE> statusHandling = {};
    // When there is no answer at all.
    HTTPERROR_HANDLING_TYPE communicationHandling = HTTPERROR_HANDLING_RETRY;
    bool checksWebStoreSession = false;
    // The login learns who plays here. All other calls take nothing from a reply of another player
    // than the one whose things lie on the device; the game begins anew then.
    bool isLogin = false;
    // Only for calls that just tell the server something: their reply may be empty.
    bool needsReply = true;
    // It may be empty, but a text that is no JSON is no answer.
    bool mayBeEmpty = false;
    int retries = 0;
    // A reply that can't be read, or that the reader calls a failure, is asked for again once the
    // player says so.
    bool offersRetry = false;
    // Stores a reply that is long, a little each time, and tells whether there is more. Called
    // after "read", in as many frames as that takes; the call ends then.
    std::function<bool()> store = {};
    // What an error means to the caller; without it every one is a failure. Nothing means that the
    // game can only go back to the title.
    std::function<std::optional<ASYNC_RESULT>(const RZHttpError&)> judge = {};
};

// For questions that the server refuses as long as the player hasn't read important news.
ASYNC_RESULT judgeNews(const RZHttpError& error);

// Sends the question and shows meanwhile that the game talks to the server. "read" takes the reply
// over and may answer an ASYNC_RESULT. What it stores is stored together, or not at all when it
// throws or calls the reply a failure. "done" is called once.
using ReplyReader = std::function<ASYNC_RESULT(const JsonTree& reply)>;
void callServer(RZHttpAgent& agent, const ServerCall& call, ReplyReader read, AsyncCallback done);

// For several requests that follow one another: the screen shows all the time that the game talks
// to the server, until the callback that this gives is called in place of "done".
template <class... Results>
std::function<void(RZHttpAgent&, Results...)> inOneBracket(
    RZHttpAgent& agent, std::function<void(RZHttpAgent&, Results...)> done) {
    return [done = std::move(done), bracket = agent.beginTransactions()](RZHttpAgent& same,
                                                                         Results... results) {
        same.endTransactions(bracket);
        if (done) {
            done(same, results...);
        }
    };
}

template <class Read>
requires std::is_void_v<std::invoke_result_t<Read, const JsonTree&>>
void callServer(RZHttpAgent& agent, const ServerCall& call, Read read, AsyncCallback done) {
    const auto readWell = [read = std::move(read)](const JsonTree& reply) {
        read(reply);
        return ASYNC_RESULT_SUCCESS;
    };
    callServer(agent, call, ReplyReader(readWell), std::move(done));
}
