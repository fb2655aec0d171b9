#pragma once

#include <functional>

#include "data/quest/QuestInfo.h"
#include "data/quest/QuestRequests.h"
#include "ui/widgets/RZTouchStopLayer.h"

// What awaits the player in a quest: its bosses and what can be found there, and on another page
// what the enemies do and who is good against them.
class QuestInformationLayer : public RZTouchStopLayer {
public:
    static QuestInformationLayer* create(const QuestInfo& quest, std::function<void()> closed,
                                         int priority);
    bool init(const QuestInfo& quest, std::function<void()> closed, int priority);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    enum class Page { Information, Guide };

    void show(Page page);
    void askForBestPlayers();
    engine::Node* createInformation() const;
    engine::Node* createGuide() const;
    void close();

    QuestInfo m_quest;
    std::function<void()> m_closed;
    int m_priority = 0;
    bool m_hasAsked = false;
    QuestRequests::CaptureCharacters m_bestPlayers;
    engine::Node* m_popup = nullptr;  // a child
};
