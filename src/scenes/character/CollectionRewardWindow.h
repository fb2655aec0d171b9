#pragma once

#include "data/character/CollectionBook.h"
#include "data/user/HeldBack.h"
#include "engine/Node.h"
#include "framework/ui/scroll/WNScrollEventListener.h"
#include "ui/widgets/ScrolledButtons.h"
#include "ui/widgets/TapAction.h"

class LTScrollView;
class RZMenuItemSprite;
class RZNormalScene;

// The jewels for characters of the special class, and who these characters are.
class CollectionRewardWindow : public engine::Node, public lussetApp::ui::WNScrollEventListener {
public:
    static CollectionRewardWindow* create(RZNormalScene& screen,
                                          std::vector<CollectionReward> rewards,
                                          const TapAction& close);
    bool init(RZNormalScene& screen, std::vector<CollectionReward> rewards, const TapAction& close);
    using Node::init;

    void scrollViewTouchBegan(engine::Touch* touch) override { m_buttons.touchBegan(*touch); }
    void scrollViewTouchEnded(engine::Touch* touch) override;
    void scrollViewTouchCancelled(engine::Touch*) override { m_buttons.touchCancelled(); }
    void scrollViewTouchForceCancelled() override { m_buttons.touchCancelled(); }

private:
    void addHeld();
    void addMenu(const TapAction& close);
    void turn();
    void showRewards();
    engine::Node* createRow(const CollectionReward& reward);
    engine::Node* createCharacters();

    void take(const CollectionReward& reward);
    void taken(int jewelsBefore);
    void showJewels();

    RZNormalScene* m_screen = nullptr;
    std::vector<CollectionReward> m_rewards;
    ScrolledButtons m_buttons;
    HeldBack m_unseen;
    // One of them is a child; the other one waits as it was left.
    engine::Ref<engine::Node> m_list;        // of rewards
    engine::Ref<engine::Node> m_characters;  // null until they are asked for
    // Children.
    LTScrollView* m_view = nullptr;  // in the list
    RZMenuItemSprite* m_toCharacters = nullptr;
    RZMenuItemSprite* m_toRewards = nullptr;
    // Lies over the screen.
    engine::Node* m_popup = nullptr;
};
