#pragma once

#include <functional>
#include <vector>

#include "db/models/user/AppInformationModel.h"
#include "resources/TinyResourceController.h"
#include "ui/popup/RZPopupHelperPopup.h"
#include "ui/scroll/LTScrollEventListener.h"

class LTScrollView;
class RZSceneBase;
class RZTextArea;

// Shows what the operators have to tell, with pictures that only notices have: a list of notices,
// or the text of one, whose links lead from the screen to others.
class RZApplicationInformationWindow : public RZPopupHelperPopup, public LTScrollEventListener {
public:
    static constexpr engine::Size LIST_SIZE{300, 440};

    static RZApplicationInformationWindow* create(RZSceneBase& screen, const engine::Size& size,
                                                  int buttonPriority);

    bool init(RZSceneBase& screen, const engine::Size& size, int buttonPriority);
    using RZPopupHelperPopup::init;

    // Rows of the window, as those of every popup. "chosen" gets a notice whose text the player
    // wants to read.
    using Chosen = std::function<void(const AppInformationModel& notice)>;
    void addScrollInformation(const std::vector<AppInformationModel>& notices, Chosen chosen);
    // The picture, if there is one, stands over the text.
    void addNoticeText(const std::string& text, engine::Node* picture = nullptr,
                       float maxHeight = 310);

    // A banner made of pieces that the server names; null when its ground is missing.
    static engine::Node* createBanner(const AppInformationModel& notice);

    // The gacha that the text is about.
    void setGashaId(int64_t gashaId) { m_gashaId = gashaId; }

    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;

private:
    engine::Node* createNotice(const AppInformationModel& notice, bool hasLine);
    void tapped(const AppInformationModel& notice);

    RZSceneBase* m_screen = nullptr;
    Chosen m_chosen;
    int64_t m_gashaId = 0;
    bool m_isLeaving = false;
    engine::Point m_touchStart;
    TinyResourceController m_pictures;
    RZTextArea* m_text = nullptr;  // in the scroll view
};
