/*
 * Turns the content type texts of guide rows into codes and finds the row for a material by its
 * number and type.
 */
#include "db/models/master/character/MstMaterialGuideMaterialModel.h"

#include "db/models/MasterTable.h"
#include "db/models/TextCode.h"

using Model = MstMaterialGuideMaterialModel;

// Same order as CONTENT_TYPE after CONTENT_TYPE_NONE. Keep the two in step, as getContentType
// hands codeOf just the first code, not one for each text.
static constexpr const char* kContentTypes[] = {
    "Character",         "Character::SuperEvolutionMaterial",
    "Item::LimitBreak",  "Item::LimitBreakExtension",
    "Item::Proficiency",
};

Model::CONTENT_TYPE Model::getContentType(std::string_view text) {
    return codeOf(text, kContentTypes, CONTENT_TYPE_CHARACTER, CONTENT_TYPE_NONE);
}

std::optional<Model> Model::createModel(CONTENT_TYPE type, int64_t contentId) {
    static MasterTable<Model, &Model::contentId> table;
    // A character and an item may have the same number.
    for (const Model& row : table.of(contentId)) {
        if (getContentType(row.contentType.value()) == type) {
            return row;
        }
    }
    return std::nullopt;
}
