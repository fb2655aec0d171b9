#pragma once

#include "framework/platform/SignInListeners.h"
#include "scenes/menu/MenuPageScene.h"

struct Popup;

// Joins this game with others of the publisher, which changes nothing here. That is settled in the
// phone's browser.
class LinkAccountScene : public MenuPageScene, public DeepLinkEventListener {
public:
    void onCallBack(const std::map<std::string, std::string>& parameters) override;

protected:
    void initAppearance() override;

private:
    void show(const Popup& popup);
    void setUp();
    static void browse(const std::string& page);

    engine::Node* m_popup = nullptr;  // a child
};
