/*
 * Reads support skills and unpacks the JSON that says which characters they strengthen.
 * getSupportTarget goes through the conditions in order, and addTargets turns them into pairs of
 * type and value, by the form that kConditions gives for the type. getCharacterTagSupportTargets
 * then picks the tags out of these pairs. The lookups by id return empty values or 0 for an
 * unknown skill.
 */
#include "db/models/master/character/MstSupportSkillModel.h"

#include "db/models/MasterTable.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstSupportSkillModel;

namespace {

// Ids gives a target for each id, Bits one target for the whole list, Number one with the plain
// value.
enum class Form { Ids, Bits, Number };

// Two types of condition each go by the same member.
constexpr struct {
    const char* member;
    Form form;
} kConditions[] = {
    {"character_groups", Form::Ids},    {"character_ids", Form::Ids},
    {"trademarks", Form::Bits},         {"trademarks", Form::Bits},
    {"character_cost", Form::Number},   {"character_cost", Form::Number},
    {"character_types", Form::Bits},    {"character_types", Form::Bits},
    {"character_combo", Form::Number},  {"character_combo", Form::Number},
    {"character_rarity", Form::Number}, {"character_rarity", Form::Number},
    {"character_tags", Form::Ids},      {"character_tags", Form::Ids},
};

// The places of the two character_tags entries in kConditions, counted from 1; they move if an
// entry is put in before them.
constexpr int kTags = 13;
constexpr int kOtherTags = 14;

void addTargets(std::vector<Model::Target>& targets, const ServerObject& json) {
    const int64_t type = json.integer("type");
    // Types count from 1, so type 1 is the first entry. The check keeps the index inside the
    // table, and an unknown type adds nothing.
    if (type < 1 || type > std::ssize(kConditions)) {
        return;
    }
    const auto& [member, form] = kConditions[type - 1];
    const std::vector<int64_t> ids = rizud::alt_json::readIds(json.member(member));
    if (form == Form::Ids) {
        for (const int64_t id : ids) {
            targets.emplace_back(type, id);
        }
    } else if (form == Form::Bits) {
        uint32_t bits = 0;
        for (const int64_t id : ids) {
            // Id 1 is the lowest bit: ids 1 and 3 give 1 + 4 = 5. The remainder keeps the shift
            // below 32, from where on it would be undefined, and ids below 1 set no bit.
            bits |= id > 0 ? 1u << (id - 1) % 32 : 0;
        }
        targets.emplace_back(type, bits);
    } else {
        targets.emplace_back(type, json.integer(member));
    }
}

}  // namespace

std::vector<Model::Target> Model::getSupportTarget(int skillId) {
    const Model* const skill = masterRow<Model>(skillId);
    return skill ? skill->getSupportTarget() : std::vector<Target>();
}

std::vector<Model::Target> Model::getSupportTarget() const {
    // The conditions point into the tree, so it has to outlive the loop.
    const JsonTree tree(targetJson);
    std::vector<Target> targets;
    for (const yajl_val condition : arrayItems(tree)) {
        addTargets(targets, ServerObject(condition));
    }
    return targets;
}

std::string Model::getSupportTargetDescription(int skillId) {
    const Model* const skill = masterRow<Model>(skillId);
    return skill ? skill->targetDescription.value() : "";
}

int Model::getSupportSkillMaxLevel(int skillId) {
    const Model* const skill = masterRow<Model>(skillId);
    return skill ? skill->maxLevel.value() : 0;
}

std::vector<int64_t> Model::getCharacterTagSupportTargets(int skillId) {
    std::vector<int64_t> tags;
    std::vector<int64_t> otherTags;
    for (const auto& [type, value] : getSupportTarget(skillId)) {
        if (type == kTags) {
            tags.push_back(value);
        } else if (type == kOtherTags) {
            otherTags.push_back(value);
        }
    }
    return tags.empty() ? otherTags : tags;
}

std::vector<Model> Model::getAllModels() {
    const std::span<const Model> all = masterTable<Model>().all();
    return {all.begin(), all.end()};
}
