/*
 * Shows a character's skills in one view that slides in over a dimmed background. build() puts
 * everything that depends on the form under m_content, so a change of form can discard that node
 * and build it again while the background stays. The skill blocks are stacked from the top edge
 * down, and the height they reach tells where the tags begin. m_isReady lets the player leave only
 * once the slide in is over, and only once.
 */
#include "scenes/character/SkillViewScene.h"

#include "db/models/master/character/MstCharacterTagModel.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "scenes/character/ArenaBlocks.h"
#include "scenes/character/SkillBlocks.h"
#include "sound/SoundManager.h"
#include "ui/character/CharacterTags.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/characterdetail.h"
#include "ui/popup/HelpPopups.h"
#include "ui/popup/HelpTopics.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using namespace rzlayout::characterdetail;

namespace {

constexpr float kSlide = 0.25f;
constexpr engine::Size kScreen = UtilityForKorvel::getWinSize();

}  // namespace

void SkillViewScene::initAppearance() {
    m_ground = setDimBackground();
    // Both parts start invisible so that they can fade in during the slide. The dimming stops at
    // opacity 114, whereas the background fades in fully.
    for (engine::Node* part : {static_cast<engine::Node*>(m_ground.background),
                               static_cast<engine::Node*>(m_ground.dimming)}) {
        UtilityForKorvel::setOpacity(part, 0);
    }
    m_ground.background->runAction(engine::FadeIn::create(kSlide));
    m_ground.dimming->runAction(engine::FadeTo::create(kSlide, 114));
    build();
}

void SkillViewScene::onEnterTransitionDidFinish() {
    RZNormalScene::onEnterTransitionDidFinish();
    // Set only after the transition, so a tap or the back key during the slide can't start the way
    // out.
    m_isBackKeyEnabled = m_isReady = true;
}

void SkillViewScene::build() {
    // Null on the first call. Later the old content has to go first, or the new form would be
    // drawn over the previous one.
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = engine::Node::create();
    getBaseLayer()->addChild(m_content);
    addTags(m_for == For::Quests ? addQuestSkills() : addArenaSkills());
    DetailBoard* plate = DetailBoard::create({});
    if (m_for == For::Quests) {
        addNamePlate(*plate);
    }
    Sprite* back = plate->addPicture("character_detail_charatag_btn_charachange.png",
                                     {kScreen.width, 2}, {1, 0});
    // The arena has no name plate, and the button sits higher there, by its own height plus 11.
    if (m_for == For::Arena) {
        back->setPosition({kScreen.width, back->getContentSize().height + 11});
    }
    // The area is read from the button's box, so this has to come after the position is final.
    plate->addTap(
        back->getBoundingBox(), [this] { leave(); }, back);
    m_content->addChild(plate);
}

// ---- the blocks; each answers where the next one begins -----------------------------------------

float SkillViewScene::addQuestSkills() {
    const DetailBoard::Asked asked = [this](const Explanation& what) {
        explain(*this, m_character, what);
    };
    DetailBoard* main = DetailBoard::create(asked);
    Sprite* ground = SkillBlocks::createGround(m_character, SkillBlocks::Ground::View);
    addChildAt(main, ground, {0, 0}, {0, 0});
    main->setContentSize(ground->getContentSize());
    SkillBlocks::addMainSkills(*main, m_character);

    // Each block lowers the edge by its height: from 960, blocks of 300 and 120 stand at 660 and
    // 540, and 540 is returned for the tags. A null block takes no room.
    float top = kScreen.height;
    for (DetailBoard* board : {main, SkillBlocks::createMemberSkills(m_character, asked),
                               SkillBlocks::createChangeSkills(m_character, asked)}) {
        if (board) {
            top -= board->getContentSize().height;
            addChildAt(m_content, board, {0, top}, {0, 0});
        }
    }
    return top;
}

float SkillViewScene::addArenaSkills() {
    DetailBoard* board =
        DetailBoard::create([this](const Explanation& what) { explain(*this, m_character, what); });
    Sprite* ground =
        UtilityForLayout::safeCreateForCCSprite("characterdetail_box_bg_zurovez_eraro_detail.png");
    addChildAt(board, ground, {0, 0}, {0, 0});
    ArenaBlocks::addSkills(*board, *m_character.record);
    const float top = kScreen.height - ground->getContentSize().height;
    addChildAt(m_content, board, {0, top}, {0, 0});
    return top;
}

