/*
 * Plays a queue of result steps one at a time. Once the pictures are loaded, begin() builds the
 * layers and the panel and fills m_steps; next() then takes a step off the front and play() starts
 * it. A step hands on through the function from ending(), which compares m_turn, so callbacks left
 * over from a skipped step do nothing. Choices made on the way are written into m_context, which
 * finish() hands to ReinforceManager. After the final picture a tap leads to the remaining steps,
 * and leaveFor() replaces the scene.
 */
#include "scenes/growth/ReinforceResultScene.h"

#include <set>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "data/tutorial/TutorialProgress.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/ArenaPointPopup.h"
#include "scenes/growth/GrowthPanel.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceConfirmScene.h"
#include "scenes/growth/RiseFilms.h"
#include "scenes/growth/RisingNumber.h"
#include "scenes/growth/TeamSkillLayer.h"
#include "sound/SoundManager.h"
#include "text/reinforce_result.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/ShownIllust.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/reinforce_result.h"
#include "ui/popup/GrowthGuidePopup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::reinforce_result;
using engine::Node;
using Kind = ResultStep::Kind;
namespace text = rzresource::reinforce_result;

namespace {

// Drawing order in the base layer: films pass over the figure but under the panel, the numbers of
// a level lie over the panel, and a choice lies above the skip button.
enum Depth {
    DEPTH_FIGURE = 9,
    DEPTH_FILM = 10,
    DEPTH_PANEL = 12,
    DEPTH_NUMBERS = 15,
    DEPTH_SIGN = 19,
    DEPTH_SKIP = 20,
    DEPTH_CHOICE = 22
};

constexpr const char* kFigure = "temporary_reinforce_result_status_base_character1.png";

std::string getFigure(const CharacterDataLite& character) {
    return getFigureFile(character.characterId, getShownIllust(character));
}

}  // namespace

void ReinforceResultScene::initAppearance() {
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(BACKGROUND));
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    getCommonMenu()->getFooter().setTouchable(false);
    // Both are set before the loading starts, because begin() and the steps read them. showFinal()
    // may later replace m_result, but m_base stays.
    m_base = m_context->selection.getBaseCharacter();
    m_result = m_context->result.getResultStatus();
    GiftsLayer::holdBack(m_context->bonuses, m_unseen);
    const int id = m_base->getActualCharacterId();
    // begin() runs as the callback of the loading. The layers, the panel and the skip button don't
    // exist before that, so nothing may touch them here.
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, {id},
                  {this, &ReinforceResultScene::begin});
}

// Looks the character up anew at each call, so the answer can change after finish(). It may be
// null, and callers have to provide for that.
ReinforceResultScene::Character ReinforceResultScene::findStored() const {
    return CharacterDataFactory::createHoldCharacter(m_base->userCharacterId);
}

void ReinforceResultScene::begin() {
    // A restored result starts music of its own; otherwise the running music is turned down until
    // leaveFor() sets the usual volume.
    if (m_context->isRestored) {
        SoundManager::fadeOutAndPlayBGM("bgm_02_world.ogg");
    } else {
        SoundManager::setVolumeBGM(GrowthWays::QUIET_MUSIC);
    }
    for (const auto& [node, depth] : {std::pair{&m_figure, DEPTH_FIGURE},
                                      {&m_films, DEPTH_FILM},
                                      {&m_numbers, DEPTH_NUMBERS},
                                      {&m_sign, DEPTH_SIGN}}) {
        *node = Node::create();
        getBaseLayer()->addChild(*node, depth);
    }
    m_panel = GrowthPanel::create(m_base, m_result);
    getBaseLayer()->addChild(m_panel, DEPTH_PANEL);
    RZMenuItemSprite* skip = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(SKIP_BUTTON);
    skip->setCallback([this] {
        SoundManager::playTapSE();
        this->skip();
    });
    m_skip = UtilityForLayout::packageCommonButton(skip, TouchPriority::LIST);
    m_skip->setVisible(false);
    getBaseLayer()->addChild(m_skip, DEPTH_SKIP);
    startFade(DEPTH_CHOICE);
    m_isBackKeyEnabled = true;
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    scheduleUpdate();

    const Character stored = findStored();
    m_steps =
        getResultSteps(*m_context, stored ? *stored : *m_result, TutorialProgress::isInTutorial());
    // Comes last, as the first step may use the layers, the panel and the queue at once.
    next();
}

