/*
 * Shows a play on the board step by step. update() looks at the game's current step in each frame
 * and, when its id is new, calls the method that the table names for its kind. That method either
 * shows something and reports back through ending(), or waits for the player and hands his choice
 * to answer(); the game then moves on to its next step. The step SetsSail loads the pictures and
 * builds the board, whose nodes the later methods use. m_isBusy holds back the menu and the cards
 * while a lesson or the menu is open.
 */
#include "scenes/boardgame/BoardScene.h"

#include <algorithm>

#include "data/user/StaminaRecovery.h"
#include "db/models/master/boardgame/MstMapGameInformationModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardCardPopup.h"
#include "scenes/boardgame/BoardCutScene.h"
#include "scenes/boardgame/BoardExit.h"
#include "scenes/boardgame/BoardFilms.h"
#include "scenes/boardgame/BoardGifts.h"
#include "scenes/boardgame/BoardHand.h"
#include "scenes/boardgame/BoardLayer.h"
#include "scenes/boardgame/BoardLessons.h"
#include "scenes/boardgame/BoardMenu.h"
#include "scenes/boardgame/BoardShip.h"
#include "scenes/boardgame/BoardSpotNode.h"
#include "scenes/boardgame/BoardStamina.h"
#include "scenes/boardgame/BoardWheel.h"
#include "scenes/boardgame/BossQuestions.h"
#include "sound/SoundManager.h"
#include "text/mapgame_map_scene.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSUserDataManager.h"
#include "ui/boardgame/BoardEffectBoxes.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/mapgame_map_scene.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzresource::mapgame_map_scene;
using engine::Point;
using Kind = BoardStep::Kind;

namespace {

constexpr const char* kWheelTurns = "se_world_windpin_open.ogg";
constexpr const char* kWarning = "boss_intruder_icon_01_anim.ssd";
constexpr const char* kStrongWarning = "boss_intruder_icon_02_anim.ssd";

// Drawing order.
constexpr int kTools = 400;
// One above the tools, so the wheel covers the hand and the effects. The pause button at 600 lies
// over the offers at 500 and can be reached while a boss asks.
constexpr int kWheel = 401;
constexpr int kOffers = 500;
constexpr int kPause = 600;

// Where a boss waits, or has just fallen, nobody sets sail.
bool isAtBoss(const BoardGame& game) {
    const BoardSpot* const spot = game.map().find(game.play().spot);
    // The second half covers a boss on the way who no longer waits while the phase is still
    // Arrived. build() uses this to pass over the opening film and the lesson.
    return spot && (game.hasBoss(*spot) || (spot->kind == SpotKind::BossOnTheWay &&
                                            game.play().phase == BoardPhase::Arrived));
}

// Collects the bosses and their allies, the intruder and the characters that quests can drop, so
// that they are loaded before the board is built.
std::vector<int64_t> charactersOf(const BoardGame& game) {
    std::vector<int64_t> ids;
    if (const auto& area = game.area()) {
        for (const BoardBoss& boss : area->bosses) {
            ids.push_back(boss.characterId);
            ids.push_back(game.getBoost(boss.characterId).allyId);
        }
        if (area->intruder) {
            ids.push_back(area->intruder->characterId);
        }
        if (const auto info = MstMapGameInformationModel::getInformationFromMapGameId(area->id())) {
            for (const auto& drop : info->getQuestDropCharacters()) {
                ids.push_back(drop.contentId);
            }
        }
    }
    // unique() only finds neighbours, so the ids have to be sorted first: {7, 0, 5, 7} becomes {0,
    // 5, 7, 7}, then {0, 5, 7}, and without ids below 1 {5, 7}.
    std::ranges::sort(ids);
    const auto repeated = std::ranges::unique(ids);
    ids.erase(repeated.begin(), repeated.end());
    std::erase_if(ids, [](int64_t id) { return id < 1; });
    return ids;
}

}  // namespace

BoardScene::BoardScene()
    : m_game([this](const BoardTable::Request& request, std::function<void(ASYNC_RESULT)> done) {
          // The game sends its requests through this function and needs to know nothing of the
          // scene. The captured pointer holds because m_game is a member.
          askServer(this, request, std::move(done), Waiting::Clear);
      }) {}

