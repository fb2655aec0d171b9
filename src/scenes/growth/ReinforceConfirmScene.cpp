/*
 * Shows a power-up before it happens and carries it out. On entry the base is brought up to date,
 * his pictures are loaded and only then is the screen built; begin() checks the choice and shows a
 * first help or the popup for plus points. Pressing the button works through a queue of questions,
 * after which powerUp() sends a start request and then an execute request. The context, shared
 * with the neighbouring scenes, holds the base, materials, levels and plus points. A backup kept
 * by ReinforceManager tells whether an earlier power-up still waits for a decision or whether an
 * unanswered one took place.
 */
#include "scenes/growth/ReinforceConfirmScene.h"

#include <array>

#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/UserCharacterModel.h"
#include "engine/Sprite.h"
#include "scenes/growth/ConfirmBoard.h"
#include "scenes/growth/GrowthWays.h"
#include "scenes/growth/MaterialGuidePopup.h"
#include "scenes/growth/PlusPointPopup.h"
#include "scenes/growth/PotentialLevelPopup.h"
#include "scenes/growth/PowerUpQuestions.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceMaterialSelectScene.h"
#include "scenes/growth/ReinforceResultScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/reinforce_confirm.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/layout/reinforce_confirm_scene.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZNodeAnimator.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::reinforce_confirm_scene;
using Selection = ReinforceSelectedCharacterData;
using engine::Point;
namespace text = rzresource::reinforce_confirm;

namespace {

constexpr int kHelpHeight = 250;

// The kind is used as an index, so the titles must stand in the order of REINFORCE_KIND. A value
// past the end makes at() throw instead of reading beyond the array.
const rzresource::StringResource& titleOf(REINFORCE_KIND kind) {
    static constexpr std::array kTitles = {
        &text::REINFORCEMENT_LEVEL,
        &text::REINFORCEMENT_OPTION_SKILL,
        &text::REINFORCEMENT_SUPPORT_SKILL,
        &text::REINFORCEMENT_POTENTIAL_SKILL,
        &text::REINFORCEMENT_SKILL,
        &text::REINFORCEMENT_STATUS,
        &text::REINFORCEMENT_PIRATES_SKILL,
        &text::REINFORCEMENT_LEVEL_LIMIT_BREAK,
        &text::REINFORCEMENT,
    };
    return *kTitles.at(kind);
}

}  // namespace

// ---- the way in ---------------------------------------------------------------------------------

void ReinforceConfirmScene::initAppearance() {
    setBackground();
    setSceneTitleWithBackButton(titleOf(m_context->kind), true,
                                {.text = UtilityForScene::title::MINI});
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    // The levels belong to materials that were chosen earlier.
    m_context->potentialSkillLevels.clear();
    // A power-up with plus points uses no materials, so leftovers from another kind must not count
    // in the checks or be sent along.
    if (isForStatus()) {
        m_context->selection.deleteAllMaterials();
    }
    // The rest of the entry runs as a chain: takeBase() follows the update, and build() follows
    // the loading of pictures.
    GrowthWays::bringUpToDate(*this, m_context->selection.getBaseCharacter()->userCharacterId,
                              [this] { takeBase(); });
}

// Replaces the base in the context, since the update may have changed him. If he can't be created,
// the old data stays so that the screen can still be built, and begin() then checks whether he
// still exists.
void ReinforceConfirmScene::takeBase() {
    Selection& selection = m_context->selection;
    std::shared_ptr<const CharacterDataDetail> base =
        CharacterDataFactory::createHoldCharacter(selection.getBaseCharacter()->userCharacterId);
    if (base) {
        // Read before the move empties base.
        const int kind = base->characterId;
        selection.addBaseCharacter(std::move(base), createCharacterFinalReinforce(kind));
    }
    const int id = selection.getBaseCharacter()->getActualCharacterId();
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, {id},
                  {this, &ReinforceConfirmScene::build});
}

// Runs once the pictures are there. The back key is enabled and begin() called only at the end,
// because begin() may open popups or leave the scene.
void ReinforceConfirmScene::build() {
    getBaseLayer()->addChild(
        ConfirmBoard::create(*m_context, [this](const Explanation& explanation) {
            if (!isBusy()) {
                const Selection& selection = m_context->selection;
                // The final form comes from the selection at the time of the tap, not from when
                // the board was made.
                explain(*this, {selection.getBaseCharacter(), 0, selection.getFinalForm()},
                        explanation);
            }
        }));
    addButtons();
    addMaterials();
    addHelpButton();
    startFade();
    m_isBackKeyEnabled = true;
    begin();
}

