/*
 * Runs the screen on which a character's limit-break cells are chosen and opened, proficiency is
 * raised and the arena limit break is done. load() fetches the character afresh, waits for the
 * pictures and has build() set up everything below m_content again. Requests go through
 * askServer(); after a success an animation plays behind a shield, the new state appears in the
 * middle of it, and load() follows at the end. m_character is a snapshot that renew() replaces,
 * and m_board is worked out from it, so the board must be made anew whenever the snapshot changes.
 * The map keeps pointing to m_board.
 */
#include "scenes/growth/LimitBreakScene.h"

#include <utility>

#include "data/character/ArenaStatus.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterGrowth.h"
#include "data/growth/ArenaLimitBreakPrice.h"
#include "data/growth/ItemGrowth.h"
#include "db/models/master/arena/MstPiratesLimitBreakModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/user/ShownFlags.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/LimitBreakMap.h"
#include "scenes/growth/LimitBreakPopups.h"
#include "scenes/growth/MaterialGuidePopup.h"
#include "sound/SoundManager.h"
#include "text/limit_break.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/DetailBoard.h"
#include "ui/character/OwnedItemsPopup.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZCompactLabelAtlas.h"
#include "ui/layout/common.h"
#include "ui/layout/limit_break.h"
#include "ui/layout/limit_break_map.h"
#include "ui/layout/reinforce_confirm_scene.h"
#include "ui/popup/HelpTopics.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/Shield.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::limit_break;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
namespace text = rzresource::limit_break;

namespace {

// Shared by the button, the orbs that fly to it and the film that plays over it, all in the
// coordinates of m_content.
constexpr Point kArenaButton{40, 95};
// The usable button lies exactly on the picture of the disabled one, so both take their place from
// here.
constexpr Point kOpenButton{160, 98};

const RZCompactLabelAtlas::Option kLevelDigits{"font_number_pirateslimit.png", 7, 12, 7, 42};

// One of the help pages, and also shown alone when touchCell() meets an extension for the first
// time.
const std::string kExtensionHelp = "limitbrake_help_03.png";

RZMenuItemSprite* createButton(const std::string& file, const Point& place) {
    RZMenuItemSprite* button = RZMenuItemSprite::create(safeCreateForCCSprite(file));
    button->enableTapAnimation();
    button->setPosition(place);
    return button;
}

}  // namespace

// ---- the way in ---------------------------------------------------------------------------------

void LimitBreakScene::initAppearance() {
    setSceneTitleWithBackButton(text::SCENE_TITLE, true);
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setInformationBarText(text::INFORMATION_BAR);
    m_character = m_context->selection.getBaseCharacter();
    // The first load() waits until this is through, since it reads the character's record.
    GrowthWays::bringUpToDate(*this, m_character->userCharacterId, [this] { load(); });
}

// Also the last step after each successful action and the way back after a failed one, so it must
// cope with being run again and again.
void LimitBreakScene::load() {
    // The character may no longer be held by now; then the screen is left before anything is built
    // from the old record.
    if (!renew()) {
        GrowthWays::leaveInvalid(*this);
        return;
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, {m_character->characterId},
                  {this, &LimitBreakScene::build});
}

// Tells whether the character is still held. If not, the old record stays, so that m_character is
// not null for whatever is still running.
bool LimitBreakScene::renew() {
    const Record now = CharacterDataFactory::createHoldCharacter(m_character->userCharacterId);
    if (now) {
        m_character = now;
    }
    return now != nullptr;
}

