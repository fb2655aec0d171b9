/*
 * Fills in the six StoreLook tables in which one exchange store differs from another: its words,
 * the places of its parts, its background and its greeting. The pieces come first, as private
 * functions and constants, and the tables at the end tie them together by reference and pointer.
 * So each piece must live as long as the program, and a change to a shared one shows in every
 * store that names it. The greetings are the part that changes state: when their talk has ended
 * they note the news as seen, so that it isn't told again.
 */
#include "scenes/shop/StoreLook.h"

#include "data/arena/ArenaSeason.h"
#include "data/arena/ArenaShopLesson.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserMapGameModel.h"
#include "scenes/shop/Talk.h"
#include "text/itemexchange.h"
#include "text/mapgame_exchange.h"
#include "text/trail_exchange.h"
#include "text/vincla_proof_exchange.h"
#include "text/zurovez_eraro_shop.h"
#include "ui/layout/itemexchange.h"
#include "ui/layout/mapgame_exchange.h"
#include "ui/layout/trail_exchange.h"
#include "ui/layout/vincla_proof_exchange.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/layout/zurovez_eraro_shop.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/tutorial/Lesson.h"

namespace {

using Words = std::vector<LessonWords>;
using Balloon = LessonWords::Balloon;

// ---- greetings ----------------------------------------------------------------------------------

void greetInTreasure(RZNormalScene& screen) {
    using namespace rzlayout::mapgame_exchange;
    // The flag is up while the tutorial is still due and is lowered when the talk ends. It is read
    // once, so that the test below and the choice of the animation agree.
    const bool isFirst = UserMapGameModel::isTutorialFlag(MapGameSettings::TUTORIAL_FLAG_EXCHANGE);
    if (!isFirst && !ExchangeStore::TREASURE.hasNews()) {
        return;
    }
    // This runs after the talk, so a player who leaves midway keeps both marks and is greeted
    // again. The start is read now and not at the end: a sale that begins during the talk is then
    // not noted as seen unseen.
    const auto end = [start = ExchangeStore::TREASURE.getLastStart()] {
        UserMapGameModel::setTutorialFlag(MapGameSettings::TUTORIAL_FLAG_EXCHANGE, false);
        ExchangeStore::TREASURE.noteSeen(start);
    };
    // The tutorial wins where both are due. A first visit during a new sale plays TUTORIAL_SSD
    // alone, and "end" still notes the sale's start, so the news animation doesn't follow on the
    // next visit.
    talkOver(screen, (isFirst ? TUTORIAL_SSD : NEW_ITEM_SSD).getFilename(), end);
}

// The same rule as in greetInTreasure, but told by lesson texts instead of an animation, and with
// the lesson's due mark kept as a stored value.
void greetInArena(RZNormalScene& screen) {
    using namespace rzresource::zurovez_eraro_shop;
    // Being static, it can be used in the lambda below without a capture; the lambda runs when
    // this function has long returned.
    static constexpr StoredUpdate<bool> setLessonDue{isArenaShopLessonDue};
    if (!isArenaShopLessonDue() && !ExchangeStore::ARENA.hasNews()) {
        return;
    }
    const Words lesson{TUTORIAL_EXPLANATION_1, TUTORIAL_EXPLANATION_2, TUTORIAL_EXPLANATION_3,
                       TUTORIAL_EXPLANATION_4, TUTORIAL_EXPLANATION_5, TUTORIAL_EXPLANATION_6};
    const Words news{LIST_UPDATE_EXPLANATION_1, LIST_UPDATE_EXPLANATION_2};
    // A due lesson takes the place of the news: its six texts are told and not the two, and the
    // start is noted all the same.
    Lesson::tell(screen, isArenaShopLessonDue() ? lesson : news,
                 [start = ExchangeStore::ARENA.getLastStart()] {
                     // Done after the news as well, when the mark is down already, so one ending
                     // serves both cases.
                     setLessonDue(false);
                     ExchangeStore::ARENA.noteSeen(start);
                 });
}

// There is no first-visit lesson here: a new player too is spoken to only when the store has news.
void greetInRaid(RZNormalScene& screen) {
    if (ExchangeStore::RAID.hasNews()) {
        // One balloon is enough, so the list is written in place. The start is captured before the
        // words are shown, for the same reason as in greetInTreasure.
        Lesson::tell(
            screen, {rzresource::vincla_proof_exchange::LIST_UPDATE_EXPLANATION_1},
            [start = ExchangeStore::RAID.getLastStart()] { ExchangeStore::RAID.noteSeen(start); });
    }
}

// News only, as in the raid store, but the words must be put together by hand before they can be
// told.
void greetInTrail(RZNormalScene& screen) {
    if (!ExchangeStore::TRAIL.hasNews()) {
        return;
    }
    // This text's record says neither who speaks nor where: that is taken from another one.
    const LessonWords words(
        rzresource::trail_exchange::LIST_UPDATE_EXPLANATION_1.get(),
        rzresource::vincla_proof_exchange::LIST_UPDATE_EXPLANATION_1.balloon.current());
    // Lesson::tell takes a list of words, hence the braces around the single entry.
    Lesson::tell(screen, {words}, [start = ExchangeStore::TRAIL.getLastStart()] {
        ExchangeStore::TRAIL.noteSeen(start);
    });
}

// ---- backgrounds --------------------------------------------------------------------------------

std::string getPort() {
    // Serves the item store and the jewel store. Both also give this layout as backgroundPlace, so
    // picture and place come from the same record.
    return rzlayout::itemexchange::ENTRANCE_BACKGROUND.getFilename();
}

// The manager is asked at each call, so the picture is that of the departure current at that
// moment. This is why StoreLook holds a function for the background and not a finished file name.
std::string getBoardGame() {
    return MapGameEventDataManager::getInstance().getCurrentDepartureDisplayFilename();
}

// Asked of the season at each call too; a name read once at start-up could belong to another
// season.
std::string getArena() {
    return ArenaSeason::getInstance().getBackground();
}

// Borrowed from the layout of the area selection, so a new picture there changes this store as
// well.
std::string getRaid() {
    return rzlayout::vinclabattle_areaselect::BG.getFilename();
}

// The one background named outright, with no layout or manager behind it: if the file is renamed,
// this line must follow.
std::string getTrail() {
    return "trail_bg.png";
}

// ---- texts --------------------------------------------------------------------------------------

namespace item_text = rzresource::itemexchange;
namespace treasure_text = rzresource::mapgame_exchange;
namespace arena_text = rzresource::zurovez_eraro_shop;
namespace raid_text = rzresource::vincla_proof_exchange;
namespace trail_text = rzresource::trail_exchange;

// StoreTexts is filled by position: notEnough, price, priceAndSum, left, spent, confirm, times.
// All are of one type, so two swapped entries still compile and merely show the wrong words.
// CONFIRM_LINE_3 lands in "confirm"; "times" is left out and falls back on CONFIRM_LINE_2 of the
// same texts.
constexpr StoreTexts kItemTexts{item_text::NOT_ENOUGH_COIN,
                                item_text::NEEDED_COIN,
                                item_text::NEEDED_COIN_MULTIPLE_MESSAGE,
                                item_text::CURRENT_COIN_MULTIPLE_MESSAGE,
                                item_text::CONFIRM_LINE_1,
                                item_text::CONFIRM_LINE_3};
// The numbers in the names don't follow the fields one by one: the POPUP1 pair fills priceAndSum
// and left, the POPUP2 pair spent and confirm. "times" keeps its default here too.
constexpr StoreTexts kJewelTexts{
    item_text::JEWEL_STORE_NGPOPUP_TEXT,      item_text::JEWEL_STORE_NGPOPUP_POINT,
    item_text::JEWEL_STORE_POPUP1_POINT_TEXT, item_text::JEWEL_STORE_POPUP1_POINT_AFTER,
    item_text::JEWEL_STORE_POPUP2_POINT_TEXT, item_text::JEWEL_STORE_POPUP2_CONFIRM};
// CONFIRM_LINE_2 stands last because "times" is the seventh field. It must be given, or the line
// of the item exchange would be shown. The arena store uses this set as well, so a change of
// wording here reaches both.
constexpr StoreTexts kTicketTexts{treasure_text::NOT_ENOUGH_COIN,
                                  treasure_text::NEEDED_COIN,
                                  treasure_text::NEEDED_COIN_MULTIPLE_MESSAGE,
                                  treasure_text::CURRENT_COIN_MULTIPLE_MESSAGE,
                                  treasure_text::CONFIRM_LINE_1,
                                  treasure_text::CONFIRM_LINE_3,
                                  treasure_text::CONFIRM_LINE_2};
// Same order as kTicketTexts, with "times" given at the end. "change" and "createIcon" stay null,
// as in the other sets here: no single-piece line and no currency that depends on the prize.
constexpr StoreTexts kRaidTexts{raid_text::NOT_ENOUGH_VINCLA_PROOF,
                                raid_text::NEEDED_VINCLA_PROOF,
                                raid_text::NEEDED_VINCLA_PROOF_MULTIPLE_MESSAGE,
                                raid_text::CURRENT_VINCLA_PROOF_MULTIPLE_MESSAGE,
                                raid_text::CONFIRM_LINE_1,
                                raid_text::CONFIRM_LINE_3,
                                raid_text::CONFIRM_LINE_2};
constexpr StoreTexts kTrailTexts{trail_text::NOT_ENOUGH_ADVENTURE_TICKET,
                                 trail_text::NEEDED_ADVENTURE_TICKET,
                                 trail_text::NEEDED_ADVENTURE_TICKET_MULTIPLE_MESSAGE,
                                 trail_text::CURRENT_ADVENTURE_TICKET_MULTIPLE_MESSAGE,
                                 trail_text::CONFIRM_LINE_1,
                                 trail_text::CONFIRM_LINE_3,
                                 trail_text::CONFIRM_LINE_2};

// ---- rows and tabs ------------------------------------------------------------------------------

namespace item = rzlayout::itemexchange;
namespace treasure = rzlayout::mapgame_exchange;
namespace arena = rzlayout::zurovez_eraro_shop;
namespace raid = rzlayout::vincla_proof_exchange;
namespace trail = rzlayout::trail_exchange;

// Builds the row shared by the item and the jewel store, which differ only in the plate under the
// price and the currency's picture. The addresses of both arguments are kept, so they must be
// objects of static storage; the constexpr rows below wouldn't compile with temporaries.
constexpr PrizeRowLook itemRow(const rzlayout::Layout& priceBase,
                               const rzlayout::Layout& currency) {
    // quantity is null, so these rows have no place for an amount. priceCaption isn't named and is
    // null by its default.
    return {.plate = item::STORE_ITEM_BASE,
            .limitedPlate = item::STORE_ITEM_FEATURED_BASE,
            .icon = item::STORE_ITEM_ICON,
            .quantity = nullptr,
            .title = item::STORE_ITEM_TITLE,
            .description = item::STORE_ITEM_DESCRIPTION,
            .priceBase = &priceBase,
            .price = item::STORE_ITEM_NEEDED_COIN_LABEL,
            .currency = &currency,
            .timeBase = item::STORE_ITEM_TERM_BASE,
            .time = item::STORE_ITEM_TERM_LABEL,
            .remaining = item::STORE_ITEM_REMAIN_COUNT,
            .unlimited = item::STORE_ITEM_REMAIN_COUNT_NONE,
            .remainingCount = item::STORE_ITEM_REMAIN_COUNT_LABEL,
            .button = item::STORE_ITEM_EXCHANGE_BUTTON};
}
// The coin variant: the price plate and the icon are those of coins.
constexpr PrizeRowLook kItemRow =
    itemRow(item::STORE_ITEM_NEEDED_COIN_BASE, item::STORE_ITEM_NEEDED_COIN_ICON);
// The jewel variant. A place moved in itemRow moves in both stores; only these two arguments are
// its own.
constexpr PrizeRowLook kJewelRow =
    itemRow(item::STORE_ITEM_JEWEL_BASE, item::STORE_ITEM_JEWEL_ICON);

// The row of the first tab, with the layouts ending in _A. It must be kept in step with
// kOldTreasureRow, which uses the same places for icon, texts, price, labels and button.
constexpr PrizeRowLook kTreasureRow{.plate = treasure::STORE_ITEM_BASE_A,
                                    .limitedPlate = treasure::STORE_ITEM_FEATURED_BASE_A,
                                    .icon = treasure::STORE_ITEM_ICON,
                                    .quantity = &treasure::STORE_ITEM_QUANTITY,
                                    .title = treasure::STORE_ITEM_TITLE,
                                    .description = treasure::STORE_ITEM_DESCRIPTION,
                                    .priceBase = &treasure::STORE_ITEM_NEEDED_COIN_BASE_A,
                                    .price = treasure::STORE_ITEM_NEEDED_COIN_LABEL,
                                    .currency = &treasure::STORE_ITEM_NEEDED_COIN_ICON,
                                    .timeBase = treasure::STORE_ITEM_TERM_BASE_A,
                                    .time = treasure::STORE_ITEM_TERM_LABEL,
                                    .remaining = treasure::STORE_ITEM_REMAIN_COUNT_A,
                                    .unlimited = treasure::STORE_ITEM_REMAIN_COUNT_NONE_A,
                                    .remainingCount = treasure::STORE_ITEM_REMAIN_COUNT_LABEL,
                                    .button = treasure::STORE_ITEM_EXCHANGE_BUTTON};
// The row behind the second tab, reached through listRow. Only the plates, the price and time
// bases and the two "remaining" pictures change to _B; all else is the same as in kTreasureRow, so
// the rows differ in look and not in arrangement of the labels.
constexpr PrizeRowLook kOldTreasureRow{.plate = treasure::STORE_ITEM_BASE_B,
                                       .limitedPlate = treasure::STORE_ITEM_FEATURED_BASE_B,
                                       .icon = treasure::STORE_ITEM_ICON,
                                       .quantity = &treasure::STORE_ITEM_QUANTITY,
                                       .title = treasure::STORE_ITEM_TITLE,
                                       .description = treasure::STORE_ITEM_DESCRIPTION,
                                       .priceBase = &treasure::STORE_ITEM_NEEDED_COIN_BASE_B,
                                       .price = treasure::STORE_ITEM_NEEDED_COIN_LABEL,
                                       .currency = &treasure::STORE_ITEM_NEEDED_COIN_ICON,
                                       .timeBase = treasure::STORE_ITEM_TERM_BASE_B,
                                       .time = treasure::STORE_ITEM_TERM_LABEL,
                                       .remaining = treasure::STORE_ITEM_REMAIN_COUNT_B,
                                       .unlimited = treasure::STORE_ITEM_REMAIN_COUNT_NONE_B,
                                       .remainingCount = treasure::STORE_ITEM_REMAIN_COUNT_LABEL,
                                       .button = treasure::STORE_ITEM_EXCHANGE_BUTTON};
// Both plates are the same layout, so a limited prize doesn't stand out by its plate. There is no
// base under the price, but a caption beside it: this is the only row that has one.
constexpr PrizeRowLook kArenaRow{.plate = arena::STORE_ITEM_BASE,
                                 .limitedPlate = arena::STORE_ITEM_BASE,
                                 .icon = arena::STORE_ITEM_ICON,
                                 .quantity = &arena::STORE_ITEM_QUANTITY,
                                 .title = arena::STORE_ITEM_TITLE,
                                 .description = arena::STORE_ITEM_DESCRIPTION,
                                 .priceBase = nullptr,
                                 .price = arena::STORE_ITEM_NEEDED_COIN_LABEL,
                                 .currency = &arena::STORE_ITEM_NEEDED_COIN_ICON,
                                 .priceCaption = &arena::STORE_ITEM_NEEDED_COIN_STR,
                                 .timeBase = arena::STORE_ITEM_TERM_BASE,
                                 .time = arena::STORE_ITEM_TERM_LABEL,
                                 .remaining = arena::STORE_ITEM_REMAIN_COUNT,
                                 .unlimited = arena::STORE_ITEM_REMAIN_COUNT_NONE,
                                 .remainingCount = arena::STORE_ITEM_REMAIN_COUNT_LABEL,
                                 .button = arena::STORE_ITEM_EXCHANGE_BUTTON};
// Neither price base nor currency picture: both are null, and the price stands as a bare number.
// Limited prizes share the ordinary plate here too.
constexpr PrizeRowLook kRaidRow{.plate = raid::STORE_ITEM_BASE,
                                .limitedPlate = raid::STORE_ITEM_BASE,
                                .icon = raid::STORE_ITEM_ICON,
                                .quantity = &raid::STORE_ITEM_QUANTITY,
                                .title = raid::STORE_ITEM_TITLE,
                                .description = raid::STORE_ITEM_DESCRIPTION,
                                .priceBase = nullptr,
                                .price = raid::STORE_ITEM_NEEDED_COIN_LABEL,
                                .currency = nullptr,
                                .timeBase = raid::STORE_ITEM_TERM_BASE,
                                .time = raid::STORE_ITEM_TERM_LABEL,
                                .remaining = raid::STORE_ITEM_REMAIN_COUNT,
                                .unlimited = raid::STORE_ITEM_REMAIN_COUNT_NONE,
                                .remainingCount = raid::STORE_ITEM_REMAIN_COUNT_LABEL,
                                .button = raid::STORE_ITEM_EXCHANGE_BUTTON};
// Mixes two layouts: icon, quantity, price and the count of what remains stand where the raid
// store has them, the rest has places of its own. Moving one of those four in the raid layout
// therefore moves it in this store too.
constexpr PrizeRowLook kTrailRow{.plate = trail::STORE_ITEM_BASE,
                                 .limitedPlate = trail::STORE_ITEM_BASE,
                                 .icon = raid::STORE_ITEM_ICON,
                                 .quantity = &raid::STORE_ITEM_QUANTITY,
                                 .title = trail::STORE_ITEM_TITLE,
                                 .description = trail::STORE_ITEM_DESCRIPTION,
                                 .priceBase = nullptr,
                                 .price = raid::STORE_ITEM_NEEDED_COIN_LABEL,
                                 .currency = nullptr,
                                 .timeBase = trail::STORE_ITEM_TERM_BASE,
                                 .time = trail::STORE_ITEM_TERM_LABEL,
                                 .remaining = trail::STORE_ITEM_REMAIN_COUNT,
                                 .unlimited = trail::STORE_ITEM_REMAIN_COUNT_NONE,
                                 .remainingCount = raid::STORE_ITEM_REMAIN_COUNT_LABEL,
                                 .button = trail::STORE_ITEM_EXCHANGE_BUTTON};

// Filled by position: plate, items, itemsLit, lists, listsLit. The limit break items are the first
// tab and the old treasure maps the second, the one that listRow belongs to. The four optional
// pointers stay null.
constexpr StoreLook::Tabs kTreasureTabs{
    treasure::STORE_BUTTON_BG, treasure::STORE_LIMITBREAK_ITEM_BUTTON_OFF,
    treasure::STORE_LIMITBREAK_ITEM_BUTTON_ON, treasure::STORE_OLDTREASUREMAP_ITEM_BUTTON_OFF,
    treasure::STORE_OLDTREASUREMAP_ITEM_BUTTON_ON};
// The first five are references, the last four pointers, hence the &. They go to listsPlate,
// noLists, itemsCursor and listsCursor in this order; the other stores leave these null.
constexpr StoreLook::Tabs kArenaTabs{
    arena::STORE_ITEM_BUTTON_BG,         arena::STORE_ITEM_BUTTON_OFF,
    arena::STORE_ITEM_BUTTON_ON,         arena::STORE_CHARA_BUTTON_OFF,
    arena::STORE_CHARA_BUTTON_ON,        &arena::STORE_CHARA_BUTTON_BG,
    &arena::STORE_CHARA_BUTTON_DEACTIVE, &arena::STORE_ITEM_BUTTON_CURSOR,
    &arena::STORE_CHARA_BUTTON_CURSOR};
// Within each tab the unlit picture comes before the lit one. Both have the same type, so the
// compiler won't notice if they are swapped.
constexpr StoreLook::Tabs kRaidTabs{raid::STORE_BUTTON_BG, raid::STORE_ITEM_BUTTON_OFF,
                                    raid::STORE_ITEM_BUTTON_ON, raid::STORE_CHARA_BUTTON_OFF,
                                    raid::STORE_CHARA_BUTTON_ON};
// Unlike kTrailRow, this takes nothing from the raid layout.
constexpr StoreLook::Tabs kTrailTabs{trail::STORE_BUTTON_BG, trail::STORE_ITEM_BUTTON_OFF,
                                     trail::STORE_ITEM_BUTTON_ON, trail::STORE_CHARA_BUTTON_OFF,
                                     trail::STORE_CHARA_BUTTON_ON};

// Shared by the item, jewel and treasure stores. The others don't name a darkness and keep the
// default of 0.
constexpr float kPortDarkness = 0.6f;
// Nine digits, used as mostShown by the item store alone: a balance of 1,200,000,000 lies above
// it, one of 999,999,999 just fits. The other stores keep the largest int64_t, which in practice
// is no limit.
constexpr int64_t kMostPoints = 999'999'999;

}  // namespace

