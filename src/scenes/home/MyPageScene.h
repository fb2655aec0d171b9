#pragma once

#include "resources/HeldResources.h"
#include "scenes/home/MyPageLayer.h"
#include "ui/frame/StaminaEventListener.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

// Where the player comes to after the login and between all that he does.
class MyPageScene : public RZNormalScene,
                    public RewardPopupHelperListener,
                    public StaminaEventListener {
public:
    explicit MyPageScene(ScreenEntries::CREATE_FROM from) : m_from(from) {}

    void initAppearance() override;
    void callbackFromPopScene() override;
    void keyBackClickedForScene() override;
    void update(float dt) override;
    bool beforeRecoveryCallback() override;

    MyPageLayer* getHome() const { return m_home; }
    bool isBusy() const override { return m_rewards.isExecuting() || RZNormalScene::isBusy(); }

    // ---- the rewards' screen ----
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override { return getCommonMenu(); }
    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override {}

private:
    void showCharacters();
    void arrive();
    void openAlliance();
    void pressed(HomeButton button);
    void enterAlliance();
    void leave(WayOut way);
    void showEditPopup();
    void showEvents();
    void askToEnd();

    const ScreenEntries::CREATE_FROM m_from;
    std::function<void()> m_detailClosed;
    HeldResources m_resources;
    RewardPopupHelper m_rewards;
    MyPageLayer* m_home = nullptr;  // a child
};
