#include "ui/arena/PartyPlates.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr int kCrews = 3;

Sprite* add(Node* parent, const std::string& picture, const Point& place) {
    Sprite* sprite = safeCreateForCCSprite(picture);
    sprite->setAnchorPoint({0, 0});
    sprite->setPosition(place);
    parent->addChild(sprite);
    return sprite;
}

void addNumber(Node* parent, const std::string& number, const Point& rightEnd) {
    if (RZLabelAtlas* label =
            RZLabelAtlas::create(number, RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW)) {
        label->setAnchorPoint({1, 0});
        label->setPosition(rightEnd);
        parent->addChild(label);
    }
}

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
        add(this, formatText("grand_party_opponent_deck_frame_%s.png", owner), {});
    setContentSize(frame->getContentSize());
    addFigure(content);
    addNumber(this, content.isSecret ? kHidden : std::to_string(content.power), {98, 4});
    for (int order = 1; order <= kCrews; ++order) {
        m_orders.push_back(add(this,
                               formatText("grand_party_opponent_deck_num_%d_%s.png", order, owner),
                               {3.5f, 3.5f}));
    }
    setOrder(content.order);
    if (content.hasLeader) {
        Sprite* mark = add(this, "grand_party_deckedit_icon_leader.png", {17, 28});
        mark->setAnchorPoint({0.5f, 0.5f});
    }
    return true;
}

void PartyPlate::addFigure(const Content& content) {
    constexpr float kScale = 0.28f;
    constexpr Point kPlace{3, 16.5f};
    Sprite* mask =
        content.characterId > 0 ? Sprite::create("grand_party_opponent_select_mask2.png") : nullptr;
    Sprite* figure = mask ? Sprite::create(UtilityForCharacter::getCharacterLiteSkillFilename(
                                content.characterId))
                          : nullptr;
    if (!figure) {
        return;
    }
    // His head counts.
    const engine::Size room = mask->getContentSize();
    figure->setAnchorPoint({0.5f, 1});
    figure->setPosition({room.width / 2, room.height});
    CCMask* window = CCMask::create(mask, figure);
    window->setAnchorPoint({0, 0});
    window->setPosition(kPlace);
    window->setScale(kScale);
    addChild(window);
    if (content.isSecret) {
        add(this, "grand_party_opponent_select_mask_secret.png", kPlace);
    }
}

void PartyPlate::setOrder(int order) {
    for (int i = 0; i < std::ssize(m_orders); ++i) {
        m_orders[i]->setVisible(i == order);
    }
}

Node* createPartyFooter(const std::vector<PartyPlate::Content>& crews) {
    constexpr float kStep = 102;
    Node* footer = Node::create();
    footer->setContentSize(
        add(footer, "grand_party_opponent_select_footer.png", {})->getContentSize());
    int sum = 0;
    for (int i = 0; i < std::ssize(crews) && i < kCrews; ++i) {
        PartyPlate::Content own = crews[i];
        own.isOpponents = own.isSecret = false;
        own.order = i;
        PartyPlate* plate = PartyPlate::create(own);
        plate->setPosition({27.5f + kStep * static_cast<float>(i), 2});
        footer->addChild(plate);
        sum += own.power;
    }
    addNumber(footer, std::to_string(sum), {325, 47.5f});
    return footer;
}
