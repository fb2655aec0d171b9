/*
 * Takes one request to collect from the island through its stages: plan, warnings one at a time,
 * server call, film or refetch, result, and then the caller's continuation. The stages are chained
 * by callbacks that may run after the function that made them has returned, so they capture
 * copies; the IslandHarvest itself is captured as a bare pointer and must outlive them. The
 * helpers at the top only build windows, gifts and sounds from a Collection. An aim of All gets
 * the harvest window, a graded facility the work window, and the rest plain gifts.
 */
#include "ui/island/IslandHarvest.h"

#include <algorithm>

#include "data/island/MiningIslandDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/home/MstFacilityRewardModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/mining_island.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/island/FacilityFilm.h"
#include "ui/island/IslandWindow.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/mining_island_popup.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/Reward.h"
#include "ui/reward/RewardPopupLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Point;
using engine::Rect;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::mining_island_popup;
using Aim = IslandCollector::Aim;
using Warning = IslandCollector::Warning;
namespace text = rzresource::mining_island;

namespace {

int ownedMeat() {
    return UserDataManager::getInstance().getUserStaminaRecoveryMeatItemByRate(1);
}

RewardContent contentOf(const CollectedItem& item) {
    return {
        .type = item.type, .id = item.contentId, .quantity = item.quantity, .image = item.image};
}

// Pictures with their numbers, since there may be many.
engine::Node* createGrid(const std::vector<CollectedItem>& items) {
    constexpr int kColumns = 5;
    constexpr float kCell = 48;
    constexpr float kGap = 2;
    std::vector<const CollectedItem*> shown;
    for (const CollectedItem& item : items) {
        // Entries with nothing to give take no cell, so the grid has no gaps.
        if (item.quantity > 0) {
            shown.push_back(&item);
        }
    }
    // Rounds up to whole rows: 7 items give (7 + 4) / 5 = 2, and none give 0 and a grid without
    // height.
    const size_t rows = (shown.size() + kColumns - 1) / kColumns;
    engine::Node* const grid = engine::Node::create();
    grid->setContentSize({kColumns * (kCell + kGap), static_cast<float>(rows) * (kCell + kGap)});
    for (size_t i = 0; i < shown.size(); ++i) {
        const auto column = static_cast<float>(i % kColumns);
        // Counted from 1 because the corner is the cell's lower left one. With 7 items the grid is
        // 100 high: the first lies at y 50, the sixth, in row 2, at y 0.
        const auto row = static_cast<float>(i / kColumns + 1);
        const Point corner{column * (kCell + kGap),
                           grid->getContentSize().height - row * (kCell + kGap)};
        Sprite* const icon = safeCreateForCCSprite(contentOf(*shown[i]).getIconFilename());
        // Fitted by width alone, so a picture taller than wide reaches above its cell. The lower
        // bound of 1 avoids a division by zero.
        icon->setScale(kCell / std::max(icon->getContentSize().width, 1.0F));
        addChildAt(grid, icon, corner, {0, 0});
        addNumber(*grid, formatText("*%d", shown[i]->quantity), RZLabelAtlas::FONT_TYPE_NUMBER_12_2,
                  corner + Point{kCell / 2, 2}, {0.5F, 0});
    }
    return grid;
}

// Lists what was collected at the window's foot, over the button that closes it.
void addItems(RZPopupWindow& window, const Collection& collection, const Layout& size,
              const std::function<void()>& close) {
    window.addHeight(static_cast<int>(REWARD_SCROLLVIEW.getPoint().y));
    UtilityForHelp::addOnGround(window, createGrid(collection.items), size.getRect().size());
    IslandWindow::addCloseButton(window, close);
}

void addFilm(RZPopupWindow& window, const std::string& file, int loop, const Layout& place) {
    if (RZSSPlayer* const film = RZSSPlayer::create(file, loop)) {
        addChildAt(&window, film, place.getPoint());
    }
}

// A daily facility is seen at its work, and tells how well that went.
RZPopupWindow* createWork(const Collection& collection, const std::function<void()>& close) {
    const int grade = collection.grade();
    // Whatever is neither 2 nor 1 counts as a failure. The word becomes part of two file names,
    // the film's and the title's.
    const char* const word = grade == 2 ? "greatsuccess" : grade == 1 ? "success" : "failure";
    RZPopupWindow* const window = IslandWindow::create(IslandWindow::Kind::Large);
    addFilm(*window, formatText(DAILY_RESULT_IMAGE.getFilename(), collection.findWorker(), word), 0,
            DAILY_RESULT_IMAGE);
    IslandWindow::addPlate(*window, DAILY_RESULT_DESC);
    addText(*window,
            grade == 2   ? text::DAILY_RESULT_GREATSUCCESS
            : grade == 1 ? text::DAILY_RESULT_SUCCESS
                         : text::DAILY_RESULT_FAILURE,
            DAILY_RESULT_DESC.getPoint(), {0.5F, 0.5F}, FontCodes::FONT_PATTERN_12);
    addItems(*window, collection, DAILY_RESULT_SCROLLVIEW, close);
    addFilm(*window, formatText(DAILY_RESULT_TITLE.getFilename(), word), 1, DAILY_RESULT_TITLE);
    return window;
}

// All that the island had, and how far it has come.
RZPopupWindow* createHarvest(const Collection& collection, const std::function<void()>& close) {
    constexpr Point kLowered{0, 24};
    constexpr int kDigits = RZLabelAtlas::FONT_TYPE_NUMBER_DAILYMISSION_ACHIEVEMENT;
    const MiningIslandDataManager& island = MiningIslandDataManager::getInstance();
    RZPopupWindow* const window = IslandWindow::create(IslandWindow::Kind::Large);
    window->setPosition(window->getPosition() - kLowered);
    addFilm(*window, "saisyujima_pop_title_object_accept_all.ssd", 1,
            COLLECTIVE_RECEIPT_RESULT_TITLE_BASE_EFFECT);
    addItems(*window, collection, COLLECTIVE_RECEIPT_RESULT_SCROLLVIEW, close);
    addChildAt(window, IslandWindow::createTitle(text::COLLECTIVE_RESULT),
               COLLECTIVE_RECEIPT_RESULT_DESC.getPoint());
    addPicture(*window, COLLECTIVE_RECEIPT_FACILITY_LEVEL_BG.getFilename(),
               COLLECTIVE_RECEIPT_FACILITY_LEVEL.getPoint());
    // The sum is set flush right and what follows flush left, so in "12/50" the digits grow away
    // from the slash.
    const Rect sum = COLLECTIVE_RECEIPT_FACILITY_TOTAL_LEVEL.getRect();
    addNumber(*window, std::to_string(island.getTotalLevel()), kDigits, {sum.maxX(), sum.midY()},
              {1, 0.5F});
    const auto addAfter = [window](const std::string& digits, const Layout& place) {
        addNumber(*window, digits, kDigits, {place.getRect().x, place.getRect().midY()}, {0, 0.5F});
    };
    addAfter("/", COLLECTIVE_RECEIPT_FACILITY_SPACE);
    addAfter(std::to_string(island.getHighestTotalLevel()), COLLECTIVE_RECEIPT_FACILITY_MAX_LEVEL);
    addFilm(*window, "saisyujima_pop_title_txt_accept_all.ssd", 1, COLLECTIVE_RECEIPT_RESULT_TITLE);
    addFilm(*window, "saisyujima_pop_title_effect_accept_all.ssd", 1,
            COLLECTIVE_RECEIPT_RESULT_TITLE_EFFECT);
    return window;
}

// What one facility had comes as all other gifts do.
RewardPopupContent createGift(const CollectedItem& item) {
    using namespace QuestResult;
    // By the kinds of the master data.
    static constexpr REWARD_KIND kKinds[] = {
        REWARD_OTHER_ITEM,  REWARD_CHARACTER,  REWARD_JEWEL,        REWARD_EXCHANGE_POINT,
        REWARD_QUEST_KEY,   REWARD_SHIP_PARTS, REWARD_FRIEND_POINT, REWARD_PROFICIENCY,
        REWARD_LIMIT_BREAK, REWARD_MONEY,      REWARD_GACHA_TICKET, REWARD_LIMIT_BREAK_EXTENSION,
        REWARD_STAMINA_MEAT};
    // The content type is the index into the table, so the order of the entries must not change
    // and the type must lie from 0 to 12.
    Reward reward(kKinds[MstFacilityRewardModel::getContentType(item.type)], item.quantity,
                  item.contentId);
    if (!item.image.empty()) {
        // Several things that come as one.
        reward.kind = REWARD_CHARACTER_SET;
        reward.image = item.image;
    }
    RewardPopupContent content = RewardPopupContent::of(reward);
    content.titleAnimation = "saisyujima_pop_title_finish_accept.ssd";
    content.banner.clear();
    if (const FacilityData* const facility =
            MiningIslandDataManager::getInstance().getFacilityData(item.facilityId)) {
        content.bannerText = formatText(text::POPUP_CONDITION_FORMAT.get(), facility->name);
    }
    if (!item.message.empty()) {
        content.lines = {item.message};
    }
    return content;
}

// Decides whether the header's animation plays after a harvest of all; entries of zero don't
// count.
bool hasJewels(const Collection& collection) {
    return std::ranges::any_of(collection.items, [](const CollectedItem& item) {
        return item.quantity > 0 &&
               MstFacilityRewardModel::getContentType(item.type) == REWARD_CONTENT_JEWEL;
    });
}

void playResultSound(const Collection& collection) {
    // So many jewels or pieces of meat, which players hope for, sound like a great success.
    constexpr int kMany = 2;
    // Adds up quantities, not entries, over both kinds: one jewel and one piece of meat make 2 and
    // reach kMany, while a single jewel does not. One item of grade 2 is enough by itself.
    int hopedFor = 0;
    bool isGreat = false;
    for (const CollectedItem& item : collection.items) {
        const int type = MstFacilityRewardModel::getContentType(item.type);
        hopedFor += type == REWARD_CONTENT_JEWEL ||
                            type == MstFacilityRewardModel::CONTENT_TYPE_STAMINA_RECOVER_MEAT
                        ? item.quantity
                        : 0;
        isGreat |= item.grade == 2;
    }
    SoundManager::playSE(isGreat || hopedFor >= kMany
                             ? "gathering_island_facility_great_success.awb"
                             : "se_movie_ship_success.ogg");
}

}  // namespace