void LimitBreakScene::build() {
    // Who comes back finds the board as he has left it.
    const auto chosen = m_board ? m_board->getChosen() : std::nullopt;
    // Has to be read before m_content is removed, because the map is one of its children and goes
    // with it.
    const auto scrolled = m_map ? std::optional(m_map->getScroll()) : std::nullopt;
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = Node::create();
    // The figures went with the old content. If the pointer were kept, showProficiency() would try
    // to remove a node that is gone.
    m_figures = nullptr;
    getBaseLayer()->addChild(m_content);
    m_board.emplace(*m_character, LimitBreakBoard::Means::self(), Clock::wallSeconds());
    // Chooses the same place again on the new board. Whether that still leaves a choice is for the
    // board to say, so the open button asks it again below.
    if (chosen) {
        m_board->tap(*chosen);
    }
    const Point middle = UtilityForKorvel::getGameWindowCenter();
    addChildAt(m_content, safeCreateForCCSprite(LIMIT_BREAK_BG.getFilename()), middle);
    // The character stands behind it, and all else before it.
    Sprite* const ground = safeCreateForCCSprite(SPHERE_MAP_BG.getFilename());
    ground->setPosition(middle);
    m_content->addChild(ground, 1);
    addCharacter();
    addProficiency();

    m_map = LimitBreakMap::create(
        *m_board,
        {.tapped =
             [this](size_t place) {
                 touchCell(place, Touched::Tapped, [this, place] {
                     // If the board does not take the tap, nothing is drawn again and no sound is
                     // played.
                     if (m_board->tap(place)) {
                         if (m_board->getCells()[place].state != LimitBreakBoard::State::Opened) {
                             SoundManager::playTapSE();
                         }
                         m_map->show();
                         // Follows each change of choice; where nothing is chosen, the disabled
                         // picture underneath shows.
                         m_open->setVisible(m_board->getChosen().has_value());
                     }
                 });
             },
         .pressed =
             [this](size_t place) {
                 touchCell(place, Touched::Held, [=, this] { explain(place); });
             }});
    m_content->addChild(m_map, 1);
    if (scrolled) {
        m_map->setScroll(*scrolled);
    } else {
        // On the first visit the map goes to the last cell opened. The sequence counts from 1 and
        // places from 0: with 5 cells opened it is place 4, and with none it is place 0.
        m_map->scrollTo(std::max(m_character->limitBreakSequence - 1, 0));
    }
    // These parts lie at 2, over the map at 1, so that the cells scroll away beneath them.
    const auto addPart = [this](const rzlayout::Layout& layout, const Point& place) {
        Sprite* picture = safeCreateForCCSprite(layout.getFilename());
        picture->setPosition(place);
        m_content->addChild(picture, 2);
    };
    addPart(rzlayout::limit_break_map::MAP_SEPARATOR_SPRITE, {middle.x, 304});
    addPart(rzlayout::limit_break_map::BUTTON_BG_SPRITE, {middle.x, 99});
    // Always there, beneath the real button at 3. Hiding m_open is therefore enough to make the
    // button look disabled.
    addPart(rzlayout::limit_break_map::DISABLE_BUTTON_SPRITE, kOpenButton);
    RZMenuItemSprite* open =
        createButton(rzlayout::limit_break_map::ENABLE_BUTTON_SPRITE.getFilename(), kOpenButton);
    open->setCallback({this, &LimitBreakScene::askToOpen});
    // m_open is the package around the button, so hiding it takes the button along.
    m_open = UtilityForLayout::packageCommonButton(open, TouchPriority::LIST);
    m_open->setVisible(m_board->getChosen().has_value());
    m_content->addChild(m_open, 3);
    addArenaButton();
    m_isBackKeyEnabled = true;
    // build() runs again after each action, but the fade and the help belong to the first time
    // only.
    if (!std::exchange(m_wasWelcomed, true)) {
        startFade();
        welcome();
    }
}

void LimitBreakScene::welcome() {
    RZCommonButton* help = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL,
        &rzlayout::common::TITLE_FUNCTION_BUTTON);
    help->setTextLabelSprite(safeCreateForCCSprite(HELP_BUTTON_SPRITE.getFilename()));
    const std::vector<std::string> pages = {"limitbrake_help_01.png", "limitbrake_help_02.png",
                                            kExtensionHelp, "limitbrake_help_04.png"};
    help->setCallback([this, pages] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            showHelp(pages);
        }
    });
    // Hangs on the base layer and not on m_content, so it outlives each rebuild. That is why
    // welcome() must run just once; a second call would put another button on top.
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(help, TouchPriority::LIST), 5);
    if (!ShownFlags::isShowedLimitBreakHelp()) {
        // The flag is set before the pages open, so they do not come up by themselves again even
        // if the player leaves in the middle.
        ShownFlags::updateShowedLimitBreakHelpFlag(true);
        showHelp(pages);
    }
}

void LimitBreakScene::showHelp(std::vector<std::string> pages) {
    constexpr int kHeight = 240;
    showHelpPictures(*this, pages, kHeight);
}

void LimitBreakScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(GrowthWays::createOrigin(m_context));
}

// ---- the character ------------------------------------------------------------------------------

