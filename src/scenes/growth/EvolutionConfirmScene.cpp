/*
 * Shows a character with the forms he can evolve into, one page for each pattern, and carries out
 * the chosen evolution. load() reads m_base and m_patterns afresh and build() redraws the page
 * from them; both run again after a visit to another screen, and may do so after a failed request.
 * The button starts askForEvolution(), which notes the page in m_asked and fills m_questions.
 * askNext() then takes one question after another, each yes leading to the next, until evolve()
 * sends the request and evolved() deals with the answer.
 */
#include "scenes/growth/EvolutionConfirmScene.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGrowth.h"
#include "data/character/HighestForm.h"
#include "data/character/VersusForms.h"
#include "data/growth/EvolutionPreview.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "scenes/growth/EvolutionPage.h"
#include "scenes/growth/EvolutionResultScene.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/MaterialGuidePopup.h"
#include "scenes/growth/PowerUpQuestions.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/evolution_confirm.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/DetailBoard.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/common.h"
#include "ui/layout/evolution.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZNodeAnimator.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::evolution;
using engine::Node;
using namespace lussetApp::ui;
using Model = MstEvolutionModel;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::evolution_confirm;

namespace {

using Lines = std::initializer_list<const rzresource::StringResource*>;

// Puts a line break between the lines, none before the first or after the last: A and B become
// "A\nB".
std::string join(Lines lines) {
    std::string words;
    for (const rzresource::StringResource* line : lines) {
        words += (words.empty() ? "" : "\n") + std::string(line->get());
    }
    return words;
}

// Why it can't be done; empty where it can.
std::string getObstacle(EVOLUTION_STATE state) {
    // Names each state and has no default, so a compiler that checks enum switches can point here
    // when a state is added.
    switch (state) {
    case EVOLUTION_LACKS_MATERIAL:
        // The strings are numbered from the bottom up, so the highest number comes first, here and
        // in the cases below.
        return join({&text::SOME_CHARACTER_IS_NEEDED_2, &text::SOME_CHARACTER_IS_NEEDED_1});
    case EVOLUTION_MATERIAL_IS_FAVORITE:
        return join({&text::SOME_CHARACTER_IS_FAVORITE_3, &text::SOME_CHARACTER_IS_FAVORITE_2,
                     &text::SOME_CHARACTER_IS_FAVORITE_1});
    case EVOLUTION_MATERIAL_IS_IN_DECK:
    case EVOLUTION_MATERIAL_IS_AT_HOME:
        return join({&text::SOME_CHARACTER_IS_IN_DECK_3, &text::SOME_CHARACTER_IS_IN_DECK_2,
                     &text::SOME_CHARACTER_IS_IN_DECK_1});
    case EVOLUTION_LACKS_MONEY:
        return join({&text::MONEY_IS_NOT_ENOUGH_2, &text::MONEY_IS_NOT_ENOUGH_1});
    // askForEvolution() heeds this one only for EVOLUTION_TYPE_NOMAL and lets the other types
    // pass.
    case EVOLUTION_LEVEL_TOO_LOW:
        return join({&text::LEVEL_IS_LESS_THAN_NECESSARY_2, &text::LEVEL_IS_LESS_THAN_NECESSARY_1});
    case EVOLUTION_POSSIBLE: break;
    }
    return "";
}

}  // namespace

// ---- the way in ---------------------------------------------------------------------------------

void EvolutionConfirmScene::initAppearance() {
    setSceneTitleWithBackButton(text::SCENE_TITLE, true);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    // Needs a base character in the selection. It serves mainly for its id, as load() soon puts a
    // fresh copy in its place.
    m_base = m_context->selection.getBaseCharacter();
    GrowthWays::bringUpToDate(*this, m_base->userCharacterId, [this] { load(); });
}