void IslandHarvest::collect(Aim aim, int64_t facilityId, std::function<void()> then,
                            std::function<void()> refused) {
    const IslandCollector::Plan plan = IslandCollector::plan(aim, facilityId);
    // Nothing to collect still lets the caller go on, without a request and without m_changed.
    if (plan.isEmpty()) {
        if (then) {
            then();
        }
        return;
    }
    // The plan is made once and copied into the callback, so what is sent is what the warnings
    // were about, however long the player takes to answer.
    warn(
        aim, IslandCollector::warnings(plan, aim),
        [this, aim, plan, then = std::move(then)] { send(aim, plan, then); }, refused);
}

// Works through the list by calling itself: it shows the first warning and passes the rest on when
// the player agrees. With Meat and Box that makes two popups, and goOn runs after the second yes.
// A no runs refused and drops what is left.
void IslandHarvest::warn(Aim aim, std::vector<Warning> warnings, const std::function<void()>& goOn,
                         const std::function<void()>& refused) {
    if (warnings.empty()) {
        goOn();
        return;
    }
    // Copied, since after the erase a reference to the front would no longer be valid.
    const Warning first = warnings.front();
    warnings.erase(warnings.begin());
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const std::string meat = formatText(text::STAMINA_MEAT_CAPACITY_FORMAT.get(), ownedMeat());
    const bool isBeforeLevelUp = aim == Aim::BeforeLevelUp;
    Popup popup{.title = text::ALERT_TITLE, .isWarning = true};
    std::vector<std::string> lines;
    if (isBeforeLevelUp) {
        lines.push_back(text::REINFORCE_ITEM_ALERT_1);
    }
    switch (first) {
    case Warning::None:
    case Warning::NothingThere: return;
    case Warning::FullBox:
        // The screen is given up for the one that makes room, so neither goOn nor refused runs;
        // m_comeBack is handed over as the way back.
        m_screen.replaceScene(ScreenEntries::fullBox.create({BoxRules::island, m_comeBack}));
        return;
    case Warning::TooMuchMeat:
        // No yes is offered: the only button runs refused, so nothing is collected and later
        // warnings don't come up.
        m_screen.popups().show(
            {.rows = {8, text::CAPACITY_OVER_STAMINA_RECOVER_MEAT.get() + ("\n\n" + meat)},
             .buttons = {{text::CLOSE, refused}}});
        return;
    case Warning::Meat:
        lines.insert(lines.end(), {text::REINFORCE_ITEM_ALERT_2_STAMINA, meat});
        break;
    case Warning::Box:
        if (isBeforeLevelUp) {
            lines.push_back(formatText(text::REINFORCE_ITEM_ALERT_2_CHARACTER.get(),
                                       user.getOverCapacity(),
                                       user.getAllowableMaxCharacterNumUpperLimit()));
        } else {
            // A plain question rather than a warning, which also keeps the closing line below from
            // being added.
            popup.title = text::CHARACTER_MAX_ALERT_TITLE;
            popup.isWarning = false;
            lines = {formatText(text::CHARACTER_MAX_ALERT_1.get(), user.getOverCapacity()),
                     formatText(text::CHARACTER_MAX_ALERT_2.get(),
                                user.getAllowableMaxCharacterNumUpperLimit())};
        }
        break;
    case Warning::CollectsAll: break;
    }
    // Before a level-up, a Meat warning thus has four lines: alert 1, the stamina line, the amount
    // owned and alert 3. Otherwise it has three, ending with the general alert.
    if (popup.isWarning) {
        lines.push_back(isBeforeLevelUp ? text::REINFORCE_ITEM_ALERT_3 : text::ALL_RECEIVE_ALERT);
    }
    for (const std::string& line : lines) {
        popup.add({8, line});
    }
    // Copies everything by value, because goOn and refused are references that may be gone by the
    // time the player answers. The list has already lost the warning shown here.
    const auto yes = [=, this] { warn(aim, warnings, goOn, refused); };
    popup.buttons = {Popup::yes(yes), Popup::no(refused)};
    // Relies on yes being the first button of the list.
    popup.buttons[0].tag = YES;
    m_screen.popups().show(popup);
}

