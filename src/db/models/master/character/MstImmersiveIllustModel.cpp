#include "db/models/master/character/MstImmersiveIllustModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "framework/json/JsonText.h"

using Model = MstImmersiveIllustModel;

std::optional<Model> Model::getImmersiveIllustModelFromID(int64_t characterId,
                                                          std::vector<int64_t> characterIds) {
    // Sorting both sides makes the order irrelevant: 3, 1, 2 matches a row with 2, 3, 1, but not
    // one with just 1, 2.
    std::ranges::sort(characterIds);
    for (const Model& row : findRows<Model>(CharacterId == characterId).all()) {
        std::vector<int64_t> shown = rizud::alt_json::readIds(row.immersiveIllustCharacterIdsJson);
        std::ranges::sort(shown);
        // Without this test an empty request would match a row that lists no characters.
        if (!shown.empty() && shown == characterIds) {
            return row;
        }
    }
    return std::nullopt;
}

int64_t Model::getImmersiveId(int64_t characterId, const std::vector<int64_t>& characterIds) {
    const auto model = getImmersiveIllustModelFromID(characterId, characterIds);
    return model ? model->serverId.value() : -1;
}

std::string Model::getImmersiveCharacterCopyrightFileName(
    int64_t characterId, const std::vector<int64_t>& characterIds) {
    const auto model = getImmersiveIllustModelFromID(characterId, characterIds);
    return model ? model->copyrightFileName.value() : "";
}