// Called again after another screen, where characters may have been marked or given away.
void EvolutionConfirmScene::load() {
    const std::shared_ptr<CharacterDataDetail> now =
        CharacterDataFactory::createHoldCharacter(m_base->userCharacterId);
    // The character is no longer held, so the scene is left before m_base is replaced by null.
    if (!now) {
        GrowthWays::leaveInvalid(
            *this, [] { return ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN); });
        return;
    }
    // Adds the skills that he can still learn.
    if (const auto highest = createCharacterFinalReinforce(now->characterId)) {
        // Works on the copy in place, before m_base takes it over and the page is drawn from it.
        convertCharacter1120(*now, *highest);
    }
    m_base = now;
    m_patterns = getEvolutionPatterns(m_base->characterId, m_base->userCharacterId);
    // The base and each possible result, so 3 patterns ask for 4 pictures. build() runs as the
    // callback, once they have been dealt with.
    std::vector<int64_t> ids = {m_base->characterId};
    for (const EvolutionPattern& pattern : m_patterns) {
        ids.push_back(pattern.afterCharacter->characterId);
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids,
                  {this, &EvolutionConfirmScene::build});
}

// The first pattern speaks for all of them, which takes for granted that a character's patterns
// share one type. Without patterns the answer is no for each type.
bool EvolutionConfirmScene::isOf(int evolutionType) const {
    return !m_patterns.empty() && m_patterns.front().evolutionType == evolutionType;
}

void EvolutionConfirmScene::build() {
    if (m_content) {
        m_content->removeFromParent();
    }
    // The pages register their buttons here. Those of the former pages must go along with them, or
    // touches would still be passed on to them.
    m_buttons.clear();
    m_pager = nullptr;
    m_content = Node::create();
    getBaseLayer()->addChild(m_content);
    const bool isSuper = isOf(Model::EVOLUTION_TYPE_SUPER);
    m_content->addChild(UtilityForLayout::createSpriteFromRZLayout(
        isSuper ? SUPER_EVOLUTION_BACKGROUND : BACKGROUND));
    m_content->addChild(createBase());
    // Without patterns only the base character is shown. The pager, the arrows and the evolution
    // button don't exist then, so their handlers can count on at least one pattern.
    if (!m_patterns.empty()) {
        // The animation and its tap area share one parent, so showArrows() can hide both at once.
        // The priority is one step ahead of the other buttons and two ahead of the pager.
        const auto addArrow = [this](const Layout& layout, int by) {
            Node* arrow = Node::create();
            arrow->addChild(UtilityForLayout::createSSPlayerFromRZLayout(layout));
            arrow->addChild(UtilityForLayout::createBlankRZMenuFromRZLayout(
                layout, [this, by] { turn(by); }, -1, TouchPriority::LIST - 1));
            m_content->addChild(arrow, 3);
            return arrow;
        };
        // Both arrows must exist before addPages(), which ends by setting their visibility.
        m_left = addArrow(LEFT_ARROW, -1);
        m_right = addArrow(RIGHT_ARROW, 1);
        addButton();
        addPages();
    }
    m_isBackKeyEnabled = true;
    // exchange() returns the former value and sets the flag, so the fade and the welcome come with
    // the first build only and not with each reload.
    if (!std::exchange(m_wasWelcomed, true)) {
        startFade();
        welcome();
    }
}

void EvolutionConfirmScene::welcome() {
    const bool isUndoing = isOf(Model::EVOLUTION_TYPE_DEGENERATION);
    if (!isUndoing && !isOf(Model::EVOLUTION_TYPE_SUPER)) {
        return;
    }
    // Goes on the base layer and not into m_content, so it survives each rebuild and need not be
    // made again.
    RZCommonButton* help = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL,
        &rzlayout::common::TITLE_FUNCTION_BUTTON);
    help->setTextLabelSprite(
        UtilityForLayout::safeCreateForCCSprite("evolution_help_btn_superevolution.png"));
    help->setCallback([this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            showHelp();
        }
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(help, TouchPriority::LIST), 5);
    // Only one of the two opens here. On the first visit showHelp() brings up the notice itself
    // once the help is closed.
    if (!ShownFlags::isShowedSuperEvolutionHelp()) {
        showHelp();
    } else if (isUndoing) {
        showUndoingNotice();
    }
}