// Also called after a refused request, so it has to work on a screen that is already built. The
// order counts: a choice that no longer holds ends the scene before anything is asked. When a
// first help appears, the plus points are not asked for here; showHelp() does so when its help
// closes.
void ReinforceConfirmScene::begin() {
    const Selection& selection = m_context->selection;
    if (!isValid()) {
        GrowthWays::leaveInvalid(*this);
    } else if (!Selection::isValidBaseCharacter(*selection.getBaseCharacter(),
                                                selection.getFinalForm().get())) {
        popups().showNotice(text::CANT_REINFORCE,
                            [this] { replaceScene(new ReinforceBaseSelectScene()); });
    } else if (!showFirstHelp() && isForStatus()) {
        askForPlusPoints();
    }
}

bool ReinforceConfirmScene::isValid() const {
    // A copy, so that dropping entries here leaves the real choice alone.
    Selection selection = m_context->selection;
    const size_t chosen = selection.getEntries().size();
    selection.dropUnavailable();
    // If any material was dropped, the counts differ: with five chosen and one no longer
    // available, 4 is not 5 and the choice is invalid as a whole.
    return UserCharacterModel::isExistCharacter(selection.getBaseCharacter()->userCharacterId) &&
           selection.getEntries().size() == chosen;
}

void ReinforceConfirmScene::callbackFromPopScene() {
    if (!isValid()) {
        GrowthWays::leaveInvalid(*this);
    } else if (isForStatus() && !popups().isOpen()) {
        // Only when no popup is open, or a second one for plus points would lie on top of the
        // first.
        askForPlusPoints();
    }
}

void ReinforceConfirmScene::backButtonPressed() {
    SoundManager::playTapSE();
    // With plus points there was no scene for materials on the way here, so the player returns to
    // where he came from.
    replaceScene(isForStatus() ? GrowthWays::createOrigin(m_context)
                               : new ReinforceMaterialSelectScene(m_context));
}

// ---- what is shown ------------------------------------------------------------------------------

void ReinforceConfirmScene::addButtons() {
    const auto add = [this](RZMenuItemSprite* item, const TapAction& tap) {
        item->setCallback(tap);
        getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST));
    };
    RZMenuItemSprite* figure = UtilityForLayout::createBlankRZMenuItemFromRZLayout(BASE_CHARACTER);
    // The figure reacts only to a long tap; its normal tap gets an empty action below.
    figure->setLongTapTarget([this] { look(*m_context->selection.getBaseCharacter(), false); });
    add(figure, {});
    add(UtilityForLayout::createRZMenuItemSpriteFromRZLayout(BASE_EDIT_BTN),
        {this, &ReinforceConfirmScene::changeBase});
    add(RZCommonButton::createLargeButton(text::DO_REINFORCE, RZCommonButton::BUTTON_RED,
                                          FontCodes::FONT_COLOR_NORMAL, &REINFORCE_BUTTON),
        {this, &ReinforceConfirmScene::askForPowerUp});
}

void ReinforceConfirmScene::changeBase() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        replaceScene(
            new ReinforceBaseSelectScene(m_context, ReinforceBaseSelectScene::For::OtherBase));
    }
}

// Tied to every slot, also the blank ones, so a tap anywhere in the box leads to the choice of
// materials.
void ReinforceConfirmScene::changeMaterials() {
    if (!isBusy() && !isForStatus()) {
        SoundManager::playTapSE();
        replaceScene(new ReinforceMaterialSelectScene(m_context, true));
    }
}

void ReinforceConfirmScene::look(const CharacterDataLite& character, bool isMaterial) {
    if (!isBusy()) {
        CharacterVisit visit = isMaterial ? CharacterVisit::toBeSpent() : CharacterVisit::picker();
        // Growth is turned off for this visit, so that nobody in the prepared power-up can be
        // changed from his page.
        visit.canGrow = false;
        visit.of(character.userCharacterId).open(*this);
    }
}