BoardScene::~BoardScene() = default;

void BoardScene::initAppearance() {
    startFade();
    m_game.open();
    // Comes after open(), since update() reads the game's current step.
    scheduleUpdate();
}

void BoardScene::termScene() {
    // -1 means that no sea sound is running, and build() relies on it to decide whether to start
    // one.
    SoundManager::stopSE(std::exchange(m_sea, -1));
}

void BoardScene::callbackFromPopScene() {
    // Back from the news the scene goes straight to the exit. The step is still the one that
    // leaves, because leave() didn't report it as shown. After other screens only the sea and the
    // header are brought back, and only if the board has been built.
    if (std::exchange(m_isAtNews, false)) {
        replaceScene(createBoardExit(m_game.step()));
    } else if (m_parts) {
        m_sea = SoundManager::playLoopSE("se_world_sea.ogg");
        getCommonMenu()->getHeader().updateUserData();
    }
}

// The id is taken when this is called, not when the callback runs, so a late callback reports the
// step it belongs to. Call it while that step is still the current one.
BoardScene::Next BoardScene::ending() {
    return [this, id = m_game.step().id] { m_game.shown(id); };
}

void BoardScene::update(float) {
    static constexpr struct {
        Kind kind;
        void (BoardScene::*show)(const Step& step);
    } kSteps[] = {
        {Kind::SetsSail, &BoardScene::setSail},
        {Kind::WheelFree, &BoardScene::freeWheel},
        {Kind::Rolls, &BoardScene::roll},
        {Kind::Counts, &BoardScene::count},
        {Kind::Branch, &BoardScene::offerWays},
        {Kind::Sails, &BoardScene::sail},
        {Kind::Spot, &BoardScene::showSpot},
        {Kind::Grows, &BoardScene::grow},
        {Kind::CutScene, &BoardScene::fightOnTheWay},
        {Kind::Reward, &BoardScene::showRewards},
        {Kind::PointRewards, &BoardScene::showPointRewards},
        {Kind::Errands, &BoardScene::showErrands},
        {Kind::Points, &BoardScene::countPoints},
        {Kind::Discard, &BoardScene::discard},
        {Kind::CardEffect, &BoardScene::showCard},
        {Kind::Intruder, &BoardScene::moveIntruder},
        {Kind::IntruderAsks, &BoardScene::askAboutIntruder},
        {Kind::BossAsks, &BoardScene::askAboutBoss},
        {Kind::Clear, &BoardScene::clear},
        {Kind::Leaves, &BoardScene::leave},
    };
    // Runs in each frame, but a step is shown just once.
    if (m_shownStep == m_game.step().id) {
        return;
    }
    // A copy: the step may be over before the call returns.
    const Step step = m_game.step();
    // Noted before the method runs, because the method may end the step at once; the next frame
    // then sees a new id.
    m_shownStep = step.id;
    // The wheel, the board and the effects are made together in build(), so one check is enough.
    // They are locked at each new step, and freeWheel() and offerWays() open what they need again.
    if (m_wheel) {
        m_wheel->setFree(false);
        m_board->setScrollable(false);
        m_effects->setTappable(false);
    }
    closeOffer();
    // A kind that isn't in the table shows nothing, though its id has been noted.
    if (const auto* const row =
            std::ranges::find(kSteps, step.kind, &std::decay_t<decltype(*kSteps)>::kind);
        row != std::end(kSteps)) {
        (this->*row->show)(step);
    }
}

// ---- the screen ----

void BoardScene::setSail(const Step& step) {
    // Kept in a member, because build() runs only after the loading and gets no step.
    m_isFresh = step.isFresh;
    loadResources(this, m_resources, RESOURCE_CHARACTERS, charactersOf(m_game),
                  {this, &BoardScene::build});
}

