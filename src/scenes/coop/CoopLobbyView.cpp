/*
 * Draws a room for two: the player's own crews in a pager, the partner's crew in a panel, the
 * signs of readiness and the buttons. init() builds the parts that stay, and show() can then be
 * called every frame, as it compares the lobby with what was drawn last and touches the nodes only
 * on a difference. Taps go out through the callbacks in Taps, so nothing is decided here. Host and
 * guest get the same parts in different places, and m_isHost settles which is which.
 */
#include "scenes/coop/CoopLobbyView.h"

#include "data/deck/DeckManager.h"
#include "engine/Sprite.h"
#include "scenes/coop/CoopCrewPanel.h"
#include "scenes/coop/CoopHeader.h"
#include "scenes/deck/CrewPager.h"
#include "text/common.h"
#include "text/multi_quest_event_room_matching.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/coop/CoopParts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/multi_quest_event_room_matching.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using Phase = CoopLobby::Phase;

namespace text = rzresource::multi_quest_event_room_matching;
namespace places = rzlayout::multi_quest_event_room_matching;

namespace {

// Added to the corner of a place for the row of dots as well as for the partner's crew.
constexpr float kLeft = 16;
constexpr Point kCorner{0, 0};
constexpr const char* kHidden = "*****";

}  // namespace

CoopLobbyView* CoopLobbyView::create(RZNormalScene& screen, const QuestInfo& quest,
                                     const CoopRoom& room, Taps taps) {
    return engine::make<CoopLobbyView>(screen, quest, room, std::move(taps));
}

const rzlayout::Layout& CoopLobbyView::placeOf(bool isHost) const {
    // The argument says whose crews are meant, m_isHost who is looking. On the host's screen,
    // placeOf(true) is his own place and placeOf(false) is GUEST_CREWS_FOR_HOST. On the guest's
    // screen, placeOf(false) is his own place, GUEST_CREWS.
    return isHost     ? places::HOST_CREWS
           : m_isHost ? places::GUEST_CREWS_FOR_HOST
                      : places::GUEST_CREWS;
}

bool CoopLobbyView::init(RZNormalScene& screen, const QuestInfo& quest, const CoopRoom& room,
                         Taps taps) {
    if (!Layer::init()) {
        return false;
    }
    // These two are set before anything is added: addCrews() and addSigns() find their places
    // through m_isHost, and the pager's callback calls m_turned.
    m_isHost = room.isHost();
    m_turned = taps.turned;
    m_header = CoopHeader::create(screen, quest, taps.back);
    addChild(m_header, 4);
    addCrews();
    addSigns();
    addButtons(taps);
    // The passcode and the range in which the room is shared are for the host alone. The scope is
    // part of the picture's name, so a scope of 2 needs a file that ends in "_2.png".
    if (m_isHost) {
        addPasscode(room.passcode(), taps.copyPasscode);
        Node* range = safeCreateForCCSprite("fight_together_share_range.png");
        addChildAt(this, range, {4, 54}, kCorner);
        Node* scope = safeCreateForCCSprite("fight_together_text_share_range_" +
                                            std::to_string(room.publishScope()) + ".png");
        scope->setScale(0.8f);
        addChildAt(range, scope, {72, 19});
    }
    return true;
}

// ---- the own crews ------------------------------------------------------------------------------

