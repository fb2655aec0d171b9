/*
 * Lays out the card of a finished fight. init draws the head, then one of three bodies: a loss, a
 * super boss, or the gains of another won fight. Each body ends in addButtons, mostly through
 * addOk. Only after a lost fight that can still be called for does this happen later, from a
 * scheduled call, and hasButtons stays false until then. The shifts handed around are vertical
 * offsets that move rows up or down to suit what else the card shows.
 */
#include "scenes/raid/RaidCardPopup.h"

#include "framework/core/TextFormat.h"
#include "scenes/raid/BoostedCount.h"
#include "scenes/raid/BossSigns.h"
#include "text/TaggedName.h"
#include "text/common.h"
#include "text/vinclabattle_areaselect.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/raid/VinclaBattlePopupAnimation.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using namespace rzlayout::vinclabattle_areaselect;
namespace text = rzresource::vinclabattle_areaselect;
using engine::Point;
using CardKind = RaidCard::Kind;
using UtilityForLayout::safeCreateForCCSprite;

RaidCardPopup* RaidCardPopup::create(const RaidCard& card, const QuestInfo& quest,
                                     RaidCardTaps taps) {
    return engine::make<RaidCardPopup>(card, quest, std::move(taps));
}

bool RaidCardPopup::init(const RaidCard& card, const QuestInfo& quest, RaidCardTaps taps) {
    constexpr engine::Size kSize{322, 408};
    // If the picture can't be loaded, the card goes on as a plain sprite. It then needs a size set
    // by hand, because title and buttons are centred by the content size.
    if (!initWithFile("vinclabattle_boss_result.png")) {
        if (!Sprite::init()) {
            return false;
        }
        setContentSize(kSize);
    }
    // Has to come before the parts are added: they read the card and the taps from the members,
    // and offerCall does so long after init has returned.
    m_card = card;
    m_taps = std::move(taps);
    addHead(quest);
    // The loss is asked first because isOfSuperBoss is true for SuperLost as well; the other way
    // round, a lost fight would get the card of a victory.
    if (!card.isWon()) {
        addLoss();
    } else if (card.isOfSuperBoss()) {
        addSuperBoss();
    } else {
        addGains();
    }
    return true;
}

void RaidCardPopup::addHead(const QuestInfo& quest) {
    constexpr Point kBlow{10, 50};
    constexpr Point kTitle{0, 350};
    constexpr Point kLevel{210, 330};
    // The animation gets the boss's health before and after the blow and whether the fight was
    // won. When it can't be created, the card does without it.
    if (auto* blow = VinclaBattlePopupAnimation::create(quest.bossCharacterId,
                                                        {.maximum = m_card.maxHealth,
                                                         .before = m_card.healthBefore,
                                                         .after = m_card.healthAfter},
                                                        m_card.isWon())) {
        blow->setPosition(kBlow);
        addChild(blow, 1);
    }
    RZLabelTTF* title =
        RZLabelTTF::createNormalFont(quest.questTitle, FontCodes::FONT_PATTERN_16_B);
    // Only the height of kTitle is used; across, the title is centred on the card.
    title->setPosition({getContentSize().width / 2, kTitle.y});
    addChild(title, 2);
    Sprite* difficulty = safeCreateForCCSprite(
        formatText(VINCLA_BATTLE_DIFFICULTY_ICON.getFilename(), quest.iconColorId));
    difficulty->setPosition(VINCLA_BATTLE_DIFFICULTY_ICON.getPoint());
    addChild(difficulty, 2);
    RZLabelTTF* level =
        RZLabelTTF::createNormalFont(formatText("Lv.%d", m_card.level), FontCodes::FONT_PATTERN_12);
    level->setPosition(kLevel);
    addChild(level, 2);
}

// ---- won ----------------------------------------------------------------------------------------

void RaidCardPopup::addTickets(float shift) {
    const Point up{0, shift};
    Sprite* board = safeCreateForCCSprite(RESULT_VINCLA_SCORE_BOARD.getFilename());
    board->setPosition(RESULT_VINCLA_SCORE_BOARD.getCenterPoint() + up);
    addChild(board, 2);
    Sprite* icon = safeCreateForCCSprite(RESULT_TICKET_ICON_V2.getFilename());
    icon->setAnchorPoint({0, 0});
    icon->setPosition(RESULT_TICKET_ICON_V2.getPoint() + up + Point{0, 24});
    addChild(icon, 3);
    addChild(BoostedCount::create(m_card.tickets, BoostedCount::tickets(), shift), 3);
}

