/*
 * Stages an encounter after a quest: an enemy appears, a board with his picture follows, and the
 * player is asked whether to fight. The steps form a chain of callbacks, from the loaded resources
 * through build and showBoard to showQuestion. m_isWaiting becomes true only when the question has
 * faded in, and the first answer clears it, so later taps or the back key change nothing.
 * Accepting hands over to a quest scene, declining returns to the scene below.
 */
#include "scenes/map/ExtraQuestScene.h"

#include "data/character/CharacterDataFactory.h"
#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/area_map.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::area_map;
using engine::Node;
namespace text = rzresource::areamap;

namespace {

constexpr float kFadeInSeconds = 1;
constexpr float kFadeOutSeconds = 0.5f;
constexpr const char* kExtraQuestMusic = "bgm_80_extra.ogg";
constexpr engine::Point kButtonsPlace{160, 90};
constexpr float kButtonSpacing = 5;

// With the crew and the helper of the quest before.
Quest::QuestChoice choose(int questId) {
    // The finished quest serves twice: its deck and helper go into the new fight, and its own data
    // goes along as prevQuestData. The new fight gets the extra area, while prevQuestData keeps
    // the area of the finished quest.
    const FinishedQuest& quest = QuestResultParameter::getInstance().quest();
    return {.questId = questId,
            .areaId = MstAreaModel::EXTRA_QUEST_ID,
            .deckType = quest.deckType,
            .deckPosition = quest.deckNumber,
            .helper = quest.helper,
            .prevQuestData = {.questId = quest.questId,
                              .areaId = quest.areaId,
                              .deckType = quest.deckType,
                              .deckPosition = quest.deckNumber,
                              .helper = quest.helper,
                              .userQuestId = quest.userQuestId}};
}

}  // namespace

// A questId of 0 in the loaded data means that no quest was found. The boss is looked up as well,
// because addNames relies on his data being there.
ExtraQuestScene* ExtraQuestScene::create(int questId) {
    QuestInfo quest = QuestDataManager::getQuestInfo(MstAreaModel::EXTRA_QUEST_ID, questId);
    const bool isThere =
        quest.questId != 0 && CharacterDataFactory::createLiteCharacterDataFromMasterData(
                                  static_cast<int>(quest.bossCharacterId));
    return isThere ? new ExtraQuestScene(std::move(quest)) : nullptr;
}

void ExtraQuestScene::initAppearance() {
    getBaseLayer()->addChild(AreaMapBgSprite::create(MstAreaModel::SPECIAL_AREA_ID));
    loadResources(this, m_resources, RESOURCE_EVENT, {m_quest.eventId},
                  {this, &ExtraQuestScene::build});
}

// ---- he appears ---------------------------------------------------------------------------------

void ExtraQuestScene::build() {
    SoundManager::fadeOutAndPlayBGM(kExtraQuestMusic);
    m_enemy = RZSSPlayer::create("extra_end_anime_enemy_appear.ssd", 1);
    // The board waits for the tag ui_start. Without that tag its callback would not come and the
    // question would never be asked, so such an enemy is dropped and the board shown at once. The
    // null pointer also tells decline that nobody has to walk off.
    if (!m_enemy || m_enemy->getFrameNoOfTag("ui_start") < 0) {
        m_enemy = nullptr;
        showBoard();
        return;
    }
    m_enemy->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_enemy->setCallbackWithTag("ui_start", [this](Node*) {
        // If the tag is passed again, a board that is already there is not built twice.
        if (!m_board) {
            showBoard();
        }
    });
    getBaseLayer()->addChild(m_enemy);
}

void ExtraQuestScene::showBoard() {
    const auto boss = static_cast<int>(m_quest.bossCharacterId);
    // The animation's own picture is swapped for that of the boss: character 57 gives
    // event_extra_0057.png.
    m_board = RZSSPlayer::create(
        "extra_ui_enemy_board_l.ssd", 1,
        {{"areamap_exstage_chara_00.png", formatText("event_extra_%04d.png", boss)}});
    if (m_board) {
        m_board->setPosition(UtilityForKorvel::getGameWindowCenter());
        getBaseLayer()->addChild(m_board);
    }
    playToEnd(m_board, [this](Node*) { showQuestion(); });
}

// ---- the question -------------------------------------------------------------------------------

