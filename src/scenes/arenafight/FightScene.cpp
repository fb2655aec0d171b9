/*
 * Runs one fight on the screen, from reading its description to the change to the next scene. Once
 * the resources are loaded, begin() builds the fight, the view on its state and the show on that
 * view, and then starts the updates. In each frame update() leaves, stands still or runs ticks; a
 * normal tick hands the fight's new events to the show before show and view move on. Retiring,
 * skipping, pausing and speed are only flags, which the next update() reads.
 */
#include "scenes/arenafight/FightScene.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "data/character/CharacterBox.h"
#include "data/character/VersusForms.h"
#include "db/models/user/PlayerOptions.h"
#include "scenes/arenafight/ActionOrder.h"
#include "scenes/arenafight/CaptainGauge.h"
#include "scenes/arenafight/FightControls.h"
#include "scenes/arenafight/FightLesson.h"
#include "scenes/arenafight/FightShow.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/HealthBar.h"
#include "scenes/arenafight/ReadFacts.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"

namespace arenafight {
namespace {

constexpr float kEffectVolume = 0.6f;

std::vector<int64_t> charactersOf(const FightDescription& description) {
    std::vector<int64_t> ids;
    for (const Team team : kTeams) {
        const TeamDescription& members = description.teams[team];
        for (const auto* const group : {&members.field, &members.reserves}) {
            for (const FighterDescription& fighter : *group) {
                ids.push_back(fighter.characterId);
            }
        }
        if (members.captain) {
            ids.push_back(members.captain->characterId);
            // A captain of several characters is seen as the whole of them in his cut-in.
            ids.push_back(VersusForms::getWholeId(members.captain->characterId));
        }
    }
    // Sorted first because unique() only drops equal neighbours: 7, 3, 7 becomes 3, 7, 7 and then
    // 3, 7.
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    return ids;
}

}  // namespace

FightScene::FightScene(FightOrder order)
    : m_order(std::move(order)), m_description(FightDescription::read(m_order.description)) {}

FightScene::~FightScene() = default;

void FightScene::initScene() {
    RZNormalScene::initScene();
    m_isBackKeyEnabled = true;
    m_isFast = !m_order.isLesson && PlayerOptions::areFightsFast();
    if (m_description && m_description->battleId != 0) {
        loadResources(this, m_resources, RESOURCE_CHARACTERS, charactersOf(*m_description),
                      {this, &FightScene::begin});
    } else {
        refuse();
    }
}

void FightScene::refuse() {
    // begin() hasn't run here, so there is no fight, view or show, and the only way on is the
    // answer to the notice.
    popups().showNotice(rzresource::common::UNEXPECTED_ERROR.get(),
                        [this] { topScene(m_order.back()); });
}

void FightScene::begin() {
    // The order is fixed: the view is built on the fight's state and the show on the view. The
    // members are declared in the same order, so they are destroyed the other way round.
    m_fight = std::make_unique<Fight>(*m_description, readFacts(*m_description), m_order.mode);
    m_view = std::make_unique<FightView>(m_fight->state());
    m_show = std::make_unique<FightShow>(*m_view, m_order.powers);

    getBaseLayer()->addChild(&m_view->node());
    getBaseLayer()->addChild(
        FightControls::create(*m_view,
                              {.pause = [this] { pause(); },
                               .setFast = [this](bool isFast) { m_isFast = isFast; },
                               .skip = [this] { askToSkip(); },
                               .sendCaptain = [this] { reserveCaptainSkill(); }},
                              m_order.isLesson),
        1);
    if (m_order.isLesson) {
        m_lesson = std::make_unique<FightLesson>(*this, *m_view, *m_fight);
    }
    if (m_order.isResumed) {
        for (CaptainGauge* const gauge : m_view->all<CaptainGauge>()) {
            if (gauge->team() == Team::Own) {
                gauge->lock();
            }
        }
    }
    startFade();
    SoundManager::fadeOutAndPlayBGM(m_description->stage.music);
    // Taken before the first update() sets another volume, so that termScene() can give it back.
    m_effectVolume = SoundManager::getBaseVolumeSE();
    CharacterBox::pauseLoading(true);
    // Comes last because update() uses the fight without asking whether it is there.
    scheduleUpdate();
}

void FightScene::termScene() {
    // Without a fight, begin() never ran, and there is neither a volume to restore nor a pause of
    // the loading to lift.
    if (m_fight) {
        SoundManager::setBaseVolumeSE(m_effectVolume);
        CharacterBox::pauseLoading(false);
    }
}

void FightScene::reserveCaptainSkill() {
    if (m_fight && !m_order.isResumed && !m_wasSkipped) {
        m_fight->reserveCaptainSkill();
    }
}

void FightScene::keyBackClickedForScene() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    pause();
}

// Only while there is something to be stopped.
void FightScene::pause() {
    if (m_view && m_view->isBattleRunning() && !m_lesson && !m_isSkipping && !isBusy()) {
        SoundManager::playTapSE();
        m_isPaused = true;
        PauseMenu::show(*this, *m_description, m_order.mode.game, answers());
    }
}