// ---- one step after the other -------------------------------------------------------------------

void ReinforceResultScene::next() {
    // The new number puts callbacks from the step before out of date, and a goal of -1 keeps
    // update() from going on with a gauge that was skipped halfway.
    ++m_turn;
    m_gaugeGoal = -1;
    m_isWaitingForTap = false;
    // The sound loops, so it has to be stopped here whether the gauge got full or was skipped. The
    // exchange leaves -1, so it isn't stopped twice.
    if (m_gaugeSound >= 0) {
        SoundManager::stopSE(std::exchange(m_gaugeSound, -1));
    }
    // The character's final picture stays in sight until the end.
    if (m_steps.empty() || m_steps.front().kind <= Kind::Final) {
        // m_figure, m_numbers and m_sign are left alone here, so what lies in them can outlast the
        // step.
        m_films->removeAllChildren();
    }
    if (!m_steps.empty()) {
        // Copied, not referenced: pop_front() destroys the front element, and play() still needs
        // the step.
        const ResultStep step = m_steps.front();
        m_steps.pop_front();
        play(step);
    }
}

ReinforceResultScene::Ended ReinforceResultScene::ending() {
    // Made in turn 5, it calls next(), which raises m_turn to 6; a second call compares 5 with 6
    // and does nothing. It must therefore be made while its own step is running.
    return [this, turn = m_turn] {
        if (turn == m_turn) {
            next();
        }
    };
}

void ReinforceResultScene::offerSkip() {
    m_skip->setVisible(true);
}

void ReinforceResultScene::skip() {
    m_skip->setVisible(false);
    if (m_choose) {
        // The choice itself can't be left out, only the film before it.
        m_films->removeAllChildren();
        // m_choose is emptied before the choice opens, so the end of the film, should it still be
        // reported, finds nothing to open a second time. The turn stays the same, as the step
        // isn't over.
        std::exchange(m_choose, {})();
        return;
    }
    // next() doesn't clear m_numbers, so numbers that are still rising are removed here.
    m_numbers->removeAllChildren();
    skipToChoice(m_steps);
    m_panel->show(m_result);
    m_panel->setGauge(m_result->getNowExpRateFromNowLevelStart());
    m_panel->endGain();
    next();
}

// Unless it leaves the scene, a step must get to next() by itself: through ending(), the tap after
// the final picture or the server's answer. A new kind without such a way would stop the queue.
void ReinforceResultScene::play(const ResultStep& step) {
    switch (step.kind) {
    case Kind::Materials: playMaterials(); break;
    case Kind::Success: playSuccess(); break;
    case Kind::LevelLimitBreak:
    case Kind::PencilPrice:
    case Kind::PotentialSkill:
    case Kind::SupportSkill:
    case Kind::Luck: playRise(step); break;
    case Kind::LimitBreakDetails: showLimitBreakDetails(step); break;
    case Kind::Levels: playLevels(step); break;
    case Kind::SameCharacter:
        playFilm("reinforce_2nd_09_same_bonus.ssd", withFigure(kFigure));
        break;
    case Kind::Skill: playSkillLevel(step); break;
    case Kind::NewSupportSkill: playFilm("learning_support_skill_text_anim.ssd"); break;
    case Kind::Plus: playPlus(step); break;
    case Kind::ChooseTeamSkills: chooseTeamSkills(); break;
    case Kind::DivideArenaPoints: divideArenaPoints(); break;
    case Kind::Finish: finish(); break;
    case Kind::Final: showFinal(); break;
    case Kind::Gifts: showGifts(); break;
    case Kind::Guide: showGuide(step.guide); break;
    case Kind::Leave: leave(); break;
    }
}

