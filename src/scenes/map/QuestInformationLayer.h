#pragma once

#include <functional>

#include "data/quest/QuestInfo.h"
#include "scenes/map/QuestInformationPages.h"
#include "ui/scroll/LTScrollEventListener.h"
#include "ui/widgets/RZTouchStopLayer.h"

class LTScrollView;
class RZSceneBase;

// What awaits the player in a quest, on two pages. A tap on a boss shows what he is like, one on
// another character opens his details.
class QuestInformationLayer : public RZTouchStopLayer, public LTScrollEventListener {
public:
    static QuestInformationLayer* create(RZSceneBase& screen, const QuestInfo& quest,
                                         std::function<void()> closed, int priority);
    bool init(RZSceneBase& screen, const QuestInfo& quest, std::function<void()> closed,
              int priority);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;

private:
    enum class Page { Information, Guide };

    void show(Page page);
    void askForBestPlayers();
    void tapped(const InformationPage::Icon& icon);
    void close();

    RZSceneBase* m_screen = nullptr;
    QuestInfo m_quest;
    std::function<void()> m_closed;
    int m_priority = 0;
    bool m_hasAsked = false;
    QuestRequests::CaptureCharacters m_bestPlayers;
    int64_t m_boss = 0;  // the chosen one
    InformationPage m_page;
    engine::Point m_touchStart;
    // Children.
    engine::Node* m_popup = nullptr;
    LTScrollView* m_view = nullptr;
};