void CoopLobbyView::addCrews() {
    const DeckManager& crews = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
    const rzlayout::Layout& place = placeOf(m_isHost);
    std::vector<CrewPage*> pages;
    // One page for each crew, in order, so that a page's index is also the number of its crew.
    // CoopLobbyScene relies on this when it turns pages into positions.
    for (size_t number = 0; number < crews.getDeckCount(); ++number) {
        pages.push_back(CoopCrewPage::create(number));
    }
    m_crews = CrewPager::create({.frame = place,
                                 .pages = pages,
                                 .first = crews.getActiveDeckNo(),
                                 .turned = [this](size_t page) {
                                     showCount(page);
                                     m_turned(page);
                                 }});
    addChild(m_crews, 1);
    // Both arrows hang on one node, so show() can hide them together. An animation that can't be
    // created is left out.
    m_arrows = Node::create();
    addChild(m_arrows, 3);
    const Point corner = place.getPoint();
    const std::pair<const char*, float> arrows[] = {{"common_left_arrow_anim.ssd.png", 4},
                                                    {"common_right_arrow_anim.ssd.png", 296}};
    for (const auto& [file, x] : arrows) {
        if (RZSSPlayer* arrow = RZSSPlayer::create(file, 0)) {
            addChildAt(m_arrows, arrow, {x, corner.y + 65}, kCorner);
        }
    }
    // showCount() reads the pages from m_crews, so it can't run before the pager has been stored.
    // This call draws the count for the first crew, before any turn.
    showCount(m_crews->getIndex());
}

// A row of dots, and the number of the crew.
void CoopLobbyView::showCount(size_t page) {
    // The dots and figures are thrown away and made anew at each turn.
    if (m_count) {
        m_count->removeFromParent();
    }
    m_count = Node::create();
    m_count->setPosition(placeOf(m_isHost).getPoint() + Point{kLeft, 0});
    addChild(m_count, 2);
    const size_t count = m_crews->getPages().size();
    // With three crews the dots stand at x 106, 116 and 126, and page 1 lights the one at 116.
    for (size_t i = 0; i < count; ++i) {
        constexpr float kStep = 10;
        addChildAt(m_count,
                   safeCreateForCCSprite(i == page ? "common_mark_swipe_s_on.png"
                                                   : "common_mark_swipe_s_off.png"),
                   {106 + kStep * static_cast<float>(i), -11});
    }
    Node* box = safeCreateForCCSprite("fight_together_box_deck_number.png");
    addChildAt(m_count, box, {214, -19}, kCorner);
    // Pages count from 0 but the player sees them from 1: page 0 of 5 gives "1" at x 46 and "5" at
    // x 68.
    const std::pair<size_t, float> figures[] = {{page + 1, 46}, {count, 68}};
    for (const auto& [figure, x] : figures) {
        RZLabelAtlas* number =
            RZLabelAtlas::create(std::to_string(figure), RZLabelAtlas::FONT_TYPE_NUMBER_16);
        addChildAt(box, number, {x, 2}, {0.5f, 0});
    }
}

bool CoopLobbyView::isTurning() const {
    return m_crews->isMoving();
}

size_t CoopLobbyView::getPage() const {
    return m_crews->getIndex();
}

// ---- signs and buttons --------------------------------------------------------------------------

void CoopLobbyView::addSigns() {
    const auto add = [this](const char* picture, bool isHost) {
        Node* sign = safeCreateForCCSprite(picture);
        return addChildAt(this, sign, placeOf(isHost).getPoint() + Point{2, -8}, kCorner);
    };
    // The two signs of the guest lie on the same spot, and show() makes one of them visible at a
    // time. The host's sign never changes. Order 3 lifts them above the pager at 1 and the dots at
    // 2.
    for (Node* const sign :
         {add("fight_together_matching_status_wait.png", true),
          m_preparing = add("fight_together_matching_status_preparation.png", false),
          m_ready = add("fight_together_matching_status_ready.png", false)}) {
        sign->getParent()->reorderChild(sign, 3);
    }
    m_ready->setVisible(false);
}

void CoopLobbyView::addButtons(const Taps& taps) {
    constexpr Point kSubmit{264, 74};
    CoopParts::addButton(this, "deck_edit_battle_detail_btn.png", {314, 388}, {1, 0},
                         taps.information);
    // A button of its own: the common ones are too wide or too narrow for this corner.
    m_submit =
        RZMenuItemSprite::create(safeCreateForCCSprite("common_button_orange_middlelarge.png"));
    const Point middle = UtilityForKorvel::getNodeCenter(m_submit->getContentSize());
    m_submitText = RZLabelTTF::createNormalFont("", RZLabelTTF::FONT_PATTERN_12);
    addChildAt(m_submit, m_submitText, middle);
    // Added after the text, so it darkens the label too. show() makes it visible while nothing can
    // be submitted.
    m_submitShade = safeCreateForCCSprite("common_button_BK_middlelarge.png");
    addChildAt(m_submit, m_submitShade, middle);
    m_submit->enableTapAnimation();
    m_submit->setPosition(kSubmit);
    // The guest may change his mind at once.
    m_submit->setTapGuardEnabled(false);
    m_submit->setCallback(taps.submit);
    addChild(UtilityForLayout::packageCommonButton(m_submit, TouchPriority::LIST - 1), 3);
}

