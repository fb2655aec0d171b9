#include "ui/island/IslandHarvest.h"

#include <algorithm>

#include "data/island/MiningIslandDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/home/MstFacilityRewardModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/chara_box_max.h"
#include "text/common.h"
#include "text/mining_island.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/island/FacilityFilm.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mining_island_popup.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
using Aim = IslandCollector::Aim;
using Warning = IslandCollector::Warning;
namespace text = rzresource::mining_island;

namespace {

constexpr float kWidth = 250;
constexpr float kHeight = 230;

int ownedMeat() {
    return UserDataManager::getInstance().getUserStaminaRecoveryMeatItemByRate(1);
}

std::string titleOf(Aim aim, const Collection& collection) {
    const int grade = aim == Aim::All ? -1 : collection.grade();
    const FacilityData* const only = aim != Aim::All && collection.items.size() == 1
                                         ? MiningIslandDataManager::getInstance().getFacilityData(
                                               collection.items.front().facilityId)
                                         : nullptr;
    return grade == 2   ? text::DAILY_RESULT_GREATSUCCESS.get()
           : grade == 1 ? text::DAILY_RESULT_SUCCESS.get()
           : grade >= 0 ? text::DAILY_RESULT_FAILURE.get()
           : only       ? formatText(text::POPUP_CONDITION_FORMAT.get(), only->name)
                        : text::COLLECTIVE_RESULT.get();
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
        if (item.quantity > 0) {
            shown.push_back(&item);
        }
    }
    const size_t rows = (shown.size() + kColumns - 1) / kColumns;
    engine::Node* const grid = engine::Node::create();
    grid->setContentSize({kWidth, static_cast<float>(rows) * (kCell + kGap)});
    for (size_t i = 0; i < shown.size(); ++i) {
        const auto column = static_cast<float>(i % kColumns);
        const auto row = static_cast<float>(i / kColumns + 1);
        const engine::Point corner{column * (kCell + kGap),
                                   grid->getContentSize().height - row * (kCell + kGap)};
        Sprite* const icon = safeCreateForCCSprite(contentOf(*shown[i]).getIconFilename());
        icon->setScale(kCell / std::max(icon->getContentSize().width, 1.0F));
        UtilityForKorvel::addChildAt(grid, icon, corner, {0, 0});
        if (auto* const count = RZLabelAtlas::create(formatText("*%d", shown[i]->quantity),
                                                     RZLabelAtlas::FONT_TYPE_NUMBER_12_2)) {
            UtilityForKorvel::addChildAt(grid, count, corner + engine::Point{kCell / 2, 2},
                                         {0.5F, 0});
        }
    }
    return grid;
}

engine::Node* createList(const std::vector<CollectedItem>& items) {
    InfoColumn column(kWidth);
    for (const CollectedItem& item : items) {
        if (item.quantity > 0) {
            const RewardContent content = contentOf(item);
            Sprite* const icon = safeCreateForCCSprite(content.getIconFilename());
            constexpr float kIcon = 28;
            icon->setScale(kIcon / std::max(icon->getContentSize().height, 1.0F));
            column.addRow(icon, item.message.empty() ? content.getName() : item.message);
        }
    }
    return column.build();
}

// How well a daily facility has worked, as its films say it.
const char* wordOf(int grade) {
    return grade == 2 ? "greatsuccess" : grade == 1 ? "success" : "failure";
}

void addWork(RZPopupWindow* window, int64_t facilityId, int grade) {
    constexpr engine::Size kSize{kWidth, 90};
    RZSSPlayer* const picture = RZSSPlayer::create(
        formatText(rzlayout::mining_island_popup::DAILY_RESULT_IMAGE.getFilename(), facilityId,
                   wordOf(grade)),
        0);
    if (!picture) {
        return;
    }
    engine::Node* const place = engine::Node::create();
    place->setContentSize(kSize);
    UtilityForKorvel::addChildAt(place, picture, {kSize.width / 2, kSize.height / 2});
    window->addItem(place);
    window->addHeight(8);
}

std::vector<std::string> titleFilmsOf(Aim aim, const Collection& collection) {
    if (aim == Aim::All) {
        return {"saisyujima_pop_title_object_accept_all.ssd",
                "saisyujima_pop_title_txt_accept_all.ssd",
                "saisyujima_pop_title_effect_accept_all.ssd"};
    }
    const int grade = collection.grade();
    return {grade < 0 ? "saisyujima_pop_title_finish_accept.ssd"
                      : formatText(rzlayout::mining_island_popup::DAILY_RESULT_TITLE.getFilename(),
                                   wordOf(grade))};
}

bool hasJewels(const Collection& collection) {
    return std::ranges::any_of(collection.items, [](const CollectedItem& item) {
        return item.quantity > 0 &&
               MstFacilityRewardModel::getContentType(item.type) == REWARD_CONTENT_JEWEL;
    });
}