void LimitBreakScene::addCharacter() {
    const Point place{UtilityForKorvel::getGameWindowCenter().x, 365};
    addChildAt(m_content, safeCreateForCCSprite(CHARACTER_BG.getFilename()), place);
    RZMenuItemSprite* figure = RZMenuItemSprite::create(
        UtilityForCharacter::createCroppingCharacterEntireSprite(m_character->characterId));
    figure->setPosition(rzlayout::reinforce_confirm_scene::BASE_CHARACTER.getCenterPoint());
    figure->setLongTapTarget([this] {
        if (!isBusy()) {
            CharacterVisit visit = CharacterVisit::picker();
            visit.canGrow = false;
            visit.of(m_character->userCharacterId).open(*this);
        }
    });
    // Added without a z-order, and so below the ground of the map, which has 1.
    m_content->addChild(UtilityForLayout::packageCommonButton(figure, TouchPriority::LIST));
    addChildAt(m_content, safeCreateForCCSprite(STATUS_BG.getFilename()), place);
    DetailBoard* names = DetailBoard::create({});
    names->addText(m_character->name, CHARACTER_NAME_LABEL);
    if (!m_character->subName.empty()) {
        names->addText(m_character->subName, CHARACTER_SUB_NAME_LABEL);
    }
    m_content->addChild(names, 1);
}

void LimitBreakScene::addProficiency() {
    const int now = m_character->proficiency;
    const int most = m_character->getMaxProficiency();
    const auto addButton = [this](const rzlayout::Layout& layout, std::function<void()> action) {
        RZMenuItemSprite* button = createButton(layout.getFilename(), layout.getPoint());
        // All buttons made here share this guard, so the actions need not ask isBusy() themselves.
        button->setCallback([this, action = std::move(action)] {
            if (!isBusy()) {
                SoundManager::playTapSE();
                action();
            }
        });
        m_content->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST), 2);
    };
    showProficiency();
    // The button goes when the maximum is reached, but only with the next build();
    // showProficiency() leaves the buttons alone.
    if (now < most) {
        addButton(PLUS_BUTTON_SPRITE, [this] { askForProficiency(); });
    }
    addButton(ITEM_BUTTON_SPRITE, [this] { showOwnedItems(*this); });
}

// Called by build() and again in the middle of the film after raising, so it first takes away the
// figures it made before.
void LimitBreakScene::showProficiency() {
    if (m_figures) {
        m_figures->removeFromParent();
    }
    m_figures = DetailBoard::create({});
    m_content->addChild(m_figures, 1);
    const int now = m_character->proficiency;
    const int most = m_character->getMaxProficiency();
    const auto add = [this](const std::string& words, const rzlayout::Layout& place) {
        m_figures->addText("<col=5>" + words, place);
    };
    add(text::PROFICIENCY_BASE, PROFICIENCY_BASE_LABEL);
    add(text::MAX_PROFICIENCY_BASE.get() + std::to_string(most), MAX_PROFICIENCY_BASE_LABEL);
    // At the maximum a picture takes the place of the current number.
    if (now < most) {
        add(formatText(text::CURRENT_PROFICIENCY.get(), now), CURRENT_PROFICIENCY_LABEL);
    } else {
        addChildAt(m_figures, safeCreateForCCSprite(MAX_PROFICIENCY_SPRITE.getFilename()),
                   MAX_PROFICIENCY_SPRITE.getPoint(), {0, 0});
    }
}

void LimitBreakScene::addArenaButton() {
    const auto model = MstPiratesLimitBreakModel::loadByPiratesLimitBreakAbilityId(
        m_character->piratesLimitBreakAbilityId);
    const int status = m_character->piratesLimitBreakStatus;
    // No button for a character without an arena limit break. m_arena is not touched then, so it
    // may only be used where a button was added.
    if (!model || status == PIRATES_LIMIT_BREAK_NONE) {
        return;
    }
    const bool isTooLow = status == PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW;
    // One picture each for a level that is too low, for done and for everything between.
    RZMenuItemSprite* button =
        createButton(isTooLow                             ? "panel_pirateslimitbreak_lock.png"
                     : status >= PIRATES_LIMIT_BREAK_DONE ? "panel_pirateslimitbreak_lock2_on.png"
                                                          : "panel_pirateslimitbreak_lock2.png",
                     kArenaButton);
    if (isTooLow) {
        const float middle = button->getContentSize().width / 2;
        Sprite* words = safeCreateForCCSprite("panel_limitbreak_lock3_text.png");
        addChildAt(button, words, {middle, 5}, {0.5f, 0});
        auto* level =
            RZCompactLabelAtlas::create(std::to_string(model->requireCharacterLevel), kLevelDigits);
        addChildAt(words, level, PIRATES_LIMIT_BREAK_DISABLE_LEVEL_TEXT_POINT.getPoint(),
                   {0.5f, 0});
    }
    // The button works in all three states: the popup itself says what is missing or that it is
    // done already.
    button->setCallback({this, &LimitBreakScene::askForArena});
    m_arena = UtilityForLayout::packageCommonButton(button, TouchPriority::LIST);
    m_content->addChild(m_arena, 3);
}