// Serves three kinds: the player's own victory, help given and help received. They differ in their
// texts, in whether event points are told, and in their buttons.
void RaidCardPopup::addGains() {
    const bool isHelper = m_card.kind == CardKind::HelpedSomebody;
    const bool isHelped = m_card.kind == CardKind::HelpedBySomebody;
    const bool hasCoins = m_card.superCoins.base > 0;
    const float boards = isHelper ? -8 : 0;
    // The shift of the text lines: up to 8 for an own victory, 0 for help received, down for a
    // helper, further if he got no bond points. Without a board for coins all move 16 higher: an
    // own victory gets 8 + 16 = 24, a helper with bond points -16 + 16 = 0.
    float lines = isHelper ? (m_card.bondPoints != 0 ? -16 : -24) : isHelped ? 0 : 8;
    lines += hasCoins ? 0 : 16;
    addTickets(boards);
    if (hasCoins) {
        Sprite* board = safeCreateForCCSprite(RESULT_SUPER_BOSS_SCORE_BOARD.getFilename());
        board->setPosition(RESULT_SUPER_BOSS_SCORE_BOARD.getCenterPoint() + Point{0, boards});
        addChild(board, 2);
        addChild(BoostedCount::create(m_card.superCoins, BoostedCount::superCoins(), boards), 3);
    }
    if (isHelper || isHelped) {
        addHelpTexts(lines);
    }
    // A helper's card doesn't tell event points.
    if (!isHelper) {
        BossSigns::addLine(this,
                           formatText(text::RESULT_GET_EVENT_POINT_TEXT.get(), m_card.eventPoints),
                           RESULT_GET_EVENT_POINT_TEXT, lines);
    }
    if (!isHelped) {
        addOk(isHelper ? RESULT_VINCLA_OK_BUTTON_p3.getPoint()
                       : RESULT_VINCLA_OK_BUTTON_p1.getPoint());
        return;
    }
    RZCommonButton* thanks = RZCommonButton::createImageButton(text::RESULT_VINCLA_THANK_BUTTON,
                                                               RZCommonButton::BUTTON_MEDIUM);
    // The taps' thank function is empty by default, so whoever shows this kind of card has to set
    // it for the button to do anything.
    thanks->setCallback(m_taps.thank);
    UtilityForKorvel::addChildAt(thanks, safeCreateForCCSprite("vinclabattle_label_thanks.png"),
                                 {thanks->getContentSize().width / 2, 1});
    RZCommonButton* ok = RZCommonButton::createMediumButton(rzresource::common::OK_STR);
    ok->setCallback(m_taps.ok);
    addButtons({{ok, RESULT_VINCLA_OK_BUTTON_p2.getPoint()},
                {thanks, RESULT_VINCLA_THANK_BUTTON.getPoint()}});
}

// Adds up to two lines, on the bond points and on who helped whom. No bond points are worth a line
// only to a helper; somebody who was helped just doesn't see one.
void RaidCardPopup::addHelpTexts(float shift) {
    const std::string name = withoutTags(m_card.partner);
    const bool isHelper = m_card.kind == CardKind::HelpedSomebody;
    if (m_card.bondPoints != 0) {
        BossSigns::addLine(
            this, formatText(text::RESULT_GET_VINCLA_POINT_TEXT.get(), name, m_card.bondPoints),
            RESULT_GET_VINCLA_POINT_TEXT, shift);
    } else if (isHelper) {
        // The 16 is added to the lower start that addGains chose for this case: without coins, -24
        // + 16 arrives here as -8 and the line stands at 8.
        BossSigns::addLine(this, text::RESULT_CANNOT_GET_VINCLA_POINT_TEXT,
                           RESULT_GET_VINCLA_POINT_TEXT, shift + 16);
    }
    // Whether it was the first help matters only to the helper.
    const auto& line = !isHelper            ? text::RESULT_SUCCESS_RESCUE_TEXT_RESCUED_SELF
                       : m_card.isFirstHelp ? text::RESULT_SUCCESS_RESCUE_TEXT_RESCUE_OTHERS_FIRST
                                            : text::RESULT_SUCCESS_RESCUE_TEXT_RESCUE_OTHERS_SECOND;
    BossSigns::addLine(this, formatText(line.get(), name), RESULT_SUCCESS_RESCUE_TEXT_RESCUE_OTHERS,
                       isHelper ? -4 : 0);
}