void EvolutionConfirmScene::showHelp() {
    constexpr int kHeight = 240;
    // Has to be read before the next line sets the flag, otherwise no visit would ever count as
    // the first.
    const bool isFirst = !ShownFlags::isShowedSuperEvolutionHelp();
    ShownFlags::updateShowedSuperEvolutionHelpFlag(true);
    showHelpPictures(
        *this, {"evolution_help_superevolution_01.png", "evolution_help_superevolution_02.png"},
        kHeight, [this, isFirst] {
            // Help opened later with the button isn't followed by the notice, as isFirst is false
            // then.
            if (isFirst && isOf(Model::EVOLUTION_TYPE_DEGENERATION)) {
                showUndoingNotice();
            }
        });
}

void EvolutionConfirmScene::showUndoingNotice() {
    popups().showNotice(text::DEGENERATION_START_WARNING);
}

void EvolutionConfirmScene::callbackFromPopScene() {
    load();
}

void EvolutionConfirmScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(GrowthWays::createOrigin(m_context));
}

// ---- what is shown ------------------------------------------------------------------------------

DetailBoard* EvolutionConfirmScene::createBase() {
    const CharacterDataDetail& base = *m_base;
    DetailBoard* board = DetailBoard::create({});
    board->addPicture(BASE_CHARA_BOX);
    auto* icon = RZCharacterIconSprite::create(base);
    icon->updateDisplayStyle(DISPLAY_STYLE_LEVEL, true);
    icon->addPlusNumber();
    RZMenuItemSprite* item = RZMenuItemSprite::create(icon);
    item->setPosition(BASE_CHARA_ICON.getCenterPoint());
    // Reads m_base at the time of the tap. The local reference belongs to the character of this
    // build, which load() may have replaced by then.
    item->setLongTapTarget([this] {
        CharacterVisit visit = CharacterVisit::picker();
        // The menu of growth leads here again, one screen higher each time.
        constexpr int kMostScreens = 4;
        // Limits how deep the screens can pile up: with 3 on the stack growth is still offered,
        // with 4 no longer.
        visit.canGrow = engine::Director::instance().getSceneCount() < kMostScreens;
        visit.of(m_base->userCharacterId).open(*this);
    });
    board->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST));
    if (base.abilityId <= 0) {
        board->addPicture(BASE_CHARA_SKILL_NONE);
    } else if (isAbilityMaxLevel(base)) {
        // A maximum of 0 has to be ruled out first, as any count from 0 up would reach it. With a
        // maximum of 2, a plus of 2 shows the shortest turn and a plus of 1 the ordinary picture
        // for the highest level.
        const bool isShortest = base.limitBreakMaxSkillInterval != 0 &&
                                base.limitBreakAbilityTurnPlus >= base.limitBreakMaxSkillInterval;
        board->addPicture(isShortest ? BASE_CHARA_SKILL_TURN_SHORTEST : BASE_CHARA_SKILL_MAX);
    } else {
        board->addNumber(text::SKILL_LEVEL, base.abilityLevel, BASE_CHARA_SKILL_LV);
    }
    // Each row holds a condition, the picture if it is met and the picture if it isn't. A support
    // skill at level 0 counts as missing; front() is read only after hasSupportSkill() has said
    // yes.
    const std::tuple<bool, const Layout&, const Layout&> skills[] = {
        {base.leaderSkill.has_value(), BASE_CAPTAIN_SKILL, BASE_CAPTAIN_SKILL_FALSE},
        {base.abilityId > 0, BASE_ABILITY_TRUE, BASE_ABILITY_FALSE},
        {base.hasMemberSkill(), BASE_MEMBER_SKILL, BASE_MEMBER_SKILL_FALSE},
        {base.hasSupportSkill() && base.supportSkills.front().level > 0, BASE_SUPPORT_SKILL,
         BASE_SUPPORT_SKILL_FALSE},
    };
    for (const auto& [has, there, missing] : skills) {
        board->addPicture(has ? there : missing);
    }
    // One row for each figure: its value, its plus, and the places for both. A further figure
    // needs only a further row.
    const std::tuple<int, int, const Layout&, const Layout&> figures[] = {
        {base.health, base.healthPlus, BASE_CHARA_HEALTH, BASE_CHARA_HEALTH_PLUS},
        {base.attackDamage, base.attackDamagePlus, BASE_CHARA_ATTACK, BASE_CHARA_ATTACK_PLUS},
        {base.restoration, base.restorationPlus, BASE_CHARA_RESTORATION,
         BASE_CHARA_RESTORATION_PLUS},
    };
    for (const auto& [value, plus, place, plusPlace] : figures) {
        RZNodeAnimator* number =
            UtilityForCharacter::generateLabelForPlusOnAtlas(value, plus, place, plusPlace);
        number->setPosition(place.getPoint());
        board->addChild(number);
        number->startAnimation();
    }
    board->addNumber(text::COMBO, base.comboNum, BASE_CHARA_COMBO);
    Node* cost = board->addPicture(BASE_CHARACTER_COST_V9);
    // Where the forms differ in cost no single number would be right, so a dash stands in for it.
    const std::string number =
        VersusForms::haveDifferentCosts(base) ? "-" : std::to_string(base.cost);
    RZLabelAtlas* label = RZLabelAtlas::create(number, RZLabelAtlas::FONT_TYPE_NUMBER_20);
    addChildAt(cost, label, BASE_CHARACTER_COST_LABEL.getCenterPoint());
    return board;
}

