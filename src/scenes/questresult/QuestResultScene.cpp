/*
 * Shows what a won quest has brought, as a queue of steps that play one after the other. The
 * result is first fetched from the server, or restored from the kept copy, then the pictures of
 * new characters are loaded, and build() creates the parts hidden and queues the steps that reveal
 * them. A step has a beginning and a question whether it is over; counting and opening steps put
 * further steps right behind themselves when a level or a new character comes up. The texts and
 * numbers come from QuestResultParameter, so its result must stay loaded until leave() hands over
 * to the next screen.
 */
#include "scenes/questresult/QuestResultScene.h"

#include <set>

#include "battle/actors/BattleSave.h"
#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/StoredValue.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "engine/AtlasLabel.h"
#include "framework/json/JsonText.h"
#include "net/http/TellServer.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/HelperResultScene.h"
#include "scenes/questresult/ProficiencyResultScene.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/questresult/QuestRewards.h"
#include "scenes/questresult/RankingResultScene.h"
#include "scenes/questresult/ResultDrops.h"
#include "scenes/questresult/ResultPanel.h"
#include "scenes/questresult/WayOn.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/quest_result.h"
#include "text/tutorial.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/questresult.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using namespace QuestResult;
using namespace rzlayout::questresult;
using Step = StepQueue::Step;

