/*
 * Runs a gacha from the question to the result: ask shows the ways to draw, choose leads through
 * the popups that a way needs, execute asks the server, show plays the draw, and showGifts and
 * goOn end it. The scene isn't used for a second draw after a shown one; goOn replaces it with a
 * new one, which may carry the last result in m_drawn. m_question holds the question or the notice
 * in its place, and m_isLeaving, once set, keeps touches and late callbacks from leaving twice.
 * TicketGashaScene uses the same draw without a question.
 */
#include "scenes/gacha/GashaScene.h"

#include <algorithm>

#include "data/festival/FestivalGacha.h"
#include "data/gacha/GashaKind.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/shop/MstGashaGroupModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/gacha/BarLook.h"
#include "scenes/gacha/GashaPictures.h"
#include "scenes/gacha/GashaQuestion.h"
#include "scenes/gacha/GashaResult.h"
#include "sound/SoundManager.h"
#include "text/bar.h"
#include "text/chara_box_max.h"
#include "text/gasha_scene.h"
#include "text/great_feast.h"
#include "text/great_feast_stocklist.h"
#include "text/reward.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/gasha_confirm.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/reward/Reward.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/ScreenGeometry.h"

namespace text = rzresource::bar;
namespace box = rzresource::chara_box_max;
namespace stocks = rzresource::great_feast_stocklist;

namespace {

// QUESTION follows as 5, so the question lies above the result.
enum Depth { RESULT = 4, QUESTION, SHOW = 7 };

// Asked for anew at each use and not kept across a draw or a purchase, either of which changes
// what the player can afford.
UserDataObject user() {
    return UserDataManager::getInstance().createUserData();
}

// How many characters the player has, which shows whether a draw without a reply was done.
int64_t countHeld() {
    int64_t sum = 0;
    for (const int quantity : findRows<UserCharacterModel>().all(&UserCharacterModel::quantity)) {
        sum += quantity;
    }
    return sum;
}

}  // namespace

GashaScene* GashaScene::createInSpite(const OfferedGasha& gasha) {
    auto* const scene = new GashaScene(gasha);
    // initAppearance would otherwise find the box still full and lead straight back to the scene
    // that the player has just come from.
    scene->m_checksBox = false;
    return scene;
}

