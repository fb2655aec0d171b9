/*
 * Tells the player about his own affairs, such as stamps, gifts, errands and the trail, and
 * decides when each is due. Greetings that open a layer or popup hand it a hold or a closing, and
 * the queue waits for that; figures that are merely added to the screen take none, so the queue
 * goes on at once. The errands' conditions share errandPopupPending, which showMascot() sets anew
 * after the tutorial and openErrands() and leadToTrail() clear, so their order in the queue
 * matters.
 */
#include "scenes/greetings/PlayerGreetings.h"

#include "data/errand/ErrandBook.h"
#include "data/errand/ErrandLesson.h"
#include "data/festival/FestivalStocks.h"
#include "data/news/AppInformationDataManager.h"
#include "data/start/LoginStamps.h"
#include "data/trail/TrailGuides.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "data/world/CampaignCatch.h"
#include "data/world/WorldMapCondition.h"
#include "db/models/RZAppConfig.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/greetings/Greetings.h"
#include "text/great_feast_stocklist.h"
#include "text/trail_tutorial.h"
#include "text/worldmap.h"
#include "ui/errand/ErrandMascot.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/news/NewsBird.h"
#include "ui/popup/LoginStampLayer.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZHelpPopup.h"
#include "ui/reward/CreatureGift.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/UtilityForLayout.h"

using Condition = UserConditionModel;

namespace {

// Over what the screen itself shows.
constexpr int kFigureDepth = 50;

// Returned by reference, because the greetings below also assign to it.
bool& errandPopupPending() {
    return AppInformationDataManager::getInstance().errandPopupPending;
}

// The first that applies decides.
bool hasNewErrands() {
    // Asking changes what is stored: the new grade is taken, and the errand tutorial counts as
    // shown. Call this only when the answer will be acted upon.
    if (UserErrandDataManager::getInstance().takeNewGrade()) {
        Condition::updateAlreadyShowedTobbleErrandTutorialFlag(true);
        return true;
    }
    // As long as the tutorial hasn't been shown, it alone decides, and new special or daily
    // errands aren't considered.
    if (!Condition::isAlreadyShowedTobbleErrandTutorial()) {
        return Condition::isShowTobbleErrandTutorial();
    }
    const auto isNew = [](const char* type, const SeenTime& seen) {
        // A start of -1 means that there is none, and it must not reach the comparison with the
        // time last seen.
        const int64_t start = ErrandBook::getInstance().getLastStart(type);
        return start != -1 && seen(start);
    };
    // Stops at the first yes: for a beginner neither start is looked up, and the daily one isn't
    // when the special errands are new.
    return UserDataManager::getInstance().isBeginner() ||
           isNew(MstErrandGroupModel::TYPE_SPECIAL, Condition::wasChangedSpecialErrand) ||
           isNew(MstErrandGroupModel::TYPE_DAILY, Condition::wasChangedDailyErrand);
}

}  // namespace

bool hasLoginStamps() {
    return !LoginStamps::getInstance().getCards().empty();
}

void showLoginStamps(Greetings& queue) {
    LoginStamps& stamps = LoginStamps::getInstance();
    HeaderMenu& header = queue.getScreen().getCommonMenu()->getHeader();
    // The number of jewels is read now, before takeCards() below, and kept for the end of the
    // layer. The header is held by reference, so it must still exist then. Its animation starts
    // before the queue is released.
    const auto end = [&header, done = queue.hold(), jewels = stamps.getJewels()] {
        if (jewels > 0) {
            header.playMagicStoneAnimation();
        }
        done();
    };
    queue.getScreen().popups().add(LoginStampLayer::create(stamps.takeCards(), end));
}

void leadToFullBox(Greetings& queue) {
    const auto comeBack = [] { return ScreenEntries::worldMap.create(); };
    // There is no condition to ask beforehand; leaveForRoom() itself tells whether the player is
    // being sent away. If so, the result of hold() is dropped and can't be called, so no further
    // greeting appears on the screen he is leaving. If not, no hold is taken and the queue goes
    // on.
    if (leaveForRoom(queue.getScreen(), {BoxRules::quest, comeBack})) {
        queue.hold();  // for good
    }
}

bool hasDownloadJewels() {
    return !Condition::isGetDonGameJewl() && Condition::getDonGameJewlQuantity() >= 1;
}

void showDownloadJewels(Greetings& queue) {
    const Reward jewels(QuestResult::REWARD_JEWEL, Condition::getDonGameJewlQuantity());
    // Marked as received before the popup opens, so an interrupted popup doesn't offer the jewels
    // again. The quantity was read before that.
    Condition::updateGetDonGameJewl(true);
    RewardPopupContent content = RewardPopupContent::of(jewels);
    content.titlePicture = "tutorial_popup_title01_reward.png";
    content.bannerText =
        formatText(rzresource::worldmap::TUTORIAL_CLEAR_BONUS_POPUP.get(), jewels.quantity);
    if (queue.getPlace() != GREET_AFTER_TUTORIAL) {
        GiftsLayer::announce(queue.getScreen(), content, queue.hold());
        return;
    }
    // After the tutorial the popup also adds the jewels to those that the header shows.
    const JsonTree gift(
        formatText(R"({"quantity":%lld})", static_cast<long long>(jewels.quantity)));
    // One piece of JSON serves as both reply and gift; for 5 jewels it holds a quantity of 5.
    GiftsLayer::showTogether(queue.getScreen(),
                             {{.reply = gift, .json = gift, .kind = jewels.kind}}, content,
                             queue.hold());
}