void IslandHarvest::send(Aim aim, const IslandCollector::Plan& plan,
                         const std::function<void()>& then) {
    askServer(
        &m_screen,
        [plan](RZHttpAgent& agent, auto done) { IslandCollector::collect(agent, plan, done); },
        std::function<void(Collection)>([this, aim, then](const Collection& collection) {
            // Only Done with something collected lets the caller go on, so a level-up isn't
            // started after a lost reply or when nothing came.
            const bool goesOn = collection.end == Collection::End::Done && collection.hasAnything();
            const bool hasNews = collection.end == Collection::End::News;
            // Runs last, after film and popups, and so holds its own copy of the collection.
            const auto next = [this, aim, collection, then, goesOn, hasNews] {
                // The owner hears of the change first, whatever the end was; then come the jewels,
                // the caller's continuation and last the news, pushed after all of that.
                m_changed(collection);
                if (aim == Aim::All && hasJewels(collection)) {
                    m_screen.getCommonMenu()->getHeader().playMagicStoneAnimation();
                }
                if (goesOn && then) {
                    then();
                }
                if (RZSceneBase* const news =
                        hasNews ? ScreenEntries::importantNews.create({}) : nullptr) {
                    m_screen.pushScene(news);
                }
            };
            const auto show = [this, aim, collection, next] { showResult(aim, collection, next); };
            const int64_t worker = aim == Aim::All ? 0 : collection.findWorker();
            // After a lost reply the server may have less on the island than the phone shows.
            if (collection.end == Collection::End::Lost) {
                refetch(show);
            } else if (worker != 0) {
                // The result waits for the tap that ends the film; without a film file it follows
                // at once.
                FacilityFilm::showWork(m_screen, worker, show);
            } else {
                show();
            }
        }));
}

