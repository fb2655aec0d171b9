/*
 * Keeps the player's owned characters in step with the server. Full objects go through
 * updateOrInsertFromJson and setData, which overwrite the whole row, while updateCharacterFromJson
 * takes short objects and touches only identity, quantity and times. Changes that follow from
 * something the player did, such as using up or deleting characters, run inside changeOrSetDirty,
 * so a database failure marks the table for a new download instead of reaching the caller. Rows
 * are found by server id; the character id only tells the kind and may occur in several rows.
 */
#include "db/models/user/UserCharacterModel.h"

#include "db/models/Rows.h"
#include "db/models/user/OptionSkills.h"
#include "framework/core/Log.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "litesql/DataSource.h"

namespace {

using Model = UserCharacterModel;

litesql::DataSource<Model> characterOf(uint64_t serverId) {
    return litesql::select<Model>(Model::ServerId == serverId);
}

// The part that full and short objects have in common. Fields that only a full object carries must
// stay out of here, or a short one would overwrite them with fallbacks.
void fillWhatAndWhen(Model& model, const ServerObject& json) {
    model.serverId = json.id("id");
    model.characterId = json.integer("character_id", -1);
    model.quantity = json.integer("quantity", 1);
    model.insertTimestamp = json.time("created_at");
    model.updateTimestamp = json.time("updated_at");
    model.lastGotTimestamp = json.time("last_got_at");
}

// The server has changed its side already, so a failed change here waits for the next download.
template <class Change>
void changeOrSetDirty(const Change& change) {
    // Reads belong inside the change as well, so that their failures are handled in the same way.
    try {
        change();
    } catch (const litesql::Except& error) {
        logMessage(LogLevel::Error, "UserCharacterModel", "%s", error.what());
        Model::setDirty();
    }
}

}  // namespace

void UserCharacterModel::updateOrInsertFromJson(yajl_val character) {
    // An object without an id is ignored, since its row could not be found again.
    if (const uint64_t serverId = ServerObject(character).id("id")) {
        UserCharacterModel model = characterOf(serverId).firstOrNew();
        model.setData(character);
        model.update();
    }
}

// Fills the fields but does not save; the caller has to call update. A value missing from the
// object replaces the old one by its fallback, for instance level 1, so only full objects may come
// here.
void UserCharacterModel::setData(yajl_val character) {
    const ServerObject json(character);
    fillWhatAndWhen(*this, json);
    level = json.integer("level", 1);
    startExperience = json.integer("min_exp");
    currentExperience = json.integer("exp");
    nowMaxExperience = json.integer("max_exp");
    health = json.integer("stamina");
    healthPlus = json.integer("plus_stamina");
    healthLimitBreakPlus = json.integer("limit_break_plus_stamina");
    attackDamage = json.integer("attack");
    attackDamagePlus = json.integer("plus_attack");
    attackDamageLimitBreakPlus = json.integer("limit_break_plus_attack");
    restoration = json.integer("healing");
    restorationPlus = json.integer("plus_healing");
    restorationLimitBreakPlus = json.integer("limit_break_healing");
    sellPrice = json.integer("price");
    abilityLevel = json.integer("skill_level");
    reinforceCount = json.integer("composition_count");
    reinforceBasePrice = json.integer("necessary_money_for_composition");
    reinforceExperience = json.integer("available_exp_for_composition");
    // The option skills are parsed from the whole character object and packed into this one field.
    teamSkills = packOptionSkills(parseOptionSkill(character));
    proficiency = json.integer("proficiency");
    limitBreakSequence = json.integer("limit_break_sequence");
    limitBreakAbilityTurnPlus = json.integer("limit_break_plus_skill_interval");
    teamSkillCountLimitBreakPlus = json.integer("limit_break_plus_option_skill");
    limitBreakUpdateLeaderSkillId = json.integer("limit_break_update_leader_skill_id");
    limitBreakFirstUpdateMemberSkillId = json.integer("limit_break_update_member_skill_1_id");
    limitBreakSecondUpdateMemberSkillId = json.integer("limit_break_update_member_skill_2_id");
    firstPotentialSkillLevel = json.integer("potential_skill_1_level");
    secondPotentialSkillLevel = json.integer("potential_skill_2_level");
    thirdPotentialSkillLevel = json.integer("potential_skill_3_level");
    childCharacterParams = json.json("child_characters");
    supportSkillLevel = json.integer("support_skill_level");
    zurovezEraroPointForActiveSkill = json.integer("zurovez_eraro_point_for_active_skill");
    zurovezEraroPointForPassiveSkill = json.integer("zurovez_eraro_point_for_passive_skill");
    zurovezEraroPointForGpAbility = json.integer("zurovez_eraro_point_for_gp_ability");
    piratesActiveSkillLevel = json.integer("pirates_active_skill_level");
    piratesPassiveSkillLevel = json.integer("pirates_passive_skill_level");
    piratesGpAbilityLevel = json.integer("pirates_gp_ability_level");
    piratesLimitBreakStatus = json.integer("pirates_limit_break_status");
    dividableZurovezEraroPoint = json.integer("dividable_zurovez_eraro_point");
    effectPencilStep = json.integer("effect_pencil_step");
    lockedSupportSkill = json.flag("locked_support_skill");
    lockedPotentialSkill1 = json.flag("locked_potential_skill1");
    lockedPotentialSkill2 = json.flag("locked_potential_skill2");
    lockedPotentialSkill3 = json.flag("locked_potential_skill3");
    unlockedOptionSkillCount = json.integer("unlocked_option_skill_count");
    levelLimitBreakCompositionCount = json.integer("level_limit_break_composition_count");
    coopLeaderSkillLevel = json.integer("coop_leader_skill_level");
    coopSkillLevel = json.integer("coop_skill_level");
    luckDropCount = json.integer("luck_drop_count");
    coopPlusStamina = json.integer("coop_plus_stamina");
    coopPlusAttack = json.integer("coop_plus_attack");
    coopPlusHealing = json.integer("coop_plus_healing");
    coopSupportMaterialCount = json.integer("coop_support_material_count");
    coopSkillBookCount = json.integer("coop_skill_book_count");
    immersiveIllustCharacterIdsJson = json.text("immersive_illust_character_ids_json");
    immersiveIllustCharacterIconFileName = json.text("immersive_character_icon_file_name");
}