// ---- films --------------------------------------------------------------------------------------

RZSSPlayer* ReinforceResultScene::addFilm(const std::string& file,
                                          const RZSSTextureChangeData& changes, Node* parent) {
    RZSSPlayer* film = RZSSPlayer::create(file, 1, changes);
    if (film) {
        film->setPosition(UtilityForKorvel::getGameWindowCenter());
        (parent ? parent : m_films)->addChild(film);
    }
    return film;
}

void ReinforceResultScene::playFilm(const std::string& file, const RZSSTextureChangeData& changes) {
    // ending() is evaluated now, while the step is current. When the film ends, a skip may already
    // have raised m_turn.
    playToEnd(addFilm(file, changes), [end = ending()](Node*) { end(); });
}

RZSSTextureChangeData ReinforceResultScene::withFigure(const char* dummy) const {
    return {{dummy, getFigure(*m_base)}};
}

// All materials come at once, the first four on ways of their own.
void ReinforceResultScene::playMaterials() {
    std::vector<std::string> icons;
    std::set<uint64_t> seen;  // several may be out of one stack
    for (const auto& entry : m_context->selection.getEntries()) {
        // insert() tells whether the id is new, so three entries out of one stack make one icon
        // and one film.
        if (seen.insert(entry.material->userCharacterId).second) {
            icons.push_back(RZCharacterIconSprite::getFileAsChosen(*entry.material));
        }
    }
    const PlusValues& used = m_context->result.usedPlus;
    for (const auto& [count, item] :
         {std::pair{used.stamina, 9001}, {used.attack, 9002}, {used.healing, 9003}}) {
        if (count > 0) {
            icons.push_back(UtilityForCharacter::getCharacterIconFilename(item));
        }
    }
    RZSSPlayer* last = nullptr;
    for (size_t i = 0; i < icons.size(); ++i) {
        // Indexes 0 to 3 give ways 1 to 4; index 4 and those after it share way 5. Way 1 has no
        // number in the name of its placeholder, while way 5 replaces the one ending in
        // "icon5.png".
        const int way = static_cast<int>(std::min<size_t>(i, 4)) + 1;
        RZSSTextureChangeData changes = withFigure(kFigure);
        const std::string number = way == 1 ? "" : std::to_string(way);
        changes.emplace_back("reinforce_confirm_material_characteres_icon" + number + ".png",
                             icons[i]);
        if (RZSSPlayer* film = addFilm(
                formatText("reinforce_1st_material_coming_%02d_No%d.ssd", way, way), changes)) {
            last = film;
        }
    }
    // The films start together, and the step ends with the one that was added last.
    playToEnd(last, [end = ending()](Node*) { end(); });
}

void ReinforceResultScene::playSuccess() {
    offerSkip();
    // Goes into m_figure, because next() would clear it from m_films with this step. It has to
    // stay until showFinal() removes it.
    addFilm("reinforce_2nd_01_charcter_effect.ssd", withFigure(kFigure), m_figure);
    const bool isGreat = m_context->result.isGreatSuccess();
    RZSSPlayer* film = addFilm(isGreat ? "reinforce_2nd_02_great_success.ssd"
                                       : "reinforce_2nd_02_normal_success.ssd");
    if (isGreat) {
        addFilm("reinforce_2nd_03_exp_x15.ssd", {}, m_sign);
        const std::string voice = CharacterVoices(*m_base).getGreatSuccessVoice();
        const auto speak = [voice](Node*) {
            SoundManager::playVOICE(voice.empty() ? "korvel_voice_r04.ogg" : voice);
        };
        constexpr const char* kVoice = "charavoice";
        // A negative frame number means that the film lacks the tag. Then, or without a film, no
        // callback would come, so the voice is played at once.
        if (film && film->getFrameNoOfTag(kVoice) >= 0) {
            film->setCallbackWithTag(kVoice, speak);
        } else {
            speak(nullptr);
        }
    }
    playToEnd(film, [end = ending()](Node*) { end(); });
}