// ---- the stores ---------------------------------------------------------------------------------

const StoreLook StoreLook::ITEMS{.store = ExchangeStore::ITEMS,
                                 .title = item_text::NORMAL_STORE_TITLE,
                                 .titleLook = UtilityForScene::title::EXCHANGE,
                                 .information = &item_text::SCENE_INFORMATION_BAR,
                                 .texts = kItemTexts,
                                 .row = kItemRow,
                                 .area = item::STORE_ITEM_LIST_OFFSET,
                                 .section = FOOTER_MENU_CHARACTER,
                                 .getBackground = getPort,
                                 .backgroundPlace = &item::ENTRANCE_BACKGROUND,
                                 .darkness = kPortDarkness,
                                 .balance = item::FOOTER_HAVE_POINT_BASE,
                                 .balanceCount = &item::FOOTER_HAVE_POINT_LABEL,
                                 .mostShown = kMostPoints};

// Has no balanceCount, since the header tells the jewels, and is the only store with hasChances
// and leadsToShop. In all these tables the fields must keep the order of their declaration. A
// forgotten reference doesn't compile, but a forgotten pointer such as getBackground silently
// becomes null.
const StoreLook StoreLook::JEWELS{.store = ExchangeStore::JEWELS,
                                  .title = item_text::JEWEL_STORE_TITLE,
                                  .titleLook = UtilityForScene::title::EXCHANGE,
                                  .information = &item_text::SCENE_INFORMATION_BAR,
                                  .texts = kJewelTexts,
                                  .row = kJewelRow,
                                  .area = item::STORE_ITEM_LIST_OFFSET,
                                  .section = FOOTER_MENU_CHARACTER,
                                  .getBackground = getPort,
                                  .backgroundPlace = &item::ENTRANCE_BACKGROUND,
                                  .darkness = kPortDarkness,
                                  .balance = item::JEWEL_STORE_FOOTER,
                                  .hasChances = true,
                                  .leadsToShop = true};

