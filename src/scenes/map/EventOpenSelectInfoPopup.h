#pragma once

#include <functional>
#include <vector>

#include "data/event/EventOpenInfo.h"
#include "data/quest/QuestInfo.h"
#include "framework/ui/list/WNListViewEventListener.h"
#include "ui/widgets/RZTouchStopLayer.h"

class CharacterDataDetail;

// Who and what awaits the player in an event that he can open again: the character, and the quests
// with their special rules.
class EventOpenSelectInfoPopup : public RZTouchStopLayer,
                                 public lussetApp::ui::WNListViewEventListener {
public:
    struct Actions {
        std::function<void()> open;  // nothing for an event that is open already
        std::function<void()> close;
        // Shows the character as strong as he can get.
        std::function<void(const CharacterDataDetail&)> showCharacter;
        std::function<void(const QuestInfo&)> showQuest;
    };

    static EventOpenSelectInfoPopup* create(const EventOpenInfo& event,
                                            const std::vector<QuestInfo>& quests,
                                            const Actions& actions);
    bool init(const EventOpenInfo& event, const std::vector<QuestInfo>& quests,
              const Actions& actions);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

    // Whether the quest has rules that the player should know before he opens the event.
    static bool isNeedDisplayQuestConditionAtention(const QuestInfo& quest);

    void itemTouchBegan(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchCancelled(lussetApp::ui::WNListView* list,
                            lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchEnded(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;

private:
    engine::Node* createCharacterRow();
    engine::Node* createQuestRow(size_t index);
    void setBalloonsVisible(const engine::Node* row, bool isVisible);

    EventOpenInfo m_event;
    std::vector<QuestInfo> m_quests;
    Actions m_actions;
};
