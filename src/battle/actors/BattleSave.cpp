/*
 * Packs a battle into one stored record and brings it back onto a newly built one. Saving copies
 * the battle into a BattleSave, which keep() writes together with the version and the movie step.
 * Loading refuses a record of another version, wipes one that is damaged and completes its states.
 * The caller then hands the result over in steps: resumeBattle() for the shared data,
 * resumeAllies() for the party and resumeEnemies() for the wave. Saved enemies are matched to
 * those on the field by id and cell, not by place.
 */
#include "battle/actors/BattleSave.h"

#include <algorithm>

#include "battle/actors/EnemyCharge.h"
#include "battle/data/Contains.h"
#include "battle/data/Packing.h"
#include "db/models/user/QuestRecoverModel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"

namespace Quest {

namespace {

// After more attempts than that the player is told that the battle may be damaged.
constexpr int kUsualResumes = 5;

// A value that stands alone in a text.
template <class Value>
struct Single {
    Value value{};

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        field(self.value);
    }
};

template <class Value>
std::string packSingle(const Value& value) {
    return pack(Single<Value>{value});
}

// The stored version is in packed form, so the current one is packed too before they are compared.
// Empty data means that nothing is kept.
bool isOfThisVersion(const QuestRecoverModel& record) {
    return !record.data.empty() &&
           record.version == packSingle(KorvelCommon::m_application_version);
}

// resumeAllies() indexes its lists by place without checking, so their lengths must be exact. Of
// three waves the numbers 0 to 2 pass; a quest without waves never does.
bool isWhole(const BattleSave& save) {
    return save.allies.size() == Party::PLACES && save.supports.size() == Party::PLACES &&
           save.enemies.size() == Party::PLACES && save.progress.wave >= 0 &&
           save.progress.wave < static_cast<int>(save.quest.waves.size());
}

// Saves may come from a game that knew fewer states, or more.
void completeStates(TeamStatus& status) {
    // Surplus states are cut off and absent ones appended with their defaults; then each gets its
    // four values.
    status.states.resize(STATE_COUNT);
    std::ranges::for_each(status.states, completeState);
}

bool keep(const BattleSave& save, bool now) {
    QuestRecoverModel record;
    record.data = pack(save);
    // The movie step is not among the listed fields of BattleSave, so it travels beside them, and
    // keepMovieStep() can change it without unpacking the battle.
    record.additionalData = packSingle(save.movieStep);
    record.version = packSingle(KorvelCommon::m_application_version);
    record.areaId = save.quest.areaId;
    return record.save(now);
}

bool isSame(const SavedActor& saved, const Actor& actor) {
    return saved.parameter.userCharacterId == actor.parameter.userCharacterId &&
           saved.place.column == actor.transform.column && saved.place.row == actor.transform.row;
}

// For each that is saved the one on the field, if he is there. Who has fallen and was called to the
// same cell again is there twice, in the same order.
std::vector<const Actor*> paired(const Party& field, const std::vector<SavedActor>& enemies) {
    std::vector<const Actor*> found;
    for (const SavedActor& saved : enemies) {
        // A null is pushed when nobody fits, so the result keeps the indices of the saved list. Of
        // two with the same id and cell, the second entry skips the actor already found and gets
        // the next one.
        found.push_back(field.find(
            [&](const Actor& enemy) { return isSame(saved, enemy) && !contains(found, &enemy); }));
    }
    return found;
}

}  // namespace

std::vector<SavedActor> saveParty(const Party& party) {
    std::vector<SavedActor> saved(Party::PLACES);
    for (int place = 0; place < Party::PLACES; ++place) {
        if (const Actor* actor = party.at(place)) {
            saved[place] = SavedActor(*actor);
        }
    }
    return saved;
}

void completeState(AbnormalState& state) {
    state.valuesAt.resize(4);
    state.coefficientsAt.resize(4);
}

BattleSave::BattleSave(const Battle& battle)
    : quest(battle.quest),
      progress(battle.progress),
      status(battle.field.status),
      allies(saveParty(battle.field.allies)),
      supports(saveParty(battle.field.supports)),
      enemies(saveParty(battle.field.enemies)),
      marks(battle.marks),
      territories(battle.field.territories),
      memory(battle.memory, battle.field) {}

bool keepBattle(const Battle& battle, bool now) {
    // A battle for two counts as kept here although nothing is written.
    return battle.isCoop() || keep(BattleSave(battle), now);
}

void keepCoopBattle(const Battle& battle, int turn, bool isSkipped) {
    if (battle.isCoop()) {
        BattleSave save(battle);
        save.turn = turn;
        save.isSkipped = isSkipped;
        keep(save, true);
    }
}

bool keepCoopPayment(const QuestData::ContinueState& payment) {
    // The kept state is read back and written again with the new payment, so the rest stays as it
    // was at the last save, the movie step included.
    std::optional<BattleSave> save = loadKeptBattle();
    if (save) {
        save->quest.continueState = payment;
    }
    return save && keep(*save, true);
}

void keepMovieStep(int step) {
    QuestRecoverModel record = QuestRecoverModel::load();
    if (!record.data.empty()) {
        record.additionalData = packSingle(step);
        record.save(true);
    }
}

void forgetKeptBattle() {
    QuestRecoverModel().save(true);
}

bool isBattleKept() {
    return isOfThisVersion(QuestRecoverModel::load());
}