// The only store with a listRow: its second tab shows kOldTreasureRow in place of kTreasureRow. It
// also brings its own header, while its section in the footer is that of the item store.
const StoreLook StoreLook::TREASURE{.store = ExchangeStore::TREASURE,
                                    .title = treasure_text::SCENE_TITLE,
                                    .titleLook = UtilityForScene::title::BLUE,
                                    .information = &treasure_text::SCENE_INFORMATION_BAR,
                                    .texts = kTicketTexts,
                                    .row = kTreasureRow,
                                    .listRow = &kOldTreasureRow,
                                    .area = treasure::STORE_ITEM_LIST_OFFSET,
                                    .header = HEADER_MAP_GAME,
                                    .section = FOOTER_MENU_CHARACTER,
                                    .getBackground = getBoardGame,
                                    .backgroundPlace = &treasure::ENTRANCE_BACKGROUND,
                                    .darkness = kPortDarkness,
                                    .balance = treasure::FOOTER_HAVE_POINT_BASE,
                                    .balanceCount = &treasure::FOOTER_HAVE_POINT_LABEL,
                                    .tabs = &kTreasureTabs,
                                    .greet = greetInTreasure};

// Without a backgroundPlace the season's picture stands in the middle, undarkened, and "ground"
// lies over it. The texts are those of the treasure store, though the title is its own. No other
// store has the button to the island.
const StoreLook StoreLook::ARENA{.store = ExchangeStore::ARENA,
                                 .title = arena_text::SCENE_TITLE,
                                 .texts = kTicketTexts,
                                 .row = kArenaRow,
                                 .area = arena::STORE_ITEM_LIST_OFFSET,
                                 .section = FOOTER_MENU_ARENA,
                                 .getBackground = getArena,
                                 .ground = &arena::STORE_LIST_BG,
                                 .balance = arena::FOOTER_HAVE_POINT_BASE,
                                 .balanceCount = &arena::FOOTER_HAVE_POINT_LABEL,
                                 .tabs = &kArenaTabs,
                                 .island = &arena::STORE_MININGISLAND_BUTTON,
                                 .greet = greetInArena};

