/*
 * Turns a battle into the JSON text that goes to the other player, and brings such a text back
 * into the running battle. writeTurn() packs the team status into several records under fixed
 * names, and readTurn() must ask for the same names. What it returns is then used in two ways:
 * loadTurn() brings the enemies of the own field up to date and books what the partner has killed,
 * while loadPartnersCrew() fills the separate field that holds the partner's side. fellEnemies()
 * needs no turn data and fells whoever is left.
 */
#include "battle/partner/TurnData.h"

#include <algorithm>
#include <utility>

#include "battle/actors/BattleSave.h"
#include "battle/data/Packing.h"
#include "battle/data/StateKinds.h"
#include "battle/effects/Drops.h"
#include "battle/flow/Ends.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/partner/PartnerField.h"
#include "battle/rules/Kills.h"
#include "battle/run/BattleRun.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace Quest {
namespace {

// Effects that the writer's characters leave to the partner's.
struct Gifts {
    std::vector<SkillEffect> effects;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.effects);
    }
};

std::string quoted(const std::string& base64) {
    // Base64 has no character that JSON wants escaped, so plain quotes are enough.
    return '"' + base64 + '"';
}

// False when the text isn't there or isn't whole. A party's records share their fields: each leaves
// alone what another one has told.
template <class Record>
bool take(const ServerObject& json, const char* name, Record& record) {
    std::optional<Record> read = unpack(json.text(name), record);
    if (read) {
        // The record is replaced only after a successful read.
        record = std::move(*read);
    }
    return read.has_value();
}

// How strong an enemy is for his party each player judges by himself; only a skill makes it so for
// both.
class OwnJudgement {
public:
    // The marks have to be taken before resumeEnemies() overwrites the enemies, and after new ones
    // have been added, so that these have a mark, too. The slot index serves as array index and
    // must lie below Party::PLACES.
    explicit OwnJudgement(const Party& enemies) {
        enemies.each([this](const Actor& enemy) {
            m_marks[static_cast<size_t>(enemy.originalSlotIndex)] = {
                enemy.abnormalState.formidableTurns, enemy.abnormalState.formidableFlag};
        });
    }

    void restore(Party& enemies) const {
        constexpr int kBySkill = 2;
        enemies.each([&](Actor& enemy) {
            const Mark& mark = m_marks[static_cast<size_t>(enemy.originalSlotIndex)];
            CharacterAbnormalState& own = enemy.abnormalState;
            // A 2 that has come from the writer stays. Anything else gives way to the own mark: if
            // the writer has 1 and this player had 0, it is 0 again.
            own.formidableTurns = own.formidableTurns == kBySkill ? kBySkill : mark.turns;
            own.formidableFlag = mark.isNew;
        });
    }

private:
    struct Mark {
        int turns = 0;
        bool isNew = false;
    };
    std::array<Mark, Party::PLACES> m_marks;
};

bool isOfEnemies(StateKind kind) {
    const StateSide side = infoOf(kind).side;
    return side == StateSide::Enemies || side == StateSide::Enemy;
}

void bookPartnersKill(BattleRun& run, Actor& enemy, Outcome& outcome) {
    enemy.status.dyingStarted = false;
    bookKill(*run.battle, enemy, nullptr, Going::ByPartner, outcome);
}

// It is gone without being seen to fall: the partner's turn has shown that.
void remove(BattleRun& run, Actor& enemy, Outcome& outcome) {
    // The caller collects the spoils of several enemies in one outcome and shows them together at
    // the end.
    enemy.status.deathProcessed = false;
    enemy.setHealth(0);
    enemy.status.actionState = ActionState::Dead;
    showDrops(run, enemy, {enemy.transform.x, enemy.transform.y});
    takeSpoils(*run.battle, enemy, outcome);
}

}  // namespace

