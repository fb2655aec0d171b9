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
    try {
        change();
    } catch (const litesql::Except& error) {
        logMessage(LogLevel::Error, "UserCharacterModel", "%s", error.what());
        Model::setDirty();
    }
}

}  // namespace

void UserCharacterModel::updateOrInsertFromJson(yajl_val character) {
    const ServerObject json(character);
    const uint64_t serverId = json.id("id");
    if (!serverId) {
        return;
    }
    UserCharacterModel model = characterOf(serverId).firstOrNew();
    fillWhatAndWhen(model, json);
    model.level = json.integer("level", 1);
    model.startExperience = json.integer("min_exp");
    model.currentExperience = json.integer("exp");
    model.nowMaxExperience = json.integer("max_exp");
    model.health = json.integer("stamina");
    model.healthPlus = json.integer("plus_stamina");
    model.healthLimitBreakPlus = json.integer("limit_break_plus_stamina");
    model.attackDamage = json.integer("attack");
    model.attackDamagePlus = json.integer("plus_attack");
    model.attackDamageLimitBreakPlus = json.integer("limit_break_plus_attack");
    model.restoration = json.integer("healing");
    model.restorationPlus = json.integer("plus_healing");
    model.restorationLimitBreakPlus = json.integer("limit_break_healing");
    model.sellPrice = json.integer("price");
    model.abilityLevel = json.integer("skill_level");
    model.reinforceCount = json.integer("composition_count");
    model.reinforceBasePrice = json.integer("necessary_money_for_composition");
    model.reinforceExperience = json.integer("available_exp_for_composition");
    model.teamSkills = packOptionSkills(parseOptionSkill(character));
    model.proficiency = json.integer("proficiency");
    model.limitBreakSequence = json.integer("limit_break_sequence");
    model.limitBreakAbilityTurnPlus = json.integer("limit_break_plus_skill_interval");
    model.teamSkillCountLimitBreakPlus = json.integer("limit_break_plus_option_skill");
    model.limitBreakUpdateLeaderSkillId = json.integer("limit_break_update_leader_skill_id");
    model.limitBreakFirstUpdateMemberSkillId = json.integer("limit_break_update_member_skill_1_id");
    model.limitBreakSecondUpdateMemberSkillId =
        json.integer("limit_break_update_member_skill_2_id");
    model.firstPotentialSkillLevel = json.integer("potential_skill_1_level");
    model.secondPotentialSkillLevel = json.integer("potential_skill_2_level");
    model.thirdPotentialSkillLevel = json.integer("potential_skill_3_level");
    model.childCharacterParams = json.json("child_characters");
    model.supportSkillLevel = json.integer("support_skill_level");
    model.zurovezEraroPointForActiveSkill = json.integer("zurovez_eraro_point_for_active_skill");
    model.zurovezEraroPointForPassiveSkill = json.integer("zurovez_eraro_point_for_passive_skill");
    model.zurovezEraroPointForGpAbility = json.integer("zurovez_eraro_point_for_gp_ability");
    model.piratesActiveSkillLevel = json.integer("pirates_active_skill_level");
    model.piratesPassiveSkillLevel = json.integer("pirates_passive_skill_level");
    model.piratesGpAbilityLevel = json.integer("pirates_gp_ability_level");
    model.piratesLimitBreakStatus = json.integer("pirates_limit_break_status");
    model.dividableZurovezEraroPoint = json.integer("dividable_zurovez_eraro_point");
    model.effectPencilStep = json.integer("effect_pencil_step");
    model.lockedSupportSkill = json.flag("locked_support_skill");
    model.lockedPotentialSkill1 = json.flag("locked_potential_skill1");
    model.lockedPotentialSkill2 = json.flag("locked_potential_skill2");
    model.lockedPotentialSkill3 = json.flag("locked_potential_skill3");
    model.unlockedOptionSkillCount = json.integer("unlocked_option_skill_count");
    model.levelLimitBreakCompositionCount = json.integer("level_limit_break_composition_count");
    model.coopLeaderSkillLevel = json.integer("coop_leader_skill_level");
    model.coopSkillLevel = json.integer("coop_skill_level");
    model.luckDropCount = json.integer("luck_drop_count");
    model.coopPlusStamina = json.integer("coop_plus_stamina");
    model.coopPlusAttack = json.integer("coop_plus_attack");
    model.coopPlusHealing = json.integer("coop_plus_healing");
    model.coopSupportMaterialCount = json.integer("coop_support_material_count");
    model.coopSkillBookCount = json.integer("coop_skill_book_count");
    model.immersiveIllustCharacterIdsJson = json.text("immersive_illust_character_ids_json");
    model.immersiveIllustCharacterIconFileName = json.text("immersive_character_icon_file_name");
    model.update();
}

void UserCharacterModel::updateCharacterFromJson(yajl_val character) {
    const ServerObject json(character);
    if (auto model = characterOf(json.id("id")).first()) {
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
    return findRows<Model>(ServerId == serverId).first(&Model::quantity, 0);
}

int UserCharacterModel::getSameHoldCharacterCount(int characterId) {
    int count = 0;
    for (const UserCharacter& same :
         litesql::select<UserCharacter>(CharacterId == characterId).all()) {
        count += same.quantity;
    }
    return count;
}

bool UserCharacterModel::updateOrDeleteCharacterWithUseNum(uint64_t serverId, int useNum) {
    bool isUsedUp = false;
    changeOrSetDirty([&] {
        auto model = characterOf(serverId).first();
        isUsedUp = !model || model->quantity <= useNum;
        if (model && isUsedUp) {
            model->del();
        } else if (model) {
            model->quantity = model->quantity - useNum;
            model->update();
        }
    });
    return isUsedUp;
}

void UserCharacterModel::deleteCharacterIfExist(const std::vector<uint64_t>& serverIds) {
    changeOrSetDirty([&] { litesql::deleteFrom<UserCharacter>(ServerId.in(serverIds)); });
}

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
    std::erase_if(ids, [](int64_t id) { return id <= 0; });
    return ids;
}