namespace {

constexpr engine::Color3 kDimmed{96, 96, 96};
constexpr int kLevelUpFrames = 30;

// The text starts hidden; showText() makes it visible when its turn comes.
RZTextArea* createText(const std::string& text) {
    const engine::Rect area = LABEL_LEVELUP.getRect();
    RZTextArea* label = RZTextArea::createTextAreaAutoResizeHeight(
        text, area.size().width,
        {.pattern = RZTextArea::FONT_PATTERN_16_B, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    label->setPosition(LABEL_LEVELUP.getCenterPoint());
    label->setVisible(false);
    return label;
}

// Counts frames down.
Step wait(int frames) {
    // The count lives in the step itself and goes down with each question. wait(30) answers no 30
    // times and yes at the 31st.
    return {.isOver = [frames](bool) mutable { return frames-- <= 0; }};
}

// The battle whose result nobody could read.
constexpr StoredValue<int64_t> kUnreadBattle("quest_result_unread_battle");

// The server may not have heard of the victory: then the next start offers the battle again, but
// not for ever.
bool mayStayKept() {
    const QuestResultParameter& quest = QuestResultParameter::getInstance();
    const auto battle = static_cast<int64_t>(quest.quest().userQuestId);
    // Only an unreadable reply leaves doubt about what the server knows. In the tutorial, or when
    // this battle was unreadable before, the kept battle may go.
    if (!quest.isUnreadable() || TutorialProgress::isInTutorial() || kUnreadBattle() == battle) {
        return false;
    }
    // Noting the battle makes the next unreadable reply to it answer false. A battle is thus
    // offered again once, and forgotten if its reply can't be read then either.
    kUnreadBattle.set(battle);
    return true;
}

// A drop that is read again counts as new only while the player has the character.
bool isPresented(const DropItem& drop, bool isRestored) {
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(drop.getItemId()));
    return character && character->isNormalCharacter() &&
           (!isRestored ||
            CharacterDataFactory::createHoldLiteCharacter(drop.getUserCharacterId()));
}

}  // namespace

QuestResultScene::~QuestResultScene() {
    // The children go while the members declared in this class still exist. Left to the base
    // class, they would be removed after those members are gone.
    removeAllChildren();
}

// ---- the result ---------------------------------------------------------------------------------

void QuestResultScene::initLogic() {
    QuestResultParameter& quest = QuestResultParameter::getInstance();
    if (quest.isTrialQuest()) {
        DeckManager::getInstance().clearTrialDeck();
    }
    if (m_from == From::Battle) {
        // Drops the reply of an earlier quest. The quest just won stays in place, since the
        // request is built from it.
        quest.clearQuestResultParameter();
        fetchResult();
        return;
    }
    // A result is kept only after the server has finished the quest, so the battle itself needn't
    // be offered again.
    Quest::forgetKeptBattle();
    if (quest.restoreBackup()) {
        SoundManager::stopBGM();
        SoundManager::playBGM("bgm_08_happy.ogg");
        fetchCharacters();
    } else {
        goHome();
    }
}

void QuestResultScene::fetchResult() {
    const auto request = [](RZHttpAgent& agent, auto done) {
        // Whether the server hears of them or not, the result follows.
        tellReadScenarios(agent, [done](RZHttpAgent& same, ASYNC_RESULT) {
            QuestResultParameter::getInstance().loadParameter(same, done);
        });
    };
    askServer(this, request, [this](ASYNC_RESULT answer) { resultLoaded(answer); });
}

void QuestResultScene::tellReadScenarios(RZHttpAgent& agent, AsyncCallback then) {
    const auto& ids = QuestResultParameter::getInstance().quest().scenarioIds;
    // Without scenarios there is no call, and the chain goes on to the result at once.
    if (ids.empty()) {
        then(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    using namespace rizud::alt_json;
    tellServer(agent,
               {.path = "/scenarios/read",
                .body = jsonObject({JsonMember::json("scenario_ids", writeIds(ids))}),
                .errorHandling = HTTPERROR_HANDLING_CALLBACK},
               std::move(then));
}

void QuestResultScene::resultLoaded(ASYNC_RESULT answer) {
    // Also after a failure: the server has closed the quest, or the next login tells of it.
    if (answer == ASYNC_RESULT_SUCCESS || !mayStayKept()) {
        Quest::forgetKeptBattle();
    }
    // In the tutorial a failure leads straight on to the next scene. That is asked before the
    // flags, since an unreadable reply would otherwise bring up a popup there and lead to the
    // title.
    if (answer == ASYNC_RESULT_SUCCESS) {
        fetchCharacters();
    } else if (TutorialProgress::isInTutorial()) {
        replaceScene(createSceneAfterQuest());
    } else if (QuestResultParameter::getInstance().isExpired()) {
        tellFailure(rzresource::quest_result::SKIP_CLEAR_REWARDS,
                    rzresource::quest_result::EXPIRE_CLEAR_REWARDS);
    } else if (QuestResultParameter::getInstance().isUnreadable()) {
        tellFailure(rzresource::common::UNEXPECTED_ERROR, rzresource::common::UNEXPECTED_ERROR_MSG);
    } else {
        // The player has read why.
        goToTitle();
    }
}

void QuestResultScene::tellFailure(const std::string& title, const std::string& message) {
    popups().show({.title = title,
                   .rows = {PopupRow::boxed(message)},
                   .buttons = {Popup::ok([this] { goToTitle(); })}});
}

// Of the characters that the player sees for the first time.
void QuestResultScene::fetchCharacters() {
    // A set, because the same character may drop twice or come both as a drop and as a gift; his
    // pictures are asked for once.
    std::set<int64_t> ids;
    for (const DropItem& drop : questResult().drops) {
        // Passes false even for a restored result, so whether the player still has the character
        // isn't asked here. That may load pictures which the screen then doesn't show, but leaves
        // out none that it needs.
        if (drop.type == DROP_CHARACTER && drop.isNew() && isPresented(drop, false)) {
            ids.insert(drop.getItemId());
        }
    }
    GiftsLayer::Gifts gifts;
    for (const auto* some : {&questResult().questClearRewards, &questResult().errandBonuses}) {
        // Bonuses without json are left out, as there is nothing to look for a character in.
        std::ranges::copy_if(*some, std::back_inserter(gifts),
                             [](const Bonus& bonus) { return !!bonus.json; });
    }
    if (questResult().colosseumBonus) {
        gifts.push_back(*questResult().colosseumBonus);
    }
    const std::vector<int64_t> given = GiftsLayer::findCharacters(gifts);
    ids.insert(given.begin(), given.end());
    // build() runs when the loading is over, so the parts can rely on the pictures.
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                  {this, &QuestResultScene::build});
}

// ---- the screen ---------------------------------------------------------------------------------

void QuestResultScene::build() {
    // What two players have won is only shown once.
    if (questResult().coopReward) {
        // Only the kept copy goes. The result in memory stays, and the whole screen reads from it.
        KeptQuestResult::forget();
    }
    setTouchEnabled(true);
    addHeader();
    engine::Sprite* background = UtilityForLayout::createSpriteFromRZLayout(BACKGROUND);
    background->setColor(kDimmed);
    getBaseLayer()->addChild(background);
    addTitles();
    m_panel = ResultPanel::create(questResult(), getCommonMenu()->getHeader());
    m_panel->setVisible(false);
    getBaseLayer()->addChild(m_panel);
    // Whether a drop counts as new depends on where the screen comes from: after a restart the
    // player must also still have the character.
    m_drops = ResultDrops::create(questResult(), [this](const DropItem& drop) {
        return isPresented(drop, m_from == From::Backup);
    });
    m_drops->setVisible(false);
    getBaseLayer()->addChild(m_drops);

    startFade();
    // The steps copy the pointers to the title, the panel and the drops, so all of these must have
    // been created before.
    addSteps();
    scheduleUpdate();
}

void QuestResultScene::addTitles() {
    const bool isOnBoard =
        MstAreaModel::isMapGameQuest(QuestResultParameter::getInstance().quest().areaId);
    m_title = UtilityForScene::createTitleSprite(
        rzresource::quest_result::CLEAR_REWARDS, false,
        {isOnBoard ? rzlayout::common::TITLE_LABEL_BLUE : rzlayout::common::TITLE_LABEL});
    getBaseLayer()->addChild(m_title);
    const Names names = addNames();
    m_areaName = names.area;
    m_questTitle = names.title;
    // Each is shown by its own step. Without this they would stand there before they slide in.
    for (Node* const name : {m_title, m_areaName, m_questTitle}) {
        name->setVisible(false);
    }
    // With two players only the title of the quest is shown, and it moves to this height. The
    // area's name stays hidden, since addSteps() leaves it out then.
    if (questResult().coopReward) {
        constexpr float kAbovePanel = 370;
        m_questTitle->setPosition({m_questTitle->getPosition().x, kAbovePanel});
    }
}

// Makes the node visible and lets it slide in. The step is over when no action runs on the node
// any more, so a further action that repeats for ever on the same node would hold up the queue.
Step QuestResultScene::slideIn(Node* node, bool isFromLeft) {
    return {.begin =
                [node, isFromLeft] {
                    node->setVisible(true);
                    UIAnimation::slidIn(node, isFromLeft ? UIAnimation::kLocationLeft
                                                         : UIAnimation::kLocationRight);
                },
            .isOver = [node](bool) { return node->getRunningActionCount() == 0; }};
}

// Gives three steps: the text slides in, waits for a tap and slides out. The last one is over when
// the call at the end of the slide has hidden the text, so the text must not be removed before
// that.
std::vector<Step> QuestResultScene::showText(RZTextArea* text) {
    const auto hide = [text] {
        UIAnimation::slidOut(text, UIAnimation::kLocationLeft,
                             engine::Call::create([text] { text->setVisible(false); }));
    };
    return {slideIn(text),
            {.isOver = [](bool isTapped) { return isTapped; }},
            {.begin = hide, .isOver = [text](bool) { return !text->isVisible(); }}};
}

// Queues the screen in its order: title, names, panel, earnings, first clear, drops, popups of
// rewards, the wait for the player and the way out. Level-ups and new characters aren't known
// here; they are inserted while the queue runs.
void QuestResultScene::addSteps() {
    m_steps.add(slideIn(m_title, true));
    Step names = slideIn(m_questTitle);
    if (!questResult().coopReward) {
        // The old beginning is copied into the new one before it is replaced, so both names slide
        // in together. The step still ends with the quest's title, which is the node that its
        // isOver watches.
        names.begin = [this, begin = names.begin] {
            m_areaName->setVisible(true);
            UIAnimation::slidIn(m_areaName);
            begin();
        };
    }
    m_steps.add(std::move(names));
    m_steps.add(slideIn(m_panel));
    addEarnings();
    addFirstClear();
    addDrops();
    m_steps.add(
        showPopups([](RewardPopupHelper& popups) { addQuestRewards(popups, questResult()); }));
    // The player may leave from here on. The step ends by a tap, or when the back key has taken
    // m_mayLeave away again.
    m_steps.add({.begin =
                     [this] {
                         m_drops->letScroll();
                         m_mayLeave = m_isBackKeyEnabled = true;
                     },
                 .isOver = [this](bool isTapped) { return isTapped || !m_mayLeave; }});
    // Rankings and proficiencies follow on the same ground, so only the parts slide away. Before
    // any other scene the screen fades out.
    m_steps.add({.begin = [this] {
        if (RankingResultScene::isNeeded() || ProficiencyResultScene::isNeeded()) {
            makeRoom();
        } else {
            endFade([this] { leave(); });
        }
    }});
}

// Counts each sum to its base first, then shows the increase by skills, then counts on. With a
// base of 1000 and 1200 in all, money runs to 1000, the increase appears, and it runs on to 1200.
// Without an effect the second part is left out.
void QuestResultScene::addEarnings() {
    const FinishReply& earned = questResult();
    const auto countMoney = [this](int64_t target) -> Step {
        return {.begin = [this] { m_panel->highlightMoney(true); },
                .isOver =
                    [this, target](bool) {
                        // Each question moves the count on, until the panel says that the target
                        // is reached; then the highlight goes off.
                        if (!m_panel->countMoney(target)) {
                            return false;
                        }
                        m_panel->highlightMoney(false);
                        return true;
                    }};
    };
    if (earned.coopReward) {
        addCoopEarnings(countMoney(earned.availableMoney));
        return;
    }
    const auto showIncrease = [this](bool isMoney) -> Step {
        return {.begin = [=, this] { m_panel->beginIncrease(isMoney); },
                .isOver = [=, this](bool) { return m_panel->endIncrease(isMoney); }};
    };
    m_steps.add(countMoney(earned.baseAvailableMoney));
    if (earned.effectsOn(RewardEffect::Money)) {
        m_steps.add(showIncrease(true));
        m_steps.add(countMoney(earned.availableMoney));
    }
    m_steps.add(countExperience(earned.baseAvailableExp));
    if (earned.effectsOn(RewardEffect::Exp)) {
        m_steps.add(showIncrease(false));
        m_steps.add(countExperience(earned.availableExp));
    }
    // The row of event points is counted only when there are some.
    if (earned.scoreEvent.availablePoint != 0) {
        m_steps.add({.isOver = [this](bool) { return m_panel->countEventPoints(); }});
    }
}

// Two players have raised it together; there is no skill to be shown.
void QuestResultScene::addCoopEarnings(Step countMoney) {
    const CoopReward& reward = *questResult().coopReward;
    const auto showBonus = [this](bool isMoney) -> Step {
        return {.begin = [=, this] { m_panel->showCoopBonus(isMoney); }};
    };
    // Unlike for one player, the count goes straight to the full sum, and the bonus is only marked
    // after it.
    m_steps.add(std::move(countMoney));
    if (reward.hasMoneyBonus) {
        m_steps.add(showBonus(true));
    }
    m_steps.add(countExperience(questResult().availableExp));
    if (reward.hasExpBonus) {
        m_steps.add(showBonus(false));
    }
    m_steps.add({.isOver = [this](bool) { return m_panel->countStones(); }});
    m_steps.add({.isOver = [this](bool) { return m_panel->countMedals(); }});
    // Comes after all the counting, but before the player may leave.
    m_steps.add({.begin = [this] { addLuckButton(); }});
}

void QuestResultScene::addLuckButton() {
    constexpr int kHelpCategory = 6;
    constexpr int kPriority = TouchPriority::LIST;
    const auto open = [this] {
        // The button appears while later steps are still running. Until m_mayLeave is set a press
        // does nothing, so the help can't open over the drops or the popups of rewards.
        if (m_mayLeave) {
            SoundManager::playTapSE();
            if (auto* help = UtilityForHelp::HelpPopupLayer::create(kHelpCategory, kPriority - 1,
                                                                    {}, {.size = {280, 350}})) {
                addLayerAboveBaseLayer(help);
            }
        }
    };
    RZMenuItemSprite* button =
        RZMenuItemSprite::createWithFileName("questresult_btn_fight_together_bonus.png");
    if (!button) {
        return;
    }
    button->setCallback(open);
    auto* luck = engine::AtlasLabel::create(std::to_string(questResult().coopReward->totalLuck),
                                            "font_acquisition_result.png", 10, 18, '%');
    luck->setAnchorPoint({0, 0.5f});
    luck->setPosition({28, 15});
    button->addChild(luck);
    button->setPosition({282, 410});
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, kPriority));
}