void ReinforceResultScene::playLevels(const ResultStep& step) {
    const CharacterDataLite& from = *step.from;
    const CharacterDataLite& to = *step.state;
    // Without a new level just the gauge moves, from where it stands, with no fanfare and no
    // numbers.
    if (to.level <= from.level) {
        fillGauge(step);
        return;
    }
    SoundManager::playSE("se_fanfare_charracter_up.ogg");
    RZSSPlayer* const words = addFilm("reinforce_2nd_04_levelup.ssd", withFigure(kFigure));
    // A figure that didn't change gets no number, as addNumber() returns null for 0. The others
    // remove themselves, because next() doesn't clear m_numbers.
    for (const auto& [figure, change] :
         {std::pair{RisingFigure::Health, to.health - from.health},
          {RisingFigure::Attack, to.attackDamage - from.attackDamage},
          {RisingFigure::Restoration, to.restoration - from.restoration}}) {
        if (RZSSPlayer* const number = addNumber(figure, change, m_numbers)) {
            playToEnd(number, [number](Node*) { number->removeFromParent(); });
        }
    }
    // Several levels are shown in one go: from level 10 to 13 there is one number for 3, and the
    // gauge then fills once.
    RZSSPlayer* const level = addNumber(RisingFigure::Level, to.level - from.level, m_numbers);
    // Tests the turn itself, since it writes to the panel before ending() comes into play. After a
    // skip it would put the figures of this step over the final ones.
    const auto rise = [this, step, turn = m_turn](Node*) {
        if (turn == m_turn) {
            m_panel->show(step.state);
            m_panel->setGauge(0);
            fillGauge(step);
        }
    };
    playToMark(level ? level : words, "lvup_end", rise, AtEnd::Goes);
}

RZSSPlayer* ReinforceResultScene::addNumber(RisingFigure figure, int change, Node* parent) {
    RZSSPlayer* const number = change == 0 ? nullptr : createRisingNumber(figure, change);
    if (number) {
        UtilityForKorvel::addChildAt(parent ? parent : m_films, number,
                                     UtilityForKorvel::getGameWindowCenter());
    }
    return number;
}

void ReinforceResultScene::playSkillLevel(const ResultStep& step) {
    // Two films in a row, the words and then the number; the panel changes when the number ends.
    // Both callbacks test the turn, as each changes the scene before end() makes its own test.
    playToEnd(addFilm("reinforce_2nd_07_skill_levelup.ssd", withFigure(kFigure)),
              [this, state = step.state, turn = m_turn](Node*) {
                  if (turn == m_turn) {
                      playToEnd(addNumber(RisingFigure::SkillLevel, 1),
                                [this, state, turn, end = ending()](Node*) {
                                    if (turn == m_turn) {
                                        m_panel->show(state);
                                        end();
                                    }
                                });
                  }
              });
}

void ReinforceResultScene::playPlus(const ResultStep& step) {
    // Skipping the step replaces the panel's figures, and with them goes what follows here.
    m_panel->turnToPlus([this, step] {
        const CharacterDataLite& from = *step.from;
        const CharacterDataLite& to = *step.state;
        addNumber(RisingFigure::HealthPlus, to.healthPlus - from.healthPlus);
        addNumber(RisingFigure::AttackPlus, to.attackDamagePlus - from.attackDamagePlus);
        addNumber(RisingFigure::RestorationPlus, to.restorationPlus - from.restorationPlus);
        // The four numbers play side by side, but it is the end of the total that changes the
        // panel and ends the step.
        playToEnd(addNumber(RisingFigure::TotalPlus, to.getTotalPlus() - from.getTotalPlus()),
                  [this, state = step.state, turn = m_turn, end = ending()](Node*) {
                      if (turn == m_turn) {
                          m_panel->show(state, GrowthPanel::Figures::Plus);
                          end();
                      }
                  });
    });
}

