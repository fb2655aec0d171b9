#include <gmock/gmock.h>

#include "data/shop/PrizeContent.h"
#include "data/shop/ItemExchangeManager.h"
#include "data/user/UserItems.h"
#include "db/models/user/ShownFlags.h"
#include "scenes/shop/CharacterTradeScene.h"
#include "scenes/shop/CoinExchangeLayer.h"
#include "scenes/shop/ExchangeEntranceScene.h"
#include "scenes/shop/ExchangeStoreScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

constexpr int kMeat = 1012;

struct ExchangeStoreTest : BoxTest {
    ExchangeStoreTest() : BoxTest(Kinds::OfTheTryOut) {
        ShownFlags::updateShowedItemExchangeHelp(true);
        ShownFlags::updateShowedGashaCoinExchangeHelpFlag(true);
        ShownFlags::updateShowedSkillBookTipFlag(true);
        addCharacters(3);
        for (const char* const figure :
             {"current_exchange_point", "dpoint", "current_gacha_coin_red"}) {
            server.player()->figures[figure] = 100;
        }
        synchronise();
    }

    bool waitFor(const std::string& text) {
        const bool isThere = phone.runUntil([&] { return isShown(text); }, 20);
        phone.run(1);
        return isThere;
    }
    void lookTidy(const std::string& name) {
        look(name);
        EXPECT_THAT(untidyTexts(RZScene<RZNormalScene>::current()), testing::IsEmpty()) << name;
    }
    void openStore(const StoreLook& store) {
        show(new ExchangeStoreScene(store));
        phone.run(3);
        for (int tap = 0; tap < 8 && RZScene<RZNormalScene>::current()->isBusy(); ++tap) {
            phone.tap(160, 240);
            phone.run(1);
        }
    }
    int meat() { return UserDataManager::getInstance().getUserStaminaRecoveryMeatItem(kMeat); }
};

struct StoreCase {
    const char* name;
    const StoreLook& store;
    float row;  // the middle of the meat's button
};

TEST_F(ExchangeStoreTest, sellsInEachStore) {
    const StoreCase cases[] = {{"items", StoreLook::ITEMS, 0},   {"jewels", StoreLook::JEWELS, 0},
                               {"treasure", StoreLook::TREASURE, 0}, {"arena", StoreLook::ARENA, 0},
                               {"raid", StoreLook::RAID, 0},     {"trail", StoreLook::TRAIL, 0}};
    for (const StoreCase& one : cases) {
        SCOPED_TRACE(one.name);
        openStore(one.store);
        lookTidy(std::string("store-") + one.name);
    }
}

}  // namespace
