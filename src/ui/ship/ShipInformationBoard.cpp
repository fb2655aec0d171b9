/*
 * Shows one text about a ship at a time, with a label, a sign for the next text and medals, and
 * turns to the next on a tap. show() keeps a copy of the ship, and showText() discards m_content
 * and builds it anew for the current m_kind, which outlasts a change of ship. showResult() puts a
 * given text in the same place without sign or medals, and the next tap leads back through show().
 */
#include "ui/ship/ShipInformationBoard.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/dockyard.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/TapAction.h"

using namespace rzlayout::dockyard;

namespace {

struct Look {
    const rzlayout::Layout& label;
    // The sign of what the next tap brings.
    const char* nextSign;
};
// One row for each Kind, in the enum's order, since showText() uses m_kind as the index. Each sign
// belongs to the row that follows, and the last row's to the first.
const Look kLooks[] = {
    {SHIP_INFORMATION_BOARD_NOW_LABEL, "dockyard_base_icon_max_anim.ssd"},
    {SHIP_INFORMATION_BOARD_MAX_LABEL, "dockyard_base_icon_spec_anim.ssd"},
    {SHIP_INFORMATION_BOARD_SPEC_LABEL, "dockyard_base_icon_now_anim.ssd"},
};

}  // namespace

ShipInformationBoard* ShipInformationBoard::create() {
    return engine::make<ShipInformationBoard>();
}

bool ShipInformationBoard::init() {
    if (!Node::init()) {
        return false;
    }
    addChild(UtilityForLayout::createSpriteFromRZLayout(SHIP_INFORMATION_BOARD_BACKGROUND));
    RZMenuItemSprite* board =
        UtilityForLayout::createBlankRZMenuItemFromRZLayout(SHIP_INFORMATION_BOARD_BACKGROUND);
    board->setCallback([this] { turn(); });
    board->setTapGuardEnabled(false);
    // The board leaves drags to the text.
    addChild(packageListButtons({board}, TouchPriority::LIST));
    return true;
}

void ShipInformationBoard::turn() {
    SoundManager::playTapSE();
    // After a result the kind stays at Now, so the first tap brings back the present text.
    // Otherwise it moves on, and from the description (2 + 1) % 3 = 0 leads to Now again.
    if (!m_isResult) {
        m_kind = static_cast<Kind>((static_cast<int>(m_kind) + 1) % 3);
    }
    show(m_ship);
}

void ShipInformationBoard::show(const ShipData& ship) {
    // turn() passes m_ship itself, so nothing may change m_ship before this copy.
    m_ship = ship;
    m_isResult = false;
    showText(m_kind == Kind::Now       ? UtilityForShip::getEffectText(ship)
             : m_kind == Kind::Highest ? UtilityForShip::getEffectText(ship, true)
                                       : ship.description);
    // Only after showText(), which replaces the node that the medals are added to.
    addMedals();
}

void ShipInformationBoard::showResult(const std::string& text) {
    m_isResult = true;
    m_kind = Kind::Now;
    showText(text);
}

void ShipInformationBoard::showText(const std::string& text) {
    const Look& look = kLooks[static_cast<size_t>(m_kind)];
    if (m_content) {
        m_content->removeFromParent();
    }
    m_content = engine::Node::create();
    m_content->setContentSize({SHIP_INFORMATION_BOARD_BACKGROUND.getRect().maxX(), 0});
    addChild(m_content, 1);
    // The label's record is relative to the board.
    m_content->addChild(UtilityForLayout::createSpriteFromRZLayout(
        look.label, engine::Point{} - SHIP_INFORMATION_BOARD_BACKGROUND.getPoint()));
    if (RZSSPlayer* sign = m_isResult ? nullptr : RZSSPlayer::create(look.nextSign, 0)) {
        sign->setPosition(SHIP_INFORMATION_BOARD_NOW_ICON.getCenterPoint());
        m_content->addChild(sign, 1);
    }
    const engine::Rect area = SHIP_INFORMATION_BOARD_TEXT.getRect();
    RZTextArea* words = RZTextArea::createTextAreaAutoResizeHeight(
        text, area.width,
        {.pattern = SHIP_INFORMATION_BOARD_TEXT.getFontPattern(),
         .alignment = FontCodes::FONT_ALIGNMENT_LEFT});
    // The body is at least as high as the area, so that a short text hangs from the top: words 40
    // high in an area of 90 get a body of 90 and their upper edge at 90.
    const engine::Size size{area.width, std::max(area.height, words->getContentSize().height)};
    words->setAnchorPoint({0, 1});
    words->setPosition({0, size.height});
    LTScrollView* view = LTScrollView::create(area.size(), size);
    view->getContainer()->addChild(words);
    view->buildScrollView();
    view->setPosition(area.origin());
    view->setTouchPriority(TouchPriority::LIST);
    m_content->addChild(view);
    if (size.height > area.height) {
        UtilityForList::addVerticalScrollBar(m_content, view, -1, {.rightInset = 10});
    }
}

void ShipInformationBoard::addMedals() {
    constexpr float kScale = 0.7f;
    const rzlayout::Layout* const places[] = {&SHIP_MOD_STAMINA, &SHIP_MOD_ATTACK,
                                              &SHIP_MOD_HEALING};
    // status indexes both places and the modifications, so places has to follow the order of
    // ShipData::STATUS and cover STATUS_COUNT. Where createModStatusMedal() returns null, the
    // place stays empty.
    for (int status = 0; status < ShipData::STATUS_COUNT; ++status) {
        if (engine::Sprite* medal = UtilityForShip::createModStatusMedal(
                static_cast<ShipData::STATUS>(status), m_ship.modifications[status])) {
            medal->setPosition(places[status]->getCenterPoint());
            medal->setScale(kScale);
            m_content->addChild(medal, 2);
        }
    }
}
