/*
 * Reports a finished fight to the server and shows what came of it, up to the choice of the next
 * scene. The plates appear only after the report has succeeded and the leaders' pictures are
 * loaded; a failed report leaves by a way of its own. The show is a row of steps that count
 * points, celebrate and wait for a tap. The tap then leads through lessons, rewards and the way
 * out, each starting the next when it is done. All of them read the outcome that the report has
 * stored, and the frame counters are shared between the plates.
 */
#include "scenes/arena/FightResultScene.h"

#include <functional>
#include <memory>
#include <utility>

#include "data/arena/ArenaLessons.h"
#include "data/user/BoxRules.h"
#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "engine/MenuItem.h"
#include "engine/Sprite.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/ArenaRewards.h"
#include "scenes/arena/MatchKind.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/arena/ResultPlate.h"
#include "scenes/arena/ScorePanel.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/zurovez_eraro_battle_result.h"
#include "text/zurovez_eraro_tutorial_2.h"
#include "text/zurovez_eraro_tutorial_8.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/zurovez_eraro_battle_result.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/LessonTargets.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_battle_result;
using engine::Node;

namespace {

constexpr float kFightCenter = 160;
constexpr int kForEver = 0;

// The x is the same for each film and suits children of the base layer; a film put into another
// node must be moved afterwards, as addWinsInARow does.
RZSSPlayer* addPlayer(Node* parent, const std::string& file, float y, int loop = 1, int order = 0) {
    RZSSPlayer* const player = UtilityForLayout::safeCreateForSSPlayer(file);
    player->setLoop(loop);
    player->setPosition({kFightCenter, y});
    parent->addChild(player, order);
    return player;
}

}  // namespace

void FightResultScene::initAppearance() {
    setBackground(m_fight.getType() == FightType::Event ? "assault_rumble_result_bg.png"
                                                        : BG.getFilename());
    startFade();
    report();
}

// This method is also what readNewsFirst gets to go on with, so it may run again and must be able
// to start from the top with the same m_fight.
void FightResultScene::report() {
    askServer(
        this,
        [this](RZHttpAgent& agent, FightOutcome::Callback done) {
            FightOutcome::report(m_fight, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, FightOutcome outcome) {
            // When readNewsFirst returns false, it has not taken the failure over and the scene
            // has to find a way out itself. In both cases the part below must not run.
            if (result != ASYNC_RESULT_SUCCESS) {
                if (!readNewsFirst(*this, result, {this, &FightResultScene::report})) {
                    leaveUnreported(outcome);
                }
                return;
            }
            // Stored before the loop, because the loop takes its sides from m_outcome and show
            // reads it when the loading is done, long after the parameter is gone.
            m_outcome = std::move(outcome);
            std::vector<int64_t> ids;
            for (const FightOutcome::Side* const side : {&m_outcome.own, &m_outcome.other}) {
                // Only the first member of each side is loaded. A side without members, or whose
                // first has the id 0, is passed over, so the list may hold two ids, one or none.
                if (!side->members.empty() && side->members.front().characterId != 0) {
                    ids.push_back(side->members.front().characterId);
                }
            }
            loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids,
                          {this, &FightResultScene::show});
        });
}

// A report that is still kept waits for the next start; maintenance leaves it to the settlement.
void FightResultScene::leaveUnreported(const FightOutcome& outcome) {
    // Kept on, it would open the arena for ever. The home then shows what the server has counted.
    if (outcome.isUnreadable && m_isRepeated) {
        ArenaFightRecord::clear();
        topScene(MatchKind::of(m_fight.getType()).createHome());
        return;
    }
    if (!outcome.isRefused) {
        // The event's home would begin with a report that is still kept, and lead here again.
        topScene(m_fight.getType() == FightType::Event && !ArenaFightRecord::load()
                     ? MatchKind::of(FightType::Event).createHome()
                     : ScreenEntries::worldMap.create());
        return;
    }
    // Of the failures handled here, only a refusal is told to the player. The next scene is made
    // when the notice closes; a kind whose home is the arena goes to the world map instead of its
    // own next scene.
    popups().showNotice(rzresource::common::UNEXPECTED_ERROR.get(), [this] {
        const MatchKind& kind = MatchKind::of(m_fight.getType());
        topScene(kind.home == WayOut::Arena ? ScreenEntries::worldMap.create() : kind.createNext());
    });
}