void BoardScene::build() {
    setCommonMenu(HEADER_MAP_GAME);
    getCommonMenu()->getFooter().setVisible(false);
    // A later SetsSail builds everything anew. The offer and the sign were children of the old
    // parts, so their pointers must be cleared before anybody tests them; the other pointers are
    // set again below.
    if (m_parts) {
        m_parts->removeFromParent();
        m_offer = nullptr;
        m_warning = nullptr;
    }
    m_parts = engine::Node::create();
    getBaseLayer()->addChild(m_parts);
    m_board = BoardLayer::create(m_game);
    m_parts->addChild(m_board);
    // Made anew each time, as it works with the board just created. m_cardShow follows further
    // down because it needs the wheel as well.
    m_intruder.emplace(*this, m_game, *m_board);
    m_hand = BoardHand::create([this](int index) { useCard(index); });
    m_parts->addChild(m_hand, kTools);
    m_wheel = BoardWheel::create([this] {
        // For a roll by card, roll() plays this sound itself.
        if (!m_game.play().isCardRollDue) {
            SoundManager::playSE(kWheelTurns);
        }
        // Without the stamina for a roll the tap leads to the offer to recover it, and the step
        // stays as it is.
        m_game.canRoll() ? answer(BoardAnswer::Kind::Spin) : offerStamina();
    });
    m_parts->addChild(m_wheel, kWheel);
    m_cardShow.emplace(*this, m_game, *m_board, *m_wheel);
    m_effects = BoardEffectBoxes::create(BoardEffectBoxes::Form::Board);
    m_effects->setDescriptionPlace(
        rzlayout::mapgame_map_scene::SPOT_EFFECT_DESCRIPTION_POS.getPoint(), 1);
    m_parts->addChild(m_effects, kTools);
    RZMenuItemSprite* const pause = RZMenuItemSprite::createWithFileName("quest_ui_menu_btn.png");
    pause->setPosition({35, 415});
    pause->setCallback([this] { openMenu(); });
    m_parts->addChild(UtilityForLayout::packageCommonButton(pause, TouchPriority::TITLE), kPause);
    // Comes after all the parts, since it touches the hand, the board, the effects and the header.
    refresh();
    SoundManager::fadeOutAndPlayBGM(m_game.map().music);
    // After a rebuild the sound may still be running, and a second loop would lie over it.
    if (m_sea < 0) {
        m_sea = SoundManager::playLoopSE("se_world_sea.ogg");
    }

    if (isAtBoss(m_game)) {
        // Ends the step at once, with neither the film nor the lesson.
        ending()();
    } else if (m_isFresh) {
        // The player sees the board on the way to his ship.
        constexpr float kWay = 3;
        // Starts at the corner and glides to the ship for three seconds; begin() waits just as
        // long.
        m_board->lookAtCorner();
        m_board->lookAtShip(kWay);
        after(m_board, kWay, [this] { begin(); });
    } else {
        begin();
    }
}

void BoardScene::begin() {
    // Made while SetsSail is still the current step, then passed on through the film and the
    // lesson. teachBoard() calls it at once when the lesson isn't due.
    const Next done = ending();
    RZSSUserDataManager::setWorkData(0, m_game.area() ? m_game.area()->row.name.value() : "");
    BoardFilms::playOver(getBaseLayer(), "mapgame_start_effect_full_anim.ssd", [this, done] {
        BoardLessons::teachBoard(*this, *m_board, m_game.map(), done);
    });
}

// The full refresh, used when a turn begins or a boss asks: besides the signs it renews the hand
// and ends the act of the spot where the ship lies.
void BoardScene::refresh() {
    m_hand->refresh();
    if (BoardSpotNode* const here = m_board->spot(m_game.play().spot)) {
        here->endAct();
    }
    refreshSigns();
}

void BoardScene::refreshSigns() {
    m_effects->refresh();
    m_board->updateSigns();
    getCommonMenu()->getHeader().updateUserData();
    warn();
}

// A sign that the intruder is about.
void BoardScene::warn() {
    const BoardIntruder& intruder = m_game.play().intruder;
    // A place below 1 means that no intruder is on the board, and the empty name then takes the
    // sign away.
    const std::string file = intruder.at < 1 ? "" : intruder.isWarning ? kStrongWarning : kWarning;
    // The same sign is left running; making it anew at every refresh would start its animation
    // over.
    if (m_warning && m_warning->getFileName() == file) {
        return;
    }
    if (m_warning) {
        m_warning->removeFromParent();
    }
    m_warning = file.empty() ? nullptr : RZSSPlayer::create(file, 0);
    if (m_warning) {
        m_warning->setPosition({265, 415});
        m_parts->addChild(m_warning, kTools);
    }
}

