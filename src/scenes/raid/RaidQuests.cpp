/*
 * Carries a raid quest from its start request to the raid screen that opens after it. The start
 * body gets the raid's ids, a refused start becomes a BattleEnd, and damage from a lost battle is
 * reported through RaidRequests. Results of a finished quest are gathered by takeResult and summed
 * up in createScreen, so they have to be in place before that runs. Report and screen both pass
 * damage through countedDamage and so agree on what a battle counted. Nothing is stored here; what
 * lasts goes to RaidMemory, QuestResultParameter or the kept loss.
 */
#include "scenes/raid/RaidQuests.h"

#include "framework/json/ServerObject.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/raid/KeptRaidLoss.h"
#include "scenes/raid/RaidMemory.h"
#include "scenes/raid/RaidRequests.h"
#include "scenes/raid/RaidRules.h"
#include "scenes/raid/RaidScene.h"

using Quest::BattleEnd;
using Quest::RaidQuest;
using Type = RaidQuest::Type;

namespace {

// Who leaves early has not wounded his own bosses, only those of others.
int64_t countedDamage(const RaidQuest& raid, BattleEnd way, int64_t damage) {
    // With 500 damage dealt, Fallen counts 500 on any quest, while another way out counts 500 on a
    // Rescue and 0 on the rest.
    return way == BattleEnd::Fallen || raid.questType == Type::Rescue ? damage : 0;
}

void addTickets(RaidCard::Tickets& tickets, const ServerObject& json, const std::string& start) {
    const auto number = [&](const char* end) {
        return static_cast<int>(json.integer((start + end).c_str()));
    };
    // Counts add up over several results, but the coefficient is replaced, so the last result's
    // stands.
    tickets.base += number("base_count");
    tickets.total += number("boost_count");
    tickets.coefficient = json.text((start + "boost_coefficient").c_str(), "1.0");
}

// All that one won fight has brought.
RaidCard readCard(const std::vector<yajl_val>& results) {
    RaidCard card;
    // Numbers are summed, names are taken from the last result, and a flag stays set once one
    // result has set it.
    for (const yajl_val result : results) {
        const ServerObject json(result);
        addTickets(card.tickets, json, "vincla_boss_gacha_ticket_");
        addTickets(card.superCoins, json, "vincla_super_boss_ticket_");
        card.eventPoints += json.integer("vincla_battle_point");
        card.bondPoints += static_cast<int>(json.integer("vincla_point"));
        card.finisher = json.text("defeat_user_nickname");
        card.strongest = json.text("max_damage_user_nickname");
        card.alliance = json.text("alliance_name");
        card.isFirstHelp = card.isFirstHelp || json.flag("is_first_clear_vincla_request");
        card.hadFallenBefore = card.hadFallenBefore || json.flag("is_defeated");
    }
    return card;
}

}  // namespace

void RaidQuests::addToStart(const Quest::QuestChoice& choice,
                            std::vector<rizud::alt_json::JsonMember>& body) {
    body.emplace_back("vincla_battle_event_quest_id", choice.raid.eventQuestId);
    if (choice.raid.questType == Type::Rescue) {
        body.emplace_back("user_vincla_battle_event_request_id",
                          choice.raid.rescueRequest.requestId);
    }
}

// Status and error code must both match; the same status with another code is an ordinary failed
// start.
BattleEnd RaidQuests::judgeStart(const RZHttpError& error) {
    constexpr int kTooLate = 174;
    return error.getStatusCode() == TOO_LATE_STATUS && RZHttpAgent::getErrorCode(error) == kTooLate
               ? BattleEnd::Outdated
               : BattleEnd::NotBegun;
}

void RaidQuests::begun(const Quest::QuestChoice& choice) {
    if (choice.raid.questType == Type::Boss) {
        RaidMemory::getInstance().callEnded(choice.raid.eventQuestId);
    }
}

void RaidQuests::tellDamage(const Quest::LostBattle& battle, RZHttpAgent& agent,
                            AsyncCallback done) {
    const RaidQuest& raid = battle.quest.raid;
    const bool isDropped = battle.way == BattleEnd::Dropped;
    // These cases have nothing to report, so done runs at once, before this function returns, and
    // hears success.
    if (raid.questType == Type::None || raid.questType == Type::Normal ||
        (isDropped && raid.questType == Type::Rescue)) {
        done(agent, ASYNC_RESULT_SUCCESS);
        return;
    }
    // A dropped battle against an own boss is still reported, with 0 damage. The raid is copied
    // into the callback because the answer can arrive after the battle is gone.
    RaidRequests::tellDamage(
        raid.eventQuestId, battle.userQuestId, countedDamage(raid, battle.way, battle.damage),
        agent, [raid, isDropped, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            if (isDropped && result == ASYNC_RESULT_SUCCESS) {
                keepRaidLoss(raid);
            }
            done(same, result);
        });
}

void RaidQuests::takeResult(yajl_val result, const FinishedQuest&, QuestResult::FinishReply& reply,
                            bool) {
    // A yajl_val is a pointer into a parsed tree, so that tree has to live until readCard has run.
    reply.raidResults.push_back(result);
}

RZSceneBase* RaidQuests::createScreen(const Quest::QuestEnd& end) {
    using From = RaidVisit::From;
    RaidVisit visit{.eventId = end.quest.raid.eventId, .quest = end.quest.raid};
    const bool isNormal = visit.quest.questType == Type::Normal;
    const bool isOver = end.way != BattleEnd::NotBegun && end.way != BattleEnd::Outdated;
    if (end.way == BattleEnd::Won) {
        visit.from = isNormal ? From::NormalQuest : From::Won;
        // The results are read into the card before settle() is called on their owner.
        visit.card = readCard(QuestResultParameter::getInstance().result().raidResults);
        QuestResultParameter::getInstance().settle();
    } else if (isOver && !isNormal && end.isHeard) {
        // Reached by a battle that was begun, not won and heard by the server. An unheard one
        // keeps the visit's default origin and gets no loss noted.
        visit.from = From::Lost;
        noteLoss(visit.quest, countedDamage(visit.quest, end.way, end.damage));
    }
    visit.cameTooLate = end.way == BattleEnd::Outdated;
    // A call for help is used up by a win or by coming too late. After a lost rescue it stays in
    // memory, so the player can still find it there.
    if (visit.quest.questType == Type::Rescue && (end.way == BattleEnd::Won || visit.cameTooLate)) {
        RaidMemory::getInstance().forgetCall(visit.quest.rescueRequest.requestId);
    }
    // Whatever was known of the raid before is outdated.
    RaidMemory::getInstance().forgetState();
    return new RaidScene(visit);
}