void UserCharacterModel::updateCharacterFromJson(yajl_val character) {
    const ServerObject json(character);
    if (auto model = characterOf(json.id("id")).first()) {
        // Levels, skills and the other values of the row stay as they were.
        fillWhatAndWhen(*model, json);
        model->update();
    } else if (json.id("id")) {
        updateOrInsertFromJson(character);
        setDirty();  // the object lacks most of what a new row needs
    }
}

bool UserCharacterModel::isExistCharacter(uint64_t serverId) {
    return characterOf(serverId).isExist();
}

int UserCharacterModel::getCharacterQuantity(uint64_t serverId) {
    // No row means 0, the same as owning none.
    return findRows<Model>(ServerId == serverId).first(&Model::quantity, 0);
}

// Adds up quantities instead of counting rows, as one row can stand for several copies. Two rows
// with quantities 3 and 2 give 5.
int UserCharacterModel::getSameHoldCharacterCount(int characterId) {
    int count = 0;
    for (const UserCharacter& same :
         litesql::select<UserCharacter>(CharacterId == characterId).all()) {
        count += same.quantity;
    }
    return count;
}

// Takes useNum copies away and tells whether the row is gone. Of 5 copies, using 3 leaves 2 and
// returns false; of 3 copies, using 3 deletes the row and returns true. A row that was not there
// to begin with also counts as gone.
bool UserCharacterModel::updateOrDeleteCharacterWithUseNum(uint64_t serverId, int useNum) {
    bool isGone = false;
    changeOrSetDirty([&] {
        auto model = characterOf(serverId).first();
        // Strictly greater, so that a row is deleted and never left with a quantity of 0.
        if (model && model->quantity > useNum) {
            model->quantity = model->quantity - useNum;
            model->update();
            // Leaves only the lambda; the method goes on to return isGone.
            return;
        }
        if (model) {
            model->del();
        }
        // Comes after the deletion, so a deletion that throws still returns false.
        isGone = true;
    });
    return isGone;
}

void UserCharacterModel::deleteCharacterIfExist(const std::vector<uint64_t>& serverIds) {
    // One statement for the whole list; ids without a row simply match nothing.
    changeOrSetDirty([&] { litesql::deleteFrom<UserCharacter>(ServerId.in(serverIds)); });
}

// Repeats here what the server did at the release: both coop levels start at 1 and the release
// counts as one more reinforcement. The three values are saved by a single update.
void UserCharacterModel::updateCharacterMultiBattleStatusRelease(uint64_t serverId) {
    changeOrSetDirty([&] {
        auto model = characterOf(serverId).one();
        model.coopLeaderSkillLevel = 1;
        model.coopSkillLevel = 1;
        model.reinforceCount = model.reinforceCount + 1;
        model.update();
    });
}

std::vector<int64_t> UserCharacterModel::getImmersiveIllustCharacterIds(const std::string& json) {
    std::vector<int64_t> ids = rizud::alt_json::readIds(json);
    // Only positive numbers are kept, in their order: 12, 0, -1 and 7 become 12 and 7.
    std::erase_if(ids, [](int64_t id) { return id <= 0; });
    return ids;
}
