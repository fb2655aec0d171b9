#pragma once

#include "net/http/ServerCall.h"
#include "resources/HeldResources.h"
#include "scenes/questresult/AnyTap.h"
#include "scenes/questresult/StepQueue.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/RZNormalScene.h"

class ResultDrops;
class ResultPanel;
class RZTextArea;

// What a won quest has brought, one after the other; a tap hurries it and at last leads on.
class QuestResultScene : public RZNormalScene, private RewardPopupHelperListener {
public:
    enum class From { Battle, Backup };

    explicit QuestResultScene(From from = From::Battle) : m_from(from) {}
    ~QuestResultScene() override;

    void update(float dt) override;
    void callbackFromPopScene() override;

    void ccTouchesBegan(const engine::TouchSet& touches) override { m_tap.began(touches); }
    void ccTouchesMoved(const engine::TouchSet& touches) override { m_tap.moved(touches); }
    void ccTouchesEnded(const engine::TouchSet&) override { m_tap.ended(); }

protected:
    void initLogic() override;
    void backButtonPressed() override;

private:
    // ---- the result ----
    void askServer();
    void tellReadScenarios(RZHttpAgent& agent, std::function<void()> then);
    void resultLoaded(ASYNC_RESULT answer);
    void tellFailure(const std::string& title, const std::string& message);
    void fetchCharacters();

    // ---- the screen ----
    void build();
    void addNames();
    void addSteps();
    void addEarnings();
    StepQueue::Step countExperience(int64_t target);
    std::vector<StepQueue::Step> levelUp();
    void addFirstClear();
    void addDrops();
    StepQueue::Step openDrops();
    StepQueue::Step showNewCharacter();
    void addRewards();
    StepQueue::Step slideIn(engine::Node* node, bool isFromLeft = false);
    // Until the player taps.
    std::vector<StepQueue::Step> showText(RZTextArea* text);
    void leave();

    // ---- popups ----
    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override { return getCommonMenu(); }

    const From m_from;
    HeldResources m_resources;
    AnyTap m_tap;
    StepQueue m_steps;
    RewardPopupHelper m_popups;
    std::function<void()> m_detailClosed;
    bool m_arePopupsOver = false;
    bool m_mayLeave = false;
    // Children.
    engine::Node* m_title = nullptr;
    engine::Node* m_areaName = nullptr;
    engine::Node* m_questTitle = nullptr;
    ResultPanel* m_panel = nullptr;
    ResultDrops* m_drops = nullptr;
    engine::Node* m_popupLayer = nullptr;
};
