#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "battle/partner/PartnerLink.h"
#include "data/social/LiveRoom.h"

class RZSceneBase;

namespace Quest {

struct CoopBattle;

// Carries a battle for two by way of the game server and its room in the realtime database.
class ServerLink : public WeakTarget, public PartnerLink, public LiveRoomListener {
public:
    // The screen shows when the game talks to the server.
    ServerLink(RZSceneBase& scene, const CoopBattle& battle);
    ~ServerLink() override;

    bool isOpen() const override;
    void post(const RoomPost& post) override;
    std::vector<RoomPost> takePosts() override;
    void sendTurn(const std::string& turn, bool asksPlayer, Answer answer) override;
    void fetchTurn(bool isResume, const std::string& digest, bool asksPlayer,
                   Answer answer) override;
    void roomChanged() override { m_hasNews = true; }

private:
    // What a failure leads to: an answer at once, a popup that sends the request again, or one that
    // only asks whether to go on, for a server that refuses a turn.
    enum class Patience { GoesOn, OffersRetry, AsksAboutRefusal };
    void call(const std::string& path, const std::string& body, Patience patience, Answer answer);

    RZSceneBase& m_scene;
    const uint64_t m_room;
    std::set<std::string> m_taken;
    bool m_hasNews = true;
};

}  // namespace Quest
