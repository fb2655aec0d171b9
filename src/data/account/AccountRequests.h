#pragma once

#include <functional>
#include <optional>
#include <string>

#include "net/http/ServerCall.h"

// How the request ended that moves an account to this device.
enum class MoveAnswer {
    Yes,
    No,
    Unknown,  // it may have moved; the next login tells
};
// A reply that is empty counts as readable where none is expected.
MoveAnswer judgeMove(int status, bool isReadable);

// What the player's account asks of the server.
namespace AccountRequests {

// Which service the account is linked to, for SnsSignIn. Without an answer it stays as it was.
void fetchStatus(RZHttpAgent& agent, AsyncCallback done);

// Linking takes two tokens: first one for the browser, then the one that the browser brings back.
using TokenCallback = std::function<void(RZHttpAgent&, const std::string& token)>;
void fetchLinkToken(RZHttpAgent& agent, TokenCallback done);  // empty after a failure
void link(const std::string& token, int service, RZHttpAgent& agent, AsyncCallback done);
void unlink(RZHttpAgent& agent, AsyncCallback done);

// An account that can be moved to this device.
struct Account {
    std::string nickname;
    std::string code;
    int level = 0;
};
using AccountCallback = std::function<void(RZHttpAgent&, const std::optional<Account>& account)>;
void findLinked(const std::string& token, RZHttpAgent& agent, AccountCallback done);

// These move an account here, and note that as soon as the server has said so. Where nobody knows
// whether it has, the game begins anew instead of an answer, or is to begin anew by the caller.
using MoveCallback = std::function<void(RZHttpAgent&, MoveAnswer answer, const Account& account)>;
void move(const std::string& token, RZHttpAgent& agent, MoveCallback done);
void moveByPassword(const std::string& code, const std::string& password, RZHttpAgent& agent,
                    MoveCallback done);

// Whether the player wants notifications of the game.
using SwitchCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<bool> isOn)>;
void fetchNotifications(RZHttpAgent& agent, SwitchCallback done);
void saveNotifications(bool isOn, RZHttpAgent& agent, AsyncCallback done);

// A code of a campaign; what it gives comes to the inbox. "message" is the server's answer.
using CodeCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const std::string& message)>;
void useCode(const std::string& code, RZHttpAgent& agent, CodeCallback done);

}  // namespace AccountRequests
