/*
 * Runs the screen on which the player picks one of his crews, or a lent one, and starts the quest
 * with it. readTerms builds the quest's terms and the departure from m_choice, the pager shows a
 * page for each crew under those terms, and turned brings buttons, arrows and warning in line with
 * the page in view. A start locks the screen through m_isBusy and hands over to the departure,
 * which unlocks it if the start is cancelled. On return from another screen the terms and pages
 * are built afresh, unless a start is still under way.
 */
#include "scenes/deck/CrewSelectionScene.h"

#include "data/quest/QuestDataManager.h"
#include "data/world/AreaInfo.h"
#include "db/models/master/colosseum/MstColosseumGroupBossModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserQuestModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/deck/ClearedCrewScene.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/CrewPager.h"
#include "scenes/deck/CrewSelectionPage.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/deck/RaidBosses.h"
#include "scenes/map/QuestBackground.h"
#include "scenes/quest/QuestKind.h"
#include "sound/SoundManager.h"
#include "text/deck_select.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/common.h"
#include "ui/layout/friend_select.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/MapGoal.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZNodeAnimator.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::friend_select;
using engine::Node;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::deck_select;

namespace {

// Tag of the mark among the button's children. kShadow can have the same number because it is
// looked up among the children of the mark, not of the button.
constexpr int kMark = 1;

constexpr int kShadow = 1;

// Puts a mark on a button, with which it darkens.
void addMark(RZCommonButton* button, Node* mark) {
    constexpr float kAbove = 33;
    mark->setPosition({button->getContentSize().width / 2, kAbove});
    button->addChild(mark, 16, kMark);
    Node* shadow = safeCreateForCCSprite("friend_select_btn_double_rewar_BK.png");
    const engine::Size size = mark->getContentSize();
    // The shadow is a child of the mark and is centred in the mark's own coordinates, so it covers
    // the mark wherever that stands on the button.
    shadow->setPosition({size.width / 2, size.height / 2});
    mark->addChild(shadow, 1, kShadow);
}

// Buttons with a mark must be switched through this function, not directly, or the mark would stay
// bright on a dark button. A button without a mark has no child with the tag and is just switched.
void setEnabled(RZCommonButton* button, bool isEnabled) {
    button->setEnabled(isEnabled);
    if (Node* const mark = button->getChildByTag(kMark)) {
        mark->getChildByTag(kShadow)->setVisible(!isEnabled);
    }
}

std::string findAreaName(const Quest::QuestChoice& choice) {
    // A colosseum with the id -1 has no boss to name it and is treated like an ordinary area. An
    // unknown boss or area gives an empty name, which addNames turns into an empty line.
    if (choice.colosseumData.isColosseum && choice.colosseumData.colosseumId != -1) {
        const auto boss = MstColosseumGroupBossModel::getColosseumGroupBossModelWithUniqueId(
            choice.colosseumData.colosseumId);
        return boss ? boss->title.value() : std::string();
    }
    const auto area = AreaInfo::createAreaInfo(choice.areaId);
    return area ? area->name : std::string();
}

// The sign of the attribute in which a raid's boss fights; empty for one who changes it.
std::string bossSign(const Quest::RaidQuest& raid) {
    using Type = Quest::RaidQuest::Type;
    const rzresource::StringResource* const signs[] = {
        &text::VINCLA_BOSS_ATTRIBUTE_STRENGTH, &text::VINCLA_BOSS_ATTRIBUTE_TECHNIQUE,
        &text::VINCLA_BOSS_ATTRIBUTE_AGILITY, &text::VINCLA_BOSS_ATTRIBUTE_SPILIT,
        &text::VINCLA_BOSS_ATTRIBUTE_INTELLIGENCE};
    // Trademarks count from 1, so 1 gives the first sign and 5 the last. For 0 the subtraction
    // wraps round to a huge unsigned number, so the one comparison below turns away both 0 and
    // anything above 5.
    const auto place = static_cast<size_t>(raid.bossTrademark - 1);
    const bool isBoss = raid.questType == Type::Boss || raid.questType == Type::Rescue;
    const bool keepsIt = raid.rescueRequest.boss.staminaTrademarks.empty();
    return isBoss && keepsIt && place < std::size(signs) ? signs[place]->get() : "";
}

}  // namespace