// ---- the screen ----

void FightResultScene::show() {
    constexpr int kSlideFrames = 21;
    constexpr int kShakeFrames = 8;
    constexpr float kEventPrompt = 7;
    const bool isEvent = isAgainst(FightType::Event);
    addLogo();
    m_other = ResultPlate::create(m_outcome, ResultPlate::Side::Other);
    m_own = ResultPlate::create(m_outcome, ResultPlate::Side::Own);
    getBaseLayer()->addChild(m_other);
    getBaseLayer()->addChild(m_own);
    UIAnimation::slidIn(m_other, UIAnimation::kLocationRight);
    UIAnimation::slidIn(m_own, UIAnimation::kLocationLeft);
    // The event gets the same music as a win, even after a defeat.
    playMusic(m_outcome.isWon || isEvent);

    // From here on the steps are only lined up, and begin at the end sets them going. Their order
    // is the order of these lines, so moving a line moves its part of the show.
    waitFrames(kSlideFrames);
    if (!isEvent) {
        shake();
        waitFrames(kShakeFrames);
    }
    if (isAgainst(FightType::Rival)) {
        countWins();
    } else if (isEvent) {
        awaitScore();
    }
    // In the event celebrate creates the score panel, so m_score has to be read when the step is
    // checked, not when it is added. The step then lasts until the panel has counted to its end.
    // In other fights the pointer is null and the step is over at once.
    m_steps.add({.begin = [this] { celebrate(); },
                 .isOver = [this](bool) { return !m_score || m_score->isCounted(); }});
    m_steps.add({.begin = [this] {
        if (m_score) {
            m_score->celebrateRecord();
        }
        if (isAgainst(FightType::Event)) {
            addPrompt("assault_rumble_result_btn_touch.png", kEventPrompt)
                ->setAnchorPoint({0.5f, 0});
        } else {
            addPrompt(TOUCH.getFilename(), TOUCH.getPoint().y);
        }
    }});
    waitFrames(isEvent ? 48 : 24);
    // Ranks change while a tap leads on already.
    if (isEvent) {
        // In the event they change much earlier, while the score is still counted.
        constexpr float kPause = 3 + kSlideFrames / 60.0f;
        // Three seconds and the 21 frames of the slide, at 60 a second, make 3.35 seconds. This
        // time runs from show and not from a step, so slow counting does not hold it back.
        after(this, kPause, [this] { m_countsRanks = true; });
    } else {
        m_steps.add({.begin = [this] { m_countsRanks = true; }});
    }
    awaitTap([this] { teach(); });
    begin();
}

void FightResultScene::update(float dt) {
    MatchResultScene::update(dt);
    // Both plates get the same frame number, which grows only after the second call, so their
    // ranks change in step. The flag is raised only after show has made the plates, so both
    // pointers are set here.
    if (m_countsRanks) {
        m_own->countRank(m_rankFrame);
        m_other->countRank(m_rankFrame++);
    }
}