void EvolutionConfirmScene::addButton() {
    // The type decides only the look and the label. All variants lead to askForEvolution(), which
    // looks at the type again for itself.
    RZMenuItemSprite* button = nullptr;
    if (isOf(Model::EVOLUTION_TYPE_SUPER)) {
        button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(SUPER_EVOLUTION_BUTTON);
        button->enableTapAnimation();
    } else {
        button = RZCommonButton::createLargeButton(
            isOf(Model::EVOLUTION_TYPE_DEGENERATION) ? text::DEGENERATION_BUTTON
                                                     : text::EVOLUTION_BUTTON,
            RZCommonButton::BUTTON_RED, FontCodes::FONT_COLOR_NORMAL, &EVOLUTION_BUTTON);
    }
    button->setCallback({this, &EvolutionConfirmScene::askForEvolution});
    m_content->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST), 3);
}

void EvolutionConfirmScene::addPages() {
    // Chooses the guide by the master data of the wanted character. If there is none, the plain
    // character guide is used.
    const auto guide = [this](int id) {
        using Guide = MstMaterialGuideMaterialModel;
        const auto material = CharacterDataFactory::createLiteCharacterDataFromMasterData(id);
        MaterialGuidePopup::show(*this, {MaterialGuidePopup::CONTENT,
                                         material && material->isSuperEvolutionMaterial()
                                             ? Guide::CONTENT_TYPE_SUPER_EVOLUTION_MATERIAL
                                             : Guide::CONTENT_TYPE_CHARACTER,
                                         id});
    };
    // What the pages do on a tap. A material is looked up by the player's own id for it and
    // without the way to growth; the result is shown from the record handed over, with its coop
    // page and server requests switched off.
    const EvolutionPage::Events events{.lookAt =
                                           [this](const CharacterDataLite& character) {
                                               SoundManager::playTapSE();
                                               CharacterVisit visit = CharacterVisit::toBeSpent();
                                               visit.canGrow = false;
                                               visit.of(character.userCharacterId).open(*this);
                                           },
                                       .lookAtResult =
                                           [this](const EvolutionPage::Record& result) {
                                               SoundManager::playTapSE();
                                               CharacterVisit visit = CharacterVisit::picker();
                                               visit.hasCoopPage = false;
                                               visit.asksServer = false;
                                               visit.character = result;
                                               visit.open(*this);
                                           },
                                       .guide = guide};
    // Only result and materials turn, not what lies around them.
    const bool isSuper = isOf(Model::EVOLUTION_TYPE_SUPER);
    m_content->addChild(UtilityForLayout::createSpriteFromRZLayout(
        isSuper ? RESULT_SUPER_EVOLUTION_BACKGROUND : RESULT_BACKGROUND));
    m_content->addChild(UtilityForLayout::createSpriteFromRZLayout(
                            isSuper ? RESULT_SUPER_EVOLUTION_LABEL : EVOLUTION_RESULT_LABEL),
                        2);
    const engine::Rect strip = RESULT_PAGE.getRect();
    m_pager = WNPager::create(strip.size(), m_patterns.size() > 1);
    m_pager->setPosition(strip.origin());
    // The divisor must be a float, as 1 / 20 in integers would be 0.
    m_pager->setNextIndexLengthPer(1 / 20.0f, 1);
    m_pager->getListView()->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_pager->setTouchPriority(TouchPriority::LIST + 1);  // below the buttons around the pages
    for (const EvolutionPattern& pattern : m_patterns) {
        Node* const page = Node::create();
        page->setContentSize(strip.size());
        // The pages are laid out in screen coordinates, while the pager stands at the strip's
        // origin. Moving them back by that origin cancels this out: with an origin at y 100,
        // something meant for y 130 sits at 30 in the page and so at 130 on the screen.
        addChildAt(page, EvolutionPage::create(m_base, pattern, events, m_buttons),
                   engine::Point() - strip.origin(), {0, 0});
        m_pager->addItem(page);
    }
    // After a reload there may be fewer patterns than before: page 2 becomes page 1 when two are
    // left. The subtraction is unsigned and would wrap round for an empty list, which build()
    // keeps away from here.
    m_page = std::min(m_page, m_patterns.size() - 1);
    // Returns to the former page without animation. The listener isn't registered yet, so the
    // arrows are set by hand at the end.
    m_pager->setIndex(static_cast<unsigned>(m_page), false);
    m_pager->registerEventListener(this);
    m_content->addChild(m_pager, 1);
    showArrows();
}