// ---- cells --------------------------------------------------------------------------------------

void LimitBreakScene::touchCell(size_t place, Touched how, const std::function<void()>& then) {
    if (isBusy()) {
        return;
    }
    then();
    // Read after then(), because a tap may have changed the cell's state.
    const LimitBreakBoard::Cell& cell = m_board->getCells()[place];
    // A long press brings the help while the extension is still closed, a tap only when the
    // character can be extended.
    const bool isNews = how == Touched::Held ? cell.state == LimitBreakBoard::State::Closed
                                             : canLimitBreakExtension(*m_character);
    if (cell.type == LimitBreakType::Extension && isNews &&
        !ShownFlags::isShowedLimitBreakExtensionHelp()) {
        ShownFlags::updateShowedLimitBreakExtensionHelpFlag(true);
        showHelp({kExtensionHelp});
    }
}

void LimitBreakScene::explain(size_t place) {
    const LimitBreakBoard::Cell& cell = m_board->getCells()[place];
    // Shows the cost and gain of this one cell, whereas askToOpen() takes the totals the board
    // gives for the choice.
    LimitBreakPopups::explain(*this, m_character, {cell.price, cell.gain}, cell.name);
}

void LimitBreakScene::askToOpen() {
    if (isBusy() || !m_board->getChosen()) {
        return;
    }
    SoundManager::playTapSE();
    const LimitBreakPopups::Cells cells{m_board->getPrice(), m_board->getGain()};
    // Any shortage leads to the popup without a "yes", so open() can only follow a board that
    // reports none.
    if (m_board->getShortage() != 0) {
        LimitBreakPopups::showShortage(*this, m_character, cells,
                                       [this](int64_t item) { guideTo(item); });
    } else {
        LimitBreakPopups::confirm(*this, m_character, cells, [this] { open(); });
    }
}

void LimitBreakScene::guideTo(int64_t item) {
    using Guide = MstMaterialGuideMaterialModel;
    // Asking again works out price and shortage anew, so the player gets whichever popup fits by
    // then.
    const auto again = [this] { askToOpen(); };
    if (item == 0) {
        MaterialGuidePopup::show(*this, {MaterialGuidePopup::COINS}, again);
        return;
    }
    MaterialGuidePopup::show(
        *this,
        {MaterialGuidePopup::CONTENT,
         MstLimitBreakItemModel::isExtensionItem(item) ? Guide::CONTENT_TYPE_LIMIT_BREAK_EXTENSION
                                                       : Guide::CONTENT_TYPE_LIMIT_BREAK,
         item},
        again);
}

// Needs a chosen cell, which askToOpen() has checked. Only the sequence of that cell is sent, not
// a list of cells.
void LimitBreakScene::open() {
    askServer(
        this,
        [this](RZHttpAgent& agent, GiftsCallback done) {
            openLimitBreakCells(m_character->userCharacterId,
                                m_board->getCells()[*m_board->getChosen()].sequence, agent,
                                std::move(done));
        },
        [this](ASYNC_RESULT result, const Gifts& gifts) { opened(result, gifts); });
}

// The gate for each answer of the server. On false the caller must stop at once: either news is
// being shown first, or load() is already setting up the screen again.
bool LimitBreakScene::accept(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        return true;
    }
    if (!readNewsFirst(*this, result)) {
        load();
    }
    return false;
}