void CoopLobbyView::addPasscode(const std::string& passcode, const std::function<void()>& copy) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont(kHidden, RZLabelTTF::FONT_PATTERN_13);
    RZCommonButton* button = CoopParts::addButton(
        this, "fight_together_btn_room_code.png", {6, 384}, kCorner, [label, passcode, copy] {
            // Each tap turns the label over between the stars and the passcode, and each tap
            // copies, also the one that hides it again. The raw label pointer is good for as long
            // as the button lives, since the label is the button's child.
            label->setString(label->getString() == kHidden ? passcode : kHidden);
            copy();
        });
    button->setTapGuardEnabled(false);
    addChildAt(button, label, {70, 17});
    addChildAt(button, safeCreateForCCSprite("common_btn_copy.png"), {142, 17});
}

// ---- what changes -------------------------------------------------------------------------------

void CoopLobbyView::show(const CoopLobby& lobby) {
    const CoopRoom& room = lobby.room();
    // The partner is compared apart from the rest, so his crew is not rebuilt when only a button
    // changes, and he is still redrawn when the early return below is taken.
    showPartner(room);
    const Phase phase = lobby.phase();
    // The guest sees himself as ready from the grace phase on, before the server has been told.
    // The host goes by what the room says of his partner.
    const bool hasAgreed = phase == Phase::Grace || phase == Phase::Telling ||
                           phase == Phase::Ready || phase == Phase::Departing;
    const Shown now{phase, lobby.canSubmit(), m_isHost ? room.partner().isReady : hasAgreed};
    // m_shown is empty at first, so the first call draws in any case.
    if (now == m_shown) {
        return;
    }
    m_shown = now;
    m_preparing->setVisible(!now.isGuestReady);
    m_ready->setVisible(now.isGuestReady);
    // Once the player has agreed, his crew is fixed: the arrows go and the pager takes no touches
    // until the phase is Choosing again.
    const bool isChoosing = phase == Phase::Choosing;
    m_arrows->setVisible(isChoosing);
    m_crews->setTouchable(isChoosing);
    m_header->setBackButton(m_isHost ? CoopHeader::Back::Dissolve : CoopHeader::Back::Leave,
                            lobby.canLeave());
    m_submit->setEnabled(now.canSubmit);
    m_submitShade->setVisible(!now.canSubmit);
    m_submitText->setString(m_isHost                ? text::START_STR
                            : phase == Phase::Grace ? rzresource::common::CANCEL_STR
                                                    : text::READY_STR);
}

void CoopLobbyView::showPartner(const CoopRoom& room) {
    const CoopRoom::Side& partner = room.partner();
    // A new player, another crew or the arrival of his crews makes a difference. Whatever else
    // changes about the partner does not redraw the panel.
    const ShownPartner now{partner.userId(), partner.deckPosition, room.hasPartnerDecks()};
    if (now == m_shownPartner) {
        return;
    }
    m_shownPartner = now;
    if (m_partner) {
        m_partner->removeFromParent();
    }
    const PartnerDeck* const crew = room.partnerDeck();
    // The panel is also made when there is no crew or no partner yet; it then gets a null deck or
    // an empty name.
    m_partner = CoopCrewPanel::create(crew ? &crew->deck : nullptr,
                                      {partner.player ? partner.player->nickname : "", false});
    addChildAt(this, m_partner, placeOf(!m_isHost).getPoint() + Point{kLeft, 0}, kCorner);
}
