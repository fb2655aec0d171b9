#pragma once

#include <memory>
#include <optional>

#include "battle/data/QuestChoice.h"
#include "data/social/HelperList.h"
#include "scenes/deck/QuestTerms.h"
#include "ui/scene/RZNormalScene.h"

class FriendListLayer;
class FriendRow;
namespace engine {
class MenuItem;
}

// Between the choice of a quest and that of the crew: who comes along.
class SelectHelperScene : public RZNormalScene {
public:
    explicit SelectHelperScene(Quest::QuestChoice choice);
    ~SelectHelperScene() override;

    void initAppearance() override;
    void callbackFromPopScene() override;

    // Null until the players are there.
    FriendListLayer* getList() const { return m_list; }
    const Quest::QuestChoice& getChoice() const { return m_choice; }

protected:
    void backButtonPressed() override;
    // A helper's menu was opened; its buttons take him, show him, and go back.
    virtual void menuOpened(const std::vector<engine::MenuItem*>& buttons) {}

private:
    DECK_TYPE deckType() const { return static_cast<DECK_TYPE>(m_choice.deckType); }
    int helperPosition() const;
    void bringUpToDate();
    void load();
    void showHelpers();
    void makeRoom(float);
    FriendRow* createRow(const FriendData& helper);
    bool isAllowed(const FriendData& helper) const;
    void tapped(FriendRow& row, const FriendData* helper);
    void refuse(FriendRow& row);
    void chooseMember(const FriendData& helper);
    void showMenu(const FriendData& helper);
    void showDetails(const FriendData& helper);
    // Opens something over the list; the back key closes it.
    void open(engine::Node* content, int priority);
    void close();
    void start(const FriendData* helper);
    void goBack();
    void leave();
    bool isFirstChallengeQuest() const;

    Quest::QuestChoice m_choice;
    std::unique_ptr<QuestTerms> m_terms;
    std::unique_ptr<HelperList> m_helpers;
    // Children.
    FriendListLayer* m_list = nullptr;
    engine::Node* m_loading = nullptr;
    engine::Node* m_opened = nullptr;
};
