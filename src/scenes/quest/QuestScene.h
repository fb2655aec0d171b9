#pragma once

#include <memory>

#include "battle/elements/Message.h"
#include "scenes/quest/QuestStart.h"
#include "ui/elements/BattleClock.h"
#include "ui/scene/RZScene.h"

namespace Quest {

class BattleLesson;
class BattleRun;
struct BattleSave;
struct QuestChoice;
struct QuestEnd;

// The screen in which a battle runs.
class QuestScene : public RZScene<QuestScene> {
public:
    explicit QuestScene(const QuestChoice& choice);
    // Goes on with a battle that was interrupted.
    explicit QuestScene(const BattleSave& save);
    ~QuestScene() override;

    void initScene() override;
    void update(float dt) override;

    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesMoved(const engine::TouchSet& touches) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;
    void ccTouchesCancelled(const engine::TouchSet& touches) override;
    void keyBackClickedForScene() override;
    void callBackForApplicationWillEnterForeground() override;

    BattleRun& run() { return *m_run; }

protected:
    explicit QuestScene(std::unique_ptr<BattleSave> save);

private:
    QuestScene();

    void begin(std::optional<BattleEnd> refusal);
    // Of a battle for two, once it is known who plays along.
    void meetPartner();
    void leave();
    void noteVictory();
    void tellLoss();
    void openNext(QuestEnd end);
    void handOn(Message::Kind kind, const engine::TouchSet& touches);

    std::unique_ptr<BattleRun> m_run;
    // Only in a new player's first battle.
    std::unique_ptr<BattleLesson> m_lesson;
    QuestStart m_start;
    BattleClock m_clock;
    bool m_isRunning = false;
    bool m_hasBegun = false;
};

// The battle that was kept when the game ended. From a damaged one the game begins anew, without
// it.
class ResumedQuestScene : public QuestScene {
public:
    ResumedQuestScene();

    void initScene() override;
};

}  // namespace Quest
