/*
 * Works out the raid's decisions and numbers from data passed in, without requests or stored
 * state. Before a quest it judges whether it may start and whether the boss can be raised; during
 * display it picks emblems, gauge parts and the entry to show first. After a lost battle noteLoss
 * writes into the quest what cardOf later reads, so it has to run before the card is made. Health
 * shown after a lost battle is kept at 1 or more where it is computed here.
 */
#include "scenes/raid/RaidRules.h"

#include <algorithm>

#include "data/user/BoxRules.h"
#include "framework/core/TextFormat.h"

using Quest::RaidBoss;
using Quest::RaidQuest;
using From = RaidVisit::From;

namespace {

// Null if the raid has no boss for the quest. Otherwise the pointer leads into state.bosses and is
// good only as long as that list is unchanged.
const RaidBoss* findBoss(const RaidState& state, int eventQuestId) {
    const auto boss = std::ranges::find(state.bosses, eventQuestId, &RaidBoss::eventQuestId);
    return boss == state.bosses.end() ? nullptr : &*boss;
}

}  // namespace

// ---- may the quest start? -----------------------------------------------------------------------

Departure judgeDeparture(const RaidEntry& entry, const RaidState& state,
                         const UserDataObject& user) {
    // The first obstacle found is the answer, so a full box is told before a lack of coins or
    // stamina.
    if (!BoxRules::quest.allows(user)) {
        return Departure::FullBox;
    }
    if (entry.boss && entry.isSuperBoss()) {
        return entry.row.requiredVinclaSuperBossTicket <= state.superCoins
                   ? Departure::Starts
                   : Departure::LacksSuperCoins;
    }
    // Bosses cost coins, not stamina, and return here; they never reach the stamina check or the
    // skips below.
    if (entry.boss) {
        return entry.row.requiredVinclaBossTicket <= state.coins ? Departure::Starts
                                                                 : Departure::LacksCoins;
    }
    // Cost equal to the stamina is enough. A potion is offered if the player holds at least one.
    if (entry.row.requiredVinclaStamina > user.getCurrentVinclaStamina()) {
        return user.getVinclaStaminaRecoveryItemNum() > 0 ? Departure::OffersPotion
                                                          : Departure::LacksStamina;
    }
    return state.skippable.contains(entry.quest.questId) ? Departure::Skips : Departure::Starts;
}

int countSkips(const RaidEntry& entry, int stamina) {
    // Rounds down: 17 stamina at a cost of 5 gives 3. A cost of 0 is treated as 1, which avoids a
    // division by zero.
    return stamina / std::max(1, entry.row.requiredVinclaStamina.value());
}

// ---- turbos -------------------------------------------------------------------------------------

TurboButton judgeTurbo(const RaidEntry& entry, const RaidState& state, int64_t owned) {
    if (!entry.boss) {
        return TurboButton::Hidden;
    }
    const RaidBoss& boss = *entry.boss;
    const int levels = state.event.additionalBossLevelWithDefault;
    constexpr std::pair<int, int> kHighest[] = {{3, 100}, {7, 150}};  // by the difficulty
    // The boss must still fit under the limit after being raised. At difficulty 3 with 10 extra
    // levels, level 90 may be raised and 91 may not. Difficulties outside the table have no limit.
    const bool isTooHigh = std::ranges::any_of(kHighest, [&](const auto& highest) {
        return entry.quest.difficulty == highest.first && boss.level > highest.second - levels;
    });
    // Compares boss ids, not quests, so a call for the same boss under another entry hides the
    // button too.
    const bool isCalledFor = std::ranges::any_of(state.bosses, [&boss](const RaidBoss& other) {
        return other.bossId == boss.bossId && other.requestExpiredAt > 0;
    });
    if (isTooHigh || isCalledFor) {
        return TurboButton::Hidden;
    }
    // Has to come before the health check: a raised boss that is already wounded still shows the
    // turbo as in use.
    if (boss.additionalLevel >= 1) {
        return TurboButton::InUse;
    }
    if (boss.health < boss.maxHealth) {
        return TurboButton::Hidden;
    }
    return owned > 0 ? TurboButton::On : TurboButton::NoneOwned;
}

// ---- emblem and gauge ---------------------------------------------------------------------------

int emblemAt(const RaidBoss& boss, int ownEmblem, int64_t health) {
    int emblem = ownEmblem;
    for (const Quest::StaminaTrademark& range : boss.staminaTrademarks) {
        const auto maximum = static_cast<double>(boss.maxHealth);
        const auto low = static_cast<int64_t>(range.rateBottom * maximum);
        const auto high = static_cast<int64_t>(range.rateTop * maximum);
        // A range excludes its lower end and includes its upper one, so neighbours don't overlap.
        // With 1000 maximum health, 0.25 to 0.5 covers 251 to 500. Health 0 would fall outside all
        // of them and is given to the range that starts at 0. If several fit, the last one wins.
        if ((low < health && health <= high) || (health == 0 && low == 0)) {
            emblem = range.trademarkId;
        }
    }
    return emblem;
}

std::string emblemFile(int emblem) {
    // The pictures are numbered differently from the emblems: emblem 2 uses
    // quest_attribute_icon_5.png. Emblems outside 1 to 5 give an empty name.
    constexpr int kPictures[] = {0, 1, 5, 3, 4, 2};
    return emblem > 0 && emblem < static_cast<int>(std::size(kPictures))
               ? formatText("quest_attribute_icon_%d.png", kPictures[emblem])
               : "";
}

const char* gaugeColor(int emblem) {
    constexpr const char* kColors[] = {"power", "power", "skill", "speed", "heart", "intellect"};
    // An emblem out of range falls back to the first color, which is also that of emblem 1.
    return kColors[emblem > 0 && emblem < static_cast<int>(std::size(kColors)) ? emblem : 0];
}