void GashaScene::initAppearance() {
    setBackground();
    setCommonMenu(m_gasha.isFestival() ? HEADER_NORMAL : HEADER_GASHA_MEDAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    setTitle();
    startFade();
    m_isBackKeyEnabled = true;
    const UserDataObject player = user();
    // With a result the scene follows a draw of several characters, so the footer gives way to the
    // icons. Without one it is a first visit or follows a draw whose result isn't shown.
    if (m_drawn) {
        getCommonMenu()->getFooter().setVisible(false);
        getBaseLayer()->addChild(
            GashaResult::create(*m_drawn,
                                [this](const CharacterDataDetail& character) {
                                    // Touches on the icons still arrive while a popup or a request
                                    // is under way, or when the scene is about to be replaced.
                                    if (!m_isLeaving && !isBusy()) {
                                        CharacterVisit::picker().of(character).open(*this);
                                    }
                                }),
            RESULT);
        // After a draw a full box doesn't lead elsewhere: the result stays in view and a notice
        // takes the question's place. The festival's gacha is exempt from both checks of the box.
        if (!m_gasha.isFestival() && !BoxRules::nextDraw.allows(player)) {
            tellEnd(std::string(box::LINE_3) + "\n" + box::LINE_4_GASHA.get());
            return;
        }
    } else if (!m_gasha.isFestival() && m_checksBox && !BoxRules::gacha.allows(player)) {
        // The scene is still being set up, so its replacement waits until the scheduler next runs.
        scheduleOnce(&GashaScene::leadToFullBox, 0);
        return;
    }
    ask();
}

void GashaScene::setTitle() {
    setSceneTitleWithBackButton(m_gasha.isFestival() ? rzresource::great_feast::SCENE_TITLE
                                : m_gasha.type == GashaType::Friends
                                    ? rzresource::gasha_scene::FRIEND_GASHA
                                    : rzresource::gasha_scene::RARE_GASHA);
}

void GashaScene::leadToFullBox(float) {
    // Both functions run when this scene has been replaced, so they hold a copy of the offer and
    // not the scene.
    const OfferedGasha gasha = m_gasha;
    m_isLeaving = true;
    replaceScene(ScreenEntries::fullBox.create(
        {BoxRules::gacha, [gasha] { return BarLook::of(gasha).createBar(); },
         [gasha] { return GashaScene::createInSpite(gasha); }}));
}

// ---- the question -------------------------------------------------------------------------------

void GashaScene::ask() {
    // The shop, the news and a failed draw can all come back to this method, so an older question
    // has to go first. After this the new one shows the offer and the player's means as they now
    // are.
    if (m_question) {
        m_question->removeFromParent();
        m_question = nullptr;
    }
    // The server's time decides whether the offer still holds, so the clock of the device has no
    // say.
    auto renewed = GashaOffers::renew(m_gasha, Login::getServerTime());
    if (renewed) {
        m_gasha = std::move(*renewed);
    } else if (m_gasha.discount || getDrawsLeft(m_gasha, user()) != 0) {
        // No offer came back although it had a discount or its draws weren't used up, so its term
        // is over. The notice replaces the question, and nothing more can be drawn here.
        m_gasha.isFestival() ? BarLook::tellFestivalEnd(*this)
                             : tellEnd(rzresource::gasha_scene::GASHA_END_TERM);
        return;
    }  // otherwise he has just used up its draws, and the question tells him so
    m_question = GashaQuestion::create({.gasha = m_gasha,
                                        .user = user(),
                                        .isUnderResult = m_drawn != nullptr,
                                        .choose = [this](const DrawWay& way) { choose(way); },
                                        .leave = [this] { leave(); }});
    const rzlayout::Layout& place = m_drawn ? rzlayout::gasha_confirm::POPUP_POSITION_WITH_RESULT
                                            : rzlayout::gasha_confirm::POPUP_POSITION;
    constexpr float kUnderResult = 96;
    constexpr float kUnderTitle = 226;
    m_question->setPosition({place.getCenterPoint().x, m_drawn ? kUnderResult : kUnderTitle});
    // Only the festival's result has this button; it stands 20 above the question and moves with
    // it as its child.
    if (m_drawn && m_gasha.isFestival()) {
        m_question->addChild(GashaPictures::createStocksButton(
            {40, m_question->getContentSize().height + 20}, [this] { showStocks(); }));
    }
    getBaseLayer()->addChild(m_question, QUESTION);
    UIAnimation::sliding(m_question);
    // show turned the music down, and the scene that goOn made after it turns it up again when it
    // asks.
    SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
}

// The notice is kept as m_question, so that show and ask can take it away just like a real
// question. Its one button leaves.
void GashaScene::tellEnd(const std::string& words) {
    const Popup popup{.rows = {words}, .buttons = {Popup::ok([this] { leave(); })}};
    m_question = popup.create(TouchPriority::LIST - 1);
    constexpr engine::Point kBelowResult{160, 96};
    m_question->setPosition(m_drawn ? kBelowResult : UtilityForKorvel::getGameWindowCenter());
    getBaseLayer()->addChild(m_question, QUESTION);
}

void GashaScene::tell(const std::string& words, std::function<void()> then) {
    popups().showNotice(words, std::move(then));
}

bool GashaScene::isStillOpen() {
    // Only the festival is checked here; for other gachas ask and execute find out by themselves.
    // When it is over the player is told at once, so callers need only return.
    if (!m_gasha.isFestival() || GashaOffers::renew(m_gasha, Login::getServerTime())) {
        return true;
    }
    BarLook::tellFestivalEnd(*this);
    return false;
}

void GashaScene::choose(const DrawWay& way) {
    if (m_isLeaving || isBusy() || !isStillOpen()) {
        return;
    }
    // The order matters: too many stocks stop any festival draw, and a way that can't be paid
    // needs no confirmation. What remains goes through warn to execute, with confirm before it if
    // coins would overflow or several are drawn for jewels.
    if (m_gasha.isFestival() && FestivalGacha::getInstance().hasTooManyStocks()) {
        chooseStocks();
    } else if (!way.isAffordable) {
        offerMore(way);
    } else if (way.overflowsCoins || (way.isMany() && m_gasha.isForJewels())) {
        confirm(way);
    } else {
        warn(way);
    }
}

void GashaScene::chooseStocks() {
    // When the player comes back from the stocks, callbackFromPopScene renews the question.
    tell(std::string(stocks::MESSAGE_POPUP_STOCK_COUNT_LIMIT_TEXT) + "\n\n" +
             stocks::MESSAGE_POPUP_MOVE_SCENE_TEXT.get(),
         [this] { pushScene(ScreenEntries::festivalStocks.create(StockUse::Choose)); });
}

void GashaScene::showStocks() {
    if (!m_isLeaving && !isBusy() && isStillOpen()) {
        // Above the limit he has to choose among the stocks; otherwise he may just look at them.
        pushScene(ScreenEntries::festivalStocks.create(
            FestivalGacha::getInstance().hasTooManyStocks() ? StockUse::Choose : StockUse::View));
    }
}

void GashaScene::offerMore(const DrawWay& way) {
    if (way.currency == DrawWay::Currency::FestivalStones) {
        // Festival stones aren't sold in the shop, so this popup leads to another scene instead of
        // offering to buy.
        popups().show({.rows = {stocks::MESSAGE_POPUP_SHORTAGE_STONE_TEXT},
                       .buttons = {{stocks::MESSAGE_POPUP_SHORTAGE_STONE_YES_BTN_TEXT,
                                    [this] { WaysOut::leave(*this, WayOut::CoopTop); }},
                                   {.label = stocks::MESSAGE_POPUP_SHORTAGE_STONE_NO_BTN_TEXT,
                                    .isBack = true}}});
        return;
    }
    const bool isSuper = way.currency == DrawWay::Currency::SuperJewels;
    const auto buy = [this] {
        // The shop gets ask as its callback, so that the question can be built again with the
        // jewels just bought.
        pushScene(ScreenEntries::jewelShop.create({this, &GashaScene::ask}));
    };
    popups().show({.rows = {lines({isSuper ? text::OUT_OF_SUPER_JEWEL_2 : text::OUT_OF_JEWEL_2,
                                   isSuper ? text::OUT_OF_SUPER_JEWEL_1 : text::OUT_OF_JEWEL_1})},
                   .buttons = {{text::BUY, buy}, {.label = text::CANCEL, .isBack = true}}});
}

void GashaScene::confirm(const DrawWay& way) {
    // The popup outlives this call, so the way is copied into its button. The same holds in warn.
    Popup popup{.buttons = {Popup::yes([this, way] { warn(way); }), Popup::no()}};
    // Only needed under a result: on a first visit initAppearance has already dealt with a full
    // box.
    if (const UserDataObject player = user(); m_drawn && !BoxRules::gacha.allows(player)) {
        popup.add(
            {lines({box::LINE_1, formatText(box::GASHA_ALLOWABLE.get(),
                                            player.getAllowableMaxCharacterNumUpperLimit())})});
    }
    popup.add({text::CONFIRM_MULTIPLE_RARE_GASHA});
    if (way.overflowsCoins) {
        popup.add({PopupRow::red(formatText(text::CAPACITY_OVER_COIN.get(), DrawWay::MOST_COINS))});
    }
    popups().show(popup);
}

// Some gachas give characters that a newer player can't use yet.
void GashaScene::warn(const DrawWay& way) {
    // The warning belongs to the first step and is looked up by the gacha's id; there may be no
    // such step. The festival, free draws and players who already have the support characters go
    // straight on.
    const auto first = MstGashaGroupModel::createStepUpGashaFromParentGashaId(m_gasha.id());
    if (m_gasha.isFestival() || m_gasha.freeSchedule || !first || !first->warning ||
        UserDataManager::getInstance().isAvailableSupportCharacter()) {
        execute(way);
        return;
    }
    PopupButton yes = Popup::yes([this, way] { execute(way); });
    yes.isLate = true;
    popups().show({.rows = {PopupRow::red(text::SUPPORT_CHARACTER_GASHA_WARNNING),
                            text::CONFIRM_MULTIPLE_RARE_GASHA},
                   .buttons = {yes, Popup::no()}});
}

// ---- the draw -----------------------------------------------------------------------------------

void GashaScene::execute(const DrawWay& way) {
    // The offer that he was asked about may not hold any more.
    const auto now = GashaOffers::renew(m_gasha, Login::getServerTime());
    // The way must still be among those of the renewed offer, compared by its equality. If its
    // price has changed meanwhile, for example, the player is asked again instead of paying
    // something that he didn't agree to.
    if (!now || std::ranges::count(getDrawWays(*now, user()), way) == 0) {
        ask();
        return;
    }
    // Both counts have to be taken before the request. Afterwards they are the only sign that a
    // draw was done whose reply got lost.
    const int64_t held = countHeld();
    const int stockCount = FestivalGacha::getInstance().getStockCount();
    // The request holds its own copies of the renewed offer and the way, since both are local to
    // this call or its caller.
    const auto request = [gasha = *now, way](RZHttpAgent& agent, DrawDone done) {
        drawGasha(gasha, way, agent, std::move(done));
    };
    askServer(this, request,
              [this, held, stockCount](ASYNC_RESULT result, std::shared_ptr<const Drawn> drawn) {
                  // The festival's draws end up as stocks, so a missing reply is judged by the
                  // number of stocks and not by the characters held.
                  if (m_gasha.isFestival() && !drawn) {
                      checkStocks(stockCount);
                  } else {
                      ended(result, std::move(drawn), held);
                  }
              });
}

void GashaScene::ended(ASYNC_RESULT result, std::shared_ptr<const Drawn> drawn,
                       int64_t heldBefore) {
    // The order of these cases matters. A lost reply must be found before the errors are looked
    // at, or the player would be asked again after a draw that he has paid for: with 120
    // characters before and 130 now, the draw was done.
    if (drawn) {
        show(drawn);
    } else if (countHeld() > heldBefore) {
        // The draw's reply was lost, but the characters that it gave have been fetched.
        tell(text::DRAWN_WITHOUT_REPLY, [this] { leave(); });
    } else if (result == ASYNC_RESULT_EVENT_ENDED || m_gasha.type == GashaType::Ticket ||
               (m_gasha.type == GashaType::Beginner && result != ASYNC_RESULT_IMPORTANT_NEWS)) {
        // Nothing is left to ask for once the event has ended or for a ticket. A beginner also
        // leaves, unless there is important news to read first.
        leave();
    } else if (!readNewsFirst(*this, result, {this, &GashaScene::ask})) {
        // Reached when there was no news to show; otherwise ask is handed over as the callback for
        // when it has been read.
        ask();
    }
}

void GashaScene::checkStocks(int stocksBefore) {
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        FestivalGacha::getInstance().sync(agent, std::move(done));
    };
    askServer(this, request, [this, stocksBefore](ASYNC_RESULT) {
        // Whether the sync worked isn't looked at. If it failed, the count stays as it was, say 2
        // before and 2 after, and the player is led back without being told of a stock.
        const auto goBack = [this] { BarLook::of(m_gasha).goBack(*this); };
        if (FestivalGacha::getInstance().getStockCount() > stocksBefore) {
            tell(text::STOCKED_WITHOUT_REPLY, [this] { leave(); });
        } else {
            goBack();
        }
    });
}

