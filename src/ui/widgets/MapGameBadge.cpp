/*
 * Turns a league and a ranking into a badge node: the model names the file, and a container of the
 * layout's size holds the scaled picture at its centre.
 */
#include "ui/widgets/MapGameBadge.h"

#include "db/models/master/boardgame/MstMapGameBadgeModel.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"

using engine::Node;
using engine::Sprite;

static Node* createPicture(const std::string& file) {
    // The name alone decides: ".ssd" anywhere in it means an animation, and everything else is
    // loaded as a still picture.
    if (file.find(".ssd") != std::string::npos) {
        Node* const player = RZSSPlayer::create(file, 0);
        if (player) {
            player->setAnchorPoint({0, 0});
        }
        return player;
    }
    return Sprite::create(file);
}

Node* createMapGameBadge(int league, int ranking, float scale) {
    if (!MstMapGameBadgeModel::isTopLeague(league)) {
        return nullptr;
    }
    const std::string file = MstMapGameBadgeModel::getBadgeFileName(ranking);
    if (file.empty() || !UtilityForFile::isExistFile(file)) {
        return nullptr;
    }
    Node* const badge = Node::create();
    const engine::Size size = rzlayout::mapgame_areaselect::MAP_GAME_BADGE_SIZE.getRect().size();
    badge->setContentSize(size);
    // When the picture can't be made, the caller still gets an empty node of the badge's size, not
    // null.
    if (Node* const picture = createPicture(file)) {
        picture->setPosition(UtilityForKorvel::getNodeCenter(size));
        picture->setScale(scale);
        badge->addChild(picture);
    }
    return badge;
}
