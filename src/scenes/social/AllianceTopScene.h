#pragma once

#include <functional>

#include "data/social/Alliance.h"
#include "data/social/LiveRoom.h"
#include "engine/MenuItem.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

class RZMenuItemSprite;

// An alliance with its members on their island: the player's own, or another that he looks at.
class AllianceTopScene : public RZNormalScene, public LiveRoomListener {
public:
    // Called when the player goes back from the list of alliances to the screen below it.
    using WayBack = std::function<void()>;

    AllianceTopScene();
    explicit AllianceTopScene(int64_t allianceId, WayBack wayBack = {})
        : m_id(allianceId), m_wayBack(std::move(wayBack)) {}

    void initAppearance() override;
    void callbackFromPopScene() override;
    void roomChanged() override { showUnread(); }

protected:
    void backButtonPressed() override;

private:
    bool isOwn() const;
    void ask();
    void takeAlliance(std::optional<Alliance> alliance);
    void lookAgain();
    void goBack();

    void build();
    void addUpperButtons();
    void addLowerButtons();
    void addRequestButton();
    RZMenuItemSprite* createButton(const rzlayout::Layout& layout, std::function<void()> tap);
    engine::MenuItem* addButton(const rzlayout::Layout& layout, std::function<void()> tap);
    void addHeaderButton(const rzlayout::Layout& layout, std::function<void()> tap);

    void showHelp();
    void showEditMenu();
    void request();
    void openChat();
    void showUnread();

    int64_t m_id;
    WayBack m_wayBack;
    std::optional<Alliance> m_alliance;
    HeldResources m_figures;
    // Children.
    engine::Node* m_requestButton = nullptr;
    engine::Node* m_unread = nullptr;  // on the chat's button
};