// With 3 patterns, page 0 hides the left arrow and page 2 the right one. Adding 1 on the left side
// avoids size() - 1, which is unsigned.
void EvolutionConfirmScene::showArrows() {
    m_left->setVisible(m_page > 0);
    m_right->setVisible(m_page + 1 < m_patterns.size());
}

void EvolutionConfirmScene::turn(int by) {
    if (!isBusy()) {
        SoundManager::playTapSE();
        // Adding -1 to an unsigned number wraps round to the right result, so 2 becomes 1. The
        // hidden arrows at both ends keep the index in range. m_page isn't touched here but
        // follows in pageIndexChanged().
        m_pager->setIndex(static_cast<unsigned>(m_page) + by, true);
    }
}

void EvolutionConfirmScene::pageIndexChanged(WNPager*, unsigned, unsigned newIndex) {
    m_page = newIndex;
    showArrows();
}

// The list view receives the touches on the pages, so the buttons lying there get theirs by way of
// m_buttons. Only the beginning asks isBusy(): a touch that has begun must still be able to end or
// be cancelled, even if the scene has become busy since.
void EvolutionConfirmScene::itemTouchBegan(WNListView*, WNListViewEventArgs* args) {
    if (args->touch && !isBusy()) {
        m_buttons.touchBegan(*args->touch);
    }
}

