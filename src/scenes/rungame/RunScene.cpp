/*
 * Plays one run from its countdown to its result. Once the resources are loaded, show builds the
 * run with its view and head and starts a countdown, and go then lets update step the run, voice
 * its events and redraw both. A tap merely sets a flag that the next step uses up, so input
 * reaches the run in time with its steps. A pause halts the steps and ends either in a new
 * countdown or in leaving; when the run is over, the result layer takes the screen.
 */
#include "scenes/rungame/RunScene.h"

#include <random>

#include "data/rungame/RunPlay.h"
#include "scenes/rungame/RunGameScene.h"
#include "scenes/rungame/RunHead.h"
#include "scenes/rungame/RunMenu.h"
#include "scenes/rungame/RunPopups.h"
#include "scenes/rungame/RunResultLayer.h"
#include "scenes/rungame/RunView.h"
#include "sound/SoundManager.h"
#include "ui/character/SmallMotion.h"
#include "ui/elements/Parts.h"

namespace {

enum SceneDepth { VIEW = 900, HEAD = 1100, COUNTDOWN = 1101, RESULT = 1200 };

// Hears each finger that comes down, wherever nothing else takes it.
class TapField : public engine::Layer {
public:
    static TapField* create(const std::function<void()>& tap) {
        return engine::make<TapField>(tap);
    }
    bool init(const std::function<void()>& tap) {
        m_tap = tap;
        setTouchMode(engine::TouchMode::OneByOne);
        setTouchPriority(TouchPriority::LIST + 1);
        setTouchEnabled(true);
        return Layer::init();
    }
    using Layer::init;
    bool ccTouchBegan(engine::Touch*) override {
        m_tap();
        return true;
    }

private:
    std::function<void()> m_tap;
};

// Kinds without a case, a struck enemy among them, make no sound here.
void playSounds(const RunEvent& event) {
    switch (event.kind) {
    case RunEvent::Jumped: SoundManager::playSE("se_skill_run_jump.ogg"); break;
    case RunEvent::JumpedTwice: SoundManager::playSE("se_skill_run_jump2.ogg"); break;
    case RunEvent::Hurt:
        SoundManager::playSE("se_skill_run_damage.ogg");
        SoundManager::playVOICE("13357_oskarin35.ogg");
        break;
    case RunEvent::Fallen:
        SoundManager::playSE("se_skill_run_fall.ogg");
        SoundManager::playVOICE("13357_oskarin37.ogg");
        break;
    case RunEvent::Taken:
        SoundManager::playSE(event.thing == RunCourse::Meat ? "se_quest_hp_action.ogg"
                                                            : "se_quest_drop_coin.ogg");
        break;
    default: break;
    }
}

}  // namespace

void RunScene::initAppearance() {
    loadRunResources(*this, m_resources, {this, &RunScene::show});
}

void RunScene::show() {
    const auto isShown = [](int character) { return !findFacingMotion(character, "wait").empty(); };
    // A character passes isShown if it has a "wait" motion, the film RunView needs to draw it as
    // an enemy. The random seed is drawn anew for each run.
    m_run.emplace(RunCourse::load(RunPlay::getInstance().eventId, isShown), std::random_device()());
    engine::Node& base = *getBaseLayer();
    m_view = RunView::create(*m_run);
    base.addChild(m_view, VIEW);
    m_head = RunHead::create(m_run->getCourse(), RunPlay::getInstance().getBest());
    base.addChild(m_head, HEAD);
    // Touches during a countdown, a pause or the result clear the flag instead of setting it.
    // Several between two steps count as one tap.
    base.addChild(TapField::create([this] { m_isTapped = m_isRunning; }));
    addPictureButton(base, "quest_ui_menu_btn.png", {25, 470}, HEAD, [this] {
        if (m_isRunning) {
            SoundManager::playTapSE();
            pause();
        }
    });
    SoundManager::stopBGM();
    SoundManager::playBGM("OrvestaRun_BGM_Ingame_01.awb");
    m_isBackKeyEnabled = true;
    scheduleUpdate();
    countDown("rungame_countdown_start.ssd", "start_game");
}

void RunScene::countDown(const char* film, const char* mark) {
    m_countdown = RZSSPlayer::create(film, 1);
    const auto goOn = [this](engine::Node*) {
        // The end of the film comes after its mark, when the run may already be going or paused,
        // so this test keeps the second call from starting it again.
        if (!m_isRunning && m_countdown) {
            go();
        }
    };
    if (!m_countdown) {
        go();
        return;
    }
    m_countdown->setPosition({160, 240});
    m_countdown->setCallbackWithTag(mark, goOn);
    getBaseLayer()->addChild(m_countdown, COUNTDOWN);
    playToEnd(m_countdown, [this, goOn](engine::Node* ended) {
        goOn(ended);
        removePart(m_countdown);
    });
}

void RunScene::go() {
    SoundManager::playVOICE("0630_battledirection_oskarin_001.ogg");
    m_view->setLandMoving(true);
    m_isRunning = true;
    m_isFirstStep = true;
    m_isTapped = false;
}

void RunScene::update(float dt) {
    constexpr double kStep = 1.0 / 60;
    if (!m_isRunning) {
        return;
    }
    // The first step after a countdown lasts 1/60 s whatever dt says. Both flags are read and
    // cleared in one go, so a tap acts in one step and no more.
    m_run->step(std::exchange(m_isFirstStep, false) ? kStep : dt, std::exchange(m_isTapped, false));
    for (const RunEvent& event : m_run->events()) {
        playSounds(event);
    }
    m_view->show(*m_run);
    m_head->show(*m_run);
    if (m_run->isOver()) {
        end();
    }
}

void RunScene::backButtonPressed() {
    pause();
}

// Called by the menu button, the back key and the move to the background. While no run is going it
// does nothing, so a second call cannot open a second menu.
void RunScene::pause() {
    if (!m_isRunning) {
        return;
    }
    m_isRunning = false;
    m_view->setLandMoving(false);
    // The run starts at the mark, so the film may still be playing here.
    removePart(m_countdown);
    RunMenu::open(*this, {.closed = [this] { countDown("rungame_countdown.ssd", ""); },
                          .givenUp =
                              [this] {
                                  RunPlay::getInstance().forgetRun();
                                  leave();
                              }});
}

void RunScene::leave() {
    topScene(new RunGameScene);
}

void RunScene::end() {
    // Stops update and makes pause do nothing, so that going to the background cannot open the
    // menu over the result.
    m_isRunning = false;
    m_isBackKeyEnabled = false;
    m_view->showTired();
    m_head->hideAlerts();
    getBaseLayer()->addChild(
        RunResultLayer::create(m_run->result(), {.again = [this] { askForNextRun(*this, false); },
                                                 .leave = [this] { leave(); }}),
        RESULT);
}