void playResultSound(const Collection& collection) {
    // Jewels and meat are what a player hopes for.
    constexpr int kMany = 2;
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

// How far the whole island has come.
void addLevels(RZPopupWindow* window) {
    const MiningIslandDataManager& island = MiningIslandDataManager::getInstance();
    Sprite* const plate = safeCreateForCCSprite("saisyujima_pop_accept_all_totallv.png");
    const engine::Size size = plate->getContentSize();
    UtilityForKorvel::addChildAt(
        plate,
        RZLabelTTF::createNormalFont(
            formatText("%d/%d", island.getTotalLevel(), island.getHighestTotalLevel()),
            FontCodes::FONT_PATTERN_12),
        {size.width - 10, size.height / 2}, {1, 0.5F});
    window->addItem(plate);
    window->addHeight(8);
}

}  // namespace

void IslandHarvest::collect(Aim aim, int64_t facilityId, std::function<void()> then,
                            std::function<void()> refused) {
    const IslandCollector::Plan plan = IslandCollector::plan(aim, facilityId);
    if (plan.isEmpty()) {
        if (then) {
            then();
        }
        return;
    }
    warn(
        aim, IslandCollector::warnings(plan, aim),
        [this, aim, plan, then = std::move(then)] { send(aim, plan, then); }, refused);
}

void IslandHarvest::warn(Aim aim, std::vector<Warning> warnings, const std::function<void()>& goOn,
                         const std::function<void()>& refused) {
    if (warnings.empty()) {
        goOn();
        return;
    }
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
        m_screen.replaceScene(ScreenEntries::fullBox.create(
            {.blocked = rzresource::chara_box_max::LINE_4_MININGISLAND, .comeBack = m_comeBack}));
        return;
    case Warning::TooMuchMeat:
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
            popup.title = text::CHARACTER_MAX_ALERT_TITLE;
            popup.isWarning = false;
            lines = {formatText(text::CHARACTER_MAX_ALERT_1.get(), user.getOverCapacity()),
                     formatText(text::CHARACTER_MAX_ALERT_2.get(),
                                user.getAllowableMaxCharacterNumUpperLimit())};
        }
        break;
    case Warning::CollectsAll: break;
    }
    if (popup.isWarning) {
        lines.push_back(isBeforeLevelUp ? text::REINFORCE_ITEM_ALERT_3 : text::ALL_RECEIVE_ALERT);
    }
    for (const std::string& line : lines) {
        popup.add({8, line});
    }
    const auto yes = [=, this] { warn(aim, warnings, goOn, refused); };
    popup.buttons = {Popup::yes(yes), Popup::no(refused)};
    popup.buttons[0].tag = YES;
    m_screen.popups().show(popup);
}

void IslandHarvest::send(Aim aim, const IslandCollector::Plan& plan,
                         const std::function<void()>& then) {
    askServer(
        &m_screen,
        [plan](RZHttpAgent& agent, auto done) { IslandCollector::collect(agent, plan, done); },
        std::function<void(Collection)>([this, aim, then](const Collection& collection) {
            const bool goesOn = collection.end == Collection::End::Done && collection.hasAnything();
            const bool hasNews = collection.end == Collection::End::News;
            const auto next = [this, aim, collection, then, goesOn, hasNews] {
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
            // What the server has may be less than what stands here.
            if (collection.end == Collection::End::Lost) {
                refetch(show);
            } else if (worker != 0) {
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
    if (!collection.hasAnything()) {
        collection.end == Collection::End::Done ? tellOfClock() : then();
        return;
    }
    const auto close = m_screen.popups().closing(
        collection.isPartial() ? std::function<void()>(tellOfClock) : then);
    RZPopupWindow* const window = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    const bool isDaily = collection.grade() >= 0;
    aim == Aim::All || isDaily ? window->addCloseButton(close) : window->addYesButton(close);
    window->addHeight(8);
    LTScrollView* const view = window->buildScrollView(
        aim == Aim::All || isDaily ? createGrid(collection.items) : createList(collection.items),
        kHeight);
    window->addChild(view);
    UtilityForList::addVerticalScrollBar(window, view);
    window->addHeight(static_cast<int>(view->getContentSize().height) + 8);
    if (aim == Aim::All) {
        addLevels(window);
    } else if (const int64_t worker = collection.findWorker()) {
        addWork(window, worker, collection.grade());
    }
    window->addTitle(titleOf(aim, collection));
    window->resizeHeight();
    FacilityFilm::addTitle(*window, titleFilmsOf(aim, collection));
    m_screen.popups().show(window, close);
    if (aim == Aim::All) {
        playResultSound(collection);
    }
}

// Another try would find nothing: the server may have given it all.
void IslandHarvest::refetch(std::function<void()> then) {
    askServer(
        &m_screen,
        [](RZHttpAgent& agent, AsyncCallback done) {
            MiningIslandDataManager::getInstance().syncUserFacilities(agent, true, std::move(done));
        },
        [then = std::move(then)](ASYNC_RESULT) { then(); });
}