void ReinforceResultScene::fillGauge(const ResultStep& step) {
    m_gaugeGoal = step.state->getNowExpRateFromNowLevelStart();
    m_gaugeFull = ending();
    // At the maximum level the gauge jumps to its goal without a sound. The next update() finds it
    // there and ends the step.
    if (step.state->level >= m_base->maxLevel) {
        m_panel->setGauge(m_gaugeGoal);
    } else {
        m_gaugeSound = SoundManager::playLoopSE("se_system_gauge.ogg");
    }
}

void ReinforceResultScene::update(float) {
    if (m_gaugeGoal < 0) {
        return;
    }
    // The amount for each call, whatever time has passed. From 0 to a goal of 35 the calls set 10,
    // 20, 30 and 35, and the fifth ends the step.
    constexpr float kStep = 10;
    const float now = m_panel->getGauge();
    if (now < m_gaugeGoal) {
        m_panel->setGauge(std::min(now + kStep, m_gaugeGoal));
    } else {
        // Both members are reset before the call. It leads to next(), where a following step may
        // set them again in fillGauge(); a reset afterwards would wipe that out.
        m_gaugeGoal = -1;
        std::exchange(m_gaugeFull, {})();
    }
}

// There are three ways to play. If the text's film lacks the mark, the numbers follow after it and
// the last one ends the step. With the mark and a lastMark, the text pauses at the mark until the
// last number hands back, then plays on. With the mark alone, text and numbers run side by side.
// In these two cases the end of the text ends the step.
void ReinforceResultScene::playRise(const ResultStep& step) {
    RiseFilms rise = RiseFilms::of(step);
    RZSSPlayer* const text = addFilm(rise.text, withFigure("character_c1_dummy.png"));
    const Ended end = ending();
    const bool hasMark = text && text->getFrameNoOfTag(rise.mark) >= 0;
    if (!hasMark) {
        rise.lastMark = nullptr;  // the step ends after all of the numbers
    }
    const auto showNumbers = [this, rise, step](const Ended& ended) {
        if (step.state) {
            m_panel->show(step.state);
        }
        playNumber(rise, 0, ended);
    };
    if (!hasMark) {
        playToEnd(text, [showNumbers, end, this, turn = m_turn](Node*) {
            if (turn == m_turn) {
                showNumbers(end);
            }
        });
        return;
    }
    text->setCallbackWithTag(rise.mark,
                             [showNumbers, text, waits = rise.lastMark != nullptr](Node*) {
                                 if (waits) {
                                     text->pause();
                                     showNumbers([text] { text->play(); });
                                 } else {
                                     showNumbers({});
                                 }
                             });
    playToEnd(text, [end](Node*) { end(); });
}

// One after the other. The text goes with them when the step is skipped.
void ReinforceResultScene::playNumber(const RiseFilms& rise, size_t index, const Ended& ended) {
    // This also covers a rise without numbers: ended runs at once, so a paused text goes on.
    if (index >= rise.numbers.size()) {
        if (ended) {
            ended();
        }
        return;
    }
    RZSSPlayer* const number = addFilm(rise.number, rise.numbers[index]);
    const bool isLast = index + 1 == rise.numbers.size();
    // A last number with this mark hands on there, while its film still runs. The return keeps
    // ended from being called again at the end of the film.
    if (isLast && ended && number && rise.lastMark && number->getFrameNoOfTag(rise.lastMark) >= 0) {
        number->setCallbackWithTag(rise.lastMark, [ended](Node*) { ended(); });
        return;
    }
    // With two numbers, index 0 plays to its end and is hidden, index 1 stays in sight, and the
    // call with index 2 runs ended.
    playToEnd(number, [this, rise, index, ended, isLast](Node* film) {
        if (film && !isLast) {
            film->setVisible(false);
        }
        playNumber(rise, index + 1, ended);
    });
}