// ---- the show -----------------------------------------------------------------------------------

void GashaScene::show(const std::shared_ptr<const Drawn>& drawn) {
    constexpr float kMusicBehind = 0.3744f;
    SoundManager::setVolumeBGM(kMusicBehind);
    // The show takes the whole screen, so the menu, the title and the question go. The menu comes
    // back in showGifts.
    getCommonMenu()->setVisible(false);
    closeSceneTitle();
    if (m_question) {
        m_question->removeFromParent();
        // Cleared along with the node, because ask and callbackFromPopScene take a set m_question
        // for one that is still shown.
        m_question = nullptr;
    }
    GashaShow::Options options{
        .drawn = drawn,
        // Free draws are no less splendid than those that are paid.
        .type = m_gasha.getPaidType(),
        .pointPrice = m_gasha.gasha.requiredPoint,
        .resources = m_characters,
        .showDetail = [this](
                          const CharacterDataDetail& character,
                          std::function<void()> then) { showDetail(character, std::move(then)); },
        .finished = [this, drawn] { showGifts(drawn); }};
    addLayerAboveAllFront(GashaShow::create(options));
}

void GashaScene::showDetail(const CharacterDataDetail& character, std::function<void()> then) {
    // Kept until the detail is closed, when callbackFromPopScene calls it. If the detail can't be
    // opened nothing will be popped, so it is dropped and called here; either way the show goes
    // on.
    m_detailClosed = then;
    if (!CharacterVisit::drawn().of(character).open(*this)) {
        m_detailClosed = nullptr;
        then();
    }
}