// No information bar text and no title look are given, so both keep their defaults. The background
// stands in the middle and isn't darkened.
const StoreLook StoreLook::RAID{.store = ExchangeStore::RAID,
                                .title = raid_text::VINCLA_PROOF_EXCHANGE_TITLE,
                                .texts = kRaidTexts,
                                .row = kRaidRow,
                                .area = raid::STORE_ITEM_LIST_OFFSET,
                                .header = HEADER_VINCLA,
                                .section = FOOTER_MENU_ADVENTURE,
                                .getBackground = getRaid,
                                .balance = raid::FOOTER_HAVE_POINT_BASE,
                                .balanceCount = &raid::FOOTER_HAVE_POINT_LABEL,
                                .tabs = &kRaidTabs,
                                .greet = greetInRaid};

// The list's corner and the place of the balance count come from the raid layout, like parts of
// its row. It is the only store that names no footer section and so stays at FOOTER_MENU_NONE; the
// header is the normal one.
const StoreLook StoreLook::TRAIL{.store = ExchangeStore::TRAIL,
                                 .title = trail_text::TRAIL_EXCHANGE_TITLE,
                                 .texts = kTrailTexts,
                                 .row = kTrailRow,
                                 .area = raid::STORE_ITEM_LIST_OFFSET,
                                 .getBackground = getTrail,
                                 .balance = trail::FOOTER_HAVE_POINT_BASE,
                                 .balanceCount = &raid::FOOTER_HAVE_POINT_LABEL,
                                 .tabs = &kTrailTabs,
                                 .greet = greetInTrail};
