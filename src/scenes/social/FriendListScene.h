#pragma once

#include "data/social/FriendData.h"
#include "ui/scene/RZNormalScene.h"

class FriendListLayer;
class FriendRow;

// The player's friends.
class FriendListScene : public RZNormalScene {
public:
    // From the home screen.
    FriendListScene() = default;
    // From the co-op event, which counts what friends bring; "comeBack" makes its screen anew.
    explicit FriendListScene(std::function<RZSceneBase*()> comeBack)
        : m_comeBack(std::move(comeBack)) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void build();
    FriendRow* createRow(const FriendData& player) const;
    void load(bool slidesIn);
    void showCount();
    void showMenu(const FriendData& player);
    void setFavorite(const FriendData& player, bool isFavorite);
    void askToEnd(const FriendData& player);

    std::function<RZSceneBase*()> m_comeBack;
    // Children.
    FriendListLayer* m_list = nullptr;
    engine::Node* m_count = nullptr;
    engine::Node* m_lonely = nullptr;  // while there are none
};