// Counts on with each question until the target is reached or a level is gained.
Step QuestResultScene::countExperience(int64_t target) {
    return {.isOver = [this, target](bool) {
        switch (m_panel->countExperience(target)) {
        case ResultPanel::Experience::Counting: return false;
        case ResultPanel::Experience::LevelUp: {
            // The count breaks off at a level-up. The steps that celebrate it come next in the
            // queue, followed by a new count to the same target, and this one ends. Two levels
            // gained thus give count, level-up, count, level-up, count.
            std::vector<Step> steps = levelUp();
            steps.push_back(countExperience(target));
            m_steps.insertNext(std::move(steps));
            return true;
        }
        case ResultPanel::Experience::Over: return true;
        }
        return true;
    }};
}

std::vector<Step> QuestResultScene::levelUp() {
    // The text is made when the level is reached, so with several levels each one gets the text
    // that the panel has for it at that moment.
    RZTextArea* text = createText(m_panel->getLevelUpText());
    getBaseLayer()->addChild(text);
    RZSSPlayer* fanfare = RZSSPlayer::create("questresult_effect_levelup_anim.ssd", 1);
    const auto begin = [this, fanfare] {
        SoundManager::playSE("se_fanfare_user_up.ogg");
        if (fanfare) {
            fanfare->setPosition(ANIME_LEVELUP.getCenterPoint());
            getBaseLayer()->addChild(fanfare);
        }
    };
    const auto end = [text, fanfare] {
        text->removeFromParent();
        if (fanfare) {
            fanfare->removeFromParent();
        }
    };
    std::vector<Step> steps = showText(text);
    Step first = wait(kLevelUpFrames);
    first.begin = begin;
    // The fanfare goes before the text and has 30 frames to itself. The step with end is put last,
    // since it removes the text that the three steps of showText() still use.
    steps.insert(steps.begin(), std::move(first));
    steps.push_back({.begin = end});
    if (TutorialProgress::isInTutorial()) {
        // Shared, because the lesson sets it in its own callback while the queue asks for it in
        // isOver. The count of experience goes on only when the player has read the lesson.
        const auto isRead = std::make_shared<bool>(false);
        steps.push_back(
            {.begin =
                 [this, isRead] {
                     Lesson::tell(*this, {rzresource::tutorial::QUEST_MESSAGE_RANK_UP_EXPLANATION},
                                  [isRead] { *isRead = true; });
                 },
             .isOver = [isRead](bool) { return *isRead; }});
    }
    return steps;
}

