/*
 * Keeps the id of the player's alliance and the time of the latest request to join it, both taken
 * from server replies. Asking for the alliance and founding one both end in setAllianceId(), which
 * also points the chat to the new home. Checking texts leaves this state alone and only reports
 * through its callback.
 */
#include "data/social/UserAllianceDataManager.h"

#include "data/social/AllianceChat.h"
#include "data/social/StatusCall.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "text/alliance_top.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

// Makes one line for each refused text, in the fixed order below and not in the server's. Reasons
// for "name" and "message" give two lines with "\n" between them; no reason at all gives an empty
// string.
std::string whatIsWrong(const JsonTree& reply) {
    using namespace rzresource::alliance_top;
    const ServerObject root(reply);
    const ServerObject reasons = root.object("error_messages");
    std::string text;
    for (const auto& [member, format] :
         {std::pair("name", VERIFY_ERROR_FORMAT_NAME.get()),
          std::pair("description", VERIFY_ERROR_FORMAT_DESCRIPTION.get()),
          std::pair("message", VERIFY_ERROR_FORMAT_MESSAGE.get()), std::pair("profile", "%s")}) {
        if (const std::string reason = reasons.text(member); !reason.empty()) {
            text += (text.empty() ? "" : "\n") + formatText(format, reason);
        }
    }
    return text;
}

}  // namespace

UserAllianceDataManager& UserAllianceDataManager::getInstance() {
    static UserAllianceDataManager manager;
    return manager;
}

void UserAllianceDataManager::setAllianceId(int64_t id) {
    m_allianceId = id;
    // Requests are another alliance's.
    m_latestRequestAppliedAt = 0;
    AllianceChat::getInstance().setHome(id);
}

void UserAllianceDataManager::syncAllianceId(RZHttpAgent& agent, AsyncCallback done, int batchTag) {
    const auto read = [this](const JsonTree& reply) {
        const ServerObject alliance(reply);
        // The id goes first, because setAllianceId() sets the request time back to 0. The other
        // way round, the time just read would be lost.
        setAllianceId(alliance.integer("id"));
        m_latestRequestAppliedAt = alliance.integer("latest_request_applied_at");
    };
    ServerCall call{.path = "/alliance", .batchTag = batchTag};
    // Only a call outside a batch (tag 0) is judged by judgeNews; within a batch the call keeps
    // its default judge.
    if (batchTag == 0) {
        call.judge = judgeNews;
    }
    callServer(agent, call, read, std::move(done));
}

void UserAllianceDataManager::verifyAlliance(RZHttpAgent& agent,
                                             const std::map<std::string, std::string>& texts,
                                             AsyncCallback done) {
    std::vector<JsonMember> members;
    for (const auto& [name, text] : texts) {
        // The pointers lead into the keys of texts, which outlive members; the body is built from
        // them before this method returns.
        members.emplace_back(name.c_str(), text);
    }
    const auto read = [](const JsonTree&) { return ASYNC_RESULT_SUCCESS; };
    callWithStatus(agent, {.path = "/alliance/verify", .body = jsonObject(members)},
                   MessageReader(whatIsWrong), read, std::move(done));
}

void UserAllianceDataManager::createAlliance(RZHttpAgent& agent, const std::string& name,
                                             const std::string& description, AsyncCallback done) {
    const auto read = [this](const JsonTree& reply) {
        // Leaves the request time at 0, as nothing else is read from this reply.
        setAllianceId(ServerObject(reply).integer("id"));
        return ASYNC_RESULT_SUCCESS;
    };
    callWithStatus(agent,
                   {.path = "/alliance/create",
                    .body = jsonObject({{"name", name}, {"description", description}})},
                   read, std::move(done));
}