void ExtraQuestScene::showQuestion() {
    // The node is made first because addNames and addButtons hang their parts on it. It joins the
    // scene when complete, so one fade covers names, lines and buttons together.
    m_question = Node::create();
    addNames();
    const struct {
        const rzresource::StringResource& line;
        const rzlayout::Layout& layout;
        FontCodes::FONT_COLOR color;
    } lines[] = {
        {text::EXTRA_QUEST_POPUP_QUESTION_LABEL, EXTRA_QUEST_POPUP_QUESTION,
         FontCodes::FONT_COLOR_NORMAL},
        {text::EXTRA_QUEST_POPUP_NO_CONTINUE_LABEL, EXTRA_QUEST_POPUP_CONDITION,
         FontCodes::FONT_COLOR_RED},
    };
    for (const auto& [line, layout, color] : lines) {
        RZLabelTTF* label = RZLabelTTF::createWithColor(line, layout.getFontPattern(), color);
        label->setPosition(layout.getRect().center());
        m_question->addChild(label);
    }
    if (m_quest.canReceiveJewel) {
        m_question->addChild(
            UtilityForLayout::createSpriteFromRZLayout(EXTRA_QUEST_POPUP_RECEIVEJEWEL));
    }
    addButtons();
    getBaseLayer()->addChild(m_question);
    // Taps before the question is in sight answer nothing yet.
    UIAnimation::fadeInAll(
        m_question, engine::Call::create([this] { m_isWaiting = m_isBackKeyEnabled = true; }),
        kFadeInSeconds);
}

void ExtraQuestScene::addNames() {
    const auto boss = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(m_quest.bossCharacterId));
    const auto add = [this](const std::string& name, const rzlayout::Layout& layout) {
        RZSlideText* line = RZSlideText::createFromRZLayout(name, layout);
        // The position is that of the left edge, so half the width is taken off the centre: a
        // centre of 160 and a width of 200 give 60.
        line->setPositionX(UtilityForKorvel::getGameWindowCenter().x - layout.getRect().width / 2);
        line->setLabelCenter();
        line->startInnerScheduler();
        m_question->addChild(line);
    };
    if (boss->subName.empty()) {
        add(boss->name, EXTRA_QUEST_POPUP_NAME_ONE_LINE);
    } else {
        add(boss->subName, EXTRA_QUEST_POPUP_SUB_NAME);
        add(boss->name, EXTRA_QUEST_POPUP_NAME);
    }
}

void ExtraQuestScene::addButtons() {
    const auto create = [](const std::string& label, const TapAction& action) {
        RZCommonButton* button = RZCommonButton::createMediumButton(
            label, RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL);
        button->setCallback(action);
        return button;
    };
    RZMenu* menu =
        RZMenu::create({create(text::EXTRA_QUEST_POPUP_CHARENGE, [this] { challenge(); }),
                        create(text::EXTRA_QUEST_POPUP_NOT_CHARENGE, [this] { decline(); })});
    menu->alignItemsHorizontally(kButtonSpacing);
    menu->setPosition(kButtonsPlace);
    m_question->addChild(menu);
}

// ---- the answer ---------------------------------------------------------------------------------

void ExtraQuestScene::challenge() {
    if (!std::exchange(m_isWaiting, false)) {
        return;
    }
    SoundManager::playTapSE();
    endFade([this] { topScene(new Quest::QuestScene(choose(m_quest.questId))); });
}

// The enemy walks off.
void ExtraQuestScene::decline() {
    if (!std::exchange(m_isWaiting, false)) {
        return;
    }
    SoundManager::playTapSE();
    QuestResultParameter::getInstance().passAmbush();
    // The question exists here, since m_isWaiting is set only after it has been built, but the
    // board may have failed to load. The cast gives both pointers the one type that the list
    // needs.
    for (Node* part : {m_question, static_cast<Node*>(m_board)}) {
        if (part) {
            UIAnimation::fadeOutAll(part, nullptr, kFadeOutSeconds);
        }
    }
    // -1 covers a missing enemy, and a negative frame a missing tag. In both cases there is no
    // walk to wait for and the scene is left at once. Otherwise the enemy plays on from that frame
    // while question and board fade out, and the end of his animation leaves the scene.
    const int walk = m_enemy ? m_enemy->getFrameNoOfTag("restart") : -1;
    if (walk < 0) {
        leave();
        return;
    }
    m_enemy->setFrameNo(walk);
    playToEnd(m_enemy, [this](Node*) { leave(); });
}

void ExtraQuestScene::leave() {
    popScene();
}
