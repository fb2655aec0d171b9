/*
 * Links the two players in two ways: short posts go through the LiveRoom, whole turns as POST
 * requests to the game server. Incoming posts are polled: a change in the room only sets a flag,
 * and takePosts() then picks out what it hasn't returned before. Both turn requests run through
 * call(), where the Patience decides which failures the player is asked about and which End the
 * answer gets. The room is a shared instance, entered in the constructor and left in the
 * destructor.
 */
#include "battle/partner/ServerLink.h"

#include <utility>

#include "battle/data/CoopBattle.h"
#include "engine/Actions.h"
#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"
#include "net/http/RZHttpAgent.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/LoadingShip.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZSceneBase.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace Quest {
namespace {

// A ship sails in if the answer takes longer: nothing can be tapped meanwhile.
engine::Node* addSign(RZSceneBase& scene) {
    constexpr float kSeconds = 0.3f;
    auto* const sign = engine::Node::create();
    scene.addChild(sign, RZCommunicationLayer::TOPMOST);
    // The delay runs on the sign itself, so if the answer takes the sign off within 0.3 seconds,
    // no ship is seen.
    sign->runAction(
        engine::Sequence::create({engine::Delay::create(kSeconds), engine::Call::create([sign] {
                                      if (engine::Node* const ship = createLargeLoadingShip()) {
                                          sign->addChild(ship);
                                          UIAnimation::slidIn(ship);
                                      }
                                  })}));
    return sign;
}

}  // namespace

ServerLink::ServerLink(RZSceneBase& scene, const CoopBattle& battle)
    : m_scene(scene), m_room(battle.userCoopRoomId) {
    // Listening starts before the room is entered, so a change reported during entry isn't missed.
    LiveRoom::getInstance().addListener(this);
    LiveRoom::getInstance().enter(RoomKind::Battle, battle.realtimeDatabaseUrl,
                                  std::to_string(m_room));
    LiveRoom::getInstance().signIn({});
}

ServerLink::~ServerLink() {
    LiveRoom::getInstance().leave();
}

bool ServerLink::isOpen() const {
    return LiveRoom::getInstance().isOpen();
}

void ServerLink::post(const RoomPost& post) {
    LiveRoom::getInstance().post(RoomKind::Battle, post.members());
}

std::vector<RoomPost> ServerLink::takePosts() {
    std::vector<RoomPost> posts;
    // The flag is cleared before the messages are read, so a change that comes later sets it
    // again. It starts as true, and the first call therefore looks at the room without having been
    // told of a change.
    if (!std::exchange(m_hasNews, false)) {
        return posts;
    }
    for (const auto& message : LiveRoom::getInstance().messages()) {
        // The room hands over messages it has given before, and the set of keys sorts them out:
        // after "a" and "b", a list of "a", "b" and "c" yields only "c". Posts aren't filtered by
        // sender here.
        if (m_taken.insert(message->key).second) {
            posts.emplace_back().read(message->json);
        }
    }
    return posts;
}

// If the player may be asked, a refused turn leads to a question whether to go on, while
// fetchTurn() offers to try again. Otherwise a failure is answered at once.
void ServerLink::sendTurn(const std::string& turn, bool asksPlayer, Answer answer) {
    call("/coops/update_sync_data",
         jsonObject({{"user_coop_room_id", m_room}, JsonMember::json("sync_data", turn)}),
         asksPlayer ? Patience::AsksAboutRefusal : Patience::GoesOn, std::move(answer));
}

void ServerLink::fetchTurn(bool isResume, const std::string& digest, bool asksPlayer,
                           Answer answer) {
    std::vector<JsonMember> members{{"user_coop_room_id", m_room}, {"restore", isResume}};
    if (!digest.empty()) {
        members.emplace_back("digest", digest);
    }
    call("/coops/get_sync_data", jsonObject(members),
         asksPlayer ? Patience::OffersRetry : Patience::GoesOn, std::move(answer));
}

void ServerLink::call(const std::string& path, const std::string& body, Patience patience,
                      Answer answer) {
    // Without a bracket, which would cover the battle with its own sign: it goes on below.
    const auto request = [&](RZHttpAgent& agent, auto done) {
        const int tag = agent.createPostRequest(KorvelCommon::m_host_app + path, body);
        const HTTPERROR_HANDLING_TYPE handling = patience == Patience::OffersRetry
                                                     ? HTTPERROR_HANDLING_SELECT
                                                     : HTTPERROR_HANDLING_CALLBACK;
        agent.setDefaultStatusCodeErrorHandlingType(tag, handling);
        agent.setCommunicationErrorHandlingType(tag, handling);
        agent.setStatusCodeErrorHandlingType(tag, HTTP_STATUS_MAINTENANCE, handling);
        // Set apart from the general handling, so that this status reaches the callback even where
        // other failures offer a retry.
        agent.setStatusCodeErrorHandlingType(tag, HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK);
        // The callbacks may run after call() has returned, so they hold copies of done, patience
        // and tag.
        agent.startRequest(
            tag,
            [&agent, done](const RZHttpResponse& response) {
                done(agent, End::Done, response.json());
            },
            [&agent, done, patience, tag](const RZHttpError& error) {
                if (error.getStatusCode() == HTTP_STATUS_GONE ||
                    patience == Patience::OffersRetry) {
                    // The player was asked whether to try again, and has given up.
                    done(agent, End::Gone, {});
                } else if (patience == Patience::AsksAboutRefusal &&
                           error.getType() == HTTP_ERROR_STATUS) {
                    // Only a status error gets here; a lost connection is answered with Failed
                    // without a question. Aborting gives Gone and going on gives Failed, both with
                    // an empty reply.
                    const auto goOn = [&agent, done](POPUP_BUTTON_TYPE button) {
                        done(agent, button == POPUP_BUTTON_ABORT ? End::Gone : End::Failed, {});
                    };
                    agent.showUnexpectedErrorPopup(tag, POPUP_BUTTON_ABORT | POPUP_BUTTON_OK, goOn);
                } else {
                    done(agent, End::Failed, {});
                }
            });
    };
    // The Ref is copied into the answer's callback and keeps the node alive until then. There the
    // sign is removed first, so the answer finds the scene without it.
    const engine::Ref<engine::Node> sign(addSign(m_scene));
    const auto takeOff = [sign, answer = std::move(answer)](End end, const JsonTree& reply) {
        sign->removeFromParent();
        answer(end, reply);
    };
    askServer(&m_scene, request, Answer(takeOff), Waiting::Clear);
}

}  // namespace Quest