void EvolutionConfirmScene::itemTouchCancelled(WNListView*, WNListViewEventArgs*) {
    m_buttons.touchCancelled();
}

void EvolutionConfirmScene::itemTouchEnded(WNListView*, WNListViewEventArgs* args) {
    if (args->touch) {
        m_buttons.touchEnded(*args->touch);
    }
}

void EvolutionConfirmScene::itemLongTouched(WNListView*, WNListViewEventArgs*) {
    m_buttons.touchHeld();
}

// ---- questions ----------------------------------------------------------------------------------

void EvolutionConfirmScene::askForEvolution() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    // Fixes the choice for all the questions and the request. They read m_asked and not m_page,
    // which follows the pager.
    m_asked = m_page;
    const EvolutionPattern& pattern = m_patterns[m_asked];
    const EVOLUTION_STATE state = getEvolutionState(pattern, *m_base);
    const bool needsLevel = isOf(Model::EVOLUTION_TYPE_NOMAL);
    // A level that is too low stops only the ordinary type. For the others the text is there too,
    // but the check is passed over and the questions follow.
    if (const std::string obstacle = getObstacle(state);
        !obstacle.empty() && (state != EVOLUTION_LEVEL_TOO_LOW || needsLevel)) {
        popups().showNotice(obstacle, [this, state] {
            // Once the notice is closed, a lack of money leads on to the guide for coins. The
            // other obstacles end here.
            if (state == EVOLUTION_LACKS_MONEY) {
                MaterialGuidePopup::show(*this, {MaterialGuidePopup::COINS});
            }
        });
        return;
    }
    const auto checks = getEvolutionChecks(pattern, m_patterns.size(),
                                           getEvolvedCrews(*m_base, *pattern.afterCharacter),
                                           GrowingPlayer::self());
    // Replaces the whole queue, including questions left from an earlier round that ended with a
    // no.
    m_questions.assign(checks.begin(), checks.end());
    askNext();
}

void EvolutionConfirmScene::askNext() {
    // An empty queue means that each question got a yes, or that there was none to ask.
    if (m_questions.empty()) {
        evolve();
        return;
    }
    // Copied and taken off before it is asked, so that a yes finds the next question in front. A
    // no simply doesn't call askNext(), and the evolution isn't sent.
    const EvolutionCheck check = m_questions.front();
    m_questions.pop_front();
    ask(check);
}

