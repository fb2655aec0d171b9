/*
 * Builds the plates that show the crews of a grand party, the large figure of a leader, and the
 * footer with the player's own crews. PartyPlate::init() lays the frame first and the figure,
 * power, place numbers and leader's mark after it, so that the later ones are drawn on top.
 * createPartyFooter() reuses the plate for up to three crews and adds up the power of those it
 * shows.
 */
#include "ui/arena/PartyPlates.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/zurovez_eraro_gp_deck_edit_scene.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/CCMask.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

// Bounds both the place numbers a plate can show and the crews in the footer; there has to be a
// number picture for each.
constexpr int kCrews = 3;
constexpr Point kCorner{0, 0};

}  // namespace

PartyPlate* PartyPlate::create(const Content& content) {
    return engine::make<PartyPlate>(content);
}

bool PartyPlate::init(const Content& content) {
    // These digits are question marks.
    constexpr const char* kHidden = "))))";
    if (!Node::init()) {
        return false;
    }
    const char* const owner = content.isOpponents ? "opponent" : "user";
    const Sprite* frame =
        addPicture(*this, formatText("grand_party_opponent_deck_frame_%s.png", owner), {}, kCorner);
    // The plate is as large as its frame, so whoever places it can go by its content size.
    setContentSize(frame->getContentSize());
    addFigure(content);
    addNumber(*this, content.isSecret ? kHidden : std::to_string(content.power),
              RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW, {98, 4}, {1, 0});
    // All number pictures are made now and setOrder() merely shows one, so a crew can change its
    // place without a new plate. The files count from 1 and the orders from 0: order 0 shows the
    // picture with 1.
    for (int order = 1; order <= kCrews; ++order) {
        m_orders.push_back(
            addPicture(*this, formatText("grand_party_opponent_deck_num_%d_%s.png", order, owner),
                       {3.5f, 3.5f}, kCorner));
    }
    setOrder(content.order);
    if (content.hasLeader) {
        addPicture(*this, "grand_party_deckedit_icon_leader.png", {17, 28});
    }
    return true;
}

void PartyPlate::addFigure(const Content& content) {
    constexpr float kScale = 0.28f;
    constexpr Point kPlace{3, 16.5f};
    CCMask* const window =
        content.characterId > 0
            ? CCMask::createFromMiddle(
                  "grand_party_opponent_select_mask2.png",
                  UtilityForCharacter::getCharacterLiteSkillFilename(content.characterId))
            : nullptr;
    // Without a figure the cover for a secret crew is left out as well, as it would lie over
    // nothing.
    if (!window) {
        return;
    }
    window->setAnchorPoint({0, 0});
    window->setPosition(kPlace);
    window->setScale(kScale);
    addChild(window);
    if (content.isSecret) {
        addPicture(*this, "grand_party_opponent_select_mask_secret.png", kPlace, kCorner);
    }
}

// A number outside 0 to 2, such as -1, matches no picture and so hides them all.
void PartyPlate::setOrder(int order) {
    for (int i = 0; i < std::ssize(m_orders); ++i) {
        m_orders[i]->setVisible(i == order);
    }
}

Node* createPartyLeader(int characterId) {
    using rzlayout::zurovez_eraro_gp_deck_edit_scene::P_LEADER_MASK;
    constexpr float kScale = 0.8f;
    Node* const figure =
        characterId > 0
            ? CCMask::createFromMiddle(
                  P_LEADER_MASK.getFilename(),
                  UtilityForCharacter::getCharacterLiteSkillFilename(characterId), {-40, 0}, kScale)
            : nullptr;
    if (figure) {
        figure->setPosition(P_LEADER_MASK.getCenterPoint());
    }
    return figure;
}

// Crews beyond the third are neither shown nor counted in the sum.
Node* createPartyFooter(const std::vector<PartyPlate::Content>& crews) {
    constexpr float kStep = 102;
    Node* footer = Node::create();
    footer->setContentSize(
        addPicture(*footer, "grand_party_opponent_select_footer.png", {}, kCorner)
            ->getContentSize());
    int sum = 0;
    for (int i = 0; i < std::ssize(crews) && i < kCrews; ++i) {
        PartyPlate::Content own = crews[i];
        // Works on a copy, so the caller's crews stay as they are. The player sees his own crews
        // openly and in his own frame, and the position in the list replaces whatever order was
        // set.
        own.isOpponents = own.isSecret = false;
        own.order = i;
        PartyPlate* plate = PartyPlate::create(own);
        // The plates stand at 27.5, 129.5 and 231.5 from the footer's left edge.
        plate->setPosition({27.5f + kStep * static_cast<float>(i), 2});
        footer->addChild(plate);
        sum += own.power;
    }
    addNumber(*footer, std::to_string(sum), RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW, {325, 47.5f},
              {1, 0});
    return footer;
}
