/*
 * Leads from a character to its tags in two steps: the relation table gives the tag ids, and the
 * tag table gives the row for each id. Both tag lists and the list of all tags pass through
 * sorted(), which orders them only on request.
 */
#include "db/models/master/character/MstCharacterTagModel.h"

#include <algorithm>
#include <tuple>

#include "db/master/MstCharacterTagRelation.h"
#include "db/models/MasterTable.h"

using Model = MstCharacterTagModel;
using Relation = masterdb::MstCharacterTagRelation;

static std::vector<Model> sorted(std::vector<Model> tags, bool isSorted) {
    if (isSorted) {
        Model::sortTagModels(tags);
    }
    return tags;
}

std::vector<int64_t> Model::getCharacterTagIds(int64_t characterId) {
    static MasterTable<Relation, &Relation::characterId> table;
    std::vector<int64_t> ids;
    for (const Relation& relation : table.of(characterId)) {
        ids.push_back(relation.characterTagId);
    }
    return ids;
}

std::vector<Model> Model::getCharacterTags(int64_t characterId, bool isSorted) {
    return getCharacterTags(getCharacterTagIds(characterId), isSorted);
}

// Unsorted tags keep the order of the ids, and an id given twice gives its tag twice.
std::vector<Model> Model::getCharacterTags(const std::vector<int64_t>& tagIds, bool isSorted) {
    std::vector<Model> found;
    for (const int64_t id : tagIds) {
        if (const Model* const tag = masterRow<Model>(id)) {
            found.push_back(*tag);
        }
    }
    return sorted(std::move(found), isSorted);
}

std::vector<Model> Model::getAllModels(bool isSorted) {
    const std::span<const Model> all = masterTable<Model>().all();
    return sorted({all.begin(), all.end()}, isSorted);
}

int Model::getCount() {
    return static_cast<int>(masterTable<Model>().all().size());
}

void Model::sortTagModels(std::vector<Model>& tags) {
    // The negated priority puts high ones first, and the id settles ties: priority 5 with id 9
    // comes before priority 2 with id 1, as -5 is less than -2.
    std::ranges::stable_sort(tags, {}, [](const Model& tag) {
        return std::tuple(-tag.priority.value(), tag.serverId.value());
    });
}