void SkillViewScene::addTags(float top) {
    const auto tags =
        MstCharacterTagModel::getCharacterTags(m_character.record->characterTagIds, true);
    // Without tags there is neither a frame nor a button for their help.
    if (tags.empty()) {
        return;
    }
    engine::Node* frame =
        CharacterTags::createTagsForSkillDetailWithFrame(tags, TouchPriority::LIST);
    // Anchored at its upper middle, so the frame hangs down from the edge of the last block.
    addChildAt(m_content, frame, {kScreen.width / 2, top}, {0.5f, 1});
    DetailBoard* help = DetailBoard::create({});
    Sprite* button = help->addPicture("common_btn_help_small.png", {300, top - 14});
    help->addTap(
        button->getBoundingBox(), [this] { showTagHelp(); }, button);
    m_content->addChild(help);
}

void SkillViewScene::addNamePlate(DetailBoard& plate) {
    constexpr Point kLeft{0, 4};
    const CharacterDataDetail& shown = *m_character.record;
    Sprite* ground = plate.addPicture("character_detail_charatag_name_bg.png", kLeft, {0, 0});
    const float middle = kLeft.y + ground->getContentSize().height / 2;
    // The button needs both: other forms to change to, and the caller's permission.
    if (m_character.whole->hasForms() && m_canChangeForm) {
        Sprite* button =
            plate.addPicture("charatag_btn_namechange.png", {3, middle - 1}, {0, 0.5f});
        plate.addTap(
            button->getBoundingBox(), [this] { changeForm(); }, button);
    }
    // The immersive icon belongs to form 0 only; other forms show the icon of their own record.
    // Without an icon the plate is still completed with the name.
    if (engine::Node* icon =
            m_character.whole->hasImmersiveIllust && m_character.form == 0
                ? UtilityForCharacter::createImmersiveCharacterIconSprite(*m_character.whole,
                                                                          CHARA_ICON_SMALL)
                : UtilityForCharacter::createNormalCharacterIconSprite(shown, CHARA_ICON_SMALL)) {
        icon->setScale(icon->getScale() / 2);
        addChildAt(&plate, icon, {48, middle});
    }
    // Moves name layouts made for another position onto the plate. A layout at 10, 200 with a
    // height of 20 ends at 62, 60: 10 + 52, and 200 - 150 + 10.
    constexpr Point kOffset{52, -150};
    const auto addName = [&](const std::string& text, const rzlayout::Layout& layout) {
        OneLineText::Look look = OneLineText::Look::of(layout);
        look.width = 130;
        plate.addText(text, layout.getPoint() + kOffset + Point{0, layout.getRect().height / 2},
                      look);
    };
    if (shown.subName.empty()) {
        addName(shown.name, CHARA_NAME_ONE_LINE);
    } else {
        addName(shown.name, CHARA_NAME);
        addName(shown.subName, CHARA_NAME_KANA);
    }
}

// ---- what is done here --------------------------------------------------------------------------

void SkillViewScene::changeForm() {
    // Keeps the whole character and the final form, and replaces only the shown form. The caller
    // is told the new form before the view is rebuilt from it.
    m_character =
        ShownCharacter(m_character.whole, m_character.getNextForm(), m_character.finalForm);
    m_changed(m_character.form);
    build();
}

void SkillViewScene::showTagHelp() {
    constexpr int kHeight = 360;
    const auto pages = UtilityForPopup::getPagerHelpItems("charatag_help_", 3, 2);
    if (!pages.empty()) {
        showHelpPictures(*this, pages, kHeight);
    }
}

void SkillViewScene::backButtonPressed() {
    // Tested here as well as in leave(), so that a press that is ignored makes no sound.
    if (m_isReady) {
        SoundManager::playTapSE();
        leave();
    }
}

void SkillViewScene::leave() {
    // Reads and clears the flag in one step. A second tap, or the back key during the slide out,
    // finds false and returns, so the scene is popped only once.
    if (!std::exchange(m_isReady, false)) {
        return;
    }
    m_ground.background->runAction(engine::FadeOut::create(kSlide));
    m_ground.dimming->runAction(engine::FadeOut::create(kSlide));
    popSceneToRight();
}