std::optional<BattleSave> loadKeptBattle() {
    const QuestRecoverModel record = QuestRecoverModel::load();
    if (!isOfThisVersion(record)) {
        return std::nullopt;
    }
    std::optional<BattleSave> save = unpack<BattleSave>(record.data);
    if (!save || !isWhole(*save)) {
        logMessage(LogLevel::Warning, "BattleSave", "the kept battle is damaged");
        forgetKeptBattle();
        return std::nullopt;
    }
    completeStates(save->status);
    // An unreadable step counts as 0.
    save->movieStep = unpack<Single<int>>(record.additionalData).value_or(Single<int>()).value;
    return save;
}

void countResume() {
    QuestRecoverModel::load().incrementReadCount();
}

bool hasFailedToResume() {
    // A count of 5 still gives false, 6 gives true.
    return QuestRecoverModel::load().readCount > kUsualResumes;
}

void resumeBattle(Battle& battle, const BattleSave& save) {
    battle.quest = save.quest;
    battle.progress = save.progress;
    battle.field.status = save.status;
    battle.field.status.settleHealth();
    battle.field.territories = save.territories;
    // Only the lasting part is taken here; the part that goes to the allies follows in
    // resumeAllies().
    static_cast<LastingMemory&>(battle.memory) = save.memory.lasting;
    battle.marks = save.marks;
}

bool resumeAllies(Battle& battle, const BattleSave& save) {
    if (std::ranges::all_of(save.allies, &SavedActor::isEmpty)) {
        return false;
    }
    for (int place = 0; place < Party::PLACES; ++place) {
        if (Actor* ally = battle.field.allies.at(place); ally && !save.allies[place].isEmpty()) {
            save.allies[place].copyTo(*ally);
            // A skill that it used when it was kept is over.
            if (ally->isStanding()) {
                ally->status.actionState = ActionState::Idle;
            }
        }
        Actor* supporter = battle.field.supports.at(place);
        if (supporter && !save.supports[place].isEmpty()) {
            save.supports[place].copyTo(*supporter);
        }
    }
    save.memory.copyToAllies(battle.field);
    return true;
}

void layDownReplaced(Battle& battle, const std::vector<SavedActor>& enemies) {
    const std::vector<const Actor*> known = paired(battle.field.enemies, enemies);
    battle.field.enemies.each([&known](Actor& enemy) {
        // Whoever is not in the save goes down at once, with his death marked as processed.
        if (!contains(known, &enemy)) {
            enemy.status.actionState = ActionState::Dead;
            enemy.status.deathProcessed = true;
            enemy.setHealth(0);
        }
    });
}

void resumeEnemies(Battle& battle, const std::vector<SavedActor>& enemies) {
    layDownReplaced(battle, enemies);
    // Laying down changes neither id nor cell, so this gives the same pairs as in
    // layDownReplaced().
    const std::vector<const Actor*> known = paired(battle.field.enemies, enemies);
    battle.field.enemies.each([&](Actor& enemy) {
        const auto found = std::ranges::find(known, &enemy);
        if (found == known.end()) {
            return;
        }
        enemies[static_cast<size_t>(found - known.begin())].copyTo(enemy);
        // This has to be checked before the state is overwritten below: the strike it was kept in
        // is over, so its charge is used up.
        if (enemy.status.actionState == ActionState::Attacking) {
            endEnemysCharge(enemy);
        }
        // Puts it back at its own spot, even if it was kept on the way to another.
        enemy.transform.currentX = enemy.transform.x;
        enemy.transform.currentY = enemy.transform.y;
        if (enemy.isStanding()) {
            enemy.status.actionState = ActionState::Idle;
        } else if (enemy.status.actionState != ActionState::DyingActs) {
            // Whoever has run away keeps his health.
            enemy.status.actionState = ActionState::Dead;
        }
    });
}

std::vector<CharacterRecord> calledEnemies(const Battle& battle,
                                           const std::vector<SavedActor>& enemies) {
    std::vector<CharacterRecord> called;
    const std::vector<const Actor*> known = paired(battle.field.enemies, enemies);
    for (size_t i = 0; i < enemies.size(); ++i) {
        const SavedActor& saved = enemies[i];
        // Who has fallen here and stands in the save was called anew.
        const bool isBack =
            known[i] && known[i]->isDead() && saved.status.actionState < ActionState::Dying;
        // An entry with id 0 has nobody to call. Otherwise he is there if a match was found on the
        // field, unless that match is dead while the save has him alive.
        const bool isThere = saved.parameter.userCharacterId == 0 || (known[i] && !isBack);
        const auto& helpers = battle.quest.enemyHelpers.characters;
        const auto record =
            std::ranges::find(helpers, saved.parameter.userCharacterId,
                              [](const CharacterRecord& helper) { return helper.userCharacterId; });
        // Someone who is missing can only be called if the quest has a helper record with his id;
        // others are left out.
        if (!isThere && record != helpers.end()) {
            called.push_back(*record);
            // paired() compares the cell, so the record must carry the saved one for
            // resumeEnemies() to find him afterwards.
            called.back().column = saved.place.column;
            called.back().row = saved.place.row;
            called.back().x = saved.place.currentX;
            called.back().y = saved.place.currentY;
        }
    }
    return called;
}

}  // namespace Quest
