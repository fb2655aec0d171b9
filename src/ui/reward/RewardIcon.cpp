/*
 * Makes the sprite for one reward and tells its quantity on it or under it. The picture is made
 * first and scaled to the asked width; the plate or text is then added as its child, measured in
 * the picture's own unscaled size, so that the icon's scale carries it along. Without a usable
 * picture the caller gets null and nothing is added.
 */
#include "ui/reward/RewardIcon.h"

#include <algorithm>

#include "framework/core/TextFormat.h"
#include "text/mapgame_ranking.h"
#include "text/zurovez_eraro_reward.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

// The file name decides, not the reward's kind: a name equal to the character icon of the same id
// gets the character's sprite with the mark. An empty name gives null.
Sprite* createPicture(const RewardContent& reward) {
    const std::string file = reward.getIconFilename();
    const auto id = static_cast<int>(reward.id);
    if (file == UtilityForCharacter::getCharacterIconFilename(id)) {
        return UtilityForCharacter::createIconWithVersusMark(id);
    }
    return file.empty() ? nullptr : Sprite::create(file);
}

// As wide as the icon, over its lower edge.
void addPlate(Node& icon, int quantity, RewardCount count) {
    constexpr float kTop = 14;
    const float width = icon.getContentSize().width;
    Sprite* const plate = addPicture(icon, "ZurovezEraro_Ranking_Reward_thumbnail_num_bg.png",
                                     {width / 2, kTop}, {0.5f, 1}, 1);
    const engine::Size size = plate->getContentSize();
    // The width divides below, so a plate without one is left unscaled and unlabelled.
    if (size.width <= 0) {
        return;
    }
    plate->setScale(width / size.width);
    const Point middle = UtilityForKorvel::getNodeCenter(size);
    Node* const label =
        count == RewardCount::Digits
            ? static_cast<Node*>(addNumber(*plate, "*" + std::to_string(quantity),
                                           RZLabelAtlas::FONT_TYPE_NUMBER_16, middle))
            : addText(*plate,
                      formatText(rzresource::zurovez_eraro_reward::REWARD_AMOUNT_FORMAT.get(),
                                 quantity),
                      middle);
    if (label) {
        // Shrinks a label that is too wide but never enlarges one: 60 over 80 gives 0.75, 60 over
        // 40 stays at 1.
        label->setScale(std::min(size.width / label->getContentSize().width, 1.0f));
    }
}

void addTextBelow(Node& icon, int quantity) {
    constexpr float kNaturalWidth = 50;  // of an icon whose text has its own size
    const float own = icon.getContentSize().width;
    // A picture 100 wide gets its text at 2; once the icon is scaled to a width of 38, the text
    // shows at 0.76, which is 38 / 50 whatever the picture's size.
    addText(icon, formatText(rzresource::mapgame_ranking::REWARD_AMOUNT_FORMAT.get(), quantity),
            {own / 2, 0}, {0.5f, 1}, FontCodes::FONT_PATTERN_12)
        ->setScale(own / kNaturalWidth);
}

}  // namespace

Sprite* createRewardIcon(const RewardContent& reward, float width, RewardCount count) {
    Sprite* const icon = createPicture(reward);
    if (!icon || icon->getContentSize().width <= 0) {
        return nullptr;
    }
    icon->setScale(width / icon->getContentSize().width);
    switch (count) {
    case RewardCount::Digits:
    case RewardCount::Words: addPlate(*icon, reward.quantity, count); break;
    case RewardCount::Below: addTextBelow(*icon, reward.quantity); break;
    case RewardCount::None: break;
    }
    return icon;
}