void ReinforceResultScene::showLimitBreakDetails(const ResultStep& step) {
    const auto close = popups().closing(ending());
    popups().show(SkillPopups::createLevelLimitBreakDetailPopup(*step.state, close,
                                                                ScreenPopups::BUTTON_PRIORITY),
                  close);
}

// ---- choices ------------------------------------------------------------------------------------

void ReinforceResultScene::playToChoice(const char* file, Ended choose) {
    // Kept in a member so that skip() can open the choice early. Whichever comes first, the end of
    // the film or the button, takes it out.
    m_choose = std::move(choose);
    offerSkip();
    playToEnd(addFilm(file, withFigure(kFigure)), [this](Node*) {
        if (m_choose) {
            m_skip->setVisible(false);
            std::exchange(m_choose, {})();
        }
    });
}

void ReinforceResultScene::chooseTeamSkills() {
    m_panel->show(m_result);
    // ending() is called when the layer opens. Skipping the film leaves m_turn alone, so the
    // function is valid for this step either way.
    const auto choose = [this] {
        getBaseLayer()->addChild(
            TeamSkillLayer::create(*this, *m_context,
                                   [this, end = ending()](const std::vector<TeamSkill>& chosen) {
                                       m_context->chosenTeamSkills = chosen;
                                       end();
                                   }),
            DEPTH_CHOICE);
    };
    // At most five pairs: with 7 team skills the numbers run from 1 to 5 and up to ten films
    // start, the first being "reinforce_ability_occur_char_01_no1.ssd".
    const int most = static_cast<int>(std::min<size_t>(m_context->result.teamSkills.size(), 5));
    for (int number = 1; number <= most; ++number) {
        // These films lie over that of the character, the balls on top.
        for (const auto& [part, depth] : {std::pair{"char", 1}, {"ball", 2}}) {
            if (RZSSPlayer* const film = addFilm(
                    formatText("reinforce_ability_occur_%s_%02d_no%d.ssd", part, number, number),
                    withFigure(kFigure))) {
                film->setZOrder(depth);
                playToEnd(film, [film](Node*) { film->removeFromParent(); });
            }
        }
    }
    playToChoice("reinforce_3rd_01_ability_liberation_character.ssd", choose);
}

void ReinforceResultScene::divideArenaPoints() {
    m_panel->show(m_result);
    const auto choose = [this] {
        const Character stored = findStored();
        getBaseLayer()->addChild(
            ArenaPointPopup::create(
                *this, stored ? stored : m_result, m_context->result.dividableZurovezEraroPoint,
                [this, end = ending()](const std::array<int, 3>& points) {
                    m_context->dividedZurovezEraroPoints = {points[0], points[1], points[2]};
                    end();
                }),
            DEPTH_CHOICE);
    };
    playToChoice("zurovez_eraro_reinforce_pt_get.ssd", choose);
}