void ReinforceConfirmScene::addMaterials() {
    const Selection& selection = m_context->selection;
    m_materials = DetailBoard::create({});
    getBaseLayer()->addChild(m_materials);
    m_materials->addPicture(MATERIAL_BOX);
    // Two texts in one place take turns.
    const auto addTurns = [this](const rzlayout::Layout& place, const std::string& gain,
                                 const std::string& loss) {
        const engine::Rect box = place.getRect();
        // Both texts are anchored at their lower left corner, so they start at the same point when
        // they take turns.
        const auto create = [&](const std::string& words, FontCodes::FONT_COLOR color) {
            RZLabelTTF* label = RZLabelTTF::createWithColor(words, place.getFontPattern(), color);
            label->setAnchorPoint({0, 0});
            return label;
        };
        // Without a loss there is no second label, and the gain stands alone.
        RZNodeAnimator* turns = RZNodeAnimator::createWithSprites(
            create(gain, FontCodes::FONT_COLOR_NORMAL),
            loss.empty() ? nullptr : create(loss, FontCodes::FONT_COLOR_RED));
        constexpr float kBelowIcons = 33;
        turns->setPosition({box.x, box.y - kBelowIcons});
        m_materials->addChild(turns);
        turns->startAnimation();
    };
    const auto format = [](const rzresource::StringResource& record, int64_t amount) {
        // An empty text for 0 is what tells addTurns() that nothing is lost.
        return amount > 0 ? formatText(record.get(), static_cast<int>(amount)) : std::string();
    };
    addTurns(MATERIAL_CRELL_INFO, formatText(text::NEEDED_MONEY.get(), selection.getNeedCrellin()),
             "");
    addTurns(MATERIAL_EXP_INFO,
             formatText(text::OBTAIN_EXP.get(), static_cast<int>(selection.getAllMaterialsExp())),
             format(text::OBTAIN_OVER_EXP, selection.getOverExp()));
    const CharacterDataLite& base = *selection.getBaseCharacter();
    // Shown only if the base has at least one of the three abilities.
    if (base.piratesActiveSkillId > 0 || base.piratesPassiveSkillId > 0 ||
        base.piratesGpAbilityId > 0) {
        addTurns(PIRATES_EXP_INFO,
                 formatText(text::OBTAIN_PIRATES_POINT.get(),
                            selection.getAllMaterialsZurovezEraroPoint()),
                 format(text::OBTAIN_OVER_PIRATES_POINT, selection.getOverZurovezEraroPoint()));
    }
    const rzlayout::Layout* const slots[] = {
        &MATERIAL_CHARACTER_1, &MATERIAL_CHARACTER_2, &MATERIAL_CHARACTER_3, &MATERIAL_CHARACTER_4,
        &MATERIAL_CHARACTER_5, &MATERIAL_CHARACTER_6, &MATERIAL_CHARACTER_7, &MATERIAL_CHARACTER_8,
        &MATERIAL_CHARACTER_9, &MATERIAL_CHARACTER_10};
    for (size_t slot = 0; slot < std::size(slots); ++slot) {
        addMaterial(slot, slots[slot]->getCenterPoint());
    }
}

// The slots fill from the front. With three entries, slots 0 to 2 show materials, slot 3 invites
// the player to add one, and the others are blank. With plus points there is no such invitation.
void ReinforceConfirmScene::addMaterial(size_t slot, const Point& place) {
    const auto& entries = m_context->selection.getEntries();
    RZCharacterIconSprite* icon = nullptr;
    if (slot < entries.size()) {
        const CharacterDataDetail& material = *entries[slot].material;
        icon = RZCharacterIconSprite::createAsChosen(material);
        icon->addMultipliedNumber(entries[slot].units);
        icon->addPlusNumber();
        icon->addVersusIcon();
        icon->addTeamSkillCount();
        m_marks.addTo(*icon, material);
        addSameCharacterBonus(*icon, material);
    } else if (slot == entries.size() && !isForStatus()) {
        icon = UtilityForCharacter::createAddNormalCharacterIconSprite();
    }
    if (!icon) {
        icon = UtilityForCharacter::createBlankNormalCharacterIconSprite();
    }
    RZMenuItemSprite* item = RZMenuItemSprite::create(icon);
    item->setPosition(place);
    item->setCallback({this, &ReinforceConfirmScene::changeMaterials});
    if (slot < entries.size()) {
        // The closure holds the material itself and not its place in the list, so it doesn't
        // depend on the list staying the same.
        item->setLongTapTarget(
            [this, material = entries[slot].material] { look(*material, true); });
    }
    m_materials->addChild(UtilityForLayout::packageCommonButton(item, TouchPriority::LIST));
}