std::string writeTurn(const Battle& battle, const HandOver& handOver, TurnStep step) {
    const BattleField& field = battle.field;
    const Progress& progress = battle.progress;
    // A party whose turns have run out has lost, too, whatever health it has.
    const int64_t health =
        field.status.gameOverReason == GameOverReason::BeforeAttack ? 0 : field.status.teamHp;
    std::vector<JsonMember> members{
        {"turn_count", progress.battleTurns},
        {"user_id", handOver.userId},
        JsonMember::json("userQuest", jsonObject({{"turnCountPerWave", progress.waveTurns},
                                                  {"waveCount", progress.wave},
                                                  {"turnCountBattle", progress.battleTurns}})),
    };
    if (step == TurnStep::End) {
        // On the way to the last wave the enemies of the one before it still lie there. A party
        // that falls together with the last enemy has lost.
        const bool isWon = battle.isLastWave() && !battle.memory.isWaveOver &&
                           (health > 0 || isWaveFinished(battle)) &&
                           field.enemies.all([](const Actor& enemy) { return !enemy.isAlive(); });
        members.emplace_back("battle_end", int{isWon});
    } else {
        members.emplace_back("NextWave", progress.wave);
    }
    members.push_back(JsonMember::json(
        "partner",
        jsonObject({{"TotalCurrentHp", health}, {"TotalMaxHp", field.status.totalMaxHp}})));
    const TurnData::Characters characters{saveParty(field.allies), saveParty(field.enemies),
                                          battle.marks};
    members.emplace_back("MultiQuestData", pack(handOver));
    members.emplace_back("SaveData", pack(characters));
    members.emplace_back("QuestUserData", pack(progress));
    members.emplace_back("QuestTeamStatusDataSync", pack(field.status));
    // TeamEffects and ExceedEffects are parts of the same status, each sent as a record of its
    // own; the effects for the partner follow as Gifts.
    members.emplace_back("QuestTeamStatusData2Sync", pack(part<TeamEffects>(field.status)));
    members.emplace_back("TeamStatusMultiSkill", pack(Gifts{field.status.multiBattleSkillEffects}));
    members.emplace_back("QuestExceedSkillTeamStatusData", pack(part<ExceedEffects>(field.status)));
    std::vector<std::string> territories;
    for (const Territory& territory : field.territories) {
        territories.push_back(quoted(pack(territory)));
    }
    members.push_back(JsonMember::json("territory", jsonArray(territories)));
    return jsonObject(members);
}

std::optional<TurnData> readTurn(yajl_val object) {
    const ServerObject json(object);
    const ServerObject counts = json.object("userQuest");
    TurnData turn;
    turn.userId = json.integer("user_id");
    turn.isBattleOver = json.integer("battle_end") != 0;
    // A party can win with its last breath.
    turn.hasPartyFallen = !turn.isBattleOver && json.has("partner") &&
                          json.object("partner").integer("TotalCurrentHp") < 1;
    Gifts gifts;
    // A single record that can't be read makes the whole turn fail. The sizes are checked as well,
    // so that both lists have an entry for each place.
    if (turn.userId <= 0 || !json.has("userQuest") || !json.has("territory") ||
        !take(json, "MultiQuestData", turn.handOver) || !take(json, "SaveData", turn.characters) ||
        !take(json, "QuestUserData", turn.progress) ||
        !take(json, "QuestTeamStatusDataSync", turn.status) ||
        !take(json, "QuestTeamStatusData2Sync", part<TeamEffects>(turn.status)) ||
        !take(json, "TeamStatusMultiSkill", gifts) ||
        !take(json, "QuestExceedSkillTeamStatusData", part<ExceedEffects>(turn.status)) ||
        turn.characters.allies.size() != Party::PLACES ||
        turn.characters.enemies.size() != Party::PLACES) {
        return std::nullopt;
    }
    // The gifts were read into a record of their own and reach the status only now that everything
    // has passed.
    turn.status.multiBattleSkillEffects = std::move(gifts.effects);
    // These three counts from the plain JSON replace the ones in the packed progress.
    turn.progress.wave = static_cast<int>(counts.integer("waveCount"));
    turn.progress.waveTurns = static_cast<int>(counts.integer("turnCountPerWave"));
    turn.progress.battleTurns = static_cast<int>(counts.integer("turnCountBattle"));
    // loadShared() indexes the states by kind up to STATE_COUNT, so a shorter list from the writer
    // has to be filled up first.
    turn.status.states.resize(STATE_COUNT);
    std::ranges::for_each(turn.status.states, completeState);
    for (const std::string& text : rizud::alt_json::readTexts(json.member("territory"))) {
        // Unlike the records above, a territory that can't be read is left out and the turn still
        // counts.
        if (auto territory = unpack<Territory>(text)) {
            turn.territories.push_back(std::move(*territory));
        }
    }
    return turn;
}

