#include "resources/ContentResources.h"

#include <algorithm>

#include "db/master/MstCharacter.h"
#include "db/master/MstTutorialCharacterResource.h"
#include "db/models/Rows.h"
#include "framework/archive/LTFileSplitter.h"
#include "framework/core/Directory.h"
#include "framework/core/FileMode.h"
#include "framework/core/FileName.h"
#include "framework/core/LTStorage.h"
#include "framework/json/JsonText.h"
#include "resources/ContainerStore.h"

using lussetBase::LTStorage;
using lussetBase::IO::Directory;
using lussetBase::util::LTFileSplitter;
using rizud::alt_json::readIds;

namespace {

constexpr const char* kJoinedEnding = ".combine";
constexpr const char* kIndexEnding = ".idx";
constexpr const char* kSerialEnding = ".idx.erb";

std::string inCache(const std::string& name, const char* ending) {
    return Directory::getIMP()->getCachePath() + '/' + name + ending;
}

void deleteJoinedFile(const std::string& name) {
    for (const char* ending : {kJoinedEnding, kSerialEnding}) {
        Directory::getIMP()->remove(inCache(name, ending));
        LTStorage::forget(name + ending);
    }
}

bool combineResourceFile(const std::string& name) {
    std::string path;
    if (LTStorage::lookupFilePath(name + kIndexEnding, lussetBase::STORAGE_READ, path) < 0 ||
        Directory::getIMP()->getType(path) != FILE_KIND_REGULAR) {
        return false;
    }
    deleteJoinedFile(name);
    const auto open = [](const std::string& part) {
        std::unique_ptr<lussetBase::IO::Stream> stream;
        LTStorage::getReadStream(part, lussetBase::STORAGE_READ, stream);
        return stream;
    };
    const std::string joined = inCache(name, kJoinedEnding);
    LTFileSplitter::header_t index;
    return LTFileSplitter::loadIndex(path, &index, true) >= 0 &&
           LTFileSplitter::join(index, name, open, joined, false) >= 0 &&
           LTFileSplitter::storeSerial(joined, index.serial) >= 0;
}

std::string motionMovieOf(int64_t characterId) {
    return std::to_string(characterId) + "_illust_movie.DAT";
}

std::string immersiveMovieOf(int64_t characterId) {
    return std::to_string(characterId) + "_immersive_illust_movie.DAT";
}

// Faces lie in blocks of a hundred characters.
int64_t faceContentOf(int64_t characterId) {
    return 1'000'000 + characterId / 100 * 100;
}

auto isQuestMap(const std::string& prefix) {
    return [&prefix](const ResEntry& entry) {
        return hasTypeName(RESOURCE_QUEST_MAP, entry.type) && entry.name.starts_with(prefix);
    };
}

}  // namespace

bool ContentResources::addResourceQuestMap(const std::string& prefix, bool isAtOnce) {
    return attach(selectContainers(isQuestMap(prefix)), isAtOnce);
}

void ContentResources::clearResourceQuestMap(const std::string& prefix, bool isFileKept) {
    clear(selectContainers(isQuestMap(prefix)), isFileKept);
}

bool ContentResources::attachResourceFile(const std::string& name) {
    if (!isSafeFileName(name)) {
        return false;
    }
    if (LTStorage::exists(name + kIndexEnding, lussetBase::STORAGE_TEST) >= 0 &&
        !combineResourceFile(name)) {
        return false;
    }
    return ContainerStore::attach(inCache(name, kJoinedEnding));
}

void ContentResources::clearResourceFile(const std::string& name) {
    if (isSafeFileName(name)) {
        ContainerStore::detach(inCache(name, kJoinedEnding));
        deleteJoinedFile(name);
    }
}

bool ContentResources::attachMotionIllustCharacterResource(int64_t characterId) {
    return addResourceContent(RESOURCE_CHARACTER_MOVIE, characterId, true) &&
           attachResourceFile(motionMovieOf(characterId));
}

void ContentResources::detachMotionIllustCharacterResource(int64_t characterId) {
    clearResourceFile(motionMovieOf(characterId));
    clearResourceContent(RESOURCE_CHARACTER_MOVIE, characterId, true);
}

bool ContentResources::attachImmersiveIllustCharactersResource(int64_t characterId,
                                                               const std::vector<int64_t>& others) {
    std::vector<int64_t> characters = others;
    characters.push_back(characterId);
    bool isWhole = true;
    for (const int64_t id : characters) {
        if (addResourceContent(RESOURCE_CHARACTER_IMMERSIVE_MOVIE, id, true)) {
            isWhole = attachResourceFile(immersiveMovieOf(id)) && isWhole;
        }
    }
    return isWhole;
}

void ContentResources::detachImmersiveIllustCharactersResource(int64_t characterId,
                                                               const std::vector<int64_t>& others) {
    std::vector<int64_t> characters = others;
    characters.push_back(characterId);
    for (const int64_t id : characters) {
        clearResourceFile(immersiveMovieOf(id));
        clearResourceContent(RESOURCE_CHARACTER_IMMERSIVE_MOVIE, id, true);
    }
}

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
