/*
 * Draws the members of the active deck in a band over the footer, and finds which of them a point
 * on the screen hits. init() adds the band first and the frame, the board and the compass after
 * it, so that they lie over the figures. addMembers() also records a touch area for each place.
 * Figures and areas are made once, while memberAt() asks the active deck at each call.
 */
#include "ui/frame/FooterDeckLayer.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/deck/DeckManager.h"
#include "engine/Sprite.h"
#include "ui/frame/FooterWindPin.h"
#include "ui/layout/footer_deck.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Rect;
using engine::Size;
using engine::Sprite;
namespace layout = rzlayout::footer_deck;

namespace {

const rzlayout::Layout& layoutOf(int place) {
    static const rzlayout::Layout* const layouts[] = {
        &layout::CHARA1, &layout::CHARA2, &layout::CHARA3, &layout::CHARA4, &layout::CHARA5};
    return *layouts[place];
}

Sprite* createFigure(int place) {
    Sprite* const figure =
        UtilityForCharacter::getWorldMapCharacterSprite(FooterDeckLayer::characterAt(place));
    // This is a place on the screen; addMembers() takes the touch area from it before it moves the
    // figure into the band.
    figure->setPosition(layoutOf(place).getCenterPoint());
    return figure;
}

}  // namespace

FooterDeckLayer* FooterDeckLayer::create() {
    return engine::make<FooterDeckLayer>();
}

bool FooterDeckLayer::init() {
    if (!Layer::init()) {
        return false;
    }
    addMembers();
    addChild(UtilityForLayout::createSpriteFromRZLayout(layout::FRAME));
    addChild(UtilityForLayout::createSpriteFromRZLayout(layout::NEWS_SIGN_BOARD));
    addChild(m_windPin = FooterWindPin::create());
    return true;
}

void FooterDeckLayer::addMembers() {
    // The frame covers the lower part of the figures; those at the sides stand higher.
    constexpr float kCutAtSides = 5;
    constexpr float kCutInside = 20;
    const float screenWidth = UtilityForKorvel::getWinSize().width;
    Sprite* const band = UtilityForLayout::safeCreateForCCSprite(layout::BACKGROUND.getFilename());
    const Size& size = band->getContentSize();
    band->setPosition(UtilityForKorvel::getNodeCenter(size));
    Sprite* const mask = Sprite::create("background_mask.png");
    for (int place = 0; place < PLACES; ++place) {
        Sprite* const figure = createFigure(place);
        const Size& figureSize = figure->getTextureRect().size();
        const float left = figure->getPositionX() - figureSize.width / 2;
        // At the side means less than half a figure's width to the screen's edge. With a screen of
        // 320 and a figure of 60, a centre at 40 gives a left of 10, below 30, so 5 is cut; a
        // centre at 160 is inside and 20 is cut.
        const bool isAtSide = left < figureSize.width / 2 ||
                              left + figureSize.width > screenWidth - figureSize.width / 2;
        m_touchAreas[place] =
            Rect(left, figure->getPositionY() - figureSize.height / 2, figureSize.width,
                 figureSize.height - (isAtSide ? kCutAtSides : kCutInside));
        // Heights count from the band's upper edge.
        figure->setPosition({figure->getPositionX() + std::max(size.width - screenWidth, 0.0f) / 2,
                             size.height - figure->getPositionY()});
        // The shift above is half of what the band has over the screen's width: 360 on 320 gives
        // 20, a narrower band gives 0.
        band->addChild(figure);
    }
    // Without a mask the bare band is shown in the same place.
    Sprite* const strip = mask ? CCMask::create(mask, band) : nullptr;
    engine::Node* const shown = strip ? strip : band;
    shown->setPosition(layout::BACKGROUND.getCenterPoint());
    addChild(shown);
}

std::optional<int> FooterDeckLayer::findMember(const engine::Point& point) const {
    if (!m_windPin->contains(point)) {
        for (int place = 0; place < PLACES; ++place) {
            // Where areas overlap, the lowest place with a member wins; an empty place lets the
            // search go on.
            if (m_touchAreas[place].contains(point) && memberAt(place) != 0) {
                return place;
            }
        }
    }
    return std::nullopt;
}

uint64_t FooterDeckLayer::memberAt(int place) {
    const DeckCharacter& member =
        DeckManager::getInstance().getActiveDeck().getCharacterData(place);
    return member ? member->userCharacterId : 0;
}

int FooterDeckLayer::characterAt(int place) {
    const uint64_t id = memberAt(place);
    // Crews hold one form of a versus character.
    const auto member = id ? CharacterDataFactory::createHoldCharacter(id) : nullptr;
    // An empty place and an id without a character both fall back to the blank one.
    return member ? member->characterId : CharacterDataFactory::getBlankCharacter().characterId;
}