CrewSelectionScene::CrewSelectionScene(Quest::QuestChoice choice, std::optional<FriendData> helper)
    : m_choice(std::move(choice)), m_helper(std::move(helper)) {}

CrewSelectionScene::~CrewSelectionScene() = default;

// The order is needed. readTerms comes first because the steps after it read m_terms and
// m_departure. The footer is set before addStartButtons, which chooses the places of the buttons
// by its visibility. addStartButtons comes before addPager, because addPager ends in turned, which
// switches the buttons and uses m_warning wherever the kind of quest has isOutOfReach.
void CrewSelectionScene::initAppearance() {
    const Quest::QuestKind& kind = Quest::kindOf(m_choice.areaId);
    readTerms();
    getBaseLayer()->addChild(createQuestBackground(m_choice, m_terms->quest.subBgId));
    setCommonMenu(kind.header);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->getFooter().setVisible(kind.hasFooter &&
                                            !MstAreaModel::isVoyageArea(m_choice.areaId));
    setSceneTitle(
        createQuestTitle(m_choice, text::TITLE, {this, &CrewSelectionScene::backButtonCallback}),
        true);
    addNames();
    addStartButtons();
    addPager(m_terms->getCrews().getActiveDeckNo());
    addHistoryButton();
    if (m_terms->isLent()) {
        addLentCrewHelp();
    } else {
        constexpr float kDistance = 300;
        constexpr float kSeconds = 0.075f;
        std::vector<Node*> parts = m_names;
        // The front menu is the one with the start buttons, since addStartButtons is the first to
        // add to m_menus. The history button's menu comes after it and does not slide.
        parts.insert(parts.end(), {m_pager, m_menus.front()});
        for (Node* const part : parts) {
            UIAnimation::slideHorizontally(part, kDistance, kSeconds, 1);
        }
    }
    m_isBackKeyEnabled = true;
}

void CrewSelectionScene::readTerms() {
    // For the board the player may have changed to the other kind of crews.
    if (MstAreaModel::isMapGameQuest(m_choice.areaId)) {
        m_choice.deckType = QuestCrews::typeForBoard();
    }
    // The deck type has to be settled before this, as the terms are made from m_choice. The
    // departure is given the new terms, so the two are always replaced together. Its outcomes lead
    // back here: cancelled unlocks the screen, leaving clears it, and close shuts the title before
    // the fade and what follows it.
    m_terms = std::make_unique<QuestTerms>(m_choice, m_helper);
    m_departure = std::make_unique<CrewDeparture>(
        *this, m_choice, *m_terms,
        CrewDeparture::Outcomes{.cancelled = [this] { setBusy(false); },
                                .leaving = [this] { clearScreen(); },
                                .close =
                                    [this](std::function<void()> then) {
                                        closeSceneTitle();
                                        endFade(std::move(then));
                                    }});
}

// Before a story begins, everything leaves the screen.
void CrewSelectionScene::clearScreen() {
    closeSceneTitle();
    getCommonMenu()->getFooter().menuDown();
    getCommonMenu()->getHeader().headerUp();
    m_pager->setVisible(false);
    for (const auto& parts : {m_names, m_menus, std::vector{m_arrows[0], m_arrows[1], m_warning}}) {
        for (Node* const part : parts) {
            // Arrows can be missing if their player could not be created, and the warning exists
            // just for quests with isOutOfReach.
            if (part) {
                part->setVisible(false);
            }
        }
    }
}

// ---- what is seen -------------------------------------------------------------------------------

void CrewSelectionScene::addNames() {
    // Raid, trail and board game have no area of their own.
    const std::string area = findAreaName(m_choice);
    const std::pair<std::string, const rzlayout::Layout&> lines[] = {
        {m_terms->quest.questTitle + bossSign(m_choice.raid), AREA_NAME},
        {area.empty() ? "" : formatText(text::MESSAGE.get(), area), ISLAND_NAME},
    };
    for (const auto& [line, place] : lines) {
        RZSlideText* label = RZSlideText::create(line, OneLineText::Look::of(place));
        label->setAnchorPoint({0.5f, 0.5f});
        label->setPosition(place.getPoint());
        label->startInnerScheduler();
        getBaseLayer()->addChild(label);
        m_names.push_back(label);
    }
}