// There is one offer at a time, so an older one goes first.
void BoardScene::offer(engine::Node* card) {
    closeOffer();
    m_parts->addChild(m_offer = card, kOffers);
}

void BoardScene::closeOffer() {
    if (m_offer) {
        m_offer->removeFromParent();
        // Cleared so that this can be called again without harm; update() calls it at every new
        // step.
        m_offer = nullptr;
    }
}

void BoardScene::openMenu() {
    const Kind kind = m_game.step().kind;
    // The menu opens only where the play waits for the player, or during a cut-scene, which can be
    // halted. In the middle of any other step the tap is ignored.
    if (!m_parts || m_isBusy ||
        (kind != Kind::WheelFree && kind != Kind::IntruderAsks && kind != Kind::BossAsks &&
         !m_cutScene)) {
        return;
    }
    SoundManager::playTapSE();
    // Starts again only when the menu is closed to play on; suspending and quitting leave it
    // silent.
    SoundManager::stopSE(std::exchange(m_sea, -1));
    m_isBusy = true;
    if (m_cutScene) {
        m_cutScene->setPaused(true);
    }
    const auto closing = [this](BoardAnswer::Kind way) {
        return [this, way] {
            m_isBusy = false;
            // A running fight is taken away before the answer is given. The pointer is null from
            // then on, so the lesson about fights no longer reaches for it.
            if (BoardCutScene* const left = std::exchange(m_cutScene, nullptr)) {
                left->removeFromParent();
            }
            answer(way);
        };
    };
    BoardMenu::open(*this, m_game,
                    {.suspend = closing(BoardAnswer::Kind::Suspend),
                     .quit = closing(BoardAnswer::Kind::Quit),
                     .closed = [this] {
                         m_isBusy = false;
                         m_sea = SoundManager::playLoopSE("se_world_sea.ogg");
                         if (m_cutScene) {
                             m_cutScene->setPaused(false);
                         }
                     }});
}

void BoardScene::keyBackClickedForScene() {
    openMenu();
}

// ---- a turn ----

void BoardScene::freeWheel(const Step&) {
    refresh();
    m_board->ship().hideSteps();
    m_board->lookAtShip();
    m_board->setScrollable(true);
    m_effects->setTappable(true);
    // Set before the call, because teachCards() may call back at once. Until it does, cards and
    // menu are held back and the wheel isn't free.
    m_isBusy = true;
    BoardLessons::teachCards(*this, [this] {
        m_isBusy = false;
        m_wheel->setFree(true);
    });
}

void BoardScene::useCard(int index) {
    // The hand may be tapped during any step, so the test for the right moment is made here.
    if (m_game.step().kind != Kind::WheelFree || m_isBusy) {
        return;
    }
    SoundManager::playTapSE();
    // Opens at the tapped card, but the answer carries the card chosen in the popup, which may be
    // another.
    BoardCardPopup::show(*this, BoardCardPopup::Use::Play, static_cast<size_t>(index),
                         [this](int chosen) { answer(BoardAnswer::Kind::UseCard, chosen); });
}

void BoardScene::offerStamina() {
    const int cost = m_game.area() ? m_game.area()->getRollStamina() : 0;
    const auto recover = [this] {
        askServer(
            this,
            [id = m_game.play().userMapGameId](RZHttpAgent& agent, AsyncCallback done) {
                StaminaRecovery::mapgameStaminaRecoveryWhenUseMagicStone(agent, id,
                                                                         std::move(done));
            },
            [this](ASYNC_RESULT result) {
                // After a success only the header changes: the step is still the same, so the
                // player can turn the wheel right away.
                if (result == ASYNC_RESULT_SUCCESS) {
                    getCommonMenu()->getHeader().updateUserData();
                } else if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
                    goHomeAfter(*this, result);
                } else {
                    // It may have been done: the new screen asks the server where the play stands.
                    BoardRecord::getInstance().saveUnsure();
                    replaceScene(new BoardScene);
                }
            });
    };
    offerBoardStamina(*this, formatText(MAP_STAMINA_RECOVER_CONFIRM.get(), cost), recover);
}

