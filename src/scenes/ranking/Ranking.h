#pragma once

#include "scenes/ranking/RankingRow.h"
#include "ui/frame/FooterMarks.h"
#include "ui/frame/HeaderType.h"
#include "ui/util/SceneTitle.h"

class RZNormalScene;
class RZSceneBase;

// What a ranking asks for and shows, for one event. Its frame is for a screen of its own only.
struct Ranking {
    struct Picture {
        std::string file;
        engine::Point place;
        engine::Size size = {};  // of a frame that is stretched
        engine::Point anchor = {0.5f, 0.5f};
        engine::Rect part = {};  // in points from its top left; all of it when empty
    };
    struct List {
        std::string path;
        RankingRowLook row;
        std::string caption;
        std::string toggle;  // the button's picture while this list is shown
        // Without entries the tab's next list is asked for at once.
        bool isSkippedEmpty = false;
        // The reply's member with the number of pages; null for a list in one piece.
        const char* pageCount = nullptr;
        // The reply's member with the player's place. Without a place he sees no entries.
        const char* ownRank = nullptr;
        // Takes what else the reply tells.
        std::function<void(const ServerObject& reply)> hear = {};
    };
    struct Tab {
        Picture chosen;
        std::string other;
        std::vector<List> lists;
        std::function<engine::Node*(RZNormalScene&)> createPage = {};  // in place of lists
        bool isOpen = true;
        std::string lock = {};  // on a tab that isn't open
    };
    struct Help {
        std::vector<std::string> pages;
        // Whether the help opens by itself; true only once.
        std::function<bool()> isDue = {};
    };
    // The bar over the list: the league's name, and what the league means for the player.
    struct League {
        Picture name;
        std::string text;
        float height = 294;
    };
    // Stands where a list would.
    struct Message {
        std::string title;
        std::string text = {};
    };

    std::string title;
    const UtilityForScene::TitleLook* titleLook = nullptr;  // where it isn't the usual one
    std::string information = {};                           // in the bar
    std::string background;
    float darkness = 0;
    HEADER_TYPE header = HEADER_NORMAL;
    FOOTER_MENU_KEY section = FOOTER_MENU_NONE;
    std::vector<Picture> grounds = {};
    std::vector<Tab> tabs = {};
    std::string cursor = {};         // on the chosen tab
    engine::Point cursorPlace = {};  // from its middle
    size_t firstTab = 0;
    // From the list of the best another tab leads to its own best, too.
    bool keepsPart = false;
    // Where a tab leads that belongs to another screen.
    std::function<RZSceneBase*(size_t tab)> createForTab = {};
    const char* entries = "ranked_records";
    float listTop = 320;
    float listBottom = 60;
    float listWidth = 306;
    Picture messageGround = {.file = {}, .place = {160, 200}};
    engine::Point togglePlace = {283, 334};
    Picture captionGround = {};

    // What is said to who has no place, or when the list can't be had.
    std::function<Message(const List& list, const ServerObject& reply)> explain = {};
    std::function<std::string()> getClock = {};
    // Whether the lists have to be asked for anew.
    std::function<bool()> isOutdated = {};

    Picture rewardsButton = {};
    // Of the tab that is open.
    std::function<RZSceneBase*(size_t tab)> createRewards = {};
    // The rewards open over this screen; else they take its place.
    bool isBelowRewards = false;
    Help help = {};
    // Leads to another ranking of the same kind, unless a league's name does.
    Picture otherButton = {};
    std::optional<League> league = {};
    std::function<void(RZNormalScene& screen)> chooseOther = {};
    // The screen to go back to when none lies below; home without it.
    std::function<RZSceneBase*()> createBack = {};
    // Take the place of "createBack" after a failure, and for the back button.
    std::function<void(RZNormalScene& screen)> giveUp = {};
    std::function<void(RZNormalScene& screen)> goBack = {};
};