// Adds nothing when the quest had been cleared before. Otherwise the animation plays, the jewels
// are told if there are any, and the animation is hidden again.
void QuestResultScene::addFirstClear() {
    if (!questResult().isQuestInitialClear) {
        return;
    }
    using namespace rzresource::quest_result;
    RZSSPlayer* player = RZSSPlayer::create("questresult_effect_clear_dungeon_anim.ssd", 1);
    if (player) {
        player->setPosition(ANIME_CLEAR.getCenterPoint());
        // The animation is placed now but must not run yet; its step shows it and starts it.
        player->stop();
        player->setVisible(false);
        getBaseLayer()->addChild(player);
    }
    Step clear = wait(kLevelUpFrames);
    clear.begin = [player] {
        if (player) {
            player->setVisible(true);
            player->play();
        }
    };
    m_steps.add(std::move(clear));
    m_steps.add({.begin = [] { SoundManager::stopAllSeVoice(); }});
    // Either way the player taps once before it goes on: with jewels the text waits for the tap,
    // without them a step of its own does.
    const int jewels = questResult().availableJewels;
    if (jewels > 0) {
        RZTextArea* text = createText(std::string(GET_BONUS_JEWEL_1) + std::to_string(jewels) +
                                      GET_BONUS_JEWEL_2.get());
        getBaseLayer()->addChild(text);
        m_steps.add({.begin = [this] { m_panel->showFirstClearJewels(); }});
        for (Step& step : showText(text)) {
            m_steps.add(std::move(step));
        }
    } else {
        m_steps.add({.isOver = [](bool isTapped) { return isTapped; }});
    }
    m_steps.add({.begin = [player] {
        // It is only hidden here and stays a child of the layer.
        if (player) {
            player->setVisible(false);
        }
    }});
}

