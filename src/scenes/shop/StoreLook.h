#pragma once

#include <functional>
#include <string>

#include "data/shop/ExchangeStore.h"
#include "text/Resource.h"
#include "text/itemexchange.h"
#include "ui/frame/FooterMarks.h"
#include "ui/frame/HeaderType.h"
#include "ui/layout/Layout.h"
#include "ui/util/SceneTitle.h"

class RZNormalScene;
namespace engine {
class Sprite;
}

// The words of a store's questions in which it differs from the others.
struct StoreTexts {
    using Text = rzresource::StringResource;

    const Text& notEnough;
    const Text& price;  // of one, for who can't pay it
    const Text& priceAndSum;
    const Text& left;  // what he has afterwards
    const Text& spent;
    const Text& confirm;
    const Text& times = rzresource::itemexchange::CONFIRM_LINE_2;
    // Where one piece at a time is sold: what he has before and afterwards, in one line.
    const Text* change = nullptr;
    // For stores that take several currencies: that of the prize.
    engine::Sprite* (*createIcon)(const MstPrizeExchangeModel& prize) = nullptr;
};

// Where the parts of a prize's row stand, with their pictures. What a store hasn't got is null.
struct PrizeRowLook {
    using Layout = rzlayout::Layout;

    const Layout& plate;
    const Layout& limitedPlate;
    const Layout& icon;
    const Layout* quantity;
    const Layout& title;
    const Layout& description;
    const Layout* priceBase;
    const Layout& price;
    const Layout* currency;  // stands left of the price
    const Layout* priceCaption = nullptr;
    const Layout& timeBase;
    const Layout& time;
    const Layout& remaining;
    const Layout& unlimited;
    const Layout& remainingCount;
    const Layout& button;
};

// All in which an exchange store looks and behaves unlike the others.
struct StoreLook {
    using Layout = rzlayout::Layout;
    using Text = rzresource::StringResource;

    static const StoreLook ITEMS;
    static const StoreLook JEWELS;
    static const StoreLook TREASURE;
    static const StoreLook ARENA;
    static const StoreLook RAID;
    static const StoreLook TRAIL;

    const ExchangeStore& store;
    const Text& title;
    UtilityForScene::TitleLook titleLook = {};
    const Text* information = nullptr;
    const StoreTexts& texts;
    const PrizeRowLook& row;
    const PrizeRowLook* listRow = nullptr;  // behind the second tab, where it differs
    const Layout& area;                     // of the list; its upper left corner

    HEADER_TYPE header = HEADER_NORMAL;
    FOOTER_MENU_KEY section = FOOTER_MENU_NONE;
    std::string (*getBackground)();
    const Layout* backgroundPlace = nullptr;  // of its corner; else it stands in the middle
    float darkness = 0;
    const Layout* ground = nullptr;  // over the background

    const Layout& balance;
    const Layout* balanceCount = nullptr;  // null where the header tells it
    int64_t mostShown = std::numeric_limits<int64_t>::max();

    struct Tabs {
        const Layout& plate;
        const Layout& items;
        const Layout& itemsLit;
        const Layout& lists;
        const Layout& listsLit;
        // Where each tab has its own.
        const Layout* listsPlate = nullptr;
        const Layout* noLists = nullptr;
        const Layout* itemsCursor = nullptr;
        const Layout* listsCursor = nullptr;
    };
    const Tabs* tabs = nullptr;

    bool hasChances = false;  // questions tell where the chances are written
    bool leadsToShop = false;
    const Layout* island = nullptr;  // a button to the mining island
    // Speaks to the player when he comes first, or when there is something new.
    void (*greet)(RZNormalScene& screen) = nullptr;
};
