#pragma once

#include <string>
#include <vector>

#include "data/event/EventOpenInfo.h"
#include "ui/scene/RZNormalScene.h"

namespace rzlayout {
class Layout;
}
class EventLibraryList;
class EventOpenSelectInfoPopup;
class RZHttpAgent;

// The library of old events, which the player opens again for a time. Each shows the face of who
// awaits him there; that costs points, which come back every day.
class EventOpenSelectScene : public RZNormalScene {
public:
    void initAppearance() override;

    // Null until the events are there.
    const EventLibraryList* getList() const { return m_list; }

protected:
    void backButtonPressed() override;

private:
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

    void leave(bool hasOpened);

    EventOpenInfo m_chosen;
    // Children.
    EventLibraryList* m_list = nullptr;
    EventOpenSelectInfoPopup* m_information = nullptr;
};