void LimitBreakScene::opened(ASYNC_RESULT result, const Gifts& gifts) {
    if (!accept(result)) {
        return;
    }
    // The gifts are held back until the animation is over, and m_unseen lets go just before they
    // are shown.
    GiftsLayer::holdBack(gifts, m_unseen);
    // Both values come from the old board and are needed before it is replaced below, where the
    // choice is lost.
    const size_t last = *m_board->getChosen();
    // One orb for each kind of item, not for each piece: 5 of one item and 2 of another make 2
    // orbs.
    const int orbs = static_cast<int>(m_board->getPrice().items.size());
    // Input stays shielded until "end" is called, so each path through the animation has to reach
    // it; otherwise neither the gifts nor the next load() would come.
    const auto end = shieldUntil(*this, [this, gifts] {
        m_unseen.letGo();
        GiftsLayer::show(*this, gifts, [this] { load(); });
    });
    // The board keeps its old states until the light covers it.
    m_map->scrollTo(last);
    // The map gives a place on the screen, but the orbs are added to m_content. It is read after
    // scrolling, which moves the cell.
    const Point cell = m_content->convertToNodeSpace(m_map->getPlace(last));
    playLimitBreakOrbs(*m_content, cell, orbs, [this, last, end] {
        m_map->playOpening(
            last,
            [this] {
                // The result can be ignored, because the old record stays if the character is
                // gone, and load() asks again at the end.
                renew();
                // The new board is built in the same optional, so the map's pointer to it stays
                // valid and show() draws the new states.
                m_board.emplace(*m_character, LimitBreakBoard::Means::self(), Clock::wallSeconds());
                m_map->show();
                m_open->setVisible(false);
            },
            end);
    });
}

// ---- proficiency, arena -------------------------------------------------------------------------

void LimitBreakScene::askForProficiency() {
    LimitBreakPopups::askForProficiency(
        *this, m_character, [this](const LimitBreakPopups::Drinks& drinks) { raise(drinks); },
        [this] {
            MaterialGuidePopup::show(*this, {MaterialGuidePopup::PROFICIENCY},
                                     [this] { askForProficiency(); });
        });
}

void LimitBreakScene::raise(const std::map<int64_t, int>& items) {
    askServer(
        this,
        [this, items](RZHttpAgent& agent, AsyncCallback done) {
            raiseProficiency(m_character->userCharacterId, items, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            if (!accept(result)) {
                return;
            }
            const auto end = shieldUntil(*this, [this] { load(); });
            RZSSPlayer* film = RZSSPlayer::create("limitbreak_add_proficiencypoint_anim.ssd", 1);
            if (film) {
                m_content->addChild(film, 40);
                // Only the figures change here, at the tag in the film; the buttons and the board
                // follow with load() at the end.
                film->setCallbackWithTag("add_proficiencypoint", [this](Node*) {
                    if (renew()) {
                        showProficiency();
                    }
                });
            }
            playToEnd(film, [end](Node*) { end(); });
        });
}

void LimitBreakScene::askForArena() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        LimitBreakPopups::askForArena(*this, m_character, [this] { openArena(); });
    }
}

void LimitBreakScene::openArena() {
    // Counted before the request, from the price that is about to be paid; as with cells, one orb
    // for each kind of item.
    const int orbs = static_cast<int>(getArenaLimitBreakPrice(*m_character).size());
    askServer(
        this,
        [this](RZHttpAgent& agent, AsyncCallback done) {
            openArenaLimitBreak(m_character->userCharacterId, agent, std::move(done));
        },
        [this, orbs](ASYNC_RESULT result) {
            if (accept(result)) {
                const auto end = shieldUntil(*this, [this] { load(); });
                playLimitBreakOrbs(*m_content, kArenaButton, orbs,
                                   [this, end] { lightArenaButton(end); });
            }
        });
}

// Second half of the arena animation, after the orbs. "done" lifts the shield and loads the screen
// again.
void LimitBreakScene::lightArenaButton(const std::function<void()>& done) {
    RZSSPlayer* const film = RZSSPlayer::create("limitbreakpanel_open_anim.ssd", 1);
    if (film) {
        film->setPosition(kArenaButton);
        // Over the button, which lies at 3, so that the film covers the exchange of pictures.
        m_content->addChild(film, 4);
        film->setCallbackWithTag("panel_line", [this](Node*) {
            // The new button reads its status from m_character, so the record has to be renewed
            // first. If that fails, the old button stays until load().
            if (renew()) {
                m_arena->removeFromParent();
                addArenaButton();
            }
        });
    }
    playToEnd(film, [done](Node*) { done(); });
}