// That the boss had fallen before is told ahead of everything else, even on a card about a
// member's victory. The tickets are shown in each case; awards and the alliance's points only with
// an alliance's name.
void RaidCardPopup::addSuperBoss() {
    const bool isByMember = m_card.kind == CardKind::SuperBeatenByMember;
    if (m_card.hadFallenBefore) {
        BossSigns::addLine(this, text::RESULT_CANNOT_GET_SUPER_BOSS_COINT_TEXT,
                           RESULT_SUPER_BOSS_DEFEATED_TEXT);
    } else if (isByMember) {
        BossSigns::addLine(this, text::RESULT_SUCCESS_SUPER_BOSS_TEXT,
                           RESULT_SUPER_BOSS_MEMBER_DEFEATED_TEXT);
        BossSigns::addLine(this, text::RESULT_SUCCESS_SUPER_BOSS_NO_EXP_SUPPLEMENTARY,
                           RESULT_SUPER_BOSS_MEMBER_DEFEATED_NO_EXP_SUPPLEMENTARY);
    }
    // An alliance member's victory gives -5. For the player's own it is 0 with an alliance, and
    // -10 without one or when the boss had fallen before.
    const float shift = isByMember                                          ? -5
                        : m_card.hadFallenBefore || m_card.alliance.empty() ? -10
                                                                            : 0;
    addTickets(shift);
    if (!m_card.alliance.empty()) {
        addAwards(shift);
        // Left out only when the player himself won against a boss that had already fallen; a
        // member's victory always gets the line.
        if (isByMember || !m_card.hadFallenBefore) {
            BossSigns::addLine(this,
                               formatText(text::RESULT_GET_ALLIANCE_EVENT_POINT_TEXT.get(),
                                          withoutTags(m_card.alliance), m_card.eventPoints),
                               RESULT_GET_SUPER_BOSS_EVENT_POINT_TEXT, isByMember ? 0 : -8);
        }
    }
    addOk(RESULT_VINCLA_OK_BUTTON_p1.getPoint());
}

// Who has struck last, and who the most.
void RaidCardPopup::addAwards(float shift) {
    // One name is enough for the board; the other label then stays empty.
    if (m_card.finisher.empty() && m_card.strongest.empty()) {
        return;
    }
    const Point up{0, shift};
    Sprite* board = safeCreateForCCSprite(RESULT_SUPER_BOSS_AWARDS_BORAD.getFilename());
    board->setPosition(RESULT_SUPER_BOSS_AWARDS_BORAD.getCenterPoint() + up);
    addChild(board, 2);
    const std::pair<const rzlayout::Layout*, const std::string*> names[] = {
        {&RESULT_SUPER_BOSS_AWARDS_FINISHER_TEXT, &m_card.finisher},
        {&RESULT_SUPER_BOSS_AWARDS_MVP_TEXT, &m_card.strongest}};
    for (const auto& [place, name] : names) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(*name, place->getFontPattern());
        label->setPosition(place->getPoint() + up);
        addChild(label, 3);
    }
}

// ---- lost ---------------------------------------------------------------------------------------

void RaidCardPopup::addLoss() {
    constexpr float kPause = 2;
    constexpr Point kOk{0, 30 - 293};
    if (m_card.kind == CardKind::Lost && !m_card.hadFallenBefore) {
        scheduleOnce(&RaidCardPopup::offerCall, kPause);
        return;
    }
    if (m_card.kind == CardKind::HelpLost) {
        BossSigns::addLine(this, text::RESCUE_LOSE_TEXT, RESCUE_REQUEST_TEXT);
    } else {
        BossSigns::addLine(this, formatText(text::RESULT_SUPER_BOSS_LOSE_TEXT.get(), m_card.damage),
                           RESULT_SUPER_BOSS_LOSE_TEXT);
    }
    addOk(kOk);
}

// Runs once, from the scheduler, and gives the card its first buttons. Declining runs the same
// function as OK does on other cards.
void RaidCardPopup::offerCall(float) {
    constexpr float kY = 30 - 293;
    BossSigns::addLine(this, text::RESCUE_REQUEST_TEXT, RESCUE_REQUEST_TEXT);
    RZCommonButton* yes = RZCommonButton::createMediumButton(rzresource::common::YES_STR);
    yes->setCallback(m_taps.call);
    RZCommonButton* no = RZCommonButton::createMediumButton(rzresource::common::NO_STR);
    no->setCallback(m_taps.ok);
    addButtons({{yes, {-50, kY}}, {no, {50, kY}}});
}

// ---- buttons ------------------------------------------------------------------------------------

void RaidCardPopup::addOk(const Point& place) {
    RZCommonButton* ok = RZCommonButton::createMediumButton(rzresource::common::OK_STR);
    ok->setCallback(m_taps.ok);
    addButtons({{ok, place}});
}

// Their places are counted from that of the menu.
void RaidCardPopup::addButtons(const std::vector<std::pair<engine::MenuItem*, Point>>& buttons) {
    // Set here and nowhere else, so it turns true together with the buttons.
    m_hasButtons = true;
    std::vector<engine::MenuItem*> items;
    for (const auto& [item, place] : buttons) {
        item->setPosition(place);
        items.push_back(item);
    }
    RZMenu* menu = RZMenu::create(items);
    // The menu stands in the middle across, so an x of 0 is centred: on a card 322 wide it is at
    // 161, and buttons at -50 and 50 come to 111 and 211.
    menu->setPosition({getContentSize().width / 2, RESULT_VINCLA_BUTTON_MENU.getPoint().y});
    menu->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    addChild(menu, 4);
}