void GashaScene::callbackFromPopScene() {
    if (m_detailClosed) {
        // The member is emptied before the call, since the show may go on to the next character at
        // once and showDetail would then set it again. Emptying it afterwards would lose that one
        // and stop the show.
        std::exchange(m_detailClosed, nullptr)();
    } else if (m_gasha.isFestival() && m_question) {
        ask();  // he may have given up some stocks
    }
}

void GashaScene::showGifts(const std::shared_ptr<const Drawn>& drawn) {
    // The gifts' popups lie on the common menu.
    getCommonMenu()->setVisible(true);
    // Gives the step's gifts a look of their own; the step is copied, because the popups come one
    // after another later on.
    const auto look = [step = drawn->step](const QuestResult::Bonus& gift) {
        RewardPopupContent content = RewardPopupContent::of(Reward(gift));
        content.titleAnimation = "gasha_stepup_open_anim.ssd";
        content.frame = "tobbleman_reward_get_window_premium.png";
        content.bannerText =
            formatText(rzresource::reward::REWARD_GASHA_STEP_POPUP_TITLE.get(), step);
        return content;
    };
    // First the gifts of the step, then the others, then goOn. Each stage holds the draw until the
    // next has begun.
    GiftsLayer::showAs(*this, drawn->stepGifts, look, [this, drawn] {
        GiftsLayer::show(*this, drawn->gifts, [this, drawn] { goOn(*drawn); });
    });
}