void BoardScene::roll(const Step& step) {
    // Shows the stamina as it stands after the roll.
    getCommonMenu()->getHeader().updateUserData();
    warn();
    m_board->lookAtShip(0.8f);
    if (step.isByCard) {
        SoundManager::playSE(kWheelTurns);
    }
    // The number is already settled in the step; the wheel only turns to it, and its end closes
    // the step.
    step.isByCard ? m_wheel->rollByCard(step.number, ending())
                  : m_wheel->roll(step.number, ending());
}

void BoardScene::count(const Step& step) {
    BoardShip& ship = m_board->ship();
    const Next done = [this, then = ending()] {
        then();
        // An effect that is over stays in sight until the steps have been counted.
        m_effects->refresh();
    };
    // Holds a copy of the step, since it may run after this method has returned. The ship is held
    // by reference and belongs to the board.
    const auto show = [this, &ship, step, done] {
        ship.showSteps(step.number, m_game.play().isCardRoll != 0, step.change != 0, done);
    };
    // A change by an effect is shown first and the steps are counted afterwards. With a change of
    // -2, showChange() gets false; with 0 the counting starts directly.
    step.change == 0 ? show() : ship.showChange(step.change > 0, show);
}

// Ends through an answer: the step lasts until the player picks one of the routes. Until then he
// may scroll the board and tap the effects.
void BoardScene::offerWays(const Step& step) {
    m_effects->setTappable(true);
    m_board->ship().keepSteps(step.number, m_game.play().isCardRoll != 0);
    m_board->lookAtShip();
    m_board->setScrollable(true);
    m_board->offerWays(step.routes, [this](int route) {
        SoundManager::playTapSE();
        answer(BoardAnswer::Kind::Way, route);
    });
}

void BoardScene::sail(const Step& step) {
    m_board->closeWays();
    m_board->ship().keepSteps(m_game.play().steps, m_game.play().isCardRoll != 0);
    // On the last stretch with the cat the ship parts from it first, and only then is the step
    // over.
    const auto there = [this, isLast = step.isLastOfCat, done = ending()] {
        isLast ? m_board->ship().leaveCat(done) : done();
    };
    const BoardSpot* const goal = m_game.map().find(step.to);
    if (goal && goal->kind == SpotKind::LastBoss) {
        // Runs beside the journey. Its callback is empty because the arrival ends the step, not
        // the film.
        BoardFilms::play(getBaseLayer(), "quest_bossspot_advent_anim.ssd", {}, [] {});
    }
    m_board->sail(step.to, there);
}

// ---- spots ----

void BoardScene::showSpot(const Step& step) {
    m_board->ship().hideSteps();
    BoardSpotNode* const node = m_board->spot(step.to);
    // The step is reported first, so the signs are drawn from the state that follows it.
    const Next done = [this, then = ending()] {
        then();
        refreshSigns();
    };
    const BoardSpot* const spot = m_game.map().find(step.to);
    // With nothing to show, the step is still ended, as the play would otherwise wait for ever.
    if (!node || !spot) {
        done();
        return;
    }
    node->act(BoardFilms::filmOfSpot(&m_board->ship(), *spot, m_game.play(), done));
}

void BoardScene::grow(const Step& step) {
    m_board->grow(step, ending());
}

void BoardScene::fightOnTheWay(const Step& step) {
    SoundManager::playSE("se_map_encount.ogg");
    m_board->ship().hideSteps();
    const Next done = [this, then = ending()] {
        // Cleared before the step is reported, because openMenu() and the lesson take a non-null
        // pointer for a running fight.
        m_cutScene = nullptr;
        then();
    };
    // The boss stands in the cut-scene now, no longer on the board.
    if (BoardSpotNode* const node = m_board->spot(step.to)) {
        node->clear();
    }
    m_cutScene = BoardCutScene::create(step, m_game.getBoost(step.boss.characterId).allyId,
                                       m_game.play().lapLevel, done);
    m_parts->addChild(m_cutScene, kOffers);
    // Comes before teachFights(), which may call back at once and end the lesson. The check in the
    // callback is for a fight that has gone in the meantime, for example through the menu.
    m_cutScene->beginLesson();
    BoardLessons::teachFights(*this, [this] {
        if (m_cutScene) {
            m_cutScene->endLesson();
        }
    });
}

