#pragma once

#include <functional>
#include <string>
#include <vector>

#include "db/models/master/event/MstEventHelpModel.h"
#include "text/FontCodes.h"
#include "ui/widgets/RZTouchStopLayer.h"
#include "ui/widgets/TapAction.h"

class LTScrollView;
class RZPopupWindow;

// The help texts of the master data over a screen. Both popups go by themselves when the player
// closes them, and then call.
namespace UtilityForHelp {

// A topic of a list of help, on its wide button, and the list's title.
void addTopic(RZPopupWindow& list, const std::string& title, const TapAction& open,
              FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12);
void addListTitle(RZPopupWindow& list, const std::string& title);
// The list's title on its band, for the caller to place.
engine::Node* createListTitle(const std::string& title);
// Rules and the like: a body that scrolls on a black ground of that size.
LTScrollView* addOnGround(RZPopupWindow& popup, engine::Node* body, const engine::Size& size);

// One text, which scrolls.
class HelpPopupLayer : public RZTouchStopLayer {
public:
    struct Look {
        engine::Size size{288, 400};
        bool hasTitle = true;
        bool isDecorated = true;
    };
    static HelpPopupLayer* create(const MstEventHelpModel& help, int priority,
                                  std::function<void()> closed, const Look& look);
    // The first text of a category; null when there is none.
    static HelpPopupLayer* create(int category, int priority, std::function<void()> closed,
                                  const Look& look);

    bool init(const MstEventHelpModel& help, int priority, std::function<void()> closed,
              const Look& look);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void closePopup();

    std::function<void()> m_closed;
    bool m_isClosing = false;
};

// A list of all texts of a category, each behind a button.
class MultipleHelpPopupLayer : public RZTouchStopLayer {
public:
    // Null when there is none.
    static MultipleHelpPopupLayer* create(int category, const std::string& title, int priority,
                                          std::function<void()> closed,
                                          const HelpPopupLayer::Look& pageLook);

    bool init(std::vector<MstEventHelpModel> helps, const std::string& title, int priority,
              std::function<void()> closed, const HelpPopupLayer::Look& pageLook);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void open(size_t index);
    void closePopup();

    std::vector<MstEventHelpModel> m_helps;
    HelpPopupLayer::Look m_pageLook;
    std::function<void()> m_closed;
    // Children.
    RZPopupWindow* m_list = nullptr;
    HelpPopupLayer* m_page = nullptr;
};

}  // namespace UtilityForHelp