// ---- drops --------------------------------------------------------------------------------------

void QuestResultScene::addDrops() {
    m_steps.add(slideIn(m_drops));
    m_steps.add({.begin = [] { SoundManager::stopAllSeVoice(); }});
    m_steps.add(openDrops());
}

// Opens the drops and passes taps on to them. At a new character it works like countExperience():
// his screen and a new step for the remaining drops are put next, and this step ends.
Step QuestResultScene::openDrops() {
    return {.isOver = [this](bool isTapped) {
        switch (m_drops->open(isTapped)) {
        case ResultDrops::State::Opening: return false;
        case ResultDrops::State::NewCharacter:
            m_steps.insertNext({showNewCharacter(), openDrops()});
            return true;
        case ResultDrops::State::Over: return true;
        }
        return true;
    }};
}

Step QuestResultScene::showNewCharacter() {
    // The flag is shared because the step outlasts begin: it is set only when the player has
    // closed the details of the character.
    const auto isOver = std::make_shared<bool>(false);
    const auto begin = [this, isOver] {
        RZSSPlayer* transition =
            RZSSPlayer::create("questresult_effect_opendrop_transition_anim.ssd", 1);
        if (transition) {
            getBaseLayer()->addChild(transition);
        }
        // The details open when the transition has played to its end. The transition stays in
        // place behind them and is removed once they are closed.
        playToEnd(transition, [this, isOver, transition](Node*) {
            showCharacterDetail(m_drops->getUserCharacterId(),
                                whileAlive(this, [this, isOver, transition] {
                                    if (transition) {
                                        transition->removeFromParent();
                                    }
                                    // Must come before the flag is set, since the flag lets the
                                    // queue go on to the next openDrops().
                                    m_drops->goOn();
                                    *isOver = true;
                                }));
        });
    };
    return {.begin = begin, .isOver = [isOver](bool) { return *isOver; }};
}