void BoardScene::showRewards(const Step&) {
    BoardGifts::showOfSpot(*this, m_game.play().spotRewards, ending());
}

void BoardScene::showPointRewards(const Step&) {
    BoardGifts::showOfGoals(*this, m_game.play().pointRewards, ending());
}

void BoardScene::showErrands(const Step& step) {
    GiftsLayer::show(*this, step.gifts, ending(), GiftsLayer::Form::List);
}

void BoardScene::countPoints(const Step& step) {
    // Points can come up before the board has been built; they are then passed over without a
    // film.
    if (!m_parts) {
        ending()();
        return;
    }
    BoardSpotNode* const here = m_board->spot(m_game.play().spot);
    const Next done = [here, then = ending()] {
        if (here) {
            here->endAct();
        }
        then();
    };
    // Three things in a row: the treasure opens if the spot has a node, the points are counted,
    // and the spot ends its act before the step is reported.
    const Next count = [this, step, done] {
        BoardFilms::countPoints(&m_board->ship(), step.points, step.factor, step.sum, done);
    };
    here ? here->openTreasure(count) : count();
}

// ---- cards ----

void BoardScene::discard(const Step&) {
    // Doesn't open at the card just won, which a quick tap would throw away.
    BoardCardPopup::show(*this, BoardCardPopup::Use::Discard, 0,
                         [this](int chosen) { answer(BoardAnswer::Kind::Discard, chosen); });
}

void BoardScene::showCard(const Step& step) {
    // The card burns in the hand first and its effect plays afterwards. The callback for the end
    // is made now, while this step is the current one.
    m_hand->burn(step.number, [this, step, done = ending()] { m_cardShow->play(step, done); });
}

// ---- bosses ----

void BoardScene::moveIntruder(const Step& step) {
    constexpr float kWay = 0.5f;
    if (step.intrusion == BoardStep::Intrusion::Fled) {
        // Shows what the player has lost by fleeing.
        refreshSigns();
    }
    // When the intruder is done, the view goes back to the ship for half a second, and the step
    // ends only after that.
    m_intruder->play(step, [this, then = ending()] {
        m_board->lookAtShip(kWay);
        after(m_board, kWay, then);
    });
}

void BoardScene::askAboutIntruder(const Step& step) {
    SoundManager::playSE("se_map_encount.ogg");
    // Nothing here ends the step. The card stays until the player's answer brings a new step, at
    // which update() closes it.
    offer(BossQuestions::createForIntruder(*this, m_game, step));
}

void BoardScene::askAboutBoss(const Step& step) {
    refresh();
    m_board->ship().hideSteps();
    // Id 0 means that no boss is left to fight, so the player is only asked whether to leave, and
    // neither the offer nor the lesson appears.
    if (step.boss.characterId == 0) {
        BossQuestions::askToLeave(*this, m_game, false);
        return;
    }
    // The boss stands in the offer now, no longer on the board.
    if (BoardSpotNode* const here = m_board->spot(m_game.play().spot)) {
        here->clear();
    }
    offer(BossQuestions::createForBoss(*this, m_game, step));
    // Started after the offer is in place, because the talk lies over it. The step doesn't wait
    // for it.
    BoardLessons::teachLastBoss(*this);
}

// ---- the way out ----

void BoardScene::clear(const Step& step) {
    BoardFilms::playOver(getBaseLayer(),
                         step.isLastBossBeaten ? "mapgame_boss_clear_effect_full_anim.ssd"
                                               : "mapgame_clear_effect_full_anim.ssd",
                         ending());
}

void BoardScene::leave(const Step& step) {
    if (step.isForNews) {
        // When the news can't be created, the scene goes straight to the exit below.
        if (RZSceneBase* const news = ScreenEntries::importantNews.create({})) {
            // Tells callbackFromPopScene() that this return leads to the exit and not back to the
            // board.
            m_isAtNews = true;
            pushScene(news);
            return;
        }
    }
    replaceScene(createBoardExit(step));
}
