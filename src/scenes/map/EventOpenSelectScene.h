#pragma once

#include <string>
#include <vector>

#include "data/event/EventOpenInfo.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/RZNormalScene.h"

namespace rzlayout {
class Layout;
}
class EventLibraryList;
class EventOpenSelectInfoPopup;
class RZHttpAgent;

// The library of old events, which the player opens again for a time. Each shows the face of who
// awaits him there; that costs points, which come back every day.
class EventOpenSelectScene : public RZNormalScene, public RewardPopupHelperListener {
public:
    void initAppearance() override;
    void update(float) override { m_rewards.checkPopupExecuteEnd(); }
    void callbackFromPopScene() override;

    // ---- popups ----
    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override { return getCommonMenu(); }
    bool isBusy() const override { return m_rewards.isExecuting() || RZNormalScene::isBusy(); }

    // Null until the events are there.
    const EventLibraryList* getList() const { return m_list; }

protected:
    void backButtonPressed() override;

private:
    using Answer = std::function<void()>;

    void addList();
    void addTitleButton(const char* picture, const rzlayout::Layout& place,
                        const std::function<void()>& action);
    void showHelp();
    void showFilter();
    void showInformation();
    void closeInformation();

    // ---- opening ----
    void checkPoints();
    void offerRecovery();
    void recover();
    void askToOpen();
    void askToReplace();
    void open();
    void lookAgain();
    void opened();

    // The lines from the top. Without a label he can only say OK, without a "yes" only close it.
    void ask(const std::vector<std::string>& lines, const std::string& label, const Answer& yes);
    void leave(bool hasOpened);

    EventOpenInfo m_chosen;
    RewardPopupHelper m_rewards;
    std::function<void()> m_detailClosed;
    bool m_hasOpened = false;
    // Children.
    EventLibraryList* m_list = nullptr;
    EventOpenSelectInfoPopup* m_information = nullptr;
};
