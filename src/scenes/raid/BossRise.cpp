/*
 * Plays a boss's comeback as an animation over his plate. It rebuilds the entry as it stood when
 * he was beaten, from the card and the current entry, and shows that plate first. Two tagged cues
 * in the animation then swap the plate, first for one with the new level, then for the current
 * entry. Plates sit under one tag on a shared stage, so each replaces the last.
 */
#include "scenes/raid/BossRise.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/RaidPlate.h"
#include "scenes/raid/RaidRules.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/vinclabattle_areaselect.h"

using engine::Node;

namespace {

constexpr const char* kAnimation = "vinclabattle_enemy_attribute_change_anim_2.ssd";

// Takes the place of the plate before.
void showPlate(Node* stage, const RaidEntry& entry, const RaidState& state) {
    constexpr int kTag = 1;
    stage->removeChildByTag(kTag);
    Node* plate = createRaidPlate(entry, state, nullptr);
    plate->setPosition(raidPlatePlace());
    stage->addChild(plate, 0, kTag);
}

}  // namespace

Node* createBossRise(const RaidCard& beaten, const RaidEntry& now, const RaidState& state,
                     std::function<void()> ended) {
    RaidEntry old = now;
    // As he rises he may have moved on to a quest in which he has another attribute.
    if (const auto* const row = masterRow<MstVinclaBattleEventQuestModel>(beaten.eventQuestId)) {
        old.row.bossTrademark = row->bossTrademark;
    }
    // The old emblem is judged at 0 health, the state in which he was beaten, and the new one at
    // full health, since the emblem depends on health.
    const int before = emblemAt(*now.boss, old.row.bossTrademark, 0);
    const int after = emblemAt(*now.boss, now.row.bossTrademark, now.boss->maxHealth);
    if (before <= 0 || after <= 0) {
        return nullptr;
    }
    old.boss->level = beaten.level;
    old.boss->health = 0;
    old.boss->maxHealth = beaten.maxHealth;
    old.boss->additionalLevel = 0;
    old.boss->requestExpiredAt = 0;
    old.boss->rewardSuperBossTicketCount = beaten.superCoins.base;

    Node* stage = Node::create();
    stage->setPosition({0, -RAID_STRIP_LOWER});
    showPlate(stage, old, state);
    RZSSPlayer* player = RZSSPlayer::create(
        kAnimation, 1,
        {{"vinclabattle_attribute_icon_before_dummy.png", emblemFile(before)},
         {"vinclabattle_attribute_icon_after_dummy.png", emblemFile(after)},
         {"vinclabattle_gauge_dummy.png",
          formatText(rzlayout::vinclabattle_areaselect::BOSSINFO_HP_GAUGE.getFilename(),
                     gaugeColor(after))}});
    if (!player) {
        return nullptr;
    }
    player->setPosition(raidPlatePlace());
    // The cues fire after this function has returned, so the entries are captured by value. For a
    // boss beaten at level 7 who is back at 8, the plate has level 7 with no health, then 8 with
    // no health, then the current entry.
    player->setCallbackWithTag("vinclaboss_lvup", [stage, old, state, now](Node*) {
        RaidEntry raised = old;
        raised.boss->level = now.boss->level;
        showPlate(stage, raised, state);
    });
    player->setCallbackWithTag("boss_hp_update",
                               [stage, state, now](Node*) { showPlate(stage, now, state); });
    stage->addChild(player, 1);
    playToEnd(player, [ended = std::move(ended)](Node*) { ended(); });
    return stage;
}