// ---- its end ------------------------------------------------------------------------------------

void QuestResultScene::backButtonPressed() {
    // While popups are shown the key is left to the base class. Otherwise it clears m_mayLeave,
    // which the waiting step takes as the wish to leave. The key is enabled by that same step.
    if (isShowingPopups()) {
        StepScene::backButtonPressed();
    } else {
        m_mayLeave = false;
    }
}

// Chains the screens that are still to come, each given a function that creates its follower. If
// all are needed, the rankings come first, then the proficiencies, then the helper. Those that
// aren't needed are skipped, and a trial quest has no helper screen.
void QuestResultScene::leave() {
    const QuestResultParameter& quest = QuestResultParameter::getInstance();
    const bool hasHelperScreen = quest.kind().hasHelperScreen && !quest.isTrialQuest();
    // Captures plain values instead of this, since it may run from a later screen when this one is
    // gone.
    const auto next = [hasHelperScreen, isResumed = m_from == From::Backup]() -> RZSceneBase* {
        return hasHelperScreen ? new HelperResultScene(isResumed) : createSceneAfterQuest();
    };
    const auto afterRankings = [next]() -> RZSceneBase* {
        // Asked only when the rankings are over or skipped, not when the chain is built.
        return ProficiencyResultScene::isNeeded() ? new ProficiencyResultScene(next) : next();
    };
    replaceScene(RankingResultScene::isNeeded() ? new RankingResultScene(afterRankings)
                                                : afterRankings());
}

// For screens that show more on the same ground.
void QuestResultScene::makeRoom() {
    // Both parts slide at the same time, and the end of the panel's slide leads on.
    UIAnimation::slidOut(m_drops, UIAnimation::kLocationLeft);
    UIAnimation::slidOut(m_panel, UIAnimation::kLocationLeft,
                         engine::Call::create([this] { leave(); }));
}
