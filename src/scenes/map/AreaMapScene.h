/*
 * Declares the scene that joins the parts of an area's map: the arrival data in m_place, the menu,
 * the ground and the helpers for departure, sale and help. The private methods are grouped by the
 * stage they serve, from arriving to leaving, and share the two flags behind isBusy().
 */
#pragma once

#include "resources/HeldResources.h"
#include "scenes/map/AreaMapHelp.h"
#include "scenes/map/AreaMapMenu.h"
#include "scenes/map/JewelSale.h"
#include "scenes/map/MapArrival.h"
#include "scenes/map/QuestDeparture.h"
#include "ui/frame/StaminaEventListener.h"
#include "ui/scene/RZNormalScene.h"

namespace rzlayout {
class Layout;
}
class AreaMapGround;
class AreaMapTabs;
class OfferButton;
class RZMenuItemSprite;

// The map of an area, from which every quest starts. A colosseum's is a hall with its champions.
class AreaMapScene : public RZNormalScene, public StaminaEventListener {
public:
    explicit AreaMapScene(MapGoal goal);

    void initAppearance() override;
    void update(float dt) override;
    bool beforeRecoveryCallback() override;
    void callbackFromPopScene() override;

    int getAreaId() const { return m_place.areaId; }
    // Null until the player can choose.
    SelectionStrip* getMenu() const { return m_menu.getStrip(); }
    // Keeps the map from reacting while a choice is being handled, the scene is being left or the
    // base class is busy itself.
    bool isBusy() const override { return m_isStarting || m_isLeaving || RZNormalScene::isBusy(); }

protected:
    void backButtonPressed() override;

private:
    // ---- arriving ----
    void loadChampions();
    void showArea();
    void playBgm();
    // Takes the float only because scheduleOnce() calls it with the time passed.
    void begin(float) { playStories(); }
    void playStories();
    void meetEnemy();
    void endArrival();
    void arrive();

    // ---- the menu ----
    void addTabs();
    void addTitleButton(RZMenuItemSprite* item, const rzlayout::Layout& place,
                        void (AreaMapScene::*action)());
    std::vector<MapEntry> listEntriesOf(MapTab tab) const {
        return listTab(m_place.quests, m_place.colosseums, tab);
    }
    void chooseTab(MapTab tab);
    void tabOpened(MapTab tab);
    void listQuests();
    void goTo(int questId);
    void closeMenu();
    void showMenu();
    void showTitle();
    void showHint();
    void removeHint();
    void leaveEmptyMenu();
    void showHelp();
    void showInformation(const QuestInfo& quest);
    void showNotice(int noticeId);
    void moved(const MapEntry& entry);

    // ---- starting ----
    void chosen(const MapEntry& entry);
    void enterColosseum(const MapEntry& colosseum);
    void start(const QuestInfo& quest);
    std::function<void()> goOn();
    void goOnChoosing();
    void askForFight(const MapEntry& entry);
    // Tells a hall by its champions, so it is false for a colosseum that has none left.
    bool isInHall() const { return !m_place.champions.empty(); }

    // ---- events for jewels ----
    void showOffers();
    void goToEvent(int eventId);

    void leave();
    void cover(const char* animation, const std::function<void()>& then);

    const MapGoal m_goal;
    // Filled in initAppearance() and used up on the way: stories, ambush and sale flag are taken
    // out as they are handled.
    MapArrival m_place;
    MapTab m_tab = MapTab::Attention;
    AreaMapMenu m_menu;
    // Set for good once a transition has begun, whereas m_isStarting is taken back when the player
    // cancels.
    bool m_isLeaving = false;
    bool m_isStarting = false;
    HeldResources m_resources;
    QuestDeparture m_departure{*this};
    JewelSale m_sale{*this};
    AreaMapHelp m_help{*this};
    // The volume still left while the music fades; 0 when no fade is running.
    float m_fadingMusic = 0;
    // Children.
    AreaMapTabs* m_tabs = nullptr;
    // Null until showArea() has run, after both loads.
    AreaMapGround* m_ground = nullptr;
    engine::Node* m_hint = nullptr;
    OfferButton* m_offerButton = nullptr;
};
