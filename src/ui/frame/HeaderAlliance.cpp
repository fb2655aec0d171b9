/*
 * Draws an alliance's level, total bounty, name and rank emblem over the alliance header. init
 * puts up placeholders for the first three and show fills them in later, so init has to come
 * first.
 */
#include "ui/frame/HeaderAlliance.h"

#include "data/social/AllianceData.h"
#include "engine/Sprite.h"
#include "text/common.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/alliance_header.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/AllianceRankEmblemHelper.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::alliance_header;

HeaderAlliance* HeaderAlliance::create() {
    return engine::make<HeaderAlliance>();
}

bool HeaderAlliance::init() {
    m_level =
        UtilityForLayout::createNumberFromRZLayout("-", RZLabelAtlas::FONT_TYPE_HEADER_LV02, LEVEL);
    m_bounty = UtilityForLayout::createNumberFromRZLayout(
        "0", RZLabelAtlas::FONT_TYPE_PIRATES_ALLIANCE_BOUNTY_TOTAL, TOTAL_BOUNTY);
    auto look = OneLineText::Look::of(ALLIANCE_NAME);
    look.isPlain = true;
    m_name = RZSlideText::create(rzresource::common::INITIAL_TITLE, look);
    m_name->setAnchorPoint({0.5f, 0.5f});
    m_name->setPosition(ALLIANCE_NAME.getCenterPoint());
    addChild(m_level);
    addChild(m_name);
    addChild(m_bounty);
    return true;
}

void HeaderAlliance::show(const AllianceData& alliance) {
    m_level->setString(std::to_string(alliance.level));
    std::string bounty = "-" + alliance.totalBounty;
    m_bounty->setString(UtilityForKorvel::strReplaceUnitsForNumbers(bounty));
    // The text is set and its scheduler started only when the name differs, so showing the same
    // alliance again doesn't restart it.
    if (m_name->getText() != alliance.name) {
        m_name->setText(alliance.name);
        m_name->startInnerScheduler();
    }
    // The picture depends on the rank, so each call drops the old sprite and makes a new one;
    // before the first call there is none to drop.
    if (m_emblem) {
        m_emblem->removeFromParent();
    }
    m_emblem = UtilityForLayout::createSpriteFromFilenameWithWithRZLayout(
        AllianceRankEmblemHelper::getAllianceRankEmblemName(alliance.rankId, EMBLEM.getFilename()),
        EMBLEM);
    addChild(m_emblem);
}
