#pragma once

#include "data/user/UserDataObject.h"
#include "scenes/questresult/AnyTap.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/StepQueue.h"

// Base of the screens after a quest: they show one thing after the other, and rewards in popups
// between them.
class StepScene : public RZNormalScene, private RewardPopupHelperListener {
public:
    void update(float dt) override;
    void callbackFromPopScene() override;
    void ccTouchesBegan(const engine::TouchSet& touches) override { m_tap.began(touches); }
    void ccTouchesMoved(const engine::TouchSet& touches) override { m_tap.moved(touches); }
    void ccTouchesEnded(const engine::TouchSet&) override { m_tap.ended(); }

protected:
    // The header, without the footer.
    void addHeader();
    // The labels that say which quest it was.
    struct Names {
        engine::Node* area;
        engine::Node* title;
    };
    Names addNames();
    // Queues popups when its turn comes, and lasts until the player has seen them.
    StepQueue::Step showPopups(std::function<void(RewardPopupHelper&)> queue);
    bool isShowingPopups() const { return m_popupLayer; }
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    void backButtonPressed() override;

    StepQueue m_steps;

private:
    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    RZCommonMenu* getRZCommonMenu() override { return getCommonMenu(); }

    AnyTap m_tap;
    RewardPopupHelper m_popups;
    std::function<void()> m_detailClosed;
    engine::Node* m_popupLayer = nullptr;  // a child, while it is there
};
