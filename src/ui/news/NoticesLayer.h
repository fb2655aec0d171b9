#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "db/models/user/AppInformationModel.h"
#include "resources/HeldResources.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZApplicationInformationWindow;
class RZSceneBase;

// The operators' notices over a screen: a list, and over that the text of the one that the player
// has chosen. It goes by itself when the list is closed.
class NoticesLayer : public RZTouchStopLayer {
public:
    static NoticesLayer* create(RZSceneBase& screen, std::function<void()> closed = {});
    // The text of a single one.
    static NoticesLayer* createForNotice(RZSceneBase& screen, int noticeId);

    bool init(RZSceneBase& screen, std::function<void()> closed);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void cover(RZSceneBase& screen);
    void load(const std::vector<AppInformationModel>& notices);
    void show();
    void addShortcuts();
    void open(const AppInformationModel& notice);
    void close();

    RZSceneBase* m_screen = nullptr;
    std::function<void()> m_closed;
    std::optional<AppInformationModel> m_single;
    HeldResources m_characters;  // of the banners
    // Children.
    // Null for a single one, and until the pictures are there.
    RZApplicationInformationWindow* m_list = nullptr;
    RZApplicationInformationWindow* m_details = nullptr;
};