// Runs at the start and again after each return that rebuilds the pages, so it must not add
// anything twice that outlives the pager.
void CrewSelectionScene::addPager(size_t first) {
    const size_t count = m_terms->getCrews().getDeckCount();
    const CrewSelectionPage::Actions actions{
        .showDetails = [this](const CharacterDataDetail& character, bool isHelper,
                              bool isSupporter) { showDetails(character, isHelper, isSupporter); },
        .edit = [this] { edit(); },
        .back = [this] { backButtonPressed(); }};
    std::vector<CrewPage*> pages;
    for (size_t number = 0; number < count; ++number) {
        // With several crews the number is padded to two characters, so the second of eight is "
        // 2/8". A single crew gets an empty text, which the page takes as no number.
        const std::string place =
            count > 1 ? formatText("%2d/%d", static_cast<int>(number) + 1, static_cast<int>(count))
                      : "";
        pages.push_back(CrewSelectionPage::create(
            *this, *m_terms, {.crew = m_terms->getCrews().getDeck(number), .number = place},
            actions));
    }
    constexpr float kThreshold = 0.1f;
    // The pager goes round from three crews on. With two it has ends, and turned hides the arrow
    // that points beyond them.
    m_pager = CrewPager::create({.frame = BASE_FRIEND,
                                 .pages = pages,
                                 .first = first,
                                 .threshold = kThreshold,
                                 .isLoop = count > 2,
                                 .turned = [this](size_t) { turned(); }});
    getBaseLayer()->addChild(m_pager, 1);
    for (int side = 0; side < 2; ++side) {
        const rzlayout::Layout& place = side ? COMMON_RIGHT_ARROW : COMMON_LEFT_ARROW;
        // The arrows belong to the base layer and stay when the pager is replaced, so they are
        // made just once; one that could not be made is tried again next time.
        if (!m_arrows[side] &&
            (m_arrows[side] = UtilityForLayout::createSSPlayerFromRZLayout(place))) {
            getBaseLayer()->addChild(m_arrows[side], 2);
        }
    }
    // Brings the buttons, arrows and warning in line with the page that is shown first.
    turned();
}

// Called after each change of page or of m_isBusy, and works everything out again from the present
// state, so it can be called at any time once pager and buttons exist.
void CrewSelectionScene::turned() {
    const size_t page = m_pager->getIndex();
    const size_t count = m_pager->getPages().size();
    // The count is checked first, so that no page is asked for when there are none.
    const bool isReady =
        count > 0 && static_cast<CrewSelectionPage*>(m_pager->getPage())->isReady();
    const int clearsLeft = QuestDataManager::getRemainingClearCount(m_terms->quest);
    for (const StartButton& start : m_buttons) {
        // A rate above 1 also needs that many clears left. With 2 left, rates 1 and 2 can be used
        // and 3 is off; a negative count sets no bound. Rate 1 is not held back by the count.
        setEnabled(start.button,
                   isReady && !m_isBusy &&
                       (start.rate == 1 || clearsLeft < 0 || clearsLeft >= start.rate));
    }
    for (size_t side = 0; side < 2; ++side) {
        if (m_arrows[side]) {
            // Side 0 is left and side 1 right. With two crews, page 0 hides the left arrow and
            // page 1 the right one; with more both are seen, and with one neither.
            m_arrows[side]->setVisible(count > 2 || (count == 2 && page != side));
        }
    }
    if (const auto isOutOfReach = Quest::kindOf(m_choice.areaId).isOutOfReach) {
        m_warning->setVisible(
            isOutOfReach(m_choice, m_terms->getCrews().getDeck(page), m_terms->getLeader()));
    }
}

