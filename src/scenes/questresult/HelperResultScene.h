#pragma once

#include "data/social/FriendData.h"
#include "data/user/UserDataObject.h"
#include "scenes/questresult/AnyTap.h"
#include "ui/scene/RZNormalScene.h"

class FriendRow;
class RZPopupWindow;
namespace engine {
class MenuItem;
}

// The last screen of a quest: who helped, and whether it is played once more.
class HelperResultScene : public RZNormalScene {
public:
    // A result that was resumed can't be played again.
    explicit HelperResultScene(bool isResumed) : m_isResumed(isResumed) {}

    void update(float dt) override;
    void callbackFromPopScene() override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesMoved(const engine::TouchSet& touches) override { m_tap.moved(touches); }
    void ccTouchesEnded(const engine::TouchSet&) override { m_tap.ended(); }

protected:
    void initLogic() override;
    void backButtonPressed() override;

private:
    // ---- the ambush ----
    void showAmbush();
    void askToSkipAmbush();

    // ---- the popup ----
    void build();
    void addButtons(RZPopupWindow& popup);
    void addRetryTexts(RZPopupWindow& popup);
    void addRequestBox(RZPopupWindow& popup);
    void addHelper(RZPopupWindow& popup);
    bool isRequestWanted() const;

    // ---- the ways on ----
    void retry();
    void checkStamina();
    void exit();
    void askForOffer();
    // Asks the helper to become a friend, if the player wants that, before "then".
    void requestFriend(std::function<void()> then);
    void leaveFor(std::function<RZSceneBase*()> create);

    void showProfile();

    const bool m_isResumed;
    std::optional<FriendData> m_helper;
    bool m_isOwn = false;
    std::string m_obstacle;
    AnyTap m_tap;
    bool m_isAmbushSeen = false;
    bool m_isWaiting = false;  // for the player
    std::function<void()> m_offerClosed;
    // Children.
    engine::Node* m_ambush = nullptr;
    RZPopupWindow* m_popup = nullptr;
    FriendRow* m_row = nullptr;
    engine::Node* m_requestTick = nullptr;
};
