#pragma once

#include <deque>

#include "data/growth/ReinforceManager.h"
#include "data/growth/ResultSteps.h"
#include "data/user/HeldBack.h"
#include "resources/HeldResources.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/RZNormalScene.h"

class GrowthPanel;
enum class RisingFigure;
struct RiseFilms;

// Plays what a power-up has brought, one thing after the other, and has the player make the choices
// that are left: which team skills the character keeps, and where his points for the arena go.
class ReinforceResultScene : public RZNormalScene {
public:
    using Context = ReinforceManager::Context;

    explicit ReinforceResultScene(Context context) : m_context(std::move(context)) {}

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override;

protected:
    void initAppearance() override;
    void backButtonPressed() override;

private:
    using Character = ReinforceResult::Character;
    using Ended = std::function<void()>;

    void begin();
    Character findStored() const;

    // ---- one step after the other ----
    void next();
    // A function that goes on to the next step: only once, and not after this one was skipped.
    Ended ending();
    void skip();
    void offerSkip();
    void play(const ResultStep& step);

    // Plays a film at the middle of the screen; null without its file. Films are removed with their
    // step, unless they have a parent of their own.
    RZSSPlayer* addFilm(const std::string& file, const RZSSTextureChangeData& changes = {},
                        engine::Node* parent = nullptr);
    void playFilm(const std::string& file, const RZSSTextureChangeData& changes = {});
    RZSSTextureChangeData withFigure(const char* dummy) const;

    void playMaterials();
    void playSuccess();
    void playLevels(const ResultStep& step);
    void fillGauge(const ResultStep& step);
    // A film of what a figure has gained; null for nothing.
    RZSSPlayer* addNumber(RisingFigure figure, int change, engine::Node* parent = nullptr);
    void playSkillLevel(const ResultStep& step);
    void playPlus(const ResultStep& step);
    // Plays a text, and from its mark on the numbers over it.
    void playRise(const ResultStep& step);
    void playNumber(const RiseFilms& rise, size_t index, const Ended& ended);
    void showLimitBreakDetails(const ResultStep& step);

    // ---- choices ----
    void playToChoice(const char* file, Ended choose);
    void chooseTeamSkills();
    void divideArenaPoints();
    void finish();
    void finished(ASYNC_RESULT result);

    // ---- the end ----
    void showFinal();
    void showGifts();
    void showGuide(GrowthGuide guide);
    void leave();
    void leaveFor(RZSceneBase* scene);

    const Context m_context;
    Character m_base;
    Character m_result;
    std::deque<ResultStep> m_steps;
    int m_turn = 0;
    HeldResources m_pictures;
    HeldBack m_unseen;  // until the gifts are shown
    bool m_isWaitingForTap = false;
    // Opens a choice; only set while the film before it plays.
    Ended m_choose;
    // Only set while the gauge fills.
    float m_gaugeGoal = -1;
    Ended m_gaugeFull;
    int m_gaugeSound = -1;
    // Children.
    engine::Node* m_figure = nullptr;  // the character, until the final picture
    engine::Node* m_films = nullptr;
    engine::Node* m_numbers = nullptr;  // of a level, also while the gauge fills
    engine::Node* m_sign = nullptr;     // of a great success, to the end
    GrowthPanel* m_panel = nullptr;
    engine::Node* m_skip = nullptr;
};

// The result of a power-up that was broken off when the game ended last time.
class ResumedReinforceScene : public ReinforceResultScene {
public:
    ResumedReinforceScene() : ReinforceResultScene(ReinforceManager::getRestored()) {}
};