void ReinforceResultScene::finish() {
    askServer(
        this,
        [this](RZHttpAgent& agent, AsyncCallback done) {
            ReinforceManager::reinforceFinish(m_context, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) { finished(result); });
}

// The server may not have the choice any more; then the character is shown as he is.
void ReinforceResultScene::finished(ASYNC_RESULT result) {
    // Leaves when the call failed and there is also nobody stored to show. A failure with a stored
    // character goes on like a success.
    if (result != ASYNC_RESULT_SUCCESS && !findStored()) {
        leaveFor(new ReinforceBaseSelectScene());
        return;
    }
    next();
}

// ---- the end ------------------------------------------------------------------------------------

void ReinforceResultScene::showFinal() {
    setSceneTitleWithBackButton(text::SCENE_TITLE, true);
    m_skip->setVisible(false);
    // A result that the player sees needn't be shown again at the next start.
    if (!m_context->isUndecided()) {
        ReinforceManager::clearBackup();
    }
    // The stored character takes precedence, so that the panel, the picture and the signs below
    // are drawn from the same data.
    if (const Character stored = findStored()) {
        m_result = stored;
    }
    m_panel->show(m_result, m_context->result.plusCharacter ? GrowthPanel::Figures::PlusFirst
                                                            : GrowthPanel::Figures::InTurn);
    m_panel->setGauge(m_result->getNowExpRateFromNowLevelStart());
    m_panel->showSlots(m_result, m_context->selection.getFinalForm(),
                       m_context->result.isGreatSuccess());
    // The looping film takes the place of the figure. It goes into m_films, which next() has just
    // cleared for this step and leaves alone for later kinds.
    m_figure->removeAllChildren();
    RZSSPlayer* loop =
        RZSSPlayer::create("reinforce_2nd_08_loop.ssd", 0, {{kFigure, getFigure(*m_result)}});
    if (loop) {
        loop->setPosition(UtilityForKorvel::getGameWindowCenter());
        m_films->addChild(loop);
    }
    const std::pair<Node*, float> signs[] = {
        {UtilityForCharacter::createLevelLimitBreakInfo(*m_result), 15},
        {UtilityForCharacter::createLuckInfo(*m_result), 70}};
    for (const auto& [sign, x] : signs) {
        if (sign) {
            UtilityForKorvel::addChildAt(m_films, sign, {x, 140}, {0, 0.5f});
        }
    }
    // Until this is set, taps and the back button do nothing. next() takes it back, so one tap
    // moves on by one step.
    m_isWaitingForTap = true;
}

void ReinforceResultScene::ccTouchEnded(engine::Touch*) {
    if (m_isWaitingForTap) {
        SoundManager::playTapSE();
        next();
    }
}

void ReinforceResultScene::backButtonPressed() {
    ccTouchEnded(nullptr);
}

void ReinforceResultScene::showGifts() {
    m_unseen.letGo();
    GiftsLayer::show(*this, m_context->bonuses, ending());
}

void ReinforceResultScene::showGuide(GrowthGuide guide) {
    SoundManager::playSE("se_movie_chara_open.ogg");
    // Without a new context there is nothing to open the other scene with, so leave() chooses
    // where to go.
    const auto go = [this, guide] {
        const Context context = ReinforceManager::reCreateContext(*m_context);
        RZSceneBase* const next =
            context ? GrowthWays::create(guide == GrowthGuide::Evolution ? GrowthWay::Evolution
                                                                         : GrowthWay::LimitBreak,
                                         context)
                    : nullptr;
        next ? leaveFor(next) : leave();
    };
    const auto stay = [this, end = ending()] { popups().close(end); };
    popups().show(
        createGrowthGuidePopup(
            guide, [this, go] { popups().close(go); }, stay, ScreenPopups::BUTTON_PRIORITY),
        stay);
}

void ReinforceResultScene::leave() {
    if (TutorialProgress::isInTutorial()) {
        leaveFor(ScreenEntries::tutorial.create());
        return;
    }
    const Context context = ReinforceManager::reCreateContext(*m_context);
    // The cast gives both branches a common type, which the conditional operator needs, as
    // pointers to two different scene classes don't convert to each other.
    leaveFor(context ? static_cast<RZSceneBase*>(new ReinforceConfirmScene(context))
                     : new ReinforceBaseSelectScene());
}

// The ways out of this scene meet here. Otherwise the backup could bring the result back at the
// next start, and the music would stay quiet.
void ReinforceResultScene::leaveFor(RZSceneBase* scene) {
    ReinforceManager::clearBackup();
    SoundManager::setVolumeBGM(GrowthWays::USUAL_MUSIC);
    replaceScene(scene);
}