// Nothing moves when nothing was gained.
void FightResultScene::countWins() {
    // The bonus is taken as a part of pointsAdded, and the gain is counted only if something else
    // is in it: 30 points with a bonus of 10 are counted, 10 points with a bonus of 10 are not.
    // The bonus matters here from one win on, though its panel needs two.
    const int bonus = m_outcome.winsInARow >= 1 ? m_outcome.bonusForWinsInARow : 0;
    if (m_outcome.pointsAdded != bonus) {
        count(&ResultPlate::countGain);
    }
    // Tickets alone, with 0 points, still go on to the total.
    if (m_outcome.pointsAdded == 0 && m_outcome.ticketsAdded == 0) {
        return;
    }
    // The panel has to be open while the bonus is counted: it gets 40 frames to appear, and its
    // folding is lined up only after countBonus.
    if (hasRow()) {
        m_steps.add({.begin = [this] { addWinsInARow(); }});
        waitFrames(40);
        count(&ResultPlate::countBonus);
        m_steps.add({.begin = [this] { foldWinsInARow(); }});
    }
    count(&ResultPlate::countTotal);
}

// The score comes at a mark of its film.
void FightResultScene::awaitScore() {
    constexpr float kHeight = 240;
    // The film is created only when the step begins, but the check is a closure of its own. This
    // shared holder lets the check reach a player that does not exist yet when both are made.
    const auto film = std::make_shared<engine::Ref<RZSSPlayer>>();
    m_steps.add({.begin =
                     [this, film] {
                         addPlayer(getBaseLayer(), "assault_rumble_result_score_base.ssd", kHeight,
                                   1, 2);
                         *film = addPlayer(getBaseLayer(), "assault_rumble_result_score_effect.ssd",
                                           kHeight, 1, 2);
                     },
                 .isOver =
                     [film](bool) {
                         // With the mark at frame 40 the step ends there, and celebrate brings the
                         // score while the film is still running. If the number is negative, the
                         // end of the film serves instead, so the steps still go on.
                         const int mark = (*film)->getFrameNoOfTag("count_score");
                         return (*film)->isEndOfAnimation() ||
                                (mark >= 0 && (*film)->getCurrentFrame() >= mark);
                     }});
}

// The event shows its score after a win and a defeat alike; a win only adds the looping film, at
// order -1 behind the rest. Elsewhere the winner's plate celebrates, which after a defeat is the
// other one.
void FightResultScene::celebrate() {
    constexpr float kScore = 240;
    constexpr float kOwn = 90;
    if (isAgainst(FightType::Event)) {
        if (m_outcome.isWon) {
            addPlayer(getBaseLayer(), "assault_rumble_result_effect_back.ssd", kScore, kForEver,
                      -1);
        }
        addPlayer(getBaseLayer(), "assault_rumble_result_effect_user.ssd", kOwn, 1, 1);
        addScore();
        return;
    }
    (m_outcome.isWon ? m_own : m_other)->celebrate();
    if (m_outcome.isWon) {
        addPlayer(getBaseLayer(), "zurovez_eraro_result_logo_win_eff.ssd", logoHeight(), 1, 1);
    }
}

// The logo, the film behind it and the effect of a win all take their height from here, so they
// stay together when fights against the computer lower them by 28.
float FightResultScene::logoHeight() const {
    constexpr float kLower = 28;
    return (m_outcome.isWon ? LOGO_WIN : LOGO_LOSE).getPoint().y -
           (isAgainst(FightType::Computer) ? kLower : 0);
}

void FightResultScene::addLogo() {
    // In the event the score stands where others have the logo.
    const bool isEvent = isAgainst(FightType::Event);
    addPlayer(getBaseLayer(), isEvent ? "assault_rumble_result_title.ssd" : TITLE.getFilename(),
              TITLE.getPoint().y);
    if (isEvent) {
        return;
    }
    if (m_outcome.isWon) {
        addPlayer(getBaseLayer(), "zurovez_eraro_result_logo_win_back.ssd", logoHeight(), kForEver);
    }
    // Order 1 keeps the logo in front of the looping film, which is added at order 0.
    addPlayer(getBaseLayer(), (m_outcome.isWon ? LOGO_WIN : LOGO_LOSE).getFilename(), logoHeight(),
              1, 1);
}