void EvolutionConfirmScene::ask(EvolutionCheck check) {
    using enum EvolutionCheck;
    const EvolutionPattern& pattern = m_patterns[m_asked];
    const auto yes = [this] { askNext(); };
    // This check and the next one have ready-made popups and return early; the rest fill in the
    // common one below.
    if (check == CrewTooDear) {
        // Both answers are wrapped in closing() here, whereas the other popups are handed the
        // plain yes. The same function serves as the no button and as the second argument of
        // show().
        const auto no = popups().closing();
        const int kinds = getEvolvedCrews(*m_base, *pattern.afterCharacter).tooDear;
        popups().show(UtilityForPopup::createZurovezEraroDeckCostOverConfirmPopup(
                          kinds, popups().closing(yes), no, ScreenPopups::BUTTON_PRIORITY),
                      no);
        return;
    }
    if (check == StoredCrew) {
        popups().show(UtilityForPopup::createStoredCrewWarning(
            UtilityForPopup::StoredCrewLoss::Evolution, yes));
        return;
    }
    Popup popup{.buttons = {Popup::yes(yes), Popup::no()}};
    // The question about several patterns is only a reminder, so it gets neither the title nor the
    // look of a warning.
    if (check != SeveralPatterns) {
        popup.title = text::PLUS_ALERT;
        popup.isWarning = true;
    }
    switch (check) {
    case SeveralPatterns:
        popup.add({lines(
            {text::EVOLUTION_WARNING_3, text::EVOLUTION_WARNING_2, text::EVOLUTION_WARNING_1})});
        break;
    case Undoing:
        popup.add({8, text::DEGENERATION_WARNING_4, 8,
                   lines({text::DEGENERATION_WARNING_3, text::DEGENERATION_WARNING_2}), 8,
                   PopupRow::red(text::DEGENERATION_WARNING_1, PopupRow::FONT_PATTERN_10)});
        break;
    case WrongSupporter:
        popup.add({8, isOf(Model::EVOLUTION_TYPE_DEGENERATION)
                          ? text::SUPPORT_TARGET_ERROR_DEGENERATION
                          : text::SUPPORT_TARGET_ERROR});
        break;
    case TeamSkills: {
        RZPopupWindow::Items icons;
        for (const EvolutionPattern::Material& material : pattern.materials) {
            // A material may have no character, which is tested before its skills are read. Those
            // without team skills are left out of the row.
            if (material.character && !material.character->optionSkills.empty()) {
                icons.push_back(UtilityForCharacter::createIconWithCounts(*material.character));
            }
        }
        // Takes out null entries, so the row is built only from icons that exist.
        std::erase(icons, nullptr);
        popup.add({8, lines({text::HAS_TEAMSKILL_ALERT_1, text::HAS_TEAMSKILL_ALERT_2,
                             PopupRow::characters(icons)})});
        // Replaces the yes and no set above. Cancel has no action of its own, so the questions
        // stop there, and it also answers the back key.
        popup.buttons = {Popup::ok([this] { askNext(); }),
                         {.label = rzresource::common::CANCEL_STR, .isBack = true}};
        break;
    }
    case Plus: {
        // Adds up what all the materials bring, so two with an attack plus of 3 and 5 are put to
        // the player as 8. Materials without a character add nothing.
        PlusValues added;
        for (const EvolutionPattern::Material& material : pattern.materials) {
            if (material.character) {
                const PlusValues plus = getPlusValues(*material.character);
                added.stamina += plus.stamina;
                added.attack += plus.attack;
                added.healing += plus.healing;
            }
        }
        popup.add(PowerUpQuestions::createPlusRows(
            *m_base, added,
            {.heading = join({&text::PLUS_STR_1, &text::PLUS_STR_2}),
             .question = text::PLUS_REMAIN_CONFIRM}));
        break;
    }
    // Both have returned above. They are listed so that the switch still names each check.
    case CrewTooDear:
    case StoredCrew: break;
    }
    popups().show(popup);
}

// ---- the request --------------------------------------------------------------------------------

void EvolutionConfirmScene::evolve() {
    // Turned down before the request goes out. After a success it stays that way for the result
    // scene; after a failure evolved() turns it up again.
    SoundManager::setVolumeBGM(GrowthWays::QUIET_MUSIC);
    askServer(
        this,
        [this](RZHttpAgent& agent, GiftsCallback done) {
            // Uses the page noted in m_asked, the same one that the questions were about.
            executeEvolution(*m_base, m_patterns[m_asked], agent, std::move(done));
        },
        [this](ASYNC_RESULT result, const std::vector<QuestResult::Bonus>& gifts) {
            evolved(result, gifts);
        });
}

void EvolutionConfirmScene::evolved(ASYNC_RESULT result,
                                    const std::vector<QuestResult::Bonus>& gifts) {
    if (result == ASYNC_RESULT_SUCCESS) {
        // Hands over the character as he was before the evolution, along with the pattern that was
        // carried out, so the result scene has both sides.
        replaceScene(new EvolutionResultScene(m_context, m_base, m_patterns[m_asked], gifts));
        return;
    }
    SoundManager::setVolumeBGM(GrowthWays::USUAL_MUSIC);
    // If readNewsFirst() returns true, the scene leaves it at that. Otherwise everything is read
    // and drawn again, as the patterns and materials on show may be out of date.
    if (!readNewsFirst(*this, result)) {
        load();
    }
}