void CrewSelectionScene::addStartButtons() {
    struct Row {
        const rzlayout::Layout* place;
        std::string label;
        int rate;
        const char* mark;
    };
    const bool isBoard = MstAreaModel::isMapGameQuest(m_choice.areaId);
    // Without a footer the buttons use a second set of places.
    const bool isLow = !getCommonMenu()->getFooter().isVisible();
    const bool isFree = m_departure->isFree();
    std::vector<Row> rows;
    // With rates there are three buttons for 1, 2 and 3 times, otherwise one plain button. The
    // rate is kept beside each button because turned compares it with the clears left.
    if (m_departure->hasRates()) {
        rows = {{isLow ? &MAPGAME_NORMAL_STAMINA_BUTTON : &NORMAL_STAMINA_BUTTON,
                 text::NORMAL_STAMINA, 1, nullptr},
                {isLow ? &MAPGAME_DOUBLE_STAMINA_BUTTON : &DOUBLE_STAMINA_BUTTON,
                 text::DOUBLE_STAMINA, 2, isFree ? nullptr : "friend_select_btn_double_reward.png"},
                {isLow ? &MAPGAME_TRIPLE_STAMINA_BUTTON : &TRIPLE_STAMINA_BUTTON,
                 text::TRIPLE_STAMINA, 3, "friend_select_btn_triple_reward.png"}};
    } else {
        rows = {{isBoard ? &MAPGAME_OK : isLow ? &VINCLA_OK : &OK, text::OK, 1, nullptr}};
    }
    std::vector<engine::MenuItem*> items;
    for (const Row& row : rows) {
        RZCommonButton* button = RZCommonButton::createMediumButton(
            row.label, RZCommonButton::BUTTON_RED, FontCodes::FONT_COLOR_NORMAL, row.place);
        button->setCallback([this, rate = row.rate] { start(rate); });
        if (row.mark) {
            addMark(button, safeCreateForCCSprite(row.mark));
        } else if (row.rate == 1 && m_departure->isFreeAndDouble()) {
            RZNodeAnimator* both = RZNodeAnimator::createWithSprites(
                safeCreateForCCSprite("friend_select_btn_stamina_zero.png"),
                safeCreateForCCSprite("friend_select_btn_double_reward.png"));
            both->startAnimation();
            addMark(button, both);
        } else if (isFree && row.place == &OK) {
            addMark(button, safeCreateForCCSprite("friend_select_btn_stamina_zero.png"));
        }
        m_buttons.push_back({button, row.rate});
        items.push_back(button);
    }
    RZMenu* menu = RZMenu::create(items);
    menu->setPosition({0, 4});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    getBaseLayer()->addChild(menu, 2);
    m_menus.push_back(menu);

    // The same condition guards the use of m_warning in turned; if one changes, so must the other.
    if (Quest::kindOf(m_choice.areaId).isOutOfReach) {
        RZSlideText* warning = RZSlideText::create(text::VOYAGE_EXISTS_UNCLEARABLE_MISSION,
                                                   VOYAGE_EXISTS_UNCLEARABLE_MISSION);
        warning->setLabelCenter();
        warning->startInnerScheduler();
        getBaseLayer()->addChild(warning, 2);
        m_warning = warning;
    }
}

// ---- beside the title ---------------------------------------------------------------------------

// The crew with which the quest was cleared before.
void CrewSelectionScene::addHistoryButton() {
    const QuestKey key{m_choice.areaId, m_choice.questId};
    // A lent crew has no such history. For other crews the button appears as soon as the quest
    // keeps a cleared crew, but it stays disabled with its own picture until there is one.
    if (m_terms->isLent() || !UserQuestModel::isEnabledLastClearedDeck(key)) {
        return;
    }
    const bool isThere = UserQuestModel::isExistClearedDeck(key);
    RZCommonButton* button = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL,
        &rzlayout::common::TITLE_FUNCTION_BUTTON);
    button->setTextLabelSprite(safeCreateForCCSprite(isThere ? "btn_clear_history_active.png"
                                                             : "btn_clear_history_deactive.png"));
    button->setEnabled(isThere);
    button->setCallback([this] {
        // Two locks are checked: isBusy() of the scene and m_isBusy, which is set from a start
        // until it is cancelled.
        if (!isBusy() && !m_isBusy) {
            SoundManager::playTapSE();
            pushScene(new ClearedCrewScene(m_choice, m_pager->getIndex()));
        }
    });
    addMenuAboveTitle(button);
}

void CrewSelectionScene::addMenuAboveTitle(RZCommonButton* button) {
    RZMenu* menu = UtilityForLayout::packageCommonButton(button, TouchPriority::TITLE);
    addLayerAboveSceneTitle(menu);
    // Kept in m_menus so that clearScreen hides it together with the start buttons.
    m_menus.push_back(menu);
}