// Only a won fight against a rival counts, and only from the second win on: with winsInARow at 1
// there is no panel.
bool FightResultScene::hasRow() const {
    constexpr int kRow = 2;
    return isAgainst(FightType::Rival) && m_outcome.isWon && m_outcome.winsInARow >= kRow;
}

void FightResultScene::addWinsInARow() {
    constexpr float kAbove = 100;
    constexpr engine::Point kLeft{34, 0};
    m_bonus = UtilityForLayout::safeCreateForCCSprite("pa_battle_result_frame_bonus.png");
    m_bonus->setPosition({kFightCenter, TOUCH.getPoint().y + kAbove});
    getBaseLayer()->addChild(m_bonus, 2);
    const engine::Point middle = engine::Rect({}, m_bonus->getContentSize()).center();
    RZLabelAtlas* const count =
        RZLabelAtlas::create(std::to_string(m_outcome.winsInARow),
                             RZLabelAtlas::FONT_TYPE_ZUROVEZ_ERARO_RESULT_BONUS_NUM);
    // The right end stands 34 to the left of the panel's middle, so a number with more digits
    // grows to the left.
    count->setAnchorPoint({1, 0.5f});
    count->setPosition(middle - kLeft);
    m_bonus->addChild(count);
    // The parent is the panel here, so the x that addPlayer sets for the base layer would be
    // wrong; the film is moved to the panel's middle.
    addPlayer(m_bonus, "zurovez_eraro_result_effect_winbonus_eff.ssd", middle.y)
        ->setPosition(middle);
    UIAnimation::showPopup(m_bonus);
}

void FightResultScene::foldWinsInARow() {
    constexpr float kDuration = 0.5f;
    // Only the height goes to 0, so the panel folds flat. The member is cleared before the
    // removal, so that it does not keep pointing to a panel that is gone.
    m_bonus->runAction(engine::Sequence::create(
        {engine::ScaleTo::create(kDuration, 1, 0),
         engine::Call::create([this] { std::exchange(m_bonus, nullptr)->removeFromParent(); })}));
}

void FightResultScene::addScore() {
    m_score = ScorePanel::create(m_outcome.score);
    getBaseLayer()->addChild(m_score, 2);
}

// ---- steps ----

void FightResultScene::count(Count what) {
    // The check also does the work: each call passes the next frame, 0, 1, 2 and so on, to the
    // player's plate, until its method returns false. All counts share m_frame, so it must be set
    // back as each begins, and two counts must not run at once.
    m_steps.add({.begin = [this] { m_frame = 0; },
                 .isOver = [this, what](bool) { return !std::invoke(what, *m_own, m_frame++); }});
}

// ---- what he has won, and where he goes ----

void FightResultScene::teach() {
    namespace first = rzresource::zurovez_eraro_tutorial_2;
    namespace rival = rzresource::zurovez_eraro_tutorial_8;
    // Each branch has to end in this call, directly or after its lesson, or the player would get
    // neither his rewards nor a way out.
    const auto go = [this] { tellRewards(); };
    if (m_fight.isWithLentCrew() && m_outcome.isWon) {
        Lesson::show(*this, {{.words = {first::BATTLE_RESULT_1_1}}}, go);
    } else if (isAgainst(FightType::Rival) &&
               ArenaLessons::getInstance().get(ArenaLessons::Course::Arena) ==
                   ArenaLessons::Step::RivalResult) {
        // Only the first two pages depend on the result; the other three are the same after a win
        // and a defeat.
        const bool isWon = m_outcome.isWon;
        Lesson::show(*this,
                     {{.words = {isWon ? rival::BATTLE_RESULT_1_WIN : rival::BATTLE_RESULT_1_LOSE}},
                      {.words = {isWon ? rival::BATTLE_RESULT_2_WIN : rival::BATTLE_RESULT_2_LOSE}},
                      {.words = {rival::BATTLE_RESULT_3}},
                      {.words = {rival::BATTLE_RESULT_4}},
                      {.words = {rival::BATTLE_RESULT_5}}},
                     go);
    } else {
        go();
    }
}