std::vector<GaugePart> gaugeParts(const RaidBoss& boss, int ownEmblem) {
    // The filled share of the gauge; a maximum of 0 is raised to 1 so that the division holds.
    const double part = static_cast<double>(boss.health) /
                        static_cast<double>(std::max<int64_t>(boss.maxHealth, 1));
    std::vector<GaugePart> parts{{ownEmblem, 0, part}};
    for (const Quest::StaminaTrademark& range : boss.staminaTrademarks) {
        // Ranges are cut off at the current health. At a share of 0.6, a range from 0.5 to 0.8
        // becomes 0.5 to 0.6, and one from 0.7 to 0.9 is left out. The first part always spans the
        // whole filled share in the boss's own emblem.
        if (range.rateBottom < part && range.rateBottom < range.rateTop) {
            parts.push_back({range.trademarkId, range.rateBottom, std::min(part, range.rateTop)});
        }
    }
    return parts;
}

// ---- after a battle -----------------------------------------------------------------------------

void noteLoss(RaidQuest& raid, int64_t damage) {
    if (raid.questType == RaidQuest::Type::Rescue) {
        // A lost battle can't leave the boss at 0: health 300 and damage 500 give 1. For other
        // quests the plain damage is kept and cardOf subtracts it.
        raid.bossHpAfterLose = std::max<int64_t>(raid.bossHp - damage, 1);
    } else {
        raid.bossDamageAtLose = damage;
    }
}

RaidCard cardOf(const RaidVisit& visit, const RaidState& state) {
    const RaidQuest& raid = visit.quest;
    // Starts from the card with the rewards, then adds what the quest knows. The rewards below are
    // cleared by kind, so this copy has to come first.
    RaidCard card = visit.card;
    card.eventQuestId = raid.eventQuestId;
    card.level = raid.bossLevel;
    card.healthBefore = raid.bossHp;
    card.maxHealth = std::max<int64_t>(raid.bossMaxHp, 1);
    const bool isHelp = raid.questType == RaidQuest::Type::Rescue;
    const bool isSuper = raid.questType == RaidQuest::Type::SuperBoss;
    if (isHelp) {
        card.partner = raid.rescueRequest.userName;
    }
    if (visit.from == From::Won) {
        card.kind = isHelp    ? RaidCard::Kind::HelpedSomebody
                    : isSuper ? RaidCard::Kind::SuperWon
                              : RaidCard::Kind::Won;
        card.healthAfter = 0;
        if (isHelp) {
            card.superCoins = {};
            card.eventPoints = 0;
        } else if (isSuper) {
            // A super boss shows no boost: the total is set back to the base, and the coefficient
            // to its default.
            card.tickets = {.base = card.tickets.base, .total = card.tickets.base};
            // Whoever has just joined isn't told of an alliance that did nothing for this.
            card.alliance = state.hasJustJoined ? "" : card.alliance;
        }
    } else if (isHelp) {
        card.kind = RaidCard::Kind::HelpLost;
        card.healthAfter = raid.bossHpAfterLose;
    } else if (isSuper) {
        card.kind = RaidCard::Kind::SuperLost;
        card.damage = raid.bossDamageAtLose;
        card.healthAfter = std::max<int64_t>(raid.bossHp - raid.bossDamageAtLose, 1);
    } else {
        const RaidBoss* const boss = findBoss(state, raid.eventQuestId);
        // The current state knows of wounds by others too, so its health is preferred. It fits
        // only while the level is the same: fought at 20 and now at 21, the boss has fallen in
        // between, and the health is estimated from the battle instead.
        const bool isSameLife = boss && boss->level == raid.bossLevel;
        card.kind = RaidCard::Kind::Lost;
        card.damage = raid.bossDamageAtLose;
        card.healthAfter =
            isSameLife ? boss->health : std::max<int64_t>(raid.bossHp - raid.bossDamageAtLose, 1);
        // If the boss has fallen meanwhile, nobody has to come to help.
        card.hadFallenBefore = !isSameLife;
    }
    return card;
}

size_t findStart(const std::vector<RaidEntry>& entries, const RaidVisit& visit,
                 const std::vector<RaidNotice>& notices) {
    // A normal quest or a rescue has no boss of the player's own to return to, so it doesn't
    // decide the start.
    const bool isOwn = visit.quest.isVinclaBattle && visit.from != From::NormalQuest &&
                       visit.quest.questType != RaidQuest::Type::Rescue;
    const RaidEntry* told = isOwn ? findEntry(entries, visit.quest.eventQuestId) : nullptr;
    // Without an own boss, the first notice whose quest is among the entries decides.
    for (size_t i = 0; !told && i < notices.size(); ++i) {
        told = findEntry(entries, notices[i].eventQuestId);
    }
    if (told) {
        // The index comes from pointer distance, which holds because findEntry's result points
        // into this very vector.
        return static_cast<size_t>(told - entries.data());
    }
    // Next comes the last entry with a call for help. The decrement sits in the condition, so the
    // unsigned index ends at 0 without wrapping.
    for (size_t i = entries.size(); i-- > 0;) {
        if (entries[i].boss && entries[i].boss->requestExpiredAt > 0) {
            return i;
        }
    }
    // Needed before the count below, as end() - 1 is not valid on an empty vector.
    if (entries.empty()) {
        return 0;
    }
    // Otherwise the number of cleared quests is the index, which is the first open one if they are
    // cleared in order. The last entry isn't counted: with four entries all cleared the result is
    // 3, still a valid index.
    return static_cast<size_t>(
        std::count_if(entries.begin(), entries.end() - 1,
                      [](const RaidEntry& entry) { return entry.quest.isClear(); }));
}
