/*
 * Builds one row of the list of draws and answers touches on it. init copies the stock, decides
 * whether the row starts as chosen and lays out points, icons and, where choosing is allowed, the
 * two pictures of the box. Later toggleAt and findCharacter take a point on the screen and convert
 * it into the space of the node they test, so the row may have moved in between. Both rest on what
 * init stored: without canChoose m_on stays null and toggleAt refuses every touch.
 */
#include "scenes/festival/StockRow.h"

#include <cmath>
#include <set>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataLite.h"
#include "data/user/Login.h"
#include "db/master/MstGreatFeastRankingScoreBoost.h"
#include "db/models/Rows.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/bar.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;

namespace {

constexpr float kIcon = 40;

// Whether the character's points count for more in the festival's ranking.
bool isBoosted(const CharacterDataLite& character) {
    using Boost = masterdb8::MstGreatFeastRankingScoreBoost;
    const int64_t now = Login::getServerTime();
    // An open festival goes first, and one in the Giving phase counts when none is open. With
    // neither, the && below stops before feast is read.
    auto feast = MstGreatFeastModel::findIn(MstGreatFeastModel::Phase::Open, now);
    if (!feast) {
        feast = MstGreatFeastModel::findIn(MstGreatFeastModel::Phase::Giving, now);
    }
    return feast && findRows<Boost>(Boost::GreatFeastId == feast->serverId.value() &&
                                    Boost::CharacterGroupId == character.groupId)
                            .count() > 0;
}

Node* createIcon(int characterId) {
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(characterId);
    auto* icon = character ? RZCharacterIconSprite::create(*character) : nullptr;
    if (!icon) {
        return nullptr;
    }
    // kIcon is also the step between columns in init, so neighbours stand side by side.
    icon->setScale(kIcon / RZCharacterIconSprite::NORMAL_ICON_SIZE.width);
    if (isBoosted(*character)) {
        icon->setMark(IconMark::BoardGameBoost);
        icon->selfUpdate();
    }
    if (character->isChoVantraCharacter()) {
        namespace place = rzlayout::bar;
        Node* const effect = Node::create();
        // The glow is optional: when it can't be created, the logo is still shown.
        if (auto* glow = RZSSPlayer::create(place::GASHA_RESULT_ZANDOR_EFFECT.getFilename(), 0)) {
            effect->addChild(glow);
        }
        Node* logo =
            UtilityForLayout::safeCreateForCCSprite(place::GASHA_RESULT_ZANDOR_LOGO.getFilename());
        logo->setScale(0.9f);
        UtilityForKorvel::addChildAt(effect, logo, place::GASHA_RESULT_ZANDOR_LOGO.getPoint());
        effect->setPosition({icon->getContentSize().width / 2, icon->getContentSize().height / 2});
        // One above the icon's highest order, so that glow and logo lie over all its parts. As a
        // child of the icon the effect shrinks with it.
        icon->addChild(effect, RZCharacterIconSprite::getMaxZOrder() + 1);
    }
    return icon;
}

}  // namespace

StockRow* StockRow::create(const Options& options) {
    return engine::make<StockRow>(options);
}

bool StockRow::init(const Options& options) {
    if (!Node::init()) {
        return false;
    }
    m_stock = options.stock;
    // Where choosing is allowed, a draw starts ticked unless it was received; toggleAt refuses
    // received ones, so they stay unticked.
    m_isChosen = options.canChoose && !m_stock.isReceived;
    engine::Sprite* base = UtilityForLayout::safeCreateForCCSprite(
        options.isLatest ? "gasha_outage_stock_list_base_latest.png"
                         : "gasha_outage_stock_list_base.png");
    const engine::Size size = base->getContentSize();
    setContentSize(size);
    UtilityForKorvel::addChildAt(this, base, {0, 0}, {0, 0});
    auto* points =
        RZLabelAtlas::create(std::to_string(m_stock.points), RZLabelAtlas::FONT_TYPE_OMAKASE_NUM);
    UtilityForKorvel::addChildAt(base, points, {275, size.height - 12}, {1, 0.5f});
    constexpr float kLeft = 48;
    constexpr float kLower = 4;
    constexpr size_t kInUpperRow = 5;
    constexpr size_t kMost = 11;
    // Five icons go into the upper row and up to six into the lower one; characters past the
    // eleventh get no icon. Index 3 lands at x = 48 + 40 * 3 = 168, y = 44; index 7 becomes column
    // 2 of the lower row, at x = 128, y = 4.
    for (size_t i = 0; i < std::min(m_stock.characterIds.size(), kMost); ++i) {
        // An unknown character leaves its place empty.
        if (Node* icon = createIcon(m_stock.characterIds[i])) {
            const bool isUpper = i < kInUpperRow;
            const size_t column = isUpper ? i : i - kInUpperRow;
            UtilityForKorvel::addChildAt(
                base, icon,
                {kLeft + kIcon * static_cast<float>(column), isUpper ? kLower + kIcon : kLower},
                {0, 0});
            // Only icons that exist are noted, so a touch on an empty place finds nobody.
            m_icons.emplace_back(icon, m_stock.characterIds[i]);
        }
    }
    if (options.canChoose) {
        const Point place{25, size.height - 62};
        m_on = UtilityForLayout::safeCreateForCCSprite("characterbox_omakase_ttl_check_on.png");
        m_off = UtilityForLayout::safeCreateForCCSprite("characterbox_omakase_ttl_check_off.png");
        // Both pictures share one place and exactly one is visible; toggleAt has to switch them
        // together.
        m_on->setVisible(m_isChosen);
        m_off->setVisible(!m_isChosen);
        UtilityForKorvel::addChildAt(base, m_on, place);
        UtilityForKorvel::addChildAt(base, m_off, place);
        if (m_stock.isReceived) {
            // The shade at order 1 darkens the row, and the mark at 2 stays bright above it.
            base->addChild(engine::ColorLayer::create(engine::Color4{0, 0, 0, 160}, size), 1);
            Node* mark = UtilityForLayout::safeCreateForCCSprite("gasha_outage_received.png");
            mark->setPosition({size.width / 2, size.height / 2});
            base->addChild(mark, 2);
        }
    }
    return true;
}

bool StockRow::toggleAt(const Point& onScreen) {
    constexpr float kReach = 30;
    if (!m_on || m_stock.isReceived) {
        return false;
    }
    // The reach is a square around the box: 30 off in both directions still hits, 31 in either one
    // misses. m_off has the same position, so measuring from m_on is enough.
    const Point way = m_on->getParent()->convertToNodeSpace(onScreen) - m_on->getPosition();
    if (std::abs(way.x) > kReach || std::abs(way.y) > kReach) {
        return false;
    }
    m_isChosen = !m_isChosen;
    m_on->setVisible(m_isChosen);
    m_off->setVisible(!m_isChosen);
    return true;
}

int StockRow::findCharacter(const Point& onScreen) const {
    for (const auto& [icon, characterId] : m_icons) {
        // A bounding box is given in the parent's space, hence the conversion through the parent
        // and not through the icon.
        if (icon->getBoundingBox().contains(icon->getParent()->convertToNodeSpace(onScreen))) {
            return characterId;
        }
    }
    return 0;
}
