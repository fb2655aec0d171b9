/*
 * Runs a battle on screen, from its start to the scene that follows. The start answers through
 * begin, which either opens the next screen on a refusal or starts the logic; from then on update
 * turns the time of frames into ticks until the logic is over. A victory leads to the result
 * scene, anything else is first reported to the server, and then the quest's kind makes the next
 * screen. The run is shared by all these steps, and two flags tell whether the battle has ever
 * begun and whether it is running now.
 */
#include "scenes/quest/QuestScene.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/lessons/FirstBattleLesson.h"
#include "battle/lessons/TrailBattleLesson.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/ServerLink.h"
#include "battle/presentations/StoryScene.h"
#include "battle/rules/RaidBoss.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "data/social/LiveRoom.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/questresult/QuestResultScene.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"

namespace Quest {

// The start is given the quest inside the run, so m_run has to stay declared before m_start in the
// class.
QuestScene::QuestScene()
    : m_run(std::make_unique<BattleRun>()),
      m_start(*this, m_run->battle->quest,
              [this](std::optional<BattleEnd> refusal) { begin(refusal); }),
      m_clock(BattleRun::TICKS_PER_SECOND) {}

QuestScene::QuestScene(const QuestChoice& choice) : QuestScene() {
    // Only the QuestChoice part is overwritten, in place. The start was given this very object, so
    // the quest mustn't be replaced by another one.
    static_cast<QuestChoice&>(m_run->battle->quest) = choice;
}

QuestScene::QuestScene(const BattleSave& save) : QuestScene(std::make_unique<BattleSave>(save)) {}

QuestScene::QuestScene(std::unique_ptr<BattleSave> save) : QuestScene() {
    // Without a save the run has no resumed battle, which is how ResumedQuestScene::initScene
    // notices that it has to go to the title. The save is read here before it is moved into the
    // run.
    if (save) {
        resumeBattle(*m_run->battle, *save);
    }
    m_run->resumed = std::move(save);
}

QuestScene::~QuestScene() = default;

namespace {

std::unique_ptr<BattleSave> takeUpKeptBattle() {
    // Counted before the kept battle can end the game once more.
    countResume();
    std::optional<BattleSave> save = loadKeptBattle();
    if (!save) {
        return nullptr;
    }
    if (const auto restore = kindOf(save->quest.areaId).restore) {
        restore();
    }
    return std::make_unique<BattleSave>(std::move(*save));
}

}  // namespace

// The argument is worked out before the base is built, so the kind's restore has already run when
// resumeBattle reads the save.
ResumedQuestScene::ResumedQuestScene() : QuestScene(takeUpKeptBattle()) {}

void ResumedQuestScene::initScene() {
    run().resumed ? QuestScene::initScene() : goToTitle();
}

void QuestScene::initScene() {
    addChild(&m_run->elements->node());
    setTouchEnabled(true);
    m_isBackKeyEnabled = true;
    scheduleUpdate();
    m_run->hasPlayer = m_run->isKept = true;
    m_run->resumed ? m_start.resume() : m_start.begin();
}

void QuestScene::begin(std::optional<BattleEnd> refusal) {
    if (refusal) {
        if (m_run->battle->quest.multiBattleData.isMultiBattle) {
            // Or the alliance's chat stays silent after the meeting with the partner.
            LiveRoom::getInstance().leave();
        }
        // A kept battle that can't be shown now waits for the next start.
        openNext({.way = *refusal});
        return;
    }
    if (!m_run->resumed) {
        QuestResultParameter& before = QuestResultParameter::getInstance();
        MstAreaModel::isExtraQuest(m_run->battle->quest.areaId) ? before.beginAmbush()
                                                                : before.settle();
        takeGreatestBoss(m_run->battle->quest);
    }
    // The last chance for a partner to join, since meetPartner does nothing once m_hasBegun is
    // set.
    meetPartner();
    // The first lesson is for a fresh battle only, whereas the trail lesson also comes with a
    // resumed one, provided that its number is above 0.
    if (TutorialProgress::isInTutorial() && !m_run->resumed &&
        MstAreaModel::isTutorialArea(m_run->battle->quest.areaId)) {
        m_lesson = std::make_unique<FirstBattleLesson>(*m_run, *this);
    } else if (const int number = m_run->battle->quest.trailBeginnerTutorial; number > 0) {
        m_lesson = std::make_unique<TrailBattleLesson>(*m_run, *this, number);
    }
    m_hasBegun = true;
    m_run->logic->start();
    if (m_run->partner) {
        m_run->partner->reportLoaded();
    }
    m_isRunning = true;
}

void QuestScene::meetPartner() {
    const CoopBattle& coop = m_run->battle->quest.multiBattleData;
    // This is called in each frame, so it has to do nothing when a hub exists. m_hasBegun also
    // keeps update from building a new one after tellLoss has dropped the old.
    if (!m_hasBegun && !m_run->partner && coop.hasPartner() &&
        !m_run->battle->quest.waves.empty()) {
        m_run->partner = std::make_unique<PartnerHub>(
            *m_run, UserDataManager::getInstance().createUserData().getUserId(),
            std::make_unique<ServerLink>(*this, coop));
    }
}

void QuestScene::callBackForApplicationWillEnterForeground() {
    if (m_run->partner && m_isRunning) {
        m_run->partner->reportReturn();
    }
}

void QuestScene::leave() {
    // Stops the ticks at once, because the scene stays and is still updated while the server is
    // asked.
    m_isRunning = false;
    if (m_run->logic->isCleared()) {
        // The battle is kept until the server has closed the quest.
        QuestResultParameter::getInstance().setParameter(
            FinishedQuest(*m_run->battle, m_run->autoTap->wasUsed()));
        topScene(new QuestResultScene);
        return;
    }
    tellLoss();
}

// Whoever closes the game from now on has won the first battle all the same.
void QuestScene::noteVictory() {
    if (TutorialProgress::isInTutorial()) {
        constexpr int kResult = 86;
        TutorialProgress::set(kResult);
    }
}

// The battle is kept until the server knows.
void QuestScene::tellLoss() {
    const Battle& battle = *m_run->battle;
    LostBattle lost{.quest = battle.quest,
                    .userQuestId = battle.quest.userQuestId,
                    .way = m_run->logic->end(),
                    .damage = damageToBoss(battle)};
    if (m_run->partner) {
        // The turn has to be read before the partner is dropped in the next line.
        lost.turn = static_cast<int>(m_run->partner->turns().turn());
        m_run->partner.reset();
    }
    // The loss is captured by value, since the answer may come after this function has returned.
    askServer(
        this, [lost](RZHttpAgent& agent, auto done) { reportLoss(lost, agent, done); },
        [this, damage = lost.damage](ASYNC_RESULT result) {
            const bool isHeard = result == ASYNC_RESULT_SUCCESS;
            if (isHeard) {
                forgetKeptBattle();
            }
            // The player goes on whether or not the server has heard; if it hasn't, the kept
            // battle stays for later.
            openNext({.way = m_run->logic->end(), .damage = damage, .isHeard = isHeard});
        });
}

void QuestScene::openNext(QuestEnd end) {
    end.quest = m_run->battle->quest;
    topScene(kindOf(end.quest.areaId).createNext(end));
}

void QuestScene::update(float dt) {
    m_start.poll();
    meetPartner();
    // The partner is served before the check for a halt below, so the connection goes on while a
    // story or a lesson stops the battle.
    if (m_run->partner) {
        if (!m_hasBegun) {
            m_run->partner->reportLoading(m_start.percent());
        }
        m_run->partner->update();
    }
    const auto* story = m_run->elements->find<StoryScene>();
    if (!m_isRunning || (story && story->stopsBattle()) || (m_lesson && m_lesson->stopsBattle())) {
        // Or the screen would stand there crooked.
        m_run->elements->endShake();
        return;
    }
    m_clock.addFrame(dt);
    // A long frame may bring several ticks, a short one none.
    while (m_clock.takeTick()) {
        // Comparing before and after the tick catches the one in which the battle is won, so the
        // victory is noted then and not only when the logic is over.
        const bool wasCleared = m_run->logic->isCleared();
        m_run->tick();
        if (!wasCleared && m_run->logic->isCleared()) {
            noteVictory();
        }
        if (m_lesson) {
            m_lesson->tick();
        }
        if (m_run->logic->isOver()) {
            leave();
            // No further tick may run after leave, even if time is left in the clock.
            return;
        }
        // A lesson speaks of the moment in which it begins.
        if (m_run->elements->mustShowEveryFrame() || (m_lesson && m_lesson->stopsBattle())) {
            m_clock.dropRest();
        }
    }
}

void QuestScene::ccTouchesBegan(const engine::TouchSet& touches) {
    handOn(Message::Kind::Began, touches);
}

void QuestScene::ccTouchesMoved(const engine::TouchSet& touches) {
    handOn(Message::Kind::Moved, touches);
}

void QuestScene::ccTouchesEnded(const engine::TouchSet& touches) {
    handOn(Message::Kind::Ended, touches);
}

void QuestScene::ccTouchesCancelled(const engine::TouchSet& touches) {
    handOn(Message::Kind::Cancelled, touches);
}

void QuestScene::handOn(Message::Kind kind, const engine::TouchSet& touches) {
    // All touches are the story's; but what is held has to know that the finger is gone.
    if (m_run->waits->any({Wait::Story})) {
        // During a story, Began and Moved are dropped, while Ended goes on as Cancelled with the
        // same touch id, so that a held element lets go.
        if (kind != Message::Kind::Ended && kind != Message::Kind::Cancelled) {
            return;
        }
        kind = Message::Kind::Cancelled;
    }
    for (const engine::Touch* touch : touches) {
        m_run->elements->message({kind, touch->getLocation(), touch->getId()});
    }
}

void QuestScene::keyBackClickedForScene() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    // The start is asked first; what it doesn't use goes to the elements of the battle.
    if (m_start.goBack()) {
        return;
    }
    m_run->elements->message({Message::Kind::BackKey});
}

}  // namespace Quest
