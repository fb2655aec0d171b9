#pragma once

#include <functional>
#include <set>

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
    // "trailLevel" is the level that the player has chosen on a trail.
    static QuestInformationLayer* create(RZSceneBase& screen, const QuestInfo& quest,
                                         std::function<void()> closed, int priority,
                                         int trailLevel = 0);
    // For quests for two. Without "hasDetails", as in a room, nobody leaves for a character's page.
    static QuestInformationLayer* createForTwo(RZSceneBase& screen, const QuestInfo& quest,
                                               bool hasDetails);
    bool init(RZSceneBase& screen, const QuestInfo& quest, std::function<void()> closed,
              int priority, int trailLevel);
    using RZTouchStopLayer::init;

    // Why the guide may not be all that awaits the player.
    void setNote(const std::string& note) { m_note = note; }

    void keyBackClicked() override;
    void scrollViewTouchBegan(engine::Touch* touch) override;
    void scrollViewTouchEnded(engine::Touch* touch) override;

private:
    enum class Page { Information, Guide };

    void show(Page page);
    bool hasBosses() const;
    // Whether the guide is the first page, as for quests that need a crew of their own.
    bool beginsWithGuide() const;
    void showAgain(Page page);
    InformationPage createGuide() const;
    void askForBestPlayers();
    const InformationPage::Icon* findIcon(const engine::Point& place) const;
    void tapped(const InformationPage::Icon& icon);
    void close();

    RZSceneBase* m_screen = nullptr;
    QuestInfo m_quest;
    std::string m_note;
    std::function<void()> m_closed;
    int m_priority = 0;
    using Players = InformationPage::Players;
    Players m_players = Players::One;
    bool m_hasDetails = true;
    bool m_hasAsked = false;
    bool m_isAsking = false;
    QuestRequests::CaptureCharacters m_bestPlayers;
    int64_t m_boss = 0;  // the chosen one
    std::set<int> m_openTrailLevels;
    bool m_isGuide = false;
    InformationPage m_page;
    engine::Point m_touchStart;
    // Children.
    engine::Node* m_popup = nullptr;
    LTScrollView* m_view = nullptr;
};