// Explains the new facility over its popup, whose button ends the lesson.
static void explainFacility(RZNormalScene& screen) {
    using namespace rzresource::zurovez_eraro_tutorial_2;
    std::vector<LessonStep> steps;
    for (const rzresource::TutorialPopupResource* const words :
         {&BATTLE_RESULT_2_1, &BATTLE_RESULT_2_2, &BATTLE_RESULT_2_3, &BATTLE_RESULT_2_4,
          &BATTLE_RESULT_2_5, &BATTLE_RESULT_2_6, &BATTLE_RESULT_2_7}) {
        steps.push_back({.words = {*words}, .mask = nullptr});
    }
    // Only the last page has an arrow and a button; the pages before it are just words.
    steps.back().arrow = LessonArrow(ARROW);
    steps.back().arrow->place.reset();
    // Given as a function, so the popup is looked for when the lesson asks and not while the pages
    // are put together. The answer is null as long as no popup is found.
    steps.back().button = [&screen]() -> Node* {
        const auto* const popup = LessonTargets::findBelow<RewardPopupLayer>(screen);
        return popup ? LessonTargets::findBelow<engine::MenuItem>(*popup) : nullptr;
    };
    Lesson::show(screen, std::move(steps));
}

void FightResultScene::tellRewards() {
    if (isAgainst(FightType::Rival) && !m_outcome.isInPeriod) {
        // Set before the notice, because closing it calls this method again; without this the same
        // notice would come back each time.
        m_outcome.isInPeriod = true;
        popups().showNotice(rzresource::zurovez_eraro_battle_result::OUT_BATTLE_PERIOD,
                            [this] { tellRewards(); });
        return;
    }
    const ArenaRewards::ComputerWin win{.opponent = m_outcome.other.name,
                                        .rewardIds = m_outcome.computerRewardIds,
                                        .opensRivalMatches = m_outcome.isRivalMatchUnlocked,
                                        .opensIsland = m_fight.isWithLentCrew() && m_outcome.isWon};
    // Two rounds follow each other: challenges and gifts first, then the popups for the win, which
    // are built only when the first round is through. The closures hold a copy of win, since this
    // method has returned by then.
    GiftsLayer::tell(*this, ArenaRewards::challenges(m_outcome.challengeRewardIds), m_outcome.gifts,
                     [this, win] {
                         const std::vector<RewardPopupContent> popups =
                             ArenaRewards::win(win, [this] { explainFacility(*this); });
                         GiftsLayer::tell(*this, popups, {}, [this, win] {
                             m_outcome.computerRewardIds = win.rewardIds;
                             goOn();
                         });
                     });
}

void FightResultScene::goOn() {
    const ArenaRewards::ComputerWin win{.rewardIds = m_outcome.computerRewardIds,
                                        .opensRivalMatches = m_outcome.isRivalMatchUnlocked};
    const FightType type = m_fight.getType();
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    RZSceneBase* next = nullptr;
    // The order decides when several cases apply. Trail and event go their own way whatever was
    // won, and rival matches that have just been unlocked lead to the arena's home even if a
    // facility was won too.
    if (type == FightType::Trail || type == FightType::Event) {
        next = MatchKind::of(type).createNext();
    } else if (type == FightType::Rival || m_outcome.isRivalMatchUnlocked) {
        next = new ArenaHomeScene;
    } else if (ArenaRewards::findFacility(win) != 0) {
        next = WaysOut::entry(WayOut::MiningIsland).create();
    }
    // Reached by a fight against the computer that opened nothing new, and also if a branch above
    // gave null. The cast is needed because the two scenes are of different types and the
    // conditional needs a common one.
    if (!next) {
        next = BoxRules::anything.allows(user) ? new OpponentsScene(FightType::Computer, true)
                                               : static_cast<RZSceneBase*>(new ArenaHomeScene);
    }
    topScene(next);
}
