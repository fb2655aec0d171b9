/*
 * Shows one boss at a time in front of a flag that init puts up once. Each call of show builds a
 * new figure node with the boss's masked picture and, for a super boss, a storm, and fades it in
 * while the figure before fades out. init has to run first, since show hangs figures on m_base.
 */
#include "scenes/raid/BossFlag.h"

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/raid/RaidEntries.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"

using namespace rzlayout::vinclabattle_areaselect;

BossFlag* BossFlag::create() {
    return engine::make<BossFlag>();
}

bool BossFlag::init() {
    m_base = UtilityForLayout::createSpriteFromRZLayout(FLAG_BG);
    addChild(m_base);
    return true;
}

void BossFlag::show(const RaidEntry& entry) {
    constexpr engine::Point kInMask{140, 100};
    constexpr float kScale = 0.8f;
    // One fades out while the next fades in.
    if (m_figure) {
        // Removes the node it is handed and not m_figure, which points to the next figure by the
        // time this runs.
        UIAnimation::fadeOutAll(
            m_figure, engine::Call::createWithNode([](Node* gone) { gone->removeFromParent(); }));
    }
    m_figure = Node::create();
    m_figure->setPosition(FLAG_MASK.getCenterPoint(FLAG_BG.getRect().size()));
    m_base->addChild(m_figure, 1);
    // Without a picture the figure is still kept, so the next call has something to fade out.
    if (Node* const boss =
            CCMask::createFromCorner(FLAG_MASK.getFilename(),
                                     UtilityForCharacter::getCharacterEntireFilename(
                                         static_cast<int>(entry.quest.bossCharacterId)),
                                     kInMask, kScale)) {
        m_figure->addChild(boss);
    }
    if (entry.isSuperBoss()) {
        if (RZSSPlayer* storm = RZSSPlayer::create("vinclabattle_effect_ultra_boss.ssd", 0)) {
            m_figure->addChild(storm, 1);
        }
    }
    UIAnimation::fadeInAll(m_figure);
}