void loadShared(BattleField& field, const TurnData& turn) {
    for (size_t i = 0; i < STATE_COUNT; ++i) {
        if (isOfEnemies(static_cast<StateKind>(i))) {
            // States of the own party's side aren't touched, since the writer's belong to his
            // party.
            field.status.states[i] = turn.status.states[i];
        }
    }
    field.territories = turn.territories;
}

void loadTurn(BattleRun& run, const TurnData& turn) {
    Battle& battle = *run.battle;
    BattleField& field = battle.field;
    // A last act parts a kill from its spoils, and the two may fall into different turns.
    struct Left {
        // The reference keeps hold of an enemy who is taken off the field further down.
        engine::Ref<Actor> enemy;
        // Whether he had already fallen here before the partner's turn was taken in.
        bool isFelled = false;
    };
    std::vector<Left> left;
    const auto noteLeft = [&left](Actor& enemy) {
        // The field is gone through twice. An enemy noted the first time keeps that entry, and
        // with it the state he had before the change.
        const bool isNoted = std::ranges::any_of(
            left, [&enemy](const Left& each) { return each.enemy.get() == &enemy; });
        if (enemy.isLeft() && !isNoted) {
            left.push_back({&enemy, !enemy.isStanding()});
        }
    };
    // Enemies who make room for others now are noted, too.
    field.enemies.each(noteLeft);
    // The order matters: those who are replaced make room first, then the called enemies come in,
    // and only then does resumeEnemies() find the same enemies here as in the saved list.
    layDownReplaced(battle, turn.characters.enemies);
    states::addEnemies(run, calledEnemies(battle, turn.characters.enemies));
    field.enemies.each(noteLeft);
    const OwnJudgement judgement(field.enemies);
    resumeEnemies(battle, turn.characters.enemies);
    judgement.restore(field.enemies);
    Outcome outcome;
    for (const auto& [enemy, isFelled] : left) {
        // Standing before and not now means that the partner felled him, so the kill is booked.
        // One who had fallen earlier and is dead now skips this and only yields his spoils; his
        // kill isn't booked twice.
        if (!isFelled && !enemy->isStanding()) {
            bookPartnersKill(run, *enemy, outcome);
        }
        if (enemy->isDead()) {
            remove(run, *enemy, outcome);
        }
    }
    loadShared(field, turn);
    // Apart from the shared states, only these four values of the writer's status are taken over.
    // The team's health, for one, stays the own.
    field.status.enemyTurnLeaderSkillFlag = turn.status.enemyTurnLeaderSkillFlag;
    field.status.limitedDamageCount = turn.status.limitedDamageCount;
    field.status.noAdvantages = turn.status.noAdvantages;
    field.status.multiBattleSkillEffects = turn.status.multiBattleSkillEffects;
    battle.progress.waveTurns = turn.progress.waveTurns;
    battle.progress.battleTurns = turn.progress.battleTurns;
    run.logic->show(outcome);
}

void fellEnemies(BattleRun& run) {
    Outcome outcome;
    run.battle->field.enemies.each([&](Actor& enemy) {
        // A standing enemy gets both steps, one who has fallen but isn't dead yet only the second,
        // and a dead one neither, so nothing is booked twice.
        if (enemy.isStanding()) {
            bookPartnersKill(run, enemy, outcome);
        }
        if (!enemy.isDead()) {
            remove(run, enemy, outcome);
        }
    });
    run.logic->show(outcome);
}

void loadPartnersCrew(Battle& battle, const TurnData& turn) {
    BattleField& partner = battle.partner;
    // Here the status is taken as a whole, for it goes to the partner's field and not to the own
    // one.
    partner.status = turn.status;
    partner.territories = turn.territories;
    battle.partnersRescues = turn.characters.rescues;
    takeCrew(partner, turn.characters.allies);
}

}  // namespace Quest