void FightScene::askToSkip() {
    if (m_fight->phase() < FightPhase::Finish && !m_isSkipping && !isBusy()) {
        SoundManager::playTapSE();
        m_isPaused = true;
        PauseMenu::askToSkip(*this, m_order.mode.game, answers());
    }
}

PauseMenu::Answers FightScene::answers() {
    return {.retire =
                [this] {
                    // update() looks at the retirement before anything else. If the verdict has
                    // already fallen, retiring changes nothing and the end is shown as usual.
                    m_isPaused = false;
                    retire();
                },
            .skip = [this] { skip(); },
            .optionsChanged =
                [this] {
                    for (ActionOrder* const order : m_view->all<ActionOrder>()) {
                        order->followOptions();
                    }
                    for (HealthBar* const bar : m_view->all<HealthBar>()) {
                        bar->followOptions();
                    }
                },
            .closed = [this] { m_isPaused = false; }};
}

void FightScene::update(float dt) {
    // Before the tick that might decide the fight after all.
    if (m_hasRetired && m_fight->phase() < FightPhase::Finish) {
        unscheduleUpdate();
        topScene(m_order.back());
        return;
    }
    // A pause only counts until the verdict; from then on the end runs even if the flag is still
    // set.
    const bool stands = m_isPaused && m_fight->phase() < FightPhase::Finish;
    SoundManager::setBaseVolumeSE(stands ? m_effectVolume : kEffectVolume);
    if (!stands && !leaveIfOver()) {
        runTicks(dt);
    }
}

void FightScene::runTicks(float dt) {
    constexpr int kSlowTicks = 30;
    constexpr float kSlow = 0.5f;
    // From the verdict on, ticks are normal again, so the end is seen even after skipping.
    if (m_isSkipping && m_fight->phase() < FightPhase::Finish) {
        runSkippedTicks();
        return;
    }
    // The last blow is seen slowly, and so is how somebody has survived.
    const FightState& fight = m_fight->state();
    const bool hasClimax = !fight.isDecidedByTime ||
                           (fight.stage().is(FightRule::Survival) && fight.winner == Team::Own);
    // The count is 1 after the first tick with a verdict, so counts 1 to 29 are slow and 30 is at
    // full speed again.
    const bool isSlow = m_ticksAfterVerdict > 0 && m_ticksAfterVerdict < kSlowTicks && hasClimax;
    m_clock.addFrame(isSlow ? dt * kSlow : dt);
    // At most one tick runs in a frame. Fast fights take one in every frame, whatever the clock
    // says, except during the slow part.
    if (m_clock.takeTick() || (m_isFast && !isSlow)) {
        // What a slow frame leaves over never piles up.
        m_clock.dropRest();
        runTick();
    }
}

void FightScene::runTick() {
    if (m_lesson && m_lesson->tick()) {
        return;
    }
    // While the show holds, only the fight stands. Show and view still tick below, which is what
    // lets the wait run out.
    if (m_fight->phase() != FightPhase::Ended && !m_show->holds()) {
        m_fight->tick();
        m_show->show(m_fight->events());
    }
    m_show->tick();
    m_view->tick();
    if (m_fight->phase() >= FightPhase::Finish) {
        ++m_ticksAfterVerdict;
        fadeMusic();
    }
}

void FightScene::runSkippedTicks() {
    constexpr int kTicksPerFrame = 100;
    m_wasSkipped = true;
    // Stops at the verdict so that nothing of the end is lost: if it falls in the 130th tick, the
    // first frame runs 100 and the second 30. The events of these ticks aren't shown, hence
    // catchUp().
    for (int i = 0; i < kTicksPerFrame && m_fight->phase() < FightPhase::Finish; ++i) {
        m_fight->tick();
    }
    if (m_fight->phase() >= FightPhase::Finish) {
        m_show->catchUp();
    }
    m_view->tick();
}

void FightScene::fadeMusic() {
    constexpr int kTicks = 60;
    constexpr float kQuiet = 0.3f;
    // Goes evenly from loud to quiet: halfway at tick 30, all the way at 60, and left alone after
    // that.
    if (m_ticksAfterVerdict <= kTicks) {
        const float share = static_cast<float>(m_ticksAfterVerdict) / static_cast<float>(kTicks);
        constexpr float kLoud = SoundManager::STANDARD_VOLUME;
        SoundManager::setVolumeBGM(kLoud + (kQuiet - kLoud) * share);
    }
}

bool FightScene::leaveIfOver() {
    constexpr int kLastTicks = 60;
    if (m_fight->phase() != FightPhase::Ended) {
        return false;
    }
    // The count goes up further down in this same call, so the result is told only once.
    if (m_ticksAfterEnd == 0) {
        m_order.decided(m_fight->result(), m_wasSkipped);
    }
    // The film of the end is seen to its own.
    if (m_ticksAfterEnd++ < kLastTicks || m_show->holds()) {
        return false;
    }
    unscheduleUpdate();
    topScene(m_order.next());
    return true;
}

}  // namespace arenafight
