#pragma once

#include <functional>
#include <string>

#include "data/user/UserIdentity.h"
#include "resources/HeldResources.h"
#include "ui/popup/RZPopupHelperPopupInterface.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZTextArea;

// What a player shows of himself to the others, over the screen. One's own greeting can be changed
// there.
class UserProfileLayer : public RZTouchStopLayer {
public:
    // Asks the server; "closed" is called when it goes, or has nothing to show.
    static UserProfileLayer* create(const std::string& friendCode, int priority,
                                    std::function<void()> closed = {});
    bool init(const std::string& friendCode, int priority, std::function<void()> closed);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void ask();
    void load(const UserProfileData& profile);
    void show();
    void addLeader();
    void addNames();
    void addFigures();
    void setComment(const std::string& text);
    void editComment();
    void close();

    std::string m_friendCode;
    int m_priority = 0;
    std::function<void()> m_closed;
    UserProfileData m_profile;
    int m_leaderId = -1;
    HeldResources m_resources;
    bool m_isShown = false;
    // Children.
    engine::Node* m_popup = nullptr;
    RZTextArea* m_comment = nullptr;
};
