/*
 * Shows the hand as a row of buttons between a back and a front picture. build makes the row anew
 * from the play, so a button's index is the place of its card in the hand. burn takes one button
 * out, remembers the gap and plays a film there; the next refresh fades the cards behind the gap,
 * rebuilds the row and fades them in again.
 */
#include "scenes/boardgame/BoardHand.h"

#include "data/boardgame/BoardCards.h"
#include "data/boardgame/BoardRecord.h"
#include "engine/Sprite.h"
#include "scenes/boardgame/BoardFilms.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr int kLargeHand = 3;

// 56.5 from card to card: index 0 stands at x 31.5, index 2 at 144.5.
engine::Point placeOf(size_t index) {
    return {31.5f + 56.5f * static_cast<float>(index), 47};
}

engine::Sprite* createGround(const std::string& file) {
    engine::Sprite* const ground = UtilityForLayout::safeCreateForCCSprite(file);
    // The picture is wider than the screen.
    ground->setAnchorPoint({0, 0});
    ground->setPosition({-20, 0});
    return ground;
}

}  // namespace

BoardHand* BoardHand::create(std::function<void(int index)> tapped) {
    return engine::make<BoardHand>(std::move(tapped));
}

bool BoardHand::init(std::function<void(int index)> tapped) {
    m_tapped = std::move(tapped);
    const bool isLarge = BoardRecord::getInstance().play().handLimit == kLargeHand;
    addChild(createGround(isLarge ? "footer_map_card3_back.png" : "footer_map_card_back.png"));
    addChild(createGround("footer_map_card_front.png"), 2);
    // Depth 1 puts the cards over the back picture and under the front one. build fills this node,
    // so it has to exist first.
    addChild(m_ground = engine::Node::create(), 1);
    build();
    return true;
}

void BoardHand::refresh() {
    constexpr float kFade = 0.3f;
    // The exchange uses the gap up, so a refresh without a new burn rebuilds at once. So does one
    // after the last card was burnt: of three cards two are left, the gap is 2, and nothing stands
    // behind it.
    const auto gap = std::exchange(m_gap, std::nullopt);
    if (!gap || *gap >= m_cards.size()) {
        build();
        return;
    }
    // The cards behind the gap move up.
    const auto fadeRest = [this, gap](const auto& fade) {
        for (size_t i = *gap; i < m_cards.size(); ++i) {
            fade(m_cards[i], nullptr, kFade);
        }
    };
    fadeRest(UIAnimation::fadeOutAll);
    // Until they are built anew the cards don't stand in the places by which taps choose them.
    for (RZMenu* const card : m_cards) {
        card->setEnabled(false);
    }
    after(this, kFade, [this, fadeRest] {
        build();
        fadeRest(UIAnimation::fadeInAll);
    });
}

void BoardHand::build() {
    m_ground->removeAllChildren();
    m_cards.clear();
    m_shown.clear();
    const BoardPlay& play = BoardRecord::getInstance().play();
    const auto hand = BoardCards::ofHand(play);
    // A card too many isn't shown before the player has thrown one away.
    for (size_t i = 0; i < hand.size() && std::cmp_less(i, play.handLimit); ++i) {
        m_shown.push_back(hand[i].picture);
        RZMenuItemSprite* const item =
            RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(hand[i].picture));
        item->setCallback([this, i] { m_tapped(static_cast<int>(i)); });
        item->setPosition(placeOf(i));
        m_cards.push_back(UtilityForLayout::packageCommonButton(item, TouchPriority::TITLE - 1));
        m_ground->addChild(m_cards.back());
    }
}

void BoardHand::burn(int index, std::function<void()> done) {
    const auto place = static_cast<size_t>(index);
    // The play has lost the card already, so its picture comes from what was last built.
    const std::string picture = place < m_shown.size() ? m_shown[place] : std::string();
    if (place < m_cards.size()) {
        m_cards[place]->removeFromParent();
        // From here on m_cards is one shorter than m_shown, and their places agree again after the
        // next build.
        m_cards.erase(m_cards.begin() + index);
        m_gap = place;
    }
    BoardFilms::play(this, "mapgame_cardaction_01.ssd", placeOf(place), std::move(done),
                     {{"mapgame_card_m_dummy_01.png", picture}});
}
