#pragma once

#include "data/coop/CoopLobby.h"
#include "data/quest/QuestInfo.h"
#include "data/social/LiveRoom.h"
#include "scenes/coop/CoopScene.h"

class CoopLobbyView;
class RZCommunicationLayer;

// A room in which two players get ready for a battle. CoopLobby decides what happens there; the
// screen asks the server and shows the room for it.
class CoopLobbyScene : public CoopScene, public LiveRoomListener {
public:
    // "isFromFriends" when he came from the rooms of friends, to which he then goes back.
    CoopLobbyScene(CoopRoom room, const QuestInfo& quest, bool isFromFriends);

    void initAppearance() override;
    void update(float dt) override;
    void roomChanged() override;
    void callBackForApplicationWillEnterForeground() override { m_lobby.wake(); }

protected:
    void backButtonPressed() override;

private:
    void ask(CoopLobby::Call call);
    void answered(CoopLobby::Call call, CoopLobby::Answer answer, const JsonTree& reply,
                  const std::string& reason);
    void writePosition();
    void phaseChanged();
    void cover();
    void submit();
    void askWhetherToLeave();
    void showInformation();
    void copyPasscode();
    void tellEnd();
    void goBack();
    void depart();

    CoopLobby m_lobby;
    const QuestInfo m_quest;
    const bool m_isFromFriends;
    CoopLobby::Phase m_phase = CoopLobby::Phase::Choosing;
    int m_lastCall = 0;  // the only one whose answer counts
    bool m_isOver = false;
    CoopLobbyView* m_view = nullptr;  // a child
    WeakPointer<RZCommunicationLayer> m_cover;
    WeakPointer<engine::Layer> m_information;
};
