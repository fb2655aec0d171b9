/*
 * Widens a list of character ids by the content ids of their faces and voices. Face ids are
 * computed from the character id, voice ids looked up in the master data.
 */
#include "resources/ContentResources.h"

#include <algorithm>

#include "db/master/MstCharacter.h"
#include "db/master/MstTutorialCharacterResource.h"
#include "db/models/Rows.h"
#include "framework/json/JsonText.h"

using rizud::alt_json::readIds;

namespace {

// Faces lie in blocks of a hundred characters.
int64_t faceContentOf(int64_t characterId) {
    // The integer division drops the last two digits: character 12345 gives 1'000'000 + 12'300 =
    // 1'012'300.
    return 1'000'000 + characterId / 100 * 100;
}

}  // namespace

void ContentResources::setFaceContentId(int64_t characterId, std::vector<int64_t>& contentIds) {
    contentIds.push_back(faceContentOf(characterId));
    const auto character =
        findRows<masterdb::MstCharacter>(masterdb::MstCharacter::ServerId == characterId).first();
    if (!character) {
        return;
    }
    for (const std::string& children :
         {character->versusChildCharacterIds.value(), character->childCharacterIds.value()}) {
        for (const int64_t child : readIds(children)) {
            // Compared with the character's own block only, so two children from one other block
            // append it twice.
            if (faceContentOf(child) != faceContentOf(characterId)) {
                contentIds.push_back(faceContentOf(child));
            }
        }
    }
}

void ContentResources::setVoiceContentId(int64_t characterId, std::vector<int64_t>& contentIds) {
    using masterdb9::MstTutorialCharacterResource;
    std::ranges::copy(findRows<MstTutorialCharacterResource>(
                          MstTutorialCharacterResource::CharacterId == characterId)
                          .all(&MstTutorialCharacterResource::contentId),
                      std::back_inserter(contentIds));
}

void ContentResources::addFacesAndVoices(std::vector<int64_t>& characterIds) {
    // Goes over a copy, since both calls append to the list, which may move its elements, and the
    // appended ids must not be taken for characters.
    for (const int64_t id : std::vector(characterIds)) {
        setFaceContentId(id, characterIds);
        setVoiceContentId(id, characterIds);
    }
}