void GashaScene::goOn(const Drawn& drawn) {
    if (m_isLeaving) {
        return;
    }
    const bool isFree = m_gasha.freeSchedule.has_value();
    // A single free draw ends at the bar. This has to come before m_isLeaving is set, as goToBar
    // does nothing once it is.
    if (isFree && !drawn.isMany()) {
        goToBar();
        return;
    }
    m_isLeaving = true;
    // A draw of ten shows its result under the next question, but one from friends doesn't, nor
    // does a single one; the new scene then starts like a first visit.
    const bool isShown = drawn.isMany() && m_gasha.type != GashaType::Friends;
    const auto renewed = GashaOffers::renew(m_gasha, Login::getServerTime());
    // If the offer has ended, the new scene gets the old one, and its ask tells the player so.
    replaceScene(new GashaScene(renewed.value_or(m_gasha),
                                isShown ? std::make_shared<Drawn>(drawn) : nullptr));
}

// ---- leaving ------------------------------------------------------------------------------------

// The beginners' bar has nothing else to offer, so he isn't led back to it.
void GashaScene::leave() {
    if (m_gasha.type != GashaType::Beginner) {
        goToBar();
    } else if (!std::exchange(m_isLeaving, true)) {
        // The exchange returns the old value, so only the first call gets here. goToBar makes the
        // same test itself, which is why the other branch leaves the flag alone.
        BarLook::of(m_gasha).goBack(*this);
    }
}

void GashaScene::goToBar() {
    if (!std::exchange(m_isLeaving, true)) {
        replaceScene(BarLook::of(m_gasha).createBar());
    }
}

void GashaScene::backButtonPressed() {
    if (m_isLeaving || isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    if (!isStillOpen()) {
        return;
    }
    // The back button doesn't get around the limit: with too many stocks he is led to choose among
    // them first.
    if (m_gasha.isFestival() && FestivalGacha::getInstance().hasTooManyStocks()) {
        chooseStocks();
    } else {
        // For this class the two differ only with a beginners' gacha, which goes to its bar from
        // the first question but not from a result.
        m_drawn ? leave() : goToBar();
    }
}

// ---- tickets ------------------------------------------------------------------------------------

void TicketGashaScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    startFade();
    // A ticket has nothing to choose, so the first way is drawn at once. There must be at least
    // one, as front needs it.
    execute(getDrawWays(m_gasha, UserDataManager::getInstance().createUserData()).front());
}

void TicketGashaScene::leave() {
    // No question follows here to turn the music up again after the show, so it is done on the way
    // out to the messages.
    SoundManager::setVolumeBGM(SoundManager::STANDARD_VOLUME);
    topScene(ScreenEntries::messages.create());
}

void TicketGashaScene::goOn(const Drawn&) {
    // Reached after the gifts: a ticket has no next draw, so no new scene is made for one.
    leave();
}