void IslandHarvest::showResult(Aim aim, const Collection& collection,
                               const std::function<void()>& then) {
    const auto tellOfClock = [this, then, isPartial = collection.isPartial()] {
        m_screen.popups().show({.title = isPartial ? text::TIME_CHANGE_ERROR_TITLE_COLLECTIVE
                                                   : text::TIME_CHANGE_ERROR_TITLE_SINGLE,
                                .rows = {8, isPartial ? text::TIME_CHANGE_ERROR_COLLECTIVE
                                                      : text::TIME_CHANGE_ERROR_SINGLE},
                                .buttons = {Popup::ok(then)}});
    };
    // Nothing came: after Done the clock message is shown, and "then" follows when it is closed.
    // After any other end "then" follows at once, without words.
    if (!collection.hasAnything()) {
        collection.end == Collection::End::Done ? tellOfClock() : then();
        return;
    }
    // A partial collection shows its gifts first and the clock message after them.
    const std::function<void()> next = collection.isPartial() ? tellOfClock : then;
    // A grade below 0 takes the way of plain gifts, one for each item with a quantity. Grades from
    // 0 go on to the work window, where 0 reads as a failure.
    if (aim != Aim::All && collection.grade() < 0) {
        std::vector<RewardPopupContent> gifts;
        for (const CollectedItem& item : collection.items) {
            if (item.quantity > 0) {
                gifts.push_back(createGift(item));
            }
        }
        GiftsLayer::tell(m_screen, gifts, {}, next);
        return;
    }
    const auto close = m_screen.popups().closing(next);
    m_screen.popups().show(
        aim == Aim::All ? createHarvest(collection, close) : createWork(collection, close), close);
    if (aim == Aim::All) {
        playResultSound(collection);
    }
}

// After a lost reply another try would find nothing: the server may have given it all.
void IslandHarvest::refetch(std::function<void()> then) {
    // The result of the sync is ignored: "then" runs even if it failed, or the flow would stop
    // here and the player would see no result.
    askServer(
        &m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            MiningIslandDataManager::getInstance().syncUserFacilities(agent, true, std::move(done));
        },
        [then = std::move(then)](ASYNC_RESULT) { then(); });
}
