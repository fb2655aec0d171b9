#pragma once

#include <string>
#include <vector>

#include "data/event/EventOpenInfo.h"
#include "framework/ui/list/WNVirtualListView.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/RZNormalScene.h"

class EventOpenSelectInfoPopup;

// The library of old events, which the player opens again for a time. Each shows the face of who
// awaits him there; that costs points, which come back every day.
class EventOpenSelectScene : public RZNormalScene,
                             public RewardPopupHelperListener,
                             public lussetApp::ui::WNVirtualListViewEventListener {
public:
    void initAppearance() override;
    void update(float) override { m_popups.checkPopupExecuteEnd(); }
    void callbackFromPopScene() override;
    void keyBackClickedForScene() override;

    // ---- popups ----
    void addPopup(engine::Node* popup, std::optional<int> zOrder) override;
    void showPopupEnd() override;
    void showCharacterDetail(uint64_t userCharacterId, std::function<void()> closed) override;
    RZCommonMenu* getRZCommonMenu() override { return getCommonMenu(); }
    bool isShowingPopup() const { return m_information || m_popups.isShowPopup(); }

    // ---- the list ----
    const std::vector<EventOpenInfo>& getEvents() const { return m_events; }
    void reuquestedShowItem(lussetApp::ui::WNVirtualListView* view, unsigned index,
                            engine::Node* holder) override;
    void itemTouchSelected(lussetApp::ui::WNVirtualListView* view,
                           lussetApp::ui::WNVirtualListViewEventArgs* args) override;

protected:
    void backButtonPressed() override;

private:
    using Answer = std::function<void()>;

    void addList();
    void showInformation();
    void closeInformation();

    // ---- opening ----
    void checkPoints();
    void offerRecovery();
    void recover();
    void askToOpen();
    void askToReplace();
    void open();

    // The lines from the top. Without a label he can only say OK, without a "yes" only close it.
    void ask(const std::vector<std::string>& lines, const std::string& label, const Answer& yes);
    void leave(bool hasOpened);

    std::vector<EventOpenInfo> m_events;
    EventOpenInfo m_chosen;
    RewardPopupHelper m_popups;
    std::function<void()> m_detailClosed;
    bool m_hasOpened = false;
    EventOpenSelectInfoPopup* m_information = nullptr;
};
