/*
 * Looks up characters by id, whole or one column at a time, and reads the id lists that some
 * columns keep as JSON. importOthers fills columns of an imported row from its nested child
 * characters: the two filter words, the child ids and the default child. A filter word is built in
 * two stages: getAttributeFilter and getTypeFilter choose a bit within 16, then the add methods
 * shift it to the lane of the character or child and add it to the word. The bits have to agree
 * with the masks in FilterBits.h.
 */
#include "db/models/master/character/MstCharacterModel.h"

#include "db/models/MasterCache.h"
#include "db/models/Rows.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::readIds;

static constexpr int kAttributes = 5;
static constexpr int kTypes = 8;

// Shared by the static getters below, which each name the column they want and the value for an
// unknown id.
static Rows<masterdb::MstCharacter> character(int id) {
    return findRows<masterdb::MstCharacter>(MstCharacterModel::ServerId == id);
}

// Lane 2 shifts by 32 bits. The mask keeps the shift at 48 or less, and the unsigned type lets bit
// 15 of lane 3 reach bit 63, the sign bit of the result.
static int64_t inLane(int64_t bits, int lane) {
    return static_cast<int64_t>(static_cast<uint64_t>(bits) << 16 * (lane & 3));
}

std::optional<MstCharacterModel> MstCharacterModel::createModel(int characterId) {
    return findRows<MstCharacterModel>(ServerId == characterId).first();
}

std::vector<MstCharacterModel> MstCharacterModel::getAllModels() {
    return findRows<MstCharacterModel>().all();
}

std::map<int, MstCharacterModel> MstCharacterModel::getModels(
    const std::vector<int>& characterIds) {
    std::map<int, MstCharacterModel> models;
    for (MstCharacterModel& model : findRows<MstCharacterModel>(ServerId.in(characterIds)).all()) {
        // The row is moved only when the pair builds its second part, after the key has been taken
        // from it.
        models.emplace(model.serverId, std::move(model));
    }
    return models;
}

int MstCharacterModel::getRarity(int characterId) {
    return character(characterId).first(&MstCharacter::rarity, -1);
}

std::string MstCharacterModel::getCharacterName(int characterId) {
    return character(characterId).first(&MstCharacter::name, "");
}

int MstCharacterModel::getCharacterGroupType(int characterId) {
    return character(characterId).first(&MstCharacter::groupId, -1);
}

int MstCharacterModel::getCharacterAttribute(int characterId) {
    return character(characterId).first(&MstCharacter::attributeId, -1);
}

int MstCharacterModel::getSkillEffectId(int characterId) {
    return character(characterId).first(&MstCharacter::skillEffectId, -1);
}

// The rows lead from parent to children, so the first call turns them round into a map that later
// calls share. empty() clears that map, and the next call builds it again from the table.
int MstCharacterModel::getParentVersusCharacterId(int characterId) {
    static struct Parents final : MasterCache {
        void empty() override { parents.clear(); }
        std::map<int64_t, int> parents;
    } cache;
    if (cache.parents.empty()) {
        for (const MstCharacter& parent :
             findRows<MstCharacter>(VersusChildCharacterIds != "").all()) {
            for (const int64_t child : readIds(parent.versusChildCharacterIds)) {
                // The first parent found for a child stays, since emplace doesn't replace an
                // entry.
                cache.parents.emplace(child, parent.serverId);
            }
        }
    }
    const auto found = cache.parents.find(characterId);
    return found == cache.parents.end() ? -1 : found->second;
}

std::vector<int64_t> MstCharacterModel::getMatchingIds() const {
    return readIds(matchingIdsJSON);
}

std::vector<int64_t> MstCharacterModel::getPotentialIds() const {
    return readIds(potentialSkillGroupCharacter);
}

std::vector<int64_t> MstCharacterModel::getSupportIds() const {
    return readIds(supportSkillGroupCharacter);
}

// The text is a JSON array of objects with "step" and "exp". Entries where either is 0 or less are
// left out, and a later entry for the same step replaces the earlier one: steps 1, 0 and 1 with
// 500, 90 and 700 give just 1 with 700.
std::map<int, int> MstCharacterModel::createLevelLimitBreakLimitExpMap(const std::string& json) {
    const JsonTree tree(json);
    std::map<int, int> limits;
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject limit(item);
        const int step = static_cast<int>(limit.integer("step"));
        const int experience = static_cast<int>(limit.integer("exp"));
        if (step > 0 && experience > 0) {
            limits[step] = experience;
        }
    }
    return limits;
}

// Attributes 1 to 5 take bits 0 to 4, so 3 gives 4, whether there are children or not. For other
// ids, such as the -1 of a missing one, a character with children gets bit 15 and one without gets
// bit 5.
int64_t MstCharacterModel::getAttributeFilter(int attributeId, bool hasChildren) {
    return attributeId >= 1 && attributeId <= kAttributes ? 1 << (attributeId - 1)
           : hasChildren                                  ? 1 << 15
                                                          : 1 << kAttributes;
}

// Types 1 to 8 take bits 0 to 7, and 900 and 910 have bits 13 and 14. Whatever else comes in falls
// to bit 15, so the result is never 0.
int MstCharacterModel::getTypeFilter(int characterType) {
    return characterType >= 1 && characterType <= kTypes ? 1 << (characterType - 1)
           : characterType == 900                        ? 1 << 13
           : characterType == 910                        ? 1 << 14
                                                         : 1 << 15;
}

int64_t MstCharacterModel::addAttributeToAttributesForFilter(int64_t word, int attributeId,
                                                             int lane, bool hasChildren) {
    return word | inLane(getAttributeFilter(attributeId, hasChildren), lane);
}

// Types 2 and 5 give 2 | 16 = 18, which lane 1 shifts to 18 << 16. A second type below 0 adds no
// bit, while 0 would add bit 15 as an unknown type.
int64_t MstCharacterModel::addTypeToTypesForFilter(int64_t word, int type, int subType, int lane) {
    return word | inLane(getTypeFilter(type) | (subType >= 0 ? getTypeFilter(subType) : 0), lane);
}

void MstCharacterModel::importOthers(yajl_val value) {
    const ServerObject json(value);
    const auto number = [](const ServerObject& object, const char* name) {
        return static_cast<int>(object.integer(name, -1));
    };
    const ServerObject unit = json.object("child_characters");
    const auto children = unit.items("characters");
    std::vector<int64_t> childIds;
    // Sets lane 0 afresh, so nothing of an earlier value remains; the loop below only adds to both
    // words.
    attributesForFilter = getAttributeFilter(number(json, "trademark_id"), !children.empty());
    typesForFilter = addTypeToTypesForFilter(0, number(json, "character_type_id"),
                                             number(json, "sub_character_type_id"), 0);
    for (const yajl_val item : children) {
        const ServerObject child(item);
        childIds.push_back(child.integer("character_id", -1));
        // Taken after the push, so the first child gets lane 1 and lane 0 stays with the character
        // itself.
        const int lane = static_cast<int>(childIds.size());
        attributesForFilter = addAttributeToAttributesForFilter(
            attributesForFilter, number(child, "trademark_id"), lane, false);
        typesForFilter = addTypeToTypesForFilter(typesForFilter, number(child, "character_type_id"),
                                                 number(child, "sub_character_type_id"), lane);
    }
    defaultChildId = static_cast<int>(unit.integer("default_character_id"));
    childCharacterIds = childIds.empty() ? "" : rizud::alt_json::writeIds(childIds);
}