// What a material gives beside experience, for being the same character as the base.
void ReinforceConfirmScene::addSameCharacterBonus(RZCharacterIconSprite& icon,
                                                  const CharacterDataDetail& material) const {
    const Selection& selection = m_context->selection;
    if (!selection.isSameLevelLimitBreakToBaseCharacter(material)) {
        return;
    }
    const CharacterDataDetail& base = *selection.getBaseCharacter();
    // What each composition adds to the luck. The first test wins, so a base to whom both apply
    // gets 2.
    const int luckForEach = base.isChoVantraCharacter()      ? 2
                            : base.isGashaLimitedCharacter() ? 1
                                                             : 0;
    // The material counts as one composition, plus those already made into it. With a count of 2
    // there are 3; at 2 luck for each and a luckDropCount of 1, the icon gets 1 + 2 * 3 = 7.
    const int compositions = material.levelLimitBreakCompositionCount + 1;
    icon.addSameCharacterBonus(selection.isSameEvolutionRootToBaseCharacter(material),
                               material.luckDropCount + luckForEach * compositions, compositions);
}

// ---- help ---------------------------------------------------------------------------------------

void ReinforceConfirmScene::addHelpButton() {
    static constexpr const char* kArena = "zurovezeraro_status_help_04.png";
    static constexpr const char* kLevelLimit = "levelUpperLimit_help_01.png";
    // The same three cases decide the picture here and the help behind the button below, so a new
    // kind has to be added in both places.
    const char* const picture =
        m_context->kind == REINFORCE_ARENA_SKILL         ? "reinforce_zurovezeraro_exp_btn_help.png"
        : m_context->kind == REINFORCE_LEVEL_LIMIT_BREAK ? "reinforce_levelUpperLimit_btn_help.png"
                                                         : "common_sort_hpw_teamskill.png";
    RZCommonButton* button = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL,
        &rzlayout::common::TITLE_FUNCTION_BUTTON);
    button->setTextLabelSprite(UtilityForLayout::safeCreateForCCSprite(picture));
    button->setCallback([this] {
        if (isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        m_context->kind == REINFORCE_ARENA_SKILL         ? showHelp(kArena)
        : m_context->kind == REINFORCE_LEVEL_LIMIT_BREAK ? showHelp(kLevelLimit)
                                                         : showTeamSkillHelp(true);
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
}

void ReinforceConfirmScene::showHelp(const char* file) {
    // The callback brings a power-up with plus points back to its question, also after the first
    // help, where begin() had left it out.
    showHelpPictures(*this, {file}, kHelpHeight, [this] {
        // If the popup for plus points is open below the help, what is chosen there stays.
        if (isForStatus() && !popups().isOpen()) {
            askForPlusPoints();
        }
    });
}

void ReinforceConfirmScene::showTeamSkillHelp(bool showsAll) {
    std::vector<std::string> pages = {"teamskill_help_skillset.png"};
    if (showsAll) {
        // The page for the skill set goes in the middle. The new list copies pages.front() before
        // the assignment discards the old one.
        pages = {"teamskill_help.png", pages.front(), "teamskill_help_useskill.png"};
    }
    showHelpPictures(*this, pages, kHelpHeight);
}

// Shows one help at most, and first one that belongs to this kind of power-up.
bool ReinforceConfirmScene::showFirstHelp() {
    const Selection& selection = m_context->selection;
    const auto arena = [&] {
        if (selection.getAllMaterialsZurovezEraroPoint() < 1 ||
            ShownFlags::isShowedZurovezEraroPointHelp()) {
            return false;
        }
        // Marked as shown only when it is about to appear, so a help that has to wait keeps its
        // turn for a later visit.
        ShownFlags::updateShowedZurovezEraroPointHelpFlag(true);
        showHelp("zurovezeraro_status_help_04.png");
        return true;
    };
    const auto teamSkills = [&] {
        if (!selection.isGetTeamSkill() ||
            selection.getBaseCharacter()->getMaxOptionSkillCount() == 0 ||
            ShownFlags::isShowedTeamskillHelp()) {
            return false;
        }
        ShownFlags::updateShowedTeamskillHelpFlag(true);
        showTeamSkillHelp(false);
        return true;
    };
    const auto levelLimit = [&] {
        // Both are needed: a base whose level limit can be broken and at least one material that
        // counts towards it.
        if (!selection.getBaseCharacter()->levelLimitBreakEnabled ||
            selection.getAllMaterialsLevelLimitBreakCount() < 1 ||
            ShownFlags::isShowedLevelLimitBreakHelp()) {
            return false;
        }
        ShownFlags::updateShowedLevelLimitBreakHelpFlag(true);
        showHelp("levelUpperLimit_help_01.png");
        return true;
    };
    // The first help that shows itself ends the chain, so the others keep their flags. The one for
    // this kind is tried first, then the rest in fixed order. It may be tried twice, which does no
    // harm, as a refusal changes nothing. For REINFORCE_LEVEL_LIMIT_BREAK the order is levelLimit,
    // teamSkills, levelLimit, arena.
    return (m_context->kind == REINFORCE_ARENA_SKILL && arena()) ||
           (m_context->kind == REINFORCE_LEVEL_LIMIT_BREAK && levelLimit()) || teamSkills() ||
           levelLimit() || arena();
}

// ---- questions ----------------------------------------------------------------------------------

void ReinforceConfirmScene::askForPowerUp() {
    if (isBusy()) {
        return;
    }
    // Plus points have their own popup with its own checks, so the queue of questions is not used
    // for them.
    if (isForStatus()) {
        askForPlusPoints();
        return;
    }
    if (m_context->selection.getEntries().empty()) {
        return;
    }
    SoundManager::playTapSE();
    const auto checks = getPowerUpChecks(*m_context, GrowingPlayer::self());
    // Replaces whatever an earlier attempt left behind, for instance when the player said "no"
    // halfway.
    m_questions.assign(checks.begin(), checks.end());
    askNext();
}

// Takes one check from the queue, and each "yes" calls this again for the next; the requests start
// only when the queue is empty. With two questions queued, two answers of "yes" lead to powerUp(),
// while a "no" to either simply ends the chain.
void ReinforceConfirmScene::askNext() {
    if (m_questions.empty()) {
        powerUp();
        return;
    }
    const PowerUpCheck check = m_questions.front();
    // Removed before it is asked, so the answer finds the next check at the front.
    m_questions.pop_front();
    if (check == PowerUpCheck::PotentialLevels) {
        askForPotentialLevels();
        return;
    }
    PowerUpQuestions::ask(*this, check, m_context->selection, [this, check] {
        // A check that is no question ends the chain here, as the power-up can't go ahead. For
        // missing coins the player is shown where to get some.
        if (PowerUpQuestions::isQuestion(check)) {
            askNext();
        } else if (check == PowerUpCheck::Coins) {
            showCoinGuide();
        }
    });
}

void ReinforceConfirmScene::askForPotentialLevels() {
    popups().show(createPotentialLevelPopup(getPotentialLevels(m_context->selection),
                                            [this](const std::map<int, int>& levels) {
                                                // The levels must be in the context before the chain
                                                // goes on, since the last step sends that context.
                                                m_context->setPotentialSkillLV(levels);
                                                askNext();
                                            }));
}

void ReinforceConfirmScene::askForPlusPoints() {
    const auto choose = [this](const PlusValues& added, int64_t cost) {
        // Opens the popup once more. Both answers to a notice lead here, except that "yes" for
        // missing coins goes through the guide first.
        const auto again = [this] { askForPlusPoints(); };
        // The cost is checked before an empty choice, and against the coins held at this moment.
        if (cost > GrowingPlayer::self().coins) {
            PowerUpQuestions::ask(
                *this, PowerUpCheck::Coins, m_context->selection, [this] { showCoinGuide(); },
                again);
        } else if (added.total() == 0) {
            PowerUpQuestions::ask(*this, PowerUpCheck::NoPlusPoints, m_context->selection, again,
                                  again);
        } else {
            // Stored first, because powerUp() takes the points from the context.
            m_context->statusUp = added;
            powerUp();
        }
    };
    const PlusPointPopup question{
        .chosen = choose,
        .cancelled = [this] { replaceScene(GrowthWays::createOrigin(m_context)); },
        .help = [this] { showHelp("wataame_help_01.png"); }};
    popups().show(question.create(*m_context->selection.getBaseCharacter()));
}

void ReinforceConfirmScene::showCoinGuide() {
    // With plus points the guide has taken the place of the popup, so that one must come back when
    // the guide is done. Otherwise the player is left on the confirm screen and can press the
    // button again.
    MaterialGuidePopup::show(*this, {MaterialGuidePopup::COINS}, [this] {
        if (isForStatus()) {
            askForPlusPoints();
        }
    });
}

// ---- the requests -------------------------------------------------------------------------------

void ReinforceConfirmScene::powerUp() {
    // A new one would write over the record of a choice that is still open.
    if (ReinforceManager::isExistBackupData()) {
        askForOpenChoice();
        return;
    }
    // First of two requests: execute() follows only if this one succeeds. A failure here goes
    // straight to refused(), without asking whether the power-up took place.
    askServer(
        this,
        [this](RZHttpAgent& agent, AsyncCallback done) {
            ReinforceManager::reinforceStart(m_context, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? execute() : refused(result);
        });
}

// Deals with the record of an earlier power-up before a new one may start. What the server says
// about it decides whether the player is sent to that result or the new power-up goes ahead.
void ReinforceConfirmScene::askForOpenChoice() {
    const Context open = ReinforceManager::restoreContext();
    if (!open) {
        // A record that can't be restored is of no use, and powerUp() would come back here as long
        // as it exists.
        ReinforceManager::clearBackup();
        powerUp();
        return;
    }
    askServer(
        this,
        [open](RZHttpAgent& agent, SessionCallback done) {
            ReinforceManager::reinforceRecovery(open, agent, std::move(done));
        },
        [this, open](SessionState state) {
            // An undecided result has to be settled first, so the new power-up is given up and the
            // old context goes to the result scene.
            if (state == SessionState::Exists && open->isUndecided()) {
                // m_context is not handed on; the scene works with the restored context.
                replaceScene(new ReinforceResultScene(open));
            } else if (state != SessionState::Unknown) {
                // Either the session is gone or its choice was made, so the record may go. If the
                // state is unknown, nothing is deleted or started, and the player can try again.
                ReinforceManager::clearBackup();
                powerUp();
            }
        });
}

void ReinforceConfirmScene::execute() {
    askServer(
        this,
        [this](RZHttpAgent& agent, AsyncCallback done) {
            ReinforceManager::reinforceExecute(m_context, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) { executed(result); });
}

// Tells three outcomes apart: done, refused, and no clear answer. Only a plain failure proves that
// nothing happened, so only then is the record deleted.
void ReinforceConfirmScene::executed(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        replaceScene(new ReinforceResultScene(m_context));
    } else if (result == ASYNC_RESULT_FAILURE) {
        // Left in place, it would send the next attempt through askForOpenChoice().
        ReinforceManager::clearBackup();
        refused(result);
    } else {
        askWhetherItHappened();
    }
}

// Without an answer the power-up may have been done: a second one would cost other materials.
void ReinforceConfirmScene::askWhetherItHappened() {
    // The record is the only thing to ask the server with. Without it the outcome can't be
    // learned, so the player starts over from the title.
    const Context context = ReinforceManager::restoreContext();
    if (!context) {
        goToTitle();
        return;
    }
    askServer(
        this,
        [context](RZHttpAgent& agent, SessionCallback done) {
            ReinforceManager::reinforceRecovery(context, agent, std::move(done));
        },
        [this, context](SessionState state) {
            if (state == SessionState::Exists) {
                // The result scene gets the restored context, so where the player came from and
                // the kind of power-up are carried over from the running one.
                context->origin = m_context->origin;
                context->kind = m_context->kind;
                replaceScene(new ReinforceResultScene(context));
            } else if (state == SessionState::Gone) {
                // The server has no such session, so this counts as a plain refusal. The record is
                // still there; the next attempt finds it in powerUp() and clears it by way of
                // askForOpenChoice().
                refused(ASYNC_RESULT_FAILURE);
            } else {
                // Still no answer: staying here would let the player start a second power-up while
                // the first may have gone through.
                goToTitle();
            }
        });
}

void ReinforceConfirmScene::refused(ASYNC_RESULT result) {
    // Unless the news takes over, begin() checks the choice again, as the refusal may mean that
    // the base or a material is no longer available. With plus points it also opens their popup
    // again.
    if (!readNewsFirst(*this, result)) {
        begin();
    }
}