bool hasFestivalStocks() {
    return FestivalStocks::getInstance().mustReceive(Login::getServerTime());
}

bool hasCaughtCreature() {
    return CampaignCatch::getOpenPlace().has_value();
}

// Needs a yes from hasCaughtCreature(), as the place is read without a check. The answer that
// comes back is ignored: the queue goes on either way.
void offerCreaturesGift(Greetings& queue) {
    CreatureGift::offer(queue.getScreen(), *CampaignCatch::getOpenPlace(),
                        [done = queue.hold()](bool) { done(); });
}

void tellOfFestivalStocks(Greetings& queue) {
    namespace text = rzresource::great_feast_stocklist;
    // Noted before the player chooses, so declining counts as told too.
    FestivalStocks::getInstance().noteToldToReceive();
    const auto goThere = [&queue] {
        queue.sendTo(ScreenEntries::festivalStocks.create(StockUse::Receive));
    };
    queue.show(
        {.rows = {0, UtilityForLayout::safeCreateForCCSprite("home_outage_info_title_01.png"), 8,
                  text::MESSAGE_POPUP_RECEIVED_TEXT},
         .buttons = {{text::MESSAGE_POPUP_RECEIVED_YES_BTN_TEXT, goThere},
                     {.label = text::MESSAGE_POPUP_RECEIVED_NO_BTN_TEXT, .isBack = true}}});
}

// The bird with the news sits on the crew's strip, which only story maps have.
bool hasCrewStrip() {
    return WorldMapCondition::getMode() == WorldMap::STORY;
}

// The bird becomes a child of the footer and stays there after the greeting. No hold is taken.
void showNewsBird(Greetings& queue) {
    queue.getScreen().getCommonMenu()->getFooter().addChild(NewsBird::create(queue.getScreen()),
                                                            FooterMenu::DEPTH_ABOVE_SCREEN);
}

bool areErrandsOn() {
    return RZAppConfig::getInstance().enableTobbleErrand;
}

void showMascot(Greetings& queue) {
    // Anything but the map counts as home, including the arrival after the tutorial.
    const auto place =
        queue.getPlace() == GREET_MAP ? ErrandMascot::Place::WorldMap : ErrandMascot::Place::Home;
    queue.getScreen().getBaseLayer()->addChild(ErrandMascot::create(queue.getScreen(), place),
                                               kFigureDepth);
    // The errands' conditions are false without this mark, so after the tutorial the mascot has to
    // come before them in the queue.
    if (queue.getPlace() == GREET_AFTER_TUTORIAL) {
        errandPopupPending() = isErrandLessonDue();
    }
}

bool hasCompletedErrands() {
    return areErrandsOn() && errandPopupPending() &&
           UserErrandDataManager::getInstance().getCompletedErrandGrade() != ERRAND_GRADE_NONE;
}

void tellOfCompletedErrands(Greetings& queue) {
    GiftsLayer::show(queue.getScreen(), {}, queue.hold());
}

bool mayOpenErrands() {
    // The order matters. newErrandsPending is used up only when the errands are on and their popup
    // is pending, and hasNewErrands(), which changes stored flags, is asked only if it was set. A
    // second call says no until the mark is set again.
    return areErrandsOn() && errandPopupPending() &&
           std::exchange(AppInformationDataManager::getInstance().newErrandsPending, false) &&
           hasNewErrands();
}

bool areErrandsUnknown() {
    return areErrandsOn() && errandPopupPending() && isErrandLessonDue();
}

void openErrands(Greetings& queue) {
    // A player who leaves the errands for a quest isn't sent back to them at each arrival.
    errandPopupPending() = false;
    queue.sendTo(ScreenEntries::errands.create(ErrandEntrance::Anywhere, true));
}

bool isTrailUnknown() {
    return TrailGuides::getInstance().needsWayToTrail();
}

// The popup has one button, which leads to the trail.
void leadToTrail(Greetings& queue) {
    // The trail goes before the errands: with this mark cleared, hasCompletedErrands(),
    // mayOpenErrands() and areErrandsUnknown() are all false.
    errandPopupPending() = false;
    const auto goThere = [&queue] {
        // Counts as shown only when the player really leaves. If there is no way to the trail, the
        // guide remains due.
        if (queue.leave(WayOut::Trail)) {
            TrailGuides::getInstance().setShown(TrailGuide::WayToTrail);
        }
    };
    queue.show(
        {.rows = {UtilityForLayout::safeCreateForCCSprite("tutorial_after_popup_trail.png")},
         .buttons = {{rzresource::trail_tutorial::FORCE_TRANSITION_TRAIL_POPUP_BUTTON, goThere}}});
}

void showFirstHelp(Greetings& queue) {
    // One closing serves the help itself and the screen's popups, so both end the same greeting.
    const auto close = queue.closing();
    queue.getScreen().popups().show(
        RZHelpPopup::create({.pages = {"tutorial_after_popup_img01a.png"},
                             .touchPriority = ScreenPopups::BUTTON_PRIORITY},
                            close),
        close);
}