void CrewSelectionScene::addLentCrewHelp() {
    RZCommonButton* button = RZCommonButton::createSmallButton(
        "", RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL, &TRIAL_DECK_HELP_BUTTON);
    button->setTextLabelSprite(safeCreateForCCSprite("help_trialdeck_btn.png"));
    button->setCallback([this] {
        constexpr int kHeight = 230;
        if (isBusy() || m_isBusy) {
            return;
        }
        SoundManager::playTapSE();
        showHelpPictures(*this, {"help_trialdeck_01.png"}, kHeight);
    });
    addMenuAboveTitle(button);
}

// The pages call this through their showDetails action. A helper, or anyone in a lent crew, is
// opened as somebody else's character.
void CrewSelectionScene::showDetails(const CharacterDataDetail& character, bool isHelper,
                                     bool isSupporter) {
    // Of his own members the player can do more than look.
    CharacterVisit visit =
        isHelper || m_terms->isLent() ? CharacterVisit::somebodyElses() : CharacterVisit::picker();
    visit.header = Quest::kindOf(m_choice.areaId).header;
    visit.opensSupport = isSupporter;
    SoundManager::playTapSE();
    visit.of(character).open(*this);
}

// ---- ways out -----------------------------------------------------------------------------------

void CrewSelectionScene::setBusy(bool isBusy) {
    // The pager is locked too, so that the page in view remains the crew being sent. turned then
    // switches the buttons, which depend on m_isBusy.
    m_isBusy = isBusy;
    m_pager->setTouchable(!isBusy);
    turned();
}

void CrewSelectionScene::start(int rate) {
    if (isBusy() || m_isBusy) {
        return;
    }
    SoundManager::playTapSE();
    // The lock is set before begin, so that a cancel coming from within begin still has the last
    // word and unlocks the screen.
    setBusy(true);
    m_terms->getCrews().setActiveDeckNo(m_pager->getIndex());
    m_departure->begin(m_pager->getIndex(), rate);
}

void CrewSelectionScene::edit() {
    SoundManager::playTapSE();
    CrewVisit visit = QuestCrews::visitOf(m_choice, m_pager->getIndex());
    // Raid battles also give the editor the list of bosses, made from the event and the raid that
    // was chosen.
    if (MstAreaModel::isVinclaBattle(m_choice.areaId)) {
        visit.bosses = listRaidBosses(m_choice.raid.eventId, &m_choice.raid);
    }
    // Remembers whether the editor was really opened, for callbackFromPopScene to decide which
    // crew to show.
    m_isEdited = pushScene(new CrewEditor(std::move(visit)));
}

void CrewSelectionScene::callbackFromPopScene() {
    openSlideinSceneTitle();
    // A start that has opened another screen, such as the shop for stamina, goes on by itself.
    if (m_isBusy) {
        return;
    }
    // The index is read while the pager still exists. The pages point to the present terms, so the
    // pager is taken away before readTerms replaces them.
    const size_t seen = m_pager->getIndex();
    m_pager->removeFromParent();
    // The crews may be others now, and so may the quest.
    readTerms();
    // After editing, the active crew is shown, since the editor may have made another one active;
    // otherwise the player finds the page he left. The exchange resets the flag, so a later visit
    // to some other screen is not taken for an edit.
    addPager(std::exchange(m_isEdited, false) ? m_terms->getCrews().getActiveDeckNo() : seen);
}

// Also serves the back button in the page's warning. While a start is under way it does nothing.
void CrewSelectionScene::backButtonPressed() {
    if (m_isBusy) {
        return;
    }
    SoundManager::playTapSE();
    if (!m_terms->isLent()) {
        popScene();
        return;
    }
    // With lent crews the trial deck is cleared before leaving, and the next screen is created
    // from the kind of quest, as one whose battle has not begun, instead of going back to the one
    // below.
    m_terms->getCrews().clearTrialDeck();
    replaceScene(Quest::kindOf(m_choice.areaId)
                     .createNext({.quest = m_choice, .way = Quest::BattleEnd::NotBegun}));
}
